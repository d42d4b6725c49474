/*
 * Gathers the bullets reported to hit in a list, and clear empties it and drops the unit before
 * reuse.
 */
#include "battle/enemies/Radar.h"
#include "battle/bullets/BulletBase.h"
#include "battle/units/UnitBase.h"

COMPONENT(Radar)

RadarKey RadarKey::create(const UnitBase* unit, float distance) { return {unit->instanceId(), distance}; }

bool Radar::hit(BulletBase* bullet, AdditionalInfo&) {
    insideBullets_.push_back(bullet);
    return false; // it flies on
}

void Radar::clear() {
    insideBullets_.clear();
    unitBase = nullptr;
}
