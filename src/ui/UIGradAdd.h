#pragma once
#include "engine/drawing/Material.h"
#include "ui/UIImageEx.h"

namespace Common::Fx {

// An image with a gradient that adds itself to it. Clips move the gradient by its scale and its offset.
class UIGradAdd : public UI::UIRawImageEx {
public:
    enum class ShaderType { UseA = 0, UseRGB = 1 }; // which part of the gradient's texture counts

    float gradScl = 1, gradOfs = 0;

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void checkMaterial();

    engine::Ref<engine::Texture> gradTex_;
    ShaderType shaderType_ = ShaderType::UseA;
    engine::Ref<engine::Shader> shader_;
};
ENUM_NAMES(UIGradAdd::ShaderType, {"UseA", 0}, {"UseRGB", 1})

}
