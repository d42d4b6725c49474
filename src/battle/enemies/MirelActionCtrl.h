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
// The bodies of all orders that supporters play.
#define ORDER(name, handler, who, ...) ORDER_##who(handler)
#define ORDER_Supporters(handler) void orderOperate##handler(Operate, OrderController&) override;
#define ORDER_Both ORDER_Supporters
#define ORDER_Enemies(handler)
#define ORDER_Nobody(handler)
#include "battle/enemies/UnitActionOrders.def"

private:
    bool isDue(Operate phase, OrderController& orderCtrl) const; // at the start, and with each repeat
    static Vector3 getAttackCommandDirection(int code);

    const engine::Ref<UnitMainCtrl> mainCtrl;
    const engine::Ref<UnitMoveCtrl> moveCtrl;
    const engine::Ref<PlayerActionCtrl> actionCtrl;
    const engine::Ref<UnitChargeCtrl> chargeCtrl;
    const engine::Ref<UnitSkillCtrl> skillCtrl;
};
