#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Shields of active skills: how they look, what they hold back and what they give to their owner.
class ShieldparameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getTemplateName{this, {"templateName", 0x44f4274b}, Names::Bundle};
    Text getEnterEffName{this, "enterEffName", Names::Bundle};
    Text getExitEffName{this, "exitEffName", Names::Bundle};
    Float getInvincible{this, "invincible"};
    Float getDamageCutRatio{this, "damageCutRatio"};
    Float getDamageAbsorbRatio{this, "damageAbsorbRatio"};
    Float getHp{this, "hp"};
    Float getDefence{this, "defence"};
    Byte getAttribute{this, "attribute"};
    Floats getRegistAry{this, "registAry"};
};

}

using ShieldparameterTableAccessor = TableFile<MsgPackTable::ShieldparameterTableAccessorBase, "shieldParameter">;
