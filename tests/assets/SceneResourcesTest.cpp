#include "assets/SceneResources.h"
#include "assets/AssetCache.h"
#include "assets/DefaultAssetBundleCache.h"
#include "assets/LoadingCallbackQueue.h"
#include "assets/SceneResourceCache.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/drawing/Shader.h"
#include "engine/files/Template.h"
#include "engine/files/TextForm.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tests/assets/AssetWorld.h"
#include <gmock/gmock.h>

using engine::Ref;

namespace {

// Keeps the moment at which its hooks begin.
struct Witness : engine::Component {
    static inline std::vector<double> born;
    void created() override { born.push_back(engine::Time::time()); }
};
COMPONENT(Witness)

const AssetWorld::Brought files[] = {{"bundles/globalAssets/frames/Frame.template", "Frame\n    Inner\n"},
                                     {"bundles/globalAssets/notes.txt", "global"},
                                     {"bundles/own/notes.txt", "own"}};

struct Preloader : AssetWorld {
    Preloader() {
        Witness::born.clear();
        begin();
    }
    // A scene of its own, after which the one before is gone.
    void load() {
        if (scene) engine::destroyNow(scene);
        auto tree = engine::TextForm::read(R"(Root
    @SceneResources  isAutoLogin_=false  isTableSetup_=true  assetFileName_=[own.bundle]
    Content
        @Witness
)");
        auto fault = [](auto& place, auto& what) { ADD_FAILURE() << place << ": " << what; };
        engine::World::Building building;
        scene = engine::TemplateReader(engine::findAsset, fault).read(tree.toValue());
    }
    Ref<engine::Object> scene;
};

}

TEST_F(Preloader, ShowsTheSceneASecondAfterAllIsThere) {
    load();
    EXPECT_FALSE(SceneResources::IsRestored());
    EXPECT_EQ(SceneResources::load<engine::TextAsset>("notes"), nullptr);
    double full = 0;
    float last = 0;
    ASSERT_TRUE(framesUntil([&] {
        float progress = SceneResources::ProgressValue();
        EXPECT_GE(progress, last);
        last = progress;
        if (progress == 1 && full == 0) full = engine::Time::time();
        return SceneResources::IsRestored().value();
    }));
    ASSERT_EQ(Witness::born.size(), 1);
    EXPECT_NEAR(Witness::born[0] - full, 1, 0.05);
    EXPECT_GE(Singleton<Chara_BaseTableAccessor>::Instance()->Count(), 3);

    // The scene's own bundles come first, then the game's, then what is packaged.
    EXPECT_EQ(SceneResources::load<engine::TextAsset>("notes")->text(), "own");
    EXPECT_EQ(SceneResources::load<engine::TextAsset>("globalAssets.bundle", "notes")->text(), "global");
    EXPECT_TRUE(SceneResources::load<engine::Object>("Frame"));
    EXPECT_TRUE(SceneResources::load<engine::Object>("ErrorDialog/ErrorRestartGameDialog"));
    EXPECT_FALSE(SceneResources::load<engine::Object>("nobody"));
    EXPECT_TRUE(run(*SceneResources::loadAsync<engine::Object>("Frame")));
    EXPECT_TRUE(SceneResources::findShader("grey"));

    // All is there for the next scene.
    requests();
    load();
    EXPECT_TRUE(SceneResources::IsRestored());
    EXPECT_EQ(Witness::born.size(), 2);

    SceneResources::clearResidentAsset();
    EXPECT_EQ(SceneResources::load<engine::Object>("Frame"), nullptr);
    load();
    EXPECT_FALSE(SceneResources::IsRestored());
    ASSERT_TRUE(framesUntil([] { return SceneResources::IsRestored().value(); }));
    EXPECT_TRUE(SceneResources::load<engine::Object>("Frame"));
    EXPECT_THAT(requests(), testing::IsEmpty());
}

TEST_F(Preloader, QueueLoadsOneAssetInEachFrame) {
    load();
    ASSERT_TRUE(framesUntil([] { return SceneResources::IsRestored().value(); }));
    auto* queue = engine::Object::create("queue")->add<SceneResourceCache>();
    std::string heard;
    auto hear = [&](const char* who) {
        return [&heard, who](const std::string& name, const Ref<engine::Target>& asset,
                             SceneResourceCache::Status status) {
            heard += std::string(who) + name + (asset ? "+" : "-") + std::to_string(int(status)) + " ";
        };
    };
    queue->request("Frame", typeid(engine::Object), hear("a"));
    queue->request("nobody", typeid(engine::Object), hear("b"));
    queue->request("Frame", typeid(engine::Object), hear("c"));
    queue->request("notes", typeid(engine::TextAsset), hear("d"));
    queue->addCallback(hear("e"));
    queue->cancel("notes");
    queue->cancel("notes");
    EXPECT_EQ(heard, "dnotes-2 ");
    queue->request("notes", typeid(engine::TextAsset), hear("f"));
    EXPECT_EQ(queue->countRemains(), 4);
    engine::World::Instance().frames(2);
    EXPECT_EQ(heard, "dnotes-2 aFrame+0 cFrame+0 bnobody-1 ");
    engine::World::Instance().frames(4);
    EXPECT_EQ(heard, "dnotes-2 aFrame+0 cFrame+0 bnobody-1 fnotes+0 e-0 ");
    EXPECT_TRUE(queue->get<engine::Object>("Frame"));
    queue->request("Frame", typeid(engine::Object), hear("g"));
    EXPECT_EQ(queue->countRemains(), 0);

    // Its page goes in the midst of it, and comes back.
    heard.clear();
    queue->addCallback(hear("h"));
    queue->object()->setActive(false);
    engine::World::Instance().frames(3);
    queue->object()->setActive(true);
    queue->addCallback(hear("i"));
    engine::World::Instance().frames(3);
    EXPECT_EQ(heard, "h-0 i-0 ");
}

TEST(LoadingCallbackQueue, CallsTenInAFrame) {
    engine::World world;
    auto* queue = engine::Object::create("queue")->add<IO::LoadingCallbackQueue>();
    int called = 0;
    for (int i = 0; i < 25; i++) queue->add([&] { called++; });
    std::vector<int> counts;
    for (int i = 0; i < 4; i++) {
        world.frame();
        counts.push_back(called);
    }
    EXPECT_THAT(counts, testing::ElementsAre(10, 20, 25, 25));
    queue->stop();
    queue->add([&] { called++; });
    world.frame();
    EXPECT_EQ(called, 25);
}
