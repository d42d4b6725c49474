#pragma once

namespace UnitCtrl::Skill {

// How buffs change what the weight of her legs decides. Fractions of the unbuffed values.
struct SkillBuffWeightDivisionParams {
    float weightDivisionAccelRatioPct = 0, weightDivisionDecelRatioPct = 0, weightDivisionDashStaminaSecPct = 0;
    float weightDivisionDashForceMaxPct = 0, weightDivisionDashStartForceMaxPct = 0, weightDivisionDashStartSecPct = 0;
    float weightDivisionStaminaRecoverSecPct = 0, weightDivisionStaminaRecoverWaitPct = 0;
};

}
