#pragma once
#include <array>
#include <string>

namespace UnitCtrl::Skill {
struct SkillBuffStepParams;
}

enum class StepDirection : int { Left, Right, Forward, Backward };

// How a step goes in each of its four directions.
struct StepParams {
    using List = std::array<float, 4>; // by StepDirection

    void setup(const std::string& id); // a row of the table; none: all are 0
    void updateBuffParams(const UnitCtrl::Skill::SkillBuffStepParams& buffParam, const StepParams& base);
    float calcStepSize(float stepTime) const; // its speed then

    float getInvincibleTime() const { return invTime[size_t(stepDirection)]; }
    float StepTime() const { return time[size_t(stepDirection)]; }
    float getCorrectCancelRange() const { return correctCancelRange[size_t(stepDirection)]; }
    bool isEnableCancel(float t) const { return t >= enableCancelTiming[size_t(stepDirection)]; }
    bool isFinish(float t) const { return t >= StepTime(); }

    float needStamina = 0, useStamina = 0; // parts of the maximum
    List time{}, peakTiming{}, invTime{}, moveScale{}, enableCancelTiming{}, correctCancelRange{};
    StepDirection stepDirection = StepDirection::Forward;
};
