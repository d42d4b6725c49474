/*
 * Recolours a picture through three small maps, for bright, middle and dark colours. The setters
 * only store changed pins and mark a map dirty; proc redraws the dirty maps before it binds them,
 * so several changes between two frames cost one drawing for each map. The textures are created
 * together at the first real change, and until then Available is false and proc draws without the
 * material.
 */
#include "battle/photo/effects/HSModify.h"
#include "engine/drawing/ImageFilter.h"
#include "math/Statics.h"

DATA_ASSET(BattleSnapMode::PostFx::HSModify)

namespace BattleSnapMode::PostFx {

using engine::Paint, engine::RenderTexture;
using PMath::Statics;

static bool isSame(engine::Vector2 a, engine::Vector2 b) { return dot(a - b, a - b) < 1e-10f; }
bool HSModify::Band::isSame(const Band& o) const {
    return PostFx::isSame(r, o.r) && PostFx::isSame(g, o.g) && PostFx::isSame(b, o.b) &&
           PostFx::isSame(centre, o.centre);
}

void HSModify::makeMaps() {
    if (bands_[0].map) return;
    for (Map& band : bands_) {
        band.map = new RenderTexture(256, 32);
        band.map->setWrap(engine::TextureWrap::Repeat); // hues go round
        // A new texture holds no map yet, so each band has to be drawn once, even one whose pins
        // were not touched.
        band.isDirty = true;
    }
}

void HSModify::set(size_t band, const Band& pins) {
    // Leaves before makeMaps, so setting the default pins on a fresh effect creates no textures
    // and it stays unavailable.
    if (bands_[band].pins.isSame(pins)) return;
    bands_[band].pins = pins;
    bands_[band].isDirty = true;
    makeMaps();
}

void HSModify::setParamAll(const Band& pins) {
    bool isSame = true;
    for (const Map& band : bands_) isSame &= band.pins.isSame(pins);
    if (isSame) return;
    for (Map& band : bands_) {
        band.pins = pins;
        band.isDirty = true;
    }
    makeMaps();
}

void HSModify::release() {
    SingleBase::release();
    // The pins fall back to their defaults together with the maps.
    bands_ = {};
}

void HSModify::proc(RenderTexture& src, RenderTexture& dst, float) {
    if (!material() || !Available()) return draw(src, dst, nullptr);
    for (Map& band : bands_)
        if (band.isDirty) drawMap(band);
    mat_->setTexture("_ColorMapUpr", bands_[0].map);
    mat_->setTexture("_ColorMapMdl", bands_[1].map);
    mat_->setTexture("_ColorMapLwr", bands_[2].map);
    draw(src, dst, mat_, 1);
}

// Three blocks from left to right, between the pins in the order of their hues. Each is four triangles around its
// middle; across a map runs the hue, up it the saturation.
void HSModify::drawMap(Map& map) {
    map.isDirty = false;
    ++drawnMaps_;
    const Band& pins = map.pins;
    const float red = Statics::wrap(pins.r.x, 0.f, 1.f);
    // Green and blue are measured as turns onward from red, which keeps the places rising across
    // the seam at 1: red 0.9, green 0.2 and blue 0.5 give 0.9, 1.2, 1.5 and, for red again, 1.9.
    // If blue comes before green, the two swap.
    const float green = Statics::wrap(pins.g.x - red, 0.f, 1.f), blue = Statics::wrap(pins.b.x - red, 0.f, 1.f);
    Vector2 places[] = {{red, pins.r.y}, {red + green, pins.g.y}, {red + blue, pins.b.y}, {red + 1, pins.r.y}};
    if (places[2].x < places[1].x) std::swap(places[1], places[2]);

    RenderTexture* before = RenderTexture::active();
    RenderTexture::setActive(map.map);
    mat_->setColour("_CenterColor", Statics::hsv2rgb({pins.centre.x, pins.centre.y, 1, 1}));
    Paint::push();
    Paint::setUnitSpace();
    Paint::begin(Paint::Shape::Triangles, *mat_, 0);
    for (int i = 0; i < 3; ++i) {
        const float x0 = float(i) / 3, x1 = float(i + 1) / 3;
        const Vector2 c0 = places[i], c1 = places[i + 1];
        struct Corner {
            Vector2 at, pin;
        } corners[] = {{{x0, 0}, c0}, {{x0, 1}, c0}, {{x1, 1}, c1}, {{x1, 0}, c1}};
        const Corner middle{{(x0 + x1) / 2, 0.5f}, (c0 + c1) * 0.5f};
        for (int k = 0; k < 4; ++k)
            for (const Corner& corner : {corners[k], corners[(k + 1) % 4], middle}) {
                Paint::uv(corner.pin); // the saturation is the corner's height
                Paint::vertex({corner.at.x, corner.at.y, 0});
            }
    }
    Paint::end();
    Paint::pop();
    RenderTexture::setActive(before);
}

}
