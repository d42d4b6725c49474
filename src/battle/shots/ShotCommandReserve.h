#pragma once

class ShotCtrl;
class UnitBase;

enum class ShotReserveResult : int { Invalid, Failed, Succeed };

// A shot that follows another one if she taps in time.
class ShotCommandReserve {
public:
    using ResultType = ShotReserveResult;

    bool isEnable() const { return false; }
    bool InterruptCheck() const { return false; }
    ResultType checkTiming(float) const { return ResultType::Invalid; }
    ResultType checkCondition(UnitBase*) const { return ResultType::Invalid; }
    int FailedCommand() const { return 0; }
    int SucceedCommand() const { return 0; }
    int RootCommandId() const { return 0; }
    void update(UnitBase*, ShotCtrl&, float) {}
    void reset() {}
};
