/*
 * Builds the mesh with one quad for each filled place. The setters mark what has to be built
 * again, and fillMesh() then lays the row out from the anchor. The texture comes from the first
 * sprite found, so a sprite from another one would show the wrong picture.
 */
#include "battle/hud/Sprites.h"

COMPONENT(BattleUI::Sprites::Root)

namespace BattleUI::Sprites {

using engine::Sprite;

void Root::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("max_", max_);
    f("scale_", scale_);
    f("width_", width_);
    f("anchor_", anchor_);
}

void Root::setMax(int max) {
    if (max == Max()) return;
    // Growing adds empty places, shrinking drops those at the end.
    sprites_.resize(size_t(std::max(0, max)));
    markAll();
}

void Root::setSprite(Sprite* sprite, int index) {
    if (index < 0 || index >= Max() || sprites_[size_t(index)] == sprite) return;
    sprites_[size_t(index)] = sprite;
    markAll();
}

Sprite* Root::getSprite(int index) const {
    return index >= 0 && index < Max() ? sprites_[size_t(index)].get() : nullptr;
}

void Root::setScale(float scale) {
    scale_ = scale;
    markVertices();
}

void Root::setWidth(float width) {
    width_ = width;
    markVertices();
}

void Root::setAnchor(engine::TextAlignment anchor) {
    anchor_ = anchor;
    markVertices();
}

engine::Texture* Root::mainTexture() const {
    for (const auto& sprite : sprites_)
        if (sprite) return sprite->texture();
    return nullptr;
}

void Root::fillMesh(engine::MeshFill& fill) {
    fill.clear();
    const auto count = std::count_if(sprites_.begin(), sprites_.end(), [](const auto& sprite) { return bool(sprite); });
    const int column = int(anchor_) % 3; // left, centre, right
    // Three sprites 40 apart start at -40 when centred, then follow 0 and 40. The other columns
    // start at 0 and run away from it.
    float x = column == 1 ? -width_ * float(count - 1) / 2 : 0;
    for (const auto& sprite : sprites_) {
        // An empty place leaves no gap.
        if (!sprite) continue;
        const engine::Vector2 size = sprite->size() * scale_;
        fill.quad({x - size.x / 2, -size.y / 2, size.x, size.y}, sprite->uv(), engine::Colour32(colour()));
        x += column == 2 ? -width_ : width_;
    }
}

}
