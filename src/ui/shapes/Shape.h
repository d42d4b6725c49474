#pragma once
#include "core/SetPropertyUtility.h"
#include "engine/widgets/Graphic.h"

namespace engine {
class Sprite;
}

// Graphics that compute their own meshes. Fingers reach what lies below them.
namespace Common::UI::Unit {

class Shape : public engine::Graphic {
public:
    bool forceCutoffRaycast = true;

    engine::Vector2 nativeSize() const override; // none: it keeps its size
    bool isHit(engine::Vector2, const engine::Camera*) const override { return !forceCutoffRaycast; }
    void fields(engine::Fields& f) override;

protected:
    static constexpr float Turn = 6.2831855f;

    template <class T>
    void change(T& field, const std::type_identity_t<T>& value) {
        if (Core::SetPropertyUtility::SetStruct(field, value)) markVertices();
    }
};

class SpriteShape : public Shape {
public:
    engine::Sprite* Sprite() const { return sprite_.get(); }
    void Sprite(engine::Sprite* sprite);

    engine::Texture* mainTexture() const override;
    void fields(engine::Fields& f) override;

protected:
    engine::Rect spriteUV() const; // all 0 without a sprite

private:
    engine::Ref<engine::Sprite> sprite_;
};

}
