#pragma once
#include "screens/gacha/RankGauge.h"

namespace Pages::Frame::GachaTop::Header {

// Over the sub pages: the banner of the gacha that the player looks at, and her rank beside it where that counts.
class Root : public ComponentEx {
public:
    bool IsInitialized() const { return rankGauge_ && rankGauge_->IsInitialized; }
    bool Visible() const { return !bannerName_.empty(); }
    void setup(std::shared_ptr<GachaManager> gachaMngr, TexClusterForImage::ManagerRoot* texMngr); // once
    void setEntryInfo(const GachaManager::EntryPtr& info, bool isImmediate);                       // null: it hides
    void setRankGaugeShowTarget(bool isShowLatestRank) { rankGauge_->setShowTarget(isShowLatestRank); }
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void setEntryInfoCore(const std::string& bannerName, bool withRankGauge, bool isImmediate);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<RankGauge> rankGauge_;
    engine::Ref<engine::RectTransform> bnrPosRoot_, rgPosRoot_;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    float bnrPosWithRG_ = 0, rgPosWithRG_ = 0;
    GachaManager::EntryPtr entryInfo_;
    std::string bannerName_;
};

}
