#pragma once
#include <memory>

namespace UnitCtrl::Skill {

// What buffs change in the bullets of one shot command. `Pct` is a fraction of the unbuffed value, `Add` comes on top.
struct SkillBuffBulletParams {
    bool isApply = false; // on a bullet's own copy: those that it fires in its turn take it over
    bool isAltShot = false;
    float speedPct = 0, speedAdd = 0;
    float accelPct = 0, accelAdd = 0, accelStartPct = 0, accelStartAdd = 0;
    float speedMaxPct = 0, speedMaxAdd = 0;
    float lifeTimePct = 0, lifeTimeAdd = 0, rangeMaxPct = 0, rangeMaxAdd = 0;
    float decayStartRatioPct = 0, decayStartRatioAdd = 0, decayMaxRatioPct = 0, decayMaxRatioAdd = 0;
    float correctRatioPct = 0, correctRatioAdd = 0, correctAccelPct = 0, correctAccelAdd = 0; // homing, to EndRange
    float correctMaxPct = 0, correctMaxAdd = 0, correctStartPct = 0, correctStartAdd = 0;
    float correctTimePct = 0, correctTimeAdd = 0, correctEndRangePct = 0, correctEndRangeAdd = 0;
    float effectScalePct = 0, effectScaleAdd = 0, effectScaleZPct = 0, effectScaleZAdd = 0;
    float muzzleEffectScalePct = 0, muzzleEffectScaleAdd = 0;
    float damageRatioPct = 0, damageRatioAdd = 0;
    float hitDelayPct = 0, hitDelayAdd = 0, hitCountMaxPct = 0, hitCountMaxAdd = 0;
    float bulletGroup1EffectScalePct = 0;
    float absorbGivenDamagePct = 0; // heals who fired

    void reset() { *this = {}; }
    void copy(const SkillBuffBulletParams& src) { *this = src; }
    static std::shared_ptr<SkillBuffBulletParams> clone(const SkillBuffBulletParams& src) {
        return std::make_shared<SkillBuffBulletParams>(src);
    }
    int getBallisticsTypeId(int defaultTypeId) const; // a buff to homing makes any bullet home
};

}
