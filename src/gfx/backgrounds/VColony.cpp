/*
 * Builds a sphere whose vertices carry a tangent frame, and drives its material with three running
 * counts. The mesh and the material are made once at the start, from the subdivision, the
 * collapse, the shader and the textures, so later changes to those have no effect. Each late
 * update then advances the counts, turns the object and sends the wave matrix and the public
 * settings, which may therefore change at any time. Until the material exists, updates do nothing.
 */
#include "gfx/backgrounds/VColony.h"
#include "core/time/TimerStatics.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "gfx/backgrounds/IcoSphere.h"
#include "gfx/backgrounds/MeshBuilderBase.h"
#include <cmath>

COMPONENT(Common::Fx::VColony::Root)

namespace Common::Fx::VColony {

using engine::Vector3;

void MeshBuilder::addVert(Vector3 way, float distance, float collapse) {
    // The collapse shortens z alone: with 0.25, a vertex at z = 1 goes to 0.75. The tangents below
    // still come from the unflattened direction.
    vertLst_.push_back(way * distance * Vector3{1, 1, 1 - collapse});
    const Vector3 across = cross(Vector3::up(), way);
    // At the poles the direction runs along the up axis and the cross product vanishes. It can't
    // be normalised there, so a fixed tangent stands in.
    const Vector3 tangent = across.lengthSquared() <= 1e-6f ? Vector3::right() : across.normalized();
    uv0Lst_.push_back(tangent);
    uv1Lst_.push_back(cross(way, tangent).normalized());
}

void MeshBuilder::setup(int div, float collapse, engine::Material* mat, engine::Mesh& mesh,
                        engine::Renderer& renderer) {
    using Far = SpaceBox::MeshBuilderExBounds;
    const IcoSphere sphere(div);
    std::vector<int> triangles, far;
    for (const PMath::Double3& at : sphere.Body().vert) addVert({float(at.x), float(at.y), float(at.z)}, 1, collapse);
    for (const IcoSphere::Tri& tri : sphere.Body().tri) triangles.insert(triangles.end(), tri.v.begin(), tri.v.end());
    // Each corner becomes a triangle that names one vertex three times. It has no area, but its
    // vertex widens the extent of the mesh. The index is taken before addVert, when the list's
    // size is still the place of the coming vertex.
    for (const Vector3& corner : Far::Corners) {
        far.insert(far.end(), 3, int(vertLst_.size()));
        addVert(corner, Far::Far, collapse);
    }

    // Positions go in before the triangles that index them, and the number of parts before part 1
    // is filled.
    mesh.clear();
    mesh.setPositions(vertLst_);
    mesh.setUv(std::span<const Vector3>(uv0Lst_), 0);
    mesh.setUv(std::span<const Vector3>(uv1Lst_), 1);
    mesh.setPartCount(2);
    mesh.setTriangles(triangles, 0);
    mesh.setTriangles(far, 1);
    renderer.setSharedMaterial(mat);
}

void Root::fields(engine::Fields& f) {
    f("shader_", shader_);
    f("sphereTex_", sphereTex_);
    f("distTex_", distTex_);
    f("rockTex_", rockTex_);
    f("gradTex_", gradTex_);
    f("div_", div_);
    f("collapse_", collapse_);
    f("zScale_", zScale_);
    f("rotSpeed", rotSpeed);
    f("waveScale", waveScale);
    f("waveSpeed", waveSpeed);
    f("baseColor", baseColor);
    f("sphereMapRate", sphereMapRate);
    f("rockRate", rockRate);
    f("rockScale", rockScale);
    f("gAnimRateX", gAnimRateX);
    f("gAnimRateY", gAnimRateY);
    f("gAnimScale", gAnimScale);
    f("gAnimSpeed", gAnimSpeed);
}

void Root::setZScale(float zScale) {
    zScale_ = zScale;
    // Sent at once, because the late update leaves this value alone. Before setup it is only kept,
    // and setup passes it on.
    if (mat_) mat_->setNumber("_ZScale", zScale);
}

void Root::setup() {
    mat_ = new engine::Material(shader_);
    mat_->setTexture("_SphereTex", sphereTex_);
    mat_->setTexture("_DistTex", distTex_);
    mat_->setTexture("_RockTex", rockTex_);
    mat_->setTexture("_GradTex", gradTex_);
    mat_->setNumber("_ZScale", zScale_);
    mesh_ = new engine::Mesh("VColony");
    object()->getOrAdd<engine::MeshFilter>()->setSharedMesh(mesh_);
    // A fresh builder each time, since its lists are only ever appended to.
    MeshBuilder().setup(div_, collapse_, mat_, *mesh_, *object()->getOrAdd<engine::MeshRenderer>());
}

void Root::eachLateUpdate() {
    if (!mat_) return;
    const float dt = Timer::Statics::fixedDeltaT(2, false);
    // Speeds are added up step by step, so a new speed changes the pace without a jump: a count of
    // 10 goes on from 10 when the speed doubles, instead of leaping to 20.
    rotTCnt_ += dt * rotSpeed;
    waveTCnt_ += dt * waveSpeed;
    gAnimTCnt_ += dt * gAnimSpeed;

    // The axis stays in the xy plane and comes round once in about 63 units of the count. The
    // rotation is computed afresh from the count, so rounding errors don't pile up in it.
    const Vector3 axis{std::cos(0.1f * rotTCnt_), std::sin(0.1f * rotTCnt_), 0};
    transform()->setLocalRotation(engine::Quaternion::about(axis, 30 * rotTCnt_));

    const float w = waveTCnt_;
    // Two sines of different pace, together within 540 either way. At w = 0 the first angle is 0 +
    // 180 * sin(1.9), about 170.
    const auto wander = [w](float slow, float slowFrom, float fast, float fastFrom) {
        return 360 * std::sin(slow * w + slowFrom) + 180 * std::sin(fast * w + fastFrom);
    };
    const engine::Quaternion turn = engine::Quaternion::euler(
        wander(0.012f, 0, 0.011f, 1.9f), wander(0.015f, 0.7f, 0.009f, 0.1f), wander(0.009f, 1.8f, 0.021f, 1.3f));
    // The last group runs with the count at three paces, so w = 10 gives 10.12, 3.93 and 2.99. Its
    // fourth value carries the wave scale.
    const engine::Matrix4 waves{{6.2f, 4.2f, -5.8f, 0,  //
                                 2.6f, -6.6f, 4.6f, 0,  //
                                 5.6f, -2.2f, -6.2f, 0, //
                                 w + 0.12f, 0.39f * w + 0.03f, 0.29f * w + 0.09f, waveScale}};

    // Static, so the properties are made from their names once and not in each frame.
    static const struct {
        engine::Property wavePrm{"_WavePrm"}, baseColor{"_BaseColor"}, sphereMapRate{"_SphereMapRate"},
            rockRate{"_RockRate"}, rockScale{"_RockScale"}, gradRateX{"_GradRateX"}, gradRateY{"_GradRateY"},
            gradAnimScl{"_GradAnimScl"}, gradAnimT{"_GradAnimT"};
    } ids;
    mat_->setMatrix(ids.wavePrm, waves * engine::Matrix4::placed({}, turn, Vector3::one()));
    mat_->setColour(ids.baseColor, baseColor);
    mat_->setNumber(ids.sphereMapRate, sphereMapRate);
    mat_->setNumber(ids.rockRate, rockRate);
    mat_->setNumber(ids.rockScale, rockScale);
    mat_->setNumber(ids.gradRateX, 3 * gAnimRateX);
    mat_->setNumber(ids.gradRateY, gAnimRateY);
    mat_->setNumber(ids.gradAnimScl, gAnimScale);
    mat_->setNumber(ids.gradAnimT, gAnimTCnt_);
}

}
