// What waves wait for, and what follows when somebody falls.
#include "app/Configs.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/CommunicateTalk.h"
#include "battle/NavigatorManager.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/DropItemPlan.h"
#include "battle/areas/MapManager.h"
#include "battle/areas/SPSkillSpawnManager.h"
#include "battle/areas/VMediumCtrl.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxCtrl.h"
#include "battle/hud/banners/UIGetShell.h"
#include "battle/hud/banners/UIMessage.h"
#include "battle/hud/banners/UIPremonition.h"
#include "battle/skills/BuffDistributor.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/RxEx.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "sound/Player.h"
#include "tables/battle/Wave_DataTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"

#include <cmath>

using BattleUI::BattleUICtrl, BattleUI::Fx::BattleFxCtrl;
using engine::Routine;

// --- who is left

// Those with exclusions are nobody's business.
static bool isCounted(const engine::Ref<UnitBase>& unit) { return unit && unit->exclusions == 0; }

// An enemy list without counted units is not enough: a group in WakeUp also counts as somebody
// left, so no wait on an empty field ends while one is on its way.
bool WaveManager::isNobodyLeft() const {
    const auto& enemies = UnitManager::Instance()->getEnemyList();
    return std::none_of(enemies.begin(), enemies.end(), isCounted) &&
           std::none_of(groups_.begin(), groups_.end(),
                        [this](const Group& group) { return statusOf(group) == GroupStatus::WakeUp; });
}

// A group in Wait or WakeUp has not come yet, so its lack of units doesn't mean that it fell. Past
// those two, it is destroyed once the dead-or-alive list for its id is empty.
bool WaveManager::isDestroyed(const Group& group) const {
    const GroupStatus status = statusOf(group);
    if (status == GroupStatus::Wait || status == GroupStatus::WakeUp) return false;
    auto* units = UnitManager::Instance();
    return units->getDeadOrAliveEnemyGroup(group.id, units->TemporaryUnitBaseList()).empty();
}

// Groups in addList_ hold the legion up as well as its units do, since they are queued to come.
// Units with a negative legionId belong to no legion and never match, not even when the argument
// is negative.
bool WaveManager::isLegionDestroyed(int legionId) const {
    const auto& enemies = UnitManager::Instance()->getEnemyList();
    return std::none_of(addList_.begin(), addList_.end(),
                        [=](const Group* group) { return group->legionId == legionId; }) &&
           std::none_of(enemies.begin(), enemies.end(), [=](const engine::Ref<UnitBase>& unit) {
               return isCounted(unit) && unit->legionId >= 0 && unit->legionId == legionId;
           });
}

bool WaveManager::IsClearWave(int wave) const {
    // Stricter than isCounted: a unit with exclusions still keeps its wave from being clear.
    for (const engine::Ref<UnitBase>& unit : UnitManager::Instance()->getEnemyList())
        if (unit && unit->objId.GroupId() == wave) return false;
    // The wave number, written as text and hashed, is the group's key: wave 3 is looked up as the
    // hash of "3".
    return getGroupStatus(base::hashName(std::to_string(wave))) == GroupStatus::Dead;
}

// --- conditions

bool WaveManager::checkScriptSignal(const Group& group) {
    // Text that doesn't parse as a number matches no group. Only the first trigger is compared,
    // and a group without triggers never passes.
    const std::optional<int> signal = base::tryParse<int>(scriptEnemyGroup_);
    return signal && !group.triggers.empty() && *signal == group.triggers.front();
}

bool WaveManager::checkTriggerGroup(const Group& group) {
    // Each named group has to be in runningList_ at the same moment. An empty triggerGroups passes
    // at once.
    return std::all_of(group.triggerGroups.begin(), group.triggerGroups.end(), [this](base::Hash hash) {
        return std::any_of(runningList_.begin(), runningList_.end(),
                           [=](const Group* each) { return each->hash == hash; });
    });
}

// True once no group of the same legion remains in either checkList_ or addList_. A group that is
// itself in one of these lists therefore blocks itself.
bool WaveManager::checkTriggerLegion(const Group& group) {
    const auto isSame = [&](const Group* each) { return each->legionId == group.legionId; };
    return std::none_of(checkList_.begin(), checkList_.end(), isSame) &&
           std::none_of(addList_.begin(), addList_.end(), isSame);
}

bool WaveManager::funcWaitScriptSignal(const Group& group) {
    return std::all_of(group.triggers.begin(), group.triggers.end(),
                       [this](int signal) { return isNobodyLeft() && scriptEnemyGroup_ == std::to_string(signal); });
}

bool WaveManager::funcCheckDestroyGroup(const Group& group) {
    return std::all_of(group.triggerGroups.begin(), group.triggerGroups.end(), [this](base::Hash hash) {
        // A hash that find() doesn't know makes the condition fail, so a row naming an absent
        // group keeps waiting. An empty list passes.
        const Group* each = find(hash);
        return each && isDestroyed(*each);
    });
}

bool WaveManager::funcCheckDestroyLegion(const Group& group) {
    // Without triggers the group waits for its own legion; with them, for each legion listed, and
    // its own no longer matters unless it is among them.
    if (group.triggers.empty()) return isLegionDestroyed(group.legionId);
    return std::all_of(group.triggers.begin(), group.triggers.end(),
                       [this](int legionId) { return isLegionDestroyed(legionId); });
}

// The first such row decides which legion's rows may come.
bool WaveManager::funcCheckDestroyLegionFix(const Group& group) {
    if (!isLegionDestroyed(group.legionId) || !Synchronizer2::Instance()->IsGameHost()) return false;
    // A negative fixedLegion_ means that nothing is decided yet. The first group to get here
    // claims it, and from then on groups of other legions get false even when their legion is
    // destroyed.
    if (fixedLegion_ < 0) fixedLegion_ = group.legionId;
    return fixedLegion_ == group.legionId;
}

bool WaveManager::funcCheckDestroyRandom(const Group& group) {
    // The order matters: calcRandomRate draws the boss as a side effect, so it must not run before
    // the legion is destroyed.
    return isLegionDestroyed(group.legionId) && calcRandomRate(group);
}

// --- the random boss

// On the host. The others hear of the boss when it comes.
bool WaveManager::calcRandomRate(const Group& group) {
    // The draw happens once. The group whose check makes it gets true, and as long as chosenBoss_
    // stays set, later calls return false.
    if (!Synchronizer2::Instance()->IsGameHost() || chosenBoss_ >= 0) return false;
    const auto weights = waveTable_->getDecideArg(group.hash);
    const auto added = addRateBossList_.find(group.id);
    std::vector<float> upTo;
    float sum = 0;
    for (int i = 0; i < std::min(weights.Count(), int(randomBosses_.size())); i++) {
        // An entry that isn't a number weighs 0. What defeatAddRateBoss has gathered under this
        // group's id is added on top, by candidate index.
        float weight = base::tryParse<float>(weights[i]).value_or(0);
        if (added != addRateBossList_.end() && i < int(added->second.size())) weight += added->second[size_t(i)];
        // upTo holds running totals, and negative weights count as 0 so that the totals never go
        // down. Weights 10, 30 and 60 give 10, 40 and 100.
        upTo.push_back(sum += std::max(0.f, weight));
    }
    // areaRandom_ scales the total to a point on that line. With a total of 100 and areaRandom_ at
    // 0.25, drawn is 25; the first end above it is 40, so candidate 1 is chosen.
    const float drawn = sum * areaRandom_;
    // The comparison is strict so that a candidate of weight 0 isn't picked when drawn is 0:
    // totals 0 and 5 give index 1.
    const auto chosen = std::find_if(upTo.begin(), upTo.end(), [=](float end) { return end > drawn; });
    // If no end lies above drawn, as when all weights are 0, the last candidate is taken. With no
    // candidates at all the result is index 0.
    chosenBoss_ = std::max(0, int(std::min(chosen, upTo.end() - (upTo.empty() ? 0 : 1)) - upTo.begin()));
    return true;
}

void WaveManager::defeatAddRateBoss(const Group& group) {
    const auto args = waveTable_->getDecideArg(group.hash); // the boss's row, then what each candidate gains
    if (args.Count() == 0) return;
    std::vector<float>& added = addRateBossList_[args[0]];
    // The list only grows, so gains stored by an earlier row with more candidates are kept.
    added.resize(std::max(added.size(), size_t(args.Count() - 1)));
    // Gains add up over defeats. Arguments "b", "5", "0", "10" add 5 to candidate 0 and 10 to
    // candidate 2 of row "b", shifted by one because the row's id comes first.
    for (int i = 1; i < args.Count(); i++) added[size_t(i - 1)] += base::tryParse<float>(args[i]).value_or(0);
}

// --- core and sky

bool WaveManager::hasVMedium() const { return vmedium_->anim; }
VMediumCtrl* WaveManager::VMedium() const { return hasVMedium() ? vmedium_.get() : nullptr; }

// The table holds percent and the result is a fraction: "25" becomes 0.25. A missing or unreadable
// argument gives 0.
float WaveManager::rateOf(const Group& group) const {
    const auto args = waveTable_->getDefeatArg(group.hash);
    return args.Count() > 0 ? base::tryParse<float>(args[0]).value_or(0) / 100 : 0;
}
void WaveManager::setVcolonyRate(const Group& group) { vmedium_->requestUpdateRate(rateOf(group), true); }
void WaveManager::addVcolonyRate(const Group& group) { vmedium_->requestAddRate(rateOf(group), true); }

void WaveManager::setVMediumBossAppear() {
    if (!hasVMedium()) return;
    vmedium_->anim->setFlag("Damage03", true);
    Sound::Player::playSE("se_wc_boss_core_break_01");
    // The phase is raised to at least 1 and never lowered here.
    vmedium_->phase = std::max(vmedium_->phase, 1.f);
}

// The result tells whether there was a map to act on, not whether the sky changed.
bool WaveManager::enableAuraSky(const Group&) {
    MapManager* map = Battle::Instance()->AreaMan()->MapMan();
    if (map) map->setActiveAuraSky(true);
    return map;
}
void WaveManager::disableAuraSky(const Group&) {
    if (MapManager* map = Battle::Instance()->AreaMan()->MapMan()) map->setActiveAuraSky(false);
}

// --- who falls

bool WaveManager::isLastMember(const Group& group, const ObjId& id) const {
    using Type = ObjId::ManagedType;
    const Type type = id.ManageType();
    const GroupStatus status = statusOf(group);
    if (type != Type::Enemy && type != Type::GroupUnit) return false;
    // Only a group that has come, or is already marked Dead, can lose its last member.
    if (status != GroupStatus::Active && status != GroupStatus::Dead) return false;
    auto* units = UnitManager::Instance();
    for (const engine::Ref<UnitBase>& unit :
         units->getDeadOrAliveEnemyGroup(group.id, units->TemporaryUnitBaseList())) {
        const EnemyBase* enemy = unit ? unit->EnemyBase() : nullptr;
        // Units with an owner and those not generated as Normal don't count, so a boss can be the
        // last member while its dependants are still around.
        const bool isMember = enemy && !enemy->GetOwnerUnit() && enemy->generateType == EnemyGenerateType::Normal;
        // The falling unit may still be in the dead-or-alive list, so it is told apart by id and
        // doesn't block itself.
        if (isMember && !(unit->objId == id)) return false;
    }
    return true;
}

void WaveManager::onDestroyCallback(const ObjId& id) {
    if (id.ManageType() == ObjId::ManagedType::Player || !waveTable_) return;
    // Groups are found by the hash of the name carried in the id, and ids without a known group
    // end here.
    const Group* group = find(base::hashName(id.Group()));
    if (!group) return;
    if (isLastMember(*group, id)) {
        if (group->defeat) (this->*group->defeat)(*group);
        if (group->isDefeatRate) {
            defeatAddRateBoss(*group);
            // updateFlags watches this counter and announces the change; nothing is shown from
            // here.
            ++rateChanges_;
        }
    }
    // This stands outside the last-member test, so each fallen member of a group that sets the
    // core's rate makes the core react, not just the last one.
    if (hasVMedium() && !vmedium_->isAuto && group->defeat == &WaveManager::setVcolonyRate) {
        vmedium_->anim->setFlag("Damage02", true);
        Sound::Player::playSE("se_boss_voice_threat_03");
    }
}

void WaveManager::sendDefeat(const Defeat& defeat) {
    const auto found = std::find_if(activeGroups_.begin(), activeGroups_.end(),
                                    [&](auto& group) { return group->groupId == defeat.groupId; });
    if (found == activeGroups_.end() || !defeat.unit) return;
    // One that dies slowly is reported again when it goes.
    if (std::find(reported_.begin(), reported_.end(), defeat.unit) != reported_.end()) return;
    // Recorded before anything is counted, so that a second report of the same unit can't bring
    // score, drops or points twice.
    reported_.emplace_back(defeat.unit);

    // A copy of the shared pointer, not a reference: the erase further down takes the group out of
    // activeGroups_, yet it is still asked about its state afterwards.
    const std::shared_ptr<WaveGroup> group = *found;
    const WaveGroup::Data* data = group->remove(defeat.unit, defeat.mode, defeat.isContact);
    AreaFinishCondition& rules = Battle::Instance()->AreaMan()->FinishCondition();
    const EnemyBase* enemy = defeat.unit->EnemyBase();
    const EnemyParams* params = enemy ? enemy->enemyParams() : nullptr;
    const std::string enemyId = params ? params->enemyId : "";

    if (defeat.mode == EnemyDestroyMode::Normal && params) {
        // Without data there is no time alive to report, so the largest float stands in for it.
        constexpr float forever = std::numeric_limits<float>::max();
        if (auto* score = BattleScore::Instance())
            score->addPoint(defeat.perpetrator, enemyId, data ? data->aliveTime : forever, defeat.isContact);
        rules.countDestroyTarget(enemyId, !data);
        Battle::Instance()->LogMan()->PlayerLog().addDefeatEnemy(defeat.perpetrator, base::hashName(enemyId));
        buffDistributor_->defeatEnemy(base::hashName(enemyId), defeat.perpetrator);
        if (auto* navigator = BattleNavigator::NavigatorManager::Instance())
            navigator->defeatedBossParts(defeat.unit->EnableLock(), params);
        if (defeat.perpetrator) defeat.perpetrator->addDefeatCount();
    } else if (defeat.mode == EnemyDestroyMode::Force) {
        // A forced removal still counts towards the finish rules, but brings no score, log entry,
        // buff, drop or skill point.
        rules.countDestroyTarget(enemyId, !data);
    } else if (defeat.mode == EnemyDestroyMode::Exit) {
        if (auto* score = BattleScore::Instance()) {
            const UnitBase* ship = enemy ? enemy->ShipUnit() : nullptr;
            const EnemyBase* parent = ship ? ship->EnemyBase() : nullptr;
            // One that leaves along with its parent is credited to whoever brought the parent
            // down; any other exit counts as a miss for the current player.
            defeat.isCallParent ? score->onDestroyParentEnemy(parent ? parent->PerpetratorRootUnit() : nullptr)
                                : score->onFailToKillEnemy(UnitManager::Instance()->getCurrentPlayer());
        }
    }
    // Units the group has no data for have had their score and target count by now, but they can't
    // end a wave or bring drops.
    if (!data) return;

    // Having no members left isn't enough while the group is still being created, because more may
    // follow.
    const bool isOver = group->isCreatedAll() && group->IsAllRemove();
    if (isOver) {
        std::erase(activeGroups_, group);
        // Reached in each mode, so a wave whose last member exits is counted as well.
        rules.countDestroyWave(group->groupIdHash);
    }
    if (defeat.mode != EnemyDestroyMode::Normal) return;
    createDropItems(defeat.groupId, data->index, group->isCreatedAll() && group->IsAllDestroy());
    addSkillPoint(defeat.unit->transform()->position(), defeat.isContact);
}

// --- what that brings

void WaveManager::setDropPlan(const Drops& plans) { dropItemPlan_->setDropPlan(plans); }

void WaveManager::createDropItems(const std::string& groupId, int index, bool isAllDestroy) {
    static constexpr const char* messages[] = {"BATTLE_MSG_GET_ITEM", "BATTLE_MSG_GET_COPPER", "BATTLE_MSG_GET_SILVER",
                                               "BATTLE_MSG_GET_GOLD"};
    auto* display = BattleUICtrl::Instance();
    bool isMessageShown = false;
    for (const DropItemPlan::Drop& drop : dropItemPlan_->getDropItems(nowArea_, groupId, index, isAllDestroy)) {
        const auto shown = display->DropItems()->addItem(drop.treasureType, drop.catalogId, drop.amount);
        // A cube gets its own cut-in in place of the text message, and doesn't by itself lead to
        // the sound at the end.
        if (drop.treasureType == 0 && shown.category == int(CatalogTableAccessor::Category::Cube)) {
            // treasureType is the index into messages, so types outside 0 to 3 add their item
            // without a message.
            BattleUI::CutIn::UIGetShell::play();
        } else if (drop.treasureType >= 0 && drop.treasureType < int(std::size(messages))) {
            BattleUI::CutIn::UIMessage::playMessage(Configs::getMessageStr(messages[drop.treasureType]));
            isMessageShown = true;
        }
    }
    // Played once, however many drops had a message.
    if (isMessageShown) Sound::Player::playSE("se_drop_rare_01");
}

// The player is looked up when the points arrive. As seeds deliver them through a callback, they
// go to whoever is current then, not to whoever was at the time of the defeat.
static void givePoints(float points) {
    auto* units = UnitManager::Instance();
    const UnitBase* player = units ? units->getCurrentPlayer() : nullptr;
    if (player && player->SkillCtrl()) player->SkillCtrl()->addSkillPoint(points);
}

void WaveManager::addSkillPoint(engine::Vector3 position, bool isContact) {
    BattleDefines* defines = Battle::Instance()->Defines();
    // Only the base value is cut to a whole number, and below 1 nothing is given. The factors come
    // after: a base of 10 with a contact ratio of 1.5 gives 15, and a buff of 0.2 makes it 18.
    float points = std::trunc(defines->getValue("spSkillUpPerFormation"));
    if (points < 1) return;
    if (isContact) points *= defines->getValue("addSpSkillConbatRatioin");
    const int seeds = int(defines->getValue(isContact ? "spSkillSeedCountConbat" : "spSkillSeedCount"));
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    if (player && player->getBattleParam())
        points += points * player->getBattleParam()->buffParams->defeatSkillPointPct;
    // The random factor thins out the seeds but not the points: 8 seeds become 6 to 8. A single
    // seed usually truncates to 0, and createSpPoint then hands the points over directly.
    createSpPoint(position, int(float(seeds) * engine::Random::range(0.75f, 1.f)), points);
}

void WaveManager::createSpPoint(engine::Vector3 position, int count, float points) {
    if (count == 0) return givePoints(points);
    if (spSkillSpawnMan_) spSkillSpawnMan_->create(position, count, [points] { givePoints(points); });
}

void WaveManager::destroyAllSpPoints() {
    if (spSkillSpawnMan_) spSkillSpawnMan_->allDestroy();
}
bool WaveManager::HasActiveSpSkill() const { return spSkillSpawnMan_ && spSkillSpawnMan_->hasActive(); }

// --- alerts

void WaveManager::requestEmergencyAlert() { start(emergencyAlert()); }
void WaveManager::requestTargetDestruction() { start(targetDestruction()); }

Routine WaveManager::emergencyAlert() {
    while (Battle::Instance()->CommTalk()->IsRunning()) co_await engine::nextFrame();
    isWarning_ = true;
    const int jingle = Sound::Player::playSE("jingle_0003");
    const auto alert =
        RxEx::makeFromCB([](std::function<void()> over) {
            BattleFxCtrl::Instance()->startFx(BattleFxCtrl::FxType::EmergencyAlert, {.callback = std::move(over)});
        }).run();
    // The jingle is cut after two seconds, but isWarning_ stays set until the effect has also
    // called back.
    co_await engine::seconds(2);
    Sound::Player::stopSE(jingle);
    co_await alert;
    isWarning_ = false;
}

Routine WaveManager::targetDestruction() {
    while (Battle::Instance()->CommTalk()->IsRunning()) co_await engine::nextFrame();
    isWarning_ = true;
    const int jingle = Sound::Player::playSE("jingle_0003");
    // No callback is used here, so the warning lasts for a fixed 2.5 seconds once the talk is
    // over, however long the effect runs.
    BattleFxCtrl::Instance()->startFx(BattleFxCtrl::FxType::TargetDestruction);
    co_await engine::seconds(2);
    Sound::Player::stopSE(jingle);
    co_await engine::seconds(0.5);
    isWarning_ = false;
}

// --- with others

void WaveManager::checkUpdate() {
    auto* room = Synchronizer2::Instance();
    auto* status = room ? room->AreaStatus() : nullptr;
    if (!status || !waveTable_ || !Common::AppTime::Instance()->IsSendTime()) return;
    // The area goes out with the flags because slots mean something only within their area;
    // synchronize compares it before reading the host's flags.
    status->MyStatus().area = int16_t(nowArea_);
    status->MyStatus().flag = nowStatus_;
}

void WaveManager::updateFlags() {
    // exchange returns the count seen last time, so several changes between two calls play one
    // premonition. A count that has gone back to 0 plays none.
    if (std::exchange(lastRateChanges_, rateChanges_) != rateChanges_ && rateChanges_ != 0)
        BattleUI::CutIn::UIPremonition::playPremonition();
}

// A guest follows the host: what has fallen there goes, and what has come there comes.
void WaveManager::synchronize() {
    // The request is consumed first, so one update is worked through at most once.
    if (!std::exchange(isUpdate_, false)) return;
    auto* room = Synchronizer2::Instance();
    auto* status = room ? room->AreaStatus() : nullptr;
    if (!status || status->CommonStatus().area != nowArea_) return;
    const EnemyGroupFlagStatus& hosts = *status->CommonStatus().flag;
    for (const Group* group : slots_) {
        if (!group) continue;
        const auto there = GroupStatus(hosts.getStatus(group->slot)), here = statusOf(*group);
        const bool hasFallen = there == GroupStatus::Dead && here != GroupStatus::Dead;
        // Only a group that hasn't started here can come. One already Dead here isn't brought back
        // by a host that still has it Active.
        const bool hasCome = there == GroupStatus::Active && (here == GroupStatus::Wait || here == GroupStatus::WakeUp);
        if (!hasFallen && !hasCome) continue;
        Groups& list = hasFallen ? deleteList_ : addList_;
        // The change is only queued, and the status here may not follow at once, so the same group
        // can turn up again at the next update.
        if (std::find(list.begin(), list.end(), group) == list.end()) list.push_back(group);
        if (hasCome && group->isRandomBossChoice) eraseRandomBossList();
        // Taken out of both lists so that the group's own conditions don't start it a second time,
        // or start one that has already fallen on the host.
        std::erase(waitingList_, group);
        std::erase(checkList_, group);
    }
}
