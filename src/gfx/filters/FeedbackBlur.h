#pragma once
#include "engine/Gradient.h"
#include "engine/drawing/ImageFilter.h"
#include "engine/files/DataAsset.h"

namespace Common::Fx::FeedbackBlur {

struct Param {
    float power = 0.74f; // how much of the earlier pictures stays, at most 0.92
    float scaleMax = 1.02f, scaleMin = 0.98f, scaleSpd = 3.08f;
    float rotMax = 0.03f, rotMin = -0.03f, rotSpd = 2.01f;
    engine::Gradient colorGrad; // without keys: grey, which changes nothing
    float colorSpd = 0.09f;

    void fields(engine::Fields& f);
};

class OverwriteParam : public engine::DataAsset {
public:
    OverwriteParam() { param.colorSpd = 3; }
    Param param;
    void fields(engine::Fields& f) override { param.fields(f); }
};

// Earlier pictures stay behind each new one, and swell, turn and change their colours.
class PostFx : public engine::ImageFilter {
public:
    Param param;

    void setOverwriteParam(const OverwriteParam& asset) { param = asset.param; }
    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    bool isIdle() const override { return param.power < 0.00001f; }
    void disabled() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Material> material_;
    engine::Ref<engine::RenderTexture> accumTex_[2];
    int accumTexIdx_ = 0; // written last
};

}
