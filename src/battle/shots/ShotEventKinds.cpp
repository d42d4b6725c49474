// What the events of a command do.
#include "battle/bullets/BulletBase.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotAddBullet.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotEnemyMulti.h"
#include "battle/shots/ShotMultiLock.h"
#include "battle/shots/ShotStandard.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/StrId.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

using BattleUI::SkillType;
using Category = ShotCommandCategory;
using Type = ShotEventType;
using engine::Vector3;

// --- begun

ShotDefine::Trigger ShotCtrl::makeTrigger(UnitBase* parent, const Event& evt, BulletBase* bullet) {
    // The callback holds a bare `this`; the shared pointer in the same trigger keeps the
    // controller alive for as long as the trigger exists. shotParams is a copy, so a later request
    // does not change a trigger already made.
    return {
        .parent = parent,
        .shotCtrl = shared_from_this(),
        .evt = evt,
        .shotParams = shotParams_,
        .bullet = bullet,
        .callback = [this](UnitBase* unit, const ShotEvent& done, BulletBase* by) { completeEvent(unit, done, by); }};
}

// Begins one event. For a dead unit nothing happens at all, and the event is not reported as
// complete either.
void ShotCtrl::execEvent(UnitBase* parent, const Event& evt, BulletBase* bullet) {
    if (!parent->isAlive) return;
    // Paid as soon as the event is begun, before its routine waits out the timing, and also for
    // kinds that get no routine.
    if (evt->stamina > 0 && parent->MainCtrl()) parent->MainCtrl()->useStaminaRatio(evt->stamina, 0);
    if (engine::Routine routine = makeRoutine(makeTrigger(parent, evt, bullet)))
        execEventRoutine(parent, evt->id, bullet, std::move(routine));
}

// None: gatlings wait for a charge, and unknown kinds do nothing.
engine::Routine ShotCtrl::makeRoutine(const ShotDefine::Trigger& trigger) {
    // Only bullets look at shotType as well. Its None and any number without a name end up with
    // ShotStandard.
    switch (trigger.evt->eventType) {
    case Type::Bullet:
    case Type::BulletEffect:
        switch (trigger.evt->shotType) {
        case ShotType::Gatling: return {};
        case ShotType::MultiLock: return ShotMultiLock::executeTrigger(trigger, targetList_);
        case ShotType::AddBullet: return ShotAddBullet::executeTrigger(trigger);
        case ShotType::EnemyMulti: return ShotEnemyMulti::executeTrigger(trigger);
        default: return ShotStandard::executeTrigger(trigger);
        }
    case Type::Funnel: return FunnelCtrl::executeTrigger(trigger);
    case Type::Effect:
    case Type::EffectSet:
    case Type::EffectV2: return execEffectEvent(trigger);
    case Type::Constraint: return execConstraintEvent(trigger);
    // These act at a single moment: execCommonEvent waits for it and then leaves the work to
    // act().
    case Type::None:
    case Type::Step:
    case Type::Motion:
    case Type::KnockBack:
    case Type::LookAt:
    case Type::Skill:
    case Type::Move:
    case Type::Break:
    case Type::CmdReserve:
    case Type::useStamina:
    case Type::Freeze:
    case Type::Command: return execCommonEvent(trigger);
    }
    // Event kinds are cast from table numbers without a check, so a number that matches no name
    // arrives here.
    return {};
}

// The trigger is taken by value because the routine goes on after its caller has returned; its
// shared pointer keeps `evt` valid across the wait.
engine::Routine ShotCtrl::execCommonEvent(ShotDefine::Trigger trigger) {
    const ShotEvent& evt = *trigger.evt;
    co_await Common::AppTime::waitSec(evt.timing);
    act(*trigger.parent, evt);
    // Freeze and Command do not report their end from here; the other kinds do so right after
    // acting.
    if (evt.eventType != Type::Freeze && evt.eventType != Type::Command)
        completeEvent(trigger.parent, evt, trigger.bullet);
}

// --- each at its moment

static Vector3 extraVector(const ShotEvent& evt, size_t first) {
    // Values that the table leaves out count as 0: from an extra of {5, 0, 1}, starting at 1,
    // comes (0, 1, 0).
    return {evt.getExtraValue(first, 0), evt.getExtraValue(first + 1, 0), evt.getExtraValue(first + 2, 0)};
}

// The direction is given as the unit sees it. It is turned into the world for the move, but the
// swipe vector gets it unturned.
static void step(UnitBase& unit, const ShotEvent& evt) {
    const Vector3 direction = extraVector(evt, 0);
    if (UnitMoveCtrl* move = unit.MoveCtrl()) {
        move->resetMove();
        move->requestStepMove(unit.transform()->rotation() * direction);
    }
    if (unit.MainCtrl()) unit.MainCtrl()->setLastSwipeVector(direction);
}

static void playMotion(UnitBase& unit, const ShotEvent& evt) {
    UnitAvatarCtrl* avatar = unit.AvatarCtrl();
    if (!avatar) return;
    // The first extra value is the fade in seconds. At 0 or below the motion is forced without a
    // fade, and the 0.2 passed along then goes with a fade that is switched off.
    const float fade = evt.getExtraValue(0, 0);
    avatar->requestAnim({.id = evt.getMotionId(0),
                         .force = fade <= 0,
                         .fade = fade > 0,
                         .fadeTime = fade > 0 ? fade : 0.2f,
                         .isSkill = ShotDefine::isSkillCommandId(evt.commandId)});
    // getMotionSpeed gives 0 where no speed is listed, and then no speed is requested.
    if (evt.getMotionSpeed(0) > 0) avatar->requestAnimSpeed(evt.getMotionSpeed(0));
}

static void glide(UnitBase& unit, const ShotEvent& evt) {
    UnitMoveCtrl* move = unit.MoveCtrl();
    if (!move) return;
    const auto request = [&](int index) {
        if (unit.AvatarCtrl())
            unit.AvatarCtrl()->requestAnim(
                {.id = evt.getMotionId(index), .fade = true, .isSkill = ShotDefine::isSkillCommandId(evt.commandId)});
    };
    move->finishMove();
    move->resetMove();
    // A single motion does not depend on the direction, so it can start before the move is
    // requested.
    if (evt.motionIds.size() <= 1 && !evt.getMotionId(0).empty()) request(0);
    move->requestEventMove(evt.commandId, evt.extra);
    // With several motions the choice needs the angle of the move just requested, so this has to
    // come after requestEventMove: 30 degrees takes motion 0, 120 takes motion 1. Further motions
    // are not used.
    if (evt.motionIds.size() > 1) request(move->getEventMoveAngle() < 90 ? 0 : 1);
}

// Arm commands belong to the first skill and leg commands to the second, extended ones included.
// For other categories, or if that skill is not active, nothing is ended.
static void endSkillOf(const UnitBase& unit, int commandId) {
    const Category category = ShotDefine::commandIdToCategory(commandId);
    const bool isArm = category == Category::Arm || category == Category::ArmEx;
    const bool isLeg = category == Category::Leg || category == Category::LegEx;
    if (!unit.SkillCtrl() || (!isArm && !isLeg)) return;
    if (auto* skill = unit.SkillCtrl()->getActiveSkill(isArm ? SkillType::First : SkillType::Second))
        skill->immediateTermination();
}

void ShotCtrl::act(UnitBase& unit, const ShotEvent& evt) {
    UnitMainCtrl* main = unit.MainCtrl();
    UnitSkillCtrl* skills = unit.SkillCtrl();
    switch (evt.eventType) {
    case Type::Step: return step(unit, evt);
    case Type::Motion: return playMotion(unit, evt);
    case Type::KnockBack:
        // The first extra value goes in as it is; the next three are a direction relative to the
        // unit, of which only the heading counts, since it is normalized.
        return unit.setKnockBackParams(evt.getExtraValue(0, 0),
                                       unit.transform()->rotation() * extraVector(evt, 1).normalized(), false);
    // Stored by command, so a later event of the same command replaces its earlier value instead
    // of adding one. The scale in use must be worked out again after each change.
    case Type::LookAt: lookAtLerpScaleList_[lookAtKey(evt)] = evt.getExtraValue(0, 1); return updateLookAtLerpScale();
    case Type::Skill:
        if (!evt.effectId.empty() && skills) skills->addBuff(StrId::cnv(evt.effectId), -1, false, 0);
        return;
    case Type::Move: return glide(unit, evt);
    case Type::Break:
        if (auto* special = skills ? skills->getActiveSkill(SkillType::Special) : nullptr) special->breakEffect();
        return;
    case Type::CmdReserve: return commandReserve_.setup(&unit, evt);
    case Type::useStamina:
        if (main) main->useStaminaRatio(evt.stamina, evt.getExtraValue(0, 0));
        return;
    case Type::Freeze:
        // Done before the check of `main`, so the skill ends even for a unit that has no main
        // control.
        if (evt.getExtraValueInt(0, 0) == 1) endSkillOf(unit, evt.commandId);
        if (!main) return;
        main->requestFreezeOw(evt.freeze, evt.forceFreeze);
        main->requestActionFreezeOw(evt.actionFreeze);
        return;
    case Type::Command: return abortShotEvent(&unit, false, evt.commandId, evt.getExtraValueInt(0, -1));
    default: return;
    }
}

// The freeze that an event carries along with it. Events of kind Freeze do not come through here:
// act() uses the separate Ow requests for them.
void ShotCtrl::eventFreeze(UnitBase* parent, const ShotEvent& evt) {
    UnitMainCtrl* main = parent->MainCtrl();
    if (!main) return;
    main->requestFreeze(evt.freeze, evt.forceFreeze);
    main->requestActionFreeze(evt.actionFreeze);
}

void ShotCtrl::setShotMotion(UnitBase* parent, const ShotEvent& evt, int index) {
    UnitAvatarCtrl* avatar = parent->AvatarCtrl();
    const std::string motion = evt.getMotionId(index);
    // The running motion is left alone if the event names none, or while IsExecSpSkillFast holds.
    if (motion.empty() || !avatar || (parent->SkillCtrl() && parent->SkillCtrl()->IsExecSpSkillFast())) return;
    avatar->requestAnim({.id = motion, .force = true, .isSkill = ShotDefine::isSkillCommandId(evt.commandId)});
    // Motions and speeds wrap round separately: with 3 motions and 2 speeds, index 2 plays motion
    // 2 at speed 0 of the list.
    if (evt.getMotionSpeed(index) > 0) avatar->requestAnimSpeed(evt.getMotionSpeed(index));
}

// --- held back for a while

engine::Routine ShotCtrl::execConstraintEvent(ShotDefine::Trigger trigger) {
    const ShotEvent& evt = *trigger.evt;
    co_await Common::AppTime::waitSec(evt.timing);
    setConstraintEvent(*trigger.parent, evt);
    // The first extra value is how long the controls are held, one second if it is left out.
    co_await Common::AppTime::waitSec(evt.getExtraValue(0, 1));
    resetConstraintEvent(*trigger.parent);
    completeEvent(trigger.parent, evt, trigger.bullet);
}

// Extra values 1 to 5 each hold one control if they are not 0; value 0 is the duration. {2, 1, 0,
// 0, 0, 1} stops moving and looking at the target for 2 seconds, while firing, charging and
// searching go on.
void ShotCtrl::setConstraintEvent(UnitBase& unit, const ShotEvent& evt) {
    const auto isHeld = [&](size_t control) { return evt.getExtraValue(control, 0) != 0; };
    if (isHeld(1) && unit.MoveCtrl()) {
        // The current move is finished first, while moving is still enabled.
        unit.MoveCtrl()->finishMove();
        unit.MoveCtrl()->EnableMove(false);
    }
    if (isHeld(2) && unit.ActionCtrl()) unit.ActionCtrl()->EnableFire = false;
    if (isHeld(3) && unit.ChargeCtrl()) unit.ChargeCtrl()->EnableCharge(false);
    if (isHeld(4) && unit.LockCtrl()) unit.LockCtrl()->EnableSearch(false);
    if (isHeld(5) && unit.LookAtCtrl()) unit.LookAtCtrl()->EnableLookAt(false);
    isConstraintEvent_ = true;
}
void ShotCtrl::resetConstraintEvent(UnitBase& unit) {
    // The flag makes this harmless to call when nothing is held, and a second call does nothing.
    // All five controls are switched on again, whichever of them the event had held.
    if (!std::exchange(isConstraintEvent_, false)) return;
    if (unit.MoveCtrl()) unit.MoveCtrl()->EnableMove(true);
    if (unit.ActionCtrl()) unit.ActionCtrl()->EnableFire = true;
    if (unit.ChargeCtrl()) unit.ChargeCtrl()->EnableCharge(true);
    if (unit.LockCtrl()) unit.LockCtrl()->EnableSearch(true);
    if (unit.LookAtCtrl()) unit.LookAtCtrl()->EnableLookAt(true);
}

// --- how fast she turns to her target meanwhile: as the slowest command asks

int ShotCtrl::lookAtKey(const ShotEvent& evt) const {
    // An event registered under another command counts for that one, so its scale shares the entry
    // of the command it was registered for.
    const auto registered = registCommandIdEventId_.find(evt.id);
    return registered == registCommandIdEventId_.end() ? evt.commandId : registered->second;
}
void ShotCtrl::updateLookAtLerpScale() {
    lookAtLerpScale_ = 1;
    // An empty list has no smallest element to read, so the scale stays at 1.
    if (lookAtLerpScaleList_.empty()) return;
    const auto byScale = [](const auto& a, const auto& b) { return a.second < b.second; };
    // Scales of 0.5 and 0.2 give 0.2. The 1 above is no upper limit: a single entry of 2 gives 2.
    lookAtLerpScale_ = std::ranges::min_element(lookAtLerpScaleList_, byScale)->second;
}
// The scale is derived from the list, so both are reset together.
void ShotCtrl::resetLookAtEvent() {
    lookAtLerpScaleList_.clear();
    lookAtLerpScale_ = 1;
}
