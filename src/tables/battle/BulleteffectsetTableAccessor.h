/*
 * Typed columns for sets of bullet effects, served by one accessor over `playerBulletEffectSet`
 * and `enemyBulletEffectSet`. Several columns have the same names as those of the bullet
 * parameters.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Bullet effects by the attribute of the attack.
class BulleteffectsetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getEffectId{this, "effectId", Names::Bundle};
    Text getMuzzleEffectId{this, "muzzleEffectId", Names::Bundle};
    Text getEndLifeTimeEffectId{this, "endLifeTimeEffectId", Names::Bundle};
    // Sounds are lists of ids, while each effect is a single text.
    Ids getMuzzleSeIds{this, "muzzleSeIds", Names::Sound};
    Text getHitEffectId{this, "hitEffectId", Names::Bundle};
    Ids getHitSeIds{this, "hitSeIds", Names::Sound};
    // One id, and without the Names::Sound that the two sound lists have.
    Id getEventBulletSeId{this, "eventBulletSeId"};
    Text getBadStatusWreak{this, "badStatusWreak"};
};

}

using BulleteffectsetTableAccessor =
    MergedTable<MsgPackTable::BulleteffectsetTableAccessorBase, "playerBulletEffectSet", "enemyBulletEffectSet">;
