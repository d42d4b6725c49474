/*
 * Puts markers, gauges and cursors on battle targets for callers that hand over a unit, a target
 * or a list of targets. Some of the private helpers take a source element, so the kind of marker
 * is chosen by the template passed in and not by a type parameter. Different kinds can share one
 * pool list because they are held by their common base, UILockBase.
 */
#pragma once
#include "battle/hud/GameObjPoolList.h"
#include "engine/Fields.h"
#include "engine/Object.h"
#include <functional>

class TargetBase;
class UnitBase;
class VMediumCtrl;

namespace BattleUI::Lock {

class UIChanceGauge;
class UIEnableLock;
class UIJamming;
class UILimitGauge;
class UILockBase;
class UILockVColony;
class UISubLock;
class UIWeakLock;
namespace Main {
class UILock;
}

// What shows on targets: markers, gauges, cursors. All are made beforehand; where too many are asked for, the last ones
// don't show.
class UILockCtrl {
public:
    using Targets = std::vector<engine::Ref<TargetBase>>;

    void setup(engine::Transform* root);
    // Readiness is entirely the pools' answer; nothing else held here counts towards it.
    bool isLoadRequestComplete() const { return pools_.isLoadRequestComplete(); }
    void onRemove();

    void createMainLockCursor(UnitBase* ownerUnit, TargetBase* target, bool isDestructible);
    void resetMainLockCursor();
    void createSubLockCursor(UnitBase* ownerUnit, TargetBase* target);
    void createEnableLockCursor(TargetBase* target);
    void createEnableLockCursor(const Targets& targets);
    void createWeakLockCursor(TargetBase* target);
    void stopWeakLockCursor(TargetBase* target);
    void createChanceGauge(TargetBase* target, float showTime);
    void stopChanceGaugeCursor(TargetBase* target);
    // The last four parameters have the form of UILimitGauge::setParam. There hpVal is a share of
    // the maximum hit points if isRatio is set, so 0.1 means a tenth, and plain hit points
    // otherwise.
    void createLimitGauge(TargetBase* target, float time, float hpVal, bool isRatio,
                          std::function<void(bool isBroken)> onEnd);
    bool isActiveLimitGauge() const;
    void createJamming(UnitBase* owner, TargetBase* target);
    void createVMedium(VMediumCtrl* target);
    Main::UILock* Current() const { return current_; }

    void fields(engine::Fields& f);

private:
    void request(const UILockBase* source, int size);
    UILockBase* play(const UILockBase* source, UnitBase* owner, TargetBase* target);
    void stopAll(const UILockBase* source, const TargetBase* target);

    engine::Ref<Main::UILock> mainLockTemplate_, current_;
    engine::Ref<UISubLock> subLockTemplate_;
    engine::Ref<UIEnableLock> enableLockTemplate_;
    engine::Ref<UIWeakLock> weakLockTemplate_;
    engine::Ref<UIChanceGauge> chanceTemplate_;
    engine::Ref<UILimitGauge> limitGauge_, currentLimitGauge_;
    engine::Ref<UIJamming> jammingTemplate_;
    engine::Ref<UILockVColony> vMediumTemplate_;
    engine::Ref<engine::Transform> rootTransform_;
    GameObjPoolList<UILockBase> pools_;
};

}
