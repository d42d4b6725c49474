/*
 * Draws a cloud of small quads whose random seeds are fixed when the mesh is built. created()
 * makes the mesh and material, hands them to the renderer and calls build(), which fills them
 * once. After that only the shader parameters are sent, on each update, so motion costs no mesh
 * work here.
 */
#include "screens/hangar/Particle.h"
#include "app/GraphicsSettingRegister.h"
#include "core/Singleton.h"
#include "engine/Random.h"
#include "engine/drawing/Renderer.h"
#include <cmath>
#include <numbers>

namespace Pages::Frame::Hanger {

COMPONENT(Particle)

using engine::Random, engine::Vector2, engine::Vector3;

void Particle::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("mode_", mode_);
    f("tex_", tex_);
    f("amountMin_", amountMin_);
    f("amountMax_", amountMax_);
    f("r_", r_);
    f("range_", range_);
    f("spd_", spd_);
    f("col_", col_);
}

void Particle::created() {
    mesh_ = new engine::Mesh("Dust");
    mat_ = engine::Material::named(shader_);
    object()->get<engine::MeshFilter>()->setSharedMesh(mesh_.get());
    object()->get<engine::MeshRenderer>()->setSharedMaterial(mat_.get());
    build();
}

void Particle::build() {
    const float rate = Singleton<Config::GraphicsSettingRegister>::Instance()->Setting().fillterRate;
    // The clamp keeps the count between the two amounts: with 100 and 1000, a rate of 0.5 gives
    // 550 grains.
    const int count = int(std::lround(engine::lerp(float(amountMin_), float(amountMax_), engine::clamp01(rate))));
    constexpr float Round = 2 * std::numbers::pi_v<float>;
    // Sphere seeds span a full turn in radians, to serve as angles; otherwise they are shares from
    // 0 to 1.
    const float most = mode_ == Mode::Sphere ? Round : 1;
    std::vector<Vector3> places;
    std::vector<Vector2> corners, turns, shares;
    std::vector<int> triangles;
    for (int i = 0; i < count; ++i) {
        const Vector3 place{Random::range(0.f, most), Random::range(0.f, most), Random::range(0.f, most)};
        const Vector2 turn{Random::range(0.f, Round), Random::range(0.f, Round)},
            share{Random::value(), Random::value()};
        // The four vertices of a grain carry the same seeds and differ only in their corner, so
        // the quad stays in one piece when it is moved.
        for (const Vector2 corner : {Vector2{0, 1}, Vector2{1, 1}, Vector2{0, 0}, Vector2{1, 0}}) {
            places.push_back(place);
            corners.push_back(corner);
            turns.push_back(turn);
            shares.push_back(share);
        }
        // Each grain owns four vertices in a row; grain 1 has 4 to 7 and the triangles 4, 6, 5 and
        // 5, 6, 7.
        for (const int corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(4 * i + corner);
    }
    mat_->setMainTexture(tex_.get());
    setParameters();
    mesh_->setPositions(places);
    mesh_->setUv(corners, 0);
    mesh_->setUv(turns, 1);
    mesh_->setUv(shares, 2);
    mesh_->setTriangles(triangles, 0, false);
    // The stored positions are seeds and not places in the scene, so the bounds have to come from
    // range_.
    mesh_->setBounds({{}, Vector3{range_.x, range_.y, range_.z} * 0.5f});
}

void Particle::setParameters() {
    static const engine::Property R("_R"), Range("_Range"), Spd("_Spd"), Color("_Color");
    mat_->setNumber(R, r_);
    mat_->setVector(Range, range_);
    mat_->setNumber(Spd, spd_);
    mat_->setColour(Color, col_);
}

// Sending them each time lets changed fields show at once; new amounts or another texture would
// need build().
void Particle::eachUpdate() { setParameters(); }

}
