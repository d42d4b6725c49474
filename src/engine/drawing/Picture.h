#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace engine {

// Texels in memory: red, green, blue, alpha; the first row is the lowest, as in textures and on the screen.
struct Picture {
    int width = 0;
    int height = 0;
    std::vector<uint8_t> rgba;

    Picture() = default;
    Picture(int w, int h) : width(w), height(h), rgba(size_t(w) * size_t(h) * 4) {}
    const uint8_t* at(int x, int y) const { return &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
    uint8_t* at(int x, int y) { return &rgba[(size_t(y) * size_t(width) + size_t(x)) * 4]; }
};

// PNG, or TGA where the first bytes are no PNG's. Throws std::runtime_error that says what is wrong: no picture,
// cut off, or a size that no file of this length can hold.
Picture readPicture(std::span<const uint8_t> file);
std::vector<uint8_t> writePng(const Picture& picture);

// Gives clear black texels the colour of what lies near, so that edges don't darken where texels are blended.
void spreadColours(Picture& picture);

}
