#pragma once
#include "battle/shots/FunnelBase.h"

// It comes out of its owner.
class FunnelOpen : public FunnelBase {
public:
    enum class OpenType : int { Shot, Unit, ShotLookAt, NodeAttach, FixPosition };

    using FunnelBase::FunnelBase;
    void setup(int type, const std::vector<float>& values) override;
    void enter() override;
    void execute() override;
    void exit() override;

private:
    void toLaunchNode() const;

    float time_ = 0, wait_ = 0, speed_ = 0;
    Vector3 vector_; // its way, or its place beside the unit
    LookType lookType_{};
    std::string node_;
};
