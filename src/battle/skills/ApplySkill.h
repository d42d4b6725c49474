#pragma once
#include "battle/skills/BadStatusBase.h"

// Holds a passive skill on the unit, mostly a harmful one.
class ApplySkill : public BadStatusBase {
public:
    void setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) override;
    void reset(UnitBase* unit) override;
    void remove(UnitBase* unit) override;

    uint32_t BuffUniqueNumber = 0; // of that skill

private:
    void stopBuff(UnitBase* unit);
};
