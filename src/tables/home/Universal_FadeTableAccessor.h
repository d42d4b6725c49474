#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Fades between screens: colour, pictures and how they close. Tips are fades with a picture to read.
class Universal_FadeTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getRuleTexName{this, "ruleTexName", Names::Bundle};
    Text getMainTexName{this, "mainTexName", Names::Bundle};
    Text getSubTexName{this, "subTexName", Names::Bundle};
    Float getRuleStep{this, "ruleStep"};
    UInt getMainColor{this, "mainColor"};
    Floats getSubOffset{this, "subOffset"};
};

}

using Universal_FadeTableAccessor = TableFile<MsgPackTable::Universal_FadeTableAccessorBase, "universal_fade">;
