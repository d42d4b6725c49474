/*
 * Binds the columns of a bullet effect row to typed getters, each built from the owning object and
 * a column name. The alias puts two tables, one for players and one for enemies, behind this
 * single set of getters.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bullet effects by the attribute of the attack.
class BulleteffectsetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getEffectId{this, "effectId"};
    Text getMuzzleEffectId{this, "muzzleEffectId"};
    Text getEndLifeTimeEffectId{this, "endLifeTimeEffectId"};
    Ids getMuzzleSeIds{this, "muzzleSeIds"};
    Text getHitEffectId{this, "hitEffectId"};
    Ids getHitSeIds{this, "hitSeIds"};
    Id getEventBulletSeId{this, "eventBulletSeId"};
    Text getBadStatusWreak{this, "badStatusWreak"};
};

}

using BulleteffectsetTableAccessor =
    MergedTable<MsgPackTable::BulleteffectsetTableAccessorBase, "playerBulletEffectSet", "enemyBulletEffectSet">;
