#pragma once
#include "ui/lists/ScrollHolder.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace Common::UI {
class FavBtn;
}
namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace UserData {
class BaseWithLvData;
class Equip;
class Wep;
}
namespace WebApi::Decoder {
class CommonRewardType;
}

// What the cubes held.
namespace Pages::Frame::HomeTop::AnalyzeWin::ResultWindow {

struct ElemInfo : Common::PageLayout::BaseHolders::ElemInfo {
    explicit ElemInfo(const WebApi::Decoder::CommonRewardType& reward);
    base::Hash id;
    int64_t amount;
    std::shared_ptr<UserData::BaseWithLvData> data; // the piece that it became; null: none
    std::shared_ptr<UserData::Wep> wepData;
    std::shared_ptr<UserData::Equip> equipData;
    base::Hash CatId() const override { return id; }
    const UserData::Wep* WepData4IconOV() const override { return wepData.get(); }
    const UserData::Equip* EquipData4IconOV() const override { return equipData.get(); }
    int64_t Amount4IconOV() const override { return amount; }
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
    void showIcon();
    engine::Ref<Common::CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> amount_;
    engine::Ref<Common::UI::FavBtn> favBtn_;
};

class ScrollHolder : public Common::PageLayout::BaseHolders::RowList<ElemInfo, Elem> {
public:
    void setup(Common::PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped);

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param,
                  Common::PageLayout::BaseHolders::InnerElemData* elem) override;
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   Common::PageLayout::BaseHolders::InnerElemData* elem) override;

private:
    void openDetail(const Info& info);
};

class MultiBody : public Sub::UI::SimpleWindow::BodyBase {
public:
    using TexMngr = TexClusterForImage::ManagerRoot;
    using Rewards = std::vector<WebApi::Decoder::CommonRewardType>;
    static constexpr float ITEM_WIDTH = 145;
    static void create(TexMngr* texMngr, engine::RectTransform* parent, Rewards rewards, std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(TexMngr* texMngr, const Rewards& rewards, std::function<void()> onClose);
    void leave();
    void finish();

    engine::Ref<engine::RectTransform> iconListRectTransform_, root_;
    engine::Ref<ScrollHolder> holder_;
    engine::Ref<::UI::UITextEx> bonus_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
    std::function<void()> onClose_;
    bool hasGold_ = false, hasEnergy_ = false;
};

}
