#pragma once
#include "battle/enemies/LogicTypes.h"
#include <string>
#include <vector>

// What each condition asks, and which parameters it takes.
struct LogicJudgeParamTable {
    enum class Kind { Int, Float, Bool, Text, Enumeration };
    struct DecisionParam {
        const char* name; // in the editor
        Kind kind;
        std::span<const base::EnumName> members = {}; // of the enumeration that its text names
    };
    struct Info {
        const char* what; // it asks
        std::vector<DecisionParam> params;
    };
    static const std::vector<Info>& infos_g(); // by LogicJudgeType
    static const std::vector<DecisionParam>& get(LogicJudgeType type) { return infos_g()[size_t(type)].params; }
    static std::string written(LogicJudgeType type); // as content has it: "[OffenceDist, number, Above|Under]"
};
