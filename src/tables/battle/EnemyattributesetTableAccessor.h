/*
 * Lays out the enemyAttributeSet table. From attribute1st to badStatusResist its columns have the
 * names and types of those in the enemy table, so the values of a set can stand in for an enemy's
 * own.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Attributes that a frontier hex lays over the enemies of its battle.
class EnemyattributesetTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Byte getAttribute1st{this, "attribute1st"};
    Byte getAttribute2nd{this, "attribute2nd"};
    Floats getRegistAry{this, "registAry"};
    // Gives the bare byte, whereas the enemy table wraps its column in WeakAttr for lookups by
    // hash.
    Byte getWeakAttr{this, "weakAttr"};
    Texts getRegistIcons{this, "registIcons", Names::StatusIcon};
    Byte getLongWepResistType{this, "longWepResistType"};
    Float getLongWepResist{this, "longWepResist"};
    Byte getShortWepResistType{this, "shortWepResistType"};
    Float getShortWepResist{this, "shortWepResist"};
    Text getBadStatusResist{this, "badStatusResist", Names::StatusResist};
};

}

using EnemyattributesetTableAccessor = TableFile<MsgPackTable::EnemyattributesetTableAccessorBase, "enemyAttributeSet">;
