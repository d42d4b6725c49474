#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Colours in which special skills light up.
class Power_Color_ParameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Floats getColor{this, "color"};
    Int getEffectType{this, "effectType"};
};

}
