/*
 * Keeps the players, enemies and gimmicks of a battle in lists and answers who among them is
 * alive. Units enter through addUnitBase(). Requests to remove them are only noted, and
 * eachUpdate() carries them out before it rebuilds the list of living enemies from the list of all
 * enemies. The same update can end with the check whether all players have fallen, which offline
 * also asks for a change of player. started() has to run before decoys can be used, and
 * destroyed() withdraws the instance.
 */
#include "battle/units/UnitManager.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/UnitVoiceManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/ai/AIComponent.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/shots/ShotEventCache.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/units/BattleLockonInterestService.h"
#include "battle/units/DecoyManager.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManagerGenerate.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"

COMPONENT(UnitManager)

using Units = UnitManager::Units;

UnitManager::UnitManager() : shotEventCache_(std::make_shared<ShotEventCache>()) {
    temporaryUnitBaseList_.reserve(256);
    temporaryTargetBaseList_.reserve(256);
}
UnitManager::~UnitManager() = default;

float UnitManager::AreaTime() { return Common::AppTime::Instance()->AreaPlayTime(); }

// --- its life

void UnitManager::created() {
    // A second manager leaves the first in charge and doesn't touch the shared flags.
    if (instance_g) return;
    instance_g = this;
    enemyPause_g = enemyAttackDisable_g = false; // of the battle before, which may have ended in the middle
}

void UnitManager::started() {
    decoyManager_ = std::make_unique<DecoyManager>();
    isTimeSaving_g = false;
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    // Without defines the search radii, angle and waiting time keep the defaults from the header.
    // The decoy manager exists by now either way.
    if (!defines) return;
    presentTargetCheckRadius_ = defines->getValue("lockprioTargetCheckRadius");
    nextEnemyCheckRadius_ = defines->getValue("lockprioEnemyCheckRadius");
    vpCenter_ = {defines->getValue("lockprioViewportCenterX"), defines->getValue("lockprioViewportCenterY")};
    checkAngle_ = defines->getValue("lockprioCheckAngle");
    onDeadChangePlayerWait_ = defines->getValue("onDeadChangePlayerWait");
}

void UnitManager::eachUpdate() {
    // An abort stops new units only; removal and the lists below go on.
    if (!Battle::Instance() || !Battle::Instance()->IsAbort()) updateGenerate();
    removeRequested();
    updateTargetList();
    if (decoyManager_) decoyManager_->sendDecoyPacket();

    // Dead enemies stay in this list until their reference is empty, while enemyList_ holds the
    // living. Gimmicks have no such second list and are dropped as soon as they die.
    std::erase_if(deadOrAliveEnemyList_, [](const auto& unit) { return !unit; });
    enemyList_.clear();
    for (const auto& unit : deadOrAliveEnemyList_)
        if (unit->isAlive) enemyList_.push_back(unit);
    std::erase_if(gimmickList_, [](const auto& unit) { return !unit || !unit->isAlive; });
    removeRequestedGroup();
    if (isCheckAlivePlayer) tellAllDead();
}

// Once for each time that all have fallen.
void UnitManager::tellAllDead() {
    // While somebody lives exit_ is reset, which arms the message for the next time that all fall.
    if (checkAlivePlayer()) {
        exit_ = false;
    } else if (!std::exchange(exit_, true)) {
        if (AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr)
            area->FinishCondition().IsPlayerAllDead(true);
    }
}

void UnitManager::destroyed() {
    UnitBadStatusCtrl::clearCache();
    for (const auto& [slot, unit] : playerList_)
        if (unit && unit->AvatarCtrl()) unit->AvatarCtrl()->disposeBuilder();
    interestService_.reset();
    decoyManager_.reset();
    generateGroupCtrls_.clear();
    generateEnemyCtrls_.clear();
    // Tested because a second manager, which never became the instance, must not withdraw the
    // first.
    if (instance_g == this) instance_g = nullptr;
}

// --- who comes and goes

void UnitManager::addUnitBase(Type type, UnitBase* unit, int index) {
    if (type == Type::Gimmick) {
        gimmickList_.push_back(unit);
        return;
    }
    if (type == Type::Enemy) {
        // The count of living enemies on arrival: with three alive the newcomer gets 3. Nothing
        // here renumbers the others when one dies, so don't use it as a position in enemyList_.
        unit->ListIndex = getEnemyListCount();
        deadOrAliveEnemyList_.push_back(unit);
        enemyList_.push_back(unit);
        return;
    }
    // -1 is the default of index, so it may be left out for enemies and gimmicks, which have
    // returned by now, but not for players.
    if (index == -1) throw std::invalid_argument("playerIndexが不正です");
    if (!playerList_.add(index, unit)) throw std::invalid_argument("player slot is taken: " + std::to_string(index));
    if (type == Type::Player && unit) unit->object()->getOrAdd<BattleAI::AIComponent>()->setup(unit);
}

// A unit asked for twice is noted once, and nothing is destroyed before the next update.
void UnitManager::removeUnit(UnitBase* unit) {
    const engine::Ref<UnitBase> ref(unit);
    if (std::ranges::find(removeList_, ref) == removeList_.end()) removeList_.push_back(ref);
}

// Other types are ignored, so players can't be removed in bulk this way.
void UnitManager::removeUnitList(Type type) {
    if (type == Type::Enemy) removeEnemies_ = true;
    if (type == Type::Gimmick) removeGimmick_ = true;
}

void UnitManager::removeAllUnit() {
    removeEnemies_ = removeGimmick_ = true;
    isTimeSaving_g = false;
}

void UnitManager::removeRequested() {
    if (std::exchange(removeEnemies_, false)) {
        // The list is taken out of the member before the walk, so whatever removeSelfForce() sets
        // off can't disturb the loop by changing the member.
        for (const auto& unit : std::exchange(deadOrAliveEnemyList_, {})) {
            if (!unit) continue;
            if (unit->EnemyBase()) unit->EnemyBase()->removeSelfForce();
            // Tested again, since removeSelfForce() may have ended the unit already.
            if (unit) removeUnit(unit);
        }
        enemyList_.clear();
    }
    if (std::exchange(removeGimmick_, false))
        for (const auto& unit : std::exchange(gimmickList_, {})) removeUnit(unit);
    // Has to come last: the enemies and gimmicks noted just above are destroyed in this same pass.
    for (const auto& unit : std::exchange(removeList_, {}))
        if (unit) engine::destroy(unit->object());
}

void UnitManager::addDeadunitLog(const std::string& objId) {
    constexpr size_t MostLogs = 20;
    deadunitLog_.push_back(objId);
    // The 21st entry pushes out the oldest.
    if (deadunitLog_.size() > MostLogs) deadunitLog_.pop_front();
}

// --- players

Units UnitManager::getList(Type type) const { return type == Type::Enemy ? enemyList_ : getPlayerList(); }

// Passes empty references on, unlike getPlayerSortList(), so callers have to test the entries.
Units UnitManager::getPlayerList() const {
    Units list;
    for (const auto& [slot, unit] : playerList_) list.push_back(unit);
    return list;
}

UnitBase* UnitManager::getPlayer(int slot) const {
    const engine::Ref<UnitBase>* unit = playerList_.find(slot);
    // Null stands both for an unknown slot and for a slot whose unit is gone.
    return unit ? unit->get() : nullptr;
}
UnitBase* UnitManager::getPlayer(const ObjId& objId) const { return getPlayer(objId.GroupId()); }
int UnitManager::getPlayerIndex(const UnitBase* unit) const { return unit->ListIndex; }

Units UnitManager::getPlayerSortList() const {
    Units list;
    getPlayerSortList(list);
    return list;
}

void UnitManager::getPlayerSortList(Units& outList) const {
    outList.clear();
    for (const auto& [slot, unit] : playerList_)
        if (unit) outList.push_back(unit);
    // Sorts by the slot within the unit's id, not by the key of playerList_; equal slots keep the
    // order of that list.
    std::ranges::stable_sort(outList, {}, [](const auto& unit) { return unit->objId.PlayerSlot(); });
}

void UnitManager::setCurrentPlayer(int slot) {
    // An unknown slot leaves the current player as she is.
    if (const engine::Ref<UnitBase>* unit = playerList_.find(slot)) currentPlayer_ = *unit;
}

// --- who lives

static bool isSupporter(const UnitBase& unit) { return unit.MainCtrl() && unit.MainCtrl()->Supporter; }

bool UnitManager::isAllDeadPlayerUnit() const { return getNextAlivePlayerIndex() == -1; }

// Also true where no escort client was ever there, so the answer means something only in a battle
// that has one.
bool UnitManager::isAllDeadPlayerEscortClient() const {
    return std::ranges::none_of(playerList_, [](const auto& entry) {
        const auto& unit = entry.second;
        return unit && unit->isAlive && unit->MainCtrl() && unit->MainCtrl()->EscortClient;
    });
}

// Finds the lowest slot without relying on the order of the list: with slots 2 and 1 alive it
// returns 1. It returns -1 if nobody is left.
int UnitManager::getNextAlivePlayerIndex() const {
    int lowest = -1;
    for (const auto& [slot, unit] : playerList_)
        if (unit && unit->isAlive && !isSupporter(*unit) && (lowest == -1 || slot < lowest)) lowest = slot;
    return lowest;
}

int UnitManager::getAlivePlayerNum(bool ignoreSupporter) const {
    return int(std::ranges::count_if(playerList_, [&](const auto& entry) {
        const auto& unit = entry.second;
        if (!unit || !unit->isAlive) return false;
        // A unit without a MainCtrl isn't counted when supporters are ignored, though
        // getNextAlivePlayerIndex() does accept it.
        return !ignoreSupporter || (unit->MainCtrl() && !unit->MainCtrl()->Supporter);
    }));
}

bool UnitManager::checkAlivePlayer() {
    return Battle::isOnline() ? checkAlivePlayerOnline() : checkAlivePlayerOffline();
}

bool UnitManager::checkAlivePlayerOffline() {
    const int next = getNextAlivePlayerIndex();
    // Asked again with each check until the current player is a living one. An empty
    // currentPlayer_ asks for nothing.
    if (next != -1 && currentPlayer_ && !currentPlayer_->isAlive) requestChangePlayer(next, true);
    return next != -1;
}

void UnitManager::requestGameOver() {
    if (auto* voices = UnitVoiceManager::Instance()) voices->gameOver();
    for (const auto& [slot, unit] : playerList_)
        if (unit && unit->isAlive && unit->ActionCtrl()) unit->ActionCtrl()->reset(true);
}

// --- decoys

int UnitManager::addDecoy(UnitBase* owner, TargetBase* target) {
    // Before started() and after destroyed() there is no decoy manager, and the caller gets the
    // same 0 as for a refusal.
    return decoyManager_ ? decoyManager_->addDecoy(owner, target) : 0;
}
void UnitManager::removeDecoy(UnitBase* owner, int decoyId, TargetBase* target) {
    if (decoyManager_) decoyManager_->removeDecoy(owner, decoyId, target);
}
TargetBase* UnitManager::findDecoy(UnitBase* owner) const {
    return decoyManager_ ? decoyManager_->findDecoy(owner) : nullptr;
}
