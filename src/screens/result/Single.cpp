/*
 * Builds the page for a battle fought alone: a view for each unit, the player's part and the
 * points, then a window for titles won. Everything is set up first, and timers start the movement
 * as the fade-in ends, the points at 1.4 seconds and the units at 1.49. The units' counting is one
 * merged stream, which begins when it is subscribed to.
 */
#include "screens/result/Single.h"
#include "battle/BattleResult.h"
#include "battle/EndBattleData.h"
#include "engine/RectTransform.h"
#include "screens/result/Player.h"
#include "screens/result/Score.h"
#include "screens/result/UnitPair.h"
#include "screens/shop/RewardWin.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult::SubPages {

void showTitleRewards(TexClusterForImage::ManagerRoot* texManager) {
    const auto& result = UserStatus::Instance()->btlResult;
    if (!result || !result->endBattle) return;
    const auto& ids = result->endBattle->actressPointRewardIds;
    if (ids && !ids.empty()) Common::RewardWin::Body::createForActressTitle(texManager, ids, [] {});
}

namespace Single {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("nextButton_", nextButton_);
    f("player_", player_);
    f("score_", score_);
    f("unitPairTemplate_", unitPairTemplate_);
    f("unitRoots_", unitRoots_);
}

void Main::setup(std::function<void()> action) {
    const auto& setting = UserStatus::Instance()->battleSetting;
    auto counting = engine::Stream<engine::Unit>::empty();
    std::vector<engine::RectTransform*> shown;
    for (size_t i = 0; i < unitRoots_.size(); i++) {
        UnitPair* pair = engine::instantiate(unitPairTemplate_, unitRoots_[i]);
        unitPairs_.push_back(pair);
        // There can be more roots than players: a root beyond the settings gets null, which the
        // pair takes as nobody.
        const bool isSomebody = setting && i < setting->playerSettings.size();
        counting = counting.merge(pair->setup(texManager_, isSomebody ? setting->playerSettings[i].get() : nullptr,
                                              setting && setting->isPresetBattle));
        if (pair->IsSomebody()) shown.push_back(unitRoots_[i]);
        unitRoots_[i]->object()->setActive(pair->IsSomebody());
    }
    spreadUnits(shown);
    engine::timer(FADEIN_TIME - 0.01).bindTo(*this).subscribe([this, counting](int64_t) { beginUnits(counting); });
    player_->setup(FramePageController::WindowRoot(), float(FADEIN_TIME), false);
    score_->setup();
    engine::timer(FADEIN_TIME - 0.1).bindTo(*this).subscribe([this](int64_t) { score_->countup(); });
    nextButton_->onClick.add([this, action = std::move(action)] {
        // Counts that still run are brought to their end before the page is left.
        player_->forceEnd();
        for (const auto& pair : unitPairs_) pair->forceEnd();
        action();
    });
    confirmBy(nextButton_);
    showTitleRewards(texManager_);
}

// Those who fought share the width; nobody leaves a gap.
void Main::spreadUnits(const std::vector<engine::RectTransform*>& shown) {
    if (shown.empty()) return;
    constexpr float gap = 8;
    const auto* units = dynamic_cast<engine::RectTransform*>(shown.front()->parent());
    if (!units) return;
    const float all = units->size().x + gap;
    // Room is kept for three at least, so one or two units don't grow wider. With 592 across, the
    // step is 200 and each unit 192 wide; three stand at -200, 0 and 200, two at -100 and 100.
    const float step = all / float(std::max<size_t>(shown.size(), 3));
    for (size_t i = 0; i < shown.size(); i++) {
        shown[i]->setSizeDelta({step - gap, shown[i]->sizeDelta().y});
        shown[i]->setAnchoredPosition({step * (float(i) - float(shown.size() - 1) / 2), 0});
    }
}

void Main::beginUnits(const engine::Stream<engine::Unit>& counting) {
    ::Sound::Player::playSE("result_gauge_move");
    const int sound = ::Sound::Player::playSE("gen_gauge_move");
    // Runs when the last unit has finished, and also when the page goes away first, so the sound
    // can't outlive it.
    counting.finally([sound] { ::Sound::Player::stopSE(sound); }).bindTo(*this).subscribe();
}

}

}
