#pragma once
#include "battle/shots/ShotDefine.h"
#include "engine/Component.h"
#include "engine/Routine.h"

class BulletBase;
class UnitBase;

// What is needed to make a funnel again.
struct FunnelBackupParams {};

// On a small unit that fights for another one.
class FunnelCtrl : public engine::Component {
public:
    struct FunnelParams {
        static std::shared_ptr<const FunnelParams> getFunnelParams(int /*id*/) { return nullptr; } // null: no row
        std::string shotId, openEffectId, exitEffectId;
    };

    static engine::Routine executeTrigger(ShotDefine::Trigger trigger);
    int deriveCommandId() const { return 0; } // of its owner, that has launched it
    bool IsAltShotFunnel() const { return false; }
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
