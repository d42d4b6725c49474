/*
 * Mixes each picture with a changed copy of the earlier ones. Two textures of the picture's size
 * take turns: filter draws the last result into the other one with the first pass, adds the new
 * picture with the second, and shows the outcome, which is the input of the next call. Scale,
 * rotation and colour follow the clock, so they need no state of their own.
 */
#include "gfx/filters/FeedbackBlur.h"
#include "engine/Time.h"
#include <cmath>

COMPONENT(Common::Fx::FeedbackBlur::PostFx)
DATA_ASSET(Common::Fx::FeedbackBlur::OverwriteParam)

namespace Common::Fx::FeedbackBlur {

using engine::Paint;

void Param::fields(engine::Fields& f) {
    f("power", power);
    f("scaleMax", scaleMax);
    f("scaleMin", scaleMin);
    f("scaleSpd", scaleSpd);
    f("rotMax", rotMax);
    f("rotMin", rotMin);
    f("rotSpd", rotSpd);
    f("colorGrad", colorGrad);
    f("colorSpd", colorSpd);
}

void PostFx::fields(engine::Fields& f) {
    f("shader_", shader_);
    param.fields(f);
}

void PostFx::disabled() {
    material_ = nullptr;
    for (auto& texture : accumTex_) texture = nullptr;
}

void PostFx::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    if (!check(material_, shader_)) return Paint::copy(&source, destination);
    const int width = source.width(), height = source.height();
    // Both textures are made together, so looking at the first is enough. They start with the
    // current picture, so that the feedback has something to show from the beginning.
    if (!accumTex_[0] || accumTex_[0]->width() != width || accumTex_[0]->height() != height) {
        for (auto& texture : accumTex_) {
            texture = new engine::RenderTexture(width, height);
            Paint::copy(&source, texture);
        }
    }

    // Written back into param, so a larger value doesn't survive; the new picture keeps a weight
    // of at least 0.08.
    param.power = std::clamp(param.power, 0.f, 0.92f);
    const double time = engine::Time::fixedTime(); // after days a float would go in jerks
    const auto swing = [time](float min, float max, float speed) {
        // The cosine is brought from -1..1 to 0..1, so at time 0 the result is max, and half a
        // swing later min.
        return min + (max - min) * (float(std::cos(time * speed)) * 0.5f + 0.5f);
    };
    static const engine::Property orig{"_AccumOrig"}, scale{"_AccumScale"}, rot{"_AccumRot"}, col{"_AccumCol"};
    material_->setNumber(orig, 1 - param.power);
    material_->setNumber(scale, swing(param.scaleMin, param.scaleMax, param.scaleSpd));
    material_->setNumber(rot, swing(param.rotMin, param.rotMax, param.rotSpd));
    // The remainder after 1 runs through the gradient again and again; 12.3 rounds give the colour
    // at 0.3.
    material_->setColour(col, param.colorGrad.colourKeys().empty()
                                  ? engine::Colour{0.5f, 0.5f, 0.5f, 1}
                                  : param.colorGrad.evaluate(float(std::fmod(time * param.colorSpd, 1))));

    engine::RenderTexture* before = accumTex_[accumTexIdx_];
    // The index flips between the two reads, so a texture is never drawn into itself.
    accumTexIdx_ = 1 - accumTexIdx_;
    engine::RenderTexture* now = accumTex_[accumTexIdx_];
    Paint::copy(before, now, *material_, 0);
    Paint::copy(&source, now, *material_, 1);
    Paint::copy(now, destination);
}

}
