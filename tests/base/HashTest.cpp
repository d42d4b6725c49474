/*
 * Checks the name hash, its UTF-8 sibling and the MD5 of names against fixed results. The
 * static_asserts make the compiler work hashes out, and the tests ask for them again from strings
 * at run time, so both ways must agree.
 */
#include "base/Hash.h"
#include <gtest/gtest.h>

static_assert(base::hashName("abc").value == 0x352441C2);
static_assert(base::hashName("あ").value == 0x4AD0CF31);
// The same value as for あ: that is U+3042, whose low byte 0x42 is B, so different names can share
// a hash.
static_assert(base::hashName("B").value == 0x4AD0CF31);
static_assert(base::hashName("アリス").value == 0x33914052);
static_assert(base::hashName("\xF0\x9F\x98\x80").value == 0x2B315A41);
static_assert(base::LiteralHash("abc").value == 0x352441C2);
static_assert(base::md5Name("").bytes[0] == 0xD4);

TEST(Hash, IsTheSameAtRunTimeAsInLiterals) {
    struct Case {
        std::string text;
        uint32_t name, utf8;
    } cases[] = {
        {"", 0, 0},
        {"abc", 0x352441C2, 0x352441C2},
        {"あ", 0x4AD0CF31, 0x75CBFCED},
        {"アリス", 0x33914052, 0x70742C77},
        {"\xF0\x9F\x98\x80", 0x2B315A41, 0x054DB544},
        {"123456789", 0xCBF43926, 0xCBF43926}, // the published check value
        {"The quick brown fox jumps over the lazy dog", 0x414FA339, 0x414FA339},
    };
    for (auto& c : cases) {
        EXPECT_EQ(base::hashName(c.text).value, c.name) << c.text;
        EXPECT_EQ(base::hashUtf8(c.text).value, c.utf8) << c.text;
    }
    EXPECT_EQ(base::hashName("abc", 0).value, 0x359A672Fu);
    EXPECT_EQ(base::hashName("", 0).value, 0u);
}

TEST(Hash, Md5OfNamesIsOverUtf16) {
    EXPECT_EQ(base::md5Name("abc").hex(), "ce1473cf80c6b3fda8e3dfc006adc315");
    // 31 letters, three kana and one surrogate pair make 36 UTF-16 units, or 72 bytes, so the text
    // runs past MD5's first block of 64 bytes.
    EXPECT_EQ(base::md5Name(std::string(31, 'x') + "アリス\xF0\x9F\x98\x80").hex(), "245be622c2d42a1c0cc6de6123e353a0");
    EXPECT_EQ(base::md5Name("").hex(), "d41d8cd98f00b204e9800998ecf8427e");
}
