/*
 * Runs push streams over untyped values. Subscribing to a source builds a chain of stages from the
 * handlers up to the origin; values, errors and completion then travel down it through next, fail
 * and complete, and disposal travels up through the subscriptions that the stages hold. Values
 * pass as borrowed pointers that hold for the call only, so a stage that keeps one copies it
 * through its Type. Stages that wait put ticks on the Scheduler, and Hub passes one input on to
 * many sinks. The typed functions at the end wrap the raw sources.
 */
#include "engine/Stream.h"
#include "engine/Component.h"
#include "engine/Object.h"
#include "engine/Report.h"
#include "engine/Scheduler.h"
#include "engine/Time.h"
#include <deque>

// How it hangs together: a source keeps the sinks that it will send to, each sink keeps the next one down, and the last
// one holds the handlers. What goes up, to dispose, names its stage weakly. So a stream lives as long as its source can
// still send, without anyone keeping the subscription, and no circle is left.
namespace engine {
namespace raw {
namespace {

void unhandled(std::exception_ptr error, const std::string& source) {
    report(error, source.empty() ? "a stream" : source);
}

// The base of the operators. The final methods guard against calls after the end and catch what is
// thrown; subclasses change the on... hooks and pass things on with send, sendFail and
// sendComplete. A stage must be owned by a shared_ptr, since its methods call shared_from_this.
class Stage : public Sink, public std::enable_shared_from_this<Stage> {
public:
    void next(const void* value) final {
        if (over_) return;
        // Something further down may dispose the stream during this call and drop the last owner
        // of the stage. This reference keeps it until the call is done.
        auto self = shared_from_this();
        try {
            onNext(value);
        } catch (...) {
            fail(std::current_exception()); // what a function given to an operator throws is the stream's own error
        }
    }
    void fail(std::exception_ptr error) final {
        if (over_) return;
        auto self = shared_from_this();
        // A null error means that the stream was abandoned: it takes the path of an error, but the
        // handlers at the end hear nothing of it.
        if (!error) return onAbandoned();
        try {
            onFail(std::move(error));
        } catch (...) {
            // Goes past onFail, which has just thrown, and sends the new error in place of the old
            // one.
            sendFail(std::current_exception());
        }
    }
    void complete() final {
        if (over_) return;
        auto self = shared_from_this();
        try {
            onComplete();
        } catch (...) {
            sendFail(std::current_exception());
        }
    }
    bool isOver() const final { return over_; }

    virtual void onNext(const void* value) { send(value); }
    virtual void onFail(std::exception_ptr error) { sendFail(std::move(error)); }
    virtual void onComplete() { sendComplete(); }
    virtual void onAbandoned() { sendFail(nullptr); } // disposed from above, all the way that an error would take
    virtual void onEnd() {}                           // once, however it ends

    void send(const void* value) {
        if (!over_ && down) down->next(value);
    }
    void sendFail(std::exception_ptr error) {
        // The stage is over and has given up its sink before the sink is called, so a call that
        // comes back from below finds nothing left to do. The inputs are released only after the
        // sink has heard the end.
        if (SinkPtr last = end()) last->fail(std::move(error));
        release();
    }
    void sendComplete() {
        if (SinkPtr last = end()) last->complete();
        release();
    }
    void dispose() {
        if (over_) return;
        auto self = shared_from_this();
        // The sink is dropped without a word: whoever disposes a stream doesn't get an end
        // reported.
        end();
        release();
    }
    void holds(Subscription up) {
        // A source may finish inside its own subscribe, before its subscription gets here. Then
        // there is nothing to keep and it is disposed at once.
        if (over_) return up.dispose();
        // Sweeping only when the vector is full keeps the cost low. With 8 entries of which 6 are
        // disposed, 2 stay and the new one fits without growing.
        if (up_.size() >= 8 && up_.size() == up_.capacity()) // steps of a chain that goes on
            std::erase_if(up_, [](const Subscription& s) { return s.isDisposed(); });
        up_.push_back(std::move(up));
    }

    SinkPtr down;

private:
    SinkPtr end() {
        if (over_) return nullptr;
        over_ = true;
        return std::exchange(down, nullptr);
    }
    void release() {
        // Has its own flag because over_ is already set when the sink is called. If that call
        // leads to a second release, the inputs and onEnd still get their turn only once.
        if (released_) return;
        released_ = true;
        // The list is emptied first, since disposing an input can call back into this stage.
        for (auto& up : std::exchange(up_, {})) up.dispose();
        onEnd();
    }

    std::vector<Subscription> up_;
    bool over_ = false, released_ = false;
};

struct Handle final : Disposable {
    std::weak_ptr<Stage> stage;
    explicit Handle(const std::shared_ptr<Stage>& stage) : stage(stage) {}
    void dispose() override {
        if (auto s = stage.lock()) s->dispose();
    }
    bool isDisposed() const override {
        auto s = stage.lock();
        // A stage that is gone counts as disposed, so holders of old handles can sweep them out.
        return !s || s->isOver();
    }
};
Subscription handleOf(const std::shared_ptr<Stage>& stage) { return Subscription(std::make_shared<Handle>(stage)); }

SourcePtr source(std::function<Subscription(const SinkPtr&)> run, std::string name = {}) {
    return std::make_shared<const Source>(Source{std::move(run), std::move(name)});
}

// An operator with one input: a stage for each subscription.
template <class S, class... A>
SourcePtr lift(SourcePtr from, A... args) {
    // Read before the lambda moves from away. The name is handed down from source to source so
    // that End can report under it.
    std::string name = from->name;
    return source(
        [from = std::move(from), args...](const SinkPtr& down) {
            // The arguments are copied for each subscription, so a count as in Take starts afresh
            // each time; what sits behind a shared_ptr is common to them.
            auto stage = std::make_shared<S>(args...);
            // Must come before subscribe, because a source such as value sends and completes while
            // it is being subscribed to.
            stage->down = down;
            stage->holds(from->subscribe(stage));
            return handleOf(stage);
        },
        std::move(name));
}

// The end of a stream: the handlers of `subscribe`.
static std::exception_ptr* listening_g = nullptr; // of who wants to know what handlers throw

class End final : public Stage {
public:
    End(Handlers handlers, std::string name) : handlers_(std::move(handlers)), name_(std::move(name)) {}
    void onNext(const void* value) override {
        // What the handler throws is caught in call, so it doesn't reach Stage::next and the
        // stream goes on with the next value.
        if (handlers_.next) call([&] { handlers_.next(value); });
    }
    void onFail(std::exception_ptr error) override {
        // Taken out first, because releasing the stage clears handlers_ in onEnd. The handler runs
        // last, when the slot has let go and the inputs are disposed, so it finds this stream
        // already ended.
        auto handlers = std::move(handlers_);
        handlers_ = {};
        if (slot) slot->forget(self);
        sendFail(nullptr);
        if (handlers.fail)
            call([&] { handlers.fail(error); });
        else
            unhandled(error, name_);
    }
    void onAbandoned() override {
        if (slot) slot->forget(self);
        sendFail(nullptr);
    }
    void onComplete() override {
        auto handlers = std::move(handlers_);
        handlers_ = {};
        if (slot) slot->forget(self);
        sendComplete();
        if (handlers.complete) call([&] { handlers.complete(); });
    }
    void onEnd() override {
        // If a handler disposes its own stream, clearing here would destroy the function that is
        // still running. call clears the handlers instead when the outermost handler returns.
        if (depth_ == 0) handlers_ = {}; // captures live until their call returns
    }

    Serial* slot = nullptr; // disposes this before it goes
    Subscription self;

private:
    template <class F>
    void call(F f) {
        ++depth_;
        try {
            f();
        } catch (...) {
            // Only the first error goes to the listener; later ones are reported like those that
            // nobody listens for.
            if (listening_g && !*listening_g)
                *listening_g = std::current_exception();
            else
                unhandled(std::current_exception(), name_);
        }
        if (--depth_ == 0 && isOver()) handlers_ = {};
    }
    Handlers handlers_;
    std::string name_;
    int depth_ = 0;
};

}

std::exception_ptr errorOfHandlers(const std::function<void()>& act) {
    std::exception_ptr error;
    // Calls can nest: the outer listener is put back at the end and doesn't see what this one has
    // caught.
    std::exception_ptr* outer = std::exchange(listening_g, &error);
    try {
        act();
    } catch (...) {
        // An error from a handler came first and wins over what act itself throws.
        if (!error) error = std::current_exception();
    }
    listening_g = outer;
    return error;
}

Subscription subscribe(const SourcePtr& source, Handlers handlers) {
    auto end = std::make_shared<End>(std::move(handlers), source->name);
    end->holds(source->subscribe(end));
    return handleOf(end);
}

// --- Making

SourcePtr create(std::function<Subscription(SinkPtr)> run) {
    return source([run = std::move(run)](const SinkPtr& down) {
        auto stage = std::make_shared<Stage>();
        stage->down = down;
        try {
            // run gets a stage of its own as its sink, so whatever it calls after the end has no
            // effect, and what it throws becomes the error of the stream.
            stage->holds(run(stage));
        } catch (...) {
            stage->fail(std::current_exception());
        }
        return handleOf(stage);
    });
}

SourcePtr defer(std::function<SourcePtr()> make) {
    // make runs anew for each subscription. If it throws, create turns that into an error of the
    // stream.
    return create([make = std::move(make)](SinkPtr sink) { return make()->subscribe(sink); });
}

namespace {

// An error that leaves the routine is reported, not sent, and ends the subscription.
Routine runForStream(std::function<Routine(SinkPtr, CancelFlag)> start, SinkPtr sink, CancelFlag flag) {
    // start is a parameter and so lives in this coroutine's frame. That keeps its captures alive
    // as long as the routine that it started runs.
    co_await start(sink, flag);
}

}

SourcePtr fromRoutine(std::function<Routine(SinkPtr, CancelFlag)> start, std::optional<CancelFlag> given) {
    return source([start = std::move(start), given](const SinkPtr& down) {
        auto stage = std::make_shared<Stage>();
        stage->down = down;
        CancelFlag flag = given ? given->inner() : CancelFlag();
        std::weak_ptr<Stage> weak = stage;
        Run run = Scheduler::start(nullptr, runForStream(start, stage, flag), [weak] {
            // If the routine has already completed or failed its sink, the stage is over and this
            // does nothing. Otherwise the stream ends as abandoned. The weak pointer keeps this
            // callback from holding the stage.
            if (auto s = weak.lock()) s->fail(nullptr);
        });
        stage->holds(Subscription::onDispose([flag, run] {
            // This also runs when the routine completes its sink and still goes on: the rest of it
            // then sees the flag. A run that is done leaves the flag alone.
            if (!run.isDone()) flag.cancel();
        }));
        return handleOf(stage);
    });
}

SourcePtr value(std::shared_ptr<const void> value) {
    return source([value = std::move(value)](const SinkPtr& sink) {
        sink->next(value.get());
        // If the sink ended with the value, as Take does with a count of 1, this call finds it
        // over and has no effect.
        sink->complete();
        return Subscription();
    });
}

SourcePtr empty() {
    static const SourcePtr one = source([](const SinkPtr& sink) {
        sink->complete();
        return Subscription();
    });
    return one;
}

SourcePtr never() {
    // Keeps no sink, so the stages below live on only if something else holds them; if nothing
    // does, their handle reads as disposed.
    return source([](const SinkPtr&) { return Subscription(); });
}

SourcePtr error(std::exception_ptr error) {
    return source([error](const SinkPtr& sink) {
        sink->fail(error);
        return Subscription();
    });
}

namespace {
double now(Clock clock) { return clock == Clock::Scaled ? Time::time() : Time::unscaledTime(); }
}

SourcePtr timer(double first, double interval, Clock clock) {
    return source([=](const SinkPtr& sink) {
        double start = now(clock);
        int64_t count = 0;
        return Scheduler::tick(Scheduler::Beat::Routines, [=]() mutable {
            for (;;) { // a long frame holds several
                if (sink->isOver()) return false;
                // Counted from the start rather than from the last beat, so late frames don't add
                // up. With start 10, first 1 and interval 0.5 the beats are due at 11, 11.5 and
                // 12; a frame at 11.7 sends numbers 0 and 1 and then waits.
                double due = start + std::max(first, 0.0) + double(count) * std::max(interval, 0.0);
                if (!Scheduler::isTime(now(clock), due)) return true;
                int64_t number = count++;
                sink->next(&number);
                // A negative interval means a single beat. The test comes after the send, so
                // number 0 still goes out.
                if (interval < 0) {
                    sink->complete();
                    return false;
                }
                // With no interval the due time doesn't move and the loop would go on for ever, so
                // one number goes out per tick.
                if (interval == 0) return true;
            }
        });
    });
}

SourcePtr frames(int phase, bool once) {
    return source([=](const SinkPtr& sink) {
        int64_t since = Time::frame();
        auto beat = Scheduler::Beat(phase);
        return Scheduler::tick(beat, [=] {
            if (sink->isOver()) return false;
            // On this beat the frame of the subscription doesn't count: subscribed in frame 7, it
            // first sends in frame 8. Other beats may still come in frame 7.
            if (beat == Scheduler::Beat::Routines && Time::frame() == since) return true;
            Unit unit;
            sink->next(&unit);
            if (once) sink->complete();
            return !once;
        });
    });
}

namespace {

// Ends with a scene object.
class Bound final : public Stage, public Owned {
public:
    // What release does to the stream: Silent disposes it without telling the handlers, Completed
    // completes it, and Told sends one Unit before that.
    enum class End { Silent, Completed, Told };
    explicit Bound(End end) : end_(end) {}
    void release() override {
        auto self = shared_from_this();
        Unit unit;
        if (end_ == End::Silent) return dispose();
        if (end_ == End::Told) next(&unit);
        // If the Unit already ended the stage, complete sees that it is over and returns.
        complete();
    }
    void onEnd() override { leave(); }

private:
    End end_;
};

std::shared_ptr<Anchor> hold(Anchor* anchor) {
    if (!anchor) return nullptr;
    // Paired with the release in the deleter. Copies of the shared_ptr share this one reference,
    // and the source can outlive the target and still have an anchor to join.
    anchor->addRef();
    return {anchor, [](Anchor* a) { a->release(); }};
}

}

SourcePtr onDestroyed(Target* target) {
    return source([anchor = hold(target->anchor())](const SinkPtr& down) {
        auto stage = std::make_shared<Bound>(Bound::End::Told);
        stage->down = down;
        stage->join(anchor.get());
        // The target keeps it.
        if (!stage->isOver()) stage->holds(Subscription::onDispose([stage = stage.get()] { stage->leave(); }));
        // No source keeps this stage, so it holds itself through this box. Ending the stage
        // disposes the subscription, which empties the box and breaks the circle.
        auto keep = std::make_shared<std::shared_ptr<Bound>>(stage);
        if (!stage->isOver()) stage->holds(Subscription::onDispose([keep] { keep->reset(); }));
        return handleOf(stage);
    });
}

static SourcePtr endsWith(SourcePtr from, Anchor* anchor, Bound::End end) {
    std::string name = from->name;
    return source(
        [from = std::move(from), anchor = hold(anchor), end](const SinkPtr& down) {
            auto stage = std::make_shared<Bound>(end);
            stage->down = down;
            stage->join(anchor.get());
            // Joining can end the stage at once; then the source isn't even subscribed to.
            if (!stage->isOver()) stage->holds(from->subscribe(stage));
            return handleOf(stage);
        },
        std::move(name));
}

SourcePtr bindTo(SourcePtr from, Anchor* anchor) { return endsWith(std::move(from), anchor, Bound::End::Silent); }

SourcePtr updates(Component* of) {
    auto ticks = source([ref = Ref<Component>(of)](const SinkPtr& sink) {
        return Scheduler::tick(Scheduler::Beat::Updates, [=] {
            Unit unit;
            // An inactive object only skips its turn: the tick goes on and sends again once the
            // object is active.
            if (!sink->isOver() && ref && ref->object()->isActiveInHierarchy()) sink->next(&unit);
            return !sink->isOver();
        });
    });
    return endsWith(std::move(ticks), of->anchor(), Bound::End::Completed);
}

SourcePtr named(SourcePtr from, std::string name) {
    // Adds no stage, only a name. Operators made with lift pass it on, but merge, zip, race and
    // concat start without one, so a name for their result has to be given after them.
    return source([from](const SinkPtr& down) { return from->subscribe(down); }, std::move(name));
}

// --- Shaping

namespace {

struct Map final : Stage {
    std::shared_ptr<Convert> convert;
    std::function<void(const void*)> out;
    explicit Map(std::shared_ptr<Convert> c) : convert(std::move(c)) {
        // Made once instead of for each value. It may hold a plain this because it is a member of
        // the stage, which is why a Map must not be copied.
        out = [this](const void* v) { send(v); };
    }
    void onNext(const void* v) override { (*convert)(v, out); }
};

struct Where final : Stage {
    std::function<bool(const void*)> test;
    explicit Where(std::function<bool(const void*)> t) : test(std::move(t)) {}
    void onNext(const void* v) override {
        if (test(v)) send(v);
    }
};

struct Take final : Stage {
    int left;
    explicit Take(int count) : left(count) {}
    void onNext(const void* v) override {
        if (left-- <= 0) return;
        // Kept from before the send, because a handler can cause another value meanwhile. With a
        // count of 1, left is 0 by then and the nested value is turned away above.
        bool last = left == 0;
        send(v);
        if (last) sendComplete();
    }
};

struct TakeWhile final : Stage {
    std::function<bool(const void*)> test;
    bool lastToo;
    TakeWhile(std::function<bool(const void*)> t, bool l) : test(std::move(t)), lastToo(l) {}
    void onNext(const void* v) override {
        bool goesOn = test(v);
        // With a test for less than 3, the values 1, 2, 5, 1 give 1, 2, and with lastToo also 5.
        // The last 1 doesn't get through either way.
        if (goesOn || lastToo) send(v);
        if (!goesOn) sendComplete();
    }
};

struct UntilCancelled final : Stage {
    CancelFlag flag;
    explicit UntilCancelled(CancelFlag f) : flag(std::move(f)) {}
    void onNext(const void* v) override {
        send(v);
        // The flag is looked at only when a value comes: a cancellation between two values takes
        // effect after the next one has been passed on.
        if (flag.isCancelled()) sendComplete();
    }
};

struct Observing final : Stage {
    Handlers on;
    explicit Observing(Handlers h) : on(std::move(h)) {}
    void onNext(const void* v) override {
        // The handler runs before the value goes on. If it throws, Stage::next calls fail, so
        // on.fail hears of it and the value isn't sent.
        if (on.next) on.next(v);
        send(v);
    }
    void onFail(std::exception_ptr e) override {
        if (on.fail) on.fail(e);
        sendFail(e);
    }
    void onComplete() override {
        if (on.complete) on.complete();
        sendComplete();
    }
};

struct Finally final : Stage {
    std::function<void()> action;
    explicit Finally(std::function<void()> a) : action(std::move(a)) {}
    void onEnd() override {
        // Called from onEnd, so it runs after completion, error and disposal alike, and after the
        // sink below has heard of the end.
        if (auto run = std::exchange(action, nullptr)) guarded("finally", run);
    }
};

struct Distinct final : Stage {
    Type type;
    std::shared_ptr<const void> last;
    explicit Distinct(Type t) : type(t) {}
    void onNext(const void* v) override {
        // Compares with the last value sent only: 1, 1, 2, 1 gives 1, 2, 1. A type without equal
        // lets everything through.
        if (last && type.equal && type.equal(last.get(), v)) return;
        last = type.copy(v);
        send(v);
    }
};

// Sends to a sink inside of another stage, which hears of everything with the sender's number.
class Inner final : public Stage {
public:
    std::function<void(const void*)> next_;
    std::function<void(std::exception_ptr)> fail_;
    std::function<void()> complete_;
    void onNext(const void* v) override { next_(v); }
    void onFail(std::exception_ptr e) override {
        auto f = fail_;
        // This stage ends before the outer one hears of it, so whatever the outer one starts in
        // answer finds this input already released. f is a copy that doesn't depend on the member
        // any more.
        sendFail(nullptr);
        if (f) f(e);
    }
    // The outer stage gets the null error too and is abandoned in turn.
    void onAbandoned() override { onFail(nullptr); }
    void onComplete() override {
        auto f = complete_;
        sendComplete();
        if (f) f();
    }
};

// A stage with several inputs. It keeps a weak name of itself in each of them; their sources keep them.
class Gather : public Stage {
public:
    void listen(const SourcePtr& from, size_t index) {
        auto inner = std::make_shared<Inner>();
        // The input holds the outer stage strongly, while the outer one holds only the weak handle
        // taken below. The other way round too, they would keep each other alive.
        auto self = std::static_pointer_cast<Gather>(shared_from_this());
        inner->next_ = [self, index](const void* v) {
            if (self->isOver()) return;
            try {
                self->got(index, v);
            } catch (...) {
                self->fail(std::current_exception());
            }
        };
        inner->fail_ = [self](std::exception_ptr e) { self->fail(std::move(e)); };
        inner->complete_ = [self, index] {
            if (!self->isOver()) self->ended(index);
        };
        inner->holds(from->subscribe(inner));
        // If the outer stage ended while subscribing, holds disposes the input right here. If the
        // input is already done, its handle is a dead entry that a later sweep removes.
        holds(handleOf(inner));
    }
    virtual void got(size_t index, const void* v) = 0;
    virtual void ended(size_t index) = 0;
};

struct FlatMap final : Gather {
    std::function<SourcePtr(const void*)> step;
    // The 1 stands for the outer source. If it sends two values, open is 3; one inner end, the
    // outer end and the other inner end bring it to 0, and only then does the stream complete.
    int open = 1;
    explicit FlatMap(std::function<SourcePtr(const void*)> s) : step(std::move(s)) {}
    void onNext(const void* v) override {
        SourcePtr next = step(v);
        // Counted before listening, since the new source may end inside listen and would otherwise
        // take away the outer source's 1.
        ++open;
        listen(next, 0);
    }
    void got(size_t, const void* v) override { send(v); }
    void ended(size_t) override {
        if (--open == 0) sendComplete();
    }
    void onComplete() override { ended(0); }
};

struct Then final : Gather {
    Type type;
    std::function<SourcePtr(const void*)> step;
    std::shared_ptr<const void> last;
    Then(Type t, std::function<SourcePtr(const void*)> s) : type(t), step(std::move(s)) {}
    void onNext(const void* v) override { last = type.copy(v); }
    // The stage stays open and goes on with the next source. last is null if the first one
    // completed without a value, so step must cope with that.
    void onComplete() override { listen(step(last.get()), 0); }
    void got(size_t, const void* v) override { send(v); }
    void ended(size_t) override { sendComplete(); }
};

struct Concat final : Gather {
    std::shared_ptr<const std::vector<SourcePtr>> sources;
    size_t at = 0;
    bool inside = false, again = false;
    void start() {
        // A source that completes inside listen calls start again from ended. Noting it here and
        // letting the loop below go on turns recursion into a loop, so a long list of instant
        // sources doesn't deepen the stack.
        if (inside) {
            again = true;
            return;
        }
        inside = true;
        do {
            again = false;
            if (at == sources->size()) {
                sendComplete();
                break;
            }
            listen((*sources)[at++], 0);
        } while (again && !isOver());
        inside = false;
    }
    void got(size_t, const void* v) override { send(v); }
    void ended(size_t) override { start(); }
};

struct Merge final : Gather {
    size_t open = 0;
    void got(size_t, const void* v) override { send(v); }
    void ended(size_t) override {
        if (--open == 0) sendComplete();
    }
};

struct WhenAll final : Gather {
    std::vector<Type> types;
    Values values;
    size_t open = 0;
    void got(size_t i, const void* v) override { values[i] = types[i].copy(v); }
    void ended(size_t) override {
        // Only the end of the last input sends. values then holds the newest value of each input,
        // and null for one that completed without any.
        if (--open > 0) return;
        send(&values);
        sendComplete();
    }
};

struct CombineLatest final : Gather {
    std::vector<Type> types;
    Values values;
    size_t open = 0;
    void got(size_t i, const void* v) override {
        values[i] = types[i].copy(v);
        // Nothing goes out until each input has sent once. After 1 from the first and x from the
        // second comes (1, x), and after 2 from the first (2, x).
        if (std::all_of(values.begin(), values.end(), [](auto& v) { return v != nullptr; })) send(&values);
    }
    void ended(size_t) override {
        if (--open == 0) sendComplete();
    }
};

struct Zip final : Gather {
    std::vector<Type> types;
    std::vector<std::deque<std::shared_ptr<const void>>> queues;
    std::vector<bool> closed;
    void got(size_t i, const void* v) override {
        queues[i].push_back(types[i].copy(v));
        if (std::any_of(queues.begin(), queues.end(), [](auto& q) { return q.empty(); })) return;
        Values values;
        for (auto& q : queues) {
            // The whole row leaves the queues before it is sent, so a handler that causes another
            // value finds them in step.
            values.push_back(q.front());
            q.pop_front();
        }
        send(&values);
        endIfDry();
    }
    void ended(size_t i) override {
        closed[i] = true;
        endIfDry();
    }
    void endIfDry() {
        for (size_t i = 0; i < queues.size(); ++i) {
            // A closed input with an empty queue can't fill another row. One with values left
            // keeps the stream open until they are paired.
            if (closed[i] && queues[i].empty()) return sendComplete();
        }
    }
};

template <class S>
SourcePtr gather(std::vector<SourcePtr> all, std::function<void(S&)> prepare) {
    auto sources = std::make_shared<const std::vector<SourcePtr>>(std::move(all));
    return source([=](const SinkPtr& down) {
        auto stage = std::make_shared<S>();
        stage->down = down;
        // The counts and tables must be ready before the first listen, because an input can send
        // and end inside it.
        prepare(*stage);
        // An input that ends the stage right away, with an error for instance, spares the
        // remaining ones their subscription.
        for (size_t i = 0; i < sources->size() && !stage->isOver(); ++i) stage->listen((*sources)[i], i);
        return handleOf(stage);
    });
}

// Keeps values for later and hands them out from the scheduler.
struct Later : Stage {
    struct Item {
        double due;
        std::shared_ptr<const void> value; // null: completion
        int64_t since;
    };
    Type type;
    std::deque<Item> queue;
    bool ticking = false;
    Scheduler::Beat beat = Scheduler::Beat::Routines;
    explicit Later(Type t) : type(t) {}

    virtual double dueOf() = 0;
    virtual bool isDue(const Item& item) = 0;
    virtual bool onlyOne() const { return false; }

    void onNext(const void* v) override { put(type.copy(v)); }
    // Completion waits in the queue behind the values. An error doesn't: the inherited onFail
    // sends it at once and the waiting values are lost.
    void onComplete() override { put(nullptr); }
    void put(std::shared_ptr<const void> v) {
        queue.push_back({dueOf(), std::move(v), Time::frame()});
        if (ticking) return;
        ticking = true;
        // The tick holds the stage strongly, because the source may have finished and let go while
        // values still wait.
        auto self = std::static_pointer_cast<Later>(shared_from_this());
        Subscription tick = Scheduler::tick(beat, [self] { return self->handOut(); });
        holds(tick);
    }
    bool handOut() {
        while (!queue.empty() && !isOver() && isDue(queue.front())) {
            // Taken off the queue before the send, which can put new items in. ticking is still
            // true then, so they only join the queue and no second tick starts.
            Item item = std::move(queue.front());
            queue.pop_front();
            if (!item.value) {
                sendComplete();
                break;
            }
            send(item.value.get());
            if (onlyOne()) break;
        }
        // With ticking false this tick ends, and the next put starts another.
        return ticking = !queue.empty() && !isOver();
    }
};

struct Delay final : Later {
    double seconds;
    Clock clock;
    Delay(Type t, double s, Clock c) : Later(t), seconds(s), clock(c) {}
    double dueOf() override { return now(clock) + seconds; }
    bool isDue(const Item& item) override { return Scheduler::isTime(now(clock), item.due); }
};

struct DelayFrames final : Later {
    int frames;
    DelayFrames(Type t, int f, Beat b) : Later(t), frames(f) {
        if (b == Beat::FrameEnd) beat = Scheduler::Beat::End;
    }
    // A value put in frame 10 with frames 3 is due in frame 13.
    double dueOf() override { return double(Time::frame() + frames); }
    bool isDue(const Item& item) override { return double(Time::frame()) >= item.due; }
};

struct OnePerFrame final : Later {
    explicit OnePerFrame(Type t) : Later(t) {}
    double dueOf() override { return 0; }
    bool isDue(const Item& item) override { return Time::frame() > item.since; }
    // Asked after the pop, so the front is what comes next. With A, B and completion queued in
    // frame 5, frame 6 sends A and stops at B; frame 7 sends B and the completion together.
    bool onlyOne() const override { return queue.empty() || queue.front().value != nullptr; }
};

struct TimeoutError : std::runtime_error {
    TimeoutError() : std::runtime_error("The operation has timed out.") {}
};

struct Timeout final : Stage {
    double seconds, last;
    Clock clock;
    // Takes the time from c and not from clock: members are set in the order of their declaration,
    // and clock comes after last.
    Timeout(double s, Clock c) : seconds(s), last(now(c)), clock(c) {}
    void onNext(const void* v) override {
        last = now(clock);
        send(v);
    }
};

struct Debounce final : Stage {
    Type type;
    double seconds, since = 0;
    int frames;
    int64_t sinceFrame = 0;
    Clock clock;
    bool ticking = false;
    std::shared_ptr<const void> last;
    Debounce(Type t, double s, int f, Clock c) : type(t), seconds(s), frames(f), clock(c) {}
    void onNext(const void* v) override {
        last = type.copy(v);
        since = now(clock);
        sinceFrame = Time::frame();
        if (std::exchange(ticking, true)) return;
        auto self = std::static_pointer_cast<Debounce>(shared_from_this());
        holds(Scheduler::tick(Scheduler::Beat::Routines, [self] {
            if (self->isOver()) return false;
            // frames decides if it is above 0, otherwise seconds does. With 0.5 seconds and values
            // at 1.0 and 1.3, the second one goes out at 1.8 and the first not at all.
            bool quiet = self->frames > 0 ? Time::frame() - self->sinceFrame >= self->frames
                                          : Scheduler::isTime(now(self->clock), self->since + self->seconds);
            if (!quiet) return true;
            // Cleared before the send, so a value that a handler causes in answer starts a tick of
            // its own.
            self->ticking = false;
            auto value = std::exchange(self->last, nullptr);
            self->send(value.get());
            return false;
        }));
    }
    void onComplete() override {
        // A value still waiting for quiet goes out now instead of getting lost with the end.
        if (auto value = std::exchange(last, nullptr)) send(value.get());
        sendComplete();
    }
};

struct ThrottleFirst final : Stage {
    double seconds, since = -1e300;
    int frames;
    // Far enough back that the first value passes, yet not so far that the subtraction below could
    // overflow, as it would with the smallest int64_t.
    int64_t sinceFrame = -(int64_t(1) << 40);
    Clock clock;
    ThrottleFirst(double s, int f, Clock c) : seconds(s), frames(f), clock(c) {}
    void onNext(const void* v) override {
        // Only values that pass restart the span. With frames 3 and a value sent in frame 10,
        // those in 11 and 12 are dropped and one in 13 passes.
        bool deaf = frames > 0 ? Time::frame() - sinceFrame < frames : !Scheduler::isTime(now(clock), since + seconds);
        if (deaf) return;
        since = now(clock);
        sinceFrame = Time::frame();
        send(v);
    }
};

struct Catch final : Gather {
    std::function<SourcePtr(std::exception_ptr)> other;
    bool switched = false;
    explicit Catch(std::function<SourcePtr(std::exception_ptr)> o) : other(std::move(o)) {}
    void onFail(std::exception_ptr e) override {
        // Errors of the replacement arrive here too, through listen. They are passed on, so other
        // is asked at most once.
        if (switched) return sendFail(std::move(e));
        switched = true;
        listen(other(std::move(e)), 0);
    }
    void got(size_t, const void* v) override { send(v); }
    void ended(size_t) override { sendComplete(); }
};

struct OnMain final : Stage {
    Type type;
    explicit OnMain(Type t) : type(t) {}
    void post(std::function<void(Stage&)> f) {
        // Errors and completion are posted like the values, so they don't overtake them by a
        // direct call. The stage may be disposed before its turn comes, hence the check inside.
        Dispatcher::postToMain([self = shared_from_this(), f = std::move(f)] {
            if (!self->isOver()) f(*self);
        });
    }
    void onNext(const void* v) override {
        post([value = type.copy(v)](Stage& s) { s.send(value.get()); });
    }
    void onFail(std::exception_ptr e) override {
        post([e](Stage& s) { s.sendFail(e); });
    }
    void onComplete() override {
        post([](Stage& s) { s.sendComplete(); });
    }
};

}

SourcePtr map(SourcePtr from, Convert convert) {
    // The stages of all subscriptions share this one function, and with it any state that it
    // captures.
    return lift<Map>(std::move(from), std::make_shared<Convert>(std::move(convert)));
}
SourcePtr where(SourcePtr from, std::function<bool(const void*)> test) {
    return lift<Where>(std::move(from), std::move(test));
}
// A count of 0 or less completes at once without subscribing to the source.
SourcePtr take(SourcePtr from, int count) { return count <= 0 ? empty() : lift<Take>(std::move(from), count); }
SourcePtr takeWhile(SourcePtr from, std::function<bool(const void*)> test, bool lastToo) {
    return lift<TakeWhile>(std::move(from), std::move(test), lastToo);
}
SourcePtr takeUntilCancelled(SourcePtr from, CancelFlag flag) {
    return lift<UntilCancelled>(std::move(from), std::move(flag));
}

SourcePtr observe(SourcePtr from, Handlers doOn) { return lift<Observing>(std::move(from), std::move(doOn)); }
SourcePtr flatMap(SourcePtr from, std::function<SourcePtr(const void*)> next) {
    return lift<FlatMap>(std::move(from), std::move(next));
}
SourcePtr then(SourcePtr from, Type type, std::function<SourcePtr(const void*)> next) {
    return lift<Then>(std::move(from), type, std::move(next));
}

SourcePtr concat(std::vector<SourcePtr> all) {
    auto sources = std::make_shared<const std::vector<SourcePtr>>(std::move(all));
    return source([=](const SinkPtr& down) {
        auto stage = std::make_shared<Concat>();
        stage->down = down;
        stage->sources = sources;
        stage->start();
        return handleOf(stage);
    });
}

SourcePtr merge(std::vector<SourcePtr> all) {
    // With no inputs nothing would ever call ended, so the stage wouldn't complete by itself.
    if (all.empty()) return empty();
    size_t count = all.size();
    return gather<Merge>(std::move(all), [=](Merge& m) { m.open = count; });
}

SourcePtr whenAll(std::vector<SourcePtr> all, std::vector<Type> types) {
    // An empty list still gives a result: one empty set of values, then completion.
    if (all.empty()) return value(std::make_shared<const Values>());
    return gather<WhenAll>(std::move(all), [types = std::move(types)](WhenAll& w) {
        w.types = types;
        w.values.resize(types.size());
        // Counts the types, not the sources, and got picks types by the source's index. Both lists
        // must therefore have the same length and order.
        w.open = types.size();
    });
}

SourcePtr combineLatest(std::vector<SourcePtr> all, std::vector<Type> types) {
    if (all.empty()) return empty();
    return gather<CombineLatest>(std::move(all), [types = std::move(types)](CombineLatest& c) {
        c.types = types;
        c.values.resize(types.size());
        c.open = types.size();
    });
}

SourcePtr zip(std::vector<SourcePtr> all, std::vector<Type> types) {
    return gather<Zip>(std::move(all), [types = std::move(types)](Zip& z) {
        z.types = types;
        z.queues.resize(types.size());
        z.closed.resize(types.size());
    });
}

SourcePtr race(std::vector<SourcePtr> all) {
    if (all.empty()) return never();
    auto sources = std::make_shared<const std::vector<SourcePtr>>(std::move(all));
    return source([=](const SinkPtr& down) {
        auto stage = std::make_shared<Stage>();
        stage->down = down;
        struct Course {
            std::vector<Subscription> runners;
            size_t winner = size_t(-1);
        };
        auto course = std::make_shared<Course>();
        auto wins = [course](size_t runner) {
            // The first signal decides, whether a value, an error or a completion. The losers are
            // disposed on the spot, and whatever they send later finds another winner.
            if (course->winner == size_t(-1)) {
                course->winner = runner;
                for (size_t i = 0; i < course->runners.size(); ++i) {
                    if (i != runner) course->runners[i].dispose();
                }
            }
            return course->winner == runner;
        };
        // A source that sends during its subscribe has won already, and those after it aren't
        // started.
        for (size_t i = 0; i < sources->size() && course->winner == size_t(-1) && !stage->isOver(); ++i) {
            auto inner = std::make_shared<Inner>();
            inner->next_ = [=](const void* v) {
                if (wins(i)) stage->next(v);
            };
            inner->fail_ = [=](std::exception_ptr e) {
                if (wins(i)) stage->fail(e);
            };
            inner->complete_ = [=] {
                if (wins(i)) stage->complete();
            };
            // Entered before subscribing, so that a runner's place matches its number even when it
            // wins inside subscribe.
            course->runners.push_back(handleOf(inner));
            inner->holds((*sources)[i]->subscribe(inner));
            stage->holds(handleOf(inner));
        }
        return handleOf(stage);
    });
}

SourcePtr delay(SourcePtr from, Type type, double seconds, Clock clock) {
    return lift<Delay>(std::move(from), type, seconds, clock);
}
SourcePtr delayFrames(SourcePtr from, Type type, int frames, Beat beat) {
    return lift<DelayFrames>(std::move(from), type, frames, beat);
}
SourcePtr onePerFrame(SourcePtr from, Type type) { return lift<OnePerFrame>(std::move(from), type); }

SourcePtr timeout(SourcePtr from, double seconds, Clock clock) {
    return source(
        [=](const SinkPtr& down) {
            auto stage = std::make_shared<Timeout>(seconds, clock);
            stage->down = down;
            // The clock keeps the stage: a source that nobody feeds any more still times out.
            Subscription tick = Scheduler::tick(Scheduler::Beat::Routines, [stage] {
                if (stage->isOver()) return false;
                if (!Scheduler::isTime(now(stage->clock), stage->last + stage->seconds)) return true;
                // Goes down as an ordinary error, which catchError can answer, and disposes the
                // source as the stage ends.
                stage->fail(std::make_exception_ptr(TimeoutError()));
                return false;
            });
            stage->holds(tick);
            if (!stage->isOver()) stage->holds(from->subscribe(stage));
            return handleOf(stage);
        },
        from->name);
}

SourcePtr debounce(SourcePtr from, Type type, double seconds, int frames, Clock clock) {
    return lift<Debounce>(std::move(from), type, seconds, frames, clock);
}
SourcePtr throttleFirst(SourcePtr from, double seconds, int frames, Clock clock) {
    return lift<ThrottleFirst>(std::move(from), seconds, frames, clock);
}
SourcePtr distinct(SourcePtr from, Type type) { return lift<Distinct>(std::move(from), type); }

SourcePtr share(SourcePtr from) {
    struct Line : Hub { // one run of the source, which keeps it
        Line() : Hub(Type{}, false, false) {}
        Subscription up;
        int listeners = 0;
    };
    auto latest = std::make_shared<std::weak_ptr<Line>>();
    std::string name = from->name;
    return source(
        [from = std::move(from), latest](const SinkPtr& down) {
            auto line = latest->lock();
            // A run that has ended or lost its last listener isn't taken up again: the next
            // subscriber starts the source anew.
            const bool first = !line || line->isOver() || line->listeners == 0;
            if (first) *latest = line = std::make_shared<Line>();
            ++line->listeners;
            // Runs when a listener's stage ends, and the last one stops the source. The pointer is
            // weak because the hub keeps the stage as its sink, and a strong one would close a
            // circle.
            auto stage = std::make_shared<Finally>([weak = std::weak_ptr(line)] {
                if (auto l = weak.lock(); l && --l->listeners == 0) l->up.dispose();
            });
            stage->down = down;
            // The first listener joins before the source is started below, so it also hears what
            // the source sends while being subscribed to.
            stage->holds(line->Hub::subscribe(stage));
            if (first) {
                line->up = subscribe(from, {.next = [line](const void* v) { line->next(v); },
                                            .fail = [line](std::exception_ptr e) { line->fail(e); },
                                            .complete = [line] { line->complete(); }});
                // The only listener may have left during subscribe, as with a take of 1 on an
                // instant source. up wasn't set then, so its disposal had no effect and is made up
                // for here.
                if (line->listeners == 0) line->up.dispose();
            }
            return handleOf(stage);
        },
        std::move(name));
}

SourcePtr catchError(SourcePtr from, std::function<SourcePtr(std::exception_ptr)> other) {
    return lift<Catch>(std::move(from), std::move(other));
}
SourcePtr finally(SourcePtr from, std::function<void()> action) {
    return lift<Finally>(std::move(from), std::move(action));
}

SourcePtr onPool(std::function<std::shared_ptr<const void>()> job) {
    return source([job = std::move(job)](const SinkPtr& sink) {
        struct Work {
            std::function<std::shared_ptr<const void>()> job;
            std::shared_ptr<const void> result;
            std::exception_ptr error;
            SinkPtr sink;
        };
        // Holds the sink until the result is delivered. Disposing the stream doesn't stop the job;
        // its result then reaches a sink that is over.
        auto work = std::make_shared<Work>(Work{job, nullptr, nullptr, sink});
        Dispatcher::postToPool([work]() mutable {
            try {
                work->result = work->job();
            } catch (...) {
                work->error = std::current_exception();
            }
            // What the job holds dies on the main thread.
            Dispatcher::postToMain([work = std::move(work)] {
                if (work->error) return work->sink->fail(work->error);
                work->sink->next(work->result.get());
                work->sink->complete();
            });
        });
        return Subscription();
    });
}

SourcePtr observeOnMain(SourcePtr from, Type type) { return lift<OnMain>(std::move(from), type); }

SourcePtr subscribeOnMain(SourcePtr from) {
    return create([from](SinkPtr sink) {
        // The sink is the Stage that create made just before, so the cast holds. It is needed for
        // holds, since the source is subscribed to after this function has returned.
        auto stage = std::static_pointer_cast<Stage>(sink);
        Dispatcher::postToMain([from, stage] {
            // If the stream was disposed before the main thread got to this, the source isn't
            // started.
            if (!stage->isOver()) stage->holds(from->subscribe(stage));
        });
        return Subscription();
    });
}

// --- Subjects

SourcePtr Hub::source() {
    return raw::source([hub = shared_from_this()](const SinkPtr& sink) { return hub->subscribe(sink); });
}

Subscription Hub::subscribe(const SinkPtr& sink) {
    if (disposed_) return {};
    if (over_) {
        if (error_) {
            sink->fail(error_);
        } else {
            // A late subscriber gets the kept value and the end, or just the end if the hub
            // doesn't keep it. With onlyLast_ a value is otherwise held back until completion.
            if (keepEnd_ && latest_) sink->next(latest_.get());
            sink->complete();
        }
        return {};
    }
    sinks_.push_back(sink);
    if (keep_ && !onlyLast_ && latest_) {
        // A handler may write to the hub during this call and replace latest_. The copy keeps the
        // value alive until the sink is done with it.
        auto value = latest_;
        sink->next(value.get());
    }
    // Both pointers are weak, so a forgotten subscription keeps neither the hub nor the sink
    // alive.
    return Subscription::onDispose([hub = weak_from_this(), weak = std::weak_ptr<Sink>(sink)] {
        auto h = hub.lock();
        auto s = weak.lock();
        if (h && s) std::erase(h->sinks_, s);
    });
}

void Hub::next(const void* value) {
    if (over_) return;
    auto self = shared_from_this();
    int64_t write = ++writes_;
    std::shared_ptr<const void> kept;
    if (keep_) {
        // The sinks get the hub's copy, and kept holds it for the whole loop even if a handler
        // replaces latest_.
        kept = latest_ = type_.copy(value);
        value = kept.get();
    }
    if (onlyLast_) return;
    // Handlers can subscribe and dispose during the loop, so it goes over a copy. A stage that has
    // ended meanwhile ignores the call.
    auto sinks = sinks_;
    for (auto& sink : sinks) {
        // Say A and B listen, and A answers 1 by writing 2. The nested call sends 2 to both, then
        // this loop stops, so B doesn't get the older 1 after it.
        if (over_ || (keep_ && writes_ != write)) break; // written anew by a handler: who comes later hears the newest
        sink->next(value);
    }
}

void Hub::fail(std::exception_ptr error) {
    if (over_) return;
    auto self = shared_from_this();
    over_ = true;
    error_ = error;
    // The list is emptied and over_ set before the first call, so a handler that subscribes again
    // gets the error at once and doesn't disturb the loop.
    for (auto& sink : std::exchange(sinks_, {})) sink->fail(error);
}

void Hub::complete() {
    if (over_) return;
    auto self = shared_from_this();
    over_ = true;
    auto last = latest_;
    for (auto& sink : std::exchange(sinks_, {})) {
        if (onlyLast_ && last) sink->next(last.get());
        sink->complete();
    }
}

void Hub::dispose() {
    over_ = disposed_ = true;
    // The sinks hear nothing. They are destroyed when this variable goes, after the hub's list is
    // already empty.
    auto dropped = std::exchange(sinks_, {});
}

bool Hub::hasObservers() const {
    // Ended stages can still stand in the list, so its length alone doesn't tell.
    return std::any_of(sinks_.begin(), sinks_.end(), [](auto& s) { return !s->isOver(); });
}

}

// --- Runs that routines wait for

void detail::StreamRunState::raise() {
    if (raises && error) std::rethrow_exception(error);
}

std::shared_ptr<detail::StreamRunState> detail::runStream(const raw::SourcePtr& source, raw::Type type, bool raises) {
    auto state = std::make_shared<StreamRunState>();
    state->raises = raises;
    // The handlers own the state, and the state owns only a weak handle back, so no circle forms.
    // An instant source has set done before this returns.
    Subscription s = raw::subscribe(source, {.next = [state, type](const void* v) { state->last = type.copy(v); },
                                             .fail =
                                                 [state](std::exception_ptr e) {
                                                     state->error = e;
                                                     state->done = true;
                                                 },
                                             .complete = [state] { state->done = true; }});
    state->subscription = s;
    return state;
}

void detail::track(Serial& slot, const raw::SourcePtr& source, raw::Handlers handlers) {
    auto end = std::make_shared<raw::End>(std::move(handlers), source->name);
    end->self = raw::handleOf(end);
    end->slot = &slot;
    // Set before the source is started, so that an instant end finds its entry in the slot to
    // forget. Entered afterwards, a dead subscription would stay there.
    slot.set(end->self);
    if (!end->isOver()) end->holds(source->subscribe(end));
}

// --- Clocks and frames

Stream<int64_t> timer(double seconds, Clock clock) { return Stream<int64_t>(raw::timer(seconds, -1, clock)); }
Stream<int64_t> interval(double first, double seconds, Clock clock) {
    // A negative interval would mean a single beat to raw::timer. Raised to 0, it sends one number
    // per tick instead.
    return Stream<int64_t>(raw::timer(first, std::max(seconds, 0.0), clock));
}
Stream<Unit> unit() { return Stream<Unit>::value({}); }
Stream<Unit> oneFrame() { return Stream<Unit>(raw::frames(int(Scheduler::Beat::Routines), true)); }
Stream<Unit> frameEnd() { return Stream<Unit>(raw::frames(int(Scheduler::Beat::End), true)); }
Stream<Unit> everyUpdate() { return Stream<Unit>(raw::frames(int(Scheduler::Beat::Routines), false)); }
Stream<Unit> everyLateUpdate() { return Stream<Unit>(raw::frames(int(Scheduler::Beat::Late), false)); }
Stream<Unit> updates(Component& component) { return Stream<Unit>(raw::updates(&component)); }
Stream<Unit> untilTrue(std::function<bool()> test) {
    // The test first runs in the frame after the subscription, because everyUpdate leaves out the
    // current one.
    return everyUpdate().where([test = std::move(test)](const Unit&) { return test(); }).first();
}
Stream<Unit> onDestroyed(const Target& target) { return Stream<Unit>(raw::onDestroyed(const_cast<Target*>(&target))); }

Stream<int> range(int first, int count) {
    return Stream<int>::create([=](Observer<int> observer) {
        // Runs inside subscribe and looks for the end before each number, so taking 3 out of a
        // million stops after the third. A count of 0 or less only completes.
        for (int i = 0; i < count && !observer.isDisposed(); ++i) observer.next(first + i);
        observer.complete();
        return Subscription();
    });
}

}
