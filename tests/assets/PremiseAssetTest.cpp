#include "assets/OneShotPlayer.h"
#include "assets/PremiseAssetProxy.h"
#include "assets/SceneResources.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "launcher/LocalServer.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

namespace {

struct Proxy : Sub::PremiseAssetProxy {
    engine::Stream<float> loadBundle(const std::string& path) override {
        asked += path + " ";
        if (atOnce) return engine::Stream<float>::value(1);
        return load = {};
    }
    // What a waiter hears.
    std::shared_ptr<std::string> hear(const char* id) {
        auto heard = std::make_shared<std::string>();
        loadAsyncCore(id).subscribe([heard](bool there) { *heard += there ? "yes " : "no "; },
                                    [heard](std::exception_ptr) { *heard += "error "; }, [heard] { *heard += "end "; });
        return heard;
    }
    engine::Subject<float> load;
    std::string asked;
    bool atOnce = false;
};

}

TEST(PremiseAsset, IsLoadedOnceForAll) {
    engine::World world;
    useTestParameters();
    Proxy proxy;
    EXPECT_EQ(*proxy.hear(""), "no end ");
    auto first = proxy.hear("chr3_1001"), second = proxy.hear("chr3_1001");
    proxy.load.next(0.5f);
    EXPECT_EQ(*first, "");
    proxy.load.complete();
    EXPECT_EQ(*first + *second + *proxy.hear("chr3_1001"), "yes end yes end yes end ");
    EXPECT_EQ(std::count(proxy.asked.begin(), proxy.asked.end(), ' '), 1) << proxy.asked;

    auto failed = proxy.hear("chr3_1002"), too = proxy.hear("chr3_1002");
    proxy.load.fail(std::make_exception_ptr(std::runtime_error("x")));
    EXPECT_EQ(*failed + *too, "error error ");
    auto anew = proxy.hear("chr3_1002");
    proxy.load.complete();
    EXPECT_EQ(*anew, "yes end ");

    auto never = proxy.hear("chr3_1003");
    engine::Subject<float> running = proxy.load;
    proxy.Dispose();
    running.complete();
    EXPECT_EQ(*never, "");
    proxy.atOnce = true;
    EXPECT_EQ(*proxy.hear("chr3_1001"), "yes end ");
}

TEST(OneShotPlayer, HidesItsCopyInBetween) {
    engine::World world;
    useTestParameters();
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    auto tree = engine::TextForm::read(R"(Scene
    @SceneResources  isAutoLogin_=false  isSharedAssetLoad_=false  isGlobalAssetLoad_=false  isScriptAssetLoad_=false
    Player
        @Anim.OneShotPlayer
)");
    auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
    engine::Object* scene = nullptr;
    {
        engine::World::Building building; // hooks run when all of it is there
        scene = engine::TemplateReader(engine::findAsset, fault).read(tree.toValue());
    }
    auto* player = scene->getInChildren<Anim::OneShotPlayer>();
    std::string heard;
    player->play([&] { heard += "nothing to play "; });
    EXPECT_TRUE(player->setup("scenes/Spark"));
    engine::Ref<engine::Object> copy = player->transform()->child(0)->object();
    EXPECT_FALSE(copy->isActive());
    player->play("1", [&] { heard += copy->isActive() ? "shown " : "hidden "; });
    EXPECT_TRUE(copy->isActive());
    EXPECT_TRUE(player->IsRunning());
    player->update(5);
    EXPECT_EQ(heard, "nothing to play hidden ");
    EXPECT_FALSE(player->IsRunning());

    int ready = 0;
    player->setupAsync("scenes/Spark").subscribe([&](engine::Unit) { ++ready; });
    EXPECT_EQ(ready, 1);
    EXPECT_TRUE(copy);
    player->clear();
    world.frame();
    EXPECT_FALSE(copy);
    player->setupAsync("scenes/Spark").subscribe([&](engine::Unit) { ++ready; });
    for (int i = 0; i < 1000 && ready < 2; ++i) world.frame();
    EXPECT_EQ(ready, 2);
    EXPECT_FALSE(player->transform()->child(0)->object()->isActive());
    SceneResources::clearResidentAsset();
}
