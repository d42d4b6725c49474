#include "core/Singleton.h"
#include "core/TemporaryListPool.h"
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
    EXPECT_FALSE(Singleton<Failing>::Instance());
    EXPECT_FALSE(Singleton<Failing>::Instance());
    EXPECT_ANY_THROW(*Singleton<Failing>::Instance());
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
