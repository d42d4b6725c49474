#pragma once
#include "gfx/backgrounds/MeshBuilderBase.h"

namespace Core::Fx {
class OffScreenRenderer;
}
namespace engine {
class RenderTexture;
}

namespace Common::Fx::AuraSky {

class MeshBuilderBG : public SpaceBox::MeshBuilderBase {
public:
    void rebuild(int divX, int divY, float phiRange, engine::Material* mat);
};

// A glowing band around the battle, made of the picture that the battle's camera draws. It lights up slowly.
class Root : public BuiltBackground {
public:
    engine::Colour color{0.5f, 0.5f, 0.5f, 0.5f};

    void reset(); // dark again
    void rebuild() override;
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Material> matBack_;
    int bgDivX_ = 12, bgDivY_ = 6;
    float phiRange_ = 1.94f;

    engine::PropertyBlock matPropBlock_;
    engine::Colour curCol_ = engine::Colour::clear();
    MeshBuilderBG meshBldrBG_;
    SpaceBox::MeshBuilderExBounds meshBldrExBounds_;
    engine::Ref<Core::Fx::OffScreenRenderer> ofRenderer_;
    engine::Ref<engine::RenderTexture> seen_; // small: what the camera draws into can't be looked at meanwhile
};

}
