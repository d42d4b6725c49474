/*
 * Subscribes to streams, drives them by hand or by frames, and compares what arrives with a line
 * of text. The fixture's tell() subscribes and notes values, "end" or "error" in the shared calls;
 * taken() gives the notes joined by spaces and empties them, so a check sees just what came since
 * the one before. The broader tests are tables run through one loop. Clocks of streams move on
 * with world.frame(), which makes timed results exact. One test counts the owners of a shared
 * pointer to prove that nothing keeps a stream's handlers.
 */
#include "engine/Stream.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "tests/Errors.h"
#include "tests/engine/Calls.h"
#include <unistd.h>

using namespace engine;
using StreamTest = CallsTest;

namespace {

// Its holder has to dispose what it holds when the component is destroyed, without any code here
// that asks for it.
struct Owner : Component {
    Serial holder;
};

// Sends everything while subscribe is still running, and notes "gone" when its subscription is
// disposed. The loop doesn't look whether anyone still listens, so first() on {1, 2} has to drop
// the 2 itself and still release the source: "1 end gone".
Stream<int> listOf(std::vector<int> values) {
    return Stream<int>::create([values](Observer<int> o) {
        for (int v : values) o.next(v);
        o.complete();
        return Subscription::onDispose([] { calls.push_back("gone"); });
    });
}

}

// The rows end inside tell(), so no frame is needed. The texts also fix the order of side effects:
// in the zip row "gone" comes before "14" because the list has run out before the range delivers.
// Zip must keep 1, 2 and 3 until 4 and 5 arrive, and the 3 without a partner is dropped.
TEST_F(StreamTest, OperatorsOnListsThatDeliverAtOnce) {
    auto even = [](const int& v) { return v % 2 == 0; };
    auto small = [](const int& v) { return v < 3; };
    struct Case {
        const char* what;
        Stream<int> stream;
        const char* expected;
    } cases[] = {
        {"map", range(1, 3).map([](int v) { return v * 10; }), "10 20 30 end"},
        {"where", range(1, 4).where(even), "2 4 end"},
        {"first", listOf({1, 2}).first(), "1 end gone"},
        {"first of nothing", Stream<int>::empty().first(), "end"},
        {"takeWhile", range(1, 5).takeWhile(small), "1 2 end"},
        {"takeWhile, last too", range(1, 5).takeWhile(small, true), "1 2 3 end"},
        {"flatMap", range(1, 3).flatMap([](int v) { return range(v * 10, v); }), "10 20 21 30 31 32 end"},
        {"then", range(1, 3).then([](const int* last) { return Stream<int>::value(*last * 100); }), "300 end"},
        {"concat", concat<int>({range(1, 2), range(5, 1)}), "1 2 5 end"},
        {"merge", merge<int>({range(1, 2), range(5, 1)}), "1 2 5 end"},
        {"distinct", listOf({1, 1, 2, 2, 1}).distinct(), "1 2 1 end gone"},
        {"an operator's error is the stream's",
         range(1, 3).map([](int v) { return v == 2 ? throw std::runtime_error("x") : v; }), "1 error"},
        {"catch", Stream<int>::error(std::runtime_error("x")).catchError([](auto) { return range(7, 1); }), "7 end"},
        {"finally", range(1, 1).finally([] { calls.push_back("finally"); }), "1 end finally"},
        {"whenAll", whenAll<int>({range(1, 2), Stream<int>::empty(), range(5, 1)}).map([](const std::vector<int>& w) {
             // The last value of each counts: 2 from the range, a default 0 for the stream without
             // values, and 5, so 2 * 100 + 0 * 10 + 5 = 205.
             return w[0] * 100 + w[1] * 10 + w[2];
         }),
         "205 end"},
        {"whenAll of none",
         whenAll(std::vector<Stream<int>>{}).map([](const std::vector<int>& w) { return int(w.size()); }), "0 end"},
        {"race", race<int>({Stream<int>::never(), range(1, 2), range(5, 2)}), "1 2 end"},
        {"zip",
         listOf({1, 2, 3}).zip(range(4, 2)).map([](const std::pair<int, int>& p) { return p.first * 10 + p.second; }),
         "gone 14 25 end"},
        {"combineLatest", combineLatest(range(1, 2), range(4, 2)).map([](const std::tuple<int, int>& t) {
             // The first range has finished before the second starts, so its 1 is never paired:
             // the latest value is 2 when 4 and 5 come, which gives 24 and 25.
             return std::get<0>(t) * 10 + std::get<1>(t);
         }),
         "24 25 end"},
        {"share", range(1, 2).share(), "1 2 end"},
    };
    for (auto& c : cases) {
        tell(c.stream);
        EXPECT_EQ(taken(), c.expected) << c.what;
    }
}

TEST_F(StreamTest, ClocksAndFrames) {
    struct Case {
        const char* what;
        // A function and not a stream, so that a row's stream is made after the loop below has
        // lined up the frame number.
        std::function<Stream<int>()> stream;
        std::vector<std::string> frames; // what each frame of 1/4 s brings
    } cases[] = {
        {"timer 0", [] { return timer(0).map([](int64_t v) { return int(v); }); }, {"0 end"}},
        {"timer", [] { return timer(0.5).map([](int64_t v) { return int(v); }); }, {"", "0 end"}},
        {"interval",
         [] { return interval(0.25, 0.5).map([](int64_t v) { return int(v); }).take(2); },
         {"0", "", "1 end"}},
        {"everyUpdate", [] { return everyUpdate().map([](Unit) { return 1; }).take(2); }, {"1", "1 end"}},
        {"delay", [] { return range(1, 2).delay(0.5); }, {"", "1 2 end"}},
        {"delayFrames 0", [] { return range(1, 2).delayFrames(0); }, {"1 2 end"}},
        {"onePerFrame", [] { return range(1, 2).onePerFrame(); }, {"1", "2 end"}},
        {"timeout", [] { return Stream<int>::never().timeout(0.5); }, {"", "error"}},
        {"debounce", [] { return range(1, 3).concat(Stream<int>::never()).debounce(0.5); }, {"", "3"}},
        {"throttleFirst",
         [] { return everyUpdate().map([](Unit) { return int(Time::frame() % 2); }).throttleFirstFrames(2).take(2); },
         {"0", "", "0 end"}},
    };
    for (auto& c : cases) {
        while (Time::frame() % 2 == 0) world.frame(0.25);
        Subscription s = tell(c.stream());
        // Subscribing alone delivers nothing, not even for timer(0) or delayFrames(0): the
        // earliest moment is the next frame.
        EXPECT_EQ(taken(), "") << c.what;
        for (size_t i = 0; i < c.frames.size(); ++i) {
            // A quarter of a second is exact in binary, so 0.5 s is reached in the second frame
            // and never missed by a rounding error.
            world.frame(0.25);
            EXPECT_EQ(taken(), c.frames[i]) << c.what << ", frame " << i + 1;
        }
        // The debounce row hangs on a stream that never ends and would otherwise still be counted
        // below.
        s.dispose();
    }
    // One more frame before counting, for what is cleared away only as a frame runs.
    world.frame();
    EXPECT_EQ(world.counts().streams, 0u);
}

// What a stream holds goes when it has ended, is disposed, or when its source has let go of it.
TEST_F(StreamTest, NothingIsLeftOfAStream) {
    struct Case {
        const char* what;
        // Wraps the source in one operator. Several rows use the source twice or more, so one
        // subscription can reach it repeatedly, also later on.
        std::function<Stream<int>(Stream<int>)> shape;
    } cases[] = {
        {"plain", [](Stream<int> s) { return s; }},
        {"map", [](Stream<int> s) { return s.map([](int v) { return v; }); }},
        {"flatMap", [](Stream<int> s) { return s.flatMap([=](int) { return s; }); }},
        {"then", [](Stream<int> s) { return s.then([=] { return s; }); }},
        {"concat", [](Stream<int> s) { return concat<int>({s, s}); }},
        {"merge", [](Stream<int> s) { return merge<int>({s, s}); }},
        {"race", [](Stream<int> s) { return race<int>({s, s}); }},
        {"whenAll", [](Stream<int> s) { return whenAll<int>({s, s}).map([](auto&) { return 0; }); }},
        {"combineLatest", [](Stream<int> s) { return combineLatest(s, s).map([](auto&) { return 0; }); }},
        {"zip", [](Stream<int> s) { return s.zip(s).map([](auto&) { return 0; }); }},
        {"delay", [](Stream<int> s) { return s.delay(0.1); }},
        {"delayFrames", [](Stream<int> s) { return s.delayFrames(1); }},
        {"onePerFrame", [](Stream<int> s) { return s.onePerFrame(); }},
        {"timeout", [](Stream<int> s) { return s.timeout(0.1); }},
        {"debounce", [](Stream<int> s) { return s.debounce(0.1); }},
        {"share", [](Stream<int> s) { return s.share(); }},
        {"catch", [](Stream<int> s) { return s.catchError([=](auto) { return s; }); }},
        {"finally", [](Stream<int> s) { return s.finally([] {}); }},
        {"observeOnMain", [](Stream<int> s) { return s.observeOnMain(); }},
        {"subscribeOnMain", [](Stream<int> s) { return s.subscribeOnMain(); }},
    };
    using Way = void (*)(Observer<int>&, const Subscription&);
    // How the source behaves towards an observer it was given. The observer comes by reference
    // because "forgotten" means overwriting the source's own copy, without any complete() or
    // fail().
    const std::pair<const char*, Way> ways[] = {
        {"forgotten", [](Observer<int>& o, const Subscription&) { o = {}; }},
        {"disposed", [](Observer<int>&, const Subscription& s) { s.dispose(); }},
        {"completed", [](Observer<int>& o, const Subscription&) { o.next(1), o.complete(); }},
        {"failed", [](Observer<int>& o, const Subscription&) { o.next(1), o.fail(std::runtime_error("x")); }},
        {"forgotten after a value", [](Observer<int>& o, const Subscription&) { o.next(1), o = {}; }},
    };
    for (auto& c : cases) {
        for (auto& [how, end] : ways) {
            // The three handlers each hold a copy. The count can only return to 1 when the
            // handlers and everything that kept them are gone.
            auto held = std::make_shared<int>(0);
            std::vector<Observer<int>> observers;
            // Keeps each observer it is given and does nothing more, so the loop below decides
            // when and how the source ends.
            Subscription subscription = c.shape(Stream<int>::create([&](Observer<int> o) {
                                             observers.push_back(o);
                                             return Subscription();
                                         })).subscribe([held](int) {}, [held](std::exception_ptr) {}, [held] {});
            // Lets streams that subscribe through the main thread's queue reach their source
            // before the loop looks at the observers.
            world.frame();
            // Goes by index and asks for the size each time: ending one observer can subscribe to
            // the source again, as concat does after a completion, and the new observer is
            // appended while the loop runs.
            for (size_t i = 0; i < observers.size(); ++i) {
                // Taken out of the vector first. A reference into it would dangle if the vector
                // grew during the call, and a copy left there would keep alive what "forgotten" is
                // meant to let go.
                Observer<int> one = std::exchange(observers[i], {});
                end(one, subscription);
            }
            // Time for delayed values, ends and timeouts that are still on their way.
            world.frames(10);
            // Observers added during those frames were ended by nobody; for them this is the
            // source letting go.
            observers.clear();
            // The subscription variable still exists here, so a handle alone must not keep the
            // handlers either.
            EXPECT_EQ(held.use_count(), 1) << c.what << " " << how;
        }
    }
}

TEST_F(StreamTest, SubjectsAndHolders) {
    Subject<int> plain;
    // Nobody listens yet and a subject keeps nothing, so the 1 is lost; the 3 comes after the
    // disposal. Only the 2 arrives.
    plain.next(1);
    Subscription a = tell(plain.stream());
    plain.next(2);
    a.dispose();
    plain.next(3);
    EXPECT_EQ(taken(), "2");
    EXPECT_FALSE(plain.hasObservers());

    Reactive<int> value(5);
    // Sets the value from within its own handler. The 7 goes out completely, to a and b, before
    // the round for 6 goes on, and b is then spared the outdated 6: "a6 a7 b7".
    value.subscribe([&](const int& v) {
        calls.push_back("a" + std::to_string(v));
        if (v == 6) value = 7;
    });
    value.subscribe([](const int& v) { calls.push_back("b" + std::to_string(v)); });
    // Equal to the present value, so nobody is told.
    value = 5;
    value = 6;
    EXPECT_EQ(taken(), "a5 b5 a6 a7 b7");

    Reactive<int> other;
    // Assigning one holder to another copies the value and doesn't tie them together: 10 in the
    // second leaves 9 in the first, whose handlers stay silent.
    other = value = 9;
    taken();
    other = 10;
    EXPECT_EQ(value.value(), 9);
    EXPECT_EQ(taken(), "");

    value.complete();
    // Still stored after complete(), but told to nobody; the empty text after the next block
    // covers this too.
    value = 8;
    EXPECT_EQ(value.value(), 8);
    Subject<int> dropped;
    tell(dropped.stream());
    // Disposing ends a subject without "end", both for those who listen and for those who come
    // later.
    dropped.dispose();
    tell(dropped.stream());
    EXPECT_EQ(taken(), "");

    // Holds back what it gets until complete(), then delivers the last value alone. Whoever comes
    // afterwards gets the same, hence "2 end" twice.
    OneShotSubject<int> once;
    tell(once.stream());
    once.next(1);
    once.next(2);
    EXPECT_EQ(taken(), "");
    once.complete();
    tell(once.stream());
    EXPECT_EQ(taken(), "2 end 2 end");

    // Bound to an object: silent when it is destroyed. A component's holder: emptied with it.
    auto* owner = Object::create("o")->add<Owner>();
    tell(plain.stream().bindTo(*owner));
    owner->holder = tell(plain.stream());
    plain.next(4);
    EXPECT_EQ(taken(), "4 4");
    // Neither tie cares whether the object is active, only whether it exists.
    owner->object()->setActive(false);
    plain.next(5);
    EXPECT_EQ(taken(), "5 5");
    destroyNow(owner->object());
    plain.next(6);
    EXPECT_EQ(taken(), "");
    EXPECT_FALSE(plain.hasObservers());

    // Only while its object is active; ends with it.
    auto* ticking = Object::create("t")->add<Owner>();
    tell(updates(*ticking).map([](Unit) { return 1; }));
    world.frame();
    ticking->object()->setActive(false);
    world.frame();
    EXPECT_EQ(taken(), "1");
    destroyNow(ticking->object());
    EXPECT_EQ(taken(), "end");

    // A holder may be emptied from within, by the last function that its stream keeps.
    Serial within;
    // Long enough to live on the heap in the usual standard libraries, so reading it after the
    // function has been freed would not go unnoticed by a memory checker.
    const std::string kept = "what the function has captured";
    // Emptying the holder disposes the stream whose function is just running, and the function
    // then reads its capture. The function must therefore outlive its own call.
    within = plain.stream().map([&within, kept](int) { return within = nullptr, kept.size(); }).subscribe();
    plain.next(1);
    within = plain.subscribe([&within, kept](int) {
        within = nullptr;
        calls.push_back(kept);
    });
    plain.next(2);
    plain.next(3);
    EXPECT_EQ(taken(), kept);

    // An error of a handler ends nothing but its call.
    expectError("numbers: std::runtime_error: broken on purpose");
    // The handler throws at 1 and still gets 2. The error is reported under the name given to the
    // stream.
    range(1, 2).named("numbers").subscribe([](int v) {
        calls.push_back(std::to_string(v));
        if (v == 1) throw std::runtime_error("broken on purpose");
    });
    EXPECT_EQ(taken(), "1 2");

    Serial slot;
    // This stream has ended before track() returns, so the slot must not be left holding it.
    track(slot, Stream<int>::value(1));
    EXPECT_TRUE(slot.empty());
    track(slot, Stream<int>::never());
    EXPECT_FALSE(slot.empty());
}

TEST_F(StreamTest, ErrorsWithoutAHandlerNameTheirSource) {
    expectError("the picture");
    Stream<int>::error(std::runtime_error("torn")).named("the picture").subscribe();
}

TEST_F(StreamTest, ThePoolAnswersOnTheMainThread) {
    bool onMain = false;
    int result = 0;
    // The work yields 2 away from the main thread and 1 on it. Both differ from 0, which the loop
    // takes as "no answer yet".
    Stream<int>::onPool([] { return Dispatcher::isMainThread() ? 1 : 2; }).subscribe([&](const int& v) {
        result = v;
        onMain = Dispatcher::isMainThread();
    });
    // Gives the pool about ten seconds at least before failing. The answer is delivered within
    // world.frame() on this thread, so plain variables suffice.
    for (int i = 0; i < 10'000 && !result; ++i) {
        EXPECT_EQ(result, 0);
        usleep(1000);
        world.frame();
    }
    EXPECT_EQ(result, 2);
    EXPECT_TRUE(onMain);
}
