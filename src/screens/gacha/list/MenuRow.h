/*
 * Declares the row of the gacha list, which holds the parts of three layouts and shows the one
 * that fits the info it is reset with. The parts and sizes of a layout sit together in a struct
 * that names them in its own fields method. ResBarRoot belongs to the heading and turns a set of
 * entries into a bar of what they cost.
 */
#pragma once
#include "screens/gacha/ResourceBarPack.h"
#include "screens/gacha/list/MenuHolder.h"
#include "ui/windows/TimeG.h"

namespace Common::MiniAlertMark {
class Handler;
}
namespace UI {
class UIImageEx;
class UITextEx;
}
namespace Pages::Frame::GachaTop::Header {
class RankGauge;
}

namespace Pages::Frame::GachaTop::SubPages::Menu::Holder {

// What the gachas below a heading cost.
class ResBarRoot : public ResourceBar::RootBase {
public:
    // Has to be called before either rebuild, which passes the pointer on. The manager isn't owned
    // here and must outlive its use.
    void setup(TexClusterForImage::ManagerRoot* texMngr) { texMngr_ = texMngr; }
    void rebuild4Gacha(const GachaManager& gachaMngr, Mode mode);
    void rebuild4Exchgr(const GachaManager& gachaMngr);
    void fields(engine::Fields& f) override;

private:
    void rebuildCore(const std::vector<GachaManager::EntryPtr>& entries, bool isSeason);

    engine::Ref<ResourceBar::Pack> body_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
};

// A row: a heading, a caption or a banner.
class Elem : public Common::PageLayout::BaseHolders::Elem<ElemInfoBase> {
public:
    struct HeaderInps {
        engine::Ref<engine::Object> root;
        // showHeader chooses between them at each reset; only the heading of the normal gachas
        // gets the gauge and its height.
        float sizeHWithRG = 150, sizeHWithoutRG = 84; // with the gauge of the player's rank, and without
        engine::Ref<::UI::UITextEx> label;
        engine::Ref<Header::RankGauge> rankGauge;
        engine::Ref<ResBarRoot> resourceBar;
        engine::Ref<::UI::UIImageEx> decoBar, decoLamp, decoLampLight;
        void fields(engine::Fields& f);
    };
    struct CaptionInps {
        engine::Ref<engine::Object> root;
        float sizeH = 56;
        engine::Ref<::UI::UITextEx> label;
        void fields(engine::Fields& f);
    };
    struct BannerInps {
        engine::Ref<engine::Object> root;
        float sizeH = 184;
        engine::Ref<Common::MiniAlertMark::Handler> alertMark;
        engine::Ref<engine::Object> timeRoot;
        engine::Ref<::UI::UITextEx> timeLbl;
        std::string priorBannerName = "bnr_gch5_001_01"; // of one that hasn't begun
        engine::Ref<::UI::UITextEx> begunMsgLbl, priorMsgLbl;
        engine::Ref<engine::Object> begunMsgRoot, priorMsgRoot;
        engine::Ref<::UI::UIImageEx> decoBar, decoBarShadow;
        void fields(engine::Fields& f);
    };
    struct DecoCol {
        // The later colours copy hdrBar when the struct is made, so hdrBar has to be declared
        // first. Setting hdrBar afterwards leaves the others as they were.
        engine::Colour hdrBar = engine::Colour::white(), hdrLamp = hdrBar, hdrLampLight = hdrBar, bnrBar = hdrBar,
                       bnrBarShadow = hdrBar;
        void fields(engine::Fields& f);
    };

    void firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                         TexClusterForImage::ManagerRoot* texMngr) override;
    std::string SpriteName() const override;
    // Goes through SpriteName, so both names change together when a banner that hasn't begun shows
    // priorBannerName.
    std::string SpriteABName() const override { return SpriteName(); }
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent,
               const Common::PageLayout::BaseHolders::Entry& info) override;
    void update(float dt) override;
    float calcWidth() override;
    Common::PageLayout::BaseHolders::HoldingModeType HoldingMode() const override;

private:
    // For this and the next two, null means that the row is of another kind, and the method then
    // only switches its block off.
    void showHeader(const ElemInfoHeader* info, const GachaManager& manager, const DecoCol& colours);
    void showCaption(const ElemInfoCaption* info);
    void showBanner(const ElemInfoBannerBase* info, const DecoCol& colours);

    HeaderInps headerInsp_;
    CaptionInps captionInsp_;
    BannerInps bannerInsp_;
    // Needs more entries than the highest mode value plus one, or that mode shares the colours of
    // the exchanges.
    std::vector<DecoCol> decoColList_; // by mode; the last one is for exchanges
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    // Gets its labels and end time in showBanner and is moved on by update.
    Common::TimeG::ExpireLabelUpdater expireLblUpdater_;
};

}
