#pragma once
#include "battle/control/ai/GestureTasks.h"
#include <string>

class EnemyBase;

namespace BattleAI {

// Stands still for a moment, as people do.
class RecessTask : public TaskBase {
public:
    using TaskBase::TaskBase;
    void enter() override;
    bool tick(float deltaT) override { return (time_ -= deltaT) > 0; }

private:
    float time_ = 0;
};

// Taps until something is locked.
class SurchTargetTask : public TaskBase {
public:
    using TaskBase::TaskBase;
    void enter() override { cnt_ = 0; }
    bool tick(float deltaT) override;
    void exit() override;

private:
    int cnt_ = 0;
};

class ShotIntentTask : public TaskBase {
public:
    explicit ShotIntentTask(AIRoot& target) : TaskBase(target), shot_(target), charge_(target), recess_(target) {}
    void enter() override;
    bool tick(float deltaT) override { return sequenceTasks_.update(deltaT); }
    void exit() override { sequenceTasks_.clear(); }

private:
    SequencialNode sequenceTasks_;
    NormalShotTask shot_;
    ChargeShotTask charge_;
    RecessTask recess_;
};

class MeleeIntentTask : public TaskBase {
public:
    explicit MeleeIntentTask(AIRoot& target) : TaskBase(target), melee_(target), recess_(target) {}
    void enter() override;
    bool tick(float deltaT) override { return sequenceTasks_.update(deltaT); }
    void exit() override { sequenceTasks_.clear(); }

private:
    SequencialNode sequenceTasks_;
    MeleeTask melee_;
    RecessTask recess_;
};

// After the player's own flick: a blow, if she is near enough.
class StepCancelIntentTask : public TaskBase {
public:
    explicit StepCancelIntentTask(AIRoot& target) : TaskBase(target), meleeTask_(target) {}
    void enter() override;
    bool tick(float deltaT) override { return updater_.update(deltaT); }

private:
    TaskUpdater updater_;
    MeleeTask meleeTask_;
};

// Chooses what to do, and watches the target and the border of the field meanwhile.
class RootTask : public TaskBase {
public:
    explicit RootTask(AIRoot& target);
    void enter() override;
    bool tick(float deltaT) override;

private:
    TaskBase* chooseStyle();
    void observeField(float deltaT);
    void observeTarget();

    SurchTargetTask surchTargetTask_;
    ShotIntentTask shotIntentTask_;
    MeleeIntentTask meleeIntentTask_;
    StepCancelIntentTask stepCancelTask_;
    TaskUpdater updater_;
    std::string lockTargetId_; // "": none. The target itself may be gone by the next tick
    float borderTime_ = 0;
    bool isSectorLocked_ = false, isEnemyCharging_ = false;
};

}
