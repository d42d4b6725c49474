/*
 * Fills the values of a step for its four directions from a table row, scales them by a buff, and
 * turns elapsed time into a step size. setup() gives plain values, updateBuffParams() derives
 * buffed ones from a base, and calcStepSize() reads those of the current stepDirection.
 */
#include "battle/control/StepParams.h"
#include "battle/skills/SkillBuffStepParams.h"
#include "core/Singleton.h"
#include "tables/battle/StepparamsTableAccessor.h"

void StepParams::setup(const std::string& id) {
    auto table = Singleton<StepparamsTableAccessor>::Instance();
    const bool isThere = table->containsKey(id);
    if (isThere) {
        needStamina = table->getNeedStamina(id);
        useStamina = table->getUseStamina(id);
    }
    auto read = [&](List& list, auto& column) {
        const auto values = column(id);
        // A column with fewer than four entries leaves the remaining directions at 0.
        for (int i = 0; i < int(list.size()); i++) list[size_t(i)] = isThere && i < values.Count() ? values[i] : 0;
    };
    read(time, table->getTime);
    read(peakTiming, table->getPeakTiming);
    read(invTime, table->getInvTime);
    read(moveScale, table->getMoveScale);
    read(enableCancelTiming, table->getEnableCancelTiming);
    read(correctCancelRange, table->getCorrectCancelRange);
}

void StepParams::updateBuffParams(const UnitCtrl::Skill::SkillBuffStepParams& buff, const StepParams& base) {
    // Everything is worked out from base, so repeated calls don't pile up while base is another
    // object. A ratio of 0.1 costs a tenth more; one below -1 would turn the cost negative, hence
    // the floor at 0.
    needStamina = std::max(0.f, base.needStamina * (1 + buff.stepNeedStaminaRatioPct));
    useStamina = std::max(0.f, base.useStamina * (1 + buff.stepUseStaminaRatioPct));
    auto apply = [](List& list, const List& from, float sideways, float straight) {
        // This order must match StepDirection: left and right first, then forward and backward.
        list = {from[0] * (1 + sideways), from[1] * (1 + sideways), from[2] * (1 + straight), from[3] * (1 + straight)};
    };
    apply(moveScale, base.moveScale, buff.stepMoveScaleLRPct, buff.stepMoveScaleFBPct);
    apply(time, base.time, buff.stepTimeLRPct, buff.stepTimeFBPct);
    apply(peakTiming, base.peakTiming, buff.stepPeakTimingLRPct, buff.stepPeakTimingFBPct);
    apply(invTime, base.invTime, buff.stepInvTimeLRPct, buff.stepInvTimeFBPct);
    apply(enableCancelTiming, base.enableCancelTiming, buff.stepCancelTimingLRPct, buff.stepCancelTimingFBPct);
    apply(correctCancelRange, base.correctCancelRange, buff.stepCancelScaleLRPct, buff.stepCancelScaleFBPct);
}

// Rises to the peak and falls again, softly at both ends. Without a way up or down there is no peak.
float StepParams::calcStepSize(float t) const {
    const size_t i = size_t(stepDirection);
    const float peak = peakTiming[i] * time[i];
    if (t <= 0 || t >= time[i] || peak <= 0 || peak >= time[i]) return 0;
    // With time 0.4 and peakTiming 0.25 the peak is at 0.1. Then t = 0.05 gives 0.05 / 0.1 and t =
    // 0.25 gives 0.15 / 0.3, both u = 0.5 and so half of moveScale. The check above keeps both
    // divisors above 0.
    const float u = t < peak ? t / peak : (time[i] - t) / (time[i] - peak);
    return moveScale[i] * (3 * u * u - 2 * u * u * u);
}
