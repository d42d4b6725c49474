/*
 * Holds the energy of a weapon with its recovery rates and the overheat flag that check and
 * IsEnableShot consult.
 */
#pragma once

enum class ShotReloadType : int { None, Auto, Manual };

// The energy of a weapon. Without a type it never blocks a shot.
class ShotReloader {
public:
    using ReloadType = ShotReloadType;

    void setup();
    void update(float deltaTime);
    bool check(float useValue) const { return !isOverHeat_ && useValue <= energy_; }
    void expend(float value);
    void onOverHeat();
    // Under Manual this starts the refill, since update adds energy there only while the overheat
    // flag is up.
    void reload() { onOverHeat(); }
    bool IsOverHeat() const { return isOverHeat_; }
    bool IsEmptyEnergy() const { return energy_ <= 0; }
    bool IsEnableShot() const { return reloadType_ == ReloadType::None || (!isOverHeat_ && energy_ > 0); }
    ReloadType getReloadType() const { return reloadType_; }
    float getEnergyRatio() const { return energy_ / energyMax_; }

private:
    void recover(float value);

    ReloadType reloadType_ = ReloadType::None;
    bool isOverHeat_ = false; // until it is full again
    float energy_ = 0, energyMax_ = 100;
    float energyRecoverDelayMax_ = 0.5f, energyRecoverDelay_ = 0;
    // From empty, an overheated weapon needs 100 / 20 = 5 seconds to fill.
    float recoverEnergySec_ = 25, recoverEnergySecOH_ = 20;
};
