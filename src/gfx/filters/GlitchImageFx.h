#pragma once
#include "engine/drawing/Material.h"
#include "engine/widgets/Graphic.h"

namespace Common::UI {

// Noise over a single graphic: dots, a noisy edge behind which it comes and goes, or displaced blocks. Clips drive it.
class GlitchImageFx : public engine::MeshEffect, public engine::MaterialModifier {
public:
    enum class Mode { Simple = 0, Glitch = 1, Wipe = 2 };

    Mode mode = Mode::Simple;
    float nSmplPow = 0.1f;
    float wipePos = 0, wipeInvWitdh = 2.33f, shiftPow = 0.18f, wipeColPow = 0.46f;
    float glitchPow = 0.1f;
    engine::Vector2 glitchPowRate{1, 1}, glitchScale{1, 1};
    float glitchColPow = 0.01f, dotNoisePow = 0.1f;

    void setMode2Simple() { mode = Mode::Simple; } // for clips
    void setMode2Glitch() { mode = Mode::Glitch; }
    void setMode2Wipe() { mode = Mode::Wipe; }

    engine::Material* modifiedMaterial(engine::Material* base) override;
    void changeMesh(std::vector<engine::UiVertex>& triangles) override; // only looks
    void eachUpdate() override { refreshMat(); }
    void fields(engine::Fields& f) override;

private:
    void refreshMat();
    void use(engine::Shader* shader, engine::Property texture, engine::Texture* value);

    engine::Ref<engine::Shader> nSmplShader_, nWipeShader_, glitchShader_;
    engine::Ref<engine::Texture> nSmplTex_, nWipeTex_, glitchTex_, maskTex_;
    bool useUVClipping_ = false; // so that an image out of an atlas doesn't show its neighbours
    int blendSrc_ = 5, blendDst_ = 10;
    engine::Ref<engine::Material> modMaterial_;
    engine::Vector4 uvClipParam_;
};
ENUM_NAMES(GlitchImageFx::Mode, {"Simple", 0}, {"Glitch", 1}, {"Wipe", 2})

}
