#pragma once
#include "battle/enemies/ActionCtrlBase.h"

class EnemyBase;
struct WindTrailParam;
enum class BattleScriptActionEventType : int;

// Plays actions on an enemy. Most of its orders can also act on its parts or its crew.
class EnemyActionCtrl : public ActionCtrlBase {
public:
    EnemyActionCtrl(EnemyBase* enemyBase, UnitActionData* enemyAction, bool editMode);
    ~EnemyActionCtrl() override;

    void Update() override;
    // Tells the area's script.
    void sendActionEvent(BattleScriptActionEventType type) const;
    void sendActionEvent(const std::string& name) const;

    // How far an order has come, 0 to 1, and what becomes of that.
    static float advanceRate(float prevProgress, float nextProgress); // of the way that is left
    static float rateToSine90(float rate, bool reverse);              // slower at the end, or at the beginning
    static float rateToSine180(float rate, bool reverse);             // there and back again
    static float smoothStep(float rate);
    static float getNextInplRate(UnitActionInterpolateType type, const OrderController& orderCtrl, float rate);
    // `turnAngles` with the roll of a bend: `yaw` times what it turns.
    Vector3 rotateToYaw(float yaw, Vector3 turnAngles, float offsetZ, float rate) const;
    static bool isNeedInvincibleEffect(UnitActionInvincibleEffectType type, bool isBoss);
    static const std::shared_ptr<WindTrailParam>& DefaultWindTrailParam();
    const WindTrailParam& getWindTrailParam(int index); // the default where nobody has set one up

protected:
    void finishAction() override;
    bool checkOrderMain(const OrderController& orderCtrl, CheckParam param) override;

    void orderOperateLockOnSet(Operate, OrderController&) override;
    void orderOperateLockOnPropagation(Operate, OrderController&) override;
    void orderOperateSetLockYAdjustNeed(Operate, OrderController&) override;
    void orderOperateShoot(Operate, OrderController&) override;
    void orderOperateAttack(Operate, OrderController&) override;
    void orderOperateInvinsible(Operate, OrderController&) override;
    void orderOperateToggleInvinsible(Operate, OrderController&) override;
    void orderOperateUnbreakable(Operate, OrderController&) override;
    void orderOperateSpawn(Operate, OrderController&) override;
    void orderOperateRecover(Operate, OrderController&) override;
    void orderOperateRecoverStatus(Operate, OrderController&) override;
    void orderOperateEffect(Operate, OrderController&) override;
    void orderOperateEffectRepeat(Operate, OrderController&) override;
    void orderOperateEffectWeaken(Operate, OrderController&) override;
    void orderOperateEffectTrailSetup(Operate, OrderController&) override;
    void orderOperateEffectTrail(Operate, OrderController&) override;
    void orderOperateDisableUnlockEffect(Operate, OrderController&) override;
    void orderOperateMovePosition(Operate, OrderController&) override;
    void orderOperateMoveParallel(Operate, OrderController&) override;
    void orderOperateMoveRelative(Operate, OrderController&) override;
    void orderOperateMoveSymmetry(Operate, OrderController&) override;
    void orderOperateMoveTracking(Operate, OrderController&) override;
    void orderOperateMoveClampSafeArea(Operate, OrderController&) override;
    void orderOperateTargetAuto(Operate, OrderController&) override;
    void orderOperateTargetSpawn(Operate, OrderController&) override;
    void orderOperateTargetOwner(Operate, OrderController&) override;
    void orderOperateTargetParent(Operate, OrderController&) override;
    void orderOperateTargetManual(Operate, OrderController&) override;
    void orderOperateTurnDirect(Operate, OrderController&) override;
    void orderOperateTurnTarget(Operate, OrderController&) override;
    void orderOperateTurnAngles(Operate, OrderController&) override;
    void orderOperateTurnVector(Operate, OrderController&) override;
    void orderOperateMotion(Operate, OrderController&) override;
    void orderOperateAction(Operate, OrderController&) override;
    void orderOperateEnableLockOn(Operate, OrderController&) override;
    void orderOperateDisableLockOn(Operate, OrderController&) override;
    void orderOperateExtermination(Operate, OrderController&) override;
    void orderOperateEnableCollider(Operate, OrderController&) override;
    void orderOperateToggleCollider(Operate, OrderController&) override;
    void orderOperateDisableMotion(Operate, OrderController&) override;
    void orderOperateDisableRelock(Operate, OrderController&) override;
    void orderOperateDissolve(Operate, OrderController&) override;
    void orderOperateBreakdown(Operate, OrderController&) override;
    void orderOperateInvisibleFlash(Operate, OrderController&) override;
    void orderOperateDemo(Operate, OrderController&) override;
    void orderOperateAppear(Operate, OrderController&) override;
    void orderOperateEraseBullets(Operate, OrderController&) override;
    void orderOperateWeakTarget(Operate, OrderController&) override;
    void orderOperateChanceGauge(Operate, OrderController&) override;
    void orderOperateLimitGauge(Operate, OrderController&) override;
    void orderOperateLevelOff(Operate, OrderController&) override;
    void orderOperateSetDefaultShot(Operate, OrderController&) override;
    void orderOperateSetShotIndexFallback(Operate, OrderController&) override;
    void orderOperateSetAttachNodeType(Operate, OrderController&) override;
    void orderOperateSetTargetTraceNode(Operate, OrderController&) override;
    void orderOperateSendActionEvent(Operate, OrderController&) override;
    void orderOperateAnySignal(Operate, OrderController&) override;
    void orderOperateSetLimitAngle(Operate, OrderController&) override;
    void orderOperateScaleChange(Operate, OrderController&) override;
    void orderOperateSetLockAlias(Operate, OrderController&) override;

private:
    struct WeakenEffect {
        std::string name, node;
        Vector3 offset, offsetRandom;
        float repeat, repeatRandom; // seconds
        float ratio;                // of its life, below which it shows
        float scale;
        bool attach;
        int count = 0;
        float second = 0;
    };
    struct EffectPlace {
        Vector3 position, angles;
        float scale = 1;
        bool attach = false;
    };
    using Units = std::vector<engine::Ref<UnitBase>>;
    struct OrderUnits {
        bool exists = true; // false: the one that the order means isn't there
        const Units* many = nullptr;
        UnitBase* one = nullptr;
    };

    // --- whom an order means
    OrderUnits getOrderUnit(const OrderController& orderCtrl) const;
    template <class F>
    void orderUnitCallback(const OrderController& orderCtrl, F&& callback) { // callback(UnitBase&) for all that live
        eachOrderUnit(
            orderCtrl, [](void* f, UnitBase& unit) { (*static_cast<std::remove_reference_t<F>*>(f))(unit); },
            &callback);
    }
    void eachOrderUnit(const OrderController& orderCtrl, void (*call)(void*, UnitBase&), void* callback) const;
    // callback(EnemyActionCtrl&) for those who have one; for this one where nobody is there whom the order means.
    template <class F>
    void orderCtrlCallback(const OrderController& orderCtrl, F&& callback) {
        eachOrderCtrl(
            orderCtrl, [](void* f, EnemyActionCtrl& ctrl) { (*static_cast<std::remove_reference_t<F>*>(f))(ctrl); },
            &callback);
    }
    void eachOrderCtrl(const OrderController& orderCtrl, void (*call)(void*, EnemyActionCtrl&), void* callback);
    bool hasLockCtrlChangePermission() const;
    void setInvincible(const OrderController& orderCtrl, bool isInvincible);

    // --- what several orders share
    bool isDue(Operate phase, OrderController& orderCtrl, float repeat) const;
    void setTargetPosition(const OrderController& orderCtrl, Vector3 position);
    ActionTransformInfo* recordOf(const OrderController& orderCtrl); // that its node and its space name
    float rateOf(const OrderController& orderCtrl) const;            // of its interpolation's time; beyond 1 too
    void moveTo(ActionTransformInfo& record, OrderController& orderCtrl, Vector3 way);
    void moveOn(OrderController& orderCtrl, Vector3 way, float rate);
    float turnStep(const OrderController& orderCtrl, Vector3 way, float& rate) const;
    void createEffect(const std::string& effectId, engine::Transform& node, const EffectPlace& place);
    std::shared_ptr<EffectHolder> createEffectHolder(const std::string& effectId, engine::Transform& node,
                                                     const EffectPlace& place);
    bool createEffect(const std::string& effectId, engine::Transform& node, const EffectPlace& place,
                      EffectHolder* holder);
    void playEffect(Operate phase, OrderController& orderCtrl, float elapsed);
    void updateWeakenEffects();
    void updateTargetTraceNode(const std::string& name, float speed);
    void spawnSingle(OrderController& orderCtrl, ActionTransformInfo& place);
    void spawnGroup(const OrderController& orderCtrl, ActionTransformInfo& place);
    void startAction(const OrderController& orderCtrl, EnemyBase& enemy, float hitPointMin);
    static void setColliderEnabled(const std::string& nodeId, engine::Transform* tr, bool colliderEnabled,
                                   bool ignorePush);
    float gaugeTime(const OrderController& orderCtrl) const;
    bool isInSight() const;

    const engine::Ref<EnemyBase> enemyBase_;
    std::unordered_map<int, std::shared_ptr<WindTrailParam>> windTrailParamDict_;
    std::vector<WeakenEffect> weakenEffects_;
    std::map<std::string, float> targetTraceNodes_; // nodes that turn to the target, and degrees a second
    // Who lived in the last step, and who lives now: bit i is part i.
    uint32_t prevChildAliveFlags_ = 0, nextChildAliveFlags_ = 0;
    int prevChildAliveCount_ = 0, nextChildAliveCount_ = 0, nextCruesAliveCount_ = 0;
};
