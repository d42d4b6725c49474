/*
 * Unpacks the server's answer to a finished stage into plain fields and lists. Each of the three
 * constructors runs take() for what the kinds of battle share (rewards, the player before and
 * after, drops, inventory) and then adds what its own kind brings. take() also hands the new state
 * to UserStatus, so making this object changes data outside it. The drops stay in the server's
 * order until somebody calls sortDrops().
 */
#include "battle/EndBattleData.h"
#include "tables/items/CatalogTableAccessor.h"
#include "user/UserStatus.h"

using namespace WebApi::Decoder;

static int whole(const std::optional<int64_t>& value) { return static_cast<int>(value.value_or(0)); }

// An id without a line in the catalog keeps sortPriority 0. The type stays TYPE_NONE here: take()
// sets it for treasures, while the drops of a perfect bonus keep it.
static EndBattleData::Drop dropOf(const std::string& id, int64_t amount) {
    EndBattleData::Drop drop;
    drop.id = id;
    drop.amount = static_cast<int>(amount);
    if (auto line = CatalogTableAccessor::lineOf(base::hashName(id))) drop.sortPriority = line->sortPriority;
    return drop;
}

template <class Side>
static EndBattleData::Propaty propertyOf(const Side& side) {
    EndBattleData::Propaty property;
    // A missing side gives empty lists and default records, so before and after can be read
    // without asking whether the server sent them.
    if (!side) return property;
    property.profileData = side.Profile();
    property.resourceData = side.Resource();
    property.maxResourceData = side.MaxResource();
    for (auto each : side.Actresses())
        property.actressList.set(base::hashName(each.ActressId().value_or("")),
                                 std::make_shared<UserData::Actress>(each));
    for (auto each : side.Units())
        property.characterList.set(base::hashName(each.UnitId().value_or("")), std::make_shared<UserData::Chara>(each));
    return property;
}

template <class Detail>
void EndBattleData::take(const Detail& detail) {
    auto basic = detail.BasicRewards();
    userExp = whole(basic.UserExp());
    userMultiExp = whole(basic.UserMultiExp());
    unitExp = whole(basic.UnitExp());
    gold = whole(basic.Gold());
    energy = whole(basic.Energy());
    convertedEnergy = whole(basic.ConvertedEnergy());
    actressPoint = whole(basic.ActressPoint());

    before = propertyOf(detail.Before());
    after = propertyOf(detail.After());
    for (auto each : detail.Treasures()) {
        Drop drop = dropOf(each.CatalogId().value_or(""), each.Amount());
        drop.type = static_cast<int>(each.TreasureType());
        if (auto unit = each.AdvantageUnitId()) drop.advantageCharaId = base::hashName(*unit);
        dropList.push_back(std::move(drop));
    }
    for (auto each : detail.Inventory().Equipments())
        inventory.equipmentList.add(std::make_shared<UserData::Equip>(each));
    for (auto each : detail.Inventory().Weapons()) inventory.weaponList.add(std::make_shared<UserData::Wep>(each));
    actressPointRewardIds = detail.ActressPointRewardIds();

    // Without an after side UserStatus keeps what it had, though the rewards and drops above are
    // still filled in.
    if (auto now = detail.After())
        UserStatus::Instance()->updateUserParams(now.Profile(), now.Resource(), now.MaxResource(), now.Capacities(),
                                                 now.Units(), now.Actresses(), detail.Inventory());
}

EndBattleData::EndBattleData(const Single& detail) {
    take(detail);
    clearRewardList = detail.ClearRewards();
    Mission& mission = stgMisReward.emplace();
    mission.missions = detail.StageMissions();
    // The rewards are laid end to end, mission by mission. Which mission a reward came from can
    // then be read only from missions.
    for (auto each : mission.missions)
        for (auto reward : each.Rewards()) mission.rewards.push_back(reward);
    mission.quest = detail.ModifiedSections();
    compMisRewardList = detail.CompleteRewards();
    // Of several opened chapters the last one counts.
    if (const auto opened = detail.OpenChapterIds(); opened && !opened->empty())
        newChapterId = base::hashName(opened->back().value_or(""));
    userLvFluctuate = detail.UserLevelFluctuation();
}

EndBattleData::EndBattleData(const Multi& result) {
    auto detail = result.Detail();
    take(detail);
    clearRewardList = detail.ClearRewards();
    isContribute = detail.IsContribute();
}

EndBattleData::EndBattleData(const Frontier& result) : apiResultFro(result) {
    auto detail = result.Detail();
    take(detail);
    if (auto bonus = detail.PerfectBonusInfo()) {
        if (auto rewards = bonus.Rewards()) {
            for (auto each : rewards) {
                Drop drop = dropOf(each.CatalogId().value_or(""), each.Amount());
                drop.perfectBonusCount = static_cast<int>(bonus.SuccessNumber());
                dropList.push_back(std::move(drop));
            }
        }
    }
    userLvFluctuate = detail.UserLevelFluctuation();
}

int EndBattleData::Drop::CompareTo(const Drop& other) const {
    if (type != TYPE_NONE || type != other.type) return type - other.type;
    return static_cast<int>(sortPriority - other.sortPriority);
}

// An insertion sort, because std::sort demands a strict order that CompareTo() doesn't give. A
// drop moves forward only past neighbours it is less than, so equal ones keep their places. Types
// 3, 1, 2 become 1, 3, 2 and then 1, 2, 3.
void EndBattleData::sortDrops(std::vector<Drop>& drops) {
    for (size_t i = 1; i < drops.size(); i++)
        for (size_t j = i; j > 0 && drops[j].CompareTo(drops[j - 1]) < 0; j--) std::swap(drops[j], drops[j - 1]);
}
