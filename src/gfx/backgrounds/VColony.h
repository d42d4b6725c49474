#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace engine {
class Renderer;
}

namespace Common::Fx::VColony {

// The living sphere inside of a great core: it turns about a wandering axis while waves run over it.
class Root : public ComponentEx {
public:
    float rotSpeed = 1;
    float waveScale = 1, waveSpeed = 1;
    engine::Colour baseColor = engine::Colour::white();
    float sphereMapRate = 1, rockRate = 0, rockScale = 1;
    float gAnimRateX = 0, gAnimRateY = 0, gAnimScale = 1, gAnimSpeed = 1;

    void setZScale(float zScale); // how deep it looks
    void started() override { setup(); }
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setup();

    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Texture> sphereTex_, distTex_, rockTex_, gradTex_;
    int div_ = 2;
    float collapse_ = 0; // 1: flat along z
    float zScale_ = 0.04f;

    engine::Ref<engine::Mesh> mesh_;
    engine::Ref<engine::Material> mat_;
    float rotTCnt_ = 0, waveTCnt_ = 0, gAnimTCnt_ = 0;
};

// The sphere with a tangent and a bitangent for each vertex, in its first two sets of coordinates.
class MeshBuilder {
public:
    void setup(int div, float collapse, engine::Material* mat, engine::Mesh& mesh, engine::Renderer& renderer);

private:
    void addVert(engine::Vector3 way, float distance, float collapse);
    std::vector<engine::Vector3> vertLst_, uv0Lst_, uv1Lst_;
};

}
