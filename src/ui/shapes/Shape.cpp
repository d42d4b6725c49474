/*
 * Holds what the shapes share: their listed fields, native size and choice of texture, where a
 * sprite goes before the material's own.
 */
#include "ui/shapes/Shape.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Texture.h"

namespace Common::UI::Unit {

void Shape::fields(engine::Fields& f) {
    Graphic::fields(f);
    f("forceCutoffRaycast", forceCutoffRaycast);
}
void SpriteShape::fields(engine::Fields& f) {
    Shape::fields(f);
    f("sprite_", sprite_);
}

engine::Vector2 Shape::nativeSize() const { return rectTransform()->size(); }

void SpriteShape::Sprite(engine::Sprite* sprite) {
    if (sprite == sprite_) return;
    sprite_ = sprite;
    // A new sprite can change the texture as well as the vertices, so marking the vertices alone
    // is not enough.
    markAll();
}

engine::Texture* SpriteShape::mainTexture() const {
    if (sprite_) return sprite_->texture();
    return material() ? material()->mainTexture() : nullptr;
}

engine::Rect SpriteShape::spriteUV() const { return sprite_ ? sprite_->uv() : engine::Rect{}; }

}
