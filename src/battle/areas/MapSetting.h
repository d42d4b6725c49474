#pragma once
#include "engine/Component.h"

namespace engine {
class Material;
}

// On a map's root: its sky.
class MapSetting : public engine::Component {
public:
    engine::Material* GetSkyboxMaterial() const { return skyboxMaterial; }
    engine::Object* GetStageStartCutScene() const { return stageStartCut; }
    void fields(engine::Fields& f) override;

    engine::Ref<engine::Material> skyboxMaterial;
    engine::Ref<engine::Object> stageStartCut;
};
