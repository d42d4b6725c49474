#pragma once
#include "engine/Component.h"
#include "engine/Math.h"

class BulletBase;
class UnitBase;

// What is needed to make a funnel again.
struct FunnelBackupParams {};

// On a small unit that fights for another one.
class FunnelCtrl : public engine::Component {
public:
    UnitBase* OwnerUnit() const { return ownerUnit_; }
    static UnitBase* getFunnelOwner(BulletBase*, UnitBase* defaultOwner) { return defaultOwner; }
    int getState() const { return 0; }
    engine::Vector3 getSyncVector() const { return {}; }
    void setSyncParams(int, engine::Vector3) {}
    void syncExit() {}
    void update() {}
    static UnitBase* getFunnelPlayerUnit(UnitBase*, UnitBase* defaultOwner) { return defaultOwner; }

private:
    engine::Ref<UnitBase> ownerUnit_;
};
