#include "user/ArmaRow.h"
#include "core/Singleton.h"
#include "tables/Armament_Exchange_LimitTableAccessor.h"
#include "tables/CatalogTableAccessor.h"
#include "tables/Equipment_BaseTableAccessor.h"
#include "tables/Equipment_GradeupTableAccessor.h"
#include "tables/Quality_Growth_TypesTableAccessor.h"
#include "tables/Weapon_BaseTableAccessor.h"
#include "tables/Weapon_GradeupTableAccessor.h"

namespace UserData {

int16_t ArmaRow::Value::at(int lv, int maxLv, int upgCnt) const {
    int value = maxLv > 1 ? min + (lv - 1) * (max - min) / (maxLv - 1) : min;
    return static_cast<int16_t>(value * (rate * upgCnt + 100) / 100);
}

LvData ArmaRow::levelData(int lv, int upgCnt, int64_t exp, IdList psvSkl, int16_t quality) const {
    auto value = [&](const Value& v) { return v.at(lv, maxLv, upgCnt); };
    auto list = [&](const std::vector<Value>& values) {
        AttrList out(static_cast<uint32_t>(values.size()));
        std::ranges::transform(values, out.data(), value);
        return out;
    };
    return LvData(qualType,
                  {.lv = static_cast<int16_t>(lv),
                   .exp = exp,
                   .hp = value(hp),
                   .lAtk = value(lAtk),
                   .lAttr = list(lAttr),
                   .sAtk = value(sAtk),
                   .sAttr = list(sAttr),
                   .def = value(def),
                   .spd = value(spd),
                   .upgCnt = static_cast<int16_t>(upgCnt),
                   .maxLv = static_cast<int16_t>(maxLv),
                   .psvSkills = std::move(psvSkl),
                   .cost = static_cast<int16_t>(cost)},
                  quality);
}

namespace {

template <class Base, class Gradeup>
ArmaRow read(base::Hash id) {
    auto table = Singleton<Base>::Instance();
    auto values = [](auto min, auto max, const std::vector<int>* rates) {
        std::vector<ArmaRow::Value> out(min ? min.Count() : 0);
        for (size_t i = 0; i < out.size(); ++i)
            out[i] = {min[i], max && i < size_t(max.Count()) ? max[i] : 0,
                      rates && i < rates->size() ? (*rates)[i] : 0};
        return out;
    };
    const CatalogTableAccessor::Line* item = Singleton<CatalogTableAccessor>::Instance()->get(id);
    const auto* line = item ? Singleton<Gradeup>::Instance()->get(table->getGradeupType(id), item->rarity) : nullptr;

    ArmaRow row;
    row.isKnown = true;
    row.hp = {table->getHpMin(id), table->getHpMax(id), line ? line->hp : 0};
    row.lAtk = {table->getLongAtkMin(id), table->getLongAtkMax(id), line ? line->latk : 0};
    row.lAttr = values(table->getLongAttrMin(id), table->getLongAttrMax(id), line ? &line->lattr : nullptr);
    row.sAtk = {table->getShortAtkMin(id), table->getShortAtkMax(id), line ? line->satk : 0};
    row.sAttr = values(table->getShortAttrMin(id), table->getShortAttrMax(id), line ? &line->sattr : nullptr);
    row.def = {table->getDefMin(id), table->getDefMax(id), line ? line->def : 0};
    row.spd = {table->getSpdMin(id), table->getSpdMax(id), line ? line->spd : 0};
    row.maxLv = table->getMaxLv(id);
    row.cost = table->getCost(id);
    row.series = table->getArmaSeries(id);
    row.isDefault = table->getIsDefault(id);
    row.exgLmtGrpId = Singleton<Armament_Exchange_LimitTableAccessor>::Instance()->getExchangeGroupId(id);
    if constexpr (requires { table->getSpPoint(id); }) row.skillPoint = static_cast<int>(table->getSpPoint(id));
    std::string growth = Singleton<Quality_Growth_TypesTableAccessor>::Instance()->getName(table->getQualityType(id));
    if (!growth.empty()) row.qualType = std::make_shared<const std::string>(std::move(growth));
    return row;
}

// Ends with the tables, at a restart.
template <class Base, class Gradeup>
struct ArmaRows {
    std::unordered_map<base::Hash, ArmaRow> known;
    const ArmaRow unknown;

    const ArmaRow& get(base::Hash id) {
        if (auto found = known.find(id); found != known.end()) return found->second;
        if (Singleton<Base>::Instance()->containsKeyHash(id)) return known[id] = read<Base, Gradeup>(id);
        return unknown;
    }
};

}

const ArmaRow& ArmaRow::ofWeapon(base::Hash id) {
    return Singleton<ArmaRows<Weapon_BaseTableAccessor, Weapon_GradeupTableAccessor>>::Instance()->get(id);
}

const ArmaRow& ArmaRow::ofEquipment(base::Hash id) {
    return Singleton<ArmaRows<Equipment_BaseTableAccessor, Equipment_GradeupTableAccessor>>::Instance()->get(id);
}

}
