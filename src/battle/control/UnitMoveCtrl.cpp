#include "battle/control/UnitMoveCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleDivisionSetting.h"
#include "battle/UnitVoiceManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/WindTrailDischarger.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/skills/JustCounts.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/time/AppTime.h"
#include "engine/Gradient.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include <cmath>

COMPONENT(UnitMoveCtrl)

using Common::AppTime;
using engine::Quaternion;
using engine::Transform;
using engine::Vector3;
using Mission = UnitTutorialCtrl::MissionType;

UnitMoveCtrl::UnitMoveCtrl() : dashDurationTimeChecker_(std::make_shared<UnitCtrl::Skill::JustCounts>()) {}
UnitMoveCtrl::~UnitMoveCtrl() = default;

void UnitMoveCtrl::loaded() { parentUnit_ = get<UnitBase>(); }

void UnitMoveCtrl::started() {
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!defines) return;
    dashStartStaminaRatio_ = defines->getValue("dashStartStaminaRatio");
    dashAbortSec_ = defines->getValue("dashAbortSec");
    accelForceThreshold_ = defines->getValue("accelForceThreshold");
    decelForceThreshold_ = defines->getValue("decelForceThreshold");
    fieldEffectInterval_ = defines->getValue("fieldLimitEffectInterval");
    fieldEffectIntervalAttack_ = defines->getValue("fieldLimitEffectIntervalAttack");
    evMoveLimitRangeRadius_ = defines->getValue("evMoveLimitRangeRadius");
    evMoveLimitRangeHeight_ = defines->getValue("evMoveLimitRangeHeight");
    evMoveSearchTarget_ = int(defines->getValue("evMoveSearchTarget")) == 1;
}

void UnitMoveCtrl::setupDivisionSetting(const BattleDivisionSetting& setting, int shortWeaponType, int legEquipType,
                                        int legArmaListIndex) {
    moveAccelRatio_ = moveAccelRatioBase_ = setting.accelRatio;
    moveDecelRatio_ = moveDecelRatioBase_ = setting.decelRatio;
    useDashStaminaSec_ = useDashStaminaSecBase_ = setting.dashStaminaSec;
    dashForceMax_ = dashForceMaxBase_ = setting.dashForceMax;
    dashStartForceMax_ = dashStartForceMaxBase_ = setting.dashStartForceMax;
    dashStartSec_ = dashStartSecBase_ = setting.dashStartSec;
    legArmaListIndex_ = legArmaListIndex;
    auto twoDigits = [](int number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    stepBaseParams_.setup("step_" + twoDigits(shortWeaponType) + "_" + twoDigits(legEquipType));
    stepParams_ = stepBaseParams_;
}

// --- each frame

void UnitMoveCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

void UnitMoveCtrl::update() {
    if (!isEnabled() || !parentUnit_ || !parentUnit_->MainCtrl()) return;
    updateDash();
    updateMove();
    parentUnit_->MainCtrl()->AssistFlickMove ? updateStepAssist() : updateStep();
    eventMove_.update(*parentUnit_);
    updatePosition();
    if (fieldEffectTime_ > 0) fieldEffectTime_ -= AppTime::DeltaTime();
    updateBuffParams();
    updateQuickTurn();
}

static bool isDemoPlaying() {
    const Battle* battle = Battle::Instance();
    return battle && battle->IsDemo() && !battle->IsDemoBossWarning();
}

void UnitMoveCtrl::eachLateUpdate() {
    if (!parentUnit_) return;
    if (!isDemoPlaying()) syncReceivePosition();
    if (isDash_) isMoveRequest_ = false; // it has to be asked for again
}

static void progressMission(const UnitBase& unit, Mission mission, bool isActive) {
    UnitTutorialCtrl* tutorial = unit.TutorialCtrl();
    if (!tutorial) return;
    isActive ? tutorial->progressActivateTime(mission, AppTime::DeltaTime()) : tutorial->resetActivateTime(mission);
}

// --- runs

void UnitMoveCtrl::requestMove(Vector3 direction, float forceRatio) {
    if (!isEnableMove_) return;
    resetEventMove();
    requestMoveForce_ = moveForceMax_ * forceRatio;
    moveDirection_ = direction;
    if (forceRatio > 0) isMoveRequest_ = true;
}

void UnitMoveCtrl::finishMove() {
    isMoveRequest_ = false;
    setDashMode(false);
    requestMoveForce_ = 0;
}

void UnitMoveCtrl::resetMove() {
    moveDirection_ = {};
    requestMoveForce_ = moveForce_ = 0;
}

void UnitMoveCtrl::updateMove() {
    if (isStep_ || isDash_) return;
    const UnitMainCtrl& main = *parentUnit_->MainCtrl();
    const float ratio = AppTime::DeltaRatio();
    isAccel_ = isMoveRequest_;
    if (isMoveRequest_) {
        const bool isFull = requestMoveForce_ >= moveForceMax_;
        if (isFull && main.getStaminaRatio() > dashStartStaminaRatio_) {
            moveForce_ = moveForceMax_;
            setDashMode(true);
        } else { // also at full force, when she is too tired for a dash
            moveForce_ = engine::lerp(moveForce_, requestMoveForce_, moveAccelRatio_ * ratio);
            if (requestMoveForce_ - accelForceThreshold_ < moveForce_) moveForce_ = requestMoveForce_;
        }
    } else if (moveForce_ < decelForceThreshold_) {
        moveForce_ = 0;
        moveDirection_ = parentUnit_->transform()->forward();
    } else {
        moveForce_ = engine::lerp(moveForce_, 0, engine::Time::timeScale() * moveDecelRatio_ * ratio);
    }
    if (main.OverHeat) moveForce_ = std::min(moveForce_, moveForceMax_ * main.OverheatSpeedRatio());
    progressMission(*parentUnit_, Mission::Move, isAccel_);
}

// --- dashes, as long as there is stamina

static const char* const dashSoundList_g[2][2] = {{"se_boost_start_01", "se_wc_fly_step"},
                                                  {"se_boost_lp_01", "se_wc_fly_idle"}};

void UnitMoveCtrl::setDashMode(bool enable) {
    if (enable == isDash_) return;
    UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (enable && EnableDash) {
        if (!parentUnit_->LockCtrl() || !parentUnit_->LockCtrl()->getLockTarget()) return;
        isDash_ = true;
        if (main) main->StaminaRecover(false);
        parentUnit_->playSE(dashSoundList_g[0][legArmaListIndex_], true);
        seHandleBoost_ = parentUnit_->playSE(dashSoundList_g[1][legArmaListIndex_], true);
        setVernierAnim(moveDirection_, false);
        if (parentUnit_->ActionCtrl()) parentUnit_->ActionCtrl()->resetShotCommandReserve();
    } else {
        isDash_ = false;
        dashAccelTime_ = 0;
        if (main) main->StaminaRecover(true);
        parentUnit_->stopSE(seHandleBoost_);
        resetVernierAnim();
    }
    noInputDashSec_ = 0;
}

void UnitMoveCtrl::updateDash() {
    const float dt = AppTime::DeltaTime();
    dashDurationTime_ = isDash_ ? dashDurationTime_ + dt : 0;
    dashDurationTimeChecker_->update(dashDurationTime_, false);
    if (isStep_) return;
    if (isDash_) {
        isAccel_ = true;
        if (requestMoveForce_ >= 1) {
            requestMoveForce_ = dashAccelTime_ < dashStartSec_ ? dashStartForceMax_ : dashForceMax_;
            dashAccelTime_ += dt;
        }
        if (requestMoveForce_ >= 1 && parentUnit_->MainCtrl()->getStaminaRatio() > 0)
            continueDash(dt);
        else
            setDashMode(false);
    }
    progressMission(*parentUnit_, Mission::Dash, isDash_);
}

void UnitMoveCtrl::continueDash(float dt) {
    UnitMainCtrl& main = *parentUnit_->MainCtrl();
    moveForce_ = engine::lerp(moveForce_, requestMoveForce_, moveAccelRatio_ * AppTime::DeltaRatio());
    main.useStaminaRatio(dt / useDashStaminaSec_, 0);
    if (main.AssistDashEnd) {
        const MouseCtrl* touch = parentUnit_->getActiveMouseCtrl();
        if ((!touch || touch->Swipe() != MouseState::Keep) && !isEnableStepMove()) setDashMode(false);
        return;
    }
    if (noInputDashSec_ >= dashAbortSec_) return finishMove();
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    if (!action) return;
    const bool isBusy = isMoveRequest_ || action->getAttackState() != PlayerAttackState::None;
    noInputDashSec_ = isBusy ? 0 : noInputDashSec_ + dt;
}

// --- where that leads

Vector3 UnitMoveCtrl::calcMoveVector() const {
    if (isStep_) return moveDirection_ * (stepParams_.calcStepSize(stepTime_) * AppTime::DeltaTime());
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!(moveForce_ > 0) || !defines) return {};
    const float paramMin = defines->getValue("moveSpeedParamMin"), paramMax = defines->getValue("moveSpeedParamMax");
    const float valueMin = defines->getValue("moveSpeedValueMin"), valueMax = defines->getValue("moveSpeedValueMax");
    const float speed = parentUnit_->getBattleParam()->fixedMoveSpeed;
    const float share =
        paramMax == paramMin ? 0 : std::max(paramMin, std::min(speed, paramMax)) / (paramMax - paramMin);
    const float value = valueMin + (valueMax - valueMin) * share; // in 1/60 s
    return moveDirection_ * (moveForce_ * AppTime::TimeScale() * value * AppTime::DeltaRatio());
}

void UnitMoveCtrl::updatePosition() {
    if (std::exchange(hitPushBack, false) && !isDemoPlaying()) {
        parentUnit_->setKnockBackParams(hitPushBackForce, hitPushVector, true);
        playFieldLimitEffect(hitPosition, Quaternion::look(hitPushVector), true, false);
        moveForce_ = 0;
    }
    const Vector3 attraction = calcAttraction(), now = parentUnit_->transform()->position();
    Vector3 next = adjustYForLockTargetIfNeeded(now, now + calcMoveVector()) + attraction;
    if (CheckMoveLimit) checkMoveLimit(next);
    parentUnit_->transform()->setPosition(next);
}

void UnitMoveCtrl::quickTurn(Vector3 direction) {
    isQuickTurn_ = true;
    quickTurnDirection_ = direction;
    finishMove();
}

void UnitMoveCtrl::updateQuickTurn() {
    if (!isQuickTurn_) return;
    Transform* place = parentUnit_->transform();
    const bool isLocked = parentUnit_->LockCtrl() && parentUnit_->LockCtrl()->getLockTarget();
    if (!isLocked && engine::angle(place->forward(), quickTurnDirection_) >= 5) {
        place->setRotation(engine::lerp(place->rotation(), Quaternion::look(quickTurnDirection_),
                                        quickTurnLerpRatio_ * AppTime::TimeScale()));
    } else {
        isQuickTurn_ = false;
        quickTurnDirection_ = place->forward();
    }
}

// --- pulled by bullets

void UnitMoveCtrl::setAttractionParams(float power, float distance, Vector3 direction) {
    auto weight = [](float p, float d) {
        d = std::max(d, 0.01f);
        return p / (d * d);
    };
    float before = weight(attractionPower_, attractionDistance_), added = weight(power, distance);
    const float sum = before + added;
    if (sum <= 0.0001f) return;
    before /= sum;
    added /= sum;
    attractionPower_ = attractionPower_ * before + power * added;
    attractionDistance_ = attractionDistance_ * before + distance * added;
    attractionDirection_ = (attractionDirection_ * before + direction * added).normalized();
}

void UnitMoveCtrl::resetAttractionParams() {
    attractionPower_ = attractionDistance_ = 0;
    attractionDirection_ = attractionVector_ = {};
}

Vector3 UnitMoveCtrl::calcAttraction() {
    if (AppTime::TimeScale() == 0) return {};
    if (attractionDistance_ > 0) {
        const float distance = std::max(attractionDistance_, 0.01f);
        attractionVector_ = attractionDirection_ * std::min(distance, attractionPower_ / (distance * distance));
    } else {
        attractionVector_ *= 0.25f;
    }
    attractionPower_ = attractionDistance_ = 0;
    attractionDirection_ = {};
    if (attractionVector_.lengthSquared() < 0.01f) resetAttractionParams();
    return attractionVector_ * AppTime::TimeScale();
}

// --- another player's character

void UnitMoveCtrl::requestMoveReceive(Vector3 position, Vector3 direction, float force, bool dash) {
    if (isDemoPlaying()) return;
    receivePositionUpdate_ = false;
    if (force <= syncPositionForceRatio_) {
        if ((position - parentUnit_->transform()->position()).lengthSquared() > forceSyncPositionDistSqr_) {
            parentUnit_->transform()->setPosition(position);
        } else {
            receivePosition_ = position;
            receivePositionUpdate_ = true;
        }
    }
    if (!isEnableMove_) return;
    setDashMode(dash);
    requestMoveForce_ = force;
    moveDirection_ = direction;
    if (force > 0)
        isMoveRequest_ = true;
    else
        finishMove();
}

void UnitMoveCtrl::syncReceivePosition() {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (!main || !main->Receiver || !receivePositionUpdate_ || moveForce_ >= syncPositionForceRatio_) return;
    Transform* place = parentUnit_->transform();
    place->setPosition(lerp(place->position(), receivePosition_, syncPositionRatio_));
}

// --- buffs

void UnitMoveCtrl::updateBuffParams() {
    if (isStep_ || !std::exchange(IsBuffParamDirty, false)) return;
    const auto& buffs = *parentUnit_->getBattleParam()->buffParams;
    stepParams_.updateBuffParams(buffs.stepParams, stepBaseParams_);
    const auto& weight = buffs.weightParams;
    moveAccelRatio_ = std::max(0.f, moveAccelRatioBase_ * (1 + weight.weightDivisionAccelRatioPct));
    moveDecelRatio_ = std::max(0.f, moveDecelRatioBase_ * (1 + weight.weightDivisionDecelRatioPct));
    useDashStaminaSec_ = useDashStaminaSecBase_ * (1 + weight.weightDivisionDashStaminaSecPct);
    if (useDashStaminaSec_ <= 0) useDashStaminaSec_ = 0.001f;
    dashForceMax_ = dashForceMaxBase_ * (1 + weight.weightDivisionDashForceMaxPct);
    dashStartForceMax_ = dashStartForceMaxBase_ * (1 + weight.weightDivisionDashStartForceMaxPct);
    dashStartSec_ = dashStartSecBase_ * (1 + weight.weightDivisionDashStartSecPct);
}

// --- steps

// Exactly between two sides is sideways.
static StepDirection sideOf(Vector3 local) {
    local = local.normalized();
    if (std::abs(local.x) < std::abs(local.z)) return local.z > 0 ? StepDirection::Forward : StepDirection::Backward;
    return local.x < 0 ? StepDirection::Left : StepDirection::Right;
}

bool UnitMoveCtrl::isEnableStepMove() const {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    return main && main->getStaminaRatio() >= stepParams_.needStamina;
}

bool UnitMoveCtrl::isEnableCancelStep() const {
    return isRainbowStep_ ? stepTime_ > 1 / 30.f : stepParams_.isEnableCancel(stepTime_);
}

bool UnitMoveCtrl::requestStepMove(Vector3 direction) {
    if (!isEnableStepMove()) return false;
    UnitBase& unit = *parentUnit_;
    PlayerActionCtrl* action = unit.ActionCtrl();
    if (UnitBase::debugResetKnockBackFromAction_g) unit.resetKnockBackParams();
    IsJustTimingStep = action && action->getAttackCtrl() && action->getAttackCtrl()->checkJustStep();
    if (IsJustTimingStep && EffectManager::Instance())
        EffectManager::Instance()->playOneShot("eff1_1022_01", nullptr, unit.getCenter(), {}, Vector3::one() * 2);
    const bool wasAttacking = action && action->getAttackState() == PlayerAttackState::Attack;
    if (action) action->attackCancel(true);
    finishMove();
    resetMove();
    if (unit.ChargeCtrl()) unit.ChargeCtrl()->requestChargeReset();
    if (action) action->resetShotCommandReserve();

    moveDirection_ = direction;
    isStep_ = true;
    stepTime_ = 0;
    const StepDirection side = stepParams_.stepDirection = sideOf(unit.transform()->directionToLocal(direction));
    if (UnitMainCtrl* main = unit.MainCtrl()) {
        main->useStaminaRatio(stepParams_.useStamina, 0);
        if (stepParams_.getInvincibleTime() > main->disableBodyColliderTime())
            main->setDisableBodyCollider(stepParams_.getInvincibleTime());
    }
    if (unit.AvatarCtrl()) {
        constexpr std::string_view motions[] = {UnitAnimId::STEP_LEFT_ID, UnitAnimId::STEP_RIGHT_ID,
                                                UnitAnimId::STEP_FOR_ID, UnitAnimId::STEP_BACK_ID};
        unit.AvatarCtrl()->requestAnim({std::string(motions[int(side)]), true, false, 0.2f, false});
        if (side == StepDirection::Forward) setVernierAnim(Vector3::forward(), true);
    }
    const bool isSideways = side == StepDirection::Left || side == StepDirection::Right;
    auto* ui = BattleUI::BattleUICtrl::Instance();
    if (ui && isSideways && unit.LockCtrl() && !unit.LockCtrl()->getLockTarget())
        ui->lookSideTarget(side == StepDirection::Right ? BattleUI::TargetArrowZone::Right
                                                        : BattleUI::TargetArrowZone::Left);
    isRainbowStep_ = wasAttacking;
    playStepTrail(wasAttacking && !action->isActiveSpCombo() && !action->isActiveSpAltShot());
    if (unit.TutorialCtrl()) unit.TutorialCtrl()->activateFlag(Mission::Step);
    unit.playSE("se_boost_start_01", true);
    if (ui && unit.isCurrentPlayer()) ui->disableSkillButtons();
    if (auto* voices = UnitVoiceManager::Instance()) voices->stepMove(&unit, int(side));
    IsCombatRangeStep = action && action->isCombatRange();
    resetEventMove();
    return true;
}

void UnitMoveCtrl::cancelStep() {
    stepTrailStop_->Dispose();
    isStep_ = isRainbowStep_ = IsCombatRangeStep = IsJustTimingStep = false;
    resetVernierAnim();
    auto* ui = BattleUI::BattleUICtrl::Instance();
    if (ui && parentUnit_->isCurrentPlayer()) ui->enableSkillButtons();
}

void UnitMoveCtrl::updateStep() {
    if (!isStep_) return;
    if (stepParams_.isFinish(stepTime_)) return cancelStep();
    stepTime_ = std::max(0.f, stepTime_) + AppTime::DeltaTime();
}

void UnitMoveCtrl::updateStepAssist() {
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    const bool isNear = IsCombatRangeStep || (action && action->isCombatRange());
    if (isStep_ && isNear && stepParams_.isEnableCancel(stepTime_) &&
        parentUnit_->MainCtrl()->getStaminaRatio() > dashStartStaminaRatio_) {
        IsStepToDash = true;
        cancelStep();
    } else {
        updateStep();
    }
}

// --- seen

void UnitMoveCtrl::setVernierAnim(Vector3 direction, bool isLocal) {
    constexpr std::string_view states[] = {UnitAnimId::VERNIER_LEFT_ID, UnitAnimId::VERNIER_RIGHT_ID,
                                           UnitAnimId::VERNIER_FOR_ID, UnitAnimId::VERNIER_BACK_ID};
    if (!parentUnit_->AvatarCtrl()) return;
    if (!isLocal) direction = parentUnit_->transform()->directionToLocal(direction);
    parentUnit_->AvatarCtrl()->setVernierAnim(states[int(sideOf(direction))]);
}
void UnitMoveCtrl::resetVernierAnim() {
    if (parentUnit_->AvatarCtrl()) parentUnit_->AvatarCtrl()->setVernierAnim(UnitAnimId::VERNIER_IDLE_ID);
}

static engine::Colour hue(float h) { // saturated and bright
    auto part = [&](float offset) { return engine::clamp01(std::abs(std::fmod(h * 6 + offset, 6.f) - 3) - 1); };
    return {part(0), part(4), part(2), 1};
}
static const engine::Gradient& rainbow() {
    static const engine::Gradient gradient = [] {
        std::vector<engine::Gradient::ColourKey> colours;
        std::vector<engine::Gradient::AlphaKey> alphas;
        for (int i = 0; i < 7; i++) {
            colours.push_back({hue(float(i) / 7), float(i) / 6});
            alphas.push_back({1, float(i) / 6});
        }
        return engine::Gradient(colours, alphas);
    }();
    return gradient;
}

static WindTrailDischarger* trails() {
    return Battle::Instance() ? Battle::Instance()->WindTrailDischarger() : nullptr;
}

void UnitMoveCtrl::playStepTrail(bool isRainbow) {
    stepTrailStop_->reset();
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    const engine::Colour colour = isRainbow || !main ? engine::Colour::white() : main->InvincibleColor();
    if (trails())
        stepTrail_.set(trails()
                           ->play(parentUnit_->getCenterTransform(), colour, isRainbow ? &rainbow() : nullptr,
                                  stepParams_.StepTime() * 0.6f, stepTrailStop_)
                           .bindTo(*this)
                           .subscribe([](auto&) {}));
    stopWindTrail();
}

void UnitMoveCtrl::playWindTrail(engine::Colour colour, float sec) {
    dashTrailStop_->reset();
    if (trails())
        dashTrail_.set(trails()
                           ->play(parentUnit_->transform(), colour, nullptr, sec, dashTrailStop_)
                           .bindTo(*this)
                           .subscribe([](auto&) {}));
}
void UnitMoveCtrl::stopWindTrail() { dashTrailStop_->Dispose(); }

void UnitMoveCtrl::resetEffect() {
    if (AppTime::DeltaTime() <= 0) return;
    stepTrail_.set({});
    dashTrail_.set({});
    stepTrailStop_->Dispose();
    dashTrailStop_->Dispose();
}

// --- glides

void UnitMoveCtrl::requestEventMoveTP(const UnitEventMove::TargetMove& move) {
    eventMove_.requestTP(*parentUnit_, move, evMoveSearchTarget_);
}

void UnitMoveCtrl::requestEventMove(int commandId, std::span<const float> v) {
    using Move = UnitEventMove;
    auto ease = [](float type) { return MathUtil::intToEaseType(int(type)); };
    auto follow = [&](size_t at) {
        if (v.size() >= at + 2)
            eventMove_.requestDecelEvent(Move::DecelEventType(int(v[at])), int(v[at + 1]), commandId);
    };
    if (v.size() < 10) return;
    if (Move::EventMoveType(int(v[0])) == Move::EventMoveType::MoveDirection && v[0] == 0) {
        requestEventMoveMD({{v[1], v[2], v[3]}, v[4], ease(v[5]), ease(v[6]), v[7], v[8], v[9]});
        follow(10);
    } else if (v[0] == 1 && v.size() >= 11) {
        requestEventMoveTP({{v[1], v[2], v[3]}, v[4], v[5], ease(v[6]), ease(v[7]), v[8], v[9], v[10]});
        follow(11);
    }
}
