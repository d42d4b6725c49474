/*
 * Times the engine's frame loop, routines, template copies and object searches, the first two
 * against plain C++ doing the same increments. Each benchmark builds a World of its own as a local
 * and makes its objects before handing lambdas to bench::measure or bench::compare, so the set-up
 * stays outside what is timed. The lambdas capture those locals by reference, so everything they
 * use must stay alive until the call returns.
 */
#include "benches/Bench.h"
#include "engine/Routine.h"
#include "engine/World.h"

using namespace engine;

namespace {

struct Counter : Component {
    int64_t count = 0;
    void eachUpdate() override { ++count; }
};

struct Waiter : Component {
    int64_t count = 0;
    Routine everyFrame() {
        // The loop has no end of its own; co_await hands control back after one increment. Without
        // it the first resume would never return.
        for (;;) {
            ++count;
            co_await nextFrame();
        }
    }
};

struct Plain {
    virtual ~Plain() = default;
    virtual void update() { ++count; }
    int64_t count = 0;
    // The 16 stands for the virtual table pointer and count, 8 bytes each on a 64-bit target.
    // Counter must stay larger than that, or the array length would be zero or wrap round to a
    // huge number.
    char rest[sizeof(Counter) - 16] = {}; // as large, so that both fill the caches alike
};

constexpr int Count = 10000, Frames = 100;

}

BENCH(frame) {
    World world;
    for (int i = 0; i < Count; ++i) Object::create("o")->add<Counter>();
    world.frame();
    std::vector<std::unique_ptr<Plain>> plain;
    for (int i = 0; i < Count; ++i) plain.push_back(std::make_unique<Plain>());
    // Both sides do 10,000 * 100 = 1,000,000 increments in a run, so Count and Frames have to stay
    // common to both.
    bench::compare("frame", [&] { world.frames(Frames); }, {{"virtual-calls", [&] {
                                                                 for (int f = 0; f < Frames; ++f) {
                                                                     for (auto& p : plain) p->update();
                                                                 }
                                                                 bench::keep(plain);
                                                             }}});
}

BENCH(frame_empty) {
    World world;
    bench::measure("frame-empty", [&] { world.frames(Frames); });
}

BENCH(routines) {
    World world;
    for (int i = 0; i < Count; ++i) {
        auto* waiter = Object::create("o")->add<Waiter>();
        waiter->start(waiter->everyFrame());
    }
    world.frame();
    std::vector<int64_t> counts(Count);
    std::vector<std::function<void()>> callbacks;
    // i is copied because the loop variable is gone when the callback runs; counts is only
    // referenced and already has its full size.
    for (int i = 0; i < Count; ++i) callbacks.emplace_back([&counts, i] { ++counts[size_t(i)]; });
    bench::compare("routines", [&] { world.frames(Frames); }, {{"callbacks", [&] {
                                                                    for (int f = 0; f < Frames; ++f) {
                                                                        for (auto& c : callbacks) c();
                                                                    }
                                                                }}});
}

namespace {

struct Part : Component {
    Ref<Object> other;
    std::vector<Ref<Part>> parts;
    std::string text = "a text of a template";
    float numbers[4] = {};
    void fields(Fields& f) override {
        f("other", other);
        f("parts", parts);
        f("text", text);
        f("numbers", numbers);
    }
};

}

// A screen of 200 objects with two components each, made from its template and thrown away.
BENCH(instantiate) {
    World world;
    Object* screen = nullptr;
    {
        World::MakingTemplates making;
        screen = Object::create("Screen");
        for (int i = 0; i < 10; ++i) {
            Object* row = Object::createRect("Row", screen->transform());
            auto* head = row->add<Part>();
            for (int k = 0; k < 19; ++k) {
                Object* cell = Object::createRect("Cell", row->transform());
                // The first Part of a cell goes into the list of its row's head and the second
                // points back at the row, so a copy meets references both down and up the tree.
                head->parts.push_back(cell->add<Part>());
                cell->add<Part>()->other = row;
            }
        }
    }
    bench::measure("instantiate-200", [&] {
        // The copy goes before the frame runs, so live objects don't pile up from run to run.
        destroyNow(instantiate(screen));
        world.frame();
    });
    destroyNow(screen);
}

// What tutorials and scripts ask in every frame, among 2,000 equal objects in use and 8,000 in a pool.
BENCH(find) {
    World world;
    Object* pool = Object::create("Pool");
    for (int i = 0; i < Count; ++i) {
        Object* o = Object::create("Bullet", pool->transform());
        o->add<Counter>();
        o->setActive(i % 5 == 0);
    }
    // Button carries the only Part in this world, so the searches by its name and by that type
    // have one match.
    Object::create("Button", Object::create("Page")->transform())->add<Part>();
    bench::measure("find-by-name", [&] { bench::keep(Object::find("Button")); });
    bench::measure("find-among-2000", [&] { bench::keep(Object::find("Bullet")); });
    bench::measure("find-component", [&] { bench::keep(Object::findFirst<Part>()); });
    bench::measure("find-2000-components", [&] { bench::keep(Object::findAll<Counter>()); });
}
