/*
 * Draws cartridges as squares of one mesh whose flight is left to the shader. setup builds 32
 * squares and the material; shot writes the start data of one cartridge into the three UV sets of
 * the next square and then uploads these sets whole. The squares are used in a ring, so the 33rd
 * shot overwrites the first. setup has to run before shot, which writes into vectors that setup
 * has sized.
 */
#include "gfx/effects/ShellPtcl.h"
#include "assets/SceneResources.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Renderer.h"
#include "engine/drawing/Shader.h"

COMPONENT(Common::Fx::ShellPtcl::Root)

namespace Common::Fx::ShellPtcl {

using engine::Vector3;
using engine::Vector4;

void Root::fields(engine::Fields& f) {
    f("mainTex_", mainTex_);
    f("uvDivX_", uvDivX_);
    f("uvDivY_", uvDivY_);
    f("size_", size_);
    f("sizeRate_", sizeRate_);
    f("g_", g_);
}

void Root::setup() {
    mat_ = new engine::Material(SceneResources::findShader("Corvanthe/Effects/Shell").get());
    mat_->setMainTexture(mainTex_);
    // Gravity is handed over only here, so a change of g_ needs another setup.
    mat_->setNumber("_Gravity", g_);

    // Half the edges: size_ {3, 1} at a rate of 0.1 puts the corners at 0.3 and 0.1 from the
    // middle.
    const engine::Vector2 half = size_ * sizeRate_;
    std::vector<Vector3> corners;
    std::vector<int> triangles;
    for (int i = 0; i < PARTICLE_CNT; i++) {
        const float slot = float(i);
        corners.insert(
            corners.end(),
            {{-half.x, -half.y, slot}, {half.x, -half.y, slot}, {half.x, half.y, slot}, {-half.x, half.y, slot}});
        // Two triangles share the edge from corner 1 to corner 3; square 1 gets 4, 5, 7 and 5, 6,
        // 7.
        for (int corner : {0, 1, 3, 1, 2, 3}) triangles.push_back(i * 4 + corner);
    }
    for (auto& uv : uvs_) uv.assign(corners.size(), {});

    if (!mesh_) mesh_ = new engine::Mesh("shells");
    mesh_->clear();
    mesh_->setPositions(corners);
    for (int set = 0; set < 3; set++) mesh_->setUv(std::span<const Vector4>(uvs_[set]), set);
    mesh_->setTriangles(triangles);
    mesh_->setBounds({{}, Vector3::one() * 3e37f}); // they fly wherever the battle is
    object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(mesh_);
    object()->getOrAdd<engine::MeshRenderer>()->setSharedMaterial(mat_);
}

void Root::shot(int kindID, Vector3 pos, Vector3 v, float omega) {
    // It steps before use, so the first shot takes square 1, and square 0 has its turn after
    // square 31.
    curUseIdx_ = (curUseIdx_ + 1) % PARTICLE_CNT;
    const float begin = float(engine::Time::sceneTime());
    const float angle = engine::Random::range(0.f, 6.2831855f);
    const float width = 1 / float(uvDivX_), height = 1 / float(uvDivY_);
    // Columns count first, then rows: with 1 by 3 cells, kind 2 gets left 0 and lower 2/3. uvDivX_
    // must not be 0, as it divides whole numbers here.
    const float left = width * float(kindID % uvDivX_), lower = height * float(kindID / uvDivX_);
    const engine::Vector2 cell[] = {
        {left, lower}, {left + width, lower}, {left + width, lower + height}, {left, lower + height}};
    for (size_t i = 0; i < 4; i++) {
        const size_t vertex = size_t(curUseIdx_) * 4 + i;
        uvs_[0][vertex] = {cell[i].x, cell[i].y, begin, 0};
        uvs_[1][vertex] = {pos.x, pos.y, pos.z, angle};
        uvs_[2][vertex] = {v.x, v.y, v.z, omega};
    }
    for (int set = 0; set < 3; set++) mesh_->setUv(std::span<const Vector4>(uvs_[set]), set);
}

}
