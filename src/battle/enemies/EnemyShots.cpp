// Shots of an enemy. Orders register them, and they leave together from where it stands at the end of its update.
#include "battle/areas/FormCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"

// Requests that can't be met are dropped without a word. What gets into the queue has its final
// index, so applyShotEventParams needn't convert it again.
void EnemyBase::RegisterShotEvent(const ShotEventParams& params) {
    if (UnitManager::enemyAttackDisable_g) return;
    if (formCtrl_ && !formCtrl_->checkShotApprove(parentUnit_ ? parentUnit_ : unitBase_)) return;
    if (!unitBase_ || !unitBase_->isAlive) return;
    const int index = ConvertShotIndex(params.shotIdx, params.commandIdx);
    if (index < 0 || index >= int(shotCtrls_.size())) return;
    shotEventParams_.push_back(params);
    shotEventParams_.back().shotIdx = index;
}

// A negative index means the default one. With the fallback, the search goes down to the nearest
// shot that knows the command: index 5 with four shots tries 3, 2 and 1, then takes 0 untested.
// Without any shots it gives -1, which RegisterShotEvent turns away.
int EnemyBase::ConvertShotIndex(int baseShotIdx, int commandIdx) const {
    const int index = baseShotIdx < 0 ? defaultShotIndex : baseShotIdx;
    if (!isEnableShotIndexFallback) return index;
    const int last = int(shotCtrls_.size()) - 1;
    for (int i = std::min(index, last); i > 0; --i)
        if (shotCtrls_[size_t(i)]->hasCommand(unitBase_, commandIdx)) return i;
    return std::min(last, 0);
}

void EnemyBase::applyShotEventParams() {
    // Counting by index and copying the entry keep this loop valid even if a shot registers
    // another one and the vector moves; the new one is then handled in the same pass.
    for (size_t i = 0; i < shotEventParams_.size(); ++i) {
        const ShotEventParams params = shotEventParams_[i];
        if (size_t(params.shotIdx) >= shotCtrls_.size()) continue;
        const auto shot = shotCtrls_[size_t(params.shotIdx)];
        ShotDefine::ShotParams values;
        values.sender = params.sender;
        values.lockOnOwnerType = params.lockOnOwnerType;
        values.limitAngle = params.limitAngle;
        values.deviation = params.deviation;
        values.undeletable = params.undeletable;
        if (!params.isShot) {
            values.offsetPosition = params.offsetPosition;
            values.offsetRotation = params.offsetRotation;
            values.effectScale = params.effectScale;
        }
        if (debugEvent_g) debugEvent_g(*this, "shot", std::to_string(params.shotIdx));
        // Has to be set right before each execution, as several entries may use the same shot with
        // different values.
        shot->setShotParams(values);
        shot->execEvents(unitBase_, params.commandIdx, 0, nullptr);
    }
    shotEventParams_.clear();
}

void EnemyBase::stopShot(bool all) {
    if (!unitBase_) return;
    for (const auto& shot : shotCtrls_) shot->abortShotEvent(unitBase_, all, 0, 0);
}

// Climbs through all parents before it sets its own flag. Parts below aren't told, and the part
// that reports last decides what the parent holds.
void EnemyBase::IsStopedLimit(bool value) {
    if (parentUnit_ && parentUnit_->EnemyBase()) parentUnit_->EnemyBase()->IsStopedLimit(value);
    isStopedLimit_ = value;
}

void EnemyBase::IsLimitCharging(bool value) {
    if (parentUnit_ && parentUnit_->EnemyBase()) parentUnit_->EnemyBase()->IsLimitCharging(value);
    isLimitCharging_ = value;
}
