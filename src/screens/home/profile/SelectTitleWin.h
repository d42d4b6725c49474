#pragma once
#include "screens/catalog/CatalogSortList.h"
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

// Which of her titles the player wears.
namespace Pages::Frame::HomeTop::CfgMenu::SelectTitleWin {

class Body;

namespace Holder {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(base::Hash id);
    base::Hash id;
    bool isNew = false;
    std::shared_ptr<Common::CatalogHolder::ElemInfo> catalogElemInfo; // for order and filter
    std::string SpriteName() const override { return spriteName_; }
    std::string SpriteABName() const override { return spriteName_; }
    void showDetail(std::function<void(base::Hash)> onDecide) const;

private:
    std::string spriteName_;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<engine::Object> newMark_;
};

class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(Common::PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped,
               std::function<void(const Info&)> onHeld);

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   Common::PageLayout::BaseHolders::InnerElemData* elem) override;

private:
    std::function<void(const Info&)> onHeld_;
};

}

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using OnTitle = std::function<void(base::Hash title)>;
    // `changeTitle` shows one that she has only looked at.
    static void create(TexMngr* texMngr, OnTitle onSubmit, OnTitle changeTitle);

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Info = Holder::ScrollHolder::Info;
    static constexpr const char* SORT_SAVE_NAME = "TitleList";
    using BodyBase::setup;
    void setup(TexMngr* texManager, const OnTitle& onSubmit, OnTitle changeTitle);
    void setHolder(bool useFilter);
    void setSortLabel();
    Common::SortFilterWin::SaveData getSortSaveData() const;
    void openSort(TexMngr* texManager);
    void selectInfo(const Info& info);
    void showDetail(const Info& info);

    engine::Ref<::UI::UIButtonEx> submitBtn_, cancelBtn_, sort_;
    engine::Ref<Holder::ScrollHolder> holder_;
    engine::Ref<::UI::UITextEx> sortAscDsc_;
    base::Hash titleId_;
    Info lastSelectedElemInfo_;
    OnTitle changeTitle_;
    Common::SortFilterWin::SortList sortList_;
};

}
