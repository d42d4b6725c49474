#pragma once
#include "ui/lists/ScrollHolder.h"
#include "ui/pages/InPageBlockBase.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace Common::UI::TabButton {
class Root;
}
namespace UI {
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Animator;
}

// Which titles an actress's points bring.
namespace Pages::Frame::HomeTop::ActressTitleWin {

enum class ViewMode { Trust = 0, Fan = 1 }; // what she thinks of the player, and the player's battles with her

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    base::Hash tId; // the title
    ViewMode mode = ViewMode::Trust;
    int conditionValue = 0;
    bool isAchieve = false;
    base::Hash CatId() const override { return tId; }
    void showDetail() const;
};

class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfo> {
public:
    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         Common::PageLayout::BaseHolders::TexManager* texMngr) override;
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;

private:
    engine::Ref<::UI::UITextEx> modeLbl_;
    engine::Ref<::UI::NumericText::Root> conditionValue_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> titleIcon_;
    engine::Ref<engine::Object> achieveBgYet_, achieveBgDone_;
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
};

class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(Common::PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped);

protected:
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   Common::PageLayout::BaseHolders::InnerElemData* elem) override;
};

class TitleHolder : public Common::PageLayout::InPageBlockBase {
public:
    using Info = ScrollHolder::Info;
    void setup(Common::PageLayout::BaseHolders::TexManager* texMngr, int points,
               std::function<void(const Info&)> onTapped);
    void push(const Info& info) { scrollHolder_->pushBack(info); }
    void removeAll() { scrollHolder_->removeAll(); }
    void show(bool isImmediate, bool fadeDirSign);
    void hide(bool isImmediate, bool fadeDirSign) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<ScrollHolder> scrollHolder_;
    engine::Ref<::UI::NumericText::Root> value_;
    engine::Ref<engine::Animator> valueSlideAnim_;
};

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using OnClose = std::function<void(Body*)>;
    static void create(TexMngr* texMngr, base::Hash actId, OnClose onClose);
    void tabChanged(int before, int after);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(TexMngr* texMngr, base::Hash actId, const OnClose& onClose);

    engine::Ref<::UI::UITextEx> actressName_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> actressIcon_;
    engine::Ref<Common::UI::TabButton::Root> tabBtn_;
    std::vector<engine::Ref<TitleHolder>> holder_; // by view
    engine::Ref<::UI::UIButtonEx> close_;
    ViewMode mode_ = ViewMode::Trust;
};

}
