/*
 * Carries a script's call by name to the bound function and brings its result back. The function
 * is looked up by name and argument count, then its form decides how it is run: plain and typed
 * results go to the callback at once, while a routine is put into `e` for the script to step. The
 * base class answers every call as finished without using the callback.
 */
#include "script/FunctionCallMediator.h"

namespace FunctionUtil {

using Form = FunctionBinder::Form;

base::Value WaitingCall::result() const {
    const base::Value* value = routine_.value<base::Value>();
    return value ? *value : base::Value();
}

FunctionCallMediator::Result FunctionCallMediator::call(std::string_view, std::span<const ScrArg>, int, WaitingCall&,
                                                        const Callback&) {
    return ResultFinish;
}

bool FunctionCallMediator::isExist(std::string_view, int) const { return false; }

bool FunctionCallMediatorUseFunctions::isExist(std::string_view funcName, int argNum) const {
    return functions_ && functions_->find(funcName, argNum);
}

FunctionCallMediator::Result FunctionCallMediatorUseFunctions::call(std::string_view funcName,
                                                                    std::span<const ScrArg> argv, int argNum,
                                                                    WaitingCall& e, const Callback& callback) {
    // The reference counts as a user, so the function object survives being unbound during its own
    // call.
    FunctionBinder::ProxyRef proxy = functions_ ? functions_->find(funcName, argNum) : nullptr; // may unbind itself
    if (!proxy) return ResultNotFoundFunction;
    if (argv.size() < static_cast<size_t>(argNum)) throw std::out_of_range("fewer arguments than told");
    switch (proxy->form()) {
    case Form::Result: callback(proxy->call(argv.data())); return ResultFinish;
    case Form::Nothing:
        proxy->call(argv.data());
        // What the call returned is only a placeholder; the script gets the integer 0 instead.
        callback(ScrArg::ret(0));
        return ResultFinish;
    case Form::Waiting: {
        engine::Routine routine = proxy->enumCall(argv.data());
        // A coroutine made from a lambda reads its captures from the function object, so that has
        // to stay until the routine is done.
        e = WaitingCall(std::move(proxy), std::move(routine));
        return ResultRunning;
    }
    // The try also covers the function itself and the callback. Form Typed lies outside it, so
    // there a bad argument throws through to the caller.
    case Form::TypedResult: try { return callTyped(std::move(proxy), argv.data(), e, callback);
        } catch (const std::invalid_argument&) { // the script goes on as if there had been no result
        } catch (const base::NullArgument&) {
        }
        return ResultFinish;
    case Form::Typed: break;
    }
    proxy->objCall(argv.data());
    callback(ScrArg::ret(0));
    return ResultFinish;
}

FunctionCallMediator::Result FunctionCallMediatorUseFunctions::callTyped(FunctionBinder::ProxyRef proxy,
                                                                         const ScrArg* args, WaitingCall& e,
                                                                         const Callback& callback) {
    FunctionBinder::HostValue result = proxy->objCall(args);
    if (auto* routine = std::get_if<engine::Routine>(&result)) {
        e = WaitingCall(std::move(proxy), std::move(*routine));
        return ResultRunning;
    }
    callback(&ScrArg::toScrArg(std::get<base::Value>(result)));
    return ResultFinish;
}

}
