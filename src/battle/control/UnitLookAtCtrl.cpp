/*
 * Each frame turns the unit a part of the way towards a stored point, unless it is switched off,
 * dead or restricted in its actions.
 */
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"

COMPONENT(UnitLookAtCtrl)

using engine::Quaternion;

void UnitLookAtCtrl::loaded() { parentUnit_ = get<UnitBase>(); }
void UnitLookAtCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

// Takes the position as it is now; call it again to follow a moving target.
void UnitLookAtCtrl::setLookAt(const engine::Transform* target) { lookAt_ = target->position(); }
void UnitLookAtCtrl::setLookAt(const engine::Object* target) { setLookAt(target->transform()); }

void UnitLookAtCtrl::update() {
    if (!isEnabled() || !isEnableLookAt_ || !parentUnit_ || !parentUnit_->isAlive || parentUnit_->isActionRestrict())
        return;
    const PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    const ShotCtrl* shot = action ? action->getShotCtrl() : nullptr;
    // With the defaults this is 1 * 0.25 * 1, a quarter of the turn left. A time scale of 0 stops
    // the turning.
    const float t = (shot ? shot->getLookAtLerpScale() : 1) * lerpScale_ * Common::AppTime::TimeScale();
    engine::Transform* place = parentUnit_->transform();
    const engine::Vector3 way = lookAt_ - place->position();
    // On the very spot there is no direction to look in.
    place->setRotation(lookAt_ == place->position() ? Quaternion()
                                                    : engine::lerp(place->rotation(), Quaternion::look(way), t));
}
