/*
 * Checks the schema lists in themselves and then the two functions that judge data by them. The
 * names of getters, callers and constants must follow from keys and paths; after that, answers and
 * requests with known faults go through check and checkRequest. The last test takes the generated
 * samples and breaks them key by key, so that it covers calls which have no test of their own.
 */
#include "net/webapi/wire/Schema.h"
#include "base/Value.h"
#include "net/webapi/wire/Param.h"
#include "net/webapi/wire/URL.h"
#include "tests/net/webapi/Samples.h"
#include <algorithm>
#include <gmock/gmock.h>
#include <set>

using namespace WebApi::Schema;
using base::Value;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

namespace {

// Wraps a result in the keys that surround it in an answer, so that a test has to spell out only
// the part it is about.
Value answer(Value result) {
    return Value::map({{"result_code", 0}, {"server_time", int64_t{1700000000}}, {"result", std::move(result)}});
}

TEST(Schema, NamesFollowFromKeysAndPaths) {
    for (auto lines : {answers(), calls()}) {
        for (const Line& line : lines) {
            if (line.word == Word::Field || line.word == Word::Optional) {
                // A line with an empty key stands for the whole value, and its getter is always
                // called Value.
                EXPECT_EQ(line.getter, *line.name ? getterOf(line.name) : "Value");
            }
        }
    }
    std::set<std::string> answered;
    for (const Line& line : answers()) {
        // The insertion fails for a name already present, so this also shows that no answer is
        // listed twice.
        if (line.word == Word::Answer || line.word == Word::MapAnswer) EXPECT_TRUE(answered.insert(line.name).second);
    }
    size_t count = 0;
    for (const Line& line : calls()) {
        if (line.word != Word::Call && line.word != Word::FreeCall) continue;
        ++count;
        // For "api/v2/user/get_property" the first part is "api" and the second starts at the
        // slash behind v2, "/user/get_property". With the slashes replaced this gives
        // api_user_get_property, and in capitals the constant API_USER_GET_PROPERTY.
        std::string path = line.name, caller = path.substr(0, path.find('/')) + path.substr(path.find("/v2/") + 3);
        std::ranges::replace(caller, '/', '_');
        EXPECT_EQ(line.caller, caller);
        std::ranges::transform(caller, caller.begin(), [](char c) { return c >= 'a' && c <= 'z' ? c - 32 : c; });
        EXPECT_EQ(line.constant, caller);
        EXPECT_EQ(line.getter, answerOf(path));
        EXPECT_TRUE(answered.contains(answerOf(path))) << path << " has no answer";
    }
    EXPECT_EQ(count, 179u);
    EXPECT_TRUE(isCall(WebApi::URL::API_GACHA3_FIX_RETRY_LOT));
    EXPECT_FALSE(isCall("api/v2/server/keepalive"));
}

TEST(Schema, TellsTheFaultsOfAnAnswerWithoutItsValues) {
    const char* path = "api/v2/user/get_property";
    Value party = Value::map(
        {{"party_number", 0}, {"party_type", "normal"}, {"slots", Value::list({Value::map({{"unit_id", "ako"}})})}});
    Value fine = Value::map({{"parties", Value::map({{"0", Value::list({party})}})}});
    EXPECT_THAT(check(path, answer(fine)), ElementsAre());

    Value actress = Value::map({{"actress_id", "ako"}, {"actress_point", 1}, {"favorite_time", 0}});
    // Each change brings a fault of its own, apart from those that bring two. The expected texts
    // name the path, the key and the kind but never a value: neither "token" nor "12" may show up
    // in them.
    Value bad =
        fine.with("actresses", Value::list({actress, actress.without("actress_point").with("secret", "token")}))
            .with("memocas", Value::list({nullptr}))
            .with("profile", nullptr)
            .with("resource", Value::map({{"energy", "12"}, {"gacha_point", 1.5}, {"gem", nullptr}, {"gold", 1}}))
            .with("parties", Value::map({{"a", Value::list({party.without("slots")})}}));
    // req_id may be missing, as in the fine answer above, but it may not be null.
    EXPECT_THAT(check(path, answer(bad).with("req_id", nullptr)),
                UnorderedElementsAre("result.actresses[1].actress_point: missing",
                                     "result.actresses[1].secret: unknown", "result.memocas[0]: null",
                                     "result.profile: null", "result.resource.energy: text instead of integer",
                                     "result.resource.gacha_point: number instead of integer",
                                     "result.resource.gem: null", "result.parties.a[0].slots: missing",
                                     "req_id: null"));
    EXPECT_THAT(check("api/v2/user/set_title", answer("done")), ElementsAre("result: text instead of map"));
    // A fault of the answer itself has no key to name and is reported under "all".
    EXPECT_THAT(check("api/v2/user/set_title", Value("done")), ElementsAre("all: text instead of map"));
    EXPECT_THAT(check("api/v2/user/no_such_call", answer(fine)), ElementsAre("no list has this answer"));
}

TEST(Schema, TellsTheFaultsOfARequest) {
    Value login =
        Value::map({{"login_id", 5}, {"login_args", Value::map({{"multi_version", 270021}, {"device_model", "pc"}})}});
    // "d" and "req_id" are accepted beside the call's own parameters, whereas another unlisted key
    // such as "password" is reported.
    EXPECT_THAT(checkRequest(WebApi::URL::API_ACCOUNT_LOGIN, login.with("d", "device").with("req_id", 7)),
                ElementsAre());
    EXPECT_EQ(WebApi::Param::Api::Account::Login(login).LoginArgs().DeviceModel(), "pc");
    EXPECT_THAT(checkRequest(WebApi::URL::API_ACCOUNT_LOGIN, login.without("login_args").with("password", "secret")),
                ElementsAre("login_args: missing", "password: unknown"));
    // A null body counts as one without parameters, which is fine for a call that requires none.
    EXPECT_THAT(checkRequest(WebApi::URL::API_HOME_TOP, Value()), ElementsAre());
    EXPECT_THAT(checkRequest(WebApi::URL::API_HOME_TOP, Value::map({{"page", 1}})), ElementsAre("page: unknown"));
    EXPECT_THAT(checkRequest(WebApi::URL::API_ITEM_USE, Value::map({{"anything", 1}})), ElementsAre());
    // The slots are keyed by a number, so the check has to cope with keys that aren't text.
    Value slots = Value::map({{base::Hash{0}, Value::map({{"unit_id", "ako"}})}});
    EXPECT_THAT(checkRequest(WebApi::URL::API_PARTY_MODIFY,
                             Value::map({{"party_type", "normal"}, {"party_number", 0}, {"slots", slots}})),
                ElementsAre());
}

TEST(Schema, ChecksEveryKeyOfEveryCall) {
    auto calls = sampleCalls();
    EXPECT_EQ(calls.size(), 179u);
    std::set<std::string> required;
    const char* path = "";
    int depth = 0;
    for (const Line& line : WebApi::Schema::calls()) {
        if (line.word == Word::Call) path = line.name;
        // Counts how deep the line lies in nested records. Only fields at depth 0 are keys of the
        // call itself, and only those can be reported missing when the loop below takes a top key
        // away.
        depth += line.word == Word::Record ? 1 : line.word == Word::End ? -1 : 0;
        if (line.word == Word::Field && !depth) required.insert(std::string(path) + " " + line.name);
    }
    for (auto& [path, map] : calls) {
        EXPECT_THAT(checkRequest(path, map), ElementsAre()) << path;
        // Every key is tried twice: left out, which is a fault only for a required one, and then
        // given a value of the wrong kind.
        for (auto [key, value] : map.asMap()) {
            std::string name = key.string();
            if (required.contains(path + " " + name)) {
                EXPECT_THAT(checkRequest(path, map.without(name)), ElementsAre(name + ": missing")) << path;
            } else {
                EXPECT_THAT(checkRequest(path, map.without(name)), ElementsAre()) << path;
            }
            // A list is replaced by a number and anything else by a list, so the kind differs from
            // the sample's in each case.
            Value wrong = value.isList() ? Value(1) : Value::list({});
            // "any" is the sample for a parameter that takes every kind, so no replacement could
            // be wrong there.
            if (value != Value("any")) {
                EXPECT_THAT(checkRequest(path, map.with(name, wrong)), ElementsAre(testing::StartsWith(name + ": ")))
                    << path;
            }
        }
    }
}

}
