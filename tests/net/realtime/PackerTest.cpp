/*
 * Checks the bytes Packer writes, where it stops and what resizing does. A table drives the first
 * test: a value is written into a buffer of exactly the expected size, the bytes are compared, and
 * a second Packer laid over the first reads them back. The other tests run a Packer past its end,
 * give it null or an overlong string, and resize it.
 */
#include "net/realtime/relay/Packer.h"
#include "base/NullReference.h"
#include <gmock/gmock.h>

using RTC::Protocol::Packer;
using testing::ElementsAre;

namespace {

TEST(Packer, WritesEachTypeHighestByteFirst) {
    struct Case {
        std::function<void(Packer&)> write;
        base::Bytes bytes;
        std::function<bool(Packer&)> back;
    };
    // Reading may use another type than writing: FF FE is -2 as a short and 65534 as an unsigned
    // one. A char keeps only its low byte, so U+3042 becomes 42 and reads as B. A string's length
    // counts UTF-8 bytes, and a byte that isn't UTF-8 is written as it is and replaced only in
    // reading.
    const Case cases[] = {
        {[](Packer& p) { p.write(1); }, {0, 0, 0, 1}, [](Packer& p) { return p.read_int() == 1; }},
        {[](Packer& p) { p.write(int16_t{-2}); }, {0xFF, 0xFE}, [](Packer& p) { return p.read_short() == -2; }},
        {[](Packer& p) { p.write(int16_t{-2}); }, {0xFF, 0xFE}, [](Packer& p) { return p.read_ushort() == 65534; }},
        {[](Packer& p) { p.write(1.0f); }, {0x3F, 0x80, 0, 0}, [](Packer& p) { return p.read_float() == 1; }},
        {[](Packer& p) { p.write(1.0); },
         {0x3F, 0xF0, 0, 0, 0, 0, 0, 0},
         [](Packer& p) { return p.read_double() == 1; }},
        {[](Packer& p) { p.write(int64_t{-1}); }, base::Bytes(8, 0xFF),
         [](Packer& p) { return p.read_ulong() == ~uint64_t{0}; }},
        {[](Packer& p) { p.write(u'\u3042'); }, {0x42}, [](Packer& p) { return p.read_char() == u'B'; }},
        {[](Packer& p) { p.write(uint8_t{0xE9}); }, {0xE9}, [](Packer& p) { return p.read_char() == u'\u00E9'; }},
        {[](Packer& p) { p.write(uint8_t{2}); }, {2}, [](Packer& p) { return p.read_bool(); }},
        {[](Packer& p) { p.write(true); }, {1}, [](Packer& p) { return p.read_byte() == 1; }},
        {[](Packer& p) { p.write("abc"); }, {0, 3, 'a', 'b', 'c'}, [](Packer& p) { return p.read_string() == "abc"; }},
        {[](Packer& p) { p.write(""); }, {0, 0}, [](Packer& p) { return p.read_string() == ""; }},
        {[](Packer& p) { p.write("\u00E9"); },
         {0, 2, 0xC3, 0xA9},
         [](Packer& p) { return p.read_string() == "\u00E9"; }},
        {[](Packer& p) { p.write("\xFFz"); },
         {0, 2, 0xFF, 'z'},
         [](Packer& p) { return p.read_string() == "\uFFFDz"; }},
    };
    for (const Case& c : cases) {
        Packer packer(static_cast<int>(c.bytes.size()));
        c.write(packer);
        EXPECT_EQ(*packer.Buffer(), c.bytes);
        EXPECT_EQ(packer.Left(), 0);
        Packer reader = Packer::over(packer);
        EXPECT_TRUE(c.back(reader)) << testing::PrintToString(c.bytes);
        EXPECT_EQ(reader.Left(), 0);
    }
    EXPECT_EQ(Packer::calcStringBufferSize("\u00E9"), 4);
}

TEST(Packer, StopsAtTheEnd) {
    Packer packer(3);
    // A failed write isn't undone: three of the four bytes are in the buffer when it throws.
    EXPECT_THROW(packer.write(0x01020304), std::out_of_range);
    EXPECT_THAT(*packer.Buffer(), ElementsAre(1, 2, 3));
    Packer reader = Packer::over(packer);
    EXPECT_THROW(reader.read_int(), std::out_of_range);
    EXPECT_THROW(reader.read_string(), std::out_of_range); // announces 258 bytes
    reader.Offset(-1);
    EXPECT_THROW(reader.read_byte(), std::out_of_range);
    EXPECT_THROW(Packer().read_byte(), base::NullReference);
    EXPECT_THROW(packer.write(std::optional<std::string>()), base::NullReference);

    packer.Offset(0);
    // One character more than a two-byte length can tell, which is 65535: nothing is thrown and
    // the offset doesn't move.
    packer.write(std::string(65536, 'a'));
    EXPECT_EQ(packer.Offset(), 0);
}

TEST(Packer, KeepsAnArrayOfTheRightSize) {
    Packer packer(1);
    packer.write(uint8_t{7});
    // The same size keeps the array and goes back to its start, so the 7 can be read; another size
    // gives an array of zeros.
    packer.resize(1);
    EXPECT_EQ(packer.read_byte(), 7);
    packer.resize(2);
    EXPECT_THAT(*packer.Buffer(), ElementsAre(0, 0));
}

}
