#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "ui/UIImageEx.h"

namespace Core::Fx {

// Shows a texture, a material or a plain colour over the whole screen. Taps go through it.
class ScreenSizePanel : public ComponentEx {
public:
    using Requires = engine::Needs<UI::UIRawImageEx>;

    void setup(engine::Material* material);
    void setup(engine::Texture* texture);
    void setup(engine::Colour colour);
    engine::Texture* Texture() const { return texture_; }
    static engine::Ref<engine::Material> createMaterial(); // draws a picture as it is, and leaves the alpha below it

    void created() override;
    void started() override { applyFitScreen(); }
    void enabled() override { image()->setEnabled(true); }
    void disabled() override { image()->setEnabled(false); }
    void fields(engine::Fields& f) override;

private:
    UI::UIRawImageEx* image() const { return get<UI::UIRawImageEx>(); }
    void applyFitScreen();

    bool isAutoSetup_ = false;
    engine::Colour color_{1, 1, 1, 1};
    engine::Ref<engine::Texture> texture_;
    engine::Ref<engine::Material> mtl_;
};

}
