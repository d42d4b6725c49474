/*
 * Hides party members and bosses whose bodies would get in the way of the photo camera. Each
 * update tests the camera against its subject and passes the result to a Visibility, which
 * switches the renderers and turns them back on when it is destroyed.
 */
#include "battle/photo/Subjects.h"
#include "avatar/MirelAvatarProvider.h"
#include "battle/enemies/EnemyBase.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include <cmath>

namespace BattleSnapMode {

using engine::Vector3;

// Renderers added below the root later aren't in this list and stay as they are.
Visibility::Visibility(const engine::Object& root) {
    for (engine::Renderer* renderer : root.getAllInChildren<engine::Renderer>())
        rndrEnableCache_.emplace_back(renderer, renderer->isEnabled());
}

void Visibility::setVis(bool vis) {
    if (vis == avtVis_) return;
    avtVis_ = vis;
    for (const auto& [renderer, wasEnabled] : rndrEnableCache_)
        if (renderer) renderer->setEnabled(wasEnabled && vis);
}

// --- characters

Avatar::Avatar(const Common::Avatar::MirelAvatarProvider& provider)
    : guard_(provider), visibility_(*provider.object()) {}

bool Avatar::isSeen(Vector3 camera, Vector3 centre, Vector3 hip, float near) {
    const Vector3 a = camera - centre, b = hip - centre;
    const float la = a.length(), lb = b.length();
    const float angle = la * lb == 0 ? 0 : std::atan2(cross(b, a).length(), dot(b, a));
    // Hidden only if hip and camera are about equally far from the centre and lie in nearly the
    // same direction. For a camera 4 away the limit is atan(2.3094 / 4), or 30 degrees.
    return std::abs(lb - la) > near + AVT_VIS_MIN_LEN || std::atan(2.3094f / la) < angle;
}

void Avatar::update(const engine::Camera& camera, Vector3 centre) {
    guard_.refreshHipTrans();
    const bool isVisible = isSeen(camera.transform()->position(), centre, guard_.HipWPos, camera.nearPlane());
    visibility_.setVis(isVisible);
    // A hidden character needs no cover, so the guard isn't asked.
    isHipVis_ = isVisible && guard_.isHipVisible(camera);
}

// --- bosses

BossNode::BossNode(const ::EnemyBase& target) : target_(target.object()), visibility_(*target.object()) {}

void BossNode::update(const engine::Camera& camera) {
    if (target_) visibility_.setVis(!calcIsCamInside(camera, target_->transform()->position()));
}

bool BossNode::calcIsCamInside(const engine::Camera& camera, Vector3 boss) {
    const Vector3 d = boss - camera.transform()->position(), f = camera.transform()->forward();
    const float depth = dot(f, d), near = camera.nearPlane();
    if (depth < near) return true;
    if (depth > near + VIS_MIN_LEN) return false;
    const float r = dot(cross(cross(f, d), f), d);
    // Radius of the circle that the near plane cuts from the sphere: a centre 1.68 beyond the
    // plane gives 2.24. The returns above keep the root's argument from going negative.
    const float h = std::sqrt(VIS_MIN_LEN * VIS_MIN_LEN - (depth - near) * (depth - near));
    const float aspect = camera.aspect();
    return r - h < std::max(aspect, 1 / aspect) * std::tan(camera.fieldOfView() * 0.017453292f / 2) * near;
}

}
