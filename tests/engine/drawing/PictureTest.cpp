#include "engine/drawing/Picture.h"
#include <cstring>
#include <gtest/gtest.h>

using namespace engine;

namespace {

Picture sample() {
    Picture picture(3, 2);
    for (size_t i = 0; i < picture.rgba.size(); ++i) picture.rgba[i] = uint8_t(i * 11);
    return picture;
}

void append32(std::vector<uint8_t>& to, uint32_t v) {
    for (int shift = 24; shift >= 0; shift -= 8) to.push_back(uint8_t(v >> shift));
}

TEST(PictureTest, PngKeepsTexelsAndTheirRows) {
    Picture read = readPicture(writePng(sample()));
    EXPECT_EQ(read.width, 3);
    EXPECT_EQ(read.rgba, sample().rgba);
}

TEST(PictureTest, TgaFromBothEnds) {
    std::vector<uint8_t> file{0, 0,  10,   0,    0, 0, 0, 0, 0, 0, 0, 0, 2, 0, 2,
                              0, 24, 0x20, 0x81, 1, 2, 3, 1, 4, 5, 6, 7, 8, 9};
    Picture read = readPicture(file);
    EXPECT_EQ(std::vector<uint8_t>(read.at(0, 1), read.at(0, 1) + 8),
              (std::vector<uint8_t>{3, 2, 1, 255, 3, 2, 1, 255}));
    EXPECT_EQ(std::vector<uint8_t>(read.at(1, 0), read.at(1, 0) + 4), (std::vector<uint8_t>{9, 8, 7, 255}));
    file.pop_back();
    EXPECT_THROW(readPicture(file), std::runtime_error);
}

TEST(PictureTest, ClearTexelsTakeTheColourNearThem) {
    Picture picture(5, 1);
    std::copy_n((const uint8_t[]){200, 100, 0, 255}, 4, picture.at(1, 0));
    spreadColours(picture);
    EXPECT_EQ(std::vector<uint8_t>(picture.at(0, 0), picture.at(0, 0) + 4), (std::vector<uint8_t>{200, 100, 0, 0}));
    EXPECT_EQ(picture.at(4, 0)[0], 200) << "however far away";
}

TEST(PictureTest, RefusesWhatIsNoPicture) {
    auto png = writePng(sample());
    auto refuses = [](std::vector<uint8_t> file, const char* why) {
        try {
            readPicture(file);
            ADD_FAILURE() << "accepted: " << why;
        } catch (const std::runtime_error& e) {
            EXPECT_NE(std::string(e.what()).find(why), std::string::npos) << e.what();
        }
    };
    refuses({}, "no picture");
    refuses(std::vector<uint8_t>(500, 'x'), "no picture");
    refuses({png.begin(), png.end() - 20}, "broken PNG");
    auto absurd = png; // 16,000 x 16,000 texels in some 80 bytes, with a header whose checksum is right
    std::vector<uint8_t> head{'I', 'H', 'D', 'R'};
    append32(head, 16000), append32(head, 16000);
    head.insert(head.end(), {8, 6, 0, 0, 0});
    uint32_t crc = ~0u;
    for (uint8_t b : head)
        for (int i = (crc ^= b, 0); i < 8; ++i) crc = crc >> 1 ^ (crc & 1 ? 0xedb88320u : 0);
    append32(head, ~crc);
    std::memcpy(&absurd[12], head.data(), head.size());
    refuses(absurd, "claims 16000 x 16000");
}

}
