#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"

namespace Common::Fx {

// Particles that only begin here: a ring of 640 squares in five meshes, each with where, when and how it began. The
// shader makes the rest of its life. A mesh shows only while one of its particles may be alive.
class ParticleMesh {
public:
    static constexpr int PARTICLE_CNT_1MESH = 128, MESH_CNT = 5;

    // `corners` of a square; the third number is the slot's own.
    using Corners = std::array<engine::Vector2, 4>;
    void setup(engine::Transform* parent, engine::Material* mat, const Corners& corners, float (*ownNumber)(int slot));

    struct Begin {
        engine::Vector3 pos, v;
        float gradPos; // where its colours are in the gradient's texture
        float lifespan;
    };
    // `rest` gets the slot's own number and says what the third set of coordinates holds.
    void shot(const Begin& begin, const std::function<engine::Vector4(float ownNumber)>& rest);
    void update(float dt); // after all that may shoot

private:
    struct MeshPack {
        engine::Ref<engine::Object> sceneObject;
        engine::Ref<engine::Mesh> mesh;
        std::vector<engine::Vector4> uvs[3];
        int curUseIdx = 0;
        float lifespan = 0;
        bool need2Build = false;
    };
    std::array<MeshPack, MESH_CNT> meshPacks_;
    int lastUseIdx_ = -1;
};

}
