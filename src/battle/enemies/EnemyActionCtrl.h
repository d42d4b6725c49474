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

// The bodies of all orders that enemies play.
#define ORDER(name, handler, who, ...) ORDER_##who(handler)
#define ORDER_Enemies(handler) void orderOperate##handler(Operate, OrderController&) override;
#define ORDER_Both ORDER_Enemies
#define ORDER_Supporters(handler)
#define ORDER_Nobody(handler)
#include "battle/enemies/UnitActionOrders.def"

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
