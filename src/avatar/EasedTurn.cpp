/*
 * Eases a node towards the rotation that others give it, frame by frame.
 */
#include "avatar/EasedTurn.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "math/Statics.h"

COMPONENT(Common::Avatar::EasedTurn)

namespace Common::Avatar {

void EasedTurn::fields(engine::Fields& f) { f("halfLife_", halfLife_); }

void EasedTurn::eachLateUpdate() {
    const engine::Quaternion now = transform()->localRotation();
    // A rotation other than the one written last came from elsewhere and is the new goal.
    if (!isShown_ || now != shown_) wanted_ = now; // else nobody has turned it since
    // The first frame starts at the goal, without easing.
    if (!std::exchange(isShown_, true)) shown_ = now;
    shown_ = engine::lerp(wanted_, shown_, PMath::Statics::calcRateByHalfLife(halfLife_, engine::Time::delta()));
    transform()->setLocalRotation(shown_);
}

}
