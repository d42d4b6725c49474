#pragma once

namespace UnitCtrl::Skill {

// How buffs change her steps: sideways and straight ones. Fractions of the unbuffed values.
struct SkillBuffStepParams {
    float stepNeedStaminaRatioPct = 0, stepUseStaminaRatioPct = 0;
    float stepMoveScaleLRPct = 0, stepMoveScaleFBPct = 0, stepTimeLRPct = 0, stepTimeFBPct = 0;
    float stepPeakTimingLRPct = 0, stepPeakTimingFBPct = 0, stepInvTimeLRPct = 0, stepInvTimeFBPct = 0;
    float stepCancelTimingLRPct = 0, stepCancelTimingFBPct = 0, stepCancelScaleLRPct = 0, stepCancelScaleFBPct = 0;
};

}
