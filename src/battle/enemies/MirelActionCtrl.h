#pragma once
#include "battle/enemies/ActionCtrlBase.h"

class PlayerActionCtrl;
class UnitChargeCtrl;
class UnitMainCtrl;
class UnitMoveCtrl;
class UnitSkillCtrl;

// Plays actions on a character of the player's side, through the same controls that the player has.
class MirelActionCtrl : public ActionCtrlBase {
public:
    MirelActionCtrl(UnitMainCtrl* mainCtrl, UnitActionData* unitAction);
    ~MirelActionCtrl() override;

protected:
    bool checkOrderMain(const OrderController& orderCtrl, CheckParam param) override;
    void orderOperateLockOnSame(Operate, OrderController&) override;
    void orderOperateMoveParallel(Operate, OrderController&) override;
    void orderOperateTurnTarget(Operate, OrderController&) override;
    void orderOperateShoot(Operate, OrderController&) override;
    void orderOperateAttack(Operate, OrderController&) override;
    void orderOperateCharge(Operate, OrderController&) override;
    void orderOperateSkill(Operate, OrderController&) override;
    void orderOperateAction(Operate, OrderController&) override;
    void orderOperateAnySignal(Operate, OrderController&) override;

private:
    bool isDue(Operate phase, OrderController& orderCtrl) const; // at the start, and with each repeat
    static Vector3 getAttackCommandDirection(int code);

    const engine::Ref<UnitMainCtrl> mainCtrl;
    const engine::Ref<UnitMoveCtrl> moveCtrl;
    const engine::Ref<PlayerActionCtrl> actionCtrl;
    const engine::Ref<UnitChargeCtrl> chargeCtrl;
    const engine::Ref<UnitSkillCtrl> skillCtrl;
};
