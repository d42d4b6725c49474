/*
 * Reads records over good, missing and misshapen values and pins down what each getter gives or
 * throws. Every.def is included twice, once to make the class Every and once to make the schema
 * lines for it, so that getters and Schema::check can be held against each other over the same
 * bodies. The later tests cover a record without a value, the lifetime of the answer behind a
 * record, and the conversion of whole lists and maps.
 */
#include "net/webapi/records/Account.h"
#include "net/webapi/records/Home.h"
#include "net/webapi/wire/Schema.h"
#include <functional>
#include <gtest/gtest.h>

using base::Value;

namespace {

// clang-format off
#include "net/webapi/wire/RecordWords.h"
#include "tests/net/webapi/Every.def"
#include "net/webapi/wire/NoWords.h"

#include "net/webapi/wire/SchemaWords.h"
// The same list as above, now read as table rows. The words have another meaning in each
// inclusion, which is why NoWords.h comes before the next set.
constexpr WebApi::Schema::Line everyLines[] = {
#include "tests/net/webapi/Every.def"
};
#include "net/webapi/wire/NoWords.h"
// clang-format on

// What a getter gave, in short.
template <class T>
std::string tell(const T& value) {
    // This has to come before the arithmetic branch, because bool is arithmetic too and true would
    // be told as "1".
    if constexpr (std::is_same_v<T, bool>) {
        return value ? "yes" : "no";
    } else if constexpr (std::is_arithmetic_v<T>) {
        // Any number but 1.5 loses its fraction here, so 2.7 would be told as "2". The table keeps
        // to 1 and 1.5 for that reason.
        return value == 1.5 ? "1.5" : std::to_string(static_cast<int>(value));
    } else if constexpr (std::is_same_v<T, std::string>) {
        return value;
    } else if constexpr (std::is_same_v<T, WebApi::Map>) {
        return "map of " + std::to_string(value.size());
    } else if constexpr (std::is_same_v<T, Every::OneType>) {
        // A record has three states worth telling apart: no record at all, a record over something
        // that offers no keys, and one whose id can be read.
        if (!value) return "none";
        return value.AsMapAny().empty() ? "no keys" : "record " + std::to_string(value.Id());
    } else if constexpr (requires { value.has_value(); }) {
        // An optional is told as its content, so the same words serve for required and optional
        // getters.
        return value ? tell(*value) : "none";
    } else {
        // Unlike a plain array, a list of records can itself be absent, and it must be asked
        // before it is walked.
        if constexpr (std::is_same_v<T, WebApi::Records<Every::OneType>>) {
            if (!value) return "none";
        }
        std::string out;
        // The element type is spelled out because a std::vector<bool> hands out proxies. With auto
        // such a proxy would match none of the branches above.
        for (typename std::decay_t<decltype(value.begin())>::value_type element : value)
            out += (out.empty() ? "" : " ") + tell(element);
        return "[" + out + "]";
    }
}

// Reads one getter on a fresh record and turns the exception, if one comes, into a word for the
// table. Telling the value happens inside the try as well, so a failure while walking a list
// counts as the getter's outcome.
template <class T>
std::string outcome(T (Every::*getter)() const, const Value& value) {
    try {
        return tell((Every(value).*getter)());
    } catch (const base::KeyNotFound&) {
        return "NO KEY";
    } catch (const base::WrongKind&) {
        return "KIND";
    } catch (const base::NullArgument&) {
        return "NULL";
    }
}

TEST(Record, GetterGivesOrThrows) {
    using E = Every;
    // One row for each getter. outcomes[i] belongs to held[i], so both have to keep the same order
    // and length. In the rows whose key ends in 2 a missing key gives "none" instead of "NO KEY",
    // but a null list still throws. A null under a_record is no record, while under a_record2 it
    // is a record without keys.
    struct Getter {
        const char* key;
        std::function<std::string(const Value&)> read;
        const char* outcomes[10];
    };
    // The getters differ in their return types. Wrapping each one in a function from body to text
    // lets them share one table.
    auto get = [](auto getter) { return [=](const Value& value) { return outcome(getter, value); }; };
    // clang-format off
    // The key holds:                     nothing   null       true       1          1.5        "a"        [1, 1]   ["a", null] [{id}, null] {id}
    const Getter getters[] = {
        {"an_integer", get(&E::AnInteger),         {"NO KEY", "KIND", "KIND", "1", "KIND", "KIND", "KIND", "KIND", "KIND", "KIND"}},
        {"an_integer2", get(&E::AnInteger2),       {"none", "KIND", "KIND", "1", "KIND", "KIND", "KIND", "KIND", "KIND", "KIND"}},
        {"a_number", get(&E::ANumber),             {"NO KEY", "KIND", "KIND", "1", "1.5", "KIND", "KIND", "KIND", "KIND", "KIND"}},
        {"a_number2", get(&E::ANumber2),           {"none", "KIND", "KIND", "1", "1.5", "KIND", "KIND", "KIND", "KIND", "KIND"}},
        {"a_boolean", get(&E::ABoolean),           {"NO KEY", "KIND", "yes", "yes", "KIND", "KIND", "KIND", "KIND", "KIND", "KIND"}},
        {"a_boolean2", get(&E::ABoolean2),         {"none", "KIND", "yes", "yes", "KIND", "KIND", "KIND", "KIND", "KIND", "KIND"}},
        {"a_text", get(&E::AText),                 {"NO KEY", "none", "KIND", "KIND", "KIND", "a", "KIND", "KIND", "KIND", "KIND"}},
        {"a_text2", get(&E::AText2),               {"none", "none", "KIND", "KIND", "KIND", "a", "KIND", "KIND", "KIND", "KIND"}},
        {"some_integers", get(&E::SomeIntegers),   {"NO KEY", "NULL", "KIND", "KIND", "KIND", "KIND", "[1 1]", "KIND", "KIND", "KIND"}},
        {"some_integers2", get(&E::SomeIntegers2), {"none", "NULL", "KIND", "KIND", "KIND", "KIND", "[1 1]", "KIND", "KIND", "KIND"}},
        {"some_booleans", get(&E::SomeBooleans),   {"NO KEY", "NULL", "KIND", "KIND", "KIND", "KIND", "[yes yes]", "KIND", "KIND", "KIND"}},
        {"some_booleans2", get(&E::SomeBooleans2), {"none", "NULL", "KIND", "KIND", "KIND", "KIND", "[yes yes]", "KIND", "KIND", "KIND"}},
        {"some_texts", get(&E::SomeTexts),         {"NO KEY", "NULL", "KIND", "KIND", "KIND", "KIND", "KIND", "[a none]", "KIND", "KIND"}},
        {"some_texts2", get(&E::SomeTexts2),       {"none", "NULL", "KIND", "KIND", "KIND", "KIND", "KIND", "[a none]", "KIND", "KIND"}},
        {"a_record", get(&E::ARecord),             {"NO KEY", "none", "no keys", "no keys", "no keys", "no keys", "no keys", "no keys", "no keys", "record 7"}},
        {"a_record2", get(&E::ARecord2),           {"none", "no keys", "no keys", "no keys", "no keys", "no keys", "no keys", "no keys", "no keys", "record 7"}},
        {"some_records", get(&E::SomeRecords),     {"NO KEY", "NULL", "KIND", "KIND", "KIND", "KIND", "[no keys no keys]", "[no keys none]", "[record 7 none]", "KIND"}},
        {"some_records2", get(&E::SomeRecords2),   {"none", "NULL", "KIND", "KIND", "KIND", "KIND", "[no keys no keys]", "[no keys none]", "[record 7 none]", "KIND"}},
        {"a_map", get(&E::AMap),                   {"NO KEY", "map of 0", "map of 0", "map of 0", "map of 0", "map of 0", "map of 0", "map of 0", "map of 0", "map of 1"}},
    };
    // clang-format on
    const Value one = Value::map({{"id", 7}});
    // The first entry only fills its place: index 0 stands for the missing key, and the loop
    // removes the key instead of setting it.
    const Value held[] = {
        {}, nullptr, true, 1, 1.5, "a", Value::list({1, 1}), Value::list({"a", nullptr}), Value::list({one, nullptr}),
        one};
    // Holds just the keys that must be there, with values that raise no fault. A fault found later
    // therefore comes from the one key that was changed.
    const Value whole = Value::map({{"an_integer", 1},
                                    {"a_number", 1},
                                    {"a_boolean", true},
                                    {"a_text", "a"},
                                    {"some_integers", Value::list({})},
                                    {"some_booleans", Value::list({})},
                                    {"some_texts", Value::list({})},
                                    {"a_record", one},
                                    {"some_records", Value::list({})},
                                    {"a_map", one}});
    EXPECT_EQ(WebApi::Schema::check(everyLines, "Every", whole), std::vector<std::string>());
    for (const Getter& getter : getters) {
        for (size_t i = 0; i < std::size(held); ++i) {
            Value body = i == 0 ? whole.without(getter.key) : whole.with(getter.key, held[i]);
            std::string got = getter.read(body);
            EXPECT_EQ(got, getter.outcomes[i]) << getter.key << " over " << held[i].describe();

            std::vector<std::string> faults = WebApi::Schema::check(everyLines, "Every", body);
            // The comparison goes one way only: whatever a getter fails on, or reads as a record
            // without keys, must be reported by the check. The check may be stricter, so nothing
            // is asked of it where the getter succeeds. For a_record2 over null the getter gives
            // "no keys" and a fault is due; for a_record it gives "none" and none is demanded.
            bool fails =
                got == "KIND" || got == "NULL" || got.find("NO KEY") != got.npos || got.find("no keys") != got.npos;
            if (fails) EXPECT_FALSE(faults.empty()) << getter.key << " over " << held[i].describe();
        }
    }
}

TEST(Record, NoRecordIsNotARecordOverNull) {
    // `none` has no value behind it, and reading it throws at once. `overNull` is a record whose
    // value is null: it counts as present, its optional keys are absent, and its required ones
    // throw for the missing key.
    Every none, overNull{Value()};
    EXPECT_FALSE(none);
    EXPECT_THROW(none.AText2(), base::NullReference);
    EXPECT_TRUE(overNull);
    EXPECT_EQ(overNull.AText2(), std::nullopt);
    EXPECT_THROW(overNull.AText(), base::KeyNotFound);
    EXPECT_THROW(none.SomeRecords2(), base::NullReference);
    // Here the getter itself succeeds and gives an absent list; it is size() that throws. On the
    // line before, the getter already throws.
    EXPECT_THROW(overNull.SomeRecords2().size(), base::NullReference);
}

TEST(Record, KeepsTheAnswerAlive) {
    // Declared outside the block, so that the answer and the login record are both gone when it is
    // read. The nested record has to keep its part of the answer alive by itself.
    WebApi::Decoder::CommonAssetVersionType versions;
    {
        Value answer =
            Value::map({{"result_code", 0},
                        {"server_time", int64_t{1700000000}},
                        {"result", Value::map({{"asset_version", Value::map({{"sheet", 12}, {"script", 3}})}})}});
        WebApi::Decoder::Api::Account::Login login(answer);
        EXPECT_EQ(login.ResultCode(), 0);
        EXPECT_EQ(login.SessionId(), std::nullopt);
        EXPECT_EQ(login.ReqId(), std::nullopt);
        EXPECT_FALSE(login.Result().Information());
        EXPECT_THROW(login.Result().SessionId(), base::KeyNotFound);
        versions = login.Result().AssetVersion();
    }
    EXPECT_EQ(versions.Sheet(), 12);
    EXPECT_EQ(versions.Battle(), std::nullopt);
}

TEST(Record, ConvertsItsWholeValue) {
    using JsonSchemaBakedClassGenerator::BakedBase;
    BakedBase list(Value::list({1, 2.5, "a"})), map(Value::map({{"b", 1}, {"a", 0}}));
    EXPECT_EQ(list.asArrayInteger(0), 1);
    EXPECT_EQ(list.asArrayNumber(1), 2.5);
    EXPECT_THROW(list.asArrayInteger(1), base::WrongKind);
    EXPECT_THROW(list.asArrayAny(3), std::out_of_range);
    EXPECT_THROW(BakedBase(Value()).asArrayAny(0), base::NullReference);
    EXPECT_THROW(map.asArrayAny(0), base::WrongKind);
    // Asked for as a map, a list gives an empty one instead of throwing. That is why the next line
    // fails for a missing key and not for a wrong kind.
    EXPECT_TRUE(list.AsMapAny().empty());
    EXPECT_THROW(list.asMapInteger("a"), base::KeyNotFound);
    EXPECT_EQ(map.AsMapBoolean(), (BakedBase::MapOf<bool>{{"b", true}, {"a", false}}));
    // One value of the wrong kind spoils the whole conversion, even though "a" alone would
    // convert.
    EXPECT_THROW(BakedBase(Value::map({{"a", 1}, {"b", "x"}})).AsMapInteger(), base::WrongKind);
    EXPECT_TRUE(BakedBase(Value(3)).AsMapInteger().empty());
    // Over null the typed conversion throws, while the untyped one passes the null through.
    EXPECT_THROW(BakedBase(Value()).AsArrayInteger(), base::NullArgument);
    EXPECT_TRUE(BakedBase(Value()).AsArrayAny().isNull());
}

TEST(Record, WrapsWholeLists) {
    using WebApi::Decoder::CommonTitles2Type;
    Value titles = Value::list({Value::map({{"title_id", "hero"}, {"created_at", 5}}), nullptr});
    EXPECT_EQ(CommonTitles2Type(titles).Value()[0].TitleId(), "hero");
    // A null inside the list keeps its place as an absent record, so the indexes of the others
    // don't shift.
    EXPECT_FALSE(CommonTitles2Type(titles).Value()[1]);
    EXPECT_THROW(CommonTitles2Type(titles).Value()[2], std::out_of_range);
    // The two title types differ over null: this one gives an absent list, the other throws.
    EXPECT_FALSE(CommonTitles2Type(Value()).Value());
    EXPECT_THROW(WebApi::Decoder::CommonTitlesType(Value()).Value(), base::NullArgument);
    // A list where the parties are read gives none of them, and no exception, although it has two
    // elements.
    EXPECT_EQ(WebApi::Decoder::CommonPartiesType(titles).Value().size(), 0u);
}

}
