#pragma once
#include "engine/drawing/Gpu.h"
#include <cstdint>
#include <unordered_map>
#include <vector>

namespace engine {

class Texture;
class Typeface;

// All glyphs that are shown lie in one texture, so that texts of every font and size are drawn together.
class GlyphAtlas {
public:
    struct Place {
        float left = 0, bottom = 0, right = 0, top = 0; // in pixels from the pen on the base line
        float u0 = 0, v0 = 0, u1 = 0, v1 = 0;
    };
    static GlyphAtlas& instance();
    static Texture* asTexture(); // what texts name as their main texture

    // Null for what has no area.
    const Place* find(Typeface& typeface, char32_t character, int pixels, bool embolden);
    // Draws nothing but white; plain shapes use it and so join the texts' draw call.
    void whiteTexel(float& u, float& v) const { u = v = 1.5f / float(size_); }
    // Grows when the atlas had to begin anew: meshes made before show the wrong glyphs and must be built again.
    int generation() const { return generation_; }
    int size() const { return size_; }
    gpu::Texture texture(); // with all glyphs found so far

private:
    struct Key {
        int typeface;
        char32_t character;
        uint16_t pixels;
        bool embolden;
        bool operator==(const Key&) const = default;
    };
    struct Hash {
        size_t operator()(const Key& k) const {
            return size_t(k.typeface) * 0x85ebca6bu + size_t(k.character) * 0x9e3779b1u + size_t(k.pixels) * 2 +
                   k.embolden;
        }
    };
    void clear(int size);

    std::unordered_map<Key, Place, Hash> places_;
    std::vector<uint8_t> texels_;
    gpu::Texture texture_ = 0;
    int size_ = 0, x_ = 0, y_ = 0, rowHeight_ = 0;
    int changedFrom_ = 0, changedTo_ = 0; // rows not yet on the device
    int generation_ = 0;
};

}
