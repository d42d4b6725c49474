#pragma once
#include "tables/gear/Armament_SeriesTableAccessor.h"
#include "user/LvData.h"
#include <unordered_map>

namespace UserData {

// What the tables say of one weapon or piece of equipment, read together once: a player can own hundreds of the same.
struct ArmaRow {
    // Five values that every piece has, then one for each element, long-range before short-range.
    enum Stat { Hp, LAtk, SAtk, Def, Spd, Attr };

    bool isKnown = false; // no table has the others, but players can send them
    // At level 1, from there to the highest, percent for each grade-up: first all of the one, then all of the next.
    std::vector<int> stats = std::vector<int>(3 * Attr);
    uint32_t lAttrCount = 0;
    int maxLv = 0, cost = 0, skillPoint = 0;
    Armament_SeriesTableAccessor::Series series = Armament_SeriesTableAccessor::Series::Mirel;
    bool isDefault = false;
    base::Hash exgLmtGrpId; // 0: can be exchanged without limit
    LvData::QualType qualType;

    LvData::Values valuesAt(int lv, int upgCnt, int64_t exp, IdList&& psvSkl) const;

    // Good until the next question.
    static const ArmaRow& ofWeapon(base::Hash id);
    static const ArmaRow& ofEquipment(base::Hash id);
};

}
