/*
 * Keeps a ring of particles whose start values sit in three uv sets. setup() builds the meshes and
 * must come first, shot() writes one particle into the arrays in memory, and update() passes
 * changed arrays to the mesh. A mesh is hidden once the longest remaining life in it has run out.
 */
#include "gfx/effects/ParticleMesh.h"
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"

namespace Common::Fx {

using engine::Vector3;
using engine::Vector4;

void ParticleMesh::setup(engine::Transform* parent, engine::Material* mat, const Corners& corners,
                         float (*ownNumber)(int slot)) {
    for (MeshPack& pack : meshPacks_) {
        // Objects and meshes are made once; a later setup() refills them.
        if (!pack.sceneObject) {
            pack.sceneObject = engine::Object::create("particles", parent);
            pack.mesh = new engine::Mesh("particles");
            pack.sceneObject->add<engine::MeshFilter>()->setSharedMesh(pack.mesh);
            pack.sceneObject->add<engine::MeshRenderer>();
        }
        std::vector<Vector3> vertices;
        std::vector<int> triangles;
        for (int slot = 0; slot < PARTICLE_CNT_1MESH; slot++) {
            const float own = ownNumber(slot);
            for (engine::Vector2 corner : corners) vertices.push_back({corner, own});
            // The two triangles share the edge between corners 1 and 3, so the corners must go
            // round the square in order. Slot 1 gets 4, 5, 7 and 5, 6, 7.
            for (int corner : {0, 1, 3, 1, 2, 3}) triangles.push_back(4 * slot + corner);
        }
        pack.mesh->clear();
        pack.mesh->setPositions(vertices);
        for (int set = 0; set < 3; set++) {
            pack.uvs[set].assign(vertices.size(), {});
            pack.mesh->setUv(std::span<const Vector4>(pack.uvs[set]), set);
        }
        pack.mesh->setTriangles(triangles, 0, false);
        pack.mesh->setBounds({{}, Vector3::one() * 3e37f}); // they fly wherever they were thrown
        pack.sceneObject->get<engine::MeshRenderer>()->setSharedMaterial(mat);
        pack.sceneObject->setActive(false);
    }
}

void ParticleMesh::shot(const Begin& begin, const std::function<Vector4(float)>& rest) {
    // Starts from -1, so the first shot has index 0. Index 128 moves on to the second mesh, and
    // after 639 it returns to 0 and overwrites the oldest particle.
    lastUseIdx_ = (lastUseIdx_ + 1) % (PARTICLE_CNT_1MESH * MESH_CNT);
    MeshPack& pack = meshPacks_[size_t(lastUseIdx_ / PARTICLE_CNT_1MESH)];
    if (!pack.sceneObject) return;
    pack.sceneObject->setActive(true);
    // The longest life counts: with 0.3 s left, a shot of 1 s raises it to 1, while one of 0.1 s
    // leaves 0.3.
    pack.lifespan = std::max(begin.lifespan, pack.lifespan);
    pack.curUseIdx = (pack.curUseIdx + 1) % PARTICLE_CNT_1MESH;
    pack.need2Build = true;

    const size_t first = size_t(pack.curUseIdx) * 4;
    const Vector3 from = begin.pos + begin.v;
    // All four corners get the same values; setup() stored the slot's own number as z, which is
    // read back here.
    const Vector4 values[] = {{from.x, from.y, from.z, float(engine::Time::sceneTime())},
                              {begin.v.x, begin.v.y, begin.v.z, begin.gradPos},
                              rest(pack.mesh->positions()[first].z)};
    for (int set = 0; set < 3; set++) std::fill_n(pack.uvs[set].begin() + long(first), 4, values[set]);
}

void ParticleMesh::update(float dt) {
    for (MeshPack& pack : meshPacks_) {
        if (!pack.sceneObject || !pack.sceneObject->isActive()) continue;
        if (pack.lifespan <= 0) {
            pack.sceneObject->setActive(false);
            continue;
        }
        pack.lifespan -= dt;
        // However many shots fell in this step, the sets are uploaded once.
        if (!std::exchange(pack.need2Build, false)) continue;
        for (int set = 0; set < 3; set++) pack.mesh->setUv(std::span<const Vector4>(pack.uvs[set]), set);
    }
}

}
