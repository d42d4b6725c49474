#pragma once
#include "engine/Math.h"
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

// The colours are read at once and the file is given back: then no getter of a column finds a row.
class Power_Color_ParameterTableAccessor
    : public TableFile<MsgPackTable::Power_Color_ParameterTableAccessorBase, "power_color_parameter"> {
public:
    struct Line {
        engine::Colour color;
        int effectType;
    };

    Power_Color_ParameterTableAccessor();
    bool isValid(base::Hash key) const { return datas.contains(key); }
    bool isValid(std::string_view key) const { return isValid(base::hashName(key)); }
    const Line* get(base::Hash key) const; // null, and reported, where there is none
    const Line* get(std::string_view key) const { return get(base::hashName(key)); }

private:
    std::unordered_map<base::Hash, Line> datas;
};
