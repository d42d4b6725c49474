/*
 * Loads a unit's figure, hangs it under the unit and keeps its motions, speed and position up to
 * date. setup() starts the load and take() wires up the figure when it arrives; until then
 * isSetup_ holds the motions back. Callers leave one pending request, which update() plays before
 * it picks a moving motion from the averaged direction and force. The freeze after a special
 * attack, the hit stop and the shaking are timers counted down in that same update.
 */
#include "battle/control/UnitAvatarCtrl.h"
#include "avatar/AvatarBuilder.h"
#include "avatar/MirelAvatar.h"
#include "avatar/MirelAvatarProvider.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleStartSetting.h"
#include "battle/cameras/NearLook.h"
#include "battle/cameras/ShinyLook.h"
#include "battle/cameras/UnitGearBlinkCtrl.h"
#include "battle/cameras/UnitShiningCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitTransAmCtrl.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/skills/JustCounts.h"
#include "battle/units/UnitAnimId.h"
#include "battle/units/UnitBase.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/Report.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "net/realtime/ObjId.h"
#include <cmath>

COMPONENT(UnitAvatarCtrl)

using Common::AppTime;
using engine::Vector2;
using engine::Vector3;

// --- her figure comes

UnitAvatarCtrl::UnitAvatarCtrl()
    : armOptionPartsStateChecker_(std::make_shared<UnitCtrl::Skill::JustCounts>()),
      legOptionPartsStateChecker_(std::make_shared<UnitCtrl::Skill::JustCounts>()) {}
UnitAvatarCtrl::~UnitAvatarCtrl() = default;

void UnitAvatarCtrl::fields(engine::Fields& f) {
    f("offsetHeight", offsetHeight);
    f("pool_", pool_);
}
void UnitAvatarCtrl::loaded() { parentUnit_ = get<UnitBase>(); }
void UnitAvatarCtrl::started() {
    // Starting from the present scale keeps the first updateAnimSpeed() from seeing a change that
    // did not happen.
    prevTimeScale_ = AppTime::TimeScale();
    // Without a battle or its defines, the times set in the header stay in force.
    if (BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr) {
        defaultFinishSpComboFreezeTime_ = defines->getValue("finishSpComboFreezeTime");
        finishSpComboInvTime_ = defines->getValue("finishSpComboInvTime");
    }
}
void UnitAvatarCtrl::destroyed() {
    disposeBuilder();
    // The glows are made in take(), so they are still null when no figure ever came.
    for (const auto& glow : {unitShiningCtrl_, spModelShiningCtrl_})
        if (glow) glow->Dispose();
    if (spComboShiningCtrl_) spComboShiningCtrl_->Dispose();
    provider_ = nullptr;
    vernierNodeList_.clear();
}
void UnitAvatarCtrl::disposeBuilder() {
    // The pointer is kept, so getBuilder() returns the disposed builder until setup() makes a new
    // one.
    if (builder_) builder_->Dispose();
}

void UnitAvatarCtrl::setup(std::shared_ptr<UserData::Unit> playerSetting, const ObjId& id,
                           std::function<void(bool)> callback) {
    using namespace Common::Avatar;
    // A second setup() gives up the builder of the first before it starts its own load.
    disposeBuilder();
    builder_ = std::make_shared<AvatarBuilder>();
    const int slot = id.PlayerSlot();
    const BattleStartSetting* start = Battle::Instance() ? Battle::Instance()->StartSetting() : nullptr;
    const bool hasOwnStart = start && start->getMotionType(slot) == 1;
    const AnimationRule::Param param{
        hasOwnStart ? AnimationRule::RuleType::ActressNumber : AnimationRule::RuleType::Normal, slot, slot};
    // All three handlers below share this one callback, and whichever comes first uses it up. When
    // a figure arrives, finish(true) empties it, so the finish(false) at the end of the stream
    // finds nothing to call. An empty callback is passed over in the same way.
    auto tell = std::make_shared<std::function<void(bool)>>(std::move(callback)); // once
    auto finish = [tell](bool isThere) {
        if (auto call = std::exchange(*tell, nullptr)) call(isThere);
    };
    builder_->load(std::move(playerSetting), AvatarSetting::create(AvatarModelMode::Battle), param, nullptr)
        .bindTo(*this)
        .subscribe(
            [this, finish](const engine::Ref<engine::Object>& avatar) {
                // The figure is wired up before the callback runs, so the caller can already use
                // the provider and play motions.
                if (avatar) take(avatar);
                finish(avatar);
            },
            [finish](std::exception_ptr error) {
                Diagnostics::Error::stop(engine::textOf(error));
                finish(false);
            },
            [finish] { finish(false); });
}

void UnitAvatarCtrl::take(engine::Object* avatar) {
    avatarObj_ = avatar;
    engine::Transform* place = avatar->transform();
    place->setParent(transform(), false);
    place->setLocal({0, offsetHeight, 0}, {}, Vector3::one());
    // Everything below reads its materials, renderers and nodes from the provider, so it has to be
    // set first.
    provider_ = builder_->AvatarProvider();
    object()->getOrAdd<NearLook>()->setup(provider_);
    animator_ = provider_->BodyAnimator();
    animator_->setEnabled(true);
    provider_->setAlphaBlend(false);
    provider_->setOutLineWidth(outlineWidth_);
    provider_->setLineColor(DefaultOutLineColor);
    unitShiningCtrl_ = std::make_shared<UnitShiningCtrl>();
    unitShiningCtrl_->setup(provider_);
    const auto look = [](const char* colour, const auto& materials, const auto& renderers) {
        return std::make_shared<ShinyLook>(colour, materials, renderers);
    };
    spModelShiningCtrl_ = std::make_shared<UnitShiningCtrl>();
    spModelShiningCtrl_->setup(look("_RimColor", provider_->SpModelMaterialList(), provider_->SpModelRenderers()));
    spComboShiningCtrl_ = std::make_shared<UnitTransAmCtrl>();
    spComboShiningCtrl_->setup(provider_);
    const auto blink = [&](const auto& materials, const auto& renderers) {
        return std::make_shared<UnitGearBlinkCtrl>(look("_AmbientLight", materials, renderers));
    };
    BodyBlinkCtrl = blink(provider_->BodyMaterialList(), provider_->BodyRenderers());
    ArmBlinkCtrl = blink(provider_->ArmMaterialList(), provider_->ArmRenderers());
    LegBlinkCtrl = blink(provider_->LegMaterialList(), provider_->LegRenderers());
    collectNodes();
    if (engine::Transform* hip = getCollectNode("Body_1_hip"); hip && pool_) // she also leaps without her place
        pool_->transform()->setParent(hip, false);
    isSetup_ = true;
    // A weapon mode chosen during the load was merely remembered, because there was no provider to
    // show it. It is applied here, as an initial mode and therefore without the sound.
    changeWeaponMode(weaponMode_, true);
}

void UnitAvatarCtrl::setActiveAvatarObj(bool active) {
    if (avatarObj_) avatarObj_->setActive(active);
}
engine::Transform* UnitAvatarCtrl::getCollectNode(const std::string& nodeName) const {
    return provider_ && provider_->Avatar() ? provider_->Avatar()->getCollectNode(nodeName) : nullptr;
}

// --- each frame

void UnitAvatarCtrl::eachUpdate() {
    // With the debug flag on, the frame hook does nothing and update() has to be called from
    // elsewhere.
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

void UnitAvatarCtrl::update() {
    if (!isEnabled() || !parentUnit_) return;
    // At time scale 0 the motions, weapon timer, shaking and option parts stand still.
    // updateAnimSpeed() below still runs, since it is what passes the scale of 0 on to the figure.
    if (AppTime::TimeScale() > 0) {
        updateAnim();
        updateWeaponAnim();
        updateOffset();
        updateOptionParts();
    }
    if (!isSetup_) return;
    updateAnimSpeed();
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    if (!action) return;
    IsActiveSpCombo = action->isActiveSpCombo();
    // The special shot counts as active just until its effect is being carried out.
    IsActiveSpAltShot = action->isActiveSpAltShot() && !action->isExecSpAltShotEffect();
}

// Counts a special motion's time down; true while it goes on.
static bool isRunning(bool& isExec, float& time) {
    // The frame in which the time runs out already returns false, so the moving motions come back
    // in that frame and not one later.
    if (time > 0) time -= AppTime::DeltaTime();
    if (time <= 0) isExec = false;
    return isExec;
}

void UnitAvatarCtrl::updateAnim() {
    if (!isSetup_ || !animator_) return;
    // Requests come before the checks below, so a motion that was asked for also plays when the
    // unit is dead, restricted or has EnableUpdate off.
    updateAnimChange();
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (!parentUnit_->isAlive || !EnableUpdate || parentUnit_->isActionRestrict()) return;
    if (main && main->isExecuteCharaChange()) return;
    // While the combo's freeze goes on, the timer of the special mode below is not reached and
    // keeps its time.
    if (isRunning(execFinishSpCombo_, finishSpComboFreezeTime_)) return;
    if (isRunning(execFinishSpMode_, finishSpModeFreezeTime_)) return;
    if (!main || main->checkFreeze()) return;
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    if (!parentUnit_->MoveCtrl() || !parentUnit_->LockCtrl() || !action) return;
    // The samples are also taken during an attack, so the direction is up to date when the moving
    // motion returns.
    updateBlendParams();
    if (action->getAttackState() != PlayerAttackState::Attack) setMoveMotion();
}

// --- motions that are asked for

void UnitAvatarCtrl::requestAnimDirect(AnimRequest request) {
    requestAnim(std::move(request));
    // Plays at once instead of in the next update. Before the figure is there, the request stays
    // pending.
    if (isSetup_) updateAnimChange();
}

// Needs animator and provider; both callers check isSetup_ first.
void UnitAvatarCtrl::updateAnimChange() {
    if (request_.id.empty()) return;
    // The request is taken out before it plays, so it plays once, and an empty id means that
    // nothing is pending.
    const AnimRequest request = std::exchange(request_, {});
    // Weapons are switched only when the kind of motion changes: a skill after a normal motion
    // hides them, and the next normal motion shows them again.
    if (std::exchange(isExecSkillAnim_, request.isSkill) != request.isSkill) setActiveEquipNodes(!request.isSkill);
    // A hit stop belongs to the motion it hit and must not slow down the new one.
    abortHitStop();
    request.fade && !request.force ? fade(request.id, request.fadeTime) : play(request.id, request.force);
}

void UnitAvatarCtrl::play(const std::string& state, bool force) {
    // Without force, a motion that already plays outside a transition is left running. During a
    // transition it is started anyway, because the figure may be on its way to another state.
    if (force || animator_->isInTransition(0) || !animator_->current(0).is(state))
        provider_->playSyncAnimation(state, 0, 0);
    currentMotionId_ = state;
}

void UnitAvatarCtrl::fade(const std::string& state, float time) {
    // In a transition the state she is heading for counts, not the one she is leaving. Otherwise a
    // call in each frame would start the same fade again and again.
    const bool isInTransition = animator_->isInTransition(0);
    if (!(isInTransition ? animator_->next(0) : animator_->current(0)).is(state)) {
        // Turning back to the state she is just leaving takes less time the less of the transition
        // has passed: a factor of 0.25 makes 0.05 s out of a fade of 0.2 s.
        if (isInTransition && animator_->current(0).is(state)) time *= float(animator_->transitionTime(0)); // back
        provider_->playSyncCrossFadeAnimation(state, time);
    }
    currentMotionId_ = state;
}

void UnitAvatarCtrl::resetSkillAnimSetting() {
    // Shows the weapons again only if a skill motion had hidden them, so other calls leave their
    // state alone.
    if (std::exchange(isExecSkillAnim_, false)) setActiveEquipNodes(true);
}

void UnitAvatarCtrl::resetAnimSpeed() {
    requestAnimSpeed_ = 1;
    abortHitStop();
}
void UnitAvatarCtrl::requestHitStop(float sec, float speed) {
    hitStopSec_ = sec;
    hitStopSpeed_ = speed;
}
void UnitAvatarCtrl::abortHitStop() { requestHitStop(0, 1); }

void UnitAvatarCtrl::updateAnimSpeed() {
    float speed = requestAnimSpeed_;
    // A hit stop replaces the requested speed and does not multiply it. The frame in which it runs
    // out still uses its speed; the requested one returns in the next.
    if (hitStopSec_ > 0) {
        hitStopSec_ -= AppTime::DeltaTime();
        speed = hitStopSpeed_;
    }
    const float scale = AppTime::TimeScale();
    // The provider is told only about changes. A speed of 1.5 at time scale 0.5 is sent as 0.75,
    // while currentAnimSpeed_ keeps 1.5.
    if (speed != currentAnimSpeed_ || scale != prevTimeScale_) {
        provider_->setAnimSpeed(speed * scale);
        provider_->setSpSkillAnimSpeed(speed * scale);
        provider_->setShortWeaponAnimSpeed(speed * scale);
        provider_->setLongWeaponAnimSpeed(speed * scale);
    }
    currentAnimSpeed_ = speed;
    prevTimeScale_ = scale;
}

// --- how far a motion is

bool UnitAvatarCtrl::isAnimEnd(const std::string& motionId, float limit) const {
    // Time counts in lengths of the motion, so 1 is once through. During a fade the current state
    // is still the old one, and the new motion is not at its end.
    return animator_ && animator_->current(0).is(motionId) && animator_->current(0).time >= limit;
}
bool UnitAvatarCtrl::isAnimEndCurrentState(float limit) const {
    return animator_ && animator_->current(0).time >= limit;
}
bool UnitAvatarCtrl::isLooping() const { return animator_ && animator_->current(0).loop; }

float UnitAvatarCtrl::getAnimTime(const std::string& motionId) const {
    if (!isActiveAndEnabled() || !animator_) return 0;
    const engine::StateInfo state = animator_->current(0);
    if (!state.is(motionId)) return 0;
    // A loop at 2.25 gives 0.25, while a motion without loop stays at 1 once it is over.
    return float(state.time <= 1 ? state.time : state.loop ? state.time - std::floor(state.time) : 1);
}
float UnitAvatarCtrl::getAnimTimeCurrentState() const {
    if (!isActiveAndEnabled() || !animator_) return 0;
    const double time = animator_->current(0).time;
    // Unlike getAnimTime(), this wraps without asking for a loop: 1.25 gives 0.25 in either case.
    return float(time <= 1 ? time : time - std::floor(time));
}
float UnitAvatarCtrl::getAttackAnimScale() const {
    // The text comparison works because of the fixed length of three. Without it, a longer id such
    // as "d01x" would also sort between the two bounds.
    const bool isStrike = currentMotionId_.size() == 3 && currentMotionId_ >= "d01" && currentMotionId_ <= "d05";
    return isStrike ? 2 : 1;
}

// --- the end of special attacks

void UnitAvatarCtrl::requestFinishSpComboAnim() {
    // The time is set before beginFinish(), which reads it and refuses when it is 0 or less.
    finishSpComboFreezeTime_ = defaultFinishSpComboFreezeTime_;
    execFinishSpCombo_ =
        beginFinish(std::string(UnitAnimId::FINISH_SP_COMBO_ID), finishSpComboFreezeTime_, finishSpComboInvTime_);
}
void UnitAvatarCtrl::requestFinishSpModeAnim(const std::string& animId, float freezeTime, float invincibleTime) {
    finishSpModeFreezeTime_ = freezeTime;
    execFinishSpMode_ = beginFinish(animId, freezeTime, invincibleTime);
}
bool UnitAvatarCtrl::beginFinish(const std::string& animId, float freezeTime, float invincibleTime) {
    // The altered shot animations end in any case, even if there is no freeze time and so no
    // closing motion.
    enableAltShotMode(false);
    if (freezeTime <= 0) return false;
    // Forced, so that it starts again where the same motion still plays. It waits for the next
    // updateAnimChange().
    requestAnim({animId, true});
    if (parentUnit_->MainCtrl()) parentUnit_->MainCtrl()->setDisableBodyCollider(invincibleTime);
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->finishMove();
    return true;
}
void UnitAvatarCtrl::abortFinishSpComboAnim() {
    // Ends the freeze alone; a closing motion that has started or is still pending is not taken
    // back.
    execFinishSpCombo_ = false;
    finishSpComboFreezeTime_ = 0;
}
void UnitAvatarCtrl::abortFinishModeAnim() {
    execFinishSpMode_ = false;
    finishSpModeFreezeTime_ = 0;
}
void UnitAvatarCtrl::enableAltShotMode(bool enable) {
    Common::Avatar::MirelAvatar* body = provider_ ? provider_->Avatar() : nullptr;
    if (!body) return;
    enable ? body->applyAlterAnimation(Common::Avatar::AvatarAnimation::AlterType::SpComboShot)
           : body->revertAlterAnimation();
}
void UnitAvatarCtrl::setVernierAnim(std::string_view state) {
    if (provider_) provider_->setVernierAnim(std::string(state));
}

// --- how she moves

void UnitAvatarCtrl::resetBlendParams() {
    // Old samples would otherwise pull the next direction and strength towards the earlier
    // movement.
    blendVectorSample_.removeAll();
    blendScaleSample_.removeAll();
}

void UnitAvatarCtrl::updateBlendParams() {
    const UnitMoveCtrl& move = *parentUnit_->MoveCtrl();
    // Turned into the unit's own axes, so that x means sideways and z ahead wherever she faces.
    // The caller has checked MoveCtrl().
    const Vector3 way = parentUnit_->transform()->directionToLocal(move.getMoveDirection()).normalized();
    blendScaleSample_.addSample(std::min(move.getRequestMoveForce(), 1.f));
    blendVectorSample_.addSample({way.x, way.z});
}

// To the edge of a square, and as far towards it as she is fast.
Vector2 UnitAvatarCtrl::calcBlendVector() const {
    const Vector2 way = blendVectorSample_.Average().normalized();
    const float longest = std::max(std::abs(way.x), std::abs(way.y));
    // A direction of (0.6, 0.8) is divided by 0.8 and becomes (0.75, 1); with an average force of
    // 0.5 the result is (0.375, 0.5). Without a direction there is nothing to divide by, and she
    // stands.
    return longest == 0 ? Vector2() : way / longest * blendScaleSample_.Average();
}

void UnitAvatarCtrl::setMoveMotion() {
    const UnitMoveCtrl* move = parentUnit_->MoveCtrl();
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    const UnitLockCtrl* lock = parentUnit_->LockCtrl();
    // It can be called from outside too, so it repeats the checks of updateAnim(). During a step
    // the motion is left as it is.
    if (!isSetup_ || !move || !action || !lock || move->isStep()) return;
    const Vector2 blend = calcBlendVector();
    resetSkillAnimSetting();
    // Standing without a target has a motion of its own just for the long weapon; with other modes
    // the last motion goes on.
    if (!lock->getLockTarget() && blend == Vector2()) {
        if (weaponMode_ == WeaponMode::Long) fade(std::string(UnitAnimId::LONG_STAY_ID), fadeTime_);
        return;
    }
    const bool isSpCombo = action->getAttackCtrl() && action->getAttackCtrl()->isExecSpCombo();
    std::string_view motion;
    // The order decides: shoot mode wins over a special combo, but attack mode gives way to it.
    if (action->isAttackMode())
        motion = isSpCombo ? UnitAnimId::BLEND_SP_COMBO : UnitAnimId::BLEND_COMBAT_ID;
    else if (action->isShootMode())
        motion = UnitAnimId::BLEND_SHOOTING_ID;
    else if (isSpCombo)
        motion = UnitAnimId::BLEND_SP_COMBO;
    else if (action->isExArmMode())
        motion = UnitAnimId::BLEND_INTERLOCK_COMBAT_ID;
    else
        return;
    // During any other attack state the motion is not changed, though the blend below still
    // follows her movement.
    if (action->getAttackState() == PlayerAttackState::None) fade(std::string(motion), fadeTime_);
    provider_->setBlendTreeParameter(blend.x, blend.y);
}

void UnitAvatarCtrl::updateOffset() {
    if (!avatarObj_) return;
    // Built anew from offsetHeight each time, so the shaking doesn't add up, and the first update
    // after it puts her back in place.
    Vector3 offset(0, offsetHeight, 0);
    if (shakeTime_ > 0) {
        shakeTime_ = std::max(0.f, shakeTime_ - AppTime::DeltaTime());
        offset += engine::Random::direction() * shakeScale_;
    }
    avatarObj_->transform()->setLocalPosition(offset);
}
