/*
 * Holds one follow-up shot and judges by time whether a tap brings it. setup() copies the values
 * of a shot event, update() plays the cue effect once and clears the reserve at ExpireTime, and
 * checkTiming() sorts a tap into Succeed, Failed or Invalid. Enable gates both of these.
 */
#include "battle/shots/ShotCommandReserve.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "engine/Transform.h"

using Result = ShotReserveResult;

void ShotCommandReserve::setup(UnitBase* parent, const ShotEvent& evt) {
    RootCommandId = evt.commandId;
    SucceedCommand = ShotCommandType(evt.getExtraValueInt(0, 0));
    FailedCommand = ShotCommandType(evt.getExtraValueInt(1, 0));
    AcceptBegin = evt.getExtraValue(2, 0);
    AcceptEnd = evt.getExtraValue(3, 0);
    ExpireTime = evt.getExtraValue(4, 0);
    FirstFailed = evt.getExtraValueInt(5, 0);
    InterruptCheck = evt.getExtraValueInt(6, 0) != 0;
    ConditionTypeId = evt.getExtraValueInt(7, 0);
    ConditionValue = evt.getExtraValue(8, 0);
    EffectId = evt.effectId;
    NodeName = evt.nodes.empty() ? "" : evt.nodes.front();
    if (checkCondition(parent) == Result::Failed) return;
    Enable = true;
    isPlayBeginEffect_ = false;
}

Result ShotCommandReserve::checkCondition(UnitBase* parent) const {
    const UnitMainCtrl* main = parent->MainCtrl();
    const PlayerActionCtrl* action = parent->ActionCtrl();
    if (ConditionTypeId == 1 && main && ConditionValue > main->getStaminaRatio()) return Result::Failed;
    // A limit of 3 passes counts 0 to 2 and fails from 3 on. A unit without the control that a
    // condition reads passes that condition.
    if (ConditionTypeId == 2 && action && action->ShotComboCount >= int(ConditionValue)) return Result::Failed;
    return Result::Succeed;
}

Result ShotCommandReserve::checkTiming(float transitTime) const {
    if (!Enable || transitTime >= ExpireTime) return Result::Invalid;
    if (transitTime < AcceptBegin) return FirstFailed == FirstFailedTypeFailed ? Result::Failed : Result::Invalid;
    return transitTime < AcceptEnd ? Result::Succeed : Result::Failed;
}

void ShotCommandReserve::update(UnitBase* parent, ShotCtrl& shotCtrl, float transitTime) {
    if (!Enable) return;
    // Expiry is tested first, so a long frame that jumps from before AcceptBegin past ExpireTime
    // plays no effect.
    if (transitTime >= ExpireTime) return reset();
    if (isPlayBeginEffect_ || transitTime < AcceptBegin) return;
    isPlayBeginEffect_ = true;
    playEffect(parent, shotCtrl);
}

void ShotCommandReserve::playEffect(UnitBase* parent, ShotCtrl& shotCtrl) const {
    EffectManager* effects = EffectManager::Instance();
    if (!parent || EffectId.empty() || !effects) return;
    engine::Transform* node = parent->transform();
    if (!NodeName.empty()) node = shotCtrl.getNode(parent, node, NodeName, true);
    effects->playOneShot(EffectId, nullptr, node->position(), node->rotation(), engine::Vector3::one());
}

void ShotCommandReserve::reset() {
    Enable = isPlayBeginEffect_ = false;
    ConditionTypeId = FirstFailed = 0;
    ConditionValue = AcceptBegin = AcceptEnd = ExpireTime = 0;
    SucceedCommand = FailedCommand = ShotCommandType::None;
}
