/*
 * Turns PNG and TGA bytes into a Picture, writes a Picture as PNG, and gives colour to clear black
 * texels. readPicture() tells the formats apart by the first bytes and hands on to readPng() or
 * readTga(); both let checkSize() judge the claimed size before they take memory for it. A Picture
 * begins with its lowest row, so rows are turned over wherever a file begins at the top. What
 * can't be read or written ends in a std::runtime_error.
 */
#include "engine/drawing/Picture.h"
#include <cstring>
#include <png.h>
#include <stdexcept>

namespace engine {
namespace {

constexpr uint32_t GREATEST_SIDE = 16384;
constexpr uint64_t GREATEST_PACKING = 1100; // deflate never packs tighter than 1 : 1032

void checkSize(uint64_t width, uint64_t height, uint64_t fileBytes) {
    auto size = std::to_string(width) + " x " + std::to_string(height);
    if (!width || !height || width > GREATEST_SIDE || height > GREATEST_SIDE)
        throw std::runtime_error("picture claims a size of " + size);
    // A texel counts as one bit, the least that a PNG spends on it before packing. 100 bytes may
    // thus claim 880000 texels: 938 x 938 passes, 1000 x 1000 gives 125000 > 110000 and is
    // refused. The sides are bounded above, so the product can't overflow.
    if (width * height / 8 > fileBytes * GREATEST_PACKING)
        throw std::runtime_error("picture claims " + size + " texels but has only " + std::to_string(fileBytes) +
                                 " bytes");
}

Picture readPng(std::span<const uint8_t> file) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, file.data(), file.size()))
        throw std::runtime_error(std::string("broken PNG: ") + png.message);
    // From here on libpng holds memory of its own, which finishing the read gives back. A refused
    // size never gets that far, so it is freed before the exception goes on.
    try {
        checkSize(png.width, png.height, file.size());
    } catch (...) {
        png_image_free(&png);
        throw;
    }
    png.format = PNG_FORMAT_RGBA;
    Picture picture(int(png.width), int(png.height));
    // A negative stride turns the rows over: files begin at the top.
    if (!png_image_finish_read(&png, nullptr, picture.rgba.data(), -int(png.width) * 4, nullptr))
        throw std::runtime_error(std::string("broken PNG: ") + png.message);
    return picture;
}

Picture readTga(std::span<const uint8_t> file) {
    auto word = [&](size_t at) { return unsigned(file[at] | file[at + 1] << 8); };
    int kind = file[2], bytes = file[16] / 8;
    bool packed = kind == 10 || kind == 11, grey = kind == 3 || kind == 11;
    // TGA has no mark at its beginning, so this is also where files of other kinds drop out.
    // Colour maps are refused, as are 16 bit texels: 16 / 8 gives 2 bytes.
    if (file[1] != 0 || !(kind == 2 || kind == 3 || packed) || (grey ? bytes != 1 : bytes != 3 && bytes != 4))
        throw std::runtime_error("no picture: neither PNG nor TGA");
    unsigned width = word(12), height = word(14);
    checkSize(width, height, file.size());
    Picture picture{int(width), int(height)};
    bool fromTop = file[17] & 0x20;
    size_t at = 18u + file[0];
    // Kept between reads: a repeated texel is written again from here, and alpha stays 255 where
    // the file brings only 1 or 3 bytes.
    uint8_t texel[4] = {0, 0, 0, 255};
    auto read = [&] {
        if (at + size_t(bytes) > file.size()) throw std::runtime_error("TGA is cut off");
        for (int i = 0; i < bytes; ++i) texel[i] = file[at++];
        if (grey) texel[1] = texel[2] = texel[0];
    };
    int left = 0;
    bool repeat = false;
    for (unsigned y = 0; y < height; ++y) {
        for (unsigned x = 0; x < width; ++x) {
            // A packet begins with its head: 0x83 is one texel for 4 places, 0x03 is 4 texels that
            // follow one by one. `left` lives outside both loops, so a packet may run on into the
            // next row.
            if (packed && left == 0) {
                if (at >= file.size()) throw std::runtime_error("TGA is cut off");
                left = (file[at] & 127) + 1;
                repeat = file[at++] & 128;
                if (repeat) read();
            }
            if (!packed || !repeat) read();
            --left;
            uint8_t* to = picture.at(int(x), int(fromTop ? height - 1 - y : y));
            // The file has blue first, the Picture red.
            to[0] = texel[2], to[1] = texel[1], to[2] = texel[0], to[3] = texel[3];
        }
    }
    return picture;
}

}

Picture readPicture(std::span<const uint8_t> file) {
    static constexpr uint8_t PNG[8] = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n'};
    if (file.size() >= 8 && !std::memcmp(file.data(), PNG, 8)) return readPng(file);
    // readTga() looks at bytes 0 to 17 without asking for the size again.
    if (file.size() < 18) throw std::runtime_error("no picture: only " + std::to_string(file.size()) + " bytes");
    return readTga(file);
}

std::vector<uint8_t> writePng(const Picture& picture) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.width = png_uint_32(picture.width);
    png.height = png_uint_32(picture.height);
    png.format = PNG_FORMAT_RGBA;
    png.flags = PNG_IMAGE_FLAG_FAST;
    // An upper bound. Writing puts the true length into `size`, and the buffer is cut to it
    // afterwards.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::vector<uint8_t> file(size);
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, picture.rgba.data(), -picture.width * 4, nullptr))
        throw std::runtime_error(std::string("can't write PNG: ") + png.message);
    file.resize(size);
    return file;
}

// Halves the picture until one texel is left, each time mixing only what can be seen, and fills the holes on the way
// back.
void spreadColours(Picture& picture) {
    bool needed = false;
    for (size_t i = 0; i < picture.rgba.size() && !needed; i += 4) needed = picture.rgba[i + 3] == 0;
    if (!needed || (picture.width <= 1 && picture.height <= 1)) return;
    // Rounded up, so that y / 2 and x / 2 find a texel for an odd last row or column too: 5
    // becomes 3.
    Picture half((picture.width + 1) / 2, (picture.height + 1) / 2);
    for (int y = 0; y < half.height; ++y) {
        const uint8_t *upper = picture.at(0, y * 2), *lower = picture.at(0, std::min(y * 2 + 1, picture.height - 1));
        uint8_t* to = half.at(0, y);
        for (int x = 0; x < half.width; ++x, to += 4) {
            // Offsets in bytes. At an odd edge the last texel stands in for its missing neighbour:
            // with width 5 and x = 2 both are 16.
            const int left = x * 8, right = std::min(x * 2 + 1, picture.width - 1) * 4;
            const uint8_t* const four[] = {upper + left, upper + right, lower + left, lower + right};
            const unsigned alpha = unsigned(four[0][3]) + four[1][3] + four[2][3] + four[3][3];
            // Stays clear black as the constructor left it, and so is a hole for the next smaller
            // picture to fill.
            if (!alpha) continue; // mostly all or nothing is seen
            // Weighed by alpha: red 200 at alpha 255 and red 40 at 85, beside two clear texels,
            // give 54400 / 340 = 160. The colour of clear texels has no weight.
            for (int c = 0; c < 3; ++c)
                to[c] =
                    uint8_t(alpha == 4 * 255 ? (unsigned(four[0][c]) + four[1][c] + four[2][c] + four[3][c]) / 4
                                             : (unsigned(four[0][c]) * four[0][3] + unsigned(four[1][c]) * four[1][3] +
                                                unsigned(four[2][c]) * four[2][3] + unsigned(four[3][c]) * four[3][3]) /
                                                   alpha);
            to[3] = 255;
        }
    }
    spreadColours(half);
    for (int y = 0; y < picture.height; ++y) {
        uint8_t* to = picture.at(0, y);
        // Only colour is copied, so holes remain clear. By now `half` has had its own holes filled
        // from smaller ones.
        const uint8_t* from = half.at(0, y / 2);
        for (int x = 0; x < picture.width; ++x, to += 4)
            if (!(to[0] | to[1] | to[2] | to[3])) std::copy_n(from + x / 2 * 4, 3, to);
    }
}

}
