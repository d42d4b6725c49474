#pragma once
#include "tables/Armament_SeriesTableAccessor.h"
#include "user/LvData.h"
#include <unordered_map>

namespace UserData {

// What the tables say of one weapon or piece of equipment, read together once: a player can own hundreds of the same.
struct ArmaRow {
    struct Value {
        int min = 0, max = 0;
        int rate = 0; // percent for each grade-up

        int16_t at(int lv, int maxLv, int upgCnt) const;
    };

    bool isKnown = false; // no table has the others, but players can send them
    Value hp, lAtk, sAtk, def, spd;
    std::vector<Value> lAttr, sAttr;
    int maxLv = 0, cost = 0, skillPoint = 0;
    Armament_SeriesTableAccessor::Series series = Armament_SeriesTableAccessor::Series::Mirel;
    bool isDefault = false;
    base::Hash exgLmtGrpId; // 0: can be exchanged without limit
    LvData::QualType qualType;

    LvData levelData(int lv, int upgCnt, int64_t exp, IdList psvSkl, int16_t quality) const;

    // Good until the next question.
    static const ArmaRow& ofWeapon(base::Hash id);
    static const ArmaRow& ofEquipment(base::Hash id);
};

}
