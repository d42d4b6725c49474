/*
 * Declares the distortion filter, the settings of one texture layer, and an asset that carries a
 * full set of them to the filter through setOverwriteParam.
 */
#pragma once
#include "engine/drawing/ImageFilter.h"
#include "engine/files/DataAsset.h"

namespace Common::Fx::DistortionPostFx {

// One layer; its power and speed are factors on those of the whole filter.
struct DistParam {
    engine::Ref<engine::Texture> tex;
    float power = 1;
    engine::Vector2 scale{1, 1}, speed{1, 1};

    bool checkResources() const { return tex != nullptr; }
    void fields(engine::Fields& f);
};

class OverwriteParam : public engine::DataAsset {
public:
    DistParam distParam0, distParam1;
    float power = 0.005f, speed = 0.1f;
    void fields(engine::Fields& f) override;
};

// Bends a camera's picture by two textures that drift over it.
class PostFx : public engine::ImageFilter {
public:
    float power = 0.005f, speed = 0.1f;

    void setOverwriteParam(const OverwriteParam& param);
    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    // Only the common power counts, not that of the layers; a negative one is idle too.
    bool isIdle() const override { return power < 0.00001f; }
    bool keepsPicture() const override { return false; }
    // Lets go of the material; filter passes the empty reference to check before it draws again.
    void disabled() override { material_ = nullptr; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> shader_;
    DistParam distParam0, distParam1;
    engine::Ref<engine::Material> material_;
};

}
