/*
 * Pins the hashes and the random generator to fixed numbers, so that any change to their results
 * shows, and covers the limits of their arguments.
 */
#include "math/CRC32.h"
#include "math/MD5.h"
#include "math/Xorshift.h"
#include <gtest/gtest.h>

using namespace PMath;

// Also requires that the hash can be computed at compile time.
static_assert(CRC32::compute("アリス").value == 0x33914052);

TEST(CRC32, OfTextsAndSpans) {
    auto bytes = base::bytesOf("xabcx");
    // Offset 1 and length 3 pick "abc" out of the bytes, hence the same value as for the optional
    // text below.
    EXPECT_EQ(CRC32::compute(bytes, 1, 3), 0x352441C2u);
    EXPECT_EQ(CRC32::compute(base::bytesOf("abc"), 0), 0x359A672Fu);
    EXPECT_EQ(CRC32::compute(std::optional<std::string>("abc")).value, 0x352441C2u);
    EXPECT_EQ(CRC32::compute(std::optional<std::string>()).value, 0u);
    EXPECT_EQ(CRC32::compute(base::ByteView()), 0u);
    // With a length of zero the offset isn't checked, and the start value 7 comes back inverted.
    EXPECT_EQ(CRC32::compute({}, -5, 0, 7), ~7u);
    EXPECT_THROW(CRC32::compute(bytes, 3, 3), std::out_of_range);
    EXPECT_THROW(CRC32::compute(bytes, -1, 1), std::out_of_range);
    // The sum of offset and length doesn't fit an int, so the range check must not rely on it.
    EXPECT_THROW(CRC32::compute(bytes, INT32_MAX, INT32_MAX), std::out_of_range);
}

TEST(MD5, KeepsTheLastInputAlone) {
    EXPECT_EQ(MD5::compute("abc"), "ce1473cf80c6b3fda8e3dfc006adc315");
    EXPECT_EQ(MD5::computeUTF8("abc"), "900150983cd24fb0d6963f7d28e17f72");
    // inputData replaces what was there before and doesn't append, so the "A" leaves no trace.
    EXPECT_EQ(MD5().begin().inputData("A").inputData("abc").end().Value(), MD5::compute("abc"));
}

TEST(Xorshift, DrawsTheSameEverywhere) {
    EXPECT_EQ(Xorshift().Random(), 3701687786u);
    Xorshift one(1);
    EXPECT_EQ(one.Random(), 128212549u);
    EXPECT_EQ(one.Random(), 1125693140u);
    EXPECT_EQ(one.Random(), 2849326239u);
    // A seed of zero is replaced by the default one.
    EXPECT_EQ(Xorshift(0).Seed(), 123456789u);
    EXPECT_EQ(Xorshift(0).Random(), Xorshift(123456789).Random());
    EXPECT_EQ(Xorshift::getQuickDirtyRandom(1), 268476417u);

    for (bool turned : {false, true}) {
        // The bounds may come in either order and both can be drawn: 1 and 6 appear among the
        // results.
        Xorshift random(1);
        for (int expected : {2, 3, 4, 1, 2, 4, 6, 2, 2, 3})
            EXPECT_EQ(turned ? random.range(6, 1) : random.range(1, 6), expected);
        for (float expected : {3465 / 65535.f, 35340 / 65535.f, 23795 / 65535.f})
            EXPECT_EQ(random.range(0.f, 1.f), expected);
    }
    Xorshift random(1), same(1);
    EXPECT_EQ(random.range(5, 5), 5);
    EXPECT_EQ(random.Random(), same.Random()); // nothing was drawn for it
    // The width of this range exceeds an int. Nothing is compared, the calls just have to return.
    for (int i = 0; i < 100; ++i) random.range(INT32_MIN, INT32_MAX);
}
