#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace engine {

// One weight of a font, with the faces that stand in for characters it lacks. Everything is told in ems, unhinted, so
// a text has the same shape at every size; there is neither kerning nor ligature, so each character stands alone.
class Typeface {
public:
    struct Glyph {
        float advance = 0;
        uint32_t index = 0; // 0: no face has it
        uint8_t face = 0;   // 0 = own, n = the nth fallback
    };
    // The picture of a glyph at a size in pixels: coverage, first row lowest.
    struct Raster {
        int left = 0, bottom = 0, width = 0, height = 0;
        std::vector<uint8_t> coverage;
    };

    // Throws std::runtime_error when the file is no font.
    static std::shared_ptr<Typeface> open(const std::string& path, std::vector<std::string> fallbacks = {});
    static std::shared_ptr<Typeface> read(std::vector<uint8_t> file, std::vector<std::string> fallbacks = {});
    // Debian's M PLUS, with VL PGothic behind it; null when neither is installed. `weight` is 400, 500, 700, 800.
    static std::shared_ptr<Typeface> standard(int weight = 400);

    ~Typeface();

    const Glyph& glyph(char32_t character) {
        auto* page = character < 0x30000 ? pages_[character >> 8].get() : nullptr;
        if (page && page[character & 255].known) return page[character & 255].glyph;
        return find(character);
    }
    int id() const { return id_; } // never used again
    float ascent() const { return ascent_; }
    float lineHeight() const { return ascent_ + descent_; }
    Raster raster(const Glyph& glyph, int pixels, bool embolden);

private:
    struct Slot {
        Glyph glyph;
        bool known = false;
    };
    struct Face;
    Typeface();
    static std::shared_ptr<Typeface> of(std::unique_ptr<Face> face, std::vector<std::string> fallbacks);
    const Glyph& find(char32_t character);

    std::vector<std::unique_ptr<Face>> faces_;
    std::vector<std::string> fallbacks_;
    std::unique_ptr<Slot[]> pages_[0x300];
    float ascent_ = 1, descent_ = 0;
    int id_ = 0;
};

}
