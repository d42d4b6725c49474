#pragma once
#include "script/FunctionBinder.h"
#include <span>

namespace FunctionUtil {

// A call for which the script waits: the routine, and the function that made it, which may be unbound meanwhile.
class WaitingCall {
public:
    WaitingCall() = default;
    WaitingCall(FunctionBinder::ProxyRef function, engine::Routine routine)
        : function_(std::move(function)), routine_(std::move(routine)) {}

    explicit operator bool() const { return static_cast<bool>(routine_); }
    bool step() { return routine_.step(); } // does it go on?
    base::Value result() const;             // what it yielded last, if that is a Value, else null

private:
    FunctionBinder::ProxyRef function_;
    engine::Routine routine_;
};

// The interpreter's only way to the functions of the game. This one knows none.
class FunctionCallMediator {
public:
    enum Result { ResultNotFoundFunction, ResultRunning, ResultFinish };
    using Callback = std::function<void(const ScrArg* result)>; // null: the function gave none

    virtual ~FunctionCallMediator() = default;
    // A result goes to the callback at once, or a waiting call into `e`.
    virtual Result call(std::string_view funcName, std::span<const ScrArg> argv, int argNum, WaitingCall& e,
                        const Callback& callback);
    virtual bool isExist(std::string_view funcName, int argNum) const;
    virtual const FunctionBinder* binder() const { return nullptr; } // that has all it can call, if one has
};

class FunctionCallMediatorUseFunctions : public FunctionCallMediator {
public:
    const std::shared_ptr<FunctionBinder>& Functions() const { return functions_; }
    void Functions(std::shared_ptr<FunctionBinder> functions) { functions_ = std::move(functions); }

    Result call(std::string_view funcName, std::span<const ScrArg> argv, int argNum, WaitingCall& e,
                const Callback& callback) override;
    bool isExist(std::string_view funcName, int argNum) const override;
    const FunctionBinder* binder() const override { return functions_.get(); }

private:
    Result callTyped(FunctionBinder::ProxyRef proxy, const ScrArg* args, WaitingCall& e, const Callback& callback);

    std::shared_ptr<FunctionBinder> functions_;
};

}
