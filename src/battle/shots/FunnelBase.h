#pragma once
#include "engine/Math.h"
#include "engine/Object.h"
#include <string>
#include <vector>

class FunnelCtrl;
class TargetBase;

// One phase of a funnel's life: it moves, then it waits, then it asks for the next one.
class FunnelBase {
public:
    using Vector3 = engine::Vector3;
    using Quaternion = engine::Quaternion;
    using Transform = engine::Transform;

    explicit FunnelBase(FunnelCtrl& ctrl) : ctrl_(ctrl) {}
    virtual ~FunnelBase() = default;
    virtual void setup(int type, const std::vector<float>& values) = 0;
    virtual void enter() {
        exit_ = false;
        sec_ = 0;
    }
    virtual void execute() = 0;
    virtual void exit() {}

protected:
    enum class LookType : int { Target, NodeForward };

    void toExit() { // the wait begins
        exit_ = true;
        sec_ = 0;
    }
    float updateTime();

    Transform& place() const;
    TargetBase* currentTarget() const; // of the unit that it follows
    void lookAt(const TargetBase* target) const;
    void turnTowards(const TargetBase& target, float share) const; // a part of the way

    // Forms that keep to a place on the unit that they follow.
    Transform& anchorNode(const std::string& node) const; // "": the unit itself
    static Vector3 fixedPoint(const Transform& anchor, Vector3 offset);
    void orient(LookType lookType, const Transform& anchor) const;

    FunnelCtrl& ctrl_;
    int type_ = 0;
    bool exit_ = false;
    float sec_ = 0;
};
