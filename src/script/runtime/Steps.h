#pragma once
#include "script/runtime/BCInterpreter.h"

namespace Fennic {

struct StepMachine;

// Instructions that always come together, run as one. The single ones stay where they are: jumps may lead between them,
// and whatever isn't plain arithmetic is left to them.
struct Step {
    using Cell = BCInterpreter::Cell;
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
    static constexpr int MostLocals = 12;      // that a call makes itself
    static constexpr int MostPopped = 1 << 20; // at once: no stack has more

    // Runs it and those behind it.
    void (*run)(StepMachine& m, const Step* step, Cell* cells, int num, int frame) = nullptr;
    Kind kind = Single;
    uint8_t length = 1;
    Command command = Command::Null; // what it calculates or compares
    bool jumpsIf = false;
    int32_t to = 0;    // where it jumps; how much it pops; which function it calls
    Cell target, a, b; // as operands: a value, or the place of a variable in its script's own numbering
};

std::vector<Step> stepsOf(const ScriptData& data); // one for each instruction, and one for the end

}
