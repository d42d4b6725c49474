/*
 * Checks MessagePack packing and unpacking against bytes written as hex. Pack picks a form by the
 * value's kind and size. UnpackHashtable turns keys into text and whole numbers into int64_t,
 * while Unpack keeps numeric keys as hashes. The later tests feed in truncated, oversized, deeply
 * nested and randomly damaged bytes, which must end in a value or in one of the base errors.
 */
#include "base/MsgPack.h"
#include <gtest/gtest.h>
#include <random>

using base::Bytes;
using base::bytesOf;
using base::Value;
using MsgPack::JsonTablePacker;

namespace {

std::string hex(const Bytes& bytes) {
    std::string out;
    for (uint8_t c : bytes) {
        char two[4];
        std::snprintf(two, sizeof two, "%02X", c);
        out += two;
    }
    return out;
}

Bytes of(std::string_view text) { return Bytes(text.begin(), text.end()); }

// Takes two digits for each byte, so the text needs an even length; an odd last digit would become
// a byte of its own.
Bytes bytes(std::string_view hex) {
    Bytes out;
    for (size_t i = 0; i < hex.size(); i += 2) {
        out.push_back(static_cast<uint8_t>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
    }
    return out;
}

Value list(int count) { return Value(std::vector<Value>(static_cast<size_t>(count), Value(1))); }

}

TEST(MsgPack, WritesTheOlderForm) {
    // The sign of the C++ type picks the form: the int 200 doesn't fit into int8 and becomes D1
    // 00C8, while the unsigned 200 becomes CC C8. Bytes get the same header as text, A2 for two of
    // them.
    const std::pair<Value, const char*> cases[] = {
        {Value::map({{"d", "Android"}}), "81A164A7416E64726F6964"},
        {nullptr, "C0"},
        {false, "C2"},
        {true, "C3"},
        {200, "D100C8"},
        {200u, "CCC8"},
        {uint8_t{200}, "CCC8"},
        {int64_t{5}, "05"},
        {-32, "E0"},
        {-33, "D0DF"},
        {-128, "D080"},
        {-129, "D1FF7F"},
        {32768, "D200008000"},
        {int64_t{1} << 31, "D30000000080000000"},
        {65535u, "CDFFFF"},
        {65536u, "CE00010000"},
        {uint64_t{1} << 32, "CF0000000100000000"},
        {1.5f, "CA3FC00000"},
        {1.5, "CB3FF8000000000000"},
        {"", "A0"},
        {Value::list({}), "90"},
        {Value::map(), "80"},
        {Bytes{0, 0xFF}, "A200FF"},
        {Value::map({{base::Hash{65536}, 1}}), "81CE0001000001"},
    };
    for (const auto& [value, expected] : cases)
        EXPECT_EQ(hex(JsonTablePacker::Pack(value)), expected) << value.describe();

    // The lengths lie around the limits: 31 characters fit the one-byte header A0 + 31 = BF, 32
    // need DA with a 16-bit length, and 65536 need DB with a 32-bit one.
    EXPECT_EQ(hex(JsonTablePacker::Pack(std::string(31, 'x'))).substr(0, 2), "BF");
    EXPECT_EQ(hex(JsonTablePacker::Pack(std::string(32, 'x'))).substr(0, 6), "DA0020");
    EXPECT_EQ(hex(JsonTablePacker::Pack(std::string(65536, 'x'))).substr(0, 10), "DB00010000");
    // Lists go the same way: 90 + 15 = 9F, then DC for 16 and DD for 65536.
    EXPECT_EQ(hex(JsonTablePacker::Pack(list(15))).substr(0, 2), "9F");
    EXPECT_EQ(hex(JsonTablePacker::Pack(list(16))).substr(0, 6), "DC0010");
    EXPECT_EQ(hex(JsonTablePacker::Pack(list(65536))).substr(0, 10), "DD00010000");
    // The second argument goes in front of the packed value, unchanged and without a header.
    EXPECT_EQ(JsonTablePacker::Pack(1, bytesOf("head")), of("head\x01"));
    EXPECT_THROW(JsonTablePacker::Pack(Value::object(std::make_shared<int>(1))), base::WrongKind);
}

TEST(MsgPack, ReadsEveryForm) {
    // The unsigned 64-bit maximum wraps to -1, as whole numbers come out as int64_t, and a float
    // comes out as double. Three bytes that begin with 78 9C become bytes although the header says
    // text, but those two alone stay text. As a key, the int32 -1 is read as unsigned and gives
    // 4294967295.
    const std::pair<const char*, Value> cases[] = {
        {"A3616263", "abc"},
        {"D903616263", "abc"},
        {"DB00000003616263FF", "abc"}, // what follows is ignored
        {"A3789C01", Value::bytes(bytesOf("\x78\x9C\x01"))},
        {"A2789C", "\x78\x9C"},
        {"C403616263", Value::bytes(bytesOf("abc"))},
        {"CFFFFFFFFFFFFFFFFF", int64_t{-1}},
        {"CCC8", int64_t{200}},
        {"D0DF", int64_t{-33}},
        {"E0", int64_t{-32}},
        {"D1FF7F", int64_t{-129}},
        {"CA3FC00000", 1.5},
        {"D407FF", Value::extension(7, bytesOf("\xFF"))},
        {"C7020761FF", Value::extension(7, bytesOf("a\xFF"))},
        {"82D2FFFFFFFF01CC0702", Value::map({{"4294967295", int64_t{1}}, {"7", int64_t{2}}})},
        {"81A2610001", Value::map({{"a", int64_t{1}}})}, // a key's closing zero byte is no part of it
        {"920181A16190", Value::list({int64_t{1}, Value::map({{"a", Value::list({})}})})},
    };
    for (const auto& [input, expected] : cases)
        EXPECT_EQ(JsonTablePacker::UnpackHashtable(bytes(input)), expected) << input;
    size_t end = 0;
    // end is set just past the value: the header 92 and its two numbers make 3, and the FF behind
    // them is left alone.
    JsonTablePacker::UnpackHashtable(bytes("920102FF"), end);
    EXPECT_EQ(end, 3u);
    EXPECT_EQ(JsonTablePacker::Unpack(bytes("8207A261000801")),
              Value::map({{base::Hash{7}, "a"}, {base::Hash{8}, int64_t{1}}}));
}

TEST(MsgPack, RefusesWhatIsBroken) {
    // The number 5 and the text "5" collide, since both keys end up as the same text.
    EXPECT_THROW(JsonTablePacker::UnpackHashtable(bytes("82D00501A13502")), base::DuplicateKey);
    EXPECT_THROW(JsonTablePacker::UnpackHashtable(bytes("81C001")), base::NullArgument);
    // Some of these announce far more than follows, such as DB with a length of FFFFFFFF and a
    // single byte. Others have an empty text or a boolean as a key.
    for (const char* input : {"", "C1", "81A001", "D1FF", "A3", "A36162", "DBFFFFFFFF61", "DDFFFFFFFF01",
                              "DFFFFFFFFF01", "C6FFFFFFFF", "C9FFFFFFFF01", "9392C0C0", "81C201"}) {
        EXPECT_THROW(JsonTablePacker::UnpackHashtable(bytes(input)), base::FormatError) << input;
    }
    // 64 lists inside each other are still read, and one more is refused.
    std::string deep(64, '\x91');
    EXPECT_NO_THROW(JsonTablePacker::UnpackHashtable(of(deep + '\x01')));
    EXPECT_THROW(JsonTablePacker::UnpackHashtable(of(deep + "\x91\x01")), base::FormatError);
    EXPECT_THROW(JsonTablePacker::UnpackHashtable(Bytes(100000, 0x91)), base::FormatError);
    // Each of 60 nested lists announces as much as the rest could hold: memory stays in proportion to the input.
    std::string greedy;
    // The literal holds zero bytes, so its length of 5 must be given. 0x000F0000 is 983040
    // entries, fewer than the 1048576 one-byte values at the end, so each list looks possible by
    // itself. The innermost would use up most of them, and the lists around it would run out.
    for (int i = 0; i < 60; ++i) greedy += std::string("\xDD\x00\x0F\x00\x00", 5);
    EXPECT_THROW(JsonTablePacker::UnpackHashtable(of(greedy + std::string(1 << 20, '\x01'))), base::FormatError);
}

TEST(MsgPack, DamagedBytesGiveAnErrorOrAValueNeverMore) {
    std::vector<Value> rows;
    for (int i = 0; i < 20; ++i) {
        rows.push_back(Value::map({{"id", i * 1000},
                                   {"name", "row " + std::to_string(i)},
                                   {"rate", 0.5 * i},
                                   {"tags", Value::list({1, nullptr, true})}}));
    }
    Bytes whole = JsonTablePacker::Pack(Value::map({{"result", Value(rows)}, {"result_code", 0}}));
    // Cutting and damaging prove something only if the whole input is good: it must read and pack
    // again to the same bytes.
    ASSERT_EQ(JsonTablePacker::Pack(JsonTablePacker::UnpackHashtable(whole)), whole);
    // The outer map needs its very last byte, so each shorter piece must fail, the empty one
    // included.
    for (size_t cut = 0; cut < whole.size(); ++cut) {
        EXPECT_THROW(
            JsonTablePacker::UnpackHashtable(Bytes(whole.begin(), whole.begin() + static_cast<std::ptrdiff_t>(cut))),
            base::FormatError);
    }
    // A fixed seed gives the same damage in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int read = 0;
    for (int round = 0; round < 20000; ++round) {
        Bytes damaged = whole;
        for (unsigned n = random() % 4 + 1; n > 0; --n)
            damaged[random() % damaged.size()] = static_cast<uint8_t>(random());
        try {
            Value value = JsonTablePacker::UnpackHashtable(std::move(damaged));
            // describe walks through the value, so parts that were read wrongly can show here. An
            // exception that isn't a ValueError isn't caught and fails the test.
            read += value.describe(100000).size() > 0;
        } catch (const base::ValueError&) {
        }
    }
    // Enough damaged inputs must still give a value, or the loop would have tried little but
    // refusals.
    EXPECT_GT(read, 100);
}
