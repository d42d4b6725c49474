/*
 * Sets up two drifting textures in one material and draws the picture through it. fields loads the
 * parameters, setOverwriteParam may replace them from an asset, and filter reads them anew for
 * each picture, so changes show at once. The two layers run through the same loop, each with its
 * own property names.
 */
#include "gfx/filters/DistortionPostFx.h"
#include "engine/Time.h"
#include "engine/machine/Screen.h"
#include <cmath>

COMPONENT(Common::Fx::DistortionPostFx::PostFx)
DATA_ASSET(Common::Fx::DistortionPostFx::OverwriteParam)

namespace Common::Fx::DistortionPostFx {

void DistParam::fields(engine::Fields& f) {
    f("tex", tex);
    f("power", power);
    f("scale", scale);
    f("speed", speed);
}

void OverwriteParam::fields(engine::Fields& f) {
    f("distParam0", distParam0);
    f("distParam1", distParam1);
    f("power", power);
    f("speed", speed);
}

void PostFx::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("distParam0", distParam0);
    f("distParam1", distParam1);
    f("power", power);
    f("speed", speed);
}

// The values are copied, so a later change in the asset has no effect until this is called again.
// shader_ stays as it is.
void PostFx::setOverwriteParam(const OverwriteParam& param) {
    distParam0 = param.distParam0;
    distParam1 = param.distParam1;
    power = param.power;
    speed = param.speed;
}

void PostFx::filter(engine::RenderTexture& source, engine::RenderTexture* destination) {
    // Both textures are needed: if either is missing, the picture passes unchanged.
    if (!distParam0.checkResources() || !distParam1.checkResources() || !check(material_, shader_))
        return engine::Paint::copy(&source, destination);

    static const struct Layer {
        engine::Property tex, st, pow;
    } layers[] = {{"_DistTex0", "_DistTex0_ST", "_DistPow0"}, {"_DistTex1", "_DistTex1_ST", "_DistPow1"}};
    const engine::Vector2 screen = engine::Screen::size();
    // The textures repeat themselves, so whole rounds don't count: after days they would make a float go in jerks.
    const auto driftOf = [time = engine::Time::fixedTime()](float way) { return float(std::fmod(way * time, 1)); };
    const DistParam* params[] = {&distParam0, &distParam1};
    for (int i = 0; i < 2; i++) {
        const DistParam& p = *params[i];
        const engine::Vector2 way = p.speed * speed;
        p.tex->setWrap(engine::TextureWrap::Repeat); // it drifts on and on
        material_->setTexture(layers[i].tex, p.tex);
        // The aspect ratio in x keeps the pattern from being stretched: at 1920 by 1080 a scale of
        // 1 becomes about 1.78 across and 1 upwards.
        material_->setVector(layers[i].st,
                             {p.scale.x * screen.x / screen.y, p.scale.y, driftOf(way.x), driftOf(way.y)});
        material_->setNumber(layers[i].pow, power * p.power);
    }
    engine::Paint::copy(&source, destination, *material_, 0);
}

}
