/*
 * Runs the effects that fill the screen, from playFx to the callbacks at their end. playFx calls
 * the virtual play and marks the effect active if that accepted; eachUpdate then waits for an
 * animator to reach time 1 and calls end(). One kind plays a state on the controller's animator,
 * the other has its own animator and covers the picture through the fader.
 */
#include "battle/hud/banners/BattleFxBase.h"
#include "base/EnumNames.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "engine/animation/Animator.h"
#include "ui/text/UITextEx.h"

namespace BattleUI::Fx {
ENUM_NAMES(FxType, {"AreaResult", 0}, {"StageStart", 1}, {"StartOperations1", 2}, {"StartOperations2", 3},
           {"StartOperations3", 4}, {"NextStage", 5}, {"MissionComplete", 6}, {"FormidableEnemy", 7},
           {"FormidableEnemyDefaeted", 8}, {"EmergencyAlert", 9}, {"TargetDestruction", 10}, {"Failed", 11},
           {"Pause", 12}, {"ChangePlayer", 13}, {"DeadChange", 14}, {"SupporterDead", 15}, {"AllDead", 16},
           {"TimeOver", 17}, {"GameOver", 18}, {"Retire", 19}, {"Retry", 20})
}
COMPONENT(BattleUI::Fx::BattleFxAnimation)
COMPONENT(BattleUI::Fx::BattleTelop)

namespace BattleUI::Fx {

void BattleFxBase::fields(engine::Fields& f) { f("type_", type_); }

void BattleFxBase::setup(BattleFxCtrl* ctrl) { ctrl_ = ctrl; }

void BattleFxBase::playFx(const FxParam* param, Options options) {
    const bool isAutoHide = options.isAutoHide;
    // play runs while isActive_ is still false, which BattlePause needs, as it refuses when
    // isFinishFx finds an active effect. On false the callbacks are dropped uncalled and only
    // isAutoHide is taken over.
    if (play(param)) {
        options_ = std::move(options);
        isActive_ = true;
    }
    options_.isAutoHide = isAutoHide;
}

// The callbacks may start the same effect again.
void BattleFxBase::end() {
    if (options_.isAutoHide) object()->setActive(false);
    isActive_ = false;
    // Both callbacks are taken out and isActive_ is cleared before either runs, so one that starts
    // this effect again is not refused and its new options are not wiped afterwards.
    const Callback callback = std::exchange(options_.callback, nullptr);
    Callback finish = std::exchange(options_.finishCallback, nullptr);
    BattleFxFader* fader = options_.isCallFaderStopOnEnd && ctrl_ ? ctrl_->Fader() : nullptr;
    // The fader calls finish once the cover is gone, and the exchange leaves it empty so that it
    // is not called again below. Without a fader it runs right after callback.
    if (fader) fader->stop(BattleFxFader::DEFAULT_FADE_TIME, std::exchange(finish, nullptr));
    if (callback) callback();
    if (finish) finish();
}

// --- a state of the controller

void BattleFxAnimation::fields(engine::Fields& f) {
    BattleFxBase::fields(f);
    f("tab_", tab_);
    f("texts_", texts_);
}

bool BattleFxAnimation::play(const FxParam* param) {
    for (size_t i = 0; param && i < std::min(texts_.size(), param->texts.size()); ++i)
        if (texts_[i]) texts_[i]->setText(param->texts[i]);
    if (!ctrl_ || !ctrl_->Animator()) return false;
    object()->setActive(true);
    ctrl_->Animator()->play(tab_, 0, 0);
    return true;
}

void BattleFxAnimation::eachUpdate() {
    engine::Animator* animator = ctrl_ ? ctrl_->Animator() : nullptr;
    if (!isActive_ || !animator || animator->current().time < 1) return;
    // Has to come before end(), whose callbacks may start another state on the same animator.
    if (options_.isAutoHide) animator->play("Idle", 0, 0);
    end();
}

// --- a banner

void BattleTelop::fields(engine::Fields& f) {
    BattleFxBase::fields(f);
    f("bgColor_", bgColor_);
    f("animator_", animator_);
}

bool BattleTelop::play(const FxParam*) {
    object()->setActive(true);
    if (!animator_) animator_ = get<engine::Animator>();
    isEnded_ = false;
    if (auto* fader = ctrl_ ? ctrl_->Fader() : nullptr)
        fader->play(bgColor_, BattleFxFader::DEFAULT_FADE_TIME, nullptr, false, true);
    return true;
}

void BattleTelop::eachUpdate() {
    if (!isActive_ || isEnded_ || !animator_ || animator_->current().time < 1) return;
    isEnded_ = true;
    // Clears the cover even when isCallFaderStopOnEnd is false.
    if (auto* fader = ctrl_ ? ctrl_->Fader() : nullptr) fader->stop(BattleFxFader::DEFAULT_FADE_TIME);
    end();
}

}
