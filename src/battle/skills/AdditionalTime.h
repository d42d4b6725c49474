#pragma once
#include "battle/skills/BadStatusBase.h"

// Shows for a while that other ailments got longer.
class AdditionalTime : public BadStatusBase {
public:
    void setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) override {
        BadStatusBase::setup(unit, param, iconCtrl);
        playSe(unit);
        playOneshotEffect(unit, getEnemyCollisionRadius(unit));
    }
};
