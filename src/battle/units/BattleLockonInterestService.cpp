/*
 * Turns the rows of the interest table into shared, constant lists, one for each interest id. A
 * row's key is the hash of its id and a running number, so load can walk the rows of an interest
 * in order. loadAll has to run before the two lookups can find anything.
 */
#include "battle/units/BattleLockonInterestService.h"
#include "core/EnumHelper.h"
#include "core/GearType.h"
#include "tables/battle/Battle_Lockon_InterestTableAccessor.h"

using Type = BattleLockonInterestType;

// A name that can't be parsed counts as DIST_MIN.
static Type typeOf(std::string_view name) { return EnumHelper<Type>::parseOrElse(name, true, Type::DIST_MIN); }

base::Hash BattleLockonInterestService::createInterestItemKey(const std::string& interestId, int index) {
    // Indexes start at 0 but rows at 1: "A" with index 0 gives the hash of "A_1".
    return base::hashName(interestId + "_" + std::to_string(index + 1));
}

static std::shared_ptr<const BattleLockonInterest> load(const Battle_Lockon_InterestTableAccessor& table,
                                                        const std::string& interestId) {
    constexpr int MostItems = 255;
    auto interest = std::make_shared<BattleLockonInterest>();
    for (int i = 0; i < MostItems; i++) {
        const base::Hash key = BattleLockonInterestService::createInterestItemKey(interestId, i);
        // The first gap ends the list: of rows 1, 2 and 4, the last isn't read.
        if (!table.containsKeyHash(key)) break;
        BattleLockonInterestItem item{typeOf(table.getType(key)), 0, table.getPrm1(key), table.getWeight(key)};
        if (item.type == Type::GEAR_TYPE)
            item.prm1i = int(EnumHelper<Common::GearType>::parseOrElse(item.prm1s, true, Common::GearType()));
        interest->items.push_back(std::move(item));
    }
    return interest;
}

void BattleLockonInterestService::loadAll() {
    Battle_Lockon_InterestTableAccessor table;
    for (base::Hash key : table.HashKeys()) {
        const std::string interestId = table.getInterest_id(key);
        // Each row of an interest leads here, but only the first finds the entry empty and loads
        // the whole list.
        Interest& interest = dict_[base::hashName(interestId).value];
        if (!interest) interest = load(table, interestId);
    }
}

BattleLockonInterestService::Interest BattleLockonInterestService::find(base::Hash interestId) const {
    auto found = dict_.find(interestId.value);
    return found == dict_.end() ? nullptr : found->second;
}

BattleLockonInterestService::Interest
BattleLockonInterestService::getOrDefaultWithError(const std::string& interestId) const {
    if (auto found = find(base::hashName(interestId))) return found;
    return std::make_shared<BattleLockonInterest>();
}
