#include "avatar/AvatarAssetsCache.h"
#include <gtest/gtest.h>

using Common::Avatar::AvatarAssetsCache;
using Type = AvatarAssetsCache::SecondCacheType;

namespace {

struct Part : AvatarAssetsCache::DisposableAssetBase {
    Part(const std::string& id, int& gone) : DisposableAssetBase(id), gone(gone) {}
    void Dispose() override { ++gone; }
    int& gone;
};

}

TEST(AvatarAssetsCache, keepsWhatSomebodyCountsOn) {
    AvatarAssetsCache cache;
    int gone = 0;
    const auto regist = [&](const std::string& name) {
        return cache.regist(name, std::make_shared<Part>(name, gone), Type::Controller);
    };
    const auto body = regist("body");
    EXPECT_EQ(regist("body"), body); // the second one is left to who brought it
    cache.release("body");
    cache.release2ndCache();
    EXPECT_EQ(cache.dump(), "## AvatarAssetsCache ##\nid:body ct:1");
    cache.release("body");
    EXPECT_EQ(gone, 1);
    EXPECT_EQ(cache.getCacheWeakReference<Part>("body"), nullptr);

    // Four are kept a while longer; the fifth one lets the first one go, but not what has taken its name since.
    for (const char* name : {"a", "b", "c", "d"}) {
        regist(name);
        cache.release(name);
    }
    EXPECT_EQ(gone, 1);
    cache.release("a"); // by somebody who owed nothing
    EXPECT_EQ(gone, 2);
    regist("a");
    EXPECT_NE(cache.getCacheWeakReference<Part>("a"), nullptr);
    cache.release("a");
    EXPECT_NE(cache.getCacheWeakReference<Part>("a"), nullptr);
    cache.releaseAll();
    EXPECT_EQ(cache.dump(), "## AvatarAssetsCache ##");
    EXPECT_EQ(gone, 6);
}
