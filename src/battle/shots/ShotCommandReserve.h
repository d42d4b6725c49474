#pragma once
#include <string>

class ShotCtrl;
class UnitBase;
struct ShotEvent;
enum class ShotCommandType : int;

enum class ShotReserveResult : int { Invalid, Succeed, Failed };

// A shot that follows another one if she taps in time. Times are seconds since that one began.
class ShotCommandReserve {
public:
    using ResultType = ShotReserveResult;
    enum FirstFailedType : int { FirstFailedTypeFailed, FirstFailedTypeInvalid };

    void setup(UnitBase* parent, const ShotEvent& evt);
    ResultType checkCondition(UnitBase* parent) const;
    ResultType checkTiming(float transitTime) const;
    void update(UnitBase* parent, ShotCtrl& shotCtrl, float transitTime);
    void playEffect(UnitBase* parent, ShotCtrl& shotCtrl) const;
    void reset();

    bool Enable = false;
    int RootCommandId = 0; // that it follows
    ShotCommandType SucceedCommand{}, FailedCommand{};
    float AcceptBegin = 0, AcceptEnd = 0, ExpireTime = 0;
    int FirstFailed = FirstFailedTypeFailed; // what a tap before its time is
    bool InterruptCheck = false;             // a tap in time breaks the running shot off
    int ConditionTypeId = 0;                 // 1: stamina, 2: length of the combo
    float ConditionValue = 0;
    std::string EffectId, NodeName; // as her time begins

private:
    bool isPlayBeginEffect_ = false;
};
