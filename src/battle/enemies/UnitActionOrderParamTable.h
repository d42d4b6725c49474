#pragma once
#include "battle/enemies/UnitActionOrderParamKey.h"
#include "battle/enemies/UnitActionTypes.h"
#include <vector>

// Who plays each order, what it does, and which parameters it takes.
struct UnitActionOrderParamTable {
    struct ValueInfo {
        UnitActionOrderParamKey key;
        const char* init; // the default, written as in content; null: none
        const char* name; // in the editor
        bool detail = false;

        std::span<const base::EnumName> members() const; // of the enumeration that its text names
    };
    enum class Player { Nobody, Enemies, Supporters, Both };
    struct ActionInfo {
        const char* type; // in the editor
        Player player;
        const char* what;
        std::vector<ValueInfo> values;

        const ValueInfo* getValueInfo(UnitActionOrderParamKey key) const; // null: the order doesn't take it
        bool containsKey(UnitActionOrderParamKey key) const { return getValueInfo(key); }
    };

    // What can start an order beside the time.
    struct InvokeInfo {
        std::vector<const char*> numbers; // that stand behind its name
        const char* what;
        bool isOptional = false; // it can stand alone, too
    };

    static const std::vector<ActionInfo>& actionInfos_g(); // by UnitActionType
    static const std::vector<InvokeInfo>& invokeInfos_g(); // by UnitActionInvokeType, without Max
};
