/*
 * Plays a warning sound while time or the current player's hit points run low. update() decides
 * anew on each call whether a warning is due, starts or stops the sound through seHandle_, where 0
 * means none, and lets volumeUpdate() turn it down.
 */
#include "battle/BattleWarning.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "sound/Player.h"
#include <cmath>

void BattleWarning::setup(float timeLimit, float timeLimitWarning, float hpRatio) {
    timeLimit_ = timeLimit;
    timeLimitWarning_ = timeLimitWarning;
    hpRatio_ = hpRatio;
}

bool BattleWarning::update(float currentTime) {
    isTimeWarning_ = false;
    // Returns before the sound is dealt with, so one that is playing goes on until reset().
    if (currentTime >= timeLimit_) return true;
    isTimeWarning_ = timeLimit_ - currentTime <= timeLimitWarning_;

    const auto* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    const bool isHurt = player && player->isAlive && player->getHitPointRatio() <= hpRatio_;
    const bool isWarning = isTimeWarning_ || (isHurt && !debugHpWarningMuteEnable_g);
    if (seHandle_ && !isWarning) reset();
    if (!seHandle_ && isWarning) {
        volumeCount_ = 3; // seconds at full volume
        seHandle_ = Sound::Player::playSE("se_warning_lp_01");
    }
    volumeUpdate();
    return false;
}

// After three seconds it becomes quieter within one.
void BattleWarning::volumeUpdate() {
    if (!seHandle_) return;
    // Below zero it measures the fade: -0.5 gives a volume of 1 - 0.4 * 0.5 = 0.8, and from -1 on
    // the volume is left alone.
    volumeCount_ -= Common::AppTime::DeltaTime();
    if (volumeCount_ > 0) return;
    if (volumeCount_ <= -1)
        volumeCount_ = -1;
    else
        Sound::Player::setSeVolume(seHandle_, 1 - 0.4f * std::abs(volumeCount_));
}

void BattleWarning::reset() {
    if (seHandle_) Sound::Player::stopSE(seHandle_);
    seHandle_ = 0;
}
