#pragma once
#include "engine/Math.h"

class HitResponseObject;

// Where and how a bullet hit, handed through to who is hit.
struct AdditionalInfo {
    AdditionalInfo(HitResponseObject* hrObj, engine::Vector3 hitPosition) : hrObj(hrObj), hitPosition(hitPosition) {}

    HitResponseObject* hrObj;
    engine::Vector3 hitPosition;
    float sqrDistance = 0; // from the bullet's last place
    float expectedDamageRatio = 1, linkDamageRatio = 1;
};
