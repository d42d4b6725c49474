#pragma once
#include "screens/festa/FestaTop.h"

namespace Common::MiniAlertMark {
class Handler;
}
namespace TexClusterForImage {
class ImageWithTexCluster;
}
namespace UI {
class UIButtonEx;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies {

// The part of a festa's page in which festas differ. The table of festas names its template, which may leave out any of
// these things.
class Base : public ComponentEx {
public:
    struct Place {
        engine::Ref<Main> page;
        TexClusterForImage::ManagerRoot* texManager = nullptr;
        Main::OnWay onBattle, onScena;
        std::string bundle = {}; // where its template lay
    };
    static engine::Stream<engine::Ref<Base>> load(engine::RectTransform* parent, Place place); // null: there is none

    virtual void begin() {} // the player sees it
    virtual void update(float dt);
    void fields(engine::Fields& f) override;

protected:
    virtual engine::Stream<engine::Unit> setup(const Place& place); // gives a value when it is ready
    virtual void onShopBought() {}

    Main& page() const { return *page_; }
    BackableData& data() const { return *page_->data(); }
    bool checkFestaIsEnded() const; // tells the player so
    // False: there was nothing to show.
    static engine::Stream<bool> showRewards(const WebApi::Records<WebApi::Decoder::CommonRewardType>& rewards);
    static engine::Stream<engine::Unit> showGachaPoints();
    engine::Stream<engine::Unit> offerEpisode(base::Hash scenaId); // 0: there is none

private:
    void setupButtons(const Place& place);

    engine::Ref<Main> page_;
    engine::Ref<engine::RectTransform> buttons_; // all below, which go into the page's strip
    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<::UI::UIButtonEx> btlBtn_, scenaBtn_, rewardBtn_, detailBtn_, shopBtn_;
    engine::Ref<Common::MiniAlertMark::Handler> scenaAlMk_; // there is one where `scenaBtn_` is
};

}
