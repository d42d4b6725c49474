#pragma once
#include "script/runtime/BCInterpreter.h"

namespace Fennic {

// Instructions that always come together, run as one. The single ones stay where they are: jumps may lead between them,
// and whatever isn't plain arithmetic is left to them.
struct Step {
    enum Kind : uint8_t {
        Single,
        AssignCalc, // x = a + b
        Assign,     // x = a
        PushCalc,   // a + b, a < b; also with the place for a call's result below
        Test,       // if a < b
        TestOne,    // if a
        PushValue,
        PushVariable,
        Calc,  // of the two on top
        Store, // the top one into the variable below it
        Jump,
        Label,
        Call,      // with its number of arguments
        CallHost,  // likewise, and what the caller drops then
        Leave,     // returns what is on top
        LeaveWith, // returns a
        LeaveCalc, // returns what it calculates of the two on top
        Pop
    };
    struct Operand {
        BCInterpreter::Cell value; // of an immediate one
        uint8_t bRef = REF_IMMEDIATE;
        int32_t idx = 0;
    };
    static constexpr int MostLocals = 12;      // that a call makes itself
    static constexpr int MostPopped = 1 << 20; // at once: no stack has more
    Kind kind = Single;
    uint8_t length = 1;
    Command command = Command::Null; // what it calculates or compares
    bool jumpsIf = false;
    int32_t to = 0; // where it jumps; how much it pops; which function it calls
    Operand target, a, b;
};

std::vector<Step> stepsOf(const ScriptData& data);

}
