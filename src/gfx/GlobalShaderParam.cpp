#include "gfx/GlobalShaderParam.h"
#include "engine/Time.h"
#include "engine/drawing/Material.h"
#include <cmath>

void Common::GlobalShaderParam::Updater::update() {
    const float t = float(std::fmod(engine::Time::unscaledTime(), 3600)); // after days a float would go in jerks
    engine::Material::globals().setVector("_UnscaledTime", {t / 20, t, t * 2, t * 3});
}
