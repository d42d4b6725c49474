/*
 * Turns each enabled guard direction with the unit's rotation and tests its angle to the collided
 * vector.
 */
#include "battle/bullets/CollidedAngleCheck.h"

bool CollidedAngleCheck::innerAngles(engine::Quaternion rotation, engine::Vector3 /*up*/,
                                     engine::Vector3 collidedVector,
                                     const std::vector<std::shared_ptr<CheckData>>& checkTargets) {
    if (checkTargets.empty() || collidedVector.lengthSquared() == 0) return true;
    return std::ranges::any_of(checkTargets, [&](const auto& check) {
        // The range counts to either side, edge included: 45 covers 90 in all.
        return check->IsEnable &&
               check->checkInnerCollided(engine::angle(rotation * check->LocalForwardVector, collidedVector));
    });
}
