#pragma once
#include "battle/shots/FunnelBase.h"
#include "core/MathUtil.h"

// It flies to its place in a formation, keeps an eye on the target and, in some forms, shoots meanwhile. One cycle ends
// when it has been there for a while.
class FunnelChase : public FunnelBase {
public:
    enum class ChaseType : int {
        None,
        Chase,
        ChaseOnce, // those move in the first cycle only
        Triangle,
        TriangleOnce,
        WingForm,
        WingFormOnce,
        NoneLookAt,
        FixPosition,
        OverTarget,
        Homing
    };

    using FunnelBase::FunnelBase;
    void setup(int type, const std::vector<float>& values) override;
    void enter() override;
    void execute() override;
    void exit() override;
    Vector3 getDestPosition() const { return dest_; }
    void setDestPosition(Vector3 position) { dest_ = position; }

private:
    void setupFormation(const std::vector<float>& values);
    void setupHoming(const std::vector<float>& values);
    void requestNextPhase();
    bool waits(); // and then asks for the next phase
    TargetBase* target() const;
    bool updateCurrentTarget();
    void skipShotExecute();
    void move();
    void face() const;

    void executeNone();
    void executeFormation();
    void executeNoneLookAt();
    void executeFixPosition();
    void executeOverTarget();
    void executeHoming();
    void refreshDestination();
    void refreshOverTarget();

    Vector3 src_, dest_, offset_;
    bool onetimeMove_ = false, first_ = true;
    float wait_ = 0, destRange_ = 0, moveRatio_ = 0, moveEndDist_ = 0;
    int anchorType_ = 0; // 0: the target, 1: the unit that it follows, else itself
    bool useEasing_ = false;
    MathUtil::EaseType easeType_{};
    float easeTime_ = 0;
    float lookAtFrom_ = 0, lookAtTo_ = 0, lookAtTime_ = 0; // it turns faster and faster
    LookType lookType_{};
    std::string node_;
    float rx_ = 10, ry_ = 10; // how far it strays

    // Homing: angles are degrees in a frame, and change by so much a second.
    float addAngle_ = 25, decAngle_ = 10, maxAngle_ = 45, minAngle_ = 5;
    float addSpeed_ = 10, decSpeed_ = 10, maxSpeed_ = 30, minSpeed_ = 5;
    float currentAngle_ = 0, currentSpeed_ = 0;
};
