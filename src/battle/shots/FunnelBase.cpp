/*
 * Gives the phases of a funnel their common tools: a clock, access to its transform and target,
 * and ways to turn it or tie it to a node of the followed unit. Phases hold no place of their own
 * but move the transform of their FunnelCtrl.
 */
#include "battle/shots/FunnelBase.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"

using engine::Quaternion;
using engine::Transform;

float FunnelBase::updateTime() { return sec_ += Common::AppTime::DeltaTime(); }

Transform& FunnelBase::place() const { return *ctrl_.transform(); }
TargetBase* FunnelBase::currentTarget() const { return ctrl_.getCurrentTarget(); }

void FunnelBase::lookAt(const TargetBase* target) const {
    if (target) place().lookAt(target->transform()->position());
}
// Turns by a share of the remaining angle, so repeated calls slow down as it comes round.
void FunnelBase::turnTowards(const TargetBase& target, float share) const {
    const Quaternion there = Quaternion::look(target.transform()->position() - place().position());
    place().setRotation(lerp(place().rotation(), there, share));
}

// A node that isn't found falls back to the unit's own transform, and with no unit the funnel is
// its own anchor, so callers need no null check.
Transform& FunnelBase::anchorNode(const std::string& node) const {
    UnitBase* unit = ctrl_.CurrentUnit();
    if (!unit) return place();
    ShotCtrl* shots = unit->ActionCtrl() ? unit->ActionCtrl()->getShotCtrl() : nullptr;
    Transform* found =
        node.empty() || !shots ? nullptr : shots->getNode(ctrl_.FunnelUnit(), unit->transform(), node, true);
    return found ? *found : *unit->transform();
}

engine::Vector3 FunnelBase::fixedPoint(const Transform& anchor, Vector3 offset) {
    return anchor.position() + anchor.rotation() * offset;
}
void FunnelBase::orient(LookType lookType, const Transform& anchor) const {
    if (lookType == LookType::NodeForward) place().setForward(anchor.forward());
    if (lookType == LookType::Target) lookAt(currentTarget());
}
