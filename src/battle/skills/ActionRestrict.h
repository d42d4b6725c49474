#pragma once
#include "battle/skills/BadStatusBase.h"

// A stun: she can do nothing. The player can shorten his own with taps.
class ActionRestrict : public BadStatusBase {
public:
    void setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl) override;
    void update(UnitBase* unit) override;
    void reset(UnitBase* unit) override;

private:
    static constexpr const char* TAP_RECOVER_SE = "se_state_paralysis_reduce_01";

    bool enableTapRecover_ = false;
    float tapRecoverTime_ = 0;
    float animSpeedCount_ = 0; // she struggles for so long
};
