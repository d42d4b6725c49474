/*
 * Refills and spends a weapon's energy: expend lowers it and starts a delay, and update, called
 * with the elapsed time, restores it at a rate that depends on the reload type and overheating.
 */
#include "battle/shots/ShotReloader.h"
#include <algorithm>

void ShotReloader::setup() {
    energy_ = energyMax_;
    energyRecoverDelay_ = 0;
    isOverHeat_ = false;
    reloadType_ = ReloadType::Auto;
}

void ShotReloader::update(float deltaTime) {
    if (reloadType_ == ReloadType::Auto) {
        energyRecoverDelay_ = std::max(0.f, energyRecoverDelay_ - deltaTime);
        if (energyRecoverDelay_ > 0) return;
        recover((isOverHeat_ ? recoverEnergySecOH_ : recoverEnergySec_) * deltaTime);
    }
    if (reloadType_ == ReloadType::Manual && isOverHeat_) recover(recoverEnergySecOH_ * deltaTime);
}
void ShotReloader::recover(float value) {
    if (energy_ >= energyMax_) return;
    energy_ = std::min(energyMax_, energy_ + value);
    if (energy_ == energyMax_) isOverHeat_ = false;
}

void ShotReloader::expend(float value) {
    energy_ = std::max(0.f, energy_ - value);
    energyRecoverDelay_ = energyRecoverDelayMax_;
    // An empty Auto weapon overheats, which cancels the delay just set: the slower refill starts
    // at the next update.
    if (energy_ <= 0 && reloadType_ == ReloadType::Auto) onOverHeat();
}
void ShotReloader::onOverHeat() {
    isOverHeat_ = true;
    energyRecoverDelay_ = 0;
}
