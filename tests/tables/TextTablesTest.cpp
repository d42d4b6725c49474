#include "app/Configs.h"
#include "core/StrId.h"
#include "engine/Stream.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "engine/files/Files.h"
#include "tables/ErrorMessageTableAccessor.h"
#include "tables/GameTableStartup.h"
#include "tables/JsonTableAccessorCore.h"
#include "tables/MessageTableAccessor.h"
#include "tables/PreGame_Title_BaseTableAccessor.h"
#include "tables/PregameDefinesTableAccessor.h"
#include "tables/PregameSoundTableAccessor.h"
#include "tables/characters/CompanyTableAccessor.h"
#include "tables/frontier/FroMessageTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/skills/Power_Color_ParameterTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "tests/Errors.h"
#include "tests/tables/GameTables.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>
#include <unistd.h>

namespace {

struct Texts : GameTables {
    Texts() { useTestParameters(); }
    ~Texts() {
        packaged.clear();
        open();
    }
    void package(const std::string& table, const std::string& rows) {
        packaged["tables/" + table + ".json.bytes"] = "{\"" + table + "\": " + rows + "}";
        open();
    }
    void open() {
        std::string file = engine::Files::temporaryPath() + "/packaged.bundle";
        std::vector<engine::BundleFile::Entry> entries;
        for (auto& [path, text] : packaged) entries.push_back({path, "text", base::bytesOf(text)});
        engine::Files::write(file, engine::BundleFile::write("packaged", entries));
        engine::Resources::open(file);
    }
    std::map<std::string, std::string> packaged;
};

}

TEST(MessageTables, StandWhereTheBeginningOfAKeySays) {
    Texts texts;
    texts.set("event_message", R"({"EVENT_MSG_1": {"jp": "event"}, "ITEM_EVENT_MSG_1": {"jp": "wrong"}})");
    texts.set("item_event_message", R"({"ITEM_EVENT_MSG_1": {"jp": "item"}})");
    MessageTableAccessor messages;
    EXPECT_EQ(messages.getMessage("EVENT_MSG_1"), "event");
    EXPECT_EQ(messages.getMessage("ITEM_EVENT_MSG_1"), "item");
    EXPECT_EQ(messages.getMessage("EVENT_MSG_2"), "");
    EXPECT_EQ(messages.getMessage("NO_MSG_1"), "");
    EXPECT_EQ(messages.getMessage(""), "");
    EXPECT_EQ(texts.reads["event_message.json"], 1);
    for (auto& route : MessageTableAccessor::tableFileNames()) {
        EXPECT_NE(messages.getTable(std::string(route.prefix) + "X"), nullptr) << route.prefix;
    }
    EXPECT_EQ(texts.reads.size(), 66);
}

TEST(MessageTables, AreOpenedOneAFrame) {
    Texts texts;
    engine::World world;
    auto& routes = MessageTableAccessor::tableFileNames();
    std::vector<float> expected, progress;
    for (auto& route : routes) {
        texts.set(route.tableName, "{\"" + std::string(route.prefix) + "1\": {\"jp\": \"" + route.tableName + "\"}}");
        expected.push_back(static_cast<float>(expected.size()) / 66);
    }
    expected.insert(expected.end(), {1, 1}); // with the last table, and at the end
    auto messages = Singleton<MessageTableAccessor>::share();
    auto setup = messages->setupAsync().subscribe([&](float value) { progress.push_back(value); });
    for (int frame = 0; frame < 70; ++frame) world.frame();
    EXPECT_EQ(progress, expected);
    auto reads = texts.reads;
    EXPECT_EQ(reads.size(), 66);
    for (auto& route : routes) EXPECT_EQ(messages->getMessage(std::string(route.prefix) + "1"), route.tableName);
    EXPECT_EQ(texts.reads, reads);
}

TEST(MessageTables, ArePackagedForTheTimeBeforeTheBundle) {
    Texts texts;
    texts.package("pregame_message", R"({"A": {"jp": "packaged"}, "none": {"jp": null}})");
    EXPECT_EQ(PregameMessageTableAccessor().getMessage("A"), "packaged");
    EXPECT_EQ(PregameMessageTableAccessor().getMessage("none"), "");
    EXPECT_EQ(PregameMessageTableAccessor().getMessage("B"), "");
    expectError("table reset is failed: error_message.json");
    EXPECT_EQ(ErrorMessageTableAccessor().getMessage("A"), "");
    texts.package("error_message", R"({"A": {"jp": "an error"}})");
    EXPECT_EQ(ErrorMessageTableAccessor().getMessage("A"), "an error");

    std::string json = R"({"pregame_message": {"A": {"jp": "from the bundle"}}})";
    texts.files["pregame_message.json"] = base::Bytes(json.begin(), json.end());
    EXPECT_EQ(PregameMessageTableAccessor().getMessage("A"), "from the bundle");
}

TEST(JsonTables, ReadCellsByKeyAndByHash) {
    Texts texts;
    texts.package(
        "pregame_defines",
        R"({"wait": {"value": "2.5"}, "ids": {"value": ["a", null]}, "url": {"value": "u"}, "flag": {"value": 1}})");
    texts.package("pregame_title_base", R"({"t": {"startAt": "2020/01/01", "modelNames": []}})");
    texts.package("pregame_sound", R"({"s": {"volume": 1, "type": 2, "cueName": "c"}})");
    PregameDefinesTableAccessor defines;
    EXPECT_EQ(defines.getDouble("wait"), 2.5);
    EXPECT_EQ(defines.getString("url"), "u");
    EXPECT_EQ(defines.getString("none"), std::nullopt);
    EXPECT_EQ(defines.getStringArray("ids").toArray(), (std::vector<std::string>{"a", ""}));
    EXPECT_TRUE(defines.getStringArray("none") == nullptr);
    EXPECT_THROW(defines.getBool("flag"), base::WrongKind);
    EXPECT_THROW(defines.getStringArray("ids")[2], std::out_of_range);

    PreGame_Title_BaseTableAccessor titles;
    EXPECT_EQ(titles.getStartAt(titles.HashKeys()[0]), "2020/01/01");
    EXPECT_TRUE(titles.getModelNames("t"));
    EXPECT_EQ(titles.getEndAt("none"), "");
    PregameSoundTableAccessor sounds;
    EXPECT_EQ(sounds.getVolume("s"), 1.0f);
    EXPECT_EQ(sounds.getType(base::hashName("s")), 2);
    EXPECT_EQ(sounds.Keys(), std::vector<std::string>{"s"});
}

TEST(SkillTable, DescribesParametersPointByPoint) {
    Texts texts; // under which a message's text is its own key
    texts.set("skillActive",
              R"({"two": {"paramDesc": "[[\"a\", \"b {0}\", 5], [null, \"\"]]"}, "empty": {"paramDesc": "[]"},
        "none": {}, "short": {"paramDesc": "[[\"a\"]]"}, "number": {"paramDesc": "[[1, \"b\"]]"}, "text": {"paramDesc": "SKILL_MSG_1"}})");
    SkillactiveTableAccessor skills;
    auto two = *skills.getParamDesc(StrId::cnv("two"));
    ASSERT_EQ(two.size(), 2);
    EXPECT_EQ(two[0].desc, "b {0}");
    EXPECT_EQ(two[1].name, std::nullopt);
    EXPECT_EQ(two[1].desc, "");
    EXPECT_EQ(skills.getParamDesc(StrId::cnv("empty"))->size(), 0);
    EXPECT_FALSE(skills.getParamDesc(base::hashName("none")).has_value());
    EXPECT_FALSE(skills.getParamDesc(base::hashName("nobody")).has_value());
    for (const char* key : {"short", "number", "text"}) {
        EXPECT_THROW(skills.getParamDesc(base::hashName(key)), std::exception) << key;
    }
}

TEST(TableFile, CanBeLooseForDevelopers) {
    Texts texts;
    std::string folder = Configs::MsgpackFilePath();
    if (folder.starts_with("file://")) folder.erase(0, 7);
    Configs::IsAssetBundleTableLoad(false);
    Configs::setLoadTargets(Configs::LoadTarget::Local, Configs::LoadTarget::Local, Configs::LoadTarget::Local);
    engine::Files::write(folder + "loose.json.bytes", texts.files["company.json"]);
    EXPECT_NE(TableResources::load2("loose.json", false), nullptr);
    EXPECT_EQ(TableResources::load2("company.json", false), nullptr);
    EXPECT_NE(TableResources::load2("company.json", true), nullptr);
    for (const char* name : {"../loose.json", "x/../loose.json", "/etc/passwd"}) {
        EXPECT_EQ(TableResources::load2(name, false), nullptr) << name;
    }
    engine::Files::remove(folder + "loose.json.bytes");
    Configs::IsAssetBundleTableLoad(true);
}

TEST(MessageTables, OfFrontierMapsAreOpenOneAtATime) {
    Texts texts;
    texts.set("frontier_map", R"({"m1": {"msgTableName": "map1"}, "m2": {"msgTableName": "map2"}, "m3": {}})");
    texts.set("System_Message/map1", R"({"A": {"jp": "one"}})");
    texts.set("System_Message/map2", R"({"A": {"jp": "two"}})");
    FroMessageTableAccessor messages;
    EXPECT_EQ(messages.getMessage("A", StrId::cnv("m1")), "one");
    EXPECT_EQ(messages.getMessage("B", StrId::cnv("m1")), "");
    EXPECT_EQ(messages.getMessage("A", StrId::cnv("m2")), "two");
    EXPECT_EQ(messages.getMessage("A", StrId::cnv("m1")), "one");
    EXPECT_EQ(texts.reads["map1.json"], 2); // it was given back in between
    EXPECT_EQ(messages.getMessage("A", StrId::cnv("m3")), "");
    EXPECT_EQ(messages.getMessage("A", {}), "");
}

TEST(TableFile, GivesNewValuesAfterARestart) {
    Texts texts;
    auto read = [] {
        return std::pair(Singleton<CatalogTableAccessor>::Instance()->get(StrId::cnv("a"))->rarity,
                         Singleton<Power_Color_ParameterTableAccessor>::Instance()->get("a")->effectType);
    };
    texts.set("catalog", R"({"a": {"rare": 1}})");
    texts.set("power_color_parameter", R"({"a": {"color": [1, 1, 1, 1], "effectType": 1}})");
    EXPECT_EQ(read(), std::pair(uint8_t{1}, 1));
    texts.set("catalog", R"({"b": {}, "a": {"rare": 2}})");
    texts.set("power_color_parameter", R"({"a": {"color": [1, 1, 1, 1], "effectType": 2}})");
    EXPECT_EQ(read(), std::pair(uint8_t{1}, 1));
    Singleton<TableAccessor>::Instance()->unloadAll();
    SingletonClassCollection::release();
    EXPECT_EQ(read(), std::pair(uint8_t{2}, 2));
}

TEST(TableFile, CanBeAnAsset) {
    Texts texts;
    texts.set("company", R"({"c": {"name": "n"}})");
    AssetTable<MsgPackTable::CompanyTableAccessorBase> table(texts.files["company.json"], "company");
    EXPECT_EQ(table.getName(StrId::cnv("c")), "n");
    EXPECT_EQ(table.Keys(), std::vector<std::string>{"c"});
    EXPECT_TRUE(texts.reads.empty());
}

TEST(TableStartup, OpensOneTableAFrame) {
    Texts texts;
    engine::World world;
    std::vector<float> progress;
    bool isOver = false;
    auto run = [&] {
        progress.clear();
        isOver = false;
        return Singleton<GameTableStartup>::Instance()->setupAsync().subscribe(
            [&](float value) { progress.push_back(value); }, {}, [&] { isOver = true; });
    };
    engine::Subscription first = run();
    for (int i = 0; i < 200 && !isOver; ++i) world.frame();
    ASSERT_TRUE(isOver);
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_EQ(progress[0], 0);
    EXPECT_FLOAT_EQ(progress[1], 1 / 66.f / 25);
    EXPECT_EQ(std::vector<float>(progress.end() - 2, progress.end()), (std::vector<float>{24 / 25.f, 1}));
    EXPECT_EQ(progress.size(), 68 + 24 + 1);
    EXPECT_TRUE(Singleton<Power_Color_ParameterTableAccessor>::Valid());
    EXPECT_EQ(texts.reads["system_message.json"], 1);

    engine::Subscription second = run();
    EXPECT_EQ(progress, std::vector<float>{1});
    EXPECT_TRUE(isOver);
}

TEST(TableFile, IsReadOnceThoughTwoWaitForIt) {
    Texts texts;
    engine::World world;
    auto cache = Singleton<TableAccessor>::Instance();
    std::vector<TableAccessor::File> files;
    std::vector<engine::Subscription> reads;
    std::string error;
    auto read = [&](const char* name) {
        reads.push_back(cache->load2Async(name, false)
                            .subscribe([&](const TableAccessor::File& file) { files.push_back(file); },
                                       [&](std::exception_ptr e) {
                                           try {
                                               std::rethrow_exception(e);
                                           } catch (const std::exception& e) {
                                               error = e.what();
                                           }
                                       }));
    };
    read("company.json");
    read("company.json");
    read("nowhere.json");
    for (int i = 0; i < 1000 && (files.size() < 2 || error.empty()); ++i) {
        world.frame();
        usleep(1000);
    }
    ASSERT_EQ(files.size(), 2);
    EXPECT_EQ(error, "no such table file");
    EXPECT_EQ(files[0], files[1]);
    cache->unload("company.json"); // one of two
    read("company.json");
    ASSERT_EQ(files.size(), 3);
    EXPECT_EQ(files[2], files[0]);
}

TEST(JsonTables, CanBePlainMaps) {
    Texts texts;
    texts.package("assetbundle", R"({"a": {"path": "p"}, "b": 5})");
    JsonTableAccessorCore table;
    EXPECT_TRUE(table.reset("assetbundle.json", "assetbundle"));
    EXPECT_EQ((*table.get("a"))["path"].asText(), "p");
    EXPECT_EQ(table.get("b"), nullptr);
    EXPECT_FALSE(table.reset("assetbundle.json", "other"));
    EXPECT_NE(table.get("a"), nullptr);
}
