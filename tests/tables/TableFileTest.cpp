#include "engine/machine/Device.h"
#include "tables/TableAccessorCore.h"
#include "tables/TableColumns.h"
#include "tables/TableExType.h"
#include "tests/Copies.h"
#include "tests/tables/TableBundle.h"
#include <gtest/gtest.h>
#include <random>

namespace {

class Things : public TableColumns {
public:
    using TableColumns::TableColumns;
    Text getName{this, "name"};
    Bool getFlag{this, "flag"};
    SByte getSByte{this, "n"};
    Byte getByte{this, "n"};
    Short getShort{this, "n"};
    UShort getUShort{this, "n"};
    Int getInt{this, "n"};
    UInt getUInt{this, "n"};
    Long getLong{this, "n"};
    Float getFloat{this, "n"};
    Id getId{this, "n"};
    Date getDate{this, "date"};
    Text getOther{this, {"other", 0x1234}};
    Texts getNames{this, "names"};
    Floats getNumbers{this, "numbers"};
    UInts getUInts{this, "numbers"};
    Ints getInts{this, "numbers"};
    Bytes getBytes{this, "numbers"};
};
using ThingsTable = TableFile<Things, "things">;

}

TEST(TableFile, ReadsEachCellByKeyAndByHash) {
    TableBundle bundle;
    bundle.add("things", R"({
        "a": {"name": "Ako", "flag": true, "n": -1, "date": "2019/04/01 15:00:00", "names": ["x", "", "あ"],
              "numbers": [-1, 2.9, 4294967296, 300]},
        "b": {"n": 300.9, "flag": 1, "name": 5, "numbers": []},
        "c": {"n": 4294967297}})");
    ThingsTable table;
    EXPECT_EQ(table.Keys(), (std::vector<std::string>{"a", "b", "c"}));

    EXPECT_EQ(table.getName("a"), "Ako");
    EXPECT_EQ(table.getName(base::hashName("a")), "Ako");
    EXPECT_TRUE(table.getFlag("a"));
    EXPECT_EQ(table.getSByte("a"), -1);
    EXPECT_EQ(table.getByte("a"), 255);
    EXPECT_EQ(table.getUShort("a"), 65535);
    EXPECT_EQ(table.getUInt("a"), 4294967295);
    EXPECT_EQ(table.getLong("a"), -1);
    EXPECT_EQ(table.getId("a"), base::Hash{4294967295});
    EXPECT_EQ(table.getDate("a").text("yyyy-MM-dd HH:mm zzz"), "2019-04-01 15:00 +09:00");

    EXPECT_EQ(table.getSByte("b"), 44); // the low bits of 300
    EXPECT_EQ(table.getInt("b"), 300);
    EXPECT_EQ(table.getFloat("b"), 300.9f);
    EXPECT_FALSE(table.getFlag("b")); // 1 is no truth value
    EXPECT_EQ(table.getName("b"), "");
    EXPECT_EQ(table.getInt("c"), INT32_MAX);
    EXPECT_EQ(table.getUInt("c"), 1);
    EXPECT_EQ(table.getLong("c"), 4294967297);

    // Elements of arrays are cut at the bounds, cells keep the low bits.
    EXPECT_EQ(table.getUInts("a").toArray(), (std::vector<uint32_t>{0, 2, 4294967295, 300}));
    EXPECT_EQ(table.getInts("a").toArray(), (std::vector<int32_t>{-1, 2, INT32_MAX, 300}));
    EXPECT_EQ(table.getBytes("a")[3], 44);
    EXPECT_EQ(table.getNumbers("a")[1], 2.9f);
}

TEST(TableFile, TellsMissingRowsFromMissingColumns) {
    TableBundle bundle;
    bundle.add("things", R"({"a": {"name": "Ako"}, "b": {"numbers": []}})");
    ThingsTable table;
    for (const char* key : {"a", "none"}) {
        EXPECT_EQ(table.getInt(key), 0) << key;
        EXPECT_FALSE(table.getFlag(key)) << key;
        EXPECT_EQ(table.getOther(key), "") << key;
        EXPECT_EQ(table.getDate(key), base::DateTime()) << key;
        EXPECT_EQ(table.getNumbers(key).Count(), 0) << key;
    }
    EXPECT_TRUE(table.getNumbers("none") == nullptr);
    EXPECT_THROW(table.getNumbers("none")[0], std::out_of_range);
    EXPECT_TRUE(table.getNumbers("a"));
    EXPECT_EQ(table.getNames(base::hashName("a"))[0], "");
    EXPECT_TRUE(table.getNumbers("b"));

    EXPECT_TRUE(table.containsKeyHash(base::hashName("a")));
    EXPECT_FALSE(table.containsKeyHash(base::hashName("none")));
    EXPECT_FALSE(table.containsKey(""));
    EXPECT_EQ(table.getKeyFromHash(base::hashName("b")), "b");
    EXPECT_EQ(table.getKeyFromHash({5}), std::nullopt);
    EXPECT_EQ(table.getHashFromKey("none"), base::Hash());
}

TEST(TableFile, RemembersARowInTheFormInWhichItWasAsked) {
    TableBundle bundle;
    bundle.add("things", R"({"a": {"n": 1}, "b": {"n": 2}})");
    ThingsTable table;
    EXPECT_EQ(table.getInt("a"), 1);
    EXPECT_EQ(table.getInt(base::Hash()), 0);
    EXPECT_EQ(table.getInt(base::hashName("b")), 2);
    EXPECT_EQ(table.getInt("a"), 1);
    EXPECT_EQ(table.getInt("none"), 0);
    EXPECT_EQ(table.getInt("a"), 1);
    EXPECT_EQ(table.getInt(""), 0);
    EXPECT_EQ(table.AccessCount, 7);

    bundle.add("things", R"({"a": {"n": 9}})");
    Singleton<TableAccessor>::Instance()->clear();
    table.reset("things.json", "things", false);
    EXPECT_EQ(table.getInt("a"), 9);
    EXPECT_EQ(table.HashKeys(), std::vector{base::hashName("a")});
}

TEST(TableFile, IsReadOnceAndStaysWhileItIsUsed) {
    TableBundle bundle;
    bundle.add("things", R"({"a": {"name": "Ako", "numbers": [1.5]}})");
    auto first = std::make_unique<ThingsTable>();
    auto second = std::make_unique<ThingsTable>();
    auto numbers = second->getNumbers("a");
    EXPECT_EQ(bundle.reads["things.json"], 1);

    first.reset();
    Singleton<TableAccessor>::Instance()->unloadAll(); // as a restart does
    EXPECT_EQ(second->getName("a"), "Ako");
    ThingsTable third;
    EXPECT_EQ(bundle.reads["things.json"], 2);
    second.reset();
    EXPECT_EQ(numbers[0], 1.5f);
}

TEST(TableFile, TellsAboutFilesThatCannotBeRead) {
    static std::vector<std::string> told;
    TableResources::addErrorNotifer([](auto& name, auto& message) { told.push_back(name + ": " + message); });
    TableBundle bundle;
    EXPECT_THROW(ThingsTable(), std::runtime_error);
    bundle.files["things.json"] = {0x85, 1};
    EXPECT_THROW(ThingsTable(), std::runtime_error);
    bundle.files["things.json"] = {0x81, 1, 0x80}; // sound, but without keys
    EXPECT_THROW(ThingsTable(), std::runtime_error);
    EXPECT_EQ(told, std::vector<std::string>(3, "things.json: sheet exception"));
    EXPECT_EQ(bundle.reads["things.json"], 3);
}

TEST(TableFile, WritesTheBytesThatOthersRead) {
    std::string file(base::textOf(TableResources::convertJsonToMessagePack(
        R"({"t": {"a": {"x": [1.5, -1, -128, 128, 200, 4294967296, "", null, true], "y": {"k": 1}}}, "u": {"b": {}}})")));
    EXPECT_EQ(file.substr(0, 6), "\x85\xCE\xB4\x8E\x44\xEC");
    // Row "a", column "x" with its cells, column "y" with a map that keeps its names.
    using namespace std::string_literals;
    std::string row = "\x81\xCE\xE8\xB7\xBE\x43\x82\xCE\x8C\xDC\x16\x83\x99\xCA\x3F\xC0\0\0\xFF\xD0\x80\xD1\0\x80"
                      "\xD1\0\xC8\xD3\0\0\0\x01\0\0\0\0\xA0\xC0\xC3\xCE\xFB\xDB\x26\x15\x81\xA1k\x01"s;
    EXPECT_EQ(file.substr(file.size() - row.size()), row);
    ParameterTable::Handle handle(base::Bytes(file.begin(), file.end()));
    EXPECT_EQ(handle.Keys()->names(), (std::vector<std::string>{"a", "b"})); // of all members

    for (const char* bad :
         {"[]", R"({"t": {}})", R"({"t": {"a": 5}})", R"({"t": 1})", R"({"t": {"あ": {}, "B": {}}})"}) {
        EXPECT_THROW(TableResources::convertJsonToMessagePack(bad), std::exception) << bad;
    }
}

TEST(TableFile, ReadsEveryFormOfMessagePack) {
    auto read = [](const std::string& value) {
        std::string file = "\x81\x01" + value;
        auto table = Hvc::AppPlugin::prmTblSetup(base::Bytes(file.begin(), file.end()));
        return ParameterTable::Value(prmTblTable(table, {1})).Ptr().table ? table : nullptr;
    };
    auto number = [&](const std::string& value) { return prmTblNumber(prmTblTable(read(value), {1})); };
    auto text = [&](const std::string& value) {
        auto table = read(value);
        return std::string(prmTblStr(prmTblTable(table, {1})));
    };
    using namespace std::string_literals;
    EXPECT_EQ(number("\xCC\xC8"), 200);
    EXPECT_EQ(number("\xCE\xFF\xFF\xFF\xFF"), 4294967295);
    EXPECT_EQ(number("\xCF\xFF\xFF\xFF\xFF\xFF\xFF\xFF\xFF"), 18446744073709551616.0);
    EXPECT_EQ(number("\xD3\x80\0\0\0\0\0\0\0"s), -9223372036854775808.0);
    EXPECT_EQ(number("\xCB\xC0\x04\0\0\0\0\0\0"s), -2.5);
    EXPECT_EQ(text("\xD9\x02hi"), "hi");
    EXPECT_EQ(text("\xDA\0\x02hi"s), "hi");
    EXPECT_EQ(text("\xC4\x02hi"), "hi");

    std::string deep = "\x81\x01" + std::string(63, '\x91') + "\x01";
    EXPECT_TRUE(Hvc::AppPlugin::prmTblSetup(base::Bytes(deep.begin(), deep.end())));
    deep.insert(2, "\x91");
    EXPECT_FALSE(Hvc::AppPlugin::prmTblSetup(base::Bytes(deep.begin(), deep.end())));
}

// Whatever a damaged file holds, it is refused or read, and every getter answers.
TEST(TableFile, SurvivesDamage) {
    const base::Bytes good = TableResources::convertJsonToMessagePack(
        R"({"things": {"a": {"name": "Ako", "n": 5, "names": ["x", "y"], "numbers": [1, 2.5], "m": {"k": [1]}},
                       "b": {"name": "Eri", "n": 6, "names": [], "numbers": [70000]}}})");
    std::mt19937 random(1);
    TableBundle bundle;
    const int copies = damagedCopies();
    int readable = 0;
    for (int i = 0; i < copies; ++i) {
        base::Bytes& file = bundle.files["things.json"] = good;
        for (int n = random() % 3; n >= 0; --n) file[random() % file.size()] = static_cast<uint8_t>(random());
        if (random() % 4 == 0) file.resize(random() % file.size());
        try {
            ThingsTable table;
            ++readable;
            for (const char* key : {"a", "b"}) {
                table.getName(key);
                table.getFloat(key);
                table.getNames(key).toArray();
                table.getNumbers(key).toArray();
            }
        } catch (const std::exception&) {
        }
    }
    EXPECT_GT(readable, copies / 10);
}

TEST(TableDates, AreJapanTime) {
    auto now = std::exchange(engine::device().now, [] { return base::DateTime::of(2020, 6, 1); });
    struct {
        const char *written, *read;
    } cases[] = {{"2019/04/01 15:00:00", "2019-04-01 15:00:00"},
                 {"2019-04-01T15:00:00.5Z", "2019-04-01 15:00:00"},
                 {"2019/4/1", "2019-04-01 00:00:00"},
                 {"12/31 23:59", "2020-12-31 23:59:00"}};
    for (auto& c : cases) {
        EXPECT_EQ(TableExType::stringToDateTime(c.written).text("yyyy-MM-dd HH:mm:ss zzz"),
                  std::string(c.read) + " +09:00");
    }
    EXPECT_EQ(TableExType::stringToDateTime("abc"), base::DateTime());
    EXPECT_FALSE(TableExType::isParse(""));
    engine::device().now = now;
}

TEST(TableAccessorCore, OpensAnyTableUntilARestart) {
    TableBundle tables;
    tables.add("shop", R"({"a": {"name": "Ako"}, "b": {"name": "Bo"}, "c": {"name": "Bo"}})");
    auto shop = Singleton<TableAccessorCore>::Instance();
    EXPECT_THROW(shop->reset("nowhere.json", "nowhere"), std::exception);
    EXPECT_TRUE(shop->reset("shop.json", "shop"));
    EXPECT_EQ(shop->Count(), 3);
    EXPECT_EQ(shop->lookupKey("name", "Bo"), "b");
    EXPECT_EQ(shop->lookupKey("price", "Bo"), std::nullopt);
    EXPECT_EQ(shop->getKeyFromHash(base::hashName("c")), "c");
    EXPECT_THROW(shop->getKeyFromHash(base::hashName("d")), std::out_of_range);
    Singleton<TableAccessor>::Instance()->unloadAll();
    EXPECT_FALSE(shop->get("a"));
}
