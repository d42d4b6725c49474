#include "app/RestartSceneRoot.h"
#include "assets/AssetCache.h"
#include "assets/AssetDataBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/DownLoader.h"
#include "assets/LoadingCallbackQueue.h"
#include "assets/ResidentAsset.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "tests/Errors.h"
#include "tests/assets/AssetWorld.h"
#include <gmock/gmock.h>

using engine::Bundle;
using engine::Ref;
using IO::AsyncAssetLoader;
using IO::Loader;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

const std::string Tables = "assets/scene/binaryTableAssets.bundle";
const std::string Scripts = "assets/scene/scriptAssets.bundle";

const AssetWorld::Brought scene("packaged/scenes/nowhere.scene", "Scene\n    Nobody\n");

struct Loading : AssetWorld {
    Loading() {
        begin();
        run(Singleton<IO::AssetDataBase>::Instance()->setupDefaultAsync());
        requests();
    }
    ~Loading() override { Loader::LoadingPriority(Loader::LoadingPriorityType::Midlle); }

    static Loader& loader() { return *ServiceLocator<Loader>::Instance(); }
    static IO::AssetCache& cache() { return *ServiceLocator<IO::AssetCache>::Instance(); }
    static size_t openBundles() { return Bundle::all().size() - 1; } // without what is packaged
};

}

TEST_F(Loading, TwoLoadsOfABundleAreOneTransfer) {
    std::string heard;
    auto hear = [&](const char* who) {
        return [&heard, who](const std::string&, const IO::LoadedValue& value) {
            heard += who;
            ASSERT_TRUE(std::holds_alternative<Ref<Bundle>>(value));
            if (*who == 'b') throw std::runtime_error("a broken callback");
        };
    };
    expectError("a broken callback");
    auto first = std::make_shared<Loader::DownLoadStatus>(), last = std::make_shared<Loader::DownLoadStatus>();
    EXPECT_NE(loader().load("", Tables, hear("a"), first, true), 0u);
    loader().load("", Tables, hear("b"), nullptr, true);
    loader().load("", Tables, hear("c"), last, true);
    ASSERT_TRUE(framesUntil([&] { return first->IsFinished() && last->IsFinished(); }));
    EXPECT_EQ(heard, "abc");
    EXPECT_EQ(requests().size(), 1);
    EXPECT_EQ(cache().RefCount("", Tables), 3);

    // An open one serves at once.
    bool isServed = false;
    uint64_t handle = loader().load("", Tables, [&](const std::string& name, const IO::LoadedValue& value) {
        isServed = name == Tables && std::get<std::shared_ptr<IO::AssetBundleAccessor>>(value)->Operator();
    });
    EXPECT_EQ(handle, 0u);
    EXPECT_TRUE(isServed);

    for (int uses = 4; uses > 0; uses--) {
        EXPECT_EQ(openBundles(), 1);
        loader().unload("", Tables);
        cache().unloadFlush();
        engine::World::Instance().frame();
    }
    EXPECT_EQ(openBundles(), 0);
}

TEST_F(Loading, ABundleStaysOpenAsLongAsSomebodyHasIt) {
    IO::SharedBundle kept;
    auto keep = [&] {
        AsyncAssetLoader::loadAssetBundleAsync(Tables).subscribe([&](const IO::SharedBundle& bundle) {
            bundle->addRef();
            kept = bundle;
        });
        return framesUntil([&] { return kept != nullptr; });
    };
    auto sweep = [&] {
        cache().unloadFlush();
        engine::World::Instance().frames(2);
        return openBundles();
    };
    ASSERT_TRUE(keep());
    ResidentAsset resident;
    EXPECT_EQ(run(resident.load({Tables})), 1);
    EXPECT_TRUE(resident.IsValid());
    std::exchange(kept, nullptr)->Dispose();
    EXPECT_EQ(sweep(), 1);
    EXPECT_TRUE(resident.load<engine::TextAsset>("Actress.json"));
    EXPECT_FALSE(resident.load<engine::TextAsset>("nobody"));

    ASSERT_TRUE(keep()); // out of the memory cache
    resident.clear();
    EXPECT_EQ(sweep(), 1);
    EXPECT_TRUE(kept->getDisposableWeakReference()->LoadAsset<engine::TextAsset>("actress.json"));
    std::exchange(kept, nullptr)->Dispose();
    EXPECT_EQ(sweep(), 0);
    EXPECT_EQ(requests().size(), 1);
}

TEST_F(Loading, WhoComesByWhileABundleIsLoadedForGoodLeavesNoUse) {
    for (const bool isResidentFirst : {true, false}) {
        ResidentAsset resident;
        bool isPassing = false;
        const auto pass = [&] {
            AsyncAssetLoader::loadAssetBundleAsync(Tables).subscribe([&](const auto&) { isPassing = true; });
        };
        if (!isResidentFirst) pass();
        auto loading = resident.load({Tables}).run();
        if (isResidentFirst) pass();
        ASSERT_TRUE(framesUntil([&] { return loading.isDone() && isPassing; }));
        cache().unloadFlush();
        engine::World::Instance().frames(2);
        EXPECT_EQ(openBundles(), 1);
        EXPECT_TRUE(resident.load<engine::TextAsset>("Actress.json"));
        resident.clear();
        cache().unloadFlush();
        engine::World::Instance().frames(2);
        EXPECT_EQ(openBundles(), 0) << isResidentFirst;
    }
}

// An author's slip must not keep a place among the transfers for ever.
TEST_F(Loading, WhatNoListHasFailsAtOnce) {
    auto load =
        AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Texture2D>(std::string("hd/image/item/slip.bundle"), "slip")
            .run();
    ASSERT_TRUE(framesUntil([&] { return load.isDone(); }, 5));
    ASSERT_TRUE(load.error());
    EXPECT_THAT(engine::textOf(load.error()), testing::HasSubstr("slip.bundle"));
    EXPECT_THAT(requests(), IsEmpty());
    EXPECT_FALSE(loader().IsLoading());
}

TEST_F(Loading, GivesSeveralAssetsOfOneOpening) {
    using Text = Ref<engine::TextAsset>;
    std::vector<Text> tables = run(
        AsyncAssetLoader::loadAssetBundleAssetsAsync<engine::TextAsset>(Tables, {"music.json", "", "Actress.json"}));
    ASSERT_EQ(tables.size(), 2);
    EXPECT_EQ(tables[1]->name(), "actress.json");
    EXPECT_TRUE(run(AsyncAssetLoader::loadAssetBundleAssetsAsync<engine::TextAsset>("nowhere", {})).empty());
    EXPECT_GT(run(AsyncAssetLoader::loadAssetBundleAllAssetAsync<engine::TextAsset>(Tables)).size(), 20);

    std::string order;
    auto load = [&](const char* name) {
        return [&order, name](IO::AssetBundleAccessor& bundle) {
            order += name;
            return bundle.loadAsync<engine::TextAsset>(name).doOnEnd([&order] { order += "; "; });
        };
    };
    Text last = run(AsyncAssetLoaderExtension::loadSequential<Text>(AsyncAssetLoader::loadAssetBundleAsync(Tables),
                                                                    {load("music.json"), load("actress.json")}));
    EXPECT_EQ(last->name(), "actress.json");
    EXPECT_EQ(order, "music.json; actress.json; ");
    auto missing = AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(Tables, "nobody").run();
    ASSERT_TRUE(framesUntil([&] { return missing.isDone(); }));
    EXPECT_TRUE(missing.error());
    engine::World::Instance().frames(3);
    EXPECT_EQ(openBundles(), 0);
    EXPECT_EQ(requests().size(), 1);
}

TEST_F(Loading, WhoLeavesEarlyClosesNothingThatIsStillRead) {
    for (int frames = 0; frames < 20; frames++) {
        auto load = AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(Tables, "actress.json")
                        .subscribe([](const Ref<engine::TextAsset>&) {});
        engine::World::Instance().frames(frames);
        load.dispose();
        EXPECT_TRUE(framesUntil([] { return openBundles() == 0 && !Loader::IsSomethingLoading(); }));
    }
}

TEST_F(Loading, StartsAFewAtATimeAndDropsWhatWasCancelled) {
    Loader::LoadingPriority(Loader::LoadingPriorityType::Low);
    std::vector<Loader::StatusPtr> statuses;
    std::vector<uint64_t> handles;
    int heard = 0;
    for (int i = 0; i < 6; i++) {
        statuses.push_back(std::make_shared<Loader::DownLoadStatus>());
        handles.push_back(loader().load(
            {.groupName = "",
             .url = Configs::AssetHostName() + "/rev/Android/jp/assets/scene/" + std::to_string(i) + ".missing"},
            [&](const std::string&, const IO::LoadedValue&) { heard++; }, statuses.back()));
    }
    loader().cancelRequest(0);
    loader().cancelRequest(handles[1]);
    EXPECT_TRUE(statuses[1]->IsFinished());
    EXPECT_FALSE(statuses[0]->IsFinished());
    ASSERT_TRUE(framesUntil([&] { return server->requests().size() >= 5; })); // three lists came before
    engine::World::Instance().frames(60);
    EXPECT_EQ(requests().size(), 2);    // and the others wait
    loader().cancelRequest(handles[0]); // has begun
    EXPECT_FALSE(statuses[0]->IsFinished());
    engine::Object::create("stopping")->add<IO::LoadingCallbackQueue>()->start(loader().stopAllRequest());
    engine::World::Instance().frames(3);
    EXPECT_FALSE(loader().IsLoading());
    EXPECT_TRUE(run(AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(Tables, "music.json")));
    loader().cancelAllRequest();
    for (auto& status : statuses) EXPECT_TRUE(status->IsFinished());
    engine::World::Instance().frames(200);
    EXPECT_EQ(heard, 0);
    EXPECT_FALSE(loader().IsLoading());
    EXPECT_EQ(IO::DownLoader::IsAsyncLoadingCount(), 0);
}

TEST_F(Loading, WhoListensToNewDownloadsLetsThemBegin) {
    std::vector<Loader::FileDownloadHandler> announced;
    auto listening = loader().OnNewFileDownloadAsObservable().subscribe(
        [&](const Loader::FileDownloadHandler& handler) { announced.push_back(handler); });
    auto first = AsyncAssetLoader::loadAssetBundleAsync(Tables).run();
    ASSERT_TRUE(framesUntil([&] { return !announced.empty(); }));
    engine::World::Instance().frames(100);
    EXPECT_THAT(requests(), IsEmpty());
    EXPECT_EQ(announced[0].Name(), "binaryTableAssets.bundle");
    EXPECT_GT(announced[0].Size, 1000u);
    float progress = 0;
    announced[0].runAsObservable().subscribe([&](float value) { progress = value; });
    ASSERT_TRUE(framesUntil([&] { return first.isDone(); }));
    EXPECT_EQ(progress, 1);

    auto second = AsyncAssetLoader::loadAssetBundleAsync(Scripts).run();
    ASSERT_TRUE(framesUntil([&] { return announced.size() == 2; }));
    listening.dispose();
    EXPECT_TRUE(framesUntil([&] { return second.isDone(); })) << "nobody is left to let it begin";
}

// A restart while loads run leaves nothing behind, and all can be loaded again.
TEST_F(Loading, RestartsWhileLoadsRun) {
    for (int i = 0; i < 3; i++) {
        SCOPED_TRACE(i);
        for (const char* name : {"binaryTableAssets", "scriptAssets", "tableAssets", "battleAssets"})
            AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(
                std::string("assets/scene/") + name + ".bundle", "actress.json")
                .subscribe({}, [](std::exception_ptr) {});
        ResidentAsset resident;
        resident.load({Tables, Scripts}).subscribe();
        server->command("silence on " + Loader::getHashFileName("binaryTableAssets"));
        engine::World::Instance().frames(i * 7);
        Restart::SceneRoot::NextSceneName_g = "nowhere";
        Ref<engine::Object> root = engine::Object::create("Restart");
        root->add<Restart::SceneRoot>();
        ASSERT_TRUE(framesUntil([&] { return !root; })); // when the next scene comes
        EXPECT_EQ(openBundles(), 0);
        server->command("clear");
        run(Singleton<IO::AssetDataBase>::Instance()->setupDefaultAsync());
        auto table = run(AsyncAssetLoader::loadAssetBundleAssetAsync<engine::TextAsset>(Tables, "actress.json"));
        EXPECT_TRUE(table);
    }
}
