#include "gfx/FigureLight.h"
#include "engine/Material.h"

COMPONENT(Common::Fx::FigureLight)

namespace Common::Fx {

static std::vector<FigureLight*> lights_g; // of all stages that are there

void FigureLight::fields(engine::Fields& f) {
    f("lit_", lit_);
    f("shade_", shade_);
    f("edge_", edge_);
    f("direction_", direction_);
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
    static const FigureLight day;
    const FigureLight& light = lights_g.empty() ? day : *lights_g.back();
    engine::PropertyValues& all = engine::Material::globals();
    all.setColour("_StageLit", light.lit_);
    all.setColour("_StageShade", light.shade_);
    all.setColour("_StageEdge", light.edge_);
    all.setVector("_LightDirection", {light.direction_.x, light.direction_.y, light.direction_.z, 0});
}

}
