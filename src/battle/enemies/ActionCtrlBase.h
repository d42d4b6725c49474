#pragma once
#include "battle/enemies/ActionTransformInfo.h"
#include "battle/enemies/UnitActionTypes.h"
#include <array>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

class BulletBase;
class UnitActionData;
class UnitActionOrder;
class UnitActionOrderParamCache;
class UnitBase;
class UnitLockCtrl;
namespace Common {
class EffectBody;
}

// Plays an action on a unit: starts its orders when their time and condition have come, moves them on and ends them.
// What an order does is up to those who derive from this.
//
// An order may set another action, or destroy the unit: who calls into a controller keeps a shared_ptr to it meanwhile.
class ActionCtrlBase {
public:
    using Vector3 = engine::Vector3;
    // What can start an order beside the time.
    enum class Check : int { Update, Defend, Damage, Defeat };
    struct CheckParam {
        Check type = Check::Update;
        BulletBase* bullet = nullptr; // that hit, or was blocked

        BulletBase* getBulletOrNull() const { return type == Check::Damage ? bullet : nullptr; }
    };
    // An order of the action that plays.
    struct OrderController {
        enum class Operate : int { Invoke, Update, Finish };

        const UnitActionOrder* order;
        const UnitActionOrderParamCache* cache;
        UnitActionType type;
        UnitActionInvokeType invoke;
        float invokeTime, invokeCheckDuration, actionTime;
        bool checkRepeat, isImportant;
        bool isFinishing = false;
        float beganTime = -1; // on the action's clock; -1: it doesn't run
        int playCount = 0;
        // For the order's own use, until it ends.
        int count = 0;
        float f = 0;
        std::array<Vector3, 4> v3{};

        bool isRunning() const { return beganTime >= 0; }
        void reset() { beganTime = -1, isFinishing = false, count = 0, f = 0, v3 = {}; }
        float param(int index) const; // of its condition; 0 where there are fewer
    };
    using Operate = OrderController::Operate;
    // What one effect order has made on one node.
    struct EffectHolder {
        std::vector<engine::Ref<Common::EffectBody>> models;
        std::vector<int> seIds;
        int delayFlags = 0; // models that are still to begin
        float progress = 0;

        void destroy();
    };

    ActionCtrlBase(UnitBase* unitBase, bool editMode);
    virtual ~ActionCtrlBase();
    ActionCtrlBase(const ActionCtrlBase&) = delete;

    void SetAction(UnitActionData* unitAction); // null: none. Ends the one before
    virtual void Update();
    void checkOrders(CheckParam param); // starts what waits for that
    void destroy();                     // all effects that still play

    bool IsActive() const { return unitAction_; }
    bool IsPlaying() const;
    float ProgressTime() const { return progressTime_; }
    float ProgressRatio01() const;
    UnitActionData* Action() const { return unitAction_; }

    // For who waits until the present action has ended.
    bool checkFinish() const { return checkFinish_; }
    void checkFinish(bool value) { checkFinish_ = value, isFinished = false; }
    bool isFinished = false;

    // In edit mode shots and destruction are only told here.
    bool editShot = false, editKill = false;

    // Where orders move the unit, its model, or one of its nodes. Null: it has no such node.
    ActionTransformInfo* getTransformInfo(bool isLocal);
    ActionTransformInfo* getNodeTransformInfo(const std::string& name, bool isLocal);

    static constexpr bool isIn(float under, float head, float value) { // a range may lead over the end: 150 to -150
        return under <= head ? under <= value && value <= head : value <= head || value >= under;
    }
    static constexpr bool isOut(float under, float head, float value) { // the bounds are both in and out
        return under <= head ? value <= under || value >= head : head <= value && value <= under;
    }

protected:
    virtual void finishAction();
    virtual bool checkOrderMain(const OrderController& orderCtrl, CheckParam param); // without its time

// The body of each order, where its player has one.
#define ORDER(name, handler, ...)                                                                                      \
    virtual void orderOperate##handler(Operate, OrderController&) {}
#include "battle/enemies/UnitActionOrders.def"

    EffectHolder* getEffectHolder(const std::string& effect, const std::string& node) const;
    float elapsed(const OrderController& orderCtrl) const { return progressTime_ - orderCtrl.beganTime; }

    Vector3 baseAngles() const { return baseRotation_.euler(); }
    // How the unit stands to its target, worked out once a step.
    float calcTargetAngle(Vector3 forward) const;  // 0 to 180
    float calcTargetAngleY(Vector3 forward) const; // -180 to 180; -1 straight above and below
    float TargetAngle();
    float TargetAngleModel();
    float TargetAngleY();
    float TargetAngleYModel();
    float targetSqrDistance(); // the plain distance; -1 without a target

    const bool editMode_;
    engine::Ref<UnitBase> unitBase_;
    engine::Ref<engine::Transform> unitAnchor_; // carries its model; null: it has none of its own
    engine::Ref<UnitLockCtrl> lockCtrl_;
    Vector3 lookTarget_, moveTarget_;
    Vector3 prevMoveVector_, basePosition_, prevPosition_;
    engine::Quaternion baseRotation_;
    std::unique_ptr<ActionTransformInfos> transformInfos_;
    std::map<std::string, std::map<std::string, std::shared_ptr<EffectHolder>>> manageEffectHolders_;
    float progressTime_ = 0;

private:
    using Orders = std::array<std::vector<OrderController>, 4>; // by what starts them

    void operate(Operate phase, OrderController& orderCtrl);
    bool updateOrder(); // false: an order has set another action
    bool checkOrder(const OrderController& orderCtrl, CheckParam param);
    bool isTime(const OrderController& orderCtrl) const;
    static bool checkOrderDamage(const OrderController& orderCtrl, CheckParam param);
    std::shared_ptr<Orders> allocOrders();

    engine::Ref<UnitActionData> unitAction_;
    std::shared_ptr<Orders> orders_; // who walks them keeps them, whatever they set
    std::vector<std::shared_ptr<Orders>> ordersPool_;
    bool isSetting_ = false, isCancelled_ = false, checkFinish_ = false, isTimePassed_ = false;
    float previousTime_ = 0, repeatTime_ = 0; // on the orders' clock
    std::unordered_map<std::string, std::unique_ptr<ActionTransformInfos>> nodeTransformInfos_;
    std::vector<ActionTransformInfos*> nodeTransformInfoUpdateList_;

    static constexpr float Unknown = __builtin_inff();
    float targetAngle_ = Unknown, targetAngleModel_ = Unknown, targetAngleY_ = Unknown, targetAngleYModel_ = Unknown;
    float targetSqrDistance_ = -1;
};
