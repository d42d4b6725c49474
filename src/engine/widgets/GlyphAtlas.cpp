/*
 * Packs glyphs into one square texture as they are asked for. A lookup that misses rasterizes the
 * glyph, copies it into the next free spot of a buffer in memory and widens the range of changed
 * rows; asking for the device texture uploads that range. When the buffer is full, everything is
 * dropped and the generation rises, which also invalidates pointers to places returned earlier.
 */
#include "engine/widgets/GlyphAtlas.h"
#include "engine/drawing/Texture.h"
#include "engine/widgets/Typeface.h"
#include <cstring>

namespace engine {
namespace {

class GlyphTexture final : public Texture {
public:
    GlyphTexture() : Texture("glyphs") {}
    int width() const override { return GlyphAtlas::instance().size(); }
    int height() const override { return GlyphAtlas::instance().size(); }
    gpu::Texture device() const override { return GlyphAtlas::instance().texture(); }
    void samplingChanged() override {}
};

}

Texture* GlyphAtlas::asTexture() {
    static auto* texture = new Ref<Texture>(new GlyphTexture);
    return *texture;
}

GlyphAtlas& GlyphAtlas::instance() {
    static GlyphAtlas atlas;
    if (!atlas.size_) atlas.clear(2048); // what two battles need: to begin anew takes longer than a frame
    return atlas;
}

void GlyphAtlas::clear(int size) {
    if (size != size_) gpu::freeTexture(texture_), texture_ = 0;
    size_ = size;
    texels_.assign(size_t(size) * size_t(size), 0);
    places_.clear();
    // White texels are sampled at 1.5, the centre of the middle one of these 3 by 3, so filtering
    // finds only white around it. Packing starts at column 4 with a row height of 4 to keep glyphs
    // off the block.
    for (int y = 0; y < 3; ++y) std::memset(&texels_[size_t(y * size)], 255, 3);
    x_ = 4;
    y_ = 0;
    rowHeight_ = 4;
    changedFrom_ = 0;
    changedTo_ = size;
    ++generation_;
}

const GlyphAtlas::Place* GlyphAtlas::find(Typeface& typeface, char32_t character, int pixels, bool embolden) {
    Key key{typeface.id(), character, uint16_t(pixels), embolden};
    auto known = places_.find(key);
    if (known == places_.end()) {
        Typeface::Raster raster = typeface.raster(typeface.glyph(character), pixels, embolden);
        Place place;
        if (raster.width > 0 && raster.height > 0) {
            int width = raster.width + 2, height = raster.height + 2; // an empty texel all around
            if (x_ + width > size_) x_ = 0, y_ += rowHeight_, rowHeight_ = 0;
            if (y_ + height > size_) {
                // Doubles up to 4096; at that size it just empties and fills again.
                clear(std::min(size_ * 2, 4096));
                if (width > size_ || height > size_) return nullptr;
            }
            for (int row = 0; row < raster.height; ++row)
                std::memcpy(&texels_[size_t(y_ + 1 + row) * size_t(size_) + size_t(x_) + 1],
                            &raster.coverage[size_t(row) * size_t(raster.width)], size_t(raster.width));
            // The quad is half a texel wider than the glyph on each side: smooth edges when it is scaled.
            float texel = 1 / float(size_);
            // With x_ = 4 and a raster 10 wide, the glyph fills texels 5 to 15 and the quad
            // samples 4.5 to 15.5.
            place.left = float(raster.left) - 0.5f;
            place.bottom = float(raster.bottom) - 0.5f;
            place.right = place.left + float(raster.width) + 1;
            place.top = place.bottom + float(raster.height) + 1;
            place.u0 = (float(x_) + 0.5f) * texel;
            place.v0 = (float(y_) + 0.5f) * texel;
            place.u1 = place.u0 + float(raster.width + 1) * texel;
            place.v1 = place.v0 + float(raster.height + 1) * texel;
            // An empty range restarts at this row, as its old start of 0 would upload everything
            // above too.
            changedFrom_ = changedTo_ > changedFrom_ ? std::min(changedFrom_, y_) : y_;
            changedTo_ = std::max(changedTo_, y_ + height);
            x_ += width;
            rowHeight_ = std::max(rowHeight_, height);
        }
        // Glyphs without area are stored as well, so a space is rasterized once and then yields
        // null from here.
        known = places_.emplace(key, place).first;
    }
    return known->second.right > known->second.left ? &known->second : nullptr;
}

gpu::Texture GlyphAtlas::texture() {
    if (!texture_) {
        texture_ = gpu::makeTexture(size_, size_, gpu::Format::Alpha8);
        changedFrom_ = 0;
        changedTo_ = size_;
    }
    if (changedTo_ > changedFrom_)
        gpu::setTexels(texture_, 0, changedFrom_, size_, changedTo_ - changedFrom_, gpu::Format::Alpha8,
                       &texels_[size_t(changedFrom_) * size_t(size_)]);
    changedFrom_ = changedTo_ = 0;
    return texture_;
}

}
