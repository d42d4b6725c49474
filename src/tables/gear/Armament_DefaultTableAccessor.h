#pragma once
#include "tables/gear/Armament_SeriesTableAccessor.h"
#include <array>

namespace MsgPackTable {

// What fills the empty slots of a character.
class Armament_DefaultTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Id getCombatMirel{this, "combatMirel"};
    Id getShootingMirel{this, "shootingMirel"};
    Id getArmMirel{this, "armMirel"};
    Id getLegMirel{this, "legMirel"};
    Id getCombatWitch{this, "combatWitch"};
    Id getShootingWitch{this, "shootingWitch"};
    Id getArmWitch{this, "armWitch"};
    Id getLegWitch{this, "legWitch"};
};

}

class Armament_DefaultTableAccessor
    : public TableFile<MsgPackTable::Armament_DefaultTableAccessorBase, "armament_default"> {
public:
    struct Pack {
        base::Hash wepShort, wepLong, armEquip, legEquip;
    };
    using Series = Armament_SeriesTableAccessor::Series;

    Armament_DefaultTableAccessor();
    const Pack* get(base::Hash id, Series series) const; // null, and reported, where there is none
    const Pack* get(base::Hash id, base::Hash seriesId) const {
        return get(id, Armament_SeriesTableAccessor::getSeries(seriesId));
    }

private:
    std::vector<std::array<Pack, 2>> lines_; // in the order of the rows; by series
};
