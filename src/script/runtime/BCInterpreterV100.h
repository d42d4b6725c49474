#pragma once
#include "script/runtime/BCInterpreter.h"

namespace Fennic {

// The interpreter for scripts of version 100, the only one there is.
class BCInterpreterV100 : public BCInterpreter {
public:
    bool init(base::ByteView byteCodeList, std::function<void()> callback, int stackNum) override;
    std::unique_ptr<BCInterpreter> createClone() const override;

    Command dispatchCommand(); // the present instruction alone
    // Up to the next instruction that has to be run alone, or so many jumps and calls.
    void runSteps(int64_t mostJumps = INT64_MAX);
    std::string dumpStack(const Cell& stack, int idx) const;

protected:
    State dispatch() override;
    void exceptionHandler(std::exception_ptr e) override;

private:
    friend struct StepMachine;
    void read(base::ByteView byteCodeList, const ScriptDataHeader& header);

    void push(const ByteCode& op);
    void pushArg(const ByteCode& op);
    void assign();
    void returnValue();
    void calc(Command command);
    void cat();
    void compare(Command command);
    void jumpTo(const ByteCode& op);
    bool popCondition();
    bool run(const ByteCode& op); // false: an error has stopped the script

    std::string textOf(const Cell& c) const;
    bool isEqual(const Cell& left, const Cell& right) const;
    void refuseString(int64_t strptr);
};

}
