/*
 * Encodes a picture of 3 by 25 pixels step by step and reads it back with the engine's own reader.
 * The encoder asks one callback for a line at a time and hands finished bytes to the other.
 */
#include "engine/drawing/Picture.h"
#include "gfx/SuperHighResoRenderer.h"
#include <gtest/gtest.h>

// The engine reads what was written line by line.
TEST(PngEncoder, WritesWhatCanBeRead) {
    std::vector<uint8_t> file;
    int line = 0;
    Common::SuperHighResoRenderer::Png::Encoder encoder(
        3, 25, [&] { return std::vector<engine::Colour>{{float(line++) / 24, 0, 2}, {1, 1, 1}, {0, 0.5f, -1}}; },
        [&](const uint8_t* bytes, size_t size) { file.insert(file.end(), bytes, bytes + size); });
    // Counting starts at 1 because the call that returns false does work as well: it writes the
    // end.
    int calls = 1;
    while (encoder.process()) ++calls;
    EXPECT_EQ(calls, 5) << "the header, three times ten lines, and the end";
    EXPECT_FALSE(encoder.process());
    const engine::Picture picture = engine::readPicture(file);
    ASSERT_EQ(picture.width, 3);
    ASSERT_EQ(picture.height, 25);
    // Rows of the picture count from the bottom, so row 24 holds the first line, with red 0 / 24,
    // and row 0 the last, with 24 / 24.
    EXPECT_EQ(picture.at(0, 24)[0], 0) << "the first line is the top one";
    EXPECT_EQ(picture.at(0, 0)[0], 255);
    // Values beyond the range are clamped, 2 to 255 and -1 to 0, and 0.5 * 255 = 127.5 is cut to
    // 127.
    EXPECT_EQ(picture.at(0, 0)[2], 255);
    EXPECT_EQ(picture.at(2, 7)[1], 127);
    EXPECT_EQ(picture.at(2, 7)[2], 0);
}
