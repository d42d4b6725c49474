#pragma once
#include "engine/files/DataAsset.h"
#include "screens/gacha/GachaManager.h"
#include "ui/windows/SimpleWindow.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class GaugeBar;
class UIButtonEx;
class UITextEx;
namespace NumericText {
class Root;
}
}

// The player's gacha rank: how many gems she has put into gachas. A higher one draws better.
namespace Pages::Frame::GachaTop {

class RankIcon : public engine::DataAsset {
public:
    int Length() const { return int(iconNames_.size()); }
    std::string getIconName(int idx) const; // empty where there is none
    void fields(engine::Fields& f) override;

private:
    std::vector<std::string> iconNames_; // from rank 1 on
};

namespace Header {

class RankGauge : public ComponentEx {
public:
    bool IsInitialized = false;
    void setup(TexClusterForImage::ManagerRoot* texMngr, std::shared_ptr<GachaManager> gachaMngr); // once
    void refresh() { refreshCore(); }
    // The latest rank, or the one before the last draw. Back to the latest one it moves there.
    void setShowTarget(bool isShowLatestRank);
    void updateAnimation(float dt);
    static float calcGaugeRate(const GachaManager::Rank& rank);
    void fields(engine::Fields& f) override;

private:
    const GachaManager::Rank* PrevRank() const;
    const GachaManager::Rank* CurRank() const { return gachaMngr_ ? gachaMngr_->GachaRank.get() : nullptr; }
    void refreshCore();

    engine::Ref<RankIcon> iconNames_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    engine::Ref<UI::NumericText::Root> lvLbl_;
    engine::Ref<UI::GaugeBar> gauge_;
    engine::Ref<engine::Animator> mainAnim_;
    std::shared_ptr<GachaManager> gachaMngr_;
    bool isShowLatestRank_ = true;
    int visLv_ = -1;
    float gaugeAnimT_ = 99999;
};

}

namespace RankUpWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    struct Change {
        GachaManager::EntryPtr srcEntry, dstEntry; // the gacha as it was drawn, and as it is now
        int beforeRank, afterRank;
    };
    static void create(TexClusterForImage::ManagerRoot* texMngr, Change change, std::function<void()> onClose);
    using BodyBase::setup;
    void setup(TexClusterForImage::ManagerRoot* texMngr, const Change& change, std::function<void()> onClose);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::NumericText::Root> beforeRank_, afterRank_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> srcRankIcon_, dstRankIcon_;
    engine::Ref<RankIcon> rankIcon_;
    engine::Ref<UI::UITextEx> beforeGachaName_, afterGachaName_;
    engine::Ref<UI::UIButtonEx> ppBtn_, closeBtn_;
};

}

}
