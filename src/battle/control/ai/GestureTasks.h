#pragma once
#include "battle/control/ai/Task.h"
#include "engine/Math.h"

namespace BattleAI {

// Moves, then taps.
class NormalShotTask : public TaskBase {
public:
    using TaskBase::TaskBase;
    void enter() override;
    bool tick(float deltaT) override;

private:
    float timeCnt_ = 0, taskTime_ = 0;
    bool isAvoid_ = false;
};

// Holds, steers meanwhile, and lets go in range.
class ChargeShotTask : public TaskBase {
public:
    using TaskBase::TaskBase;
    void enter() override;
    bool tick(float deltaT) override;

private:
    void moveTouch(engine::Vector2 target, float deltaT);

    float timeCnt_ = 0, chargeTime_ = 0, avoidTimeCnt_ = 0;
    engine::Vector2 lastTouchPos_;
    bool isAvoid_ = false;
};

// Draws near, or flicks for a blow.
class MeleeTask : public TaskBase {
public:
    using TaskBase::TaskBase;
    void enter() override;
    bool tick(float deltaT) override;

private:
    void dodge();

    float timeCnt_ = 0, taskTime_ = 0;
    bool isAvoid_ = false;
};

}
