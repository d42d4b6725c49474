/*
 * Runs coroutines in both ways they can be driven: started on a component, where world.frame moves
 * them on, or stepped by hand. Waiter holds many of the routines; they write to calls what they
 * reach, and taken returns that text and empties it, so a check sees what happened since the one
 * before. The tests go through ends and errors, the length of waits, values passed between
 * routines and streams, sweeping, and routines that outlive their object.
 */
#include "engine/Routine.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "tests/Errors.h"
#include "tests/engine/Calls.h"

using namespace engine;
using RoutineTest = CallsTest;

namespace {

struct Waiter : Component {
    // Notes each number before it waits, so starting count(2) writes 0 at once; the yielded value
    // is a stop of its own before end.
    Routine count(int frames) {
        for (int i = 0; i < frames; ++i) {
            calls.push_back(std::to_string(i));
            co_await nextFrame();
        }
        co_yield frames;
        calls.push_back("end");
    }
    Routine outer() {
        co_await count(2);
        calls.push_back("outer");
        co_await until([] { return true; });
        calls.push_back("still");
        co_await seconds(0.05);
        calls.push_back("later");
    }
    Routine fails() {
        co_await nextFrame();
        throw std::runtime_error("broken on purpose");
    }
    Routine awaits(Run run) {
        co_await run;
        calls.push_back("heard");
    }
    Routine tests(std::function<bool()> test) {
        co_await frameThenUntil(test);
        calls.push_back("passed");
    }
    // f may stop the routine from within its own step. The code still runs on to the next
    // co_await, so called is written and never is not.
    Routine callsThenWaits(std::function<void()> f) {
        co_await nextFrame();
        f();
        calls.push_back("called");
        co_await until([] { return true; });
        calls.push_back("never");
    }
    Routine waits(Wait wait) { co_await wait; }
    Routine forStream(Stream<int> stream) {
        try {
            co_await stream;
            calls.push_back("over");
        } catch (const std::exception& e) {
            calls.push_back(e.what());
        }
    }
    // An awaited stream gives its last value, or an empty string if it had none: one and two give
    // <two>, an empty stream gives <>.
    RoutineOf<std::string> answers(Stream<std::string> stream) {
        const std::string text = "<" + co_await stream + ">";
        co_await nextFrame();
        if (text == "<throw>") throw std::runtime_error("no answer");
        co_return text;
    }
    Routine asks(Stream<std::string> first, Stream<std::string> second) {
        try {
            calls.push_back(co_await answers(first) + co_await answers(second.delay(0.05)));
        } catch (const std::exception& e) {
            calls.push_back(e.what());
        }
    }
    // run() hands an error over as a missing value instead of throwing it here.
    Routine readsErrors(Stream<std::string> stream) { calls.push_back((co_await stream.run()).value_or("none")); }
    // By the time it asks, its object may be destroyed; it must then still get its name, and no
    // parent.
    Routine tellsItsName() {
        co_await nextFrame();
        co_await nextFrame();
        calls.push_back(name() + (isActiveAndEnabled() || transform()->parent() ? " lives" : " gone"));
    }
    // Destroys its own object in mid-step; like a stop, that takes effect at the next wait.
    Routine dropsItself() {
        co_await nextFrame();
        destroyNow(object());
        calls.push_back("runs on");
        co_await until([] { return true; });
        calls.push_back("never");
    }
};

}

TEST_F(RoutineTest, RoutinesOfComponents) {
    auto* w = Object::create("w")->add<Waiter>();
    engine::Run run = w->start(w->outer());
    EXPECT_EQ(taken(), "0");
    world.frame();
    EXPECT_EQ(taken(), "1");
    // Disabling the component doesn't hold its routines up; deactivating the object, as below,
    // ends them.
    w->setEnabled(false);
    world.frames(2);
    EXPECT_EQ(taken(), "end outer still");
    world.frames(2);
    EXPECT_EQ(taken(), "");
    EXPECT_TRUE(run.isRunning());
    world.frames(2);
    EXPECT_EQ(taken(), "later");
    EXPECT_FALSE(run.isRunning());

    run = w->start(w->count(100));
    w->object()->setActive(false);
    EXPECT_TRUE(run.isDone());
    expectError("can't start on an inactive object");
    EXPECT_TRUE(w->start(w->count(1)).isDone());
}

TEST_F(RoutineTest, RoutinesEndInManyWays) {
    engine::Run run;
    const auto broken = []() -> bool { throw std::runtime_error("broken on purpose"); };
    struct Case {
        const char* what;
        std::function<Routine(Waiter*)> routine;
        bool fails;
        const char* expected; // who awaits it hears of its end, but not of its being stopped
    } cases[] = {
        {"an error", [](Waiter* w) { return w->fails(); }, true, "heard"},
        {"an error of its test", [&](Waiter* w) { return w->tests(broken); }, true, "heard"},
        {"stopped in its own step", [&](Waiter* w) { return w->callsThenWaits([&] { run.stop(); }); }, false, "called"},
        {"stopped by its own test", [&](Waiter* w) { return w->tests([&] { return run.stop(), true; }); }, false, ""},
        {"deactivated by its own test",
         [](Waiter* w) { return w->tests([w] { return w->object()->setActive(false), true; }); }, false, ""},
        {"its object destroyed by its own test",
         [](Waiter* w) { return w->tests([w] { return destroyNow(w->object()), true; }); }, false, ""},
        {"in time", [](Waiter* w) { return w->tests([] { return Time::frame() > 0; }); }, false, "passed heard"},
    };
    for (auto& c : cases) {
        Waiter *w = Object::create("w")->add<Waiter>(), *other = Object::create("other")->add<Waiter>();
        if (c.fails) expectError("a routine of (anonymous namespace).Waiter: std::runtime_error: broken on purpose");
        // Two cases stop the run through this variable, so it must be set before the first frame
        // calls them.
        run = w->start(c.routine(w));
        // Waits on an object of its own, so that the end of w doesn't take it along.
        other->start(other->awaits(run));
        world.frames(3);
        EXPECT_TRUE(run.isDone()) << c.what;
        EXPECT_EQ(bool(run.error()), c.fails) << c.what;
        EXPECT_EQ(taken(), c.expected) << c.what;
        // Who awaits a stopped run isn't woken, so the waiting routine goes with its object before
        // the count.
        destroyNow(other->object());
        world.frame();
        EXPECT_EQ(world.counts().routines, 0u) << c.what;
    }
}

TEST_F(RoutineTest, WaitsCountTheirOwnTime) {
    struct Case {
        const char* what;
        std::function<Routine(Waiter*)> routine;
        float scale;
        int frames; // after which it is over, started between two frames of 1/60 s; 0: not before the clock runs on
        int steps = frames; // the same where somebody steps it once a frame
    } cases[] = {
        {"nextFrame", [](Waiter* w) { return w->waits(nextFrame()); }, 1, 1},
        {"nextFrame, paused", [](Waiter* w) { return w->waits(nextFrame()); }, 0, 1},
        {"endOfFrame", [](Waiter* w) { return w->waits(endOfFrame()); }, 1, 1},
        {"nextFixedStep", [](Waiter* w) { return w->waits(nextFixedStep()); }, 1, 1},
        {"nextFixedStep, paused", [](Waiter* w) { return w->waits(nextFixedStep()); }, 0, 0, 1},
        {"no seconds", [](Waiter* w) { return w->waits(seconds(0)); }, 1, 1},
        {"seconds", [](Waiter* w) { return w->waits(seconds(0.5)); }, 1, 30},
        {"seconds at half speed", [](Waiter* w) { return w->waits(seconds(0.5)); }, 0.5f, 60},
        {"seconds, paused", [](Waiter* w) { return w->waits(seconds(0.5)); }, 0, 0},
        {"realSeconds, paused", [](Waiter* w) { return w->waits(realSeconds(0.5)); }, 0, 30},
        {"frameThenUntil", [](Waiter* w) { return w->tests([] { return true; }); }, 1, 1},
    };
    // Sums of many small steps carry rounding errors; 0.5 s must still take exactly 30 frames.
    world.frames(100003); // half an hour: the clocks are sums by now
    for (auto& c : cases) {
        Time::setTimeScale(c.scale);
        auto* w = Object::create("w")->add<Waiter>();
        const int64_t start = Time::frame();
        engine::Run run = w->start(c.routine(w));
        while (run.isRunning() && Time::frame() < start + 100) world.frame();
        // A wait still running at the limit of 100 frames counts as 0, which is what the table
        // holds for paused clocks.
        EXPECT_EQ(run.isRunning() ? 0 : Time::frame() - start, c.frames) << c.what;
        Routine byHand = c.routine(w);
        int steps = 0;
        // The step comes first and the frame after it, so this counts the steps that left the
        // routine waiting; 100 % 100 turns one that never ended into 0.
        for (; steps < 100 && byHand.step(); ++steps) world.frame();
        EXPECT_EQ(steps % 100, c.steps) << c.what << ", by hand";
        Time::setTimeScale(1);
        // With the clock running again, the paused waits of 0.5 s need 30 of these frames.
        world.frames(40);
        EXPECT_TRUE(run.isDone()) << c.what;
    }
}

TEST_F(RoutineTest, WaitsGiveTheirValues) {
    auto* w = Object::create("w")->add<Waiter>();
    using Texts = Stream<std::string>;
    // Thrown at the co_await inside answers, it passes through to the catch in asks, as does an
    // error that answers throws itself.
    const auto broken = Texts::error(std::make_exception_ptr(std::runtime_error("broken")));
    struct {
        Texts first, second;
        const char* expected;
    } cases[] = {
        {Texts::value("one").concat(Texts::value("two")).delay(0.05), Texts::value("three"), "<two><three>"},
        {Texts::empty(), Texts::value("throw"), "no answer"},
        {Texts::empty(), Texts::empty(), "<><>"},
        {Texts::value("one"), broken, "broken"},
    };
    for (auto& c : cases) {
        w->start(w->asks(c.first, c.second));
        world.frames(20);
        EXPECT_EQ(taken(), c.expected);
    }
    w->start(w->readsErrors(Texts::value("one")));
    w->start(w->readsErrors(broken));
    world.frames(2);
    EXPECT_EQ(taken(), "one none");
}

TEST_F(RoutineTest, StreamRoutinesThatWaitForGoodAreSwept) {
    struct Loader {
        static Routine load(Observer<int>, CancelFlag, Stream<int> other) {
            struct Guard {
                // Runs when the routine's frame is freed, at its end or by a sweep; freed without
                // went on before it means swept.
                ~Guard() { calls.push_back("freed"); }
            } guard;
            co_await other;
            calls.push_back("went on");
        }
    };
    auto start = [](Stream<int> other) {
        return Stream<int>::fromRoutine([=](Observer<int> o, CancelFlag c) { return Loader::load(o, c, other); })
            .subscribe();
    };
    Subject<int> alive, disposed;
    std::optional<Observer<int>> kept;
    // Four routines that wait: on a subject that can still answer, on one disposed below, on a
    // timer, and on an observer kept in a variable.
    start(alive.stream());
    start(disposed.stream());
    start(range(1, 1).delay(0.1));
    start(Stream<int>::create([&](Observer<int> o) {
        kept = o;
        return Subscription();
    }));
    disposed.dispose();
    world.frame();
    // The disposed subject can't answer any more, so one freed is expected. The other three must
    // be spared: something can still end their wait.
    Dispatcher::sweep();
    EXPECT_EQ(taken(), "freed");
    kept.reset();
    Dispatcher::sweep();
    EXPECT_EQ(taken(), "freed");
    // The delay of 0.1 s is six frames, so the third routine ends by itself here.
    world.frames(10);
    EXPECT_EQ(taken(), "went on freed");
    alive.complete();
    world.frame();
    EXPECT_EQ(taken(), "went on freed");
}

TEST_F(RoutineTest, ARoutineMayOutliveItsObject) {
    auto* w = Object::create("w")->add<Waiter>();
    w->start(w->dropsItself());
    world.frames(3);
    EXPECT_EQ(taken(), "runs on");
    EXPECT_EQ(world.counts().routines, 0u);

    w = Object::create("w")->add<Waiter>();
    // Started through a stream and not on w, so destroying w's object doesn't stop it.
    Stream<int>::fromRoutine([w](Observer<int>, CancelFlag) { return w->tellsItsName(); }).subscribe();
    destroyNow(Object::create("parent")); // whose memory is used again
    destroyNow(w->object());
    world.frames(3);
    EXPECT_EQ(taken(), "w gone");
}

TEST_F(RoutineTest, RoutinesByHand) {
    auto* w = Object::create("w")->add<Waiter>();
    Routine r = w->outer();
    EXPECT_EQ(taken(), "");
    int steps = 0;
    // The frame after each step lets the clock run, without which seconds would never be over.
    for (; r.step(); world.frame()) ++steps;
    EXPECT_EQ(steps, 7); // two frames, a value, `until`, and three frames of `seconds`
    EXPECT_EQ(taken(), "0 1 end outer still later");
    EXPECT_FALSE(r.step());

    bool isThere = false;
    Subject<int> answer;
    Routine untilThere = w->tests([&] { return isThere; }), untilAnswered = w->forStream(answer.stream());
    // Both steps return true while waiting, so && doesn't skip the second; the || below reaches
    // its second step because the first returns false.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(untilThere.step() && untilAnswered.step());
    EXPECT_EQ(taken(), "");
    isThere = true;
    answer.complete();
    EXPECT_FALSE(untilThere.step() || untilAnswered.step());
    EXPECT_EQ(taken(), "passed over");

    Routine c = w->count(1);
    c.step();
    c.step();
    ASSERT_TRUE(c.value<int>());
    EXPECT_EQ(*c.value<int>(), 1);
    taken();
    w->start(std::move(c)); // the engine goes on with it at once
    EXPECT_EQ(taken(), "end");
    Routine f = w->fails();
    // The first step just reaches the wait; the error comes out of the second.
    f.step();
    EXPECT_THROW(f.step(), std::runtime_error);
    Routine t = w->tests([]() -> bool { throw std::runtime_error("its test"); });
    t.step();
    EXPECT_THROW(t.step(), std::runtime_error);
    EXPECT_FALSE(t.step());
}

TEST_F(RoutineTest, OnlyFramesAreLeftOutOnTheWayToTheEnd) {
    auto* w = Object::create("Waiter")->add<Waiter>();
    Routine short_ = w->count(2);
    short_.drain();
    EXPECT_EQ(taken(), "0 1 end");
    Routine long_ = w->outer();
    // Time can't be skipped like a frame: drain passes the frames, the value and the true test,
    // and throws at seconds.
    EXPECT_THROW(long_.drain(), std::logic_error);
    EXPECT_EQ(taken(), "0 1 end outer still");
}

TEST_F(RoutineTest, RoutinesAndStreamsWaitForEachOther) {
    auto* w = Object::create("w")->add<Waiter>();
    Subject<int> s;
    w->start(w->forStream(s.stream()));
    w->start(w->forStream(s.stream().map([](int) -> int { throw std::runtime_error("wrong"); })));
    world.frame();
    s.next(1);
    s.complete();
    // The map fails on next(1), before complete, yet wrong comes second: the error is taken up in
    // this frame, not inside next.
    world.frame();
    EXPECT_EQ(taken(), "over wrong");

    struct Loader {
        static Routine load(Observer<int> o, CancelFlag cancel) {
            for (int i = 0; i < 3; ++i) {
                co_await nextFrame();
                // Cancelling just raises the flag; the routine has to look at it after each wait
                // and leave by itself.
                if (cancel) {
                    calls.push_back("cancelled");
                    co_return;
                }
                o.next(i);
            }
            o.complete();
        }
    };
    tell(Stream<int>::fromRoutine(Loader::load));
    world.frames(4);
    EXPECT_EQ(taken(), "0 1 2 end");
    Subscription sub = tell(Stream<int>::fromRoutine(Loader::load));
    world.frames(2);
    sub.dispose();
    world.frames(2);
    EXPECT_EQ(taken(), "0 1 cancelled");
    EXPECT_EQ(world.counts().routines, 0u);

    // An error is reported, not sent, and disposes.
    struct Broken {
        static Routine load(Observer<int> o, CancelFlag) {
            o.next(1);
            co_await nextFrame();
            throw std::runtime_error("broken on purpose");
        }
    };
    expectError("a stream's routine: std::runtime_error: broken on purpose");
    // finally must run although neither end nor error reaches the subscriber, hence no words but
    // these two.
    tell(Stream<int>::fromRoutine(Broken::load).finally([] { calls.push_back("finally"); }));
    world.frames(2);
    EXPECT_EQ(taken(), "1 finally");

    CancelFlag own; // ends the routine, not the stream, and can be used again
    // Disposing cancels the routine but leaves the caller's flag alone.
    tell(Stream<int>::fromRoutine(Loader::load, own)).dispose();
    EXPECT_FALSE(own.isCancelled());
    world.frames(2);
    for (int i = 0; i < 2; ++i) {
        // Clears the cancel of the round before; otherwise the second routine would leave without
        // sending 0.
        own.reset();
        tell(Stream<int>::fromRoutine(Loader::load, own));
        world.frames(1);
        own.cancel();
        world.frames(1);
    }
    EXPECT_EQ(taken(), "cancelled 0 cancelled 0 cancelled");
}
