#pragma once
#include "battle/shots/FunnelBase.h"

// It leaves: at once, away from something, or back to where it came from.
class FunnelExit : public FunnelBase {
public:
    using FunnelBase::FunnelBase;
    void setup(int type, const std::vector<float>& values) override;
    void enter() override;
    void execute() override;

private:
    void callToExit();
    void flyAway();
    void flyHome();
    void updateExitScale() const;

    float time_ = 0, wait_ = 0, speed_ = 0;
    int anchor_ = 0; // what it flies away from
    Vector3 srcScale_;
};
