/*
 * Gives a UI image its own material with one of three effects: simple noise, glitch or wipe.
 * modifiedMaterial copies the base material, and refreshMat chooses the shader by mode and writes
 * the current parameters into the copy. changeMesh only measures the UV range of the image, and
 * refreshMat hands it over when clipping is on. A changed parameter therefore shows after the next
 * refreshMat.
 */
#include "gfx/filters/GlitchImageFx.h"
#include "assets/SceneResources.h"
#include "engine/Random.h"
#include <limits>

COMPONENT(Common::UI::GlitchImageFx)

namespace Common::UI {

using engine::Random;

void GlitchImageFx::fields(engine::Fields& f) {
    f("nSmplShader_", nSmplShader_);
    f("nWipeShader_", nWipeShader_);
    f("glitchShader_", glitchShader_);
    f("nSmplTex_", nSmplTex_);
    f("nWipeTex_", nWipeTex_);
    f("glitchTex_", glitchTex_);
    f("maskTex_", maskTex_);
    f("useUVClipping_", useUVClipping_);
    f("mode", mode);
    f("nSmplPow", nSmplPow);
    f("wipePos", wipePos);
    f("wipeInvWitdh", wipeInvWitdh);
    f("shiftPow", shiftPow);
    f("wipeColPow", wipeColPow);
    f("glitchPow", glitchPow);
    f("glitchPowRate", glitchPowRate);
    f("glitchScale", glitchScale);
    f("glitchColPow", glitchColPow);
    f("dotNoisePow", dotNoisePow);
    f("blendSrc_", blendSrc_);
    f("blendDst_", blendDst_);
    f.operation<&GlitchImageFx::setMode2Simple>("setMode2Simple", this);
    f.operation<&GlitchImageFx::setMode2Glitch>("setMode2Glitch", this);
    f.operation<&GlitchImageFx::setMode2Wipe>("setMode2Wipe", this);
}

engine::Material* GlitchImageFx::modifiedMaterial(engine::Material* base) {
    // Each call makes a fresh copy, so the base material stays untouched; refreshMat has to fill
    // the new one, which knows nothing of earlier settings.
    modMaterial_ = new engine::Material(*base);
    refreshMat();
    return modMaterial_;
}

void GlitchImageFx::changeMesh(std::vector<engine::UiVertex>& triangles) {
    if (!useUVClipping_) return;
    constexpr float far = std::numeric_limits<float>::max();
    // Starts inside out, so that the first vertex sets all four values. UVs {0.2, 0.5} and {0.4,
    // 0.1} end as {0.2, 0.1, 0.4, 0.5}; without vertices the range stays inside out.
    uvClipParam_ = {far, far, -far, -far};
    for (const engine::UiVertex& v : triangles)
        uvClipParam_ = {std::min(uvClipParam_.x, v.uv.x), std::min(uvClipParam_.y, v.uv.y),
                        std::max(uvClipParam_.z, v.uv.x), std::max(uvClipParam_.w, v.uv.y)};
}

void GlitchImageFx::use(engine::Shader* shader, engine::Property texture, engine::Texture* value) {
    // Textures and keywords are set only when the shader changes, which spares the work on each
    // refresh. A new mask, texture or useUVClipping_ within the same mode thus needs a new
    // material to be seen.
    if (modMaterial_->shader() == shader) return;
    modMaterial_->setShader(shader);
    modMaterial_->setTexture(texture, value);
    modMaterial_->setTexture("_MaskTex", maskTex_);
    modMaterial_->setKeyword("_UV_CLIPPING_ON", useUVClipping_);
    modMaterial_->setKeyword("_UV_CLIPPING_OFF", !useUVClipping_);
}

void GlitchImageFx::refreshMat() {
    // nSmplShader_ stands for all three: once it is set, the others are taken as set too and are
    // not looked up.
    if (!nSmplShader_) {
        nSmplShader_ = SceneResources::findShader("Hvc/Common/UISimpleNoiseFx");
        nWipeShader_ = SceneResources::findShader("Hvc/Common/UINoiseWipeFx");
        glitchShader_ = SceneResources::findShader("Hvc/Common/UIGlitchFx");
    }
    // Before the first modifiedMaterial there is nothing to write to, but the shaders have been
    // found by then.
    if (!modMaterial_) return;
    // Static, so the property names are turned into ids only once for all images.
    static const struct {
        engine::Property noiseTex{"_NoiseTex"}, noiseTexST{"_NoiseTexST"}, glitchTex{"_GlitchTex"},
            glitchTexST{"_GlitchTexST"}, noisePow{"_PowerN"}, glitchPowX{"_PowerGX"}, glitchPowY{"_PowerGY"},
            wipePos{"_Pos"}, wipeInvWidth{"_InvWidth"}, shiftPow{"_PowerS"}, colorPow{"_PowerC"},
            dotNoisePow{"_PowerDN"}, blendSrc{"_BlendSrc"}, blendDst{"_BlendDst"}, uvClipPrm{"_UvClipPrm"};
    } ids;
    engine::Material& m = *modMaterial_;
    if (mode == Mode::Wipe) {
        use(nWipeShader_, ids.noiseTex, nWipeTex_);
        m.setNumber(ids.wipePos, wipePos);
        m.setNumber(ids.wipeInvWidth, wipeInvWitdh);
        m.setNumber(ids.shiftPow, shiftPow);
        m.setNumber(ids.colorPow, wipeColPow);
        m.setNumber(ids.dotNoisePow, dotNoisePow);
    } else if (mode == Mode::Glitch) {
        use(glitchShader_, ids.glitchTex, glitchTex_);
        // Each refresh moves the texture to another random place, so calling it repeatedly makes
        // the glitch jump even with constant parameters. The wipe above has no such chance in it.
        const float u = Random::range(-0.5f, 0.5f);
        const float v = Random::range(-0.5f, 0.5f);
        m.setVector(ids.glitchTexST, {glitchScale.x, glitchScale.y, u, v});
        // One strength with a factor for each axis: a glitchPow of 0.2 at rates {1, 0.5} gives 0.2
        // across and 0.1 upwards.
        m.setNumber(ids.glitchPowX, glitchPow * glitchPowRate.x);
        m.setNumber(ids.glitchPowY, glitchPow * glitchPowRate.y);
        m.setNumber(ids.colorPow, glitchColPow);
        m.setNumber(ids.dotNoisePow, dotNoisePow);
    } else {
        // Any mode other than wipe and glitch ends here, so an unknown value shows simple noise.
        use(nSmplShader_, ids.noiseTex, nSmplTex_);
        const float u = Random::range(-1.f, 1.f);
        const float v = Random::range(-1.f, 1.f);
        m.setVector(ids.noiseTexST, {1, 1, u, v});
        m.setNumber(ids.noisePow, nSmplPow);
    }
    // Blending is written after the branches, since it holds for each mode and use may just have
    // changed the shader.
    m.setInteger(ids.blendSrc, blendSrc_);
    m.setInteger(ids.blendDst, blendDst_);
    if (useUVClipping_) m.setVector(ids.uvClipPrm, uvClipParam_);
}

}
