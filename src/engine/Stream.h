#pragma once
#include "engine/Routine.h"
#include "engine/Subscription.h"
#include <optional>
#include <tuple>
#include <vector>

// Values over time. A stream is cold: each subscription runs it anew, and may deliver, complete or be disposed inside
// `subscribe`. After an error or completion nothing follows; disposing sends neither. Everything happens on the main
// thread unless it says otherwise.
namespace engine {

struct Unit {
    bool operator==(const Unit&) const = default;
};

template <class T>
class Stream;

enum class Clock { Scaled, Unscaled };
enum class Beat { Update, FrameEnd }; // what frames are counted in

// Operators are written once, over values without a type.
namespace raw {

struct Type {
    std::shared_ptr<const void> (*copy)(const void*);
    bool (*equal)(const void*, const void*); // null: it has no such operator
};
template <class T>
constexpr Type type{
    [](const void* v) -> std::shared_ptr<const void> { return std::make_shared<const T>(*static_cast<const T*>(v)); },
    [] {
        if constexpr (std::equality_comparable<T>)
            return [](const void* a, const void* b) { return *static_cast<const T*>(a) == *static_cast<const T*>(b); };
        else
            return static_cast<bool (*)(const void*, const void*)>(nullptr);
    }()};

class Sink {
public:
    virtual ~Sink() = default;
    virtual void next(const void* value) = 0;
    virtual void fail(std::exception_ptr error) = 0; // none: ends it without telling the handlers
    virtual void complete() = 0;
    virtual bool isOver() const = 0; // ended or disposed: what comes now is dropped
};
using SinkPtr = std::shared_ptr<Sink>;

struct Handlers {
    std::function<void(const void*)> next = {};
    std::function<void(std::exception_ptr)> fail = {}; // none: the error goes to the global hook
    std::function<void()> complete = {};
};

struct Source {
    std::function<Subscription(const SinkPtr&)> subscribe;
    std::string name; // for reports; of a load the asset's
};
using SourcePtr = std::shared_ptr<const Source>;
using Values = std::vector<std::shared_ptr<const void>>;

Subscription subscribe(const SourcePtr& source, Handlers handlers);

// The first error that a handler throws while `act` runs, or `act` itself; without this a handler's is only reported.
std::exception_ptr errorOfHandlers(const std::function<void()>& act);

SourcePtr create(std::function<Subscription(SinkPtr)> run);
SourcePtr defer(std::function<SourcePtr()> make);
SourcePtr fromRoutine(std::function<Routine(SinkPtr, CancelFlag)> start, std::optional<CancelFlag> flag);
SourcePtr value(std::shared_ptr<const void> value);
SourcePtr empty();
SourcePtr never();
SourcePtr error(std::exception_ptr error);
SourcePtr timer(double first, double interval, Clock clock); // interval < 0: once. Gives int64_t counts
SourcePtr frames(int phase, bool once);                      // gives units
SourcePtr updates(Component* of);
SourcePtr onDestroyed(Target* target);

using Convert = std::function<void(const void* in, const std::function<void(const void* out)>& out)>;
SourcePtr map(SourcePtr from, Convert convert);
SourcePtr where(SourcePtr from, std::function<bool(const void*)> test);
SourcePtr take(SourcePtr from, int count);
SourcePtr takeWhile(SourcePtr from, std::function<bool(const void*)> test, bool lastToo);
SourcePtr takeUntilCancelled(SourcePtr from, CancelFlag flag);
SourcePtr observe(SourcePtr from, Handlers doOn);
SourcePtr flatMap(SourcePtr from, std::function<SourcePtr(const void*)> next);
SourcePtr then(SourcePtr from, Type type, std::function<SourcePtr(const void* lastOrNull)> next);
SourcePtr concat(std::vector<SourcePtr> all);
SourcePtr merge(std::vector<SourcePtr> all);
SourcePtr whenAll(std::vector<SourcePtr> all, std::vector<Type> types); // gives Values, null where none came
SourcePtr combineLatest(std::vector<SourcePtr> all, std::vector<Type> types);
SourcePtr zip(std::vector<SourcePtr> all, std::vector<Type> types);
SourcePtr race(std::vector<SourcePtr> all);
SourcePtr delay(SourcePtr from, Type type, double seconds, Clock clock);
SourcePtr delayFrames(SourcePtr from, Type type, int frames, Beat beat);
SourcePtr onePerFrame(SourcePtr from, Type type);
SourcePtr timeout(SourcePtr from, double seconds, Clock clock);
SourcePtr debounce(SourcePtr from, Type type, double seconds, int frames, Clock clock);
SourcePtr throttleFirst(SourcePtr from, double seconds, int frames, Clock clock);
SourcePtr distinct(SourcePtr from, Type type);
SourcePtr share(SourcePtr from);
SourcePtr catchError(SourcePtr from, std::function<SourcePtr(std::exception_ptr)> other);
SourcePtr finally(SourcePtr from, std::function<void()> action);
SourcePtr onPool(std::function<std::shared_ptr<const void>()> job);
SourcePtr observeOnMain(SourcePtr from, Type type);
SourcePtr subscribeOnMain(SourcePtr from);
SourcePtr bindTo(SourcePtr from, Anchor* anchor);
SourcePtr named(SourcePtr from, std::string name);

// What subjects do. `keep` remembers the latest value, `keepEnd` also hands it to those who come after the end.
class Hub : public std::enable_shared_from_this<Hub> {
public:
    Hub(Type type, bool keep, bool keepEnd, bool onlyLast = false)
        : type_(type), keep_(keep), keepEnd_(keepEnd), onlyLast_(onlyLast) {}
    SourcePtr source();
    Subscription subscribe(const SinkPtr& sink);
    void next(const void* value);
    void fail(std::exception_ptr error);
    void complete();
    void dispose(); // without completing
    bool isOver() const { return over_; }
    bool hasObservers() const;
    const std::shared_ptr<const void>& latest() const { return latest_; }
    void start(std::shared_ptr<const void> value) { latest_ = std::move(value); }

private:
    Type type_;
    bool keep_, keepEnd_, onlyLast_; // onlyLast: sends the latest value at its end (one-shot)
    bool over_ = false, disposed_ = false;
    int64_t writes_ = 0;
    std::exception_ptr error_;
    std::shared_ptr<const void> latest_;
    std::vector<std::shared_ptr<Sink>> sinks_;
};

template <class F, class T>
using Result = std::remove_cvref_t<std::invoke_result_t<F, const T&>>;

}

// What a stream's own code sends to. Copies name the same observer.
template <class T>
class Observer {
public:
    Observer() = default;
    explicit Observer(raw::SinkPtr sink) : sink_(std::move(sink)) {}
    void next(const T& value) const { sink_->next(&value); }
    void fail(std::exception_ptr error) const { sink_->fail(std::move(error)); }
    template <class E>
    void fail(E error) const {
        sink_->fail(std::make_exception_ptr(std::move(error)));
    }
    void complete() const { sink_->complete(); }
    void yield(const T& value) const { // one value, then completion
        sink_->next(&value);
        sink_->complete();
    }
    bool isDisposed() const { return !sink_ || sink_->isOver(); }

private:
    raw::SinkPtr sink_;
};

// A running stream that a routine waits for or somebody polls.
template <class T>
class StreamRun;

namespace detail {
struct StreamRunState : Waitable {
    std::shared_ptr<const void> last;
    std::exception_ptr error;
    Subscription subscription;
    bool done = false, raises = false;
    bool isOver() override { return done; }
    bool canEnd() override { return done || !subscription.isDisposed(); } // somebody still holds its observer
    void raise() override;
};
std::shared_ptr<StreamRunState> runStream(const raw::SourcePtr& source, raw::Type type, bool raises);
template <class T>
std::optional<T> lastOf(Waitable& over) {
    auto* last = static_cast<const T*>(static_cast<StreamRunState&>(over).last.get());
    return last ? std::optional(*last) : std::nullopt;
}
template <class T>
struct IsStream : std::false_type {};
template <class T>
struct IsStream<Stream<T>> : std::true_type {
    using Type = T;
};
}

template <class T>
class Stream {
public:
    using Value = T;
    Stream() : source_(raw::empty()) {}
    explicit Stream(raw::SourcePtr source) : source_(std::move(source)) {}

    // Making one.
    static Stream create(std::function<Subscription(Observer<T>)> run) { // what it returns is disposed exactly once
        return Stream(raw::create([run = std::move(run)](raw::SinkPtr s) { return run(Observer<T>(std::move(s))); }));
    }
    static Stream defer(std::function<Stream()> make) {
        return Stream(raw::defer([make = std::move(make)] { return make().source_; }));
    }
    // The routine runs on the dispatcher, through scene loads and pauses. Disposing silences it and sets its flag; it
    // ends itself. `flag`: one of the caller's own, which cancels it too and may be used again.
    static Stream fromRoutine(std::function<Routine(Observer<T>, CancelFlag)> start,
                              std::optional<CancelFlag> flag = {}) {
        return Stream(raw::fromRoutine(
            [start = std::move(start)](raw::SinkPtr s, CancelFlag f) { return start(Observer<T>(std::move(s)), f); },
            std::move(flag)));
    }
    static Stream value(T value) { return Stream(raw::value(std::make_shared<const T>(std::move(value)))); }
    static Stream empty() { return Stream(raw::empty()); }
    static Stream never() { return Stream(raw::never()); }
    static Stream error(std::exception_ptr error) { return Stream(raw::error(std::move(error))); }
    template <class E>
    static Stream error(E error) {
        return Stream(raw::error(std::make_exception_ptr(std::move(error))));
    }
    // The job runs on a thread of the pool with plain data; its result comes to the main thread at a frame's start.
    static Stream onPool(std::function<T()> job) {
        return Stream(raw::onPool(
            [job = std::move(job)]() -> std::shared_ptr<const void> { return std::make_shared<const T>(job()); }));
    }

    // Without `fail`, an error goes to the global hook with the stream's name.
    Subscription subscribe(std::function<void(const T&)> next = {}, std::function<void(std::exception_ptr)> fail = {},
                           std::function<void()> complete = {}) const {
        raw::Handlers handlers;
        if (next) handlers.next = [next = std::move(next)](const void* v) { next(*static_cast<const T*>(v)); };
        handlers.fail = std::move(fail);
        handlers.complete = std::move(complete);
        return raw::subscribe(source_, std::move(handlers));
    }
    Subscription subscribe(const Observer<T>& observer) const;

    // Shaping.
    template <class F>
    auto map(F f) const {
        using U = raw::Result<F, T>;
        if constexpr (std::is_void_v<U>) {
            return Stream<Unit>(raw::map(source_, [f = std::move(f)](const void* v, const auto& out) {
                f(*static_cast<const T*>(v));
                Unit unit;
                out(&unit);
            }));
        } else {
            return Stream<U>(raw::map(source_, [f = std::move(f)](const void* v, const auto& out) {
                U u = f(*static_cast<const T*>(v));
                out(&u);
            }));
        }
    }
    Stream<Unit> asUnit() const {
        return map([](const T&) { return Unit{}; });
    }
    Stream where(std::function<bool(const T&)> test) const { return Stream(raw::where(source_, plain(test))); }
    Stream first() const { return Stream(raw::take(source_, 1)); } // over nothing: completes without a value
    Stream first(std::function<bool(const T&)> test) const { return where(std::move(test)).first(); }
    Stream take(int count) const { return Stream(raw::take(source_, count)); }
    Stream takeWhile(std::function<bool(const T&)> test, bool lastToo = false) const {
        return Stream(raw::takeWhile(source_, plain(test), lastToo));
    }
    Stream takeUntil(CancelFlag flag) const { // tested at each value, after passing it on
        return Stream(raw::takeUntilCancelled(source_, std::move(flag)));
    }
    Stream doOnValue(std::function<void(const T&)> f) const {
        return Stream(
            raw::observe(source_, {.next = [f = std::move(f)](const void* v) { f(*static_cast<const T*>(v)); }}));
    }
    Stream doOnError(std::function<void(std::exception_ptr)> f) const {
        return Stream(raw::observe(source_, {.fail = std::move(f)}));
    }
    Stream doOnEnd(std::function<void()> f) const { return Stream(raw::observe(source_, {.complete = std::move(f)})); }
    // The next step of a chain, made when the value comes; several run side by side. Void steps aren't streams: `map`.
    template <class F>
    auto flatMap(F f) const {
        using S = raw::Result<F, T>;
        return S(
            raw::flatMap(source_, [f = std::move(f)](const void* v) { return f(*static_cast<const T*>(v)).source(); }));
    }
    // Made once, at this one's end, from its last value; null when there was none.
    template <class F>
    auto then(F f) const {
        if constexpr (std::is_invocable_v<F>) {
            using S = std::remove_cvref_t<std::invoke_result_t<F>>;
            return S(raw::then(source_, raw::type<T>, [f = std::move(f)](const void*) { return f().source(); }));
        } else {
            using S = std::remove_cvref_t<std::invoke_result_t<F, const T*>>;
            return S(raw::then(source_, raw::type<T>,
                               [f = std::move(f)](const void* v) { return f(static_cast<const T*>(v)).source(); }));
        }
    }
    Stream concat(const Stream& next) const { return Stream(raw::concat({source_, next.source_})); }
    Stream merge(const Stream& other) const { return Stream(raw::merge({source_, other.source_})); }
    template <class U>
    Stream<std::pair<T, U>> zip(const Stream<U>& other) const;
    Stream delay(double seconds, Clock clock = Clock::Scaled) const { // values and completion; errors at once
        return Stream(raw::delay(source_, raw::type<T>, seconds, clock));
    }
    Stream delayFrames(int frames, Beat beat = Beat::Update) const { // 0: the next routine phase
        return Stream(raw::delayFrames(source_, raw::type<T>, frames, beat));
    }
    Stream onePerFrame() const { return Stream(raw::onePerFrame(source_, raw::type<T>)); }
    Stream timeout(double seconds, Clock clock = Clock::Scaled) const { // since the last value
        return Stream(raw::timeout(source_, seconds, clock));
    }
    Stream debounce(double seconds, Clock clock = Clock::Scaled) const {
        return Stream(raw::debounce(source_, raw::type<T>, seconds, 0, clock));
    }
    Stream debounceFrames(int frames) const {
        return Stream(raw::debounce(source_, raw::type<T>, 0, frames, Clock::Scaled));
    }
    Stream throttleFirst(double seconds, Clock clock = Clock::Scaled) const {
        return Stream(raw::throttleFirst(source_, seconds, 0, clock));
    }
    Stream throttleFirstFrames(int frames) const {
        return Stream(raw::throttleFirst(source_, 0, frames, Clock::Scaled));
    }
    Stream distinct() const { return Stream(raw::distinct(source_, raw::type<T>)); }
    Stream share() const { return Stream(raw::share(source_)); }
    Stream catchError(std::function<Stream(std::exception_ptr)> other) const {
        return Stream(raw::catchError(
            source_, [other = std::move(other)](std::exception_ptr e) { return other(std::move(e)).source_; }));
    }
    Stream finally(std::function<void()> action) const { // once, after the last value, also when disposed
        return Stream(raw::finally(source_, std::move(action)));
    }
    Stream observeOnMain() const { return Stream(raw::observeOnMain(source_, raw::type<T>)); }
    Stream subscribeOnMain() const { return Stream(raw::subscribeOnMain(source_)); }
    // Subscriptions end silently when the target is destroyed; bound to a dead one, at once.
    Stream bindTo(const Target& target) const { return Stream(raw::bindTo(source_, target.anchor())); }
    Stream bindTo(const Target* target) const {
        return Stream(raw::bindTo(source_, target ? target->anchor() : nullptr));
    }
    Stream named(std::string name) const { return Stream(raw::named(source_, std::move(name))); }

    // `co_await s` gives the last value, an empty one if none came, and raises the error. `s.run()` starts it now;
    // awaiting that gives the last value, if any, and leaves the error to be read.
    StreamRun<T> run() const { return StreamRun<T>(detail::runStream(source_, raw::type<T>, false)); }
    std::shared_ptr<Waitable> waitable() const { return detail::runStream(source_, raw::type<T>, true); }
    static T valueOf(Waitable& over) { return detail::lastOf<T>(over).value_or(T{}); }

    const raw::SourcePtr& source() const { return source_; }

private:
    template <class F>
    static std::function<bool(const void*)> plain(F& test) {
        return [test = std::move(test)](const void* v) { return test(*static_cast<const T*>(v)); };
    }
    raw::SourcePtr source_;
};

template <class T>
Subscription Stream<T>::subscribe(const Observer<T>& o) const {
    return subscribe([o](const T& v) { o.next(v); }, [o](std::exception_ptr e) { o.fail(std::move(e)); },
                     [o] { o.complete(); });
}

template <class T>
class StreamRun {
public:
    StreamRun() = default;
    explicit StreamRun(std::shared_ptr<detail::StreamRunState> state) : state_(std::move(state)) {}
    explicit operator bool() const { return state_ != nullptr; }
    bool isDone() const { return !state_ || state_->done; } // a cancelled one never is
    std::exception_ptr error() const { return state_ ? state_->error : nullptr; }
    const T* result() const { return state_ ? static_cast<const T*>(state_->last.get()) : nullptr; } // the last value
    void cancel() const {
        if (state_ && !state_->done) state_->subscription.dispose();
    }
    std::shared_ptr<Waitable> waitable() const { return state_; }
    static std::optional<T> valueOf(Waitable& over) { return detail::lastOf<T>(over); }

private:
    std::shared_ptr<detail::StreamRunState> state_;
};

namespace detail {
template <class T>
T valueOr(const std::shared_ptr<const void>& v) {
    return v ? *static_cast<const T*>(v.get()) : T{};
}
template <class T>
Stream<std::vector<T>> listed(raw::SourcePtr values) {
    return Stream<std::vector<T>>(raw::map(std::move(values), [](const void* v, const auto& out) {
        std::vector<T> list;
        for (auto& one : *static_cast<const raw::Values*>(v)) list.push_back(valueOr<T>(one));
        out(&list);
    }));
}
template <class T>
std::vector<raw::SourcePtr> sourcesOf(const std::vector<Stream<T>>& all) {
    std::vector<raw::SourcePtr> sources;
    for (auto& s : all) sources.push_back(s.source());
    return sources;
}
template <class... T>
Stream<std::tuple<T...>> tupled(raw::SourcePtr values) {
    return Stream<std::tuple<T...>>(raw::map(std::move(values), [](const void* v, const auto& out) {
        auto& list = *static_cast<const raw::Values*>(v);
        size_t i = 0;
        std::tuple<T...> tuple{valueOr<T>(list[i++])...};
        out(&tuple);
    }));
}
}

template <class T>
template <class U>
Stream<std::pair<T, U>> Stream<T>::zip(const Stream<U>& other) const {
    return Stream<std::pair<T, U>>(
        raw::map(raw::zip({source_, other.source()}, {raw::type<T>, raw::type<U>}), [](const void* v, const auto& out) {
            auto& list = *static_cast<const raw::Values*>(v);
            std::pair<T, U> pair{detail::valueOr<T>(list[0]), detail::valueOr<U>(list[1])};
            out(&pair);
        }));
}

// One list in the order of the input, when all have completed. A source without a value gives an empty entry.
template <class T>
Stream<std::vector<T>> whenAll(const std::vector<Stream<T>>& all) {
    return detail::listed<T>(raw::whenAll(detail::sourcesOf(all), std::vector<raw::Type>(all.size(), raw::type<T>)));
}
template <class... T>
Stream<std::tuple<T...>> whenAll(const Stream<T>&... all) {
    return detail::tupled<T...>(raw::whenAll({all.source()...}, {raw::type<T>...}));
}
template <class... T>
Stream<std::tuple<T...>> combineLatest(const Stream<T>&... all) {
    return detail::tupled<T...>(raw::combineLatest({all.source()...}, {raw::type<T>...}));
}
template <class T>
Stream<std::vector<T>> combineLatest(const std::vector<Stream<T>>& all) {
    return detail::listed<T>(
        raw::combineLatest(detail::sourcesOf(all), std::vector<raw::Type>(all.size(), raw::type<T>)));
}
template <class T>
Stream<T> concat(const std::vector<Stream<T>>& all) {
    return Stream<T>(raw::concat(detail::sourcesOf(all)));
}
template <class T>
Stream<T> merge(const std::vector<Stream<T>>& all) {
    return Stream<T>(raw::merge(detail::sourcesOf(all)));
}
template <class T>
Stream<T> race(const std::vector<Stream<T>>& all) { // the first to notify wins, the others are disposed
    return Stream<T>(raw::race(detail::sourcesOf(all)));
}

// Clocks and frames.
Stream<int64_t> timer(double seconds, Clock clock = Clock::Scaled); // 0 or less: the next routine phase
Stream<int64_t> interval(double first, double seconds, Clock clock = Clock::Scaled);
Stream<int> range(int first, int count);
Stream<Unit> unit();
Stream<Unit> oneFrame();    // one unit in the next frame's routine phase
Stream<Unit> frameEnd();    // one unit at the end of this frame
Stream<Unit> everyUpdate(); // in the routine phase, first in the frame after subscribing; also while paused
Stream<Unit> everyLateUpdate();
Stream<Unit> updates(Component& component); // in its object's update, only while it is active; completes with it
Stream<Unit> untilTrue(std::function<bool()> test);
Stream<Unit> onDestroyed(const Target& target);
Stream<bool> onAppPause();
Stream<Unit> onAppQuit();

// Subjects. A plain one sends to those who are subscribed at that moment.
template <class T>
class Subject {
public:
    Subject() : Subject(false, false) {}
    Stream<T> stream() const { return Stream<T>(hub_->source()); }
    operator Stream<T>() const { return stream(); }
    void next(const T& value) const { hub_->next(&value); }
    void fail(std::exception_ptr error) const { hub_->fail(std::move(error)); }
    void complete() const { hub_->complete(); }
    void dispose() const { hub_->dispose(); }
    bool isOver() const { return hub_->isOver(); }
    bool hasObservers() const { return hub_->hasObservers(); }
    Subscription subscribe(std::function<void(const T&)> next = {}, std::function<void(std::exception_ptr)> fail = {},
                           std::function<void()> complete = {}) const {
        return stream().subscribe(std::move(next), std::move(fail), std::move(complete));
    }

protected:
    Subject(bool keep, bool keepEnd, bool onlyLast = false)
        : hub_(std::make_shared<raw::Hub>(raw::type<T>, keep, keepEnd, onlyLast)) {}
    std::shared_ptr<raw::Hub> hub_;
};

// Newcomers get the latest value, which it has from the start.
template <class T>
class BehaviourSubject : public Subject<T> {
public:
    explicit BehaviourSubject(T value = {}) : Subject<T>(true, false) { keep(std::move(value)); }
    void keep(T value) { this->hub_->start(std::make_shared<const T>(std::move(value))); } // without telling anybody
    const T& value() const { return *static_cast<const T*>(this->hub_->latest().get()); }
};

// Sends its last value when it completes, to latecomers too; it may end without one.
template <class T>
class OneShotSubject : public Subject<T> {
public:
    OneShotSubject() : Subject<T>(true, true, true) {}
};

// A value whose changes can be heard: the current one inside `subscribe`, then changes only. Equal writes are silent.
template <class T>
class Reactive {
public:
    explicit Reactive(T value = {}) : subject_(std::move(value)) {}
    Reactive(const Reactive& other) : Reactive(other.value()) {} // a copy has the value, and listeners of its own
    Reactive& operator=(const Reactive& other) { return *this = other.value(); }
    const T& value() const { return subject_.value(); }
    operator const T&() const { return value(); }
    void set(const T& value) {
        if (!(this->value() == value)) setAndTell(value);
    }
    Reactive& operator=(const T& value) { return set(value), *this; }
    void setAndTell(const T& value) { // also when it is equal
        if (subject_.isOver())
            subject_.keep(value); // only nobody hears of it any more
        else
            subject_.next(value);
    }
    void complete() { subject_.complete(); }
    Stream<T> stream() const { return subject_.stream(); }
    Subscription subscribe(std::function<void(const T&)> next) const { return subject_.subscribe(std::move(next)); }

private:
    BehaviourSubject<T> subject_;
};

// Stores the holder in the slot, then subscribes, and clears the slot at the end, unless a newer one lies there. So a
// stream that delivers at once leaves no "still loading" behind.
template <class T>
void track(Serial& slot, const Stream<T>& stream, std::function<void(const T&)> next = {},
           std::function<void(std::exception_ptr)> fail = {}, std::function<void()> complete = {});
namespace detail {
void track(Serial& slot, const raw::SourcePtr& source, raw::Handlers handlers);
}
template <class T>
void track(Serial& slot, const Stream<T>& stream, std::function<void(const T&)> next,
           std::function<void(std::exception_ptr)> fail, std::function<void()> complete) {
    raw::Handlers handlers;
    if (next) handlers.next = [next = std::move(next)](const void* v) { next(*static_cast<const T*>(v)); };
    handlers.fail = std::move(fail);
    handlers.complete = std::move(complete);
    detail::track(slot, stream.source(), std::move(handlers));
}

// What drives streams: it survives scene loads and pauses.
struct Dispatcher {
    // From any thread: in order, at the next frame's start, never at once.
    static void postToMain(std::function<void()> f);
    static void postToPool(std::function<void()> f); // plain data only
    static bool isMainThread();
    // Frees the routines of cancelled streams that wait for something which can't end any more.
    static void sweep();
    static size_t running(); // routines of streams and waiting timers, for tests
};

}
