/*
 * Checks how a ScrArg reads as number, truth value and text, how host values become one, and how
 * it is cast for host functions. The first test sends one table through the getters, the second
 * watches the instance that ret and toScrArg share, and the third uses refusal to turn a thrown
 * error into a text that can be compared.
 */
#include "script/ScrArg.h"
#include <gtest/gtest.h>

using base::Value;

TEST(ScrArg, ReadsEveryWay) {
    // Doubles are cut towards zero, so 2.9 gives 2 and -0.5 gives 0. Text has to be a whole number
    // to count as an integer: "12" gives 12, but "1.5" gives 0 and not 1.
    struct Case {
        ScrArg arg;
        int64_t integer;
        double dbl;
        std::optional<std::string> text;
    } cases[] = {
        {ScrArg(2.9), 2, 2.9, "2.9"},
        {ScrArg(-0.5), 0, -0.5, "-0.5"},
        {ScrArg(0.1 + 0.2), 0, 0.1 + 0.2, "0.3"},
        {ScrArg(1e15), 1000000000000000, 1e15, "1E+15"},
        {ScrArg("1.5"), 0, 1.5, "1.5"},
        {ScrArg("12"), 12, 12, "12"},
        {ScrArg("1,000"), 0, 1000, "1,000"},
        {ScrArg("0x10"), 0, 0, "0x10"},
        {ScrArg(""), 0, 0, ""},
        {ScrArg(std::optional<std::string>()), 0, 0, std::nullopt},
        {ScrArg(-1), -1, -1, "-1"},
        {ScrArg(true), 1, 1, "1"},
        {ScrArg(), 0, 0, "0"},
    };
    for (auto& c : cases) {
        EXPECT_EQ(c.arg.I64(), c.integer);
        // Only the low 32 bits remain: 10^15 leaves 2764472320 after division by 2^32, which is
        // -1530494976 with a sign.
        EXPECT_EQ(c.arg.I32(), c.integer == 1000000000000000 ? -1530494976 : c.integer);
        // Truth follows the integer, so -0.5 and "1.5" are both false.
        EXPECT_EQ(c.arg.Bool(), c.integer != 0);
        EXPECT_EQ(c.arg.Dbl(), c.dbl);
        EXPECT_EQ(c.arg.Str(), c.text);
        EXPECT_EQ(static_cast<double>(c.arg), c.dbl);
        EXPECT_EQ(static_cast<int64_t>(c.arg), c.integer);
    }
    EXPECT_EQ(ScrArg(-1).UI32(), 4294967295u);
    ScrArg arg(7);
    EXPECT_EQ(arg.Str(), "7");
    arg.I32(8);
    EXPECT_EQ(arg.Str(), "8");
    // An object takes the place of the earlier number and text, so nothing of the 8 can still be
    // read.
    arg.Obj(Value::list({}));
    EXPECT_EQ(arg.Str(), std::nullopt);
    EXPECT_EQ(static_cast<double>(arg), 0);
}

TEST(ScrArg, TakesHostValuesByTheirVeryKind) {
    // The next ret or toScrArg overwrites this same instance, so a result has to be read or copied
    // before another is made.
    const ScrArg* shared = ScrArg::ret(true);
    EXPECT_EQ(shared->ArgType(), ScrArg::TypeInt);
    EXPECT_EQ(ScrArg::ret("x"), shared);
    EXPECT_EQ(shared->Str(), "x");
    EXPECT_EQ(&ScrArg::toScrArg(Value()), shared);
    EXPECT_EQ(shared->ArgType(), ScrArg::TypeInt);
    EXPECT_EQ(ScrArg::toScrArg(uint32_t(UINT32_MAX)).I64(), 4294967295);
    EXPECT_EQ(ScrArg::toScrArg(2.5f).ArgType(), ScrArg::TypeFloat);
    EXPECT_EQ(ScrArg::toScrArg(int64_t(5)).ArgType(), ScrArg::TypeObj);
}

namespace {

template <typename T>
std::string refusal(const ScrArg& arg) {
    // An empty result means that the cast went well. NullArgumentError has a handler of its own in
    // front, which marks the message with "null: ".
    try {
        ScrArg::cast<T>(arg);
        return "";
    } catch (const NullArgumentError& e) {
        return std::string("null: ") + e.what();
    } catch (const ArgumentError& e) {
        return e.what();
    } catch (const base::WrongKind&) {
        return "wrong kind";
    }
}

}

TEST(ScrArg, CastsForHostFunctions) {
    struct Thing {
        int number;
    };
    EXPECT_EQ(ScrArg::cast<int32_t>(ScrArg("12")), 12);
    EXPECT_EQ(ScrArg::cast<std::string>(ScrArg(1.5)), "1.5");
    ScrArg object;
    object.Obj(Value::object(std::make_shared<Thing>(Thing{3})));
    EXPECT_EQ(ScrArg::cast<std::shared_ptr<Thing>>(object)->number, 3);
    EXPECT_EQ(ScrArg::cast<Thing>(object).number, 3);
    EXPECT_EQ(refusal<int32_t>(object), "invalid cast. from TypeObj to int");
    EXPECT_EQ(refusal<std::string>(object), "invalid cast. from TypeObj to text");
    EXPECT_EQ(refusal<std::shared_ptr<int>>(object), "wrong kind");
    // int64_t is looked for in the object of an argument, and an integer argument has none, hence
    // the refusal as null.
    EXPECT_EQ(refusal<int64_t>(ScrArg(1)), "null: invalid cast. from TypeInt to long");
    object.Obj(Value());
    EXPECT_EQ(refusal<Thing>(object), "null: invalid cast. from TypeObj to object");
    object.Obj(true);
    EXPECT_TRUE(ScrArg::cast<bool>(object));
}
