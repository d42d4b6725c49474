#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <functional>

class TargetBase;
class UnitBase;

namespace BattleUI::Lock {

// What shows on a target, follows it, and goes back to its pool.
class UILockBase : public ComponentEx {
public:
    static constexpr engine::Vector3 invisiblePos_g{-10000, -10000, 0};

    virtual void setup(std::function<void(UILockBase*)> onDestroy) { onDestroy_ = std::move(onDestroy); }
    virtual void play(UnitBase* owner, TargetBase* target);
    virtual void stop();
    virtual void setOwner(UnitBase* owner);
    virtual void setTarget(TargetBase* target);

    UnitBase* Owner() const { return ownerUnit_; }
    TargetBase* Target() const { return targetBase_; }
    UnitBase* TargetUnit() const; // null also where the target has no unit
    bool IsOwnerAlive() const;
    bool IsTargetAlive() const;
    bool IsInnerCamera() const;

protected:
    bool begin(UnitBase* owner, TargetBase* target); // false: nothing to show it on; it is free again
    void updatePosition();
    void goOutScreen();

    engine::Ref<UnitBase> ownerUnit_;
    engine::Ref<TargetBase> targetBase_;
    std::function<void(UILockBase*)> onDestroy_;
};

}
