#include "assets/AssetBundleAccessor.h"
#include "assets/AsyncAssetLoader.h"
#include "engine/Report.h"
#include "engine/World.h"
#include "engine/drawing/Texture.h"
#include "engine/files/BundleFile.h"
#include "engine/files/DataAsset.h"
#include "engine/files/Files.h"
#include "tests/Errors.h"
#include <gmock/gmock.h>

using engine::Bundle;
using engine::Ref;
using engine::TextAsset;
using IO::AssetBundleAccessor;
using IO::Loader;
using testing::ElementsAre;

namespace {

struct SomeData : engine::DataAsset {
    void fields(engine::Fields&) override {}
};
DATA_ASSET(SomeData)

// Its files hold their own paths.
Ref<Bundle> bundleOf(const std::vector<std::string>& paths) {
    std::vector<engine::BundleFile::Entry> entries;
    for (const std::string& path : paths) entries.push_back({path, "text", base::bytesOf(path)});
    return Bundle::open(engine::BundleFile::write("test", entries));
}

// The asset's text, or what went wrong.
std::string whatComes(const engine::Stream<Ref<TextAsset>>& stream) {
    auto run = stream.run();
    while (!run.isDone()) engine::World::Instance().frame();
    if (run.error()) return engine::textOf(run.error());
    return *run.result() ? std::string((*run.result())->text()) : "null";
}

}

TEST(BundleAccessor, FindsAssetsByNameAndKind) {
    engine::World world;
    AssetBundleAccessor accessor;
    accessor.setup(
        bundleOf({"chara/face.png", "chara/face.json", "chara/face.asset", "table.json.bytes", "a.unknown"}));
    struct {
        const char* name;
        const std::type_info& type;
        const char* path;
    } cases[] = {
        {"Face", typeid(engine::Texture2D), "chara/face.png"},
        {"face", typeid(engine::Sprite), "chara/face.png"},
        {"FACE", typeid(TextAsset), "chara/face.json"},
        {"face", typeid(engine::Target), "chara/face.asset"}, // the first of that kind
        {"face", typeid(SomeData), "chara/face.asset"},       // by its parent
        {"face", typeid(engine::Object), "chara/face.asset"}, // by nothing
        {"table.json", typeid(TextAsset), "table.json.bytes"},
        {"Chara/Other.PNG", typeid(engine::Texture2D), "chara/other.png"},
    };
    for (const auto& c : cases) EXPECT_EQ(accessor.getPathOfType(c.name, c.type), c.path) << c.name;
    EXPECT_THAT(accessor.getNamesOfType(typeid(engine::Sprite)), ElementsAre("face"));
    EXPECT_TRUE(accessor.Contains("FACE"));
    EXPECT_FALSE(accessor.Contains("a"));
    EXPECT_EQ(accessor.LoadAsset<TextAsset>("a.unknown")->text(), "a.unknown");
}

TEST(BundleAccessor, IsReadyAtOnceOrAFrameLater) {
    engine::World world;
    for (size_t count : {0, 16, 17}) {
        SCOPED_TRACE(count);
        std::vector<std::string> paths;
        for (size_t i = 0; i < count; i++) paths.push_back(std::to_string(i) + ".txt");
        AssetBundleAccessor accessor;
        std::string heard;
        auto hear = [&] { return [&](engine::Unit) { heard += "x"; }; };
        accessor.setupAsync(bundleOf(paths)).subscribe(hear());
        accessor.setupAsync().subscribe(hear());
        EXPECT_EQ(heard, count > 16 ? "" : "xx");
        EXPECT_EQ(accessor.Contains("3"), count > 3) << "whoever has the accessor may use it";
        world.frames(2);
        EXPECT_EQ(heard, "xx");
        accessor.Unload(false);
        EXPECT_TRUE(Bundle::all().empty());
    }
    bool isOver = false;
    AssetBundleAccessor accessor;
    accessor
        .setupAsync(bundleOf({"1.txt", "2.txt", "3.txt", "4.txt", "5.txt", "6.txt", "7.txt", "8.txt", "9.txt", "a.txt",
                              "b.txt", "c.txt", "d.txt", "e.txt", "f.txt", "g.txt", "h.txt"}))
        .subscribe([](engine::Unit) { ADD_FAILURE(); }, {}, [&] { isOver = true; });
    accessor.Unload(false);
    EXPECT_TRUE(isOver) << "who waits hears of the end";
}

TEST(BundleAccessor, MissingAssetsEndLoadsByPriority) {
    engine::World world;
    Loader::LoadingPriority(Loader::LoadingPriorityType::Midlle);
    AssetBundleAccessor accessor;
    accessor.setup(bundleOf({"a.txt"}));
    auto status = std::make_shared<Loader::DownLoadStatus>();
    EXPECT_EQ(whatComes(accessor.loadAsync<TextAsset>("a", status)), "a.txt");
    EXPECT_TRUE(status->IsFinished());
    EXPECT_EQ(status->Progress(), 1);
    EXPECT_EQ(whatComes(accessor.loadAsync<TextAsset>("b")),
              "std::runtime_error: リクエスト結果がnull : b type:TextAsset");
    Loader::LoadingPriority(Loader::LoadingPriorityType::High);
    EXPECT_EQ(whatComes(accessor.loadAsync<TextAsset>("a")), "a.txt");
    EXPECT_EQ(whatComes(accessor.loadAsync<TextAsset>("b")), "null");
    Loader::LoadingPriority(Loader::LoadingPriorityType::Midlle);

    auto load = accessor.loadAsync<TextAsset>("a").run();
    EXPECT_TRUE(accessor.IsLoading());
    expectError("It was opened during reading.");
    accessor.Unload(true);
    while (!load.isDone()) world.frame();
    EXPECT_EQ(IO::AssetBundleOperator::TotalAsyncLoadCount(), 0);
    EXPECT_EQ(accessor.LoadAsset<TextAsset>("a"), nullptr);
    EXPECT_EQ(whatComes(accessor.loadAsync<TextAsset>("a")), "std::runtime_error: the bundle isn't open");
}

TEST(AsyncAssetLoader, ReadsOnlySoundPictures) {
    engine::World world;
    engine::Picture drawn;
    auto source = engine::Texture2D(3, 2).png();
    std::string whole(source.begin(), source.end()), wide = whole, empty = whole;
    wide[16] = 1;
    empty[23] = 0;
    struct {
        std::string file;
        int width;
    } cases[] = {{whole, 3}, {whole.substr(0, 23), 0}, {"x" + whole.substr(1), 0}, {wide, 0}, {empty, 0}};
    std::string path = engine::Files::temporaryPath() + "/picture.png";
    for (const auto& c : cases) {
        engine::Files::write(path, c.file);
        auto run = IO::AsyncAssetLoader::loadPNGFileAsync(path).run();
        while (!run.isDone()) world.frame();
        EXPECT_EQ(run.error() ? 0 : (*run.result())->width(), c.width);
    }
}
