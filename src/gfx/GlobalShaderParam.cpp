#include "gfx/GlobalShaderParam.h"
#include "engine/Material.h"
#include "engine/Time.h"

void Common::GlobalShaderParam::Updater::update() {
    const float t = float(engine::Time::unscaledTime());
    engine::Material::globals().setVector("_UnscaledTime", {t / 20, t, t * 2, t * 3});
}
