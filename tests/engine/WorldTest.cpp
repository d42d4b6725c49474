/*
 * Builds small trees of objects, switches, moves, copies and destroys them, and compares the order
 * in which their components' hooks ran with a line of text. The components below write their hooks
 * into the shared calls, and taken() returns and empties that record, so a check covers just what
 * happened since the last. Some hooks run inside the call that causes them and others wait for
 * world.frame(); the tests pin down which. Counts of objects, components, routines and streams
 * show that nothing is left behind.
 */
#include "engine/World.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "tests/Errors.h"
#include "tests/engine/Calls.h"

using namespace engine;

namespace {

// Notes each hook as "name.hook" and then runs the function a test has put there. The note comes
// first, so whatever that function sets off is recorded after its cause.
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
    // Starts one routine and three streams: the first stream lives in the holder, the others are
    // tied to the component. Destroying it has to end all four, which the scene test checks by
    // counting.
    void created() override {
        start(idle());
        holder = everyUpdate().subscribe();
        updates(*this).subscribe();
        everyLateUpdate().bindTo(*this).subscribe();
    }
    // Has no end of its own; it goes when its component does.
    Routine idle() {
        for (;;) co_await nextFrame();
    }
};

// Adds the parent's name at the moment of the call, as in "x.parentChanged(b)", so the text also
// proves that the tree was already changed when the hook ran. The brackets are empty at the root.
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

// Has one field of each kind that copying must treat properly: single references, a list of them
// and a plain number. What fields() names is what a copy takes over.
struct Holding : Component {
    Ref<Object> other;
    Ref<Teller> inner;
    std::vector<Ref<Transform>> list;
    int number = 5;
    void fields(Fields& f) override {
        f("other", other);
        f("inner", inner);
        f("list", list);
        f("number", number);
    }
};

// Lower orders run first and the other components here keep the default, so it precedes them
// however late it is made.
struct Early : Component {
    static constexpr int UpdateOrder = -1;
    void eachUpdate() override { calls.push_back(name()); }
};

using WorldTest = CallsTest;

// Switched off before the component is added, so no hook has run yet and a test can still put its
// functions in place. Activating the object later sets everything off in one call.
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
    // The whole tree is created before any of it is enabled, so an enabled hook can count on its
    // children having been created.
    EXPECT_EQ(taken(), "a.created b.created a.enabled b.enabled");
    world.frame();
    // started waits for the frame, and all of them come before the first update.
    EXPECT_EQ(taken(), "a.started b.started a.update b.update a.late b.late");
    a->object()->setActive(false);
    a->object()->setActive(true);
    // Created and started happen once in a lifetime; switching off and on repeats only disabled
    // and enabled, and the next frame shows no second "started".
    EXPECT_EQ(taken(), "a.disabled b.disabled a.enabled b.enabled");
    world.frame();
    EXPECT_EQ(taken(), "a.update b.update a.late b.late");
    Ref<Teller> ref = a;
    destroy(a->object());
    // destroy() only marks the object: the reference holds and the next frame still updates it.
    // The disabled and destroyed hooks follow at the end of that frame.
    EXPECT_TRUE(ref);
    world.frame();
    EXPECT_EQ(taken(), "a.update b.update a.late b.late a.disabled b.disabled a.destroyed b.destroyed");
    EXPECT_FALSE(ref);
    // Going through a reference to something destroyed throws and doesn't touch freed memory.
    EXPECT_THROW(ref->say("x"), NullReference);
}

TEST_F(WorldTest, ACallbackDoesNothingOnceItsOwnerHasGone) {
    Teller* owner = inactive("owner");
    int sum = 0;
    // The wrapper turns into a function that does nothing, so whoever keeps it needn't know about
    // the component: the 3 is not added and the sum stays 2.
    const std::function<void(int)> add = whileAlive(*owner, [&sum](int more) { sum += more; });
    add(2);
    EXPECT_EQ(sum, 2);
    destroyNow(owner->object());
    add(3);
    EXPECT_EQ(sum, 2);
}

// Each row changes the tree from within a hook while setActive() is still walking through it. The
// texts show that hooks come in pairs: a child that was never enabled gets no "disabled", and one
// that was never created gets no "destroyed".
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
             // The second Teller has the same name, hence "p.created" twice. The first one's hook
             // adds a component and switches the child off and on, yet c.created still waits until
             // both on the parent have run.
             p.object()->add<Teller>();
             p.onCreated = [&] { p.object()->add<Holding>(), c.setEnabled(false), c.setEnabled(true); };
         },
         "p.created p.created c.created p.enabled p.enabled c.enabled"},
    };
    // For the one row that throws. The error is reported, and the hooks after it run as if nothing
    // had happened.
    expectError("broken on purpose");
    for (auto& c : cases) {
        Teller* p = inactive("p");
        Teller* child = Object::create("c", p->transform())->add<Teller>();
        c.prepare(*p, *child);
        p->object()->setActive(true);
        EXPECT_EQ(taken(), c.expected) << c.what;
        // Objects of earlier rows live on and write updates in this frame, so the record is
        // emptied before the next row.
        world.frame();
        taken();
    }
}

// Hooks of an object that is being destroyed try to save its child, to hang new things below it
// and to destroy parts a second time. None of it may rescue, leak or destroy twice.
TEST_F(WorldTest, WhatHangsBelowAGoingObjectGoesToo) {
    Object* outside = Object::create("o");
    const World::Counts before = world.counts();
    Teller *p = inactive("p"), *live = inactive("live");
    Teller* c = Object::create("c", p->transform())->add<Teller>();
    for (Teller* t : {p, live}) t->object()->setActive(true);
    taken();
    p->onDisabled = [&] { c->transform()->setParent(outside->transform()); }; // too late to be saved
    // "new" and the Teller added to c leave no trace in the text, as they are never created in the
    // sense of the hook. The live object is drawn in: it is disabled and destroyed along with its
    // new parent.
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
    // Equal to the counts from before p existed, although objects and components were added during
    // the destruction.
    EXPECT_EQ(world.counts().objects, before.objects);
    EXPECT_EQ(world.counts().components, before.components);
    // The attempt to move c out had no effect.
    EXPECT_EQ(outside->transform()->childCount(), 0);
    EXPECT_EQ(c->name(), "c"); // until the stack has unwound
}

TEST_F(WorldTest, FindsActiveObjectsInTheOrderOfTheTree) {
    Object *a = Object::create("a"), *b = Object::create("b");
    Object* inB = Object::create("x", b->transform());
    Object* deep = Object::create("x", Object::create("y", a->transform())->transform());
    Object* inA = Object::create("x", a->transform());
    // Added in an order unlike that of the tree, so a search that went by age would fail.
    for (Object* o : {inB, deep, inA, a}) o->add<Holding>();
    // Writes each find as its name and its parent's, "xy" being the x below y. The last word is
    // the parent of the x that a search by name finds first, or "-" if there is none.
    auto order = [] {
        std::string all;
        for (Holding* h : Object::findAll<Holding>())
            all += h->name() + (h->transform()->parent() ? h->transform()->parent()->name() : "") + " ";
        return all + (Object::find("x") ? Object::find("x")->parent()->name() : "-");
    };
    // A parent comes before its children and a whole branch before the next one: a, then y with
    // its x, then the x directly below a, then b's.
    EXPECT_EQ(order(), "a xy xa xb y");
    inA->transform()->setFirst();
    EXPECT_EQ(order(), "a xa xy xb a");
    b->transform()->setFirst();
    EXPECT_EQ(order(), "xb a xa xy b");
    // What lies below an inactive object isn't found, by type or by name. The renamed one must
    // also leave the search for "x", which now leads to the one below y.
    b->setActive(false);
    inA->setName("z");
    EXPECT_EQ(order(), "a za xy y");
    destroyNow(deep);
    EXPECT_EQ(order(), "a za -");
    b->setActive(true);
    EXPECT_EQ(order(), "xb a za b");
}

TEST_F(WorldTest, UpdatesRunByOrderThenByAge) {
    struct Plain : Component {
        std::function<void()> then;
        void started() override { calls.push_back(name() + "!"); }
        void eachUpdate() override {
            calls.push_back(name());
            // Emptied before the call, so it acts in one frame only. The local copy also keeps the
            // function alive when it destroys the component that held it.
            if (auto f = std::exchange(then, nullptr)) f();
        }
    };
    auto *a = Object::create("a")->add<Plain>(), *b = Object::create("b")->add<Plain>();
    Object::create("c")->add<Plain>();
    Object::create("early")->add<Early>();
    world.frame();
    // The last one made updates first because of its order; the others follow by age. All starts
    // come before any update.
    EXPECT_EQ(taken(), "a! b! c! early a b c");
    // The rows build on each other: c stays off after the second, d is made in the third and
    // destroyed in the fourth. The last destroys b itself, which the loop needs for every row, so
    // new rows belong before it.
    struct Case {
        const char* what;
        std::function<void()> inUpdateOfB;
        // What the frame in which b acts brings, and the one after it.
        const char *now, *next;
    } cases[] = {
        {"off and on again keeps the place", [&] { a->setEnabled(false), a->setEnabled(true); }, "early a b c",
         "early a b c"},
        {"what is switched off has its last update behind it", [&] { Object::find("c")->setActive(false); },
         "early a b", "early a b"},
        {"what is made starts in the next frame", [&] { Object::create("d")->add<Plain>(); }, "early a b",
         "d! early a b d"},
        {"what is destroyed now goes at once", [&] { destroyNow(Object::find("d")); }, "early a b", "early a b"},
        {"its own end", [&] { destroyNow(b); }, "early a b", "early a"},
    };
    for (auto& c : cases) {
        b->then = c.inUpdateOfB;
        world.frame();
        EXPECT_EQ(taken(), c.now) << c.what;
        world.frame();
        EXPECT_EQ(taken(), c.next) << c.what;
    }
}

TEST_F(WorldTest, ALongFrameIsShortInScaledTimeAlone) {
    Time::setLongestStep(0.05);
    // 0.2 s are cut to 0.05 s for scaled time, while the unscaled clock keeps the full length.
    // With the next frame this makes 0.05 + 0.05 = 0.1 against 0.2 + 0.05 = 0.25.
    world.frame(0.2);
    EXPECT_FLOAT_EQ(Time::delta(), 0.05f);
    EXPECT_FLOAT_EQ(Time::unscaledDelta(), 0.2f);
    world.frame(0.05); // what was left out doesn't come later
    EXPECT_NEAR(Time::time(), 0.1, 1e-9);
    EXPECT_NEAR(Time::fixedTime(), 0.1, 1e-9);
    EXPECT_NEAR(Time::unscaledTime(), 0.25, 1e-9);
}

TEST_F(WorldTest, GoesOnAfterAnUpdateThatThrows) {
    expectError("Teller: std::runtime_error: broken on purpose");
    expectError("Teller: std::runtime_error: broken on purpose"); // in each frame
    for (const char* name : {"a", "b", "c"}) Object::create(name)->add<Teller>();
    // The update fails in both frames, so the component isn't switched off for it. In the same
    // frame c still gets its update and b its late one.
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
    // One reference into the copied tree, an empty one and one to the outside: the three cases
    // that copying has to tell apart.
    holding->list = {child->transform(), nullptr, outside->transform()};
    holding->number = 7;
    taken();

    // Copies the whole object with its children and returns the component that matches the one
    // passed.
    Holding* copy = instantiate(holding, outside->transform());
    EXPECT_EQ(taken(), "child.created child.enabled");
    EXPECT_EQ(copy->object()->parent(), outside);
    EXPECT_EQ(copy->name(), "root");
    EXPECT_EQ(copy->number, 7);
    EXPECT_EQ(copy->other, outside);
    EXPECT_NE(copy->inner, holding->inner);
    // References into the original tree now lead to their counterparts in the copy; those to the
    // outside are unchanged and the empty one stays empty.
    EXPECT_EQ(copy->inner, copy->getInChildren<Teller>());
    EXPECT_EQ(copy->list[0], copy->inner->transform());
    EXPECT_FALSE(copy->list[1]);
    EXPECT_EQ(copy->list[2], outside->transform());
    // The outside object is at the origin, so the child's local position is its world position
    // too.
    EXPECT_EQ(copy->inner->transform()->position(), Vector3(1, 2, 3));
}

TEST_F(WorldTest, TemplatesRunNoHooksButTheirCopiesDo) {
    Object* made = nullptr;
    {
        // Whatever is made while this exists is a template, so the scope ends before the frame
        // runs.
        World::MakingTemplates making;
        made = Object::create("t");
        made->add<Teller>();
    }
    world.frame();
    EXPECT_EQ(taken(), "");
    // A search doesn't find the template, only its copy later on.
    EXPECT_EQ(Object::find("t"), nullptr);
    Object* copy = instantiate(made);
    EXPECT_EQ(taken(), "t.created t.enabled");
    EXPECT_EQ(Object::find("t"), copy);
    destroyNow(made);
}

TEST_F(WorldTest, ScenesGoAndPersistentObjectsStay) {
    // The first function says whether a scene exists, here for any name, and the second builds it.
    World::setSceneSource({[](const std::string&) { return true; },
                           [](const std::string& name) {
                               Object* root = Object::create(name);
                               // The child gets its component before the root does, yet the root's
                               // hook runs first: hooks wait until the scene has been built.
                               Object::create("child", root->transform())->add<Teller>();
                               root->add<Teller>();
                               root->add<Busy>();
                           }});
    Object::create("kept")->keepOverScenes();
    World::loadScene("one");
    world.frame();
    // No start or update yet: the new scene comes in after the updates of this frame.
    EXPECT_EQ(taken(), "one.created child.created one.enabled child.enabled");
    // Made while the old scene is going down, and must not be swept away with it.
    Object::find("one")->get<Teller>()->onDestroyed = [] { Object::create("heir"); };
    World::loadScene("two");
    // loadScene() only leaves a request; the change happens in the next frame.
    EXPECT_TRUE(Object::find("one"));
    world.frame();
    EXPECT_EQ(World::sceneName(), "two");
    EXPECT_TRUE(Object::find("two") && Object::find("kept") && Object::find("heir"));
    EXPECT_FALSE(Object::find("one"));
    World::loadScene("one");
    world.frame();
    // A second frame lets the new scene start, so the counts below are those of a settled one.
    world.frame();
    const World::Counts before = world.counts();
    EXPECT_EQ(before.routines, 1u);
    // Each round destroys a scene with a running routine and open streams. Anything that survived
    // would show a hundredfold in the counts.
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
    // Cleared first, so that the flag seen afterwards comes from the move.
    x->transform()->setChanged(false);
    x->transform()->setParent(b->transform());
    EXPECT_TRUE(x->transform()->changed());
    // The old parent hears first, then the new one, then what was moved. y is told as well, though
    // its own parent is the same, because something above it has changed.
    EXPECT_EQ(taken(), "a.childrenChanged() b.childrenChanged() x.parentChanged(b) y.parentChanged(x)");
    // Already there, and already the last as the only child, so nobody is told.
    x->transform()->setParent(b->transform());
    x->transform()->setLast();
    EXPECT_EQ(taken(), "");

    b->transform()->setPosition({1, 2, 3});
    b->object()->setActive(false);
    // With true the copy keeps its place in the world, (1, 2, 3), below a parent at the origin.
    // Its parent is active, so created follows; loaded runs in either case.
    Family* copy = instantiate(x, a->transform(), true);
    EXPECT_EQ(taken(), "x.loaded(a) y.loaded(x) a.childrenChanged() x.created(a) y.created(x)");
    EXPECT_EQ(copy->transform()->position(), Vector3(1, 2, 3));
    // Without the flag the local position is kept. It is zero, so the copy sits where b is. As b
    // is inactive, created doesn't run.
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
    // The anchors span the whole width and half the height, 400 by 100; the size delta makes it
    // 380 by 110. The middle of that span lies 50 below the parent's middle, so the offset (5, 6)
    // leads to (5, -44).
    EXPECT_EQ(child->size(), Vector2(380, 110));
    EXPECT_EQ(child->localPosition(), Vector3(5, -44, 0));
    parent->setWidth(600);
    // The width follows the parent without a frame in between: 600 - 20 = 580.
    EXPECT_EQ(child->size(), Vector2(580, 110));
    child->setWidth(100);
    // A width of 100 is kept as the difference to the anchors' span, 100 - 600 = -500.
    EXPECT_EQ(child->sizeDelta(), Vector2(-500, 10));
    Vector3 place = child->position();
    child->setParent(nullptr);
    child->setParent(parent);
    EXPECT_EQ(child->position(), place);
    // A scale of 0 can't be undone by dividing; points in the plane must still come back unharmed.
    parent->setLocalScale({2, 2, 0});
    EXPECT_EQ(child->pointToLocal(child->pointToWorld({3, 4, 0})), Vector3(3, 4, 0));
}

// Layouts are measured after things were hung elsewhere and back, some of them many times.
TEST_F(WorldTest, ThereAndBackAgainMovesNothing) {
    // Makes a rectangle at the root of the scene with its own place, turn and scale.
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
        // A tiny rounding error on each way would add up over a thousand rounds and shift the
        // child visibly.
        for (int i = 0; i < 1000; ++i) {
            child->setParent(c.other);
            child->setParent(c.home);
        }
        EXPECT_LT((child->anchoredPosition() - Vector2{123.4f, -456.7f}).length(), 0.01f) << c.what;
        // The canvases measure 100 by 100: the full width plus 12 is 112, half the height plus 34
        // is 84.
        EXPECT_EQ(child->size(), Vector2(112, 84)) << c.what;
        // The message names z because one canvas is flat, and a child's depth could get lost below
        // it.
        EXPECT_LT((child->localScale() - Vector3::one()).length(), 1e-4f) << c.what << " " << child->localScale().z;
        EXPECT_LT(angle(child->localRotation(), {}), 0.1f) << c.what;
    }
}
