/*
 * Keeps a unit's lock on a target, and a list of additional locks for shots at several targets.
 * Each update first gives up a target that stays hidden, then accepts a requested target, checks
 * the present one or searches for another by ctrlMode_, and finally tends the multiple locks. The
 * position of the last living target is remembered, so that others can still aim after it is gone.
 * Units with a Receiver skip the search and take the target they were sent. Cursors and the change
 * callback serve the current player's unit alone.
 */
#include "battle/control/UnitLockCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/areas/AreaManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UILockCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

COMPONENT(UnitLockCtrl)
ENUM_NAMES(LockCtrlMode, {"Player", 0}, {"Friend", 1}, {"Enemy", 2})

using BattleUI::BattleUICtrl;
using engine::Vector3;
using Filter = UnitManager::SearchFilter;

void UnitLockCtrl::fields(engine::Fields& f) {
    f("ctrlMode_", ctrlMode_);
    f("findDistLimit_", findDistLimit_);
    f("overlapLimitRange_", overlapLimitRange_);
}

void UnitLockCtrl::loaded() { parentUnit_ = get<UnitBase>(); }
// Without a battle or its defines, coverChangeTime keeps its initial value.
void UnitLockCtrl::started() {
    if (BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr)
        coverChangeTime = defines->getValue("lockChangeCoverTargetTime");
}
void UnitLockCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

// --- the target

TargetBase* UnitLockCtrl::getLockTarget() const {
    // A request waits for updateTarget to make it primary. Until then it is visible here if it is
    // immediate or if there is no target yet.
    return requestTarget_ && (!primaryTarget_ || IsImmediateTarget) ? requestTarget_ : primaryTarget_;
}
const std::string& UnitLockCtrl::getLockTargetId() const {
    static const std::string none;
    const TargetBase* target = getLockTarget();
    return target ? target->id : none;
}
// Null withdraws a waiting request; it doesn't release the present target.
void UnitLockCtrl::setLockTarget(TargetBase* target, bool isImmediate) {
    requestTarget_ = target;
    IsImmediateTarget = isImmediate;
}
void UnitLockCtrl::setLockTarget(const std::string& targetId, bool searchFromPlayers) {
    if (const UnitManager* units = UnitManager::Instance())
        setLockTarget(searchFromPlayers ? units->findPlayerTarget(targetId) : units->findEnemyTarget(targetId), false);
}
void UnitLockCtrl::setReceiveTarget(const std::string& targetId) {
    receiveTarget_ = UnitManager::Instance() ? UnitManager::Instance()->findEnemyTarget(targetId) : nullptr;
    IsImmediateTarget = false;
}

// Leaves a waiting request and the last position as they are, so there is still a place to aim at.
void UnitLockCtrl::reset() {
    IsImmediateTarget = hasLostTarget_ = false;
    primaryTarget_ = nullptr;
    ignoreTargetList_.clear();
    multiTargetList_.clear();
}

void UnitLockCtrl::copyTarget(const UnitLockCtrl& src) {
    primaryTarget_ = src.primaryTarget_;
    setLastTarget(src.lastTargetPosition_, src.lastTargetRadius_);
}

void UnitLockCtrl::setLastTarget(Vector3 position, float radius) {
    lastTargetPosition_ = position;
    lastTargetRadius_ = radius;
}
void UnitLockCtrl::setLastTargetAlias(Vector3 position, float radius) {
    lastTargetAliasPosition_ = position;
    lastTargetAliasRadius_ = radius;
}
// The three alias getters depend on the same pointer, so target, position and distance belong
// together: all of the alias, or all of the main target.
TargetBase* UnitLockCtrl::getLockTargetAlias() const {
    return primaryTargetAlias_ ? primaryTargetAlias_.get() : getLockTarget();
}
Vector3 UnitLockCtrl::getLastTargetPositionAlias() const {
    return primaryTargetAlias_ ? lastTargetAliasPosition_ : lastTargetPosition_;
}
float UnitLockCtrl::getTargetDistAlias() const { return primaryTargetAlias_ ? targetDistAlias_ : targetDist_; }

static float distanceTo(const UnitBase& unit, Vector3 position) {
    return engine::distance(unit.transform()->position(), position);
}

// --- each frame

void UnitLockCtrl::update() {
    const Battle* battle = Battle::Instance();
    if (!isEnabled() || !parentUnit_ || (battle && (battle->IsExit() || battle->IsDemo()))) return;
    // Comes before updateTarget, so that a target given up here can be replaced in the same
    // update.
    updateCover();
    updateBuffParams();
    // Works once. The search stays off afterwards, or updateTarget would find a new target right
    // away.
    if (std::exchange(forceChangeNoLock, false)) {
        primaryTarget_ = nullptr;
        isEnableSearch_ = false;
    }
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (isEnableLock_ && parentUnit_->isAlive) main && main->Receiver ? updateReceiveTarget() : updateTarget();
    updateMultiLock();

    if (main && !main->isExecuteCharaChange() && parentUnit_->isCurrentPlayer() && primaryTarget_ &&
        targetDist_ < overlapLimitRange_) { // out of what she is in
        engine::Transform* place = parentUnit_->transform();
        place->setPosition(place->position() - place->forward() * overlapLimitRange_);
    }
    UnitManager* units = UnitManager::Instance();
    // Swapped in after the search, so the next update starts from the decoy and checks it like any
    // other target.
    if (TargetBase* decoy = primaryTarget_ && units ? units->findDecoy(primaryTarget_->getUnitBase()) : nullptr)
        primaryTarget_ = decoy;
    noLockTime_ = getLockTarget() ? 0 : noLockTime_ + Common::AppTime::DeltaTime();
}

// Who stays behind something is given up.
void UnitLockCtrl::updateCover() {
    if (!parentUnit_->isCurrentPlayer()) return;
    const bool isCovered = primaryTarget_ && (primaryTarget_->isHide || primaryTarget_->isHideForUI);
    // One visible frame starts the count again: with a limit of 2 s, 1.9 s of cover and a glimpse
    // lead back to 0.
    coverTime_ = isCovered ? coverTime_ + Common::AppTime::DeltaTime() : 0;
    if (coverTime_ <= coverChangeTime || !isCovered) return;
    coverTime_ = 0;
    // Ignored in the next search, which would otherwise be free to pick the same target again.
    ignoreTargetList_.push_back(std::exchange(primaryTarget_, nullptr));
    chargeRetarget();
}

void UnitLockCtrl::updateTarget() {
    const bool hadTarget = primaryTarget_;
    prevTarget_ = primaryTarget_;
    if (requestTarget_) {
        primaryTarget_ = std::exchange(requestTarget_, nullptr);
        // Makes the comparison at the end see a change even if the requested target is the present
        // one, so the display is refreshed.
        prevTarget_ = nullptr;
    }
    // Without automatic retargeting, hasLostTarget_ holds the search back after a loss until reset
    // clears it.
    if (IsEnableAutoRetarget) hasLostTarget_ = false;
    if (isEnableSearch_ && !hasLostTarget_) {
        const UnitBase* owner = primaryTarget_ ? primaryTarget_->getUnitBase() : nullptr;
        // A target counts as long as its unit lives, may be locked and is active in the scene.
        // Otherwise it is replaced or, without automatic retargeting, dropped.
        if (owner && owner->isAlive && owner->EnableLock() && owner->object()->isActiveInHierarchy()) {
            targetDist_ = distanceTo(*parentUnit_, primaryTarget_->transform()->position());
            if (primaryTargetAlias_)
                targetDistAlias_ = distanceTo(*parentUnit_, primaryTargetAlias_->transform()->position());
        } else if (!primaryTarget_ || IsEnableAutoRetarget) {
            search();
        } else {
            reset();
            // After reset, which clears this flag.
            hasLostTarget_ = true;
        }
    }
    rememberTarget();
    // With a target, the display is told if it is a new one; without, just in the update that lost
    // it.
    if (parentUnit_->isCurrentPlayer() && BattleUICtrl::Instance() &&
        (primaryTarget_ ? primaryTarget_ != prevTarget_ : hadTarget))
        changePlayerTarget();
}

void UnitLockCtrl::rememberTarget() {
    auto isLiving = [](const TargetBase* target) {
        return target && target->getUnitBase() && target->getUnitBase()->isAlive;
    };
    // A dead or missing target changes nothing here, so the last position and radius outlive it.
    if (!isLiving(primaryTarget_)) return;
    const Vector3 position = primaryTarget_->transform()->position();
    setLastTarget(position, primaryTarget_->radius);
    primaryTargetAlias_ = primaryTarget_->aliasTarget_;
    if (!isLiving(primaryTargetAlias_)) return;
    const Vector3 alias = primaryTargetAlias_->transform()->position();
    // The alias lends its place on the ground but takes the height of the main target: an alias at
    // (3, 5, 1) and a target at height 1.2 give (3, 1.2, 1).
    setLastTargetAlias({alias.x, position.y, alias.z}, primaryTargetAlias_->radius);
}

// Of another player's character: exactly what her device says.
void UnitLockCtrl::updateReceiveTarget() {
    // Set as the request too, so that getLockTarget gives the received target either way, null
    // included.
    primaryTarget_ = requestTarget_ = receiveTarget_;
    const UnitBase* owner = receiveTarget_ ? receiveTarget_->getUnitBase() : nullptr;
    if (owner && owner->isAlive) setLastTarget(receiveTarget_->transform()->position(), receiveTarget_->radius);
    // Measured to the remembered position, so it stays meaningful when the received target is dead
    // or null.
    targetDist_ = distanceTo(*parentUnit_, lastTargetPosition_);
}

// --- found

void UnitLockCtrl::search() {
    // The three searches below use the manager without a check and rely on this one.
    if (!UnitManager::Instance()) return;
    switch (ctrlMode_) {
    case CtrlMode::Player: return searchPlayer();
    case CtrlMode::Friend: return searchFriend();
    case CtrlMode::Enemy: return searchEnemy();
    }
}

void UnitLockCtrl::setFound(TargetBase* target) {
    primaryTarget_ = target;
    IsImmediateTarget = false;
}

void UnitLockCtrl::searchPlayer() {
    UnitManager& units = *UnitManager::Instance();
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (!main) return;
    if (units.getEnemyListCount() == 0) {
        primaryTarget_ = nullptr;
        return;
    }
    const Vector3 centre = parentUnit_->getCenter();
    if (parentUnit_->isCurrentPlayer()) {
        auto* camera = BattleCameraCtrl::Instance() ? BattleCameraCtrl::Instance()->getCameraComponent() : nullptr;
        // Without a camera nothing is decided, and primaryTarget_ stays as it was.
        if (!camera) return;
        const UnitManager::PlayerSearch search{UnitType::Player, centre, lastTargetPosition_,
                                               engine::distance(centre, lastTargetPosition_), findDistLimit_};
        const Filter filter{&ignoreTargetList_, true, true, true, true};
        TargetBase* found = units.findTargetForPlayer(*camera, search, targetDist_, filter);
        // The ignore list is good for one search. The filter points to the list itself, so
        // clearing it is enough for the second try, which may return the hidden target if there is
        // no other.
        if (!ignoreTargetList_.empty()) {
            ignoreTargetList_.clear();
            if (!found) found = units.findTargetForPlayer(*camera, search, targetDist_, filter);
        }
        // Null is a valid result and leaves the unit without a target until a later update finds
        // one.
        setFound(found);
    } else if (main->Supporter && !main->Receiver) {
        setFound(units.findTargetNear(UnitType::Player, centre, findDistLimit_, targetDist_,
                                      {nullptr, true, true, true, true}));
    }
}

void UnitLockCtrl::searchFriend() {
    UnitManager& units = *UnitManager::Instance();
    setFound(units.getEnemyListCount() == 0
                 ? nullptr
                 : units.findTargetNear(UnitType::Player, parentUnit_->getCenter(), findDistLimit_, targetDist_,
                                        {nullptr, true, true, false, false}));
}

void UnitLockCtrl::searchEnemy() {
    UnitManager& units = *UnitManager::Instance();
    const EnemyParams* params = parentUnit_->EnemyBase() ? parentUnit_->EnemyBase()->enemyParams() : nullptr;
    // Measured from the unit's position, where the other two searches use its centre.
    setFound(units.getPlayerListCount() == 0
                 ? nullptr
                 : units.findTargetNear({UnitType::Enemy, parentUnit_->transform()->position(), findDistLimit_,
                                         uint8_t(params ? params->attribute2nd : 255), lockonInterest_},
                                        targetDist_, {nullptr, true, true, false, false}));
}

// Doesn't wait for update and leaves the remembered position alone; UnitEventMove::requestTP
// stores that itself.
void UnitLockCtrl::findPlayerTargetImmediate() {
    if (UnitManager* units = UnitManager::Instance())
        primaryTarget_ = units->findTargetNear(UnitType::Player, parentUnit_->transform()->position(), 999, targetDist_,
                                               {nullptr, true, true, false, false});
}

// --- several at once

void UnitLockCtrl::setTargetDelay(float delay) {
    baseTargetDelay_ = delay;
    IsBuffParamDirty = true;
}

void UnitLockCtrl::updateBuffParams() {
    if (!std::exchange(IsBuffParamDirty, false)) return;
    const ShotCtrl* shot = parentUnit_->ActionCtrl() ? parentUnit_->ActionCtrl()->getShotCtrl() : nullptr;
    const bool isSpecial = shot && shot->IsExecSpAltShot();
    const float pct = isSpecial ? 0 : parentUnit_->getBattleParam()->buffParams->multiLockDelayPct;
    // A base of 0.2 s with a pct of -0.5 gives 0.1 s, and -1 or below gives 0, which allows one
    // new lock per update.
    targetDelay_ = std::max(0.f, baseTargetDelay_ * (1 + pct));
}

// Counts locks, not targets: one target locked twice and another locked once make 3.
int UnitLockCtrl::countMultiTarget(const MultiTargets& targetList) {
    int count = 0;
    for (const auto& [id, lock] : targetList) count += lock.count;
    return count;
}
bool UnitLockCtrl::containsMultiLockTarget(const TargetBase* target) const {
    return target && multiTargetList_.contains(target->instanceId());
}
void UnitLockCtrl::addMultiTarget(TargetBase* target) {
    // The first lock on a target creates its entry, later ones raise the count. The target must
    // not be null.
    MultiTarget& lock = multiTargetList_[target->instanceId()];
    lock.target = target;
    ++lock.count;
}
UnitLockCtrl::MultiTargets& UnitLockCtrl::updateMultiTargetList() {
    // Takes all locks of a target with it, which makes room for new ones below the maximum.
    multiTargetList_.eraseIf([](const auto& entry) {
        const auto& target = entry.second.target;
        return !target || !target->isActiveAndEnabled() || !target->getUnitBase() || !target->getUnitBase()->isAlive;
    });
    return multiTargetList_;
}
void UnitLockCtrl::chargeRetarget() {
    multiTargetList_.clear();
    callOnChangeLockCallback();
}

static int mostLocks(const UnitLockCtrl::MultiTargets& targetList) {
    int most = 0;
    for (const auto& [id, lock] : targetList) most = std::max(most, lock.count);
    return most;
}

UnitLockCtrl::Targets UnitLockCtrl::getIgnoreMultiList() const {
    const int most = mostLocks(multiTargetList_);
    Targets ignored;
    // Normal leaves out whatever is locked, so no target is chosen twice. Otherwise just those
    // with the most locks are left out, which spreads the locks evenly: with A at 2 and B at 1, B
    // can be next but A can't.
    for (const auto& [id, lock] : multiTargetList_)
        if (multiLockType_ == MultiLockType::Normal || lock.count == most) ignored.push_back(lock.target);
    return ignored;
}

TargetBase* UnitLockCtrl::findMultiTarget(float range, const Targets& ignore) const {
    // A local of its own, because targetDist_ belongs to the main target. The manager and
    // primaryTarget_ must exist when this is called.
    float distance = 0;
    return UnitManager::Instance()->findTargetNear(UnitType::Player, primaryTarget_->transform()->position(), range,
                                                   distance, {&ignore, true, true, false, true});
}

void UnitLockCtrl::addMultiLock(TargetBase* target) {
    addMultiTarget(target);
    auto* ui = BattleUICtrl::Instance();
    // The main target has its own cursor from createTargetCursor.
    if (ui && parentUnit_->isCurrentPlayer() && target != primaryTarget_)
        ui->LockCtrl()->createSubLockCursor(parentUnit_, target);
}

void UnitLockCtrl::updateMultiLock() {
    if (!enableMultiLock_ || !parentUnit_->MainCtrl() || !UnitManager::Instance()) return;
    // Taken before dead targets are removed, so that a drop in the count reaches the callback as
    // well as a rise.
    const int before = countMultiTarget();
    updateMultiTargetList();
    const bool isOver = !primaryTarget_ && multiTargetList_.empty();
    if (isOver) multiTargetList_.clear();
    if (primaryTarget_ && countMultiTarget() < maxTargetCount_) {
        // keepMultiLock_ stops the clock, while the locks already made remain.
        if (!keepMultiLock_) targetTime_ += Common::AppTime::DeltaTime();
        if (targetTime_ >= targetDelay_) {
            // Starts again even if nothing is found, so the next try waits the full delay: with
            // 0.25 s and frames of 0.125 s, there is one try in every second update.
            targetTime_ = 0;
            TargetBase* found = findMultiTarget(targetRange_, getIgnoreMultiList());
            // With equal counts all round, the ignore list holds every locked target. If no new
            // one is in range either, this opens the next round of locks.
            if (!found && multiLockType_ == MultiLockType::Overlap) found = findMultiTarget(targetRange_, {});
            if (found) {
                addMultiLock(found);
                // Counted after the new lock, so with a maximum of 3 the third one gets the
                // completion sound.
                parentUnit_->playSE(countMultiTarget() < maxTargetCount_ ? "se_0021" : "se_lockon_complete_01", true);
            }
        }
    }
    if (isOver || before != countMultiTarget()) callOnChangeLockCallback();
}

void UnitLockCtrl::updateMultiTargetRT(int maxTargetCount, float targetRange) {
    const UnitBase* owner = primaryTarget_ ? primaryTarget_->getUnitBase() : nullptr;
    if (!parentUnit_->MainCtrl() || !owner || !owner->isAlive) return;
    // Fills up at once, without the delay, and counts targets rather than locks. It comes to an
    // end because each pass adds a target or raises one that has fewer locks than the highest
    // count; when neither is possible, nothing is found.
    while (int(multiTargetList_.size()) < maxTargetCount) {
        TargetBase* found = findMultiTarget(targetRange, getIgnoreMultiList());
        if (!found) break;
        addMultiLock(found);
    }
}

UnitLockCtrl::Targets UnitLockCtrl::convertTargetBaseList(MultiLockType type, const MultiTargets& targetList) {
    // Otherwise one entry per lock, dealt out in rounds so that shots alternate between targets: A
    // with 3 locks and B with 1, in that order in the list, give A, B, A, A.
    const int passes = type == MultiLockType::Normal ? 1 : mostLocks(targetList);
    Targets list;
    for (int pass = 0; pass < passes; pass++)
        for (const auto& [id, lock] : targetList)
            if (type == MultiLockType::Normal || lock.count > pass) list.push_back(lock.target);
    return list;
}

// --- the display

void UnitLockCtrl::changePlayerTarget() {
    auto* ui = BattleUICtrl::Instance();
    if (!ui || !parentUnit_->isCurrentPlayer()) return;
    // createTargetCursor needs a target, but the display is told of a missing one as well.
    if (primaryTarget_) createTargetCursor();
    ui->changePlayerTarget(parentUnit_, primaryTarget_);
}
void UnitLockCtrl::resetPlayerTarget() {
    auto* ui = BattleUICtrl::Instance();
    if (!ui || !parentUnit_->isCurrentPlayer()) return;
    ui->resetPlayerTarget();
    changePlayerTarget();
}
void UnitLockCtrl::createTargetCursor() {
    auto* ui = BattleUICtrl::Instance();
    if (!ui || !parentUnit_->isCurrentPlayer()) return;
    ui->LockCtrl()->createMainLockCursor(parentUnit_, primaryTarget_,
                                         isDestructibleSignTarget(primaryTarget_->getUnitBase()));
    callOnChangeLockCallback();
}

bool UnitLockCtrl::isDestructibleSignTarget(UnitBase* target) const {
    const AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr;
    // Whatever can't be decided counts as destructible. False needs both an enemy the area lists
    // as indestructible and an actress who isn't exempt from that.
    if (!area || !parentUnit_ || !parentUnit_->MainCtrl() || !target || !target->EnemyBase()) return true;
    return area->isIndestructibleSignExcludeActress(parentUnit_->MainCtrl()->ActressId()) ||
           !area->isIndestructibleSignEnemy(target->EnemyBase()->GetEnemyId());
}

void UnitLockCtrl::setOnChangeLockCallback(OnChangeLockCallback callback) {
    onChangeLockCallback_ = std::move(callback);
    // Called once right away, so that a new listener starts from the present locks instead of
    // waiting for a change.
    callOnChangeLockCallback();
}
void UnitLockCtrl::callOnChangeLockCallback() {
    if (onChangeLockCallback_ && parentUnit_->isCurrentPlayer()) onChangeLockCallback_(*this);
}
