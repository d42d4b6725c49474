#include "core/containers/FlexibleObjectPool.h"
#include "core/containers/HolderPool.h"
#include "core/containers/LinkedListWithPool.h"
#include "core/containers/ReadOnlyDictionary.h"
#include "core/containers/RefCountDisposable.h"
#include "tests/Errors.h"
#include <gmock/gmock.h>

using Container::LinkedListWithPool;
using testing::ElementsAre;
using Ints = LinkedListWithPool<int>;

static std::vector<int> forward(const Ints& list) {
    std::vector<int> values;
    for (int v : list) values.push_back(v);
    return values;
}
static std::vector<int> backward(const Ints& list) {
    std::vector<int> values;
    for (auto* node = list.Last(); node; node = node->Prev()) values.push_back(node->Value());
    return values;
}

TEST(LinkedListWithPool, AddsAnywhereAndReusesTheNodeRemovedLast) {
    Ints list;
    list.clear();
    EXPECT_FALSE(list.First() || list.Last() || list.find(1) || list.remove(1));

    list.addLast(1);
    auto* two = list.addLast(2);
    list.addLast(3);
    two->removeMe();
    two->removeMe(); // changes nothing
    EXPECT_EQ(list.Count(), 2);
    EXPECT_EQ(list.addLast(4), two);
    EXPECT_THAT(forward(list), ElementsAre(1, 3, 4));

    two->addBeforeMe(7);
    EXPECT_EQ(two->addAfterMe(5), list.Last());
    list.addFirst(0);
    EXPECT_THAT(forward(list), ElementsAre(0, 1, 3, 7, 4, 5));
    EXPECT_THAT(backward(list), ElementsAre(5, 4, 7, 3, 1, 0));

    auto* first = list.First();
    list.clear();
    EXPECT_EQ(list.Count(), 0);
    expectError("");
    EXPECT_EQ(Ints::addBefore(first, 9), nullptr);
    EXPECT_EQ(list.addFirst(9), first);
    EXPECT_THAT(forward(list), ElementsAre(9));
}

TEST(LinkedListWithPool, CanBeChangedWhileItIsWalked) {
    struct Case {
        void (*change)(Ints&, Ints::INode* current);
        std::vector<int> visited;
        std::vector<int> left;
    } cases[] = {
        {[](Ints&, Ints::INode* n) {
             if (n->Value() == 2) n->removeMe();
         },
         {1, 2, 3},
         {1, 3}},
        {[](Ints& l, Ints::INode* n) {
             if (n->Value() == 3) l.remove(1);
         },
         {1, 2, 3},
         {2, 3}},
        {[](Ints& l, Ints::INode* n) {
             if (n->Value() == 2) l.addLast(4);
         },
         {1, 2, 3, 4},
         {1, 2, 3, 4}},
        {[](Ints& l, Ints::INode* n) {
             if (n->Value() == 3) l.addLast(4);
         },
         {1, 2, 3},
         {1, 2, 3, 4}},
        {[](Ints&, Ints::INode* n) {
             if (n->Value() == 1) n->addAfterMe(8);
         },
         {1, 2, 3},
         {1, 8, 2, 3}},
    };
    for (auto& c : cases) {
        Ints list{1, 2, 3};
        std::vector<int> visited;
        for (int v : list) {
            visited.push_back(v);
            c.change(list, list.find(v));
        }
        EXPECT_EQ(visited, c.visited);
        EXPECT_EQ(forward(list), c.left);
    }
}

TEST(LinkedListWithPool, FindsObjectsByIdentityAndVectorsExactly) {
    auto a = std::make_shared<int>(1), copy = std::make_shared<int>(1);
    LinkedListWithPool<std::shared_ptr<int>> objects;
    auto* node = objects.addLast(a);
    EXPECT_TRUE(objects.contains(a));
    EXPECT_FALSE(objects.contains(copy));
    node->removeMe();
    EXPECT_EQ(a.use_count(), 1); // a pooled node keeps nothing alive

    struct Point {
        float x, y;
    };
    LinkedListWithPool<Point> points;
    points.addLast({1, 2});
    EXPECT_TRUE(points.contains({1, 2}));
    EXPECT_FALSE(points.contains({1, 2.0000002f}));
}

struct Item {
    int number;
};
static std::unique_ptr<Item> makeItem(int n) { return std::make_unique<Item>(Item{n}); }

TEST(ObjectPool, HandsOutFixedItemsThenTheDefault) {
    Item none{-1};
    Container::ObjectPool<Item> pool(3, &none, makeItem);
    auto *two = pool.alloc(), *one = pool.alloc();
    EXPECT_EQ(two->number, 2);
    EXPECT_EQ(one->number, 1);
    pool.freeAll();
    EXPECT_EQ(pool.alloc(), two);
    EXPECT_EQ(pool.alloc(), one);
    EXPECT_EQ(pool.alloc()->number, 0);
    EXPECT_EQ(pool.alloc(), &none);
    EXPECT_EQ(pool.Capacity, 3);

    pool.free(one);
    expectError("the item isn't in use");
    pool.free(one); // once too often: it must not be handed out to two owners
    pool.free(nullptr);
    EXPECT_EQ(pool.alloc(), one);
    EXPECT_EQ(pool.alloc(), &none);
}

TEST(FlexibleObjectPool, DoublesUpToItsLimit) {
    Container::FlexibleObjectPool<Item> pool;
    pool.setup(2, 5, nullptr, makeItem);
    std::vector<int> capacities;
    for (int i = 0; i < 5; i++) {
        EXPECT_TRUE(pool.alloc());
        capacities.push_back(pool.Capacity);
    }
    EXPECT_THAT(capacities, ElementsAre(2, 2, 4, 4, 5));
    EXPECT_FALSE(pool.alloc());

    Container::FlexibleObjectPool<Item> empty(0, nullptr, makeItem);
    EXPECT_EQ(empty.alloc()->number, 0);
}

TEST(StructPool, StaleHandlesFail) {
    Container::StructPool<int> pool(3);
    int first = pool.issue();
    EXPECT_EQ(first, 65536);
    EXPECT_EQ(pool.issue(), 131073);
    EXPECT_TRUE(pool.release(first));
    EXPECT_FALSE(pool.release(first));
    EXPECT_EQ(pool.issue(), 196608);
    EXPECT_FALSE(pool.getByHandle(first));
    EXPECT_FALSE(pool.getByHandle(-1));
    pool.clear();
    EXPECT_EQ(pool.getIndex(196608), -1);
    EXPECT_EQ(pool.issue() & 0xFFFF, 2);
}

TEST(RefCountDisposable, DisposesWithTheLastUser) {
    int disposed = 0;
    auto object = std::make_shared<int>(1);
    auto make = [&] {
        return std::make_unique<Container::RefCountDisposable<std::shared_ptr<int>>>(object, [&](auto) { disposed++; });
    };
    auto unused = make();
    unused->Dispose();
    unused->Dispose();
    EXPECT_EQ(disposed, 1);
    EXPECT_EQ(unused->getDisposable(), nullptr);

    auto twice = make();
    twice->addRef().getDisposable();
    twice->Dispose();
    EXPECT_EQ(disposed, 1);
    twice->Dispose();
    EXPECT_EQ(disposed, 2);

    auto forced = make();
    forced->addRef().addRef();
    forced->Dispose(true);
    EXPECT_EQ(disposed, 3);
    EXPECT_THROW((Container::RefCountDisposable<std::shared_ptr<int>>(nullptr, nullptr)), std::invalid_argument);
}

TEST(ReadOnlyDictionary, ShowsWhatItsOwnerWrites) {
    base::OrderedMap<std::string, int> map{{"b", 1}, {"a", 2}};
    Container::ReadOnlyDictionary<std::string, int> view(map);
    map.set("c", 3);
    EXPECT_THAT(view.Keys(), ElementsAre("b", "a", "c"));
    EXPECT_EQ(view["c"], 3);
    EXPECT_EQ(view.TryGetValue("d"), nullptr);
    EXPECT_THROW(view["d"], std::out_of_range);
}
