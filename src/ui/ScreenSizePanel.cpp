/*
 * Fills the screen with one image. The setups lead into each other: a colour becomes a texture of
 * one texel, a texture gets a material, and the material is what reaches the image.
 */
#include "ui/ScreenSizePanel.h"
#include "engine/RectTransform.h"

COMPONENT(Core::Fx::ScreenSizePanel)

namespace Core::Fx {

void ScreenSizePanel::fields(engine::Fields& f) {
    f("isAutoSetup_", isAutoSetup_);
    f("color_", color_);
    f("texture_", texture_);
}

engine::Ref<engine::Material> ScreenSizePanel::createMaterial() {
    engine::Ref<engine::Material> material = engine::Material::named("Hvc/Copy");
    material->setInteger("_ColorMask", 14);
    material->setTag("RenderType", "Opaque");
    return material;
}

void ScreenSizePanel::created() {
    // Without the flag the panel stays as it is until somebody calls a setup.
    if (!isAutoSetup_) return;
    if (texture_)
        setup(texture_.get());
    else
        setup(color_);
}

void ScreenSizePanel::setup(engine::Material* material) {
    mtl_ = material;
    image()->setMaterial(material);
    // A texture that was set before wins over the material's own, and without one the material
    // must not be null.
    image()->setTexture(texture_ ? texture_.get() : mtl_->texture("_MainTex"));
    image()->setForceCutoffRaycast(true);
    applyFitScreen();
}

void ScreenSizePanel::setup(engine::Texture* texture) {
    texture_ = texture;
    // A later texture reuses the material that is there.
    if (!mtl_) mtl_ = createMaterial();
    setup(mtl_.get());
}

void ScreenSizePanel::setup(engine::Colour colour) {
    engine::Ref<engine::Texture2D> plain = new engine::Texture2D(1, 1);
    plain->setTexel(0, 0, colour);
    plain->upload();
    setup(plain.get());
    image()->setColour(colour);
}

void ScreenSizePanel::applyFitScreen() {
    if (auto* rect = rectTransform()) rect->stretch();
}

}
