#pragma once
#include "battle/shots/AttackDefine.h"

namespace MsgPackTable {
class CombopatternTableAccessorBase;
}

// One command of a combo: a motion, how she gets to her target with it, and what may follow. Times of a motion go from
// 0 to 1.
struct ComboPattern {
    int next(AttackInputDir dir) const { // 0: none
        return size_t(dir) < enableInput.size() ? enableInput[size_t(dir)] : 0;
    }

    int commandId = 0;
    AttackCommandType commandType{};
    int commandMax = 0; // of the whole combo; its first command has it
    std::string motionId;
    uint8_t varId = 0; // events that are meant for others of its variations stay out
    bool step = false; // it is a step instead
    float stamina = 0; // share
    std::vector<int> enableInput;
    float attackRange = 0, notApproachRange = 0, stopRange = 0; // ends a dash, needs none, ends all approach
    float exitTimeRatio = 0;                                    // from where on the next command can begin
    bool skipDashState = false;
    float startChaseAnimRatio = 0; // from where on she also approaches during the motion
    float chaseDist = 0;           // at most
    float chaseSpeed = 0;          // in a frame
    float skillStart = 0, skillEnd = 0;
    std::string skillId; // that she has between those two
    std::vector<float> attackCamera;
    std::vector<float> justAttack;    // from, to; with a third value only the first input is judged
    std::vector<float> justStep;      // from, to
    std::vector<float> counterParams; // angle, from, to
    std::string triggerSetId;         // while it holds, the next one takes this one's place
    int extendCommandId = 0;
};

// All commands of a combo. The first one is only where it begins.
struct ComboPatterns {
    using ComboPattern = ::ComboPattern;
    bool isExistCommand(int commandId) const { return commandId >= 0 && commandId < int(patternList.size()); }
    const ComboPattern* getComboPattern(int commandId) const { // null: none
        return isExistCommand(commandId) ? &patternList[size_t(commandId)] : nullptr;
    }

    std::vector<ComboPattern> patternList;
};

struct ComboPatternExtension {
    static ComboPatterns getComboPatterns(const MsgPackTable::CombopatternTableAccessorBase& acc,
                                          const std::string& comboId);
};
