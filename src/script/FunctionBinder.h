#pragma once
#include "engine/Routine.h"
#include "script/ScrArg.h"
#include <map>
#include <tuple>
#include <variant>

namespace FunctionUtil {

// The functions of the game that scripts may call by name. A name can be bound once for each shape: with or without a
// result, for each number of arguments, waiting or typed. A feature binds into a binder of its own and merges that into
// the root under a name, by which it later takes its functions out again.
//
//     binder.bindSA("playSE", [](const ScrArg& id) { return ScrArg::ret(Sound::Player::playSE(id.I32())); });
//     binder.bindSAE("fadeout", [self](ScrArg seconds) { return self->fadeout(seconds.F()); });
//     binder.bind("add", [](int a, int b) { return a + b; });
//
// A function may be called after the component that bound it has gone: capture a `Ref`, not `this`. It may remove
// itself and its whole group while it runs.
class FunctionBinder {
public:
    static constexpr int MaxArgNum = 10;

    // The order in which a call looks for them.
    enum class Form : uint8_t {
        Result,      // "1" + count + name
        Nothing,     // "0"
        Waiting,     // "1", "E"
        TypedResult, // "1", "T"
        Typed,       // "0", "T"
    };

    FunctionBinder() = default;
    FunctionBinder(const FunctionBinder&) = delete;
    FunctionBinder& operator=(const FunctionBinder&) = delete;

    using HostValue = std::variant<base::Value, engine::Routine>;

    class ProxyRef;

    // One function in the form that all calls take. The arguments are the script engine's own ten and are used again by
    // the next call.
    class Proxy {
    public:
        const ScrArg* call(const ScrArg* args) const { return call_.plain(function_, args); }
        engine::Routine enumCall(const ScrArg* args) const { return call_.waiting(function_, args); }
        HostValue objCall(const ScrArg* args) const { return call_.typed(function_, args); }
        Form form() const { return form_; }
        int argc() const { return argc_; }

        Proxy(const Proxy&) = delete;
        ~Proxy() { free_(function_); }

    private:
        friend class FunctionBinder;
        friend ProxyRef;
        Proxy() = default;
        union {
            const ScrArg* (*plain)(void* function, const ScrArg* args);
            engine::Routine (*waiting)(void* function, const ScrArg* args);
            HostValue (*typed)(void* function, const ScrArg* args);
        } call_;
        void* function_;
        void (*free_)(void*);
        mutable int users_ = 0; // main thread only
        Form form_;
        uint8_t argc_;
    };

    class ProxyRef {
    public:
        ProxyRef(const Proxy* proxy = nullptr) : proxy_(proxy) {
            if (proxy_) ++proxy_->users_;
        }
        ProxyRef(const ProxyRef& other) : ProxyRef(other.proxy_) {}
        ProxyRef(ProxyRef&& other) noexcept : proxy_(std::exchange(other.proxy_, nullptr)) {}
        ProxyRef& operator=(ProxyRef other) noexcept { return std::swap(proxy_, other.proxy_), *this; }
        ~ProxyRef() {
            if (proxy_ && --proxy_->users_ == 0) delete proxy_;
        }
        const Proxy* operator->() const { return proxy_; }
        explicit operator bool() const { return proxy_; }
        bool operator==(const ProxyRef&) const = default;

    private:
        const Proxy* proxy_;
    };

    // Script values in, nothing or `ScrArg::ret(…)` out. The arguments are good during the call only.
    template <typename F>
    std::optional<std::string> bindSA(std::string_view name, F f) {
        return add(name, wrap<false>(std::move(f), &F::operator()));
    }
    // Script values in, by value, and a routine out, for which the script waits.
    template <typename F>
    std::optional<std::string> bindSAE(std::string_view name, F f) {
        return add(name, wrap<false>(std::move(f), &F::operator()));
    }
    // Arguments of the game's own types. The script waits where a routine comes out.
    template <typename F>
    std::optional<std::string> bind(std::string_view name, F f) {
        return add(name, wrap<true>(std::move(f), &F::operator()));
    }

    // A key is the shape with the name behind it: "11playSE", "02E…" It is what binding gives and `unbind` takes.
    static std::string createKey(std::string_view name, bool needRreturnValue, int argc, bool isEnumerator,
                                 bool isTemplateArg);
    std::optional<std::string> regist(std::string_view key, ProxyRef proxy); // none where the key is taken
    void regist(std::string_view subBinderName, const FunctionBinder& binder);
    void unregist(std::string_view key);
    void unbind(std::string_view key) { unregist(key); }
    void unbindFromSubBinderName(std::string_view subBinderName);
    void clear(); // the names of merged binders stay taken
    bool isExist(std::string_view key) const { return static_cast<bool>(getProxy(key)); }
    ProxyRef getProxy(std::string_view key) const;

    // What a call with so many arguments reaches: one look-up for all shapes.
    const Proxy* find(std::string_view name, int argc) const;
    std::vector<int> argcs(std::string_view name) const; // with how many arguments it can be called
    std::vector<std::string> names() const;              // of all functions
    // Another one with every function that comes or goes, and never that of another binder: what has been found is good
    // as long as it stays.
    uint64_t version() const { return version_; }

private:
    struct Shape {
        Form form;
        uint8_t argc;
        auto operator<=>(const Shape&) const = default;
    };
    struct Key {
        Shape shape;
        std::string_view name;
        explicit Key(std::string_view key);
    };
    struct Bound {
        Shape shape;
        ProxyRef proxy;
    };
    struct TextHash {
        using is_transparent = void;
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };

    template <bool typed, typename F, typename Result, typename... Args>
    static ProxyRef wrap(F f, Result (F::*)(Args...) const) {
        return wrap<typed, F, Result, Args...>(std::move(f), std::index_sequence_for<Args...>());
    }
    template <bool typed, typename F, typename Result, typename... Args, size_t... I>
    static ProxyRef wrap(F f, std::index_sequence<I...>);
    std::optional<std::string> add(std::string_view name, ProxyRef proxy);
    void change() { version_ = ++versions_g; }
    static const ScrArg dummyArg_g;

    using Collection = std::unordered_map<std::string, std::vector<Bound>, TextHash, std::equal_to<>>;
    Collection collection_; // by name, each in order of shape
    mutable const Collection::value_type* last_ = nullptr;
    static inline uint64_t versions_g = 0;
    uint64_t version_ = 0; // of all that are empty
    std::map<std::string, std::vector<std::string>, std::less<>> subBinderList;
};

template <bool typed, typename F, typename Result, typename... Args, size_t... I>
FunctionBinder::ProxyRef FunctionBinder::wrap(F f, std::index_sequence<I...>) {
    constexpr size_t count = sizeof...(Args);
    static_assert(count <= MaxArgNum, "A script passes ten arguments at most.");
    constexpr bool nothing = std::is_void_v<Result>, waits = std::same_as<Result, engine::Routine>;
    auto* proxy = new Proxy;
    proxy->argc_ = count;
    proxy->function_ = new F(std::move(f));
    proxy->free_ = [](void* function) { delete static_cast<F*>(function); };
    if constexpr (typed || (nothing && count == 0)) {
        proxy->form_ = nothing ? Form::Typed : Form::TypedResult;
        proxy->call_.typed = [](void* function, const ScrArg* args) -> HostValue {
            std::tuple<std::decay_t<Args>...> cast{ScrArg::cast<std::decay_t<Args>>(args[I])...}; // first to last
            if constexpr (nothing)
                return std::apply(*static_cast<F*>(function), std::move(cast)), HostValue();
            else
                return std::apply(*static_cast<F*>(function), std::move(cast));
        };
    } else if constexpr (waits) {
        static_assert((std::same_as<Args, ScrArg> && ...),
                      "The arguments are gone when the routine goes on: take them by value.");
        proxy->form_ = Form::Waiting;
        proxy->call_.waiting = [](void* function, const ScrArg* args) {
            return (*static_cast<F*>(function))(args[I]...);
        };
    } else {
        proxy->form_ = nothing ? Form::Nothing : Form::Result;
        proxy->call_.plain = [](void* function, const ScrArg* args) -> const ScrArg* {
            if constexpr (nothing)
                return (*static_cast<F*>(function))(args[I]...), &dummyArg_g;
            else
                return (*static_cast<F*>(function))(args[I]...);
        };
    }
    return proxy;
}

}
