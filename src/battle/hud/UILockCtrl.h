#pragma once
#include "engine/Object.h"
#include <functional>

class TargetBase;
class UnitBase;
class VMediumCtrl;

namespace BattleUI {

// What shows on targets: markers, gauges, cursors.
class UILockCtrl {
public:
    using Targets = std::vector<engine::Ref<TargetBase>>;

    void createMainLockCursor(UnitBase*, TargetBase*, bool) {}
    void createSubLockCursor(UnitBase*, TargetBase*) {}
    void createEnableLockCursor(const Targets&) {}
    void createChanceGauge(TargetBase*, float) {}
    void createLimitGauge(TargetBase*, float, float, bool, std::function<void(bool isBroken)>) {}
    bool isActiveLimitGauge() const { return false; }
    void createWeakLockCursor(TargetBase*) {}
    void stopWeakLockCursor(TargetBase*) {}
    void createVMedium(VMediumCtrl*) {}
};

}
