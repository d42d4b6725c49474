/*
 * Lays out the enemy_effect_parameter table, where one row lists the bundles, scales, delays and
 * sounds of an effect.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Effects of enemies that are made of several models and sounds.
class Enemy_Effect_ParameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The lists are separate columns, and the layout doesn't force them to equal lengths.
    Texts getModels{this, "models", Names::Bundle};
    Floats getScales{this, "scales"};
    Floats getDelays{this, "delays"};
    Texts getSounds{this, "sounds", Names::Sound};
    Float getCache{this, "cache"};
};

}

using Enemy_Effect_ParameterTableAccessor =
    TableFile<MsgPackTable::Enemy_Effect_ParameterTableAccessorBase, "enemy_effect_parameter">;
