#pragma once
#include "engine/Ref.h"
#include <coroutine>
#include <exception>
#include <functional>
#include <memory>
#include <optional>

namespace engine {

class Component;
class Scheduler;

// Something that can be waited for: a run, a load request, what a stream gives.
class Waitable {
public:
    virtual ~Waitable() = default;
    virtual bool isOver() = 0;
    virtual void raise() {}                // the error that the waiter is to get, if there is one
    virtual bool canEnd() { return true; } // false: nobody is left who could end it
};

// What a routine waits for. It names it; whoever drives the routine interprets it.
enum class Waits : uint8_t {
    Value,
    NextFrame,
    EndOfFrame,
    FixedStep,
    Seconds,
    RealSeconds,
    Until,
    FrameThenUntil,
    For
};
struct Wait {
    Waits kind;
    double seconds = 0;
};
struct WaitUntil {
    Waits kind;
    std::function<bool()> test;
};

inline Wait nextFrame() { return {Waits::NextFrame}; }
inline Wait endOfFrame() { return {Waits::EndOfFrame}; } // after drawing
inline Wait nextFixedStep() { return {Waits::FixedStep}; }
inline Wait seconds(double s) { return {Waits::Seconds, s}; } // one frame at least, also for 0
inline Wait realSeconds(double s) { return {Waits::RealSeconds, s}; }
inline WaitUntil until(std::function<bool()> test) { return {Waits::Until, std::move(test)}; } // may cost no frame
inline WaitUntil frameThenUntil(std::function<bool()> test) { return {Waits::FrameThenUntil, std::move(test)}; }

class Routine;
template <class T>
class RoutineOf;

namespace detail {

struct RoutinePromiseBase {
    std::coroutine_handle<> handle;
    RoutinePromiseBase* caller = nullptr; // that runs this one in place
    RoutinePromiseBase* root = this;
    RoutinePromiseBase* leaf = this; // of the root: who goes on at the next step
    // Of the root: what the leaf waits for. The test and the thing lie in its frame.
    Waits waits = Waits::Value;
    bool done = false, running = false, abandoned = false;
    double seconds = 0;
    const std::function<bool()>* test = nullptr;
    Waitable* what = nullptr;
    const std::type_info* valueType = nullptr;
    std::shared_ptr<const void> value; // of the root: yielded last
    std::exception_ptr error;
    Anchor* pinned = nullptr; // the object whose member function this is
    std::shared_ptr<const void> kept;

    RoutinePromiseBase() = default;
    RoutinePromiseBase(const RoutinePromiseBase&) = delete;
    ~RoutinePromiseBase() {
        if (pinned) pinned->unpin();
    }
    void pin(Anchor* anchor) { (pinned = anchor)->pin(); }
    void wait(Waits kind) {
        waits = kind;
        if (!valueType) return;
        value = nullptr;
        valueType = nullptr;
    }

    struct Pausing {
        Wait wait;
        bool await_ready() const noexcept { return false; }
        template <class P>
        void await_suspend(std::coroutine_handle<P> h) const noexcept {
            RoutinePromiseBase* root = h.promise().root;
            root->wait(wait.kind);
            root->seconds = wait.seconds;
        }
        void await_resume() const noexcept {}
    };
    struct Testing {
        WaitUntil wait;
        bool await_ready() const noexcept { return false; }
        template <class P>
        void await_suspend(std::coroutine_handle<P> h) const noexcept {
            h.promise().root->wait(wait.kind);
            h.promise().root->test = &wait.test;
        }
        void await_resume() const noexcept {}
    };
    struct Awaiting {
        std::shared_ptr<Waitable> what;
        bool await_ready() const noexcept { return false; }
        template <class P>
        void await_suspend(std::coroutine_handle<P> h) const noexcept {
            h.promise().root->wait(Waits::For);
            h.promise().root->what = what.get();
        }
        void await_resume() const {
            if (what) what->raise();
        }
    };
    template <class W>
    struct AwaitingValue : Awaiting { // of a stream, which gives its last value
        auto await_resume() const {
            Awaiting::await_resume();
            return this->what ? W::valueOf(*this->what) : decltype(W::valueOf(*this->what)){};
        }
    };
    struct Final {
        bool await_ready() const noexcept { return false; }
        template <class P>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<P> h) noexcept {
            RoutinePromiseBase& self = h.promise();
            self.done = true;
            if (!self.caller) return std::noop_coroutine();
            self.root->leaf = self.caller;
            return self.caller->handle;
        }
        void await_resume() const noexcept {}
    };
    struct Inner { // another routine, run in place: its steps are the caller's and its end costs none
        RoutinePromiseBase* inner;
        bool await_ready() const noexcept { return !inner || inner->done; }
        template <class P>
        std::coroutine_handle<> await_suspend(std::coroutine_handle<P> h) noexcept {
            RoutinePromiseBase& self = h.promise();
            inner->caller = &self;
            // A routine that was stepped by hand before goes on where it is.
            RoutinePromiseBase* leaf = inner->leaf;
            for (RoutinePromiseBase* p = leaf; p != &self; p = p->caller) p->root = self.root;
            self.root->leaf = leaf;
            return leaf->handle;
        }
        void await_resume() const {
            if (inner && inner->error) std::rethrow_exception(inner->error);
        }
    };

    template <class T>
    struct InnerValue : Inner {
        std::optional<T>* result;
        T await_resume() const {
            Inner::await_resume();
            return std::move(result->value());
        }
    };

    std::suspend_always initial_suspend() noexcept { return {}; }
    Final final_suspend() noexcept { return {}; }
    void unhandled_exception() noexcept { error = std::current_exception(); }
    Pausing await_transform(Wait wait) { return {wait}; }
    Testing await_transform(WaitUntil wait) { return {std::move(wait)}; }
    Inner await_transform(Routine&& routine);
    Inner await_transform(Routine& routine);
    template <class T>
    InnerValue<T> await_transform(RoutineOf<T>&& routine);
    template <class W>
        requires std::is_convertible_v<W, std::shared_ptr<Waitable>>
    Awaiting await_transform(W what) {
        return {std::move(what)};
    }
    template <class W>
        requires requires(const W& w) {
            { w.waitable() } -> std::convertible_to<std::shared_ptr<Waitable>>;
        }
    auto await_transform(const W& what) {
        if constexpr (requires(Waitable& over) { W::valueOf(over); })
            return AwaitingValue<W>{{what.waitable()}};
        else
            return Awaiting{what.waitable()};
    }
};

template <class T>
constexpr bool isComplete = requires { sizeof(T); };

template <class T>
struct SharesItself {
    template <class U>
    static std::true_type test(const std::enable_shared_from_this<U>*);
    static std::false_type test(...);
    static constexpr bool value = decltype(test(static_cast<std::remove_cvref_t<T>*>(nullptr)))::value;
};

// Captures of a lambda die before the routine's first step is over.
template <class First, class...>
constexpr void checkClosure() {
    using Closure = std::remove_cvref_t<First>;
    if constexpr (std::is_reference_v<First> && requires { &Closure::operator(); })
        static_assert(std::is_empty_v<Closure>, "a lambda that captures is no routine");
}

template <class... A>
struct ReturnsNothing {
    void return_void() {
        if constexpr (sizeof...(A) > 0) checkClosure<A...>();
    }
};
template <class T, class... A>
struct Returns {
    std::optional<T> result;
    void return_value(T value) {
        if constexpr (sizeof...(A) > 0) checkClosure<A...>();
        result.emplace(std::move(value));
    }
};

template <class R, class End, class... A>
struct RoutinePromise : RoutinePromiseBase, End {
    RoutinePromise() { handle = std::coroutine_handle<RoutinePromise>::from_promise(*this); }
    // The compiler hands over the parameters, for a member function the object first. A component, or a plain object
    // that can share itself, stays in memory as long as the routine does.
    template <class First, class... Rest>
    explicit RoutinePromise(First& first, Rest&...) : RoutinePromise() {
        static_assert(!(std::is_const_v<Rest> || ...), "a routine takes its parameters by value");
        if constexpr (isComplete<First>) {
            if constexpr (std::is_base_of_v<Target, First>) {
                pin(first.anchor());
            } else if constexpr (SharesItself<First>::value) {
                kept = first.weak_from_this().lock();
            } else {
                static_assert(!std::is_const_v<First>, "a routine takes its parameters by value");
            }
        }
    }
    R get_return_object() noexcept { return R(this); }
    template <class T>
    std::suspend_always yield_value(T value) {
        root->value = std::make_shared<const T>(std::move(value));
        root->valueType = &typeid(T);
        root->waits = Waits::Value;
        return {};
    }
};
}

// A coroutine that waits over frames. It does nothing until somebody drives it:
//     component.start(routine)    the engine, for a component
//     Stream<T>::fromRoutine(…)   a stream
//     while (r.step()) …          its owner, by hand, once a frame: each wait costs a step at least
//     co_await otherRoutine()     another routine, in place
class Routine {
public:
    Routine() = default;
    explicit Routine(detail::RoutinePromiseBase* promise) : promise_(promise) {}
    Routine(Routine&& other) noexcept : promise_(std::exchange(other.promise_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(promise_, other.promise_);
        return *this;
    }
    ~Routine();

    explicit operator bool() const { return promise_; }

    // By hand. False: it is over. An error leaves through here; after the end every step answers false.
    bool step();
    void drain(); // to the end at once: it may wait for frames alone, or throws
    bool isOver() const { return !promise_ || promise_->done; }
    // What it has yielded last, if that was a T (`co_yield value`); a wait is no value. Readable after the end.
    template <class T>
    const T* value() const {
        if (!promise_ || !promise_->valueType || *promise_->valueType != typeid(T)) return nullptr;
        return static_cast<const T*>(promise_->value.get());
    }

private:
    friend class Scheduler;
    friend class Run;
    friend struct detail::RoutinePromiseBase;
    detail::RoutinePromiseBase* promise_ = nullptr;
};

// A routine that ends with an answer: `const bool isLater = co_await offerUpdate();`. Only another one awaits it.
template <class T>
class [[nodiscard]] RoutineOf {
public:
    template <class Promise>
    explicit RoutineOf(Promise* promise) : routine_(promise), result_(&promise->result) {}

private:
    friend struct detail::RoutinePromiseBase;
    Routine routine_;
    std::optional<T>* result_; // lies in the routine
};

namespace detail {
inline RoutinePromiseBase::Inner RoutinePromiseBase::await_transform(Routine&& r) { return {r.promise_}; }
inline RoutinePromiseBase::Inner RoutinePromiseBase::await_transform(Routine& r) { return {r.promise_}; }
template <class T>
RoutinePromiseBase::InnerValue<T> RoutinePromiseBase::await_transform(RoutineOf<T>&& r) {
    return {{r.routine_.promise_}, r.result_};
}
}

// A routine that the engine runs. Copies name the same run; an empty one reads as done.
class Run {
public:
    struct State;

    Run() = default;
    explicit Run(std::shared_ptr<State> state) : state_(std::move(state)) {}
    bool isRunning() const;
    bool isDone() const { return !isRunning(); }
    std::exception_ptr error() const;           // that ended it; it has been reported
    void stop() const;                          // it passes no further wait
    std::shared_ptr<Waitable> waitable() const; // for `co_await run`, also after its end

private:
    std::shared_ptr<State> state_;
};
}

template <class... A>
struct std::coroutine_traits<engine::Routine, A...> {
    using promise_type = engine::detail::RoutinePromise<engine::Routine, engine::detail::ReturnsNothing<A...>, A...>;
};
template <class T, class... A>
struct std::coroutine_traits<engine::RoutineOf<T>, A...> {
    using promise_type = engine::detail::RoutinePromise<engine::RoutineOf<T>, engine::detail::Returns<T, A...>, A...>;
};
