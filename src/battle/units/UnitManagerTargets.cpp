// Points that can be aimed at, and the searches of the player's side.
#include "battle/Battle.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/UILockCtrl.h"
#include "battle/units/BattleLockonTargetInfo.h"
#include "battle/units/DecoyManager.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/MathUtil.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include <cmath>

using engine::Vector3;

engine::Camera* UnitManager::battleCamera() {
    auto* ctrl = BattleCameraCtrl::Instance();
    return ctrl ? ctrl->getCameraComponent() : nullptr;
}

// --- registered

void UnitManager::addTargetBase(Type type, TargetBase* target) { addTargetBase(type, Targets{target}); }

void UnitManager::addTargetBase(Type type, const Targets& targets) {
    if (engine::Camera* camera = battleCamera())
        for (const auto& target : targets) target->updateInnerCamera(*camera);
    if (type == Type::Player) playerTargetList_.insert(playerTargetList_.end(), targets.begin(), targets.end());
    if (type != Type::Enemy) return;
    enemyTargetList_.insert(enemyTargetList_.end(), targets.begin(), targets.end());
    if (auto* ui = BattleUI::BattleUICtrl::Instance()) ui->LockCtrl()->createEnableLockCursor(targets);
}

// Lasts for a player's target only until updateTargetList() rebuilds that list from the units; an
// enemy's target stays out until it is added again.
void UnitManager::removeTargetBase(Type type, const TargetBase* target) {
    if (type == Type::Enemy) std::erase(enemyTargetList_, target);
    if (type == Type::Player) std::erase(playerTargetList_, target);
}

// The two sides are refreshed differently. The player's list is rebuilt from playerList_, so other
// entries vanish. The enemy list is only thinned out, so a target dropped here must go through
// addTargetBase() to return.
void UnitManager::updateTargetList() {
    engine::Camera* camera = battleCamera();
    playerTargetList_.clear();
    for (const auto& [slot, unit] : playerList_) {
        if (!unit || !unit->isAlive || !unit->object()->isActive()) continue;
        if (unit->MainCtrl() && unit->MainCtrl()->Reserve) continue;
        for (const auto& target : unit->getTargetBase()) {
            if (!target) continue;
            if (camera) target->updateInnerCamera(*camera);
            playerTargetList_.push_back(target);
        }
    }
    if (decoyManager_) decoyManager_->dumpDecoyTargets(playerTargetList_);

    tmpEnemyTargetList_.clear();
    for (const auto& target : enemyTargetList_) {
        if (!target || !target->parentUnit || !target->parentUnit->isAlive) continue;
        if (camera) target->updateInnerCamera(*camera);
        tmpEnemyTargetList_.push_back(target);
    }
    std::swap(enemyTargetList_, tmpEnemyTargetList_);
}

// `selfType` is the side that searches, and the result is its opponents: Player gets the enemy
// list. Gimmick and Other get an empty one. The reference is to the live member, which later
// updates change.
const UnitManager::Targets& UnitManager::getTargetList(Type selfType) const {
    static const Targets nobody;
    return selfType == Type::Enemy ? playerTargetList_ : selfType == Type::Player ? enemyTargetList_ : nobody;
}

UnitManager::Targets UnitManager::allocTargetList() {
    if (targetListPool_.empty()) return {};
    Targets list = std::move(targetListPool_.back());
    targetListPool_.pop_back();
    return list;
}

// Clearing a vector keeps its capacity, which is what the pool saves for allocTargetList(). The
// parameter is taken by value, so callers should move their list in, or a copy is pooled instead.
void UnitManager::freeTargetList(Targets list) {
    list.clear();
    targetListPool_.push_back(std::move(list));
}

// --- found

static TargetBase* findById(const UnitManager::Targets& targets, const std::string& id) {
    // An empty id would otherwise match the first target that has none.
    if (id.empty()) return nullptr;
    for (const auto& target : targets)
        if (target && target->id == id) return target;
    return nullptr;
}
TargetBase* UnitManager::findEnemyTarget(const std::string& id) const { return findById(enemyTargetList_, id); }
TargetBase* UnitManager::findPlayerTarget(const std::string& id) const { return findById(playerTargetList_, id); }

// The result is a shared member that the next call overwrites, so use it up before searching again
// and do not pass it back in as `targets`: it is cleared first. Dead or inactive units are dropped
// whatever the filter says.
const UnitManager::Targets& UnitManager::getSearchList(const Targets& targets, const SearchFilter& filter) {
    temporaryTargetBaseList_.clear();
    for (const auto& target : targets) {
        if (!target || !target->parentUnit) continue;
        const UnitBase& unit = *target->parentUnit;
        if (!unit.isAlive || !unit.object()->isActiveInHierarchy()) continue;
        if (filter.checkPrimary && !unit.isPrimary) continue;
        if (filter.checkLockable && !unit.EnableLock()) continue;
        if (filter.checkInnerCamera && !target->isInnerCamera) continue;
        if (filter.checkHide && target->isHide) continue;
        if (filter.ignoreList && std::ranges::find(*filter.ignoreList, target) != filter.ignoreList->end()) continue;
        temporaryTargetBaseList_.push_back(target);
    }
    return temporaryTargetBaseList_;
}

TargetBase* UnitManager::findTargetNear(Type side, Vector3 position, float limit, float& distance,
                                        const SearchFilter& filter) {
    return findTargetNear({side, position, limit, 0, nullptr}, distance, filter);
}

TargetBase* UnitManager::findTargetNear(const BattleLockonOwnerInfo& info, float& distance,
                                        const SearchFilter& filter) {
    // Stays infinite if no candidate passes the filter. If candidates exist but none is in reach,
    // the player's branch gives the limit instead, so test the returned pointer, not the distance.
    distance = std::numeric_limits<float>::infinity();
    const Targets& candidates = getSearchList(getTargetList(info.unitType), filter);
    if (candidates.empty()) return nullptr;
    if (info.unitType == Type::Player) return findTargetNear(candidates, info.position, info.limit, distance);
    const BattleLockonTargetInfo found = findTargetForEnemy(candidates, info);
    if (found.target) distance = std::sqrt(found.distanceSqr);
    return found.target;
}

TargetBase* UnitManager::findTargetNear(const Targets& candidates, Vector3 position, float limit, float& distance) {
    // Starting from the squared limit puts the limit itself out of reach. With limit 10, targets
    // at squared distances 100 and 64 give the second, at distance 8; of equals the first wins.
    float best = limit * limit;
    TargetBase* result = nullptr;
    for (const auto& target : candidates) {
        if (!target || !target->object()->isActive()) continue;
        const float d = calcSqrDist(position, target);
        if (d < best) best = d, result = target;
    }
    distance = std::sqrt(best);
    return result;
}

// --- what the player means

TargetBase* UnitManager::findTargetForPlayer(engine::Camera& camera, const PlayerSearch& search, float& distance,
                                             SearchFilter filter) {
    // Candidates are scored first, then chosen by one of two rules: by screen position if no other
    // target is close to search.position, by distance and angle otherwise.
    distance = std::numeric_limits<float>::infinity();
    filter.checkInnerCamera = true;
    const auto* reference = currentPlayer_ ? currentPlayer_->transform() : camera.transform();
    const Vector3 from = reference->position(), forward = reference->forward(), right = reference->right();
    const UnitLockCtrl* lock = currentPlayer_ ? currentPlayer_->LockCtrl() : nullptr;
    const TargetBase* locked = lock ? lock->getLockTarget() : nullptr;

    auto& scores = priorityScores_;
    scores.clear();
    bool isOtherNear = false;
    for (const auto& target : getSearchList(getTargetList(search.side), filter)) {
        const float distSqr = calcSqrDist(search.position, target);
        if (distSqr >= search.limit * search.limit) continue;
        const Vector3 point = target->transform()->position();
        // A higher screen score is better: an offset of (0.3, 0.4) gives 1 - 0.25 = 0.75.
        const engine::Vector2 off = target->viewportPoint.xy() - vpCenter_;
        const Vector3 way = point - from;
        // The part of the way along `right` is taken out before the angle is measured, so being
        // off to the side costs nothing. With forward (0,0,1) and right (1,0,0), a way of (5,0,5)
        // becomes (0,0,5), straight ahead.
        scores.push_back({target, distSqr, 1 - off.lengthSquared(), calcSqrDist(search.lockedPosition, point),
                          engine::angle(forward, way - right * dot(way, right))});
        // With nothing locked, `locked` is null and any target in range counts as another.
        isOtherNear |= target != locked && distSqr <= NextEnemyCheckSqr();
    }
    if (scores.empty()) return nullptr;

    const PriorityScore* found;
    if (!isOtherNear) {
        found = &scores.front();
        for (const PriorityScore& score : scores)
            if (score.screenScore >= found->screenScore) found = &score;
    } else {
        // The nearest one ahead: to what is locked, or to her if that is far. Where nobody is, the one least off.
        const auto dist = search.lockedDistance * search.lockedDistance <= PresentTargetCheckSqr()
                              ? &PriorityScore::targetDistScore
                              : &PriorityScore::playerDistSqr;
        found = nullptr;
        for (const PriorityScore& score : scores)
            if (score.angleScore < checkAngle_ && (!found || score.*dist < found->*dist)) found = &score;
        // No angle was below checkAngle_. `scores` is not empty here, so min_element gives a valid
        // entry.
        if (!found) found = &*std::ranges::min_element(scores, {}, &PriorityScore::angleScore);
    }
    // Measured from search.position even if the choice was made by distance to the locked target.
    distance = std::sqrt(found->playerDistSqr);
    return found->targetBase;
}

// --- counted and measured

int UnitManager::getAboutEnableLockTarget(Type side, bool isInnerCamera) const {
    // Counting stops at 2, so the result means none, one or several, not the true number.
    int count = 0;
    for (const auto& target : getTargetList(side)) {
        if (!target || !target->parentUnit || !target->parentUnit->EnableLock()) continue;
        if (isInnerCamera && !target->isInnerCamera) continue;
        if (++count == 2) break;
    }
    return count;
}

bool UnitManager::hasEnableLockEnemy() const { return getAboutEnableLockTarget(Type::Player, false) > 0; }

int UnitManager::countEnemyInRange(Vector3 centre, float range) const {
    // The range is inclusive, unlike the limit in findTargetForPlayer(), and is measured to the
    // unit's centre rather than to its targets.
    return int(std::ranges::count_if(enemyList_, [&](const auto& unit) {
        return unit && unit->isAlive && calcSqrDist(centre, unit->getCenter()) <= range * range;
    }));
}

// Null counts as distance 0, nearer than anything, so searches must drop null targets before they
// compare.
float UnitManager::calcSqrDist(Vector3 position, const TargetBase* target) {
    return target ? calcSqrDist(position, target->transform()->position()) : 0;
}

// Turns the way from `from` to `basePosition` into the local frame and drops its height. The sign
// gives the side: a local way of (-1, 5, 1) flattens to (-1, 1) and yields minus an eighth of a
// turn.
float UnitManager::calcPlaneAngle(Vector3 basePosition, Vector3 from, engine::Quaternion inverseRotation) {
    const Vector3 way = inverseRotation * (basePosition - from);
    const float angle = engine::angle(engine::Vector2{0, 1}, engine::Vector2{way.x, way.z});
    return way.x < 0 ? -angle : angle;
}
