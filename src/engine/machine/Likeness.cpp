#include "engine/machine/Likeness.h"
#include "engine/files/Files.h"
#include <algorithm>
#include <cstdlib>
#include <stdexcept>

namespace engine {

constexpr int Share = 4, Square = 20, MostPercent = 10;
constexpr int MostShade = 24; // of 255; other drivers draw edges a little otherwise

static bool differs(const uint8_t* a, const uint8_t* b) {
    return std::abs(a[0] - b[0]) > MostShade || std::abs(a[1] - b[1]) > MostShade || std::abs(a[2] - b[2]) > MostShade;
}

Picture quarter(const Picture& whole) {
    Picture small(whole.width / Share, whole.height / Share);
    for (int y = 0; y < small.height; ++y)
        for (int x = 0; x < small.width; ++x)
            for (int channel = 0; channel < 4; ++channel) {
                int sum = 0;
                for (int row = 0; row < Share; ++row)
                    for (int column = 0; column < Share; ++column)
                        sum += whole.at(x * Share + column, y * Share + row)[channel];
                small.at(x, y)[channel] = uint8_t(sum / (Share * Share));
            }
    return small;
}

std::string differenceOf(const Picture& now, const Picture& copy) {
    const auto size = [](const Picture& of) {
        return std::to_string(of.width * Share) + " x " + std::to_string(of.height * Share);
    };
    if (now.width != copy.width || now.height != copy.height) return "it is " + size(now) + " and was " + size(copy);
    int most = 0, atX = 0, atY = 0;
    for (int top = 0; top < now.height; top += Square)
        for (int left = 0; left < now.width; left += Square) {
            const int right = std::min(left + Square, now.width), bottom = std::min(top + Square, now.height);
            int count = 0;
            for (int y = top; y < bottom; ++y)
                for (int x = left; x < right; ++x)
                    count += differs(now.at(x, now.height - 1 - y), copy.at(x, now.height - 1 - y));
            const int percent = count * 100 / ((right - left) * (bottom - top));
            if (percent <= most) continue;
            most = percent;
            atX = (left + right) / 2 * Share;
            atY = (top + bottom) / 2 * Share;
        }
    if (most <= MostPercent) return "";
    return std::to_string(most) + " % differ round " + std::to_string(atX) + ", " + std::to_string(atY) +
           " from the top left";
}

static Picture besideCopy(const Picture& now, const Picture& copy) {
    constexpr int gap = 4;
    Picture all(copy.width + 2 * (gap + now.width), std::max(copy.height, now.height));
    std::fill(all.rgba.begin(), all.rgba.end(), 255);
    for (int y = 0; y < copy.height; ++y) std::copy_n(copy.at(0, y), copy.width * 4, all.at(0, y));
    const bool isSameSize = now.width == copy.width && now.height == copy.height;
    for (int y = 0; y < now.height; ++y) {
        std::copy_n(now.at(0, y), now.width * 4, all.at(copy.width + gap, y));
        for (int x = 0; x < now.width; ++x) {
            const uint8_t* texel = now.at(x, y);
            const auto pale = uint8_t(190 + (texel[0] + texel[1] + texel[2]) / 12);
            uint8_t* to = all.at(copy.width + now.width + 2 * gap + x, y);
            const bool isRed = !isSameSize || differs(texel, copy.at(x, y));
            to[0] = isRed ? 220 : pale;
            to[1] = to[2] = isRed ? 0 : pale;
        }
    }
    return all;
}

std::string compareWithCopy(const Picture& now, const std::string& copy, const std::string& next,
                            const std::string& shown) {
    Picture known;
    std::string difference = "there is no copy of it yet";
    if (const auto file = Files::read(copy)) try {
            known = readPicture(*file);
            difference = differenceOf(now, known);
        } catch (const std::runtime_error& error) {
            difference = std::string("its copy can't be read: ") + error.what();
        }
    if (difference.empty()) return difference;
    Files::write(next, writePng(now));
    if (known.width) Files::write(shown, writePng(besideCopy(now, known)));
    return difference;
}

}
