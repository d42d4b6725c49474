/*
 * Gives an image a material of its own for the gradient, and writes the gradient's scale and
 * offset into it at every update.
 */
#include "ui/UIGradAdd.h"

COMPONENT(Common::Fx::UIGradAdd)

namespace Common::Fx {

void UIGradAdd::fields(engine::Fields& f) {
    UI::UIRawImageEx::fields(f);
    f("gradTex_", gradTex_);
    f("shaderType_", shaderType_);
    f("shader_", shader_);
    f("gradScl", gradScl);
    f("gradOfs", gradOfs);
}

void UIGradAdd::created() {
    checkMaterial();
    UI::UIRawImageEx::created();
}

void UIGradAdd::checkMaterial() {
    // The numbers are written into the material, so it must belong to this image alone.
    if (hasOwnMaterial()) return;
    engine::Ref<engine::Material> own = new engine::Material(shader_);
    own->setTexture("_GradTex", gradTex_);
    setMaterial(own);
}

void UIGradAdd::eachUpdate() {
    static const engine::Property scale{"_GradScl"}, offset{"_GradOfs"};
    checkMaterial();
    material()->setNumber(scale, gradScl);
    material()->setNumber(offset, gradOfs);
}

}
