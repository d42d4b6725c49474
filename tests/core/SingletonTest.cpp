#include "core/Singleton.h"
#include "base/NullReference.h"
#include "core/containers/ObjectPool.h"
#include "core/containers/TemporaryListPool.h"
#include "tests/Errors.h"
#include "tests/tools/Allocations.h"
#include <gtest/gtest.h>

namespace {
struct Base {
    int seen = 0;
};
struct Other {
    int unlike = 7;
};
struct Derived : Other, Base {};
struct Failing {
    static inline int tries = 0;
    Failing() {
        tries++;
        throw std::runtime_error("no");
    }
};
struct Kept {};
}

TEST(Singleton, IsMadeOnFirstUseAndReleasedWithAll) {
    SingletonClassCollection::release();
    EXPECT_FALSE(Singleton<Derived>::Valid());
    EXPECT_EQ(Singleton<Derived>::InstanceOrNull(), nullptr);
    EXPECT_EQ(Singleton<Derived>::Instance()->unlike, 7);
    Singleton<Other>::create();
    SingletonClassCollection::registIgnoreType(Singleton<Kept>::type_g);
    Singleton<Kept>::create();
    EXPECT_EQ(SingletonClassCollection::Count(), 2);

    SingletonClassCollection::each<Base>([](Base& b) { b.seen++; });
    EXPECT_EQ(Singleton<Derived>::Instance()->seen, 1);

    auto kept = Singleton<Derived>::share();
    SingletonClassCollection::release();
    EXPECT_FALSE(Singleton<Derived>::Valid());
    EXPECT_TRUE(Singleton<Kept>::Valid());
    EXPECT_NE(&*Singleton<Derived>::Instance(), kept.get());
    SingletonClassCollection::release();
}

TEST(Singleton, AFailedCreationIsTriedAgainOnlyAfterClear) {
    expectError("no");
    expectError("no");
    EXPECT_FALSE(Singleton<Failing>::Instance());
    EXPECT_FALSE(Singleton<Failing>::Instance());
    EXPECT_THROW(*Singleton<Failing>::Instance(), base::NullReference);
    EXPECT_EQ(Failing::tries, 1);
    Singleton<Failing>::clear();
    Singleton<Failing>::Instance();
    EXPECT_EQ(Failing::tries, 2);
    Singleton<Failing>::clear();
}

TEST(TemporaryListPool, ListsKeepTheirStorage) {
    using Pool = Container::TemporaryListPool<>;
    auto first = Pool::alloc<float>();
    auto second = Pool::alloc<float>();
    second.List.assign(100, 1.0f);
    auto* storage = second.List.data();
    first.Dispose();
    second.Dispose();
    second.Dispose();
    auto third = Pool::alloc<float>();
    EXPECT_TRUE(third.List.empty());
    third.List.push_back(1);
    EXPECT_EQ(third.List.data(), storage);
    EXPECT_NE(Pool::alloc<float>().List.data(), storage);

    Pool::clear(); // the list that is out goes back to its old pool, which ends with it
    EXPECT_EQ(third.List.size(), 1u);
    third.Dispose();
    EXPECT_EQ(Pool::alloc<float>().List.capacity(), 0u);
    Pool::clear();
}

// Battles hand out and take back thousands of things in every frame.
static thread_local long allocations_g; // others work meanwhile
TEST(Pools, AllocateNothingAfterWarmUp) {
    Container::ObjectPool<int> objects(4, nullptr, [](int n) { return std::make_unique<int>(n); });
    auto use = [&](int times) {
        for (int i = 0; i < times; i++) {
            objects.free(objects.alloc());
            auto list = Container::TemporaryListPool<>::alloc<int>();
            list.List.push_back(i);
        }
    };
    use(1);
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { allocations_g++; },
                                              [](const volatile void*) {});
    long before = allocations_g;
    use(100'000);
    EXPECT_EQ(allocations_g, before);
    ::operator delete(::operator new(1));
    EXPECT_GT(allocations_g, before); // the hook does count
    Container::TemporaryListPool<>::clear();
}
