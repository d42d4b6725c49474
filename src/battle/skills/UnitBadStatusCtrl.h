#pragma once
#include "core/ComponentEx.h"
#include <string>
#include <unordered_map>

class BulletBase;
struct AdditionalInfo;

// What ails a unit.
class UnitBadStatusCtrl : public ComponentEx {
public:
    void onDamage(BulletBase*, const AdditionalInfo&) {}
    bool isActiveBadStatus(const std::string&) const { return false; }
    bool isActiveActionRestrict() const { return false; }
    void reset() {}
    void resetBadStatus(const std::string&) {}
    void resetActivateThreshold() {}
    void onCurrentUnitReserve() {}
    void onReserveUnitEnter() {}
    void update() {}

    static std::unordered_map<int, float> getResistList(const std::string&) { return {}; }
    static void clearCache() {}

    bool EnableUpdate = true;
};
