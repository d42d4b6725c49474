/*
 * Checks that the generator turns an answer into the record that belongs to its path, and gives
 * the answer back unchanged where it has no function for the path.
 */
#include "net/webapi/Generator.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/Schema.h"
#include "net/webapi/wire/URL.h"
#include <gtest/gtest.h>

using base::Value;
using WebApi::URL;

TEST(Generator, MakesTheRecordOfEachPath) {
    WebApi::Decoder::Generator generator;
    Value answer = Value::map({{"server_time", 5}});
    auto record =
        generator.process(URL::API_USER_GET_PROPERTY, answer).objectIf<WebApi::Decoder::Api::User::GetProperty>();
    ASSERT_TRUE(record);
    EXPECT_EQ(record->ServerTime(), 5);
    for (const auto& call : WebApi::Schema::calls()) {
        if (call.word == WebApi::Schema::Word::Call) EXPECT_TRUE(generator.getGenerateFunction(call.name)) << call.name;
    }
    EXPECT_EQ(generator.process("api/v2/server/keepalive", answer), answer);

    // After its removal a path is treated like an unknown one. Removing a path that was never
    // there has to pass without an exception.
    generator.remove(URL::API_ITEM_USE);
    generator.remove("api/v2/no/such");
    EXPECT_EQ(generator.process(URL::API_ITEM_USE, answer), answer);
}
