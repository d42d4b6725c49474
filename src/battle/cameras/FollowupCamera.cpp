/*
 * Lists the fields of a camera move by name, and works out its shake at a given time. The shake
 * depends only on that time and the list, so nothing has to be reset between two plays.
 */
#include "battle/cameras/FollowupCamera.h"
#include <cmath>
#include <numbers>

COMPONENT(FollowupCamera)

using engine::Vector3;

void FollowupCamera::ShakeData::fields(engine::Fields& f) {
    f("beginTime", beginTime);
    f("shakeTime", shakeTime);
    f("beginRate", beginRate);
    f("endRate", endRate);
    f("shakePower", shakePower);
    f("cycleBegin", cycleBegin);
    f("cycleSpeed", cycleSpeed);
}
void FollowupCamera::FollowupData::fields(engine::Fields& f) {
    f("time", time);
    f("isFixed", isFixed);
    f("isAttach", isAttach);
    f("offset", offset);
    f("dir", dir);
    f("angles", angles);
    f("lookLerp", lookLerp);
    f("targetNode", targetNode);
}
void FollowupCamera::fields(engine::Fields& f) {
    f("fadeinTime", fadeinTime);
    f("fadeinWait", fadeinWait);
    f("shakeList", shakeList);
    f("followList", followList);
}

// The result is in the camera's own axes: the caller turns it by the camera's rotation.
Vector3 FollowupCamera::shakeAt(float time) const {
    Vector3 way; // of the last one that runs
    for (const ShakeData& shake : shakeList) {
        const float elapsed = time - shake.beginTime;
        // Both ends are left out, so shakeTime is above 0 where it divides.
        if (elapsed <= 0 || elapsed >= shake.shakeTime) continue;
        const float rate = engine::lerp(shake.beginRate, shake.endRate, elapsed / shake.shakeTime);
        const auto wave = [=](float power, float speed, float begin) {
            // With a speed of 2 and a begin of 0, an elapsed 0.25 gives sin(pi / 2) = 1, the full
            // power times the rate.
            return power * std::sin(speed * (elapsed + begin) * std::numbers::pi_v<float>) * rate;
        };
        way = {wave(shake.shakePower.x, shake.cycleSpeed.x, shake.cycleBegin.x),
               wave(shake.shakePower.y, shake.cycleSpeed.y, shake.cycleBegin.y),
               wave(shake.shakePower.z, shake.cycleSpeed.z, shake.cycleBegin.z)};
    }
    return way;
}
