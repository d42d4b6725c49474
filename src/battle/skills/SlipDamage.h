#pragma once
#include "battle/skills/BadStatusBase.h"

// Poison and the like: takes hit points, at once and then at intervals.
class SlipDamage : public BadStatusBase {
public:
    void setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) override;
    void update(UnitBase* unit) override;

private:
    static constexpr int EROSION_TYPE = 910;
    float calcDamage(const UnitBase* unit) const;
    void onSlipDamageCurrentPlayer(UnitBase* unit);

    float damage_ = 0, damageRatio_ = 0, interval_ = 0, intervalRest_ = 0;
    float effectOffset_ = 0;
};
