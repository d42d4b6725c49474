/*
 * Checks the pools that hand out and take back copies of a template, and the keyed map, stock pile
 * and pointer array beside them. Each pool test opens its own World and steps it by frames,
 * because asynchronous setups fill up over several frames and destroyed objects are looked for
 * after one. ShotTemplate is declared after the world, so it is destroyed before it.
 */
#include "core/containers/GameObjMap.h"
#include "core/containers/GameObjPool.h"
#include "core/containers/GameObjPoolUI.h"
#include "core/containers/GameObjStockPile.h"
#include "core/containers/UnmanagedSharedObjectArray.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "tests/Errors.h"
#include <gmock/gmock.h>

using engine::Object;
using testing::ElementsAre;

namespace {
struct Shot : engine::Component {};

struct ShotTemplate {
    explicit ShotTemplate(const char* name) {
        // The guard ends with the constructor, so it covers the making of the source and none of
        // the copies made later.
        engine::World::MakingTemplates making;
        source = Object::create(name);
        source->add<Shot>();
    }
    ~ShotTemplate() { engine::destroyNow(source); }
    operator Object*() const { return source; }
    engine::Ref<Object> source;
};
std::string nameOf(Shot* shot) { return shot ? shot->name() : "none"; }
}

TEST(GameObjPool, ReusesWhatCameBackLast) {
    engine::World world;
    ShotTemplate source("fx");
    Container::GameObjPool<Shot> pool;
    EXPECT_EQ(pool.alloc(), nullptr);
    int initialized = 0;
    pool.setup(3, source, nullptr, [&](Shot&) { initialized++; });
    EXPECT_EQ(initialized, 3);
    std::vector<Shot*> out{pool.alloc(), pool.alloc(), pool.alloc()};
    // The braces evaluate from left to right, and the pool works as a stack: the last copy made,
    // fx_2, comes out first. The fourth call finds nothing left.
    EXPECT_THAT((std::vector{nameOf(out[0]), nameOf(out[1]), nameOf(out[2]), nameOf(pool.alloc())}),
                ElementsAre("fx_2", "fx_1", "fx_0", "none"));
    pool.free(out[1]);
    // A second free of the same copy must not store it twice, or the pool would hand it out to two
    // users. The null two calls later proves that it didn't.
    pool.free(out[1]);
    EXPECT_FALSE(out[1]->object()->isActive());
    EXPECT_EQ(pool.alloc(), out[1]);
    EXPECT_EQ(pool.alloc(), nullptr);
    pool.freeAll();
    // Count tells how many are out; FreeCount tells how many wait.
    EXPECT_EQ(pool.Count(), 0);
    EXPECT_EQ(pool.alloc(), out[1]); // the latest of those that were out
    pool.clear();
    world.frame();
    EXPECT_EQ(Object::findAll<Shot>().size(), 0u);
}

TEST(GameObjPool, FillsOverSeveralFrames) {
    engine::World world;
    ShotTemplate source("fx");
    Container::GameObjPool<Shot> pool;
    int given = 0;
    pool.setupAsync(40, source).subscribe([&](Container::GameObjPool<Shot>* p) { given += p->FreeCount(); });
    EXPECT_NE(pool.Transform(), nullptr);
    world.frame();
    // The first frame makes 32 of the 40, and the other 8 follow later. Since `given` adds up, the
    // final 40 also shows that the subscriber heard once, from the full pool.
    EXPECT_EQ(pool.FreeCount(), 32);
    world.frames(4);
    EXPECT_EQ(given, 40);
}

TEST(FlexibleGameObjPool, GrowsUpToItsCapacity) {
    engine::World world;
    ShotTemplate source("fx");
    Container::FlexibleGameObjPool<Shot> pool;
    pool.setupAsync(3, source).subscribe();
    world.frames(4);
    // Only one copy is made ahead; the other two appear when asked for, up to the capacity of 3.
    EXPECT_EQ(pool.FreeCount(), 1);
    for (int i = 0; i < 3; i++) EXPECT_TRUE(pool.alloc());
    EXPECT_FALSE(pool.alloc());
    pool.addCapacity(1);
    EXPECT_TRUE(pool.alloc());
    pool.freeAll();
    EXPECT_TRUE(pool.alloc());
}

TEST(FakeGameObjPool, DestroysWhatComesBack) {
    engine::World world;
    ShotTemplate source("fx");
    Container::FakeGameObjPool<Shot> pool;
    pool.setupAsync(2, source).subscribe();
    world.frames(4);
    // The source carries a Shot and is still alive, so findAll doesn't count templates.
    EXPECT_EQ(Object::findAll<Shot>().size(), 0u);
    // Held by Ref, which turns false once its object is destroyed. The free also gives back a
    // place within the capacity of 2.
    engine::Ref<Shot> first = pool.alloc();
    EXPECT_TRUE(pool.alloc());
    EXPECT_FALSE(pool.alloc());
    pool.free(first);
    world.frame();
    EXPECT_FALSE(first);
    EXPECT_TRUE(pool.alloc());
}

TEST(GameObjPoolUI, ParksWidgetsOutOfSight) {
    engine::World world;
    ShotTemplate source("row");
    Container::GameObjPoolUI<Shot> pool;
    pool.setup(3, 1, source, Object::createRect("list")->transform());
    EXPECT_EQ(pool.Transform()->isRect(), true);
    Shot *a = pool.alloc(), *b = pool.alloc();
    EXPECT_EQ(a->name(), "row_3");
    EXPECT_EQ(a->transform()->localPosition(), engine::Vector3());
    pool.alloc();
    // Of the two that return, the first stays active and is only moved away, while the second is
    // switched off. The active one is handed out first.
    pool.free(a);
    pool.free(b);
    EXPECT_TRUE(a->object()->isActive());
    EXPECT_EQ(a->transform()->localPosition(), pool.InvisblePos());
    EXPECT_FALSE(b->object()->isActive());
    EXPECT_EQ(pool.alloc(), a);
    EXPECT_EQ(pool.alloc(), b);
    EXPECT_EQ(pool.alloc(), nullptr);
    EXPECT_TRUE(pool.forceAlloc(source));
}

TEST(GameObjMap, DestroysTheOneThatWasReplaced) {
    engine::World world;
    Container::GameObjMap<int, Shot> map;
    engine::Ref<Shot> first = map.add(1);
    // Adding the object that already stands under the key must not destroy it; only a different
    // one replaces it.
    map.add(1, first.get());
    world.frame();
    EXPECT_TRUE(first);
    map.add(1);
    world.frame();
    EXPECT_FALSE(first);
    map.remove(1);
    EXPECT_FALSE(map.containsKey(1));

    Container::GameObjStockPile<Shot> pile;
    auto* stored = Object::create("x")->add<Shot>();
    pile.store(stored);
    EXPECT_EQ(pile.alloc(), stored);
    EXPECT_EQ(pile.alloc(), nullptr);
    pile.free(stored);
    EXPECT_EQ(pile.Count(), 0);
}

TEST(UnmanagedSharedObjectArray, KeepsAddressesForNativeCode) {
    Container::UnmanagedSharedObjectArray<int> numbers(3);
    // The pointers lead to the elements themselves, so what is written here shows up in each and
    // Objs.
    for (int i = 0; i < 3; i++) *static_cast<int*>(numbers.PtrsPtr()[i]) = i;
    expectError("two");
    int sum = 0;
    numbers.each([&](int& number) {
        sum += number;
        // The throw comes after the adding, so a sum of 0 + 1 + 2 proves that the loop went on
        // past it.
        if (number == 1) throw std::runtime_error("two");
    });
    EXPECT_EQ(sum, 3);
    EXPECT_EQ(numbers.Objs()[2], 2);
    numbers.resize(0);
    EXPECT_EQ(numbers.Size(), 0);
    EXPECT_EQ(numbers.PtrsPtr(), nullptr);
    {
        Container::UnmanagedSharedObjectArray<int> forgotten(1);
        // The array still has its element when the block ends, and that is reported as an error.
        // `numbers` was resized to 0 above and stays silent.
        expectError("memory leak detection");
    }
}
