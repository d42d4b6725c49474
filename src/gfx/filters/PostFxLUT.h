#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/ImageFilter.h"

namespace Fx {

// Changes the colours of a camera's picture by a texture which names a new one for each.
class PostFxLUT : public engine::ImageFilter {
public:
    enum class Resolution { Low = 0, Middle = 1, High = 2 }; // pass of the shader

    Resolution resolution = Resolution::Low;
    engine::Ref<engine::Texture> lutTexture; // none: the picture stays as it is
    float alpha = 1;                         // how much of the change shows

    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    bool isIdle() const override { return !lutTexture; }
    bool keepsPicture() const override { return false; }
    void dropLut() { lutTexture = nullptr, lutMaterial_ = nullptr; } // so that nothing refers to it
    void disabled() override { lutMaterial_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> lutShader_;
    engine::Ref<engine::Material> lutMaterial_;
};
ENUM_NAMES(PostFxLUT::Resolution, {"Low", 0}, {"Middle", 1}, {"High", 2})

// Loads such a texture by its name. A new one fades in after the old one has faded out.
class LutTextureAutoLoader : public ComponentEx {
public:
    static constexpr float FADEIN_TIMELENGTH = 1, FADEOUT_TIMELENGTH = 0.5f;

    // Without a bundle it is looked for in those of the scene.
    void setTextureName(const std::string& textureName, const std::string& assetBundleName, bool isImmediate);
    bool IsLoaded() const { return texture_ != nullptr; }

    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    enum class State { Setup, FadeIn, FadeOut, Idle, Disabled };
    void transition(State nextState);
    void load();
    void release();

    std::string textureName_, assetBundleName_;
    engine::Ref<PostFxLUT> fx_;
    engine::Serial texLoadingHandle_;
    engine::Ref<engine::Texture> texture_;
    State state_ = State::Setup;
    float stateT_ = 0; // seconds in it
    bool changeImmediate_ = false;
};

}
