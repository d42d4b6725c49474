/*
 * Checks the value type that holds numbers, text, lists, maps or shared objects, and the ordered
 * map. Kinds are kept apart: as wants the exact one, while asInt and asInt64 convert between whole
 * numbers. Maps keep the order of their entries and refuse repeated keys when they are built from
 * a list. Parts taken out of a value stay usable when it has gone.
 */
#include "base/Value.h"
#include <cmath>
#include <gtest/gtest.h>

using base::Hash;
using base::Value;

TEST(Value, KeepsEachKindApart) {
    EXPECT_TRUE(Value(int8_t{5}).is<int8_t>());
    EXPECT_TRUE(Value(5).is<int32_t>());
    EXPECT_TRUE(Value(5L).is<int64_t>());
    EXPECT_TRUE(Value(5LL).is<int64_t>());
    EXPECT_TRUE(Value(uint16_t{5}).is<uint16_t>());
    EXPECT_TRUE(Value(1.5f).is<float>());
    EXPECT_TRUE(Value("a").isText());
    EXPECT_TRUE(Value(true).isBool());
    // An empty optional becomes null, while one that holds an empty text stays a text.
    EXPECT_TRUE(Value(std::optional<std::string>()).isNull());
    EXPECT_EQ(Value(std::optional<std::string>("")), Value(""));
    // Equality compares the kind as well as the number. alike lets whole numbers of different
    // widths match, but not an int and a double.
    EXPECT_NE(Value(5), Value(5L));
    EXPECT_TRUE(Value::alike(Value(5), Value(5L)));
    EXPECT_FALSE(Value::alike(Value(5), Value(5.0)));
    // asInt64 keeps all 64 bits, so the largest uint64_t reads as -1, whereas asInt refuses what
    // doesn't fit into 32 bits.
    EXPECT_EQ(Value(~uint64_t{0}).asInt64(), -1);
    EXPECT_THROW(Value(~uint64_t{0}).asInt(), base::WrongKind);
    EXPECT_THROW(Value(int64_t{1} << 40).asInt(), base::WrongKind);
    EXPECT_THROW(Value("5").asInt(), base::WrongKind);
    EXPECT_THROW(Value(5).as<int64_t>(), base::WrongKind);
    EXPECT_THROW(Value(static_cast<const char*>(nullptr)), base::NullArgument);
}

TEST(Value, MapsKeepOrderAndTellWhatIsMissing) {
    Value map = Value::map({{"b", 1}, {"a", Value::list({1, "x"})}, {Hash{7}, "seven"}});
    std::string keys;
    for (auto [key, value] : map.asMap()) keys += key.string();
    EXPECT_EQ(keys, "ba7");
    EXPECT_EQ(map[Hash{7}].asText(), "seven");
    EXPECT_EQ(map.find("7"), nullptr); // a text is no hash
    EXPECT_THROW(map["c"], base::KeyNotFound);
    EXPECT_THROW(map.find(static_cast<const char*>(nullptr)), base::NullArgument);
    EXPECT_THROW(Value(5).find("a"), base::WrongKind);
    EXPECT_THROW(Value::map({{"a", 1}, {"a", 2}}), base::DuplicateKey);
    // The repeated key doesn't stand next to its first use, so comparing neighbours alone wouldn't
    // find it.
    EXPECT_THROW(Value::map({{"", 1}, {"a", 2}, {"", 3}}), base::DuplicateKey);
    EXPECT_THROW(Value::map({{Hash{7}, 1}, {"a", 2}, {Hash{7}, 3}}), base::DuplicateKey);
    EXPECT_THROW(map["a"][2], std::out_of_range);
    // with replaces b where it stands and gives a new map: in the next check map still has b as 1.
    // That check also shows that order plays no part in equality.
    EXPECT_EQ(map.with("b", 2).describe(), "{b: 2, a: [1, \"x\"], 7: \"seven\"}");
    EXPECT_EQ(map.without("a"), Value::map({{Hash{7}, "seven"}, {"b", 1}}));
}

TEST(Value, PartsOutliveTheWhole) {
    Value inner;
    {
        Value whole = Value::map({{"list", Value::list({"a long text that needs memory of its own", 2})}});
        // inner must hold its own share of the text, as both whole and moved end with this block.
        inner = whole["list"][0];
        Value moved = std::move(whole);
        EXPECT_EQ(moved["list"].size(), 2u);
    }
    EXPECT_EQ(inner.asText(), "a long text that needs memory of its own");
    auto make = [] { return Value::map({{"key", Value::list({"taken from a temporary"})}}); };
    // Before C++23 the temporary from make() has gone when the loop body starts, so what asMap()
    // returns must keep the entries alive by itself.
    for (auto [key, value] : make().asMap()) {
        EXPECT_EQ(key.text(), "key");
        EXPECT_EQ(value[0].asText(), "taken from a temporary");
    }
    for (const Value& value : make()["key"].asList()) EXPECT_EQ(value.asText(), "taken from a temporary");
    auto text = make()["key"][0].asText();
    EXPECT_EQ(text, "taken from a temporary");
}

TEST(Value, LargeMapsFindEveryKey) {
    // The counts lie on both sides of 16, just past 32 and far above: lookup and the search for
    // repeated keys must work at each size.
    for (int count : {15, 16, 17, 33, 1000}) {
        Value::Map map;
        for (int i = 0; i < count; ++i) map.set("key" + std::to_string(i), i);
        Value value(map);
        for (int i = 0; i < count; ++i) ASSERT_EQ(value["key" + std::to_string(i)].asInt(), i);
        // The beginning of each key here, but no key itself.
        EXPECT_EQ(value.find("key"), nullptr);
        std::vector<Value::Entry> twice;
        for (auto [key, its] : value.asMap()) twice.push_back({key, its});
        // Even the smallest map has key3, and its second entry comes at the far end.
        twice.push_back({"key3", 0});
        EXPECT_THROW(Value::map(twice), base::DuplicateKey);
    }
}

TEST(Value, ObjectsComeBackOnlyAsWhatTheyAre) {
    auto text = std::make_shared<std::string>("x");
    Value value = Value::object(text);
    EXPECT_EQ(value.asObject<std::string>(), text);
    // For a wrong type objectIf gives null, where asObject throws.
    EXPECT_EQ(value.objectIf<int>(), nullptr);
    EXPECT_THROW(value.asObject<int>(), base::WrongKind);
    EXPECT_TRUE(Value::object(std::shared_ptr<int>()).isNull());
}

TEST(OrderedMap, WalksInOrderOfArrival) {
    base::OrderedMap<std::string, int> map;
    for (int i = 0; i < 100; ++i) map[std::to_string(i)] = i;
    // A new value leaves 3 in its old place.
    map.set("3", 333);
    EXPECT_FALSE(map.add("4", 0));
    EXPECT_TRUE(map.erase("0"));
    EXPECT_FALSE(map.erase("0"));
    // 0 has gone already, so 50 to 99 are erased, which makes 50 entries. The upper bound spares
    // 3, which now holds 333.
    EXPECT_EQ(map.eraseIf([](auto& entry) { return entry.second >= 50 && entry.second < 100; }), 50u);
    // Erased and added again, 0 goes to the end, so the walk below meets 1 to 49 and then 0.
    map["0"] = 0;
    int at = 1;
    for (auto& [key, value] : map) {
        EXPECT_EQ(key, std::to_string(at));
        EXPECT_EQ(map.at(key), at == 3 ? 333 : at);
        at = at == 49 ? 0 : at + 1;
    }
    EXPECT_EQ(map.size(), 50u);
    EXPECT_EQ(map.find("70"), nullptr);
}

TEST(Value, FindsManyKeysInAnyOrder) {
    Value map = Value::map({{"a", 1}, {"second", 2}, {"hp", 3}, {"equipped_unit_id", 4}, {"passive_skills_of_all", 5}});
    // The results stand in the order of the request, not of the map, with null for a missing key.
    auto [last, none, first, middle] = map.find({"passive_skills_of_all", "nothing", "a", "equipped_unit_id"});
    EXPECT_EQ(last->asInt(), 5);
    EXPECT_EQ(none, nullptr);
    EXPECT_EQ(first->asInt(), 1);
    EXPECT_EQ(middle->asInt(), 4);
    uint32_t next = 0;
    for (int turn = 0; turn < 2; ++turn) {
        for (const char* key : {"a", "second", "hp", "no", "equipped_unit_id"}) {
            // next goes into each call and isn't reset after a miss or for the second turn, yet
            // the result must equal that of a plain lookup.
            const Value* found = map.find(key, next);
            EXPECT_EQ(found ? found->asInt() : 0, map.contains(key) ? map[key].asInt() : 0) << key;
        }
    }
}
