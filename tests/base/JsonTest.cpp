/*
 * Checks the JSON reader and writer against each other and against odd input. A number keeps its
 * kind, 1 as int64_t and 1.0 as double, and keys keep their order, which lets a text come back
 * unchanged.
 */
#include "base/Json.h"
#include <cmath>
#include <gtest/gtest.h>

using base::readJson;
using base::Value;
using base::writeJson;

TEST(Json, NothingTimesAnythingIsNothing) {
    for (const char* zero : {"0e5", "0e99", "-0e99", "0.000E+99"}) EXPECT_EQ(readJson(zero).asDouble(), 0) << zero;
    // The exponent counts together with the digits: 0.001e99 is 1e96, and 10e98 is 1e99.
    EXPECT_EQ(readJson("[0.001e99, 10e98]")[0].asDouble(), 1e96);
    EXPECT_EQ(readJson("[0.001e99, 10e98]")[1].asDouble(), 1e99);
}

TEST(Json, ReadsAndWritesBack) {
    const char* text = R"({"b":1,"a":[1.0,-2,null,true,"x\"\\\n\u0001é"],"e":{},"big":9223372036854775807,"f":1e+300})";
    Value value = readJson(text);
    EXPECT_TRUE(value["b"].is<int64_t>());
    EXPECT_TRUE(value["a"][0].is<double>());
    EXPECT_EQ(value["a"][4].asText(), "x\"\\\n\x01é");
    EXPECT_EQ(value["big"].asInt64(), INT64_MAX);
    EXPECT_EQ(writeJson(value), text);
    // A float is written with its own short digits, 0.1, and not those of the double it widens to.
    // A hash key becomes decimal text, and NaN, which JSON lacks, becomes null.
    EXPECT_EQ(writeJson(Value::map({{"f", 0.1f}, {base::Hash{7}, uint64_t{1} << 63}, {"n", std::nan("")}})),
              R"({"f":0.1,"7":9223372036854775808,"n":null})");
    EXPECT_THROW(writeJson(base::Bytes{1}), base::WrongKind);
}

TEST(Json, TakesWhatOthersWrite) {
    // Zero bytes at the end are passed over, but text after one is an error, as checked below.
    EXPECT_EQ(readJson(std::string("[1]\0\0", 5)), Value::list({int64_t{1}}));
    EXPECT_EQ(readJson("\xEF\xBB\xBF \n 5 "), Value(int64_t{5}));
    // 2^64 - 1 is too big for int64_t and so becomes a double.
    EXPECT_TRUE(readJson("18446744073709551615").is<double>());
    EXPECT_EQ(readJson(R"("\u3042\uD83D\uDE00")").asText(), "あ😀");
    // A repeated key keeps its first place and takes the last value: a goes from 1 to 3 but still
    // stands before b.
    EXPECT_EQ(writeJson(readJson(R"({"a":1,"b":2,"a":3,"c":4,"b":5})")), R"({"a":3,"b":5,"c":4})");
    EXPECT_EQ(writeJson(readJson(R"({"":1,"a":2,"":3})")), R"({"":3,"a":2})");
    for (const char* broken : {"", "{", "[1,]", "{\"a\" 1}", "nul", "1 2", "\"\\x\"", "[1}"}) {
        EXPECT_THROW(readJson(broken), base::FormatError) << broken;
    }
    EXPECT_THROW(readJson(std::string("1\0 2", 4)), base::FormatError);
    // Nesting has a limit somewhere between 500 and 100000 lists, so deep input ends in
    // FormatError and not in a used-up stack.
    EXPECT_THROW(readJson(std::string(100000, '[')), base::FormatError);
    EXPECT_NO_THROW(readJson(std::string(500, '[') + std::string(500, ']')));
}
