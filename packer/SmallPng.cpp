/*
 * Reads a PNG, makes texels equal to a neighbour that looks the same, and writes the picture anew.
 * Rows are smoothed from the greatest y down, the order in which they are written, so each texel
 * is compared with neighbours that have settled already. Alpha is left out where all texels are
 * opaque. Two filter settings are tried, and the smallest result wins; if neither beats the bytes
 * that came in, those are handed back.
 */
#include "packer/SmallPng.h"
#include "engine/drawing/Picture.h"
#include <cstring>
#include <png.h>
#include <stdexcept>

namespace packer {
namespace {

constexpr int Dark = 72; // a dark sky shows steps that a bright one hides

bool looksLike(const uint8_t* texel, const uint8_t* other) {
    if (texel[3] != other[3]) return false;
    if (texel[3] == 0) return true;
    // The brightest channel of the first texel decides: 71, 10, 10 may differ by 1 in each
    // channel, 72, 10, 10 by 2.
    const int most = std::max({texel[0], texel[1], texel[2]}) < Dark ? 1 : 2;
    for (int i = 0; i < 3; ++i)
        if (std::abs(texel[i] - other[i]) > most) return false;
    return true;
}

// Gradients pack best by their differences, flat drawings as they are; what is solid needs no alpha.
base::Bytes write(const engine::Picture& picture, bool isSolid, int filters) {
    png_structp png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, nullptr, nullptr);
    png_infop info = png_create_info_struct(png);
    base::Bytes file;
    // An error in one of the libpng calls below jumps back to this line with a value other than 0,
    // so cleaning up is done in this branch.
    if (setjmp(png_jmpbuf(png))) { // libpng knows no exceptions
        png_destroy_write_struct(&png, &info);
        throw std::runtime_error("can't write PNG");
    }
    png_set_write_fn(
        png, &file,
        [](png_structp png, png_bytep bytes, size_t size) {
            auto& file = *static_cast<base::Bytes*>(png_get_io_ptr(png));
            file.insert(file.end(), bytes, bytes + size);
        },
        [](png_structp) {});
    png_set_IHDR(png, info, png_uint_32(picture.width), png_uint_32(picture.height), 8,
                 isSolid ? PNG_COLOR_TYPE_RGB : PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
    png_set_compression_level(png, 9);
    png_set_filter(png, PNG_FILTER_TYPE_BASE, filters);
    png_write_info(png, info);
    // The picture has four bytes for each texel in either case; with this libpng drops the fourth
    // while it writes RGB.
    if (isSolid) png_set_filler(png, 0, PNG_FILLER_AFTER);
    for (int y = picture.height - 1; y >= 0; --y) png_write_row(png, picture.at(0, y));
    png_write_end(png, info);
    png_destroy_write_struct(&png, &info);
    return file;
}

}

base::Bytes smallPng(std::span<const uint8_t> png) {
    engine::Picture picture = engine::readPicture(png);
    for (int y = picture.height - 1; y >= 0; --y)
        for (int x = 0; x < picture.width; ++x) {
            uint8_t* texel = picture.at(x, y);
            // The neighbour is compared as it is now, not as it was. Of 100, 102, 104 side by side
            // the second becomes 100 and the third, now 4 away, doesn't follow it. So small steps
            // can't add up, and a texel that can be seen moves by 2 at most in each channel.
            if (y + 1 < picture.height && looksLike(texel, picture.at(x, y + 1)))
                std::memcpy(texel, picture.at(x, y + 1), 4);
            else if (x > 0 && looksLike(texel, texel - 4))
                std::memcpy(texel, texel - 4, 4);
        }
    bool isSolid = true;
    for (int y = 0; isSolid && y < picture.height; ++y)
        for (int x = 0; isSolid && x < picture.width; ++x) isSolid = picture.at(x, y)[3] == 255;
    base::Bytes small(png.begin(), png.end());
    for (int filters : {PNG_FILTER_NONE, PNG_ALL_FILTERS})
        if (base::Bytes other = write(picture, isSolid, filters); other.size() < small.size()) small = std::move(other);
    return small;
}

}
