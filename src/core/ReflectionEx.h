#pragma once
#include "core/Diagnostics.h"
#include <any>
#include <array>
#include <functional>
#include <tuple>

// An operation of an object, found once and called often. `invoke` with `std::any` tests that each argument is of just
// the right type; where one isn't, that is reported and nothing is called.
namespace ReflectionEx {

template <typename Result, typename... Args>
class BoundMethod {
public:
    template <class Target, class Class>
    BoundMethod(Target* target, Result (Class::*operation)(Args...))
        : cache_([target, operation](Args... args) { return (target->*operation)(args...); }) {}
    explicit BoundMethod(std::function<Result(Args...)> method) : cache_(std::move(method)) {}

    Result invoke(Args... args) const { return cache_(args...); }
    std::any invokeAny(const std::array<std::any, sizeof...(Args)>& args) const {
        return call(args, std::index_sequence_for<Args...>());
    }

private:
    template <size_t... I>
    std::any call(const std::array<std::any, sizeof...(Args)>& args, std::index_sequence<I...>) const {
        std::tuple<const std::decay_t<Args>*...> given{std::any_cast<std::decay_t<Args>>(&args[I])...};
        if (!(std::get<I>(given) && ...)) {
            Diagnostics::Error::stop("");
            return {};
        }
        if constexpr (std::is_void_v<Result>)
            return cache_(*std::get<I>(given)...), std::any();
        else
            return cache_(*std::get<I>(given)...);
    }

    std::function<Result(Args...)> cache_;
};

// Named by what comes back; the result of `MethodCacheRet` stands first.
using MethodCacheVoid = BoundMethod<void>;
template <typename R>
using MethodCacheVoidRet = BoundMethod<R>;
template <typename... Args>
using MethodCache = BoundMethod<void, Args...>;
template <typename R, typename... Args>
using MethodCacheRet = BoundMethod<R, Args...>;

}
