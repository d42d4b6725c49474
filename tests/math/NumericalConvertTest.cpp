/*
 * Converts dynamically typed values to eight numeric types and compares the results with a table,
 * then tries texts, empty values and types a converter refuses. Integers that don't fit lose their
 * upper bits, while floating point input is cut towards zero. A refusal shows up either as an
 * exception or as a reported error with 0 as the result.
 */
#include "math/NumericalConvert.h"
#include "base/Convert.h"
#include "tests/Errors.h"
#include <cmath>
#include <gtest/gtest.h>

using base::Value;
using PMath::NumericalConvert;

TEST(NumericalConvert, GivesTheWantedType) {
    // int32_t(300) keeps its low byte, 300 - 256 = 44. 3.0e9f ends at INT32_MAX for 32 signed
    // bits, and the low byte of that, 0xFF, is what the byte columns expect: -1 and 255.
    struct Case {
        Value value;
        int8_t i8;
        uint8_t u8;
        int32_t i32;
        uint32_t u32;
        int64_t i64;
        uint64_t u64;
        double dbl;
    } cases[] = {
        {int32_t(-1), -1, 255, -1, UINT32_MAX, -1, UINT64_MAX, -1},
        {int32_t(300), 44, 44, 300, 300, 300, 300, 300},
        {uint8_t(200), -56, 200, 200, 200, 200, 200, 200},
        {int64_t(4294967298), 2, 2, 2, 2, 4294967298, 4294967298, 4294967298},
        {uint64_t(UINT64_MAX), -1, 255, -1, UINT32_MAX, -1, UINT64_MAX, 18446744073709551616.},
        {-1.0f, -1, 255, -1, 0, -1, 0, -1},
        {3.0e9f, -1, 255, INT32_MAX, 3000000000, 3000000000, 3000000000, 3e9},
        {2.9, 2, 2, 2, 2, 2, 2, 2.9},
        {std::nan(""), 0, 0, 0, 0, 0, 0, 0},
    };
    for (auto& c : cases) {
        SCOPED_TRACE(c.value.describe());
        EXPECT_EQ(NumericalConvert::ToSByte(c.value), c.i8);
        EXPECT_EQ(NumericalConvert::ToByte(c.value), c.u8);
        EXPECT_EQ(NumericalConvert::ToInt32(c.value), c.i32);
        EXPECT_EQ(NumericalConvert::ToUInt32(c.value), c.u32);
        EXPECT_EQ(NumericalConvert::ToInt64(c.value), c.i64);
        EXPECT_EQ(NumericalConvert::ToUInt64(c.value), c.u64);
        // NaN equals nothing, itself included, so its row holds 0 here to skip both comparisons;
        // isnan checks it after the loop.
        if (c.dbl) EXPECT_EQ(NumericalConvert::ToDouble(c.value), c.dbl);
        if (c.dbl) EXPECT_EQ(NumericalConvert::ToSingle(c.value), static_cast<float>(c.dbl));
    }
    EXPECT_TRUE(std::isnan(NumericalConvert::ToSingle(std::nan(""))));
}

TEST(NumericalConvert, ReadsTextsAndReportsTheRest) {
    EXPECT_EQ(NumericalConvert::ToInt32(" 42 "), 42);
    EXPECT_EQ(NumericalConvert::ToSingle("4.5"), 4.5f);
    EXPECT_THROW(NumericalConvert::ToInt32("4.5"), base::NumberFormatError);
    // A text out of range throws, whereas the number 300 above is cut to 44.
    EXPECT_THROW(NumericalConvert::ToByte("300"), base::NumberOverflow);
    EXPECT_THROW(NumericalConvert::ToDouble(Value()), base::NullArgument);
    EXPECT_THROW(NumericalConvert::ToInt64(Value()), base::NullArgument);
    expectError("type is Bool");
    EXPECT_EQ(NumericalConvert::ToInt32(true), 0);
    expectError("type is Text");
    EXPECT_EQ(NumericalConvert::ToInt64("42"), 0);
}
