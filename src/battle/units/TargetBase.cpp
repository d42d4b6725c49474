/*
 * Keeps a point of a unit that can be aimed at, and works out whether it lies in the picture and
 * whether something hides it. One of the set() calls has to come first, since both updates do
 * nothing without the parent that it stores. updateInnerCamera() then fills viewportPoint and
 * isInnerCamera, and updateHide() casts a ray to fill isHideForUI, asking isSameParent() whether
 * the nearest hit belongs to the unit itself.
 */
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/physics/SphereCollider.h"

COMPONENT(TargetBase)

using engine::Transform;
using engine::Vector3;

void TargetBase::fields(engine::Fields& f) {
    f("radius", radius);
    f("isHide", isHide);
}

void TargetBase::set(UnitBase* unit, Transform* node, int index) {
    parentUnit = unit;
    parentNode = node;
    id = unit->objId.Id() + "_" + std::to_string(index);
    frame_ = 0;
}

void TargetBase::set(UnitBase* unit, Transform* node, float radius, int index) {
    set(unit, node, index);
    this->radius = radius;
    // A radius of 0 or less gives way to that of a collider among the children; with none there it
    // stays as passed.
    if (radius > 0) return;
    if (auto* collider = getInChildren<engine::SphereCollider>(true)) this->radius = collider->radius();
}

void TargetBase::setDecoyId(int decoyId) { id = "f_" + std::to_string(decoyId); }

void TargetBase::updateInnerCamera(engine::Camera& camera) {
    if (!parentNode) return;
    constexpr float margin = 0.05f;
    viewportPoint = camera.worldToViewport(transform()->position());
    // With the margin, 1.04 still counts as inside and 1.06 doesn't.
    auto isBeside = [](float x) { return x < -margin || x > 1 + margin; };
    isInnerCamera = viewportPoint.z >= 0 && !isBeside(viewportPoint.x) && !isBeside(viewportPoint.y);
}

void TargetBase::updateHide(Vector3 from, engine::LayerMask layers, std::span<engine::RayHit> hits, bool force) {
    if (!parentUnit || !parentUnit->EnableLock()) return;
    if (!force && frame_ > 0) {
        --frame_;
        return;
    }
    // The next five calls count this down to 0, and the one after them casts again.
    frame_ = 5;
    const Vector3 way = transform()->position() - from;
    const int count = engine::Contacts::cast(from, way.normalized(), way.length(), layers, hits);
    isHideForUI = false;
    if (count <= 1) return; // the point's own unit
    auto nearest =
        std::min_element(hits.begin(), hits.begin() + count, [](auto& a, auto& b) { return a.distance < b.distance; });
    isHideForUI = !isSameParent(nearest->collider->transform()->parent());
}

bool TargetBase::isSameParent(const Transform* transform) const {
    const Transform* unit = parentUnit ? parentUnit->transform() : nullptr;
    const UnitManager* units = UnitManager::Instance();
    // Climbs until it meets the manager's node or the top of the tree, whichever comes first.
    for (; transform && !(units && transform == units->transform()); transform = transform->parent())
        if (transform == unit) return true;
    return false;
}
