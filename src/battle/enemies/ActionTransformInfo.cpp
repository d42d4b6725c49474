/*
 * Gathers moves and turns for a transform and applies them in update(), in world or in local space
 * as isLocal_ says. Requests are taken out as they are applied, so each counts once.
 * ActionTransformInfos pairs a world info on the node with a local one on the anchor.
 */
#include "battle/enemies/ActionTransformInfo.h"
#include "battle/enemies/UnitActionUtility.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "math/Statics.h"

using engine::Quaternion;
using engine::Vector3;

Vector3 ActionTransformInfo::Position() const {
    return isLocal_ ? transform_->localPosition() : transform_->position();
}
Vector3 ActionTransformInfo::Angles() const { return isLocal_ ? transform_->localAngles() : transform_->angles(); }
Quaternion ActionTransformInfo::Rotation() const {
    return isLocal_ ? transform_->localRotation() : transform_->rotation();
}
void ActionTransformInfo::Position(Vector3 position) {
    isLocal_ ? transform_->setLocalPosition(position) : transform_->setPosition(position);
}
void ActionTransformInfo::Angles(Vector3 degrees) {
    isLocal_ ? transform_->setLocalAngles(degrees) : transform_->setAngles(degrees);
}
Vector3 ActionTransformInfo::GlobalAngles() const { return transform_->angles(); }

void ActionTransformInfo::update() {
    if (!transform_) return;
    if (lerpMoveCount_ < lerpMoveSec_g) {
        lerpMoveCount_ += Common::AppTime::DeltaTime();
        // Blends towards the wanted step while the count is below lerpMoveSec_g. nextAccelVector_
        // is cleared afterwards, so unless it is given anew each time the blend goes towards zero.
        prevAccelVector_ = lerp(prevAccelVector_, nextAccelVector_, lerpMoveCount_ / lerpMoveSec_g);
        if (prevAccelVector_.lengthSquared() > 0) Position(Position() + prevAccelVector_);
        nextAccelVector_ = {};
    }
    if (std::exchange(isUpdateMove_, false)) Position(Position() + std::exchange(nextMoveVector_, {}));
    // The limits below are applied only in a step that turns.
    if (!std::exchange(isUpdateTurn_, false)) return;
    const Vector3 turn = std::exchange(nextTurnAngles_, {});
    // Locally the turn is multiplied on, about the node's own axes; in world space the angles are
    // added one by one.
    if (isLocal_)
        transform_->setLocalRotation(transform_->localRotation() * Quaternion::euler(turn));
    else
        Angles(Angles() + turn);
    clampAngle();
    if (limitAngle <= 0) return;
    Vector3 angles = UnitActionUtility::clampAngles(transform_->localAngles());
    // Only x and y are limited; z keeps its value.
    for (int axis : {0, 1}) angles[axis] = std::clamp(angles[axis], -limitAngle, limitAngle);
    transform_->setLocalAngles(angles);
}

void ActionTransformInfo::clampAngle() {
    if (!limitAngles) return;
    // The limits are measured from the parent's rotation, or from none without a parent, turned
    // further by the offset if there is one.
    Quaternion centre = transform_->parent() ? transform_->parent()->rotation() : Quaternion();
    if (limitOffsetAngles) centre = centre * Quaternion::euler(*limitOffsetAngles);
    // Built from the forward direction alone, so the node's own roll doesn't go in and is replaced
    // below.
    const Vector3 now = Quaternion::look(transform_->forward()).euler();
    transform_->setRotation(Quaternion::euler(clampAngle(now, centre.euler(), *limitAngles)));
}

Vector3 ActionTransformInfo::clampAngle(Vector3 angles, Vector3 centre, Vector3 limit) {
    // The difference from the centre is clamped, not the angle itself: 50 around a centre of 10
    // with limit 30 gives 40.
    for (int i = 0; i < 3; ++i)
        angles[i] = centre[i] + std::clamp(PMath::Statics::normalizeDegree(angles[i] - centre[i]), -limit[i], limit[i]);
    return angles;
}

ActionTransformInfos::ActionTransformInfos(engine::Transform* node, engine::Transform* anchor) : node_(node) {
    global_.emplace(node, false);
    local_.emplace(anchor, true);
}

void ActionTransformInfos::update() {
    // The world moves go first, then the local ones.
    if (global_) global_->update();
    if (local_) local_->update();
}
