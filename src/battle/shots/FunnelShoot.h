#pragma once
#include "battle/shots/FunnelBase.h"

// It has reached its place, fires one command and waits.
class FunnelShoot : public FunnelBase {
public:
    using FunnelBase::FunnelBase;
    void setup(int type, const std::vector<float>& values) override;
    void execute() override;

private:
    float wait_ = 0;
    float lookAtLerp_ = 0.01f, lookAtLerpMax_ = 0.5f, lerpTime_ = 2; // it turns faster and faster
};
