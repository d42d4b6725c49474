// How an enemy ends: at once it takes no more part, small ones tumble away, then it is shown out and removed.
#include "battle/Battle.h"
#include "battle/BattleLogManager.h"
#include "battle/PlayerLog.h"
#include "battle/TemplatePoolManager.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/ShotCauseType.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyAmbientCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyModelState.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/ServiceLocator.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/animation/Animator.h"
#include "gfx/PropertyBlockBinder.h"

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;
using FSM = StateMachineBase::FSMBase;

constexpr float BlowForce = 100; // metres a second, struck down
constexpr float BlowAngle = 640; // degrees a second
constexpr float DestroySeconds = 0.5f;

// The hit is noted first because RequestDestroy goes on to the battle log, which reads the
// perpetrator and the cause of the last hit.
void EnemyBase::OnDead(BulletBase* bullet) {
    setLastHit(bullet);
    RequestDestroy(DestroyMode::Normal, false, bullet);
    stopShot(true);
}

// The first request wins: once one has been taken, a later one changes neither the mode nor the
// bullet. The unit still counts as alive while its defeat orders run in onDestroyFirst, so the
// isAlive check alone would let those orders start the end a second time.
void EnemyBase::RequestDestroy(DestroyMode mode, bool callParent, BulletBase* bullet) {
    if (!unitBase_ || !unitBase_->isAlive) return;
    // It is falling already: its last orders may destroy the whole that it is a part of.
    if (onDestroyState_.equals(FSM::state<&EnemyBase::onDestroyFirst>(this))) return;
    // Filled in before the transition, since entering the state reads the mode and may read the
    // bullet.
    onDestroyState_.mode = mode;
    onDestroyState_.time = 0;
    onDestroyState_.bullet = bullet;
    onDestroyState_.vec = onDestroyState_.acl = onDestroyState_.rot = {};
    onDestroyState_.callParent = callParent;
    onDestroyState_.transition(FSM::state<&EnemyBase::onDestroyFirst>(this));
    takeOnBattleLogOnDead(mode);
}

// Credits a player for a boss or a boss part, and only for a real defeat with a known perpetrator.
// A funnel's hit goes to the player behind it. Parts are tested first, so a part finished by an
// active skill counts as a broken part and not as a boss kill; a boss killed by any other cause
// leaves no entry.
void EnemyBase::takeOnBattleLogOnDead(DestroyMode mode) const {
    if (mode != DestroyMode::Normal || !perpetratorUnit_ || !enemyParams_ || !enemyParams_->isBoss()) return;
    const ::UnitBase* attacker = perpetratorUnit_->isPlayerUnit()
                                     ? perpetratorUnit_.get()
                                     : FunnelCtrl::getFunnelPlayerUnit(perpetratorUnit_, nullptr);
    if (!attacker || !Battle::Instance()) return;
    PlayerLog& log = Battle::Instance()->LogMan()->PlayerLog();
    const int slot = attacker->objId.PlayerSlot();
    const bool isSupporter = attacker->MainCtrl()->Supporter;
    if (EnemyParams::isBossPartsType(enemyParams_->type))
        log.setBreakBossPart(slot, isSupporter, true);
    else if (LastHitAttackCause == ShotCauseType::ActiveSkill)
        log.setKillBossByAcSkill(slot, isSupporter, true);
    else if (LastHitAttackCause == ShotCauseType::SpecialSkill)
        log.setKillBossBySpSkill(slot, isSupporter, true);
}

int EnemyBase::onDestroyFirst(int signal) {
    OnDestroyState& state = onDestroyState_;
    if (signal == FSM::Signal::ENTER) {
        unitBase_->EnableLock(false);
        unitBase_->EnableDead(false);
        unitBase_->EnableBulletDamage(false);
        logicCtrl_ = nullptr;
        // The copy keeps the controller alive through checkOrders, even if an order clears
        // actionCtrl_.
        const auto action = actionCtrl_;
        if (action && state.mode == DestroyMode::Normal) action->checkOrders({ActionCtrlBase::Check::Defeat});
        // Cleared only after the defeat orders have run, so they still find a living unit; from
        // here on RequestDestroy turns every request away.
        unitBase_->isAlive = false;
        DetachSpline(true);
        SetAction(nullptr);
        // Only a defeated enemy whose parameters allow it tumbles first; all others go straight on
        // to the second state.
        if (state.mode == DestroyMode::Normal && enemyParams_->isEnableBlow())
            beginTumble();
        else
            state.transition(FSM::state<&EnemyBase::onDestroySecond>(this));
    } else if (signal == FSM::Signal::EXECUTE) {
        const float delta = AppTime::DeltaTime();
        state.vec += state.acl * delta;
        transform()->setPlace(transform()->position() + state.vec * delta,
                              transform()->rotation() * Quaternion::euler(state.rot * delta));
        if ((state.time -= delta) < 0) state.transition(FSM::state<&EnemyBase::onDestroySecond>(this));
    }
    return 0;
}

// Sets speed, acceleration, spin and duration once; the EXECUTE branch of onDestroyFirst then
// moves the enemy by them each frame.
void EnemyBase::beginTumble() {
    OnDestroyState& state = onDestroyState_;
    PlayEffect(getCommonEffect(CommonEffectType::Fatal), transform());
    const ::UnitBase* striker =
        state.bullet && state.bullet->isContactAttack() ? state.bullet->getOwnerUnit() : nullptr;
    // Struck by contact, it flies straight away from the striker without falling. Where the flight
    // runs along forward, fromTo turns nothing and the spin stays 640 degrees a second about x;
    // otherwise the spin axis turns with the flight.
    if (striker) {
        state.vec = (transform()->position() - striker->transform()->position()).normalized() * BlowForce;
        state.rot = Quaternion::fromTo(Vector3::forward(), state.vec) * Vector3(BlowAngle, 0, 0);
    } else {
        // moveVec_ is the way of one frame, so dividing by the frame time gives a speed: 0.2 in a
        // sixtieth of a second is 12. A frame time of zero, as in a pause, gives no speed instead
        // of a division by zero.
        const float delta = AppTime::DeltaTime();
        state.vec = delta > 0 ? moveVec_ / delta : Vector3();
        state.acl = {0, -15, 0};
        // Above a speed of 5 it rolls about z; slower ones spin at half that rate about an axis
        // picked at random in the xy plane.
        state.rot = state.vec.length() > 5
                        ? Vector3(0, 0, 720)
                        : Quaternion::euler(0, 0, 360 * engine::Random::value()) * Vector3(0, 360, 0);
    }
    // Gives 0.25 to 0.5 seconds, in which an enemy struck at 100 metres a second covers 25 to 50
    // metres.
    state.time = DestroySeconds * engine::Random::range(0.5f, 1.0f);
    Brakedown(0.5f, 0);
}

// Leaves the battle on entry, waits where there is something to wait for, and removes the enemy on
// exit. Gone parts keep their empty places in childUnits, so an enemy that ever had parts takes
// the waiting branch even when none is left.
int EnemyBase::onDestroySecond(int signal) {
    if (signal == FSM::Signal::ENTER) {
        leaveBattle();
        const bool fades = onDestroyState_.mode == DestroyMode::Exit;
        if (childUnits.empty() && !fades) onDestroyState_.exit();
    } else if (signal == FSM::Signal::EXECUTE) {
        // A parent must outlast its parts, and an exit must first finish its fade.
        if (!isCutoffExecute() && !hasChildLeft()) onDestroyState_.exit();
    } else if (signal == FSM::Signal::EXIT) {
        removeSelfWithNotify();
    }
    return 0;
}

// Takes the enemy out of play while its object still exists: other devices are told, the last
// motion starts, the actions end, and parts and crew are dealt with. What is set for the cutoff at
// the end decides how long onDestroySecond waits.
void EnemyBase::leaveBattle() {
    const DestroyMode mode = onDestroyState_.mode;
    const Battle* battle = Battle::Instance();
    if (battle && battle->IsOnlineMode() && Synchronizer2::Instance())
        Synchronizer2::Instance()->deleteSceneObject(unitBase_->objId, mode);
    if (animator_) {
        isPlayingRequest_ = true; // nothing else moves it any more
        const bool isChanged =
            playCategory_ == MotionCategoryType::ChangeCommon || playCategory_ == MotionCategoryType::ChangeUnique;
        PlayMotion({isChanged ? MotionCategoryType::ChangeCommon : MotionCategoryType::NormalCommon,
                    int(CommonMotionType::Dead), 1});
    }
    // The member is emptied before destroy runs, so whatever that calls finds no controller here,
    // and destroyed() will not end it twice.
    if (const auto action = std::exchange(actionCtrl_, nullptr)) action->destroy();
    if (collider_) collider_->setEnabled(false);
    if (parentUnit_) transform()->setParent(UnitManager::Instance()->transform()); // its parent's model goes
    // A part that was broken before ends as defeated, the others with their parent. Passing true
    // for callParent keeps the parts from playing break effects of their own.
    for (size_t i = 0; i < childUnits.size(); ++i)
        if (EnemyBase* child = childUnits[i] ? childUnits[i]->EnemyBase() : nullptr)
            child->RequestDestroy(child->isBrokenOnce_ ? DestroyMode::Normal : DestroyMode::Child, true, nullptr);
    // Living crew is not destroyed but moves on to whatever this enemy rode on itself, which may
    // be nothing.
    for (::UnitBase* crue : crueUnits_)
        if (UnitActionUtility::checkAlive(crue) && crue->EnemyBase()) crue->EnemyBase()->shipUnit_ = shipUnit_;

    if (mode == DestroyMode::Exit) {
        if (enemyParams_->category == EnemyParams::Category::Enemy)
            PlayEffect(getCommonEffect(CommonEffectType::Escape), transform());
        // From how it looks now: who has vanished already stays so.
        cutoffFrom_ = cutOffBlockBinder_ ? cutOffBlockBinder_->Float() : 0;
        cutoffTo_ = cutoffTime_ = cutoffDelay_ = 0;
        // With the time at 0 and the limit at 1, isCutoffExecute holds, and so the removal waits
        // until the fade has run.
        cutoffMax_ = 1;
    } else if (mode == DestroyMode::Normal && !onDestroyState_.callParent) {
        const bool isDissolved = dissolveBlockBinder_ && dissolveBlockBinder_->Float() >= 1;
        // An enemy already dissolved gets no break effect. Otherwise, if there is one, the limit
        // of 0 leaves no fade to wait for, apart from a delay still running.
        if (!isDissolved && BreakEffect()) {
            cutoffFrom_ = 0.5f;
            cutoffTo_ = cutoffMax_ = 0;
        }
    }
}

// An entry counts as long as its unit exists, alive or not, so a part that is still tumbling holds
// its parent back.
bool EnemyBase::hasChildLeft() const {
    return std::any_of(childUnits.begin(), childUnits.end(), [](const ::UnitBase* child) { return child; });
}

void EnemyBase::removeSelfWithNotify() {
    // The mode serves as an index into the names, which works while ENUM_NAMES lists the modes in
    // order from 0: Exit is 1 and finds the second entry.
    if (debugEvent_g) debugEvent_g(*this, "defeat", base::enumNames<DestroyMode>()[size_t(onDestroyState_.mode)].name);
    removeSelfForce();
    // Told only after the unit has left the manager and the formation. The members read here are
    // needed after removeUnit, so that must not free this component on the spot.
    if (WaveManager* waves = WaveManager::Instance())
        waves->sendDefeat({.groupId = groupId,
                           .unit = unitBase_,
                           .mode = onDestroyState_.mode,
                           .isContact = IsLastHitContact,
                           .perpetrator = PerpetratorRootUnit(),
                           .isCallParent = onDestroyState_.callParent});
}

void EnemyBase::removeSelfForce() {
    if (auto pool = ServiceLocator<Common::TemplatePoolManager>::InstanceOrNull()) {
        // Reverted before it is released, because the pool may hand the model to another enemy,
        // which would otherwise inherit this one's changes.
        if (modelState_) modelState_->revert();
        if (model_) pool->releaseTemplate(model_);
    }
    // The model is somebody else's now.
    model_ = nullptr;
    shaker_ = nullptr; // may lie in it
    modelState_ = nullptr;
    ambientCtrl_ = nullptr;
    renderers_.clear();
    if (UnitManager::Instance()) UnitManager::Instance()->removeUnit(unitBase_);
    if (formCtrl_) formCtrl_->remove(unitBase_);
}

// Both the place and the direction count: at z -60 an enemy moving towards positive z stays, since
// it is on its way back.
void EnemyBase::CheckAutoDestroy() {
    if (autoDestroy_ && transform()->position().z < -50 && unitBase_->moveVector.z < 0)
        RequestDestroy(DestroyMode::Exit, false, nullptr);
}

// Also covers an enemy whose object goes without passing through the destroy states; after a
// regular end the controller is already null and is skipped.
void EnemyBase::destroyed() {
    if (const auto action = std::exchange(actionCtrl_, nullptr)) action->destroy();
    logicCtrl_ = nullptr;
    shotCtrls_.clear();
    shotEventParams_.clear();
    enemyParams_ = nullptr;
    categoryActions_ = {};
    ambientCtrl_ = nullptr;
    renderers_.clear();
    for (auto* binder : {&cutOffBlockBinder_, &dissolveBlockBinder_, &invincibleBlockBinder_}) binder->reset();
    modelState_ = nullptr;
}
