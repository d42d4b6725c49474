/*
 * Gathers what many tables say of one id into an ArmaRow and works out the stats of a piece from
 * it. A lookup goes through ArmaRows, which reads the tables on the first question for an id and
 * answers later ones from memory. The stats lie in one flat list of three equal runs, namely
 * minimums, ranges and rates, so read and valuesAt have to agree on its order. Ids that the base
 * table lacks share one empty row.
 */
#include "user/ArmaRow.h"
#include "core/Singleton.h"
#include "tables/gear/Armament_Exchange_LimitTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_GradeupTableAccessor.h"
#include "tables/gear/Quality_Growth_TypesTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_GradeupTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include <cmath>

namespace UserData {

// Most of what a large account needs at its start is done here, so all values go through one loop.
LvData::Values ArmaRow::valuesAt(int lv, int upgCnt, int64_t exp, IdList&& psvSkl) const {
    // Up to 32 values fit on the stack; only a longer row costs an allocation.
    constexpr size_t most = 32;
    int16_t few[most];
    // Three runs of equal length: 33 entries are 11 values, the five fixed ones and six for
    // elements.
    const size_t count = stats.size() / 3;
    std::vector<int16_t> many(count > most ? count : 0);
    int16_t* values = many.empty() ? few : many.data();
    const int *mins = stats.data(), *ranges = mins + count, *rates = ranges + count;
    // With a single level there is nothing to grow over. Dividing by infinity then adds 0, where
    // maxLv - 1 would divide by zero.
    double steps = maxLv > 1 ? maxLv - 1 : INFINITY; // the quotient of two ints is exact enough to be cut off
    // Level 80 with a maximum of 60 counts as 59 steps, which gives the full range. The result
    // still carries the told level 80.
    const int done = std::min(lv, maxLv) - 1;        // there may have been more levels when she reached hers
    for (size_t i = 0; i < count; ++i) {
        // Minimum 100, range 150, level 30 of 60: 29 * 150 / 59 is 73.7, cut to 73, so 173. With a
        // rate of 5 and two grade-ups the next line makes it 173 * 110 / 100 = 190, cut again.
        int value = mins[i] + static_cast<int>(done * ranges[i] / steps);
        values[i] = static_cast<int16_t>(value * (rates[i] * upgCnt + 100) / 100);
    }
    // count is at least Attr, as read adds the five fixed values first and an empty row holds them
    // as zeros. lAttrCount then splits the rest: with 3 of 6, the first three are long-range.
    std::span<const int16_t> attributes(values + Attr, count - Attr);
    return {.lv = static_cast<int16_t>(lv),
            .exp = exp,
            .hp = values[Hp],
            .lAtk = values[LAtk],
            .lAttr = AttrList(attributes.first(lAttrCount)),
            .sAtk = values[SAtk],
            .sAttr = AttrList(attributes.subspan(lAttrCount)),
            .def = values[Def],
            .spd = values[Spd],
            .upgCnt = static_cast<int16_t>(upgCnt),
            .maxLv = static_cast<int16_t>(maxLv),
            .psvSkills = std::move(psvSkl),
            .cost = static_cast<int16_t>(cost)};
}

namespace {

template <class Base, class Gradeup>
ArmaRow read(base::Hash id) {
    auto table = Singleton<Base>::Instance();
    const CatalogTableAccessor::Line* item = CatalogTableAccessor::lineOf(id);
    // Without a catalog line or a grade-up line the rates stay 0, so grade-ups change nothing.
    const auto* line = item ? Singleton<Gradeup>::Instance()->get(table->getGradeupType(id), item->rarity) : nullptr;

    ArmaRow row;
    row.isKnown = true;
    std::vector<int> mins, ranges, rates;
    auto add = [&](int min, int max, int rate) {
        mins.push_back(min);
        ranges.push_back(max - min);
        rates.push_back(rate);
    };
    auto addAll = [&](const auto& min, const auto& max, const std::vector<int>* percents) {
        // The minimums decide how many elements there are. A rate missing at the end of its list
        // counts as 0.
        for (int i = 0, count = min ? min.Count() : 0; i < count; ++i) {
            size_t at = static_cast<size_t>(i);
            add(min[i], max && i < max.Count() ? max[i] : 0, percents && at < percents->size() ? (*percents)[at] : 0);
        }
    };
    // These five calls have to follow the order of ArmaRow::Stat, since valuesAt picks the values
    // by it.
    add(table->getHpMin(id), table->getHpMax(id), line ? line->hp : 0);
    add(table->getLongAtkMin(id), table->getLongAtkMax(id), line ? line->latk : 0);
    add(table->getShortAtkMin(id), table->getShortAtkMax(id), line ? line->satk : 0);
    add(table->getDefMin(id), table->getDefMax(id), line ? line->def : 0);
    add(table->getSpdMin(id), table->getSpdMax(id), line ? line->spd : 0);
    addAll(table->getLongAttrMin(id), table->getLongAttrMax(id), line ? &line->lattr : nullptr);
    // Has to stand between the two addAll calls, while only long-range elements have been added.
    row.lAttrCount = static_cast<uint32_t>(mins.size()) - ArmaRow::Attr;
    addAll(table->getShortAttrMin(id), table->getShortAttrMax(id), line ? &line->sattr : nullptr);
    row.stats = std::move(mins);
    row.stats.insert(row.stats.end(), ranges.begin(), ranges.end());
    row.stats.insert(row.stats.end(), rates.begin(), rates.end());
    row.maxLv = table->getMaxLv(id);
    row.cost = table->getCost(id);
    row.series = table->getArmaSeries(id);
    row.isDefault = table->getIsDefault(id);
    row.exgLmtGrpId = Singleton<Armament_Exchange_LimitTableAccessor>::Instance()->getExchangeGroupId(id);
    // Compiled only for a table that has getSpPoint; for others skillPoint stays 0.
    if constexpr (requires { table->getSpPoint(id); }) row.skillPoint = static_cast<int>(table->getSpPoint(id));
    std::string growth = Singleton<Quality_Growth_TypesTableAccessor>::Instance()->getName(table->getQualityType(id));
    // Without a growth name the pointer stays null, which means no quality. Otherwise all pieces
    // of this id share one string.
    if (!growth.empty()) row.qualType = std::make_shared<const std::string>(std::move(growth));
    return row;
}

// Ends with the tables, at a restart.
template <class Base, class Gradeup>
class ArmaRows {
public:
    const ArmaRow& get(base::Hash id) {
        // Each id has one place, its remainder by 1024, so 5 and 1029 push each other out. That
        // costs only a search in known_.
        auto& [lastId, row] = last_[id.value % std::size(last_)];
        // The pointer is tested too, because an unused place holds id 0 and would otherwise match
        // a question for 0.
        if (lastId == id && row) return *row;
        if (auto found = known_.find(id); found != known_.end())
            row = &found->second;
        else if (Singleton<Base>::Instance()->containsKeyHash(id))
            row = &(known_[id] = read<Base, Gradeup>(id));
        else
            return unknown_;
        // Set only once row points to the right entry. An unknown id returns earlier and leaves
        // the place to its former owner.
        lastId = id;
        return *row;
    }

private:
    // Owns the rows. An unordered_map does not move its elements when it grows, so the pointers in
    // last_ stay good.
    std::unordered_map<base::Hash, ArmaRow> known_;
    std::pair<base::Hash, const ArmaRow*> last_[1024]; // found without a search
    const ArmaRow unknown_;
};

}

// Weapons and equipment have separate instances, so their ids cannot displace one another.
const ArmaRow& ArmaRow::ofWeapon(base::Hash id) {
    return Singleton<ArmaRows<Weapon_BaseTableAccessor, Weapon_GradeupTableAccessor>>::Instance()->get(id);
}

const ArmaRow& ArmaRow::ofEquipment(base::Hash id) {
    return Singleton<ArmaRows<Equipment_BaseTableAccessor, Equipment_GradeupTableAccessor>>::Instance()->get(id);
}

}
