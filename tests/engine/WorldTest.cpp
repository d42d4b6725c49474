#include "engine/World.h"
#include "engine/RectTransform.h"
#include "engine/Scheduler.h"
#include "engine/Stream.h"
#include "engine/Time.h"
#include "tests/Errors.h"
#include <gtest/gtest.h>
#include <unistd.h>

using namespace engine;

namespace {

std::vector<std::string> calls;
std::string taken() {
    std::string all;
    for (auto& c : std::exchange(calls, {})) all += (all.empty() ? "" : " ") + c;
    return all;
}

struct Teller : Component {
    std::function<void()> onCreated, onEnabled, onDisabled, onDestroyed, onStarted, onUpdate;
    void say(const char* what) { calls.push_back(name() + "." + what); }
    static void run(std::function<void()>& f) {
        if (f) f();
    }
    void created() override { say("created"), run(onCreated); }
    void enabled() override { say("enabled"), run(onEnabled); }
    void started() override { say("started"), run(onStarted); }
    void eachUpdate() override { say("update"), run(onUpdate); }
    void eachLateUpdate() override { say("late"); }
    void disabled() override { say("disabled"), run(onDisabled); }
    void destroyed() override { say("destroyed"), run(onDestroyed); }
};

// Busy from its first moment to its last.
struct Busy : Component {
    Serial holder;
    void created() override {
        start(idle());
        holder = everyUpdate().subscribe();
        updates(*this).subscribe();
        everyLateUpdate().bindTo(*this).subscribe();
    }
    Routine idle() {
        for (;;) co_await nextFrame();
    }
};

struct Family : Component {
    void loaded() override { say("loaded"); }
    void created() override { say("created"); }
    void parentChanged() override { say("parentChanged"); }
    void childrenChanged() override { say("childrenChanged"); }
    void say(const char* what) {
        Transform* parent = transform()->parent();
        calls.push_back(name() + "." + what + "(" + (parent ? parent->name() : "") + ")");
    }
};

struct Holding : Component {
    Ref<Object> other;
    Ref<Teller> inner;
    std::vector<Ref<Transform>> list;
    int number = 5;
    Serial holder;
    void fields(Fields& f) override {
        f("other", other);
        f("inner", inner);
        f("list", list);
        f("number", number);
    }
};

class WorldTest : public testing::Test {
protected:
    void SetUp() override { calls.clear(); }
    World world;
};

Teller* inactive(const char* name, Transform* parent = nullptr) {
    Object* o = Object::create(name, parent);
    o->setActive(false);
    return o->add<Teller>();
}

}

TEST_F(WorldTest, RunsHooksParentsFirstAndInsideTheCall) {
    Teller* a = inactive("a");
    Object::create("b", a->transform())->add<Teller>();
    EXPECT_EQ(taken(), "");
    a->object()->setActive(true);
    EXPECT_EQ(taken(), "a.created b.created a.enabled b.enabled");
    world.frame();
    EXPECT_EQ(taken(), "a.started b.started a.update b.update a.late b.late");
    a->object()->setActive(false);
    a->object()->setActive(true);
    EXPECT_EQ(taken(), "a.disabled b.disabled a.enabled b.enabled");
    world.frame();
    EXPECT_EQ(taken(), "a.update b.update a.late b.late");
    Ref<Teller> ref = a;
    destroy(a->object());
    EXPECT_TRUE(ref);
    world.frame();
    EXPECT_EQ(taken(), "a.update b.update a.late b.late a.disabled b.disabled a.destroyed b.destroyed");
    EXPECT_FALSE(ref);
    EXPECT_THROW(ref->say("x"), NullReference);
}

TEST_F(WorldTest, HooksMaySwitchAndDestroyWhatIsBeingSwitched) {
    struct Case {
        const char* what;
        std::function<void(Teller& parent, Teller& child)> prepare;
        const char* expected;
    } cases[] = {
        {"created switches the child off",
         [](Teller& p, Teller& c) { p.onCreated = [&] { c.object()->setActive(false); }; }, "p.created p.enabled"},
        {"created switches itself off", [](Teller& p, Teller&) { p.onCreated = [&] { p.object()->setActive(false); }; },
         "p.created"},
        {"enabled disables its component", [](Teller& p, Teller&) { p.onEnabled = [&] { p.setEnabled(false); }; },
         "p.created c.created p.enabled p.disabled c.enabled"},
        {"created destroys the whole", [](Teller& p, Teller&) { p.onCreated = [&] { destroyNow(p.object()); }; },
         "p.created p.destroyed"},
        {"enabled destroys the child", [](Teller& p, Teller& c) { p.onEnabled = [&] { destroyNow(c.object()); }; },
         "p.created c.created p.enabled c.destroyed"},
        {"a hook that throws counts as run",
         [](Teller& p, Teller&) { p.onCreated = [] { throw std::runtime_error("broken on purpose"); }; },
         "p.created c.created p.enabled c.enabled"},
        {"created adds to its own object, which runs no other's hooks early",
         [](Teller& p, Teller& c) {
             p.object()->add<Teller>();
             p.onCreated = [&] { p.object()->add<Holding>(), c.setEnabled(false), c.setEnabled(true); };
         },
         "p.created p.created c.created p.enabled p.enabled c.enabled"},
    };
    expectError("broken on purpose");
    for (auto& c : cases) {
        Teller* p = inactive("p");
        Teller* child = Object::create("c", p->transform())->add<Teller>();
        c.prepare(*p, *child);
        p->object()->setActive(true);
        EXPECT_EQ(taken(), c.expected) << c.what;
        world.frame();
        taken();
    }
}

TEST_F(WorldTest, WhatHangsBelowAGoingObjectGoesToo) {
    Object* outside = Object::create("o");
    const World::Counts before = world.counts();
    Teller *p = inactive("p"), *live = inactive("live");
    Teller* c = Object::create("c", p->transform())->add<Teller>();
    for (Teller* t : {p, live}) t->object()->setActive(true);
    taken();
    p->onDisabled = [&] { c->transform()->setParent(outside->transform()); }; // too late to be saved
    p->onDestroyed = [&] {
        Object::create("new", p->transform())->add<Teller>();
        live->transform()->setParent(p->transform());
        c->object()->add<Teller>();
        destroyNow(c->object());
        destroyNow(c);
    };
    destroyNow(p->object());
    EXPECT_EQ(taken(), "p.disabled c.disabled p.destroyed live.disabled c.destroyed live.destroyed");
    EXPECT_THROW(Object::create("x", p->transform()), NullReference);
    EXPECT_EQ(world.counts().objects, before.objects);
    EXPECT_EQ(world.counts().components, before.components);
    EXPECT_EQ(outside->transform()->childCount(), 0);
    EXPECT_EQ(c->name(), "c"); // until the stack has unwound
}

TEST_F(WorldTest, FindsActiveObjectsInTheOrderOfTheTree) {
    Object *a = Object::create("a"), *b = Object::create("b");
    Object* inB = Object::create("x", b->transform());
    Object* deep = Object::create("x", Object::create("y", a->transform())->transform());
    Object* inA = Object::create("x", a->transform());
    for (Object* o : {inB, deep, inA, a}) o->add<Holding>();
    auto order = [] {
        std::string all;
        for (Holding* h : Object::findAll<Holding>())
            all += h->name() + (h->transform()->parent() ? h->transform()->parent()->name() : "") + " ";
        return all + (Object::find("x") ? Object::find("x")->parent()->name() : "-");
    };
    EXPECT_EQ(order(), "a xy xa xb y");
    inA->transform()->setFirst();
    EXPECT_EQ(order(), "a xa xy xb a");
    b->transform()->setFirst();
    EXPECT_EQ(order(), "xb a xa xy b");
    b->setActive(false);
    inA->setName("z");
    EXPECT_EQ(order(), "a za xy y");
    destroyNow(deep);
    EXPECT_EQ(order(), "a za -");
    b->setActive(true);
    EXPECT_EQ(order(), "xb a za b");
}

TEST_F(WorldTest, GoesOnAfterAnUpdateThatThrows) {
    expectError("Teller: std::runtime_error: broken on purpose");
    expectError("Teller: std::runtime_error: broken on purpose"); // in each frame
    for (const char* name : {"a", "b", "c"}) Object::create(name)->add<Teller>();
    Object::find("b")->get<Teller>()->onUpdate = [] { throw std::runtime_error("broken on purpose"); };
    world.frame();
    taken();
    world.frame();
    EXPECT_EQ(taken(), "a.update b.update c.update a.late b.late c.late");
}

TEST_F(WorldTest, CopiesPointIntoTheCopy) {
    Object* outside = Object::create("outside");
    Object* root = Object::create("root");
    auto* holding = root->add<Holding>();
    Object* child = Object::create("child", root->transform());
    child->transform()->setLocalPosition({1, 2, 3});
    holding->inner = child->add<Teller>();
    holding->other = outside;
    holding->list = {child->transform(), nullptr, outside->transform()};
    holding->number = 7;
    taken();

    Holding* copy = instantiate(holding, outside->transform());
    EXPECT_EQ(taken(), "child.created child.enabled");
    EXPECT_EQ(copy->object()->parent(), outside);
    EXPECT_EQ(copy->name(), "root");
    EXPECT_EQ(copy->number, 7);
    EXPECT_EQ(copy->other, outside);
    EXPECT_NE(copy->inner, holding->inner);
    EXPECT_EQ(copy->inner, copy->getInChildren<Teller>());
    EXPECT_EQ(copy->list[0], copy->inner->transform());
    EXPECT_FALSE(copy->list[1]);
    EXPECT_EQ(copy->list[2], outside->transform());
    EXPECT_EQ(copy->inner->transform()->position(), Vector3(1, 2, 3));
}

TEST_F(WorldTest, TemplatesRunNoHooksButTheirCopiesDo) {
    Object* made = nullptr;
    {
        World::MakingTemplates making;
        made = Object::create("t");
        made->add<Teller>();
    }
    world.frame();
    EXPECT_EQ(taken(), "");
    EXPECT_EQ(Object::find("t"), nullptr);
    Object* copy = instantiate(made);
    EXPECT_EQ(taken(), "t.created t.enabled");
    EXPECT_EQ(Object::find("t"), copy);
    destroyNow(made);
}

TEST_F(WorldTest, ScenesGoAndPersistentObjectsStay) {
    World::setSceneSource({[](const std::string&) { return true; },
                           [](const std::string& name) {
                               Object* root = Object::create(name);
                               Object::create("child", root->transform())->add<Teller>();
                               root->add<Teller>();
                               root->add<Busy>();
                           }});
    Object::create("kept")->keepOverScenes();
    World::loadScene("one");
    world.frame();
    EXPECT_EQ(taken(), "one.created child.created one.enabled child.enabled");
    Object::find("one")->get<Teller>()->onDestroyed = [] { Object::create("heir"); };
    World::loadScene("two");
    EXPECT_TRUE(Object::find("one"));
    world.frame();
    EXPECT_EQ(World::sceneName(), "two");
    EXPECT_TRUE(Object::find("two") && Object::find("kept") && Object::find("heir"));
    EXPECT_FALSE(Object::find("one"));
    World::loadScene("one");
    world.frame();
    world.frame();
    const World::Counts before = world.counts();
    EXPECT_EQ(before.routines, 1u);
    for (int i = 0; i < 100; ++i) {
        World::loadScene("one");
        world.frame();
    }
    world.frame();
    EXPECT_EQ(world.counts().objects, before.objects);
    EXPECT_EQ(world.counts().components, before.components);
    EXPECT_EQ(world.counts().routines, before.routines);
    EXPECT_EQ(world.counts().streams, before.streams);
}

TEST_F(WorldTest, ParentsAndChildrenHearOfEachOther) {
    Family *a = Object::create("a")->add<Family>(), *b = Object::create("b")->add<Family>();
    Family* x = Object::create("x", a->transform())->add<Family>();
    Object::create("y", x->transform())->add<Family>();
    taken();
    x->transform()->setChanged(false);
    x->transform()->setParent(b->transform());
    EXPECT_TRUE(x->transform()->changed());
    EXPECT_EQ(taken(), "a.childrenChanged() b.childrenChanged() x.parentChanged(b) y.parentChanged(x)");
    x->transform()->setParent(b->transform());
    x->transform()->setLast();
    EXPECT_EQ(taken(), "");

    b->transform()->setPosition({1, 2, 3});
    b->object()->setActive(false);
    Family* copy = instantiate(x, a->transform(), true);
    EXPECT_EQ(taken(), "x.loaded(a) y.loaded(x) a.childrenChanged() x.created(a) y.created(x)");
    EXPECT_EQ(copy->transform()->position(), Vector3(1, 2, 3));
    copy = instantiate(x, b->transform());
    EXPECT_EQ(taken(), "x.loaded(b) y.loaded(x) b.childrenChanged()");
    EXPECT_EQ(copy->transform()->position(), Vector3(1, 2, 3));
}

TEST_F(WorldTest, RectanglesAreRightInTheNextLine) {
    RectTransform* parent = Object::createRect("parent")->rect();
    parent->setSizeDelta({400, 200});
    RectTransform* child = Object::createRect("child", parent)->rect();
    child->setAnchors({0, 0}, {1, 0.5f});
    child->setSizeDelta({-20, 10});
    child->setAnchoredPosition({5, 6});
    EXPECT_EQ(child->size(), Vector2(380, 110));
    EXPECT_EQ(child->localPosition(), Vector3(5, -44, 0));
    parent->setWidth(600);
    EXPECT_EQ(child->size(), Vector2(580, 110));
    child->setWidth(100);
    EXPECT_EQ(child->sizeDelta(), Vector2(-500, 10));
    Vector3 place = child->position();
    child->setParent(nullptr);
    child->setParent(parent);
    EXPECT_EQ(child->position(), place);
    parent->setLocalScale({2, 2, 0});
    EXPECT_EQ(child->pointToLocal(child->pointToWorld({3, 4, 0})), Vector3(3, 4, 0));
}

// Layouts are measured after things were hung elsewhere and back, some of them many times.
TEST_F(WorldTest, ThereAndBackAgainMovesNothing) {
    auto canvas = [](const char* name, Vector3 position, Vector3 angles, Vector3 scale) {
        Transform* t = Object::createRect(name)->transform();
        t->setLocal(position, Quaternion::euler(angles), scale);
        return t;
    };
    struct Case {
        const char* what;
        Transform *home, *other;
    } cases[] = {
        {"two canvases", canvas("a", {360, 640, 0}, {}, {1.5f, 1.5f, 1.5f}),
         canvas("b", {-3, 7, 100}, {}, {0.01234f, 0.01234f, 0.01234f})},
        {"a flat one", canvas("c", {360, 640, 0}, {}, {0.7f, 0.7f, 0.7f}), canvas("d", {1, 2, 0}, {}, {0.3f, 0.3f, 0})},
        {"turned", canvas("e", {12, 3, 4}, {10, 20, 30}, {2, 2, 2}),
         canvas("f", {5, 6, 7}, {0, 0, 77}, {0.1f, 0.1f, 0.1f})},
        {"the scene's root", canvas("g", {12, 3, 0}, {0, 0, 30}, {0.3f, 0.3f, 0.3f}), nullptr},
    };
    for (auto& c : cases) {
        RectTransform* child = Object::createRect("child", c.home)->rect();
        child->setAnchors({0, 0}, {1, 0.5f});
        child->setAnchoredPosition({123.4f, -456.7f});
        child->setSizeDelta({12, 34});
        for (int i = 0; i < 1000; ++i) {
            child->setParent(c.other);
            child->setParent(c.home);
        }
        EXPECT_LT((child->anchoredPosition() - Vector2{123.4f, -456.7f}).length(), 0.01f) << c.what;
        EXPECT_EQ(child->size(), Vector2(112, 84)) << c.what;
        EXPECT_LT((child->localScale() - Vector3::one()).length(), 1e-4f) << c.what << " " << child->localScale().z;
        EXPECT_LT(angle(child->localRotation(), {}), 0.1f) << c.what;
    }
}

// ---- Routines

namespace {

struct Waiter : Component {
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
    Routine tellsItsName() {
        co_await nextFrame();
        co_await nextFrame();
        calls.push_back(name() + (isActiveAndEnabled() || transform()->parent() ? " lives" : " gone"));
    }
    Routine dropsItself() {
        co_await nextFrame();
        destroyNow(object());
        calls.push_back("runs on");
        co_await until([] { return true; });
        calls.push_back("never");
    }
};

}

TEST_F(WorldTest, RoutinesOfComponents) {
    auto* w = Object::create("w")->add<Waiter>();
    engine::Run run = w->start(w->outer());
    EXPECT_EQ(taken(), "0");
    world.frame();
    EXPECT_EQ(taken(), "1");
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

TEST_F(WorldTest, RoutinesEndInManyWays) {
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
        run = w->start(c.routine(w));
        other->start(other->awaits(run));
        world.frames(3);
        EXPECT_TRUE(run.isDone()) << c.what;
        EXPECT_EQ(bool(run.error()), c.fails) << c.what;
        EXPECT_EQ(taken(), c.expected) << c.what;
        destroyNow(other->object());
        world.frame();
        EXPECT_EQ(world.counts().routines, 0u) << c.what;
    }
}

TEST_F(WorldTest, WaitsCountTheirOwnTime) {
    struct Case {
        const char* what;
        std::function<Routine(Waiter*)> routine;
        float scale;
        int frames; // after which it is over, started between two frames of 1/60 s; 0: not before the clock runs on
    } cases[] = {
        {"nextFrame", [](Waiter* w) { return w->waits(nextFrame()); }, 1, 1},
        {"nextFrame, paused", [](Waiter* w) { return w->waits(nextFrame()); }, 0, 1},
        {"endOfFrame", [](Waiter* w) { return w->waits(endOfFrame()); }, 1, 1},
        {"nextFixedStep", [](Waiter* w) { return w->waits(nextFixedStep()); }, 1, 1},
        {"nextFixedStep, paused", [](Waiter* w) { return w->waits(nextFixedStep()); }, 0, 0},
        {"no seconds", [](Waiter* w) { return w->waits(seconds(0)); }, 1, 1},
        {"seconds", [](Waiter* w) { return w->waits(seconds(0.5)); }, 1, 30},
        {"seconds at half speed", [](Waiter* w) { return w->waits(seconds(0.5)); }, 0.5f, 60},
        {"seconds, paused", [](Waiter* w) { return w->waits(seconds(0.5)); }, 0, 0},
        {"realSeconds, paused", [](Waiter* w) { return w->waits(realSeconds(0.5)); }, 0, 30},
        {"frameThenUntil", [](Waiter* w) { return w->tests([] { return true; }); }, 1, 1},
    };
    world.frames(100003); // half an hour: the clocks are sums by now
    for (auto& c : cases) {
        Time::setTimeScale(c.scale);
        auto* w = Object::create("w")->add<Waiter>();
        const int64_t start = Time::frame();
        engine::Run run = w->start(c.routine(w));
        while (run.isRunning() && Time::frame() < start + 100) world.frame();
        EXPECT_EQ(run.isRunning() ? 0 : Time::frame() - start, c.frames) << c.what;
        Time::setTimeScale(1);
        world.frames(40);
        EXPECT_TRUE(run.isDone()) << c.what;
    }
}

TEST_F(WorldTest, StreamRoutinesThatWaitForGoodAreSwept) {
    struct Loader {
        static Routine load(Observer<int>, CancelFlag, Stream<int> other) {
            struct Guard {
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
    start(alive.stream());
    start(disposed.stream());
    start(range(1, 1).delay(0.1));
    start(Stream<int>::create([&](Observer<int> o) {
        kept = o;
        return Subscription();
    }));
    disposed.dispose();
    world.frame();
    Dispatcher::sweep();
    EXPECT_EQ(taken(), "freed");
    kept.reset();
    Dispatcher::sweep();
    EXPECT_EQ(taken(), "freed");
    world.frames(10);
    EXPECT_EQ(taken(), "went on freed");
    alive.complete();
    world.frame();
    EXPECT_EQ(taken(), "went on freed");
}

TEST_F(WorldTest, ARoutineMayOutliveItsObject) {
    auto* w = Object::create("w")->add<Waiter>();
    w->start(w->dropsItself());
    world.frames(3);
    EXPECT_EQ(taken(), "runs on");
    EXPECT_EQ(world.counts().routines, 0u);

    w = Object::create("w")->add<Waiter>();
    Stream<int>::fromRoutine([w](Observer<int>, CancelFlag) { return w->tellsItsName(); }).subscribe();
    destroyNow(Object::create("parent")); // whose memory is used again
    destroyNow(w->object());
    world.frames(3);
    EXPECT_EQ(taken(), "w gone");
}

TEST_F(WorldTest, RoutinesByHand) {
    auto* w = Object::create("w")->add<Waiter>();
    Routine r = w->outer();
    EXPECT_EQ(taken(), "");
    int steps = 0;
    while (r.step()) ++steps;
    EXPECT_EQ(steps, 5); // two frames, a value, `until`, `seconds`
    EXPECT_EQ(taken(), "0 1 end outer still later");
    EXPECT_FALSE(r.step());

    Routine c = w->count(1);
    c.step();
    c.step();
    ASSERT_TRUE(c.value<int>());
    EXPECT_EQ(*c.value<int>(), 1);
    taken();
    w->start(std::move(c)); // the engine goes on with it at once
    EXPECT_EQ(taken(), "end");
    Routine f = w->fails();
    f.step();
    EXPECT_THROW(f.step(), std::runtime_error);
}

// ---- Streams

namespace {
template <class T>
Subscription tell(const Stream<T>& s) {
    return s.subscribe([](const T& v) { calls.push_back(std::to_string(v)); },
                       [](std::exception_ptr) { calls.push_back("error"); }, [] { calls.push_back("end"); });
}
Stream<int> listOf(std::vector<int> values) {
    return Stream<int>::create([values](Observer<int> o) {
        for (int v : values) o.next(v);
        o.complete();
        return Subscription::onDispose([] { calls.push_back("gone"); });
    });
}
}

TEST_F(WorldTest, OperatorsOnListsThatDeliverAtOnce) {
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
        {"skipWhile", range(1, 4).skipWhile(small), "3 4 end"},
        {"flatMap", range(1, 3).flatMap([](int v) { return range(v * 10, v); }), "10 20 21 30 31 32 end"},
        {"then", range(1, 3).then([](const int* last) { return Stream<int>::value(*last * 100); }), "300 end"},
        {"concat", concat<int>({range(1, 2), range(5, 1)}), "1 2 5 end"},
        {"merge", merge<int>({range(1, 2), range(5, 1)}), "1 2 5 end"},
        {"distinct", listOf({1, 1, 2, 2, 1}).distinct(), "1 2 1 end gone"},
        {"an operator's error is the stream's",
         range(1, 3).map([](int v) { return v == 2 ? throw std::runtime_error("x") : v; }), "1 error"},
        {"catch", Stream<int>::error(std::runtime_error("x")).catchError([](auto) { return range(7, 1); }), "7 end"},
        {"finally", range(1, 1).finally([] { calls.push_back("finally"); }), "1 end finally"},
        {"window", range(1, 4).window(2).map([](const std::vector<int>& w) { return w[0] * 10 + w[1]; }),
         "12 23 34 end"},
        {"whenAll", whenAll<int>({range(1, 2), Stream<int>::empty(), range(5, 1)}).map([](const std::vector<int>& w) {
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
             return std::get<0>(t) * 10 + std::get<1>(t);
         }),
         "24 25 end"},
        {"takeUntil", range(1, 3).takeUntil(Stream<int>::never()), "1 2 3 end"},
        {"takeUntil one that fails", range(1, 3).takeUntil(Stream<int>::error(std::runtime_error("x"))), "error"},
        {"doOnSubscribe that fails", range(1, 3).doOnSubscribe([] { throw std::runtime_error("x"); }), "error"},
        {"share", range(1, 2).share(), "1 2 end"},
    };
    for (auto& c : cases) {
        tell(c.stream);
        EXPECT_EQ(taken(), c.expected) << c.what;
    }
}

TEST_F(WorldTest, ClocksAndFrames) {
    struct Case {
        const char* what;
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
        EXPECT_EQ(taken(), "") << c.what;
        for (size_t i = 0; i < c.frames.size(); ++i) {
            world.frame(0.25);
            EXPECT_EQ(taken(), c.frames[i]) << c.what << ", frame " << i + 1;
        }
        s.dispose();
    }
    world.frame();
    EXPECT_EQ(world.counts().streams, 0u);
}

// What a stream holds goes when it has ended, is disposed, or when its source has let go of it.
TEST_F(WorldTest, NothingIsLeftOfAStream) {
    struct Case {
        const char* what;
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
        {"takeUntil", [](Stream<int> s) { return s.takeUntil(s); }},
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
    const std::pair<const char*, Way> ways[] = {
        {"forgotten", [](Observer<int>& o, const Subscription&) { o = {}; }},
        {"disposed", [](Observer<int>&, const Subscription& s) { s.dispose(); }},
        {"completed", [](Observer<int>& o, const Subscription&) { o.next(1), o.complete(); }},
        {"failed", [](Observer<int>& o, const Subscription&) { o.next(1), o.fail(std::runtime_error("x")); }},
        {"forgotten after a value", [](Observer<int>& o, const Subscription&) { o.next(1), o = {}; }},
    };
    for (auto& c : cases) {
        for (auto& [how, end] : ways) {
            auto held = std::make_shared<int>(0);
            std::vector<Observer<int>> observers;
            Subscription subscription = c.shape(Stream<int>::create([&](Observer<int> o) {
                                             observers.push_back(o);
                                             return Subscription();
                                         })).subscribe([held](int) {}, [held](std::exception_ptr) {}, [held] {});
            world.frame();
            for (size_t i = 0; i < observers.size(); ++i) {
                Observer<int> one = std::exchange(observers[i], {});
                end(one, subscription);
            }
            world.frames(10);
            observers.clear();
            EXPECT_EQ(held.use_count(), 1) << c.what << " " << how;
        }
    }
}

TEST_F(WorldTest, SubjectsAndHolders) {
    Subject<int> plain;
    plain.next(1);
    Subscription a = tell(plain.stream());
    plain.next(2);
    a.dispose();
    plain.next(3);
    EXPECT_EQ(taken(), "2");
    EXPECT_FALSE(plain.hasObservers());

    Reactive<int> value(5);
    value.subscribe([&](const int& v) {
        calls.push_back("a" + std::to_string(v));
        if (v == 6) value = 7;
    });
    value.subscribe([](const int& v) { calls.push_back("b" + std::to_string(v)); });
    value = 5;
    value = 6;
    EXPECT_EQ(taken(), "a5 b5 a6 a7 b7");

    value.complete();
    value = 8;
    EXPECT_EQ(value.value(), 8);
    Subject<int> dropped;
    tell(dropped.stream());
    dropped.dispose();
    tell(dropped.stream());
    EXPECT_EQ(taken(), "");

    OneShotSubject<int> once;
    tell(once.stream());
    once.next(1);
    once.next(2);
    EXPECT_EQ(taken(), "");
    once.complete();
    tell(once.stream());
    EXPECT_EQ(taken(), "2 end 2 end");

    // Bound to an object: silent when it is destroyed. A component's holder: emptied with it.
    auto* owner = Object::create("o")->add<Holding>();
    tell(plain.stream().bindTo(*owner));
    owner->holder = tell(plain.stream());
    plain.next(4);
    EXPECT_EQ(taken(), "4 4");
    owner->object()->setActive(false);
    plain.next(5);
    EXPECT_EQ(taken(), "5 5");
    destroyNow(owner->object());
    plain.next(6);
    EXPECT_EQ(taken(), "");
    EXPECT_FALSE(plain.hasObservers());

    // Only while its object is active; ends with it.
    auto* ticking = Object::create("t")->add<Holding>();
    tell(updates(*ticking).map([](Unit) { return 1; }));
    world.frame();
    ticking->object()->setActive(false);
    world.frame();
    EXPECT_EQ(taken(), "1");
    destroyNow(ticking->object());
    EXPECT_EQ(taken(), "end");

    // An error of a handler ends nothing but its call.
    expectError("numbers: std::runtime_error: broken on purpose");
    range(1, 2).named("numbers").subscribe([](int v) {
        calls.push_back(std::to_string(v));
        if (v == 1) throw std::runtime_error("broken on purpose");
    });
    EXPECT_EQ(taken(), "1 2");

    Serial slot;
    track(slot, Stream<int>::value(1));
    EXPECT_TRUE(slot.empty());
    track(slot, Stream<int>::never());
    EXPECT_FALSE(slot.empty());
}

TEST_F(WorldTest, RoutinesAndStreamsWaitForEachOther) {
    auto* w = Object::create("w")->add<Waiter>();
    Subject<int> s;
    w->start(w->forStream(s.stream()));
    w->start(w->forStream(s.stream().map([](int) -> int { throw std::runtime_error("wrong"); })));
    world.frame();
    s.next(1);
    s.complete();
    world.frame();
    EXPECT_EQ(taken(), "over wrong");

    struct Loader {
        static Routine load(Observer<int> o, CancelFlag cancel) {
            for (int i = 0; i < 3; ++i) {
                co_await nextFrame();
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

    CancelFlag own; // ends the routine, not the stream, and can be used again
    tell(Stream<int>::fromRoutine(Loader::load, own)).dispose();
    EXPECT_FALSE(own.isCancelled());
    world.frames(2);
    for (int i = 0; i < 2; ++i) {
        own.reset();
        tell(Stream<int>::fromRoutine(Loader::load, own));
        world.frames(1);
        own.cancel();
        world.frames(1);
    }
    EXPECT_EQ(taken(), "cancelled 0 cancelled 0 cancelled");
}

TEST_F(WorldTest, ErrorsWithoutAHandlerNameTheirSource) {
    expectError("the picture");
    Stream<int>::error(std::runtime_error("torn")).named("the picture").subscribe();
}

TEST_F(WorldTest, ThePoolAnswersOnTheMainThread) {
    bool onMain = false;
    int result = 0;
    Stream<int>::onPool([] { return Dispatcher::isMainThread() ? 1 : 2; }).subscribe([&](const int& v) {
        result = v;
        onMain = Dispatcher::isMainThread();
    });
    for (int i = 0; i < 1000 && !result; ++i) {
        EXPECT_EQ(result, 0);
        usleep(1000);
        world.frame();
    }
    EXPECT_EQ(result, 2);
    EXPECT_TRUE(onMain);
}
