#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

namespace engine {
class Material;
}

// On a map's root: its sky, and how far down one gets.
class MapSetting : public engine::Component {
public:
    static constexpr float Ground = -1.4f; // where it lies on all maps
    static constexpr float NoFloor = -1e9f;

    engine::Material* GetSkyboxMaterial() const { return skyboxMaterial; }
    engine::Object* GetStageStartCutScene() const { return stageStartCut; }
    void fields(engine::Fields& f) override;

    engine::Ref<engine::Material> skyboxMaterial;
    engine::Ref<engine::Object> stageStartCut;
    float floor = NoFloor; // nobody gets below it
};

// Keeps the size in the world that its object started with, whatever becomes of those above it.
class Scale : public engine::Component {
public:
    void started() override;
    void eachUpdate() override;

    engine::Vector3 defaultScale;
};

// Two points of a map.
class Line : public engine::Component {
public:
    void fields(engine::Fields& f) override;

    engine::Vector3 p0, p1;
};
