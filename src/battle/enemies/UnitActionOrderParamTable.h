#pragma once
#include "battle/enemies/UnitActionOrderParamKey.h"
#include "battle/enemies/UnitActionTypes.h"
#include <vector>

// Which parameters each order takes.
struct UnitActionOrderParamTable {
    struct ValueInfo {
        UnitActionOrderParamKey key;
        const char* init; // the default, written as in content; null: none
        const char* name; // in the editor
        bool detail = false;

        std::span<const base::EnumName> members() const; // of the enumeration that its text names
    };
    struct ActionInfo {
        const char* type; // in the editor
        std::vector<ValueInfo> values;

        const ValueInfo* getValueInfo(UnitActionOrderParamKey key) const; // null: the order doesn't take it
        bool containsKey(UnitActionOrderParamKey key) const { return getValueInfo(key); }
    };

    static const std::vector<ActionInfo>& actionInfos_g(); // by UnitActionType
};
