/*
 * Describes eight Id columns, combat, shooting, arm and leg, once for Mirel and once for Witch, so
 * a further kind of slot takes a field on both sides.
 */
#pragma once
#include "tables/TableColumns.h"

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
