/*
 * Keeps the enabled lights in the order in which they came and writes the values of the last one
 * into the global shader values. Both enabling and disabling change the list first and then apply
 * it anew.
 */
#include "gfx/FigureLight.h"
#include "engine/drawing/Material.h"

COMPONENT(Common::Fx::FigureLight)

namespace Common::Fx {

static std::vector<FigureLight*> lights_g; // of all stages that are there

void FigureLight::fields(engine::Fields& f) {
    f("lit_", light_.lit);
    f("shade_", light_.shade);
    f("edge_", light_.edge);
    f("direction_", light_.direction);
}

void FigureLight::enabled() {
    lights_g.push_back(this);
    apply();
}

void FigureLight::disabled() {
    std::erase(lights_g, this);
    apply();
}

void FigureLight::apply() {
    // If A and then B are enabled, B counts; when B goes, A's values come back. An empty list
    // gives the defaults of Light.
    const Light light = lights_g.empty() ? Light() : lights_g.back()->light_;
    engine::PropertyValues& all = engine::Material::globals();
    all.setColour("_StageLit", light.lit);
    all.setColour("_StageShade", light.shade);
    all.setColour("_StageEdge", light.edge);
    all.setVector("_LightDirection", {light.direction.x, light.direction.y, light.direction.z, 0});
}

}
