#pragma once
#include "battle/enemies/LogicTypes.h"
#include <vector>

// Which parameters each condition takes.
struct LogicJudgeParamTable {
    enum class Kind { Int, Float, Bool, Text, Enumeration };
    struct DecisionParam {
        const char* name; // in the editor
        Kind kind;
        std::span<const base::EnumName> members = {}; // of the enumeration that its text names
    };
    static const std::vector<DecisionParam>& get(LogicJudgeType type);
};
