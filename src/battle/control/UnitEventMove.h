#pragma once
#include "core/MathUtil.h"
#include "engine/Math.h"
#include <span>

class UnitBase;

// A glide that belongs to a shot or an attack: in a direction, or to a place near the target. What follows it begins as
// soon as it slows down.
class UnitEventMove {
public:
    enum class EventMoveType : int { MoveDirection, TargetPosition };
    enum class DecelEventType : int { None, ShotCommand, AttackCommand };
    using EaseType = MathUtil::EaseType;

    struct DirectionMove {
        engine::Vector3 direction; // the unit's own
        float force = 0;           // a second
        EaseType easeInType{}, easeOutType{};
        float easeInTime = 0, easeKeepTime = 0, easeOutTime = 0;
    };
    struct TargetMove {
        engine::Vector3 offset;
        float range = 0, force = 0;
        EaseType easeInType{}, easeOutType{};
        float easeInTime = 0, easeOutTime = 0;
        float timeOut = 99;
    };
    void requestMD(const DirectionMove& move);
    void requestTP(UnitBase& unit, const TargetMove& move, bool searchTarget);
    void requestDecelEvent(DecelEventType type, int value, int command);
    void reset();
    bool isExecEventMove() const { return isMD_ || isTP_; }
    float getEventMoveAngle() const { return isTP_ ? eventMoveAngle_ : 0; } // from the unit's facing, as it began
    void update(UnitBase& unit);

private:
    void updateMD(UnitBase& unit);
    void updateTP(UnitBase& unit);
    void decelTriggerCallback(UnitBase& unit);

    bool isMD_ = false, isTP_ = false;
    MathUtil::CustomEase customEase_;
    MathUtil::CustomEase::Phase easingPhase_{};
    engine::Vector3 evMoveDirection_;
    float evMoveForce_ = 0;

    TargetMove targetMove_;
    engine::Vector3 moveDirection_, movePosition_;
    bool easeOutPhase_ = false;
    float easeTime_ = 0, eventMoveAngle_ = 0;

    DecelEventType decelEvType_ = DecelEventType::None;
    int decelEvValue_ = 0, decelEvCommand_ = 0;
};
