#pragma once
#include "battle/skills/BadStatusBase.h"

class CollidedAngleCheckData;

// A hit throws the unit away. Nothing hits it on its way; then it gets up.
class BlowOut : public BadStatusBase {
public:
    using BadStatusBase::setup;
    void setup(UnitBase* unit, const BadStatusParam& param, const BadStatusExParam& exParam, IconCtrl* iconCtrl);
    void update(UnitBase* unit) override;
    void reset(UnitBase* unit) override;
    bool isActive() const override { return state_ != State::Finish; }

private:
    enum class State { Exec, Recover, Finish };
    void fly(UnitBase* unit);

    State state_ = State::Exec;
    bool enableTapRecover_ = false;
    float tapRecoverTime_ = 0, blowForce_ = 0.5f;
    engine::Vector3 blowVector_;
    std::shared_ptr<CollidedAngleCheckData> ignoreCollisionData_;
};
