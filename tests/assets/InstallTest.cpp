#include "app/AccountHolder.h"
#include "app/GameRestarter.h"
#include "assets/AssetCache.h"
#include "assets/AssetDataBase.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/DownLoader.h"
#include "assets/ManifestHelper.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/Json.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Files.h"
#include "engine/machine/Device.h"
#include "engine/machine/Http.h"
#include "tables/TableResources.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tests/assets/AssetWorld.h"
#include "tests/engine/TestServer.h"
#include "tests/tools/TestParameters.h"
#include <gmock/gmock.h>
#include <random>
#include <thread>

using engine::Ref;
using engine::Texture2D;
using IO::AsyncAssetLoader;
using IO::Loader;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

const std::string Picture = Loader::getHashFileName("chr3_1001.bundle");
const std::string Tables = Loader::getHashFileName("binaryTableAssets.bundle");

const std::string PictureFile = "bundles/chr3_1001/chr3_1001.svg";

std::string drawingOf(const std::string& colour) {
    return "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"8\" height=\"4\">"
           "<rect width=\"8\" height=\"4\" fill=\"" +
           colour + "\"/></svg>";
}

const AssetWorld::Brought picture(PictureFile, drawingOf("red"));

struct Install : AssetWorld {
    using AssetWorld::run;
    ~Install() override { testFileDownloadTimeOut = 60; }

    void drawPicture(const std::string& colour) { write(PictureFile, drawingOf(colour)); }
    static engine::Colour shownColour() {
        std::string path = Configs::AssetPathConverter()->convertAssetBundlePath("chr3_1001");
        Ref<Texture2D> picture = run(AsyncAssetLoader::loadAssetBundleAssetAsync<Texture2D>(path, "chr3_1001"));
        return picture ? picture->texel(2, 2) : engine::Colour();
    }
    static bool isRed() { return shownColour().r > 0.9f; }
    static IO::AssetDataBase& dataBase() { return *Singleton<IO::AssetDataBase>::Instance(); }
    void setUp() {
        begin();
        EXPECT_EQ(run(dataBase().setupDefaultAsync()), 1);
    }
    static std::vector<std::string> temporaries() {
        std::vector<std::string> names;
        for (const auto& entry : engine::Files::list(engine::Files::temporaryPath()))
            if (entry.name.starts_with("download-")) names.push_back(entry.name);
        return names;
    }
};

// The last parts, without what changes with each packing.
std::vector<std::string> names(const std::vector<std::string>& paths) {
    std::vector<std::string> names;
    for (const std::string& path : paths) {
        std::string name(Loader::getFileName(path));
        names.push_back(name.substr(0, name.find('.', name.find(".bundle") == name.npos ? 0 : name.find('.') + 1)));
    }
    return names;
}

}

TEST_F(Install, EachStartFetchesOnlyWhatIsNew) {
    auto play = [&] {
        run(dataBase().setupDefaultAsync());
        shownColour();
        EXPECT_EQ(run(TableResources::setupAsync()), 1);
        EXPECT_GE(Singleton<Chara_BaseTableAccessor>::Instance()->Count(), 3);
    };
    begin();
    play();
    EXPECT_TRUE(isRed());
    EXPECT_THAT(names(requests()), UnorderedElementsAre("rev", "common", "common-ext", Picture, Tables));
    EXPECT_THAT(names(stored()), UnorderedElementsAre("rev", "common", "common-ext", Picture, Tables));
    EXPECT_THAT(storedText(Picture), testing::MatchesRegex("CRC32[0-9]{27}CVTHE(.|\n)*"));

    restart();
    play();
    EXPECT_THAT(requests(), IsEmpty());

    drawPicture("blue");
    pack();
    restart();
    play();
    EXPECT_FALSE(isRed());
    EXPECT_THAT(names(requests()), UnorderedElementsAre("common", "common-ext", Picture));
    EXPECT_EQ(stored().size(), 5) << "the lists of the old revision stay";

    // Only the tables are said to be new.
    int before = Configs::TableVersion();
    write("tables/more/toast_message.json", R"({"toast_message": {"TOAST_MSG_MORE": {"jp": "x"}}})");
    pack();
    restart();
    ASSERT_NE(Configs::TableVersion(), before);
    Configs::InternalAssetVersion(before);
    Configs::ScriptVersion(before);
    Configs::InGameAssetVersion(before);
    play();
    EXPECT_THAT(names(requests()), UnorderedElementsAre("rev", Tables));
}

// The old file stays until a new one is whole and holds what the lists say.
TEST_F(Install, TriesAgainUntilTheContentIsRight) {
    setUp();
    EXPECT_TRUE(isRed());
    const std::string old = storedText(Picture);
    drawPicture("blue");
    pack();
    restart();
    run(dataBase().setupDefaultAsync());
    requests();
    for (const char* fault : {"status 503", "status 404", "cut", "damage", "nolength",
                              "swap /rev/Android/jp/assets/scene/1243ea6aa67634ac98d68538c84a3a84.bundle"}) {
        SCOPED_TRACE(fault);
        engine::Files::write(engine::Files::persistentPath() + "/" + Picture, old);
        server->command(std::string(fault) + " on " + Picture);
        double begin = engine::Time::time();
        auto status = std::make_shared<Loader::DownLoadStatus>();
        std::string path = Configs::AssetPathConverter()->convertAssetBundlePath("chr3_1001");
        auto load = AsyncAssetLoader::loadAssetBundleAsync(path, status).run();
        ASSERT_TRUE(framesUntil([&] { return requests().size() == 1; }));
        ASSERT_TRUE(framesUntil([&] { return temporaries().empty(); }));
        EXPECT_EQ(storedText(Picture), old);
        ASSERT_TRUE(framesUntil([&] { return load.isDone(); }));
        EXPECT_GE(engine::Time::time() - begin, 2);
        EXPECT_EQ(requests().size(), 1);
        EXPECT_TRUE(status->IsFinished());
        EXPECT_EQ(storedText(Picture).substr(32),
                  served("common/Android/" + Loader::getHashFileName("hd/image/chara/chr3_1001.bundle")));
        EXPECT_THAT(temporaries(), IsEmpty());
    }
}

TEST_F(Install, FetchesStoredBundlesThatAreSpoiltOrOfAnotherVersion) {
    setUp();
    EXPECT_TRUE(isRed());
    const std::string whole = storedText(Picture);
    std::string damaged = whole, other = whole;
    damaged[whole.size() / 2] ^= 1;
    other[31] ^= 1;
    struct {
        std::string stored;
        bool isRight;
    } cases[] = {{whole, true},  {"", false},      {"<html>no such file</html>", false}, {whole.substr(0, 60), false},
                 {other, false}, {damaged, false}, {whole.substr(0, 20), false}};
    for (const auto& c : cases) {
        requests();
        engine::Files::write(engine::Files::persistentPath() + "/" + Picture, c.stored);
        EXPECT_TRUE(isRed());
        EXPECT_EQ(requests().size(), c.isRight ? 0 : 1);
        EXPECT_EQ(storedText(Picture), whole);
    }
    // Once the tag was the hash.
    std::string hash = dataBase().getParam(Loader::getHashFileName("hd/image/chara/chr3_1001.bundle"))->HashString;
    engine::Files::write(engine::Files::persistentPath() + "/" + Picture, hash + whole.substr(32));
    EXPECT_TRUE(isRed());
    EXPECT_THAT(requests(), IsEmpty());
    EXPECT_EQ(storedText(Picture), whole);
}

TEST_F(Install, AsksThePlayerAfterFiveFailuresAndAtOnceWithoutNetwork) {
    setUp();
    std::vector<std::string> notices;
    bool isOffline = false;
    auto before = std::exchange(engine::device().reachability, [&] {
        return isOffline ? engine::Device::Reachability::None : engine::Device::Reachability::LocalNetwork;
    });
    ServiceLocator<Loader>::Instance()->setDisconnectNotifer([&](bool isDisconnect, std::optional<std::string> msg) {
        notices.push_back((isDisconnect ? "offline " : "online ") + msg.value_or(""));
        isOffline = false;
        return engine::Routine();
    });
    server->command("status 503 on " + Picture + " 6 times");
    requests();
    EXPECT_TRUE(isRed());
    EXPECT_EQ(requests().size(), 7);
    EXPECT_THAT(notices, ElementsAre("online "));

    notices.clear();
    isOffline = true;
    engine::Files::remove(engine::Files::persistentPath() + "/" + Picture);
    server->command("status 503 on " + Picture);
    EXPECT_TRUE(isRed());
    EXPECT_THAT(notices, ElementsAre("offline "));
    engine::device().reachability = before;
}

TEST_F(Install, TellsHowMuchRoomIsMissing) {
    begin();
    TestServer large({}, [count = 0](const TestServer::Request&) mutable {
        if (count++ > 0) return TestServer::answer(200, "all");
        return TestServer::Answer{"HTTP/1.1 200 OK\r\nContent-Length: 4611686018427387904\r\n\r\nsome"};
    });
    large.serve(engine::Http::Instance(), "large.test");
    std::vector<std::string> notices;
    ServiceLocator<Loader>::Instance()->setDisconnectNotifer([&](bool, std::optional<std::string> msg) {
        notices.push_back(msg.value_or(""));
        return engine::Routine();
    });
    std::string path = run(AsyncAssetLoader::installAssetAsync("http://large.test/some.bin"));
    EXPECT_THAT(notices, ElementsAre(testing::MatchesRegex("lackOfDislSpace:43980[0-9]{8}")));
    EXPECT_EQ(engine::Files::readText(path), "all");
    EXPECT_THAT(temporaries(), IsEmpty());
}

TEST_F(Install, StopsAtAServerThatNobodyVouchesFor) {
    setUp();
    engine::Http::Instance().useLocalServer(server->folder(), {"assets.corvanthe.test", "elsewhere.test"});
    auto loader = ServiceLocator<Loader>::Instance();
    std::string told;
    loader->setErrorFillter([](const std::string& error) {
        return GameRestarter::getAssetBrokenError(error) == GameRestarter::ErrorType::SSL;
    });
    loader->addErrorNotifer([&](const std::string& url, const std::string&, int) { told += url; });
    loader->load({.groupName = "", .url = "https://elsewhere.test/rev/Android/x"},
                 [](const std::string&, const IO::LoadedValue&) { ADD_FAILURE(); });
    EXPECT_TRUE(framesUntil([&] { return !told.empty(); }));
    engine::World::Instance().frames(300);
    EXPECT_EQ(told, "https://elsewhere.test/rev/Android/x");
}

TEST_F(Install, ATransferThatFallsSilentIsTriedAgain) {
    testFileDownloadTimeOut = 1;
    setUp();
    server->command("silence on " + Picture);
    requests();
    EXPECT_TRUE(isRed());
    EXPECT_EQ(requests().size(), 2);
}

TEST_F(Install, UnreadableListsAreFetchedOnceMore) {
    setUp();
    const std::string name = "rev." + std::to_string(Configs::InternalAssetVersion()), whole = storedText(name);
    for (const std::string& spoilt : {std::string("nonsense"), whole.substr(0, 100), std::string("<html></html>")}) {
        restart();
        engine::Files::write(engine::Files::persistentPath() + "/" + name, spoilt);
        requests();
        EXPECT_EQ(run(dataBase().setupDefaultAsync()), 1);
        EXPECT_THAT(names(requests()), ElementsAre("rev"));
        EXPECT_EQ(storedText(name), whole);
    }
    // The server's own is broken.
    restart();
    engine::Files::remove(engine::Files::persistentPath() + "/" + name);
    engine::Files::write((folder / "world/assets/rev/Android" / name).string(), std::string_view("nonsense"));
    auto setup = dataBase().setupDefaultAsync().run();
    ASSERT_TRUE(framesUntil([&] { return setup.isDone(); }));
    ASSERT_TRUE(setup.error());
    EXPECT_THROW(
        try { std::rethrow_exception(setup.error()); } catch (const std::runtime_error& error) {
            EXPECT_EQ(error.what(), "broken manifest:" + name);
            throw;
        },
        std::runtime_error);
    EXPECT_FALSE(dataBase().IsValid());
    EXPECT_THAT(names(stored()), testing::Not(testing::Contains("rev")));
}

// A server's list with another entry.
std::string listWith(const std::string& list, const std::string& name, const base::Value& entry) {
    const base::Value all = *IO::ManifestHelper::read({list.begin(), list.end()});
    const base::Deployment& settings = base::Deployment::get();
    const base::Bytes bytes = base::encryptAes(base::bytesOf(settings.manifestKey), base::bytesOf(settings.manifestIv),
                                               base::gzip(base::bytesOf(base::writeJson(all.with(name, entry)))));
    return std::string(base::textOf(bytes));
}

// A stored list is believed only as long as the files can be had as it says.
TEST_F(Install, AWrongListIsFetchedAnew) {
    setUp();
    const std::string name = "common." + std::to_string(Configs::ExternalAssetVersion()), whole = storedText(name),
                      picture = Loader::getHashFileName("hd/image/chara/chr3_1001.bundle"),
                      stored = engine::Files::persistentPath() + "/" + name;
    restart();
    engine::Files::write(stored, listWith(whole, picture, base::Value::map({{"hash", 5}})));
    requests();
    run(dataBase().setupDefaultAsync());
    EXPECT_THAT(names(requests()), ElementsAre("common"));

    restart();
    engine::Files::write(stored,
                         listWith(whole, picture, base::Value::map({{"hash", std::string(32, '0')}, {"crc", 5}})));
    run(dataBase().setupDefaultAsync());
    std::string told;
    ServiceLocator<Loader>::Instance()->addErrorNotifer(
        [&](const std::string&, const std::string& error, int) { told = error; });
    auto load =
        AsyncAssetLoader::loadAssetBundleAsync(Configs::AssetPathConverter()->convertAssetBundlePath("chr3_1001"))
            .run();
    ASSERT_TRUE(framesUntil([&] { return !told.empty(); }));
    EXPECT_EQ(GameRestarter::getEmpiricalRuleError(told), GameRestarter::ErrorType::ContentBroken);
    restart();
    run(dataBase().setupDefaultAsync());
    EXPECT_TRUE(isRed());
}

// Plain files lie under their own names, without a tag, and beside the account.
TEST_F(Install, PlainFilesAreRenewedWhenTheirListChanges) {
    write("files/bgm_title.ogg", "first");
    write("files/bgm_other.ogg", "other");
    setUp();
    engine::Files::write(Config::AccountHolder::storagePath(), std::string_view("the account"));
    auto install = [&] {
        IO::AssetDataBase::Files missing;
        for (auto& file : dataBase().getExternalExtParams(3))
            missing.emplace_back(Configs::AssetPathConverter()->convertPath(file.first, "", true), file.second);
        missing = run(AsyncAssetLoader::createUncachedList(missing, false, false));
        EXPECT_EQ(run(AsyncAssetLoader::installAssetsAsync(missing, true)), double(missing.size()));
        return missing.size();
    };
    run(dataBase().deleteUpdateExternalExt());
    server->command("damage on bgm_other.ogg");
    EXPECT_EQ(install(), 2);
    EXPECT_EQ(storedText("bgm_other.ogg"), "other");
    EXPECT_EQ(storedText("bgm_title.ogg"), "first");
    EXPECT_EQ(install(), 0);
    // An error page that a server has sent once, of whatever length.
    engine::Files::write(engine::Files::persistentPath() + "/bgm_title.ogg", "<html>" + std::string(5000, 'x'));
    EXPECT_EQ(install(), 1);
    EXPECT_EQ(storedText("bgm_title.ogg"), "first");

    write("files/bgm_title.ogg", "second");
    pack();
    restart();
    run(dataBase().setupDefaultAsync());
    run(dataBase().deleteUpdateExternalExt());
    EXPECT_EQ(storedText("bgm_title.ogg"), "");
    EXPECT_EQ(install(), 1);
    EXPECT_EQ(storedText("bgm_title.ogg"), "second");
    EXPECT_EQ(storedText("bgm_other.ogg"), "other");

    std::string account(Loader::getFileName(Config::AccountHolder::storagePath()));
    run(dataBase().deleteExternalExtFiles({{"hd/" + account, {}}, {"a/..", {}}, {"", {}}}));
    auto onto = IO::DownLoader::download(Configs::AssetHostName() + "/common/Android/" + account, "", {}).run();
    ASSERT_TRUE(framesUntil([&] { return onto.isDone(); }));
    EXPECT_TRUE(onto.error());
    EXPECT_EQ(storedText(account), "the account");
}

namespace {

// All that the lists name.
void installEverything() {
    IO::AssetDataBase& dataBase = *Singleton<IO::AssetDataBase>::Instance();
    const auto& converter = *Configs::AssetPathConverter();
    IO::AssetDataBase::Files files;
    for (const auto& [type, missing] : Install::run(dataBase.createUncachedListAsync({}, 3, false)))
        for (const auto& [name, param] : missing)
            files.emplace_back(converter.convertManifestAssetBundlePath(
                                   name, *param, type == IO::AssetDataBase::ParameterType::Internal),
                               param);
    Install::run(dataBase.deleteUpdateExternalExt());
    for (const auto& [name, param] : dataBase.getExternalExtParams(3))
        files.emplace_back(converter.convertPath(name, "", true), param);
    if (!files.empty()) Install::run(AsyncAssetLoader::installAssetsAsync(files, true));
}

}

// Whenever it is killed, the next start goes on, and nothing is left that isn't whole.
TEST_F(Install, GoesOnAfterItWasKilled) {
    if (isChild) {
        setUp();
        return installEverything();
    }
    std::mt19937 random(std::random_device{}());
    std::string large(8 << 20, 0);
    for (char& c : large) c = char(random());
    for (const char* name : {"bgm_1.bin", "bgm_2.bin", "mov_1.bin"}) write(std::string("files/") + name, large + name);
    begin();
    Process child;
    for (int i = 0; i < 20; i++) {
        startChild(child, "Install.GoesOnAfterItWasKilled");
        std::this_thread::sleep_for(std::chrono::milliseconds(random() % 500));
        child.kill();
    }
    startChild(child, "Install.GoesOnAfterItWasKilled");
    ASSERT_EQ(child.wait(), 0) << engine::Files::readText(folder / "child").value_or("");

    size_t count = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "world/assets")) {
        std::string name = entry.path().filename(), path = folder / "data/persistent" / name;
        if (!entry.is_regular_file() || name.find(".bundle.") != name.npos || name.size() == 36) continue;
        std::string stored = engine::Files::readText(path).value_or(""), right = *engine::Files::readText(entry.path());
        EXPECT_TRUE(stored == right || (stored.size() > 32 && stored.substr(32) == right)) << name;
        count++;
    }
    EXPECT_GT(count, 10);
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / "data"))
        EXPECT_THAT(entry.path().filename(), testing::Not(testing::AnyOf(HasSubstr("download-"), HasSubstr(".part"))));
}
