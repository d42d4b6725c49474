/*
 * Plays the orders of an action along a clock. SetAction() ends the present action and sorts the
 * next one's orders into four lists by what starts them. Update() moves the clock on, runs the
 * orders that have begun, then starts those of the Update list whose time and condition hold; the
 * other lists wait for checkOrders() with their type. A handler may set another action at any
 * moment, so updateOrder() and checkOrders() hold their own shared_ptr to the lists and stop once
 * orders_ is another. Moves gathered in the transform infos are applied last.
 */
#include "battle/enemies/ActionCtrlBase.h"
#include "battle/bullets/BulletBase.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/ActionCtrlJudgeFuncs.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Attribute.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "sound/Player.h"
#include <cmath>

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;

float ActionCtrlBase::OrderController::param(int index) const {
    const std::vector<float>& params = order->InvokeParams();
    // The cast makes a negative index huge, so that one gives 0 as well.
    return size_t(index) < params.size() ? params[size_t(index)] : 0;
}

void ActionCtrlBase::EffectHolder::destroy() {
    for (Common::EffectBody* model : models)
        if (model) model->stop();
    for (int se : seIds) Sound::Player::stopSE(se);
}

ActionCtrlBase::ActionCtrlBase(UnitBase* unitBase, bool editMode)
    : editMode_(editMode), unitBase_(unitBase), lockCtrl_(unitBase->LockCtrl()) {
    if (lockCtrl_) lookTarget_ = moveTarget_ = lockCtrl_->getLastTargetPosition();
}

ActionCtrlBase::~ActionCtrlBase() = default;

// --- the action

void ActionCtrlBase::SetAction(UnitActionData* unitAction) {
    if (isSetting_) { // an order that ends asks for another action: who came first has his way, unless all shall end
        isCancelled_ |= !unitAction;
        return;
    }
    const engine::Ref<UnitActionData> next = unitAction;
    isSetting_ = true;
    // Clears the flag on every way out, the early returns included; left set, it would turn away
    // all later actions.
    struct Guard {
        bool& flag;
        ~Guard() { flag = false; }
    } guard{isSetting_};
    isCancelled_ = false;
    finishAction();
    // A null that came in while the old orders ended wins over the action asked for here.
    unitAction_ = isCancelled_ ? nullptr : next;
    if (!unitAction_) return;

    const auto* caches = UnitManager::Instance()->getActionOrderParamCaches(next->name());
    if (!caches) {
        Diagnostics::Error::stop("the action " + next->name() + " has not been loaded");
        unitAction_ = nullptr;
        return;
    }
    if (EnemyBase::debugEvent_g && unitBase_->EnemyBase())
        EnemyBase::debugEvent_g(*unitBase_->EnemyBase(), "action", next->name());
    // The caches stand in the order in which the orders are played.
    orders_ = allocOrders();
    const int round = unitBase_->getRound();
    // A RoundIsolation entry sets the rounds for the orders behind it, up to the next such entry.
    // The upper bound is excluded: 2 and 4 mean rounds 2 and 3. Below 1 there is no upper bound,
    // so orders before the first entry play from round 1 on.
    int minRound = 1, maxRound = 0;
    for (const auto& cache : *caches) {
        if (cache->Type() == UnitActionType::RoundIsolation) {
            minRound = cache->getOrderParamAsInt(UnitActionOrderParamKey::MinRound);
            maxRound = cache->getOrderParamAsInt(UnitActionOrderParamKey::MaxRound);
            continue;
        }
        const UnitActionOrder& order = cache->order();
        const bool isPlayed = round >= minRound && (maxRound < 1 || round < maxRound);
        if (!isPlayed || !order.Enabled() || cache->Invoke() >= UnitActionInvokeType::Max) continue;
        // Conditions such as distance, angle or life have no event of their own: they go to the
        // Update list and are asked in each step.
        const Check starts = cache->Invoke() == UnitActionInvokeType::Defend   ? Check::Defend
                             : cache->Invoke() == UnitActionInvokeType::Damage ? Check::Damage
                             : cache->Invoke() == UnitActionInvokeType::Defeat ? Check::Defeat
                                                                               : Check::Update;
        (*orders_)[size_t(starts)].push_back({.order = &order,
                                              .cache = cache.get(),
                                              .type = cache->Type(),
                                              .invoke = cache->Invoke(),
                                              .invokeTime = order.invokeTime(),
                                              .invokeCheckDuration = order.InvokeCheckDuration(),
                                              .actionTime = order.ActionTime(),
                                              .checkRepeat = order.CheckRepeat(),
                                              .isImportant = order.isImportant()});
    }
}

// A count of 1 means that the pool alone holds the set. One that is still being walked has a
// higher count and is passed over, so a handler that sets an action can't clear the list it is
// called from. Clearing keeps the vectors' memory for the next action.
std::shared_ptr<ActionCtrlBase::Orders> ActionCtrlBase::allocOrders() {
    for (const std::shared_ptr<Orders>& free : ordersPool_)
        if (free.use_count() == 1) {
            for (auto& list : *free) list.clear();
            return free;
        }
    return ordersPool_.emplace_back(std::make_shared<Orders>());
}

void ActionCtrlBase::finishAction() {
    // Taken out first: an order that ends may set an action itself, and that one goes on.
    const std::shared_ptr<Orders> ending = std::exchange(orders_, nullptr);
    if (unitAction_ && checkFinish_) isFinished = true;
    const engine::Ref<UnitActionData> ended = unitAction_;
    if (ending)
        for (auto& list : *ending)
            for (OrderController& order : list) {
                // The time is left out here, but the condition still counts. With the empty param
                // there is no bullet, so a Damage order that asks for an attribute gets no last
                // chance. beganTime stays -1, so no Finish follows this Invoke.
                if (order.isImportant && order.playCount < 1 && checkOrderMain(order, {})) {
                    ++order.playCount;
                    operate(Operate::Invoke, order); // its last chance
                }
                // An order whose Finish has set this action is still marked as running;
                // isFinishing keeps it from being finished twice.
                if (order.isRunning() && !std::exchange(order.isFinishing, true)) operate(Operate::Finish, order);
            }
    // Lists that are here now belong to an action set by one of the handlers above. Its clock and
    // data must stay.
    if (orders_) return;
    unitAction_ = nullptr;
    progressTime_ = repeatTime_ = 0;
}

bool ActionCtrlBase::IsPlaying() const {
    // A negative FinishTime plays without end. The end itself still counts: with 2, a step from
    // 1.9 to 2.1 runs its orders, and the next Update() finishes the action.
    return unitAction_ && (unitAction_->FinishTime() < 0 || progressTime_ <= unitAction_->FinishTime());
}

float ActionCtrlBase::ProgressRatio01() const {
    if (!unitAction_ || unitAction_->FinishTime() < 0) return 0;
    // A FinishTime of 0 is answered apart, as it can't be divided by.
    return unitAction_->FinishTime() == 0 ? 1 : engine::clamp01(progressTime_ / unitAction_->FinishTime());
}

// --- a step

void ActionCtrlBase::Update() {
    if (!IsPlaying()) return finishAction();
    // Kept before the clock moves: isTime() looks for orders between this value and the new
    // repeatTime_.
    previousTime_ = repeatTime_;
    const float delta = unitAction_->useAbsoluteTime() ? engine::Time::unscaledDelta() : AppTime::DeltaTime();
    isTimePassed_ = delta > 0;
    progressTime_ += delta;
    repeatTime_ = progressTime_;
    // With a RepeatTime of 2 a progress of 5 gives 1, so orders can start again in each round of
    // the clock. progressTime_ itself runs on, as the end and the orders' durations are measured
    // by it.
    if (unitAction_->RepeatTime() > 0) repeatTime_ = std::fmod(repeatTime_, unitAction_->RepeatTime());
    // Forgotten here and worked out again when first asked for. Infinity marks the gap because -1
    // is a real answer of calcTargetAngleY().
    targetAngle_ = targetAngleModel_ = targetAngleY_ = targetAngleYModel_ = Unknown;
    targetSqrDistance_ = -1;

    const engine::Transform& unit = *unitBase_->transform();
    basePosition_ = unit.position();
    baseRotation_ = unit.rotation();
    // Running orders go first, so one that starts now gets its first Update in the next step. If a
    // handler has set another action, nothing of it starts before the next step either.
    if (updateOrder()) checkOrders({});
    // A handler may have destroyed the unit, and then its transform must not be read any more.
    if (!unitBase_) return;
    // From the position after the last step's orders to the one before this step's. The moves that
    // transformInfos_ applies below come after prevPosition_ is taken, so they show up here in the
    // next step.
    prevMoveVector_ = basePosition_ - prevPosition_;
    prevPosition_ = unit.position();
    if (transformInfos_) transformInfos_->update();
    for (ActionTransformInfos* infos : nodeTransformInfoUpdateList_) infos->update();
}

void ActionCtrlBase::operate(Operate phase, OrderController& orderCtrl) {
    if (EnemyBase::debugEvent_g && phase == Operate::Invoke && unitBase_->EnemyBase())
        EnemyBase::debugEvent_g(*unitBase_->EnemyBase(), "order",
                                base::enumNames<UnitActionType>()[size_t(orderCtrl.type)].name);
    // Each ORDER line of the .def file becomes a case that calls its virtual handler. The header
    // makes the handlers from the same list, so a new order is entered there once.
    switch (orderCtrl.type) {
#define ORDER(name, handler, ...)                                                                                      \
    case UnitActionType::name: return orderOperate##handler(phase, orderCtrl);
#include "battle/enemies/UnitActionOrders.def"
    }
}

bool ActionCtrlBase::updateOrder() {
    const std::shared_ptr<Orders> walked = orders_;
    if (!walked) return false;
    for (auto& list : *walked)
        for (OrderController& order : list) {
            if (!order.isRunning()) continue;
            operate(Operate::Update, order);
            // The copy in walked keeps this set out of allocOrders(), so a new action can't get
            // the same one and comparing the pointers is enough. SetAction(nullptr) leaves null,
            // which differs too.
            if (orders_ != walked) return false;
            // A negative actionTime sets no limit. With 0 the order still gets one Update, in the
            // step after its start, before it is finished.
            const bool isOver = order.actionTime >= 0 && elapsed(order) > order.actionTime;
            // checkRepeat ties the order to its start condition, time included: it ends in the
            // first step where that no longer holds.
            if (!(order.checkRepeat && !checkOrder(order, {})) && !isOver) continue;
            // Set before the call: if the handler sets an action, finishAction() comes past this
            // order again.
            order.isFinishing = true;
            operate(Operate::Finish, order);
            if (orders_ != walked) return false;
            // Lets the order start again later. playCount is kept, so an important one that has
            // played gets no last chance.
            order.reset();
        }
    return true;
}

void ActionCtrlBase::checkOrders(CheckParam param) {
    const std::shared_ptr<Orders> walked = orders_;
    if (!walked) return;
    for (OrderController& order : (*walked)[size_t(param.type)]) {
        if (order.isRunning() || !checkOrder(order, param)) continue;
        // Both are set before Invoke. If the handler sets another action at once, finishAction()
        // then sees a running order and sends it its Finish.
        order.beganTime = progressTime_;
        ++order.playCount;
        operate(Operate::Invoke, order);
        if (orders_ != walked) return;
    }
}

// --- when an order starts

bool ActionCtrlBase::checkOrder(const OrderController& orderCtrl, CheckParam param) {
    return isTime(orderCtrl) && checkOrderMain(orderCtrl, param);
}

bool ActionCtrlBase::isTime(const OrderController& order) const {
    const float time = order.invokeTime;
    if (time < 0) return true;
    // A window: time 1 with duration 0.5 holds from 1 up to, but not at, 1.5.
    if (order.invokeCheckDuration > 0) return time <= repeatTime_ && repeatTime_ < time + order.invokeCheckDuration;
    // The start counts and the end doesn't, so an order at 1 starts in the step from 0.9 to 1.1
    // and not in the next; one that lies right on the end waits for the following step.
    if (previousTime_ < repeatTime_) return previousTime_ <= time && time < repeatTime_;
    // With a RepeatTime of 2, a step from 1.9 to 0.1 catches 1.95 as well as 0.05. While the clock
    // stands still, isTimePassed_ keeps this from being true.
    return isTimePassed_ && (time >= previousTime_ || time < repeatTime_); // the clock has begun anew
}

bool ActionCtrlBase::checkOrderMain(const OrderController& order, CheckParam param) {
    using enum UnitActionInvokeType;
    using Judge = UnitCtrl::UnitAction::ActionCtrlJudgeFuncs;
    const float p0 = order.param(0), p1 = order.param(1);
    // An upper bound of 0 or less means no bound.
    const auto farthest = [&] { return p1 > 0 ? p1 : std::numeric_limits<float>::max(); };
    switch (order.invoke) {
    case Time:
    case Defend:
    case Defeat: return true;
    case Damage: return checkOrderDamage(order, param);
    // p0 is the far bound and p1 the near one. Without a target the distance is -1, which the
    // first test turns away.
    case Close: return targetSqrDistance() > 0 && p1 <= targetSqrDistance() && targetSqrDistance() <= p0;
    case Leave: return targetSqrDistance() >= p0;
    // A third parameter of 0, or none, turns the question round: the order starts while no such
    // unit is in range.
    case DefenceDist: return Judge::isMatchDefenseDist(*unitBase_, p0, farthest()) == (order.param(2) != 0);
    case AnybodyDist: return Judge::isMatchAnybodyDist(*unitBase_, p0, farthest()) == (order.param(2) != 0);
    case InSight:
    case LockAngle: return isIn(p0, p1, TargetAngleModel());
    case InRootSight:
    case LockRootAngle: return isIn(p0, p1, TargetAngle());
    case InAngle:
        return isIn(p1, p0, TargetAngleYModel()); // the other way round than InRootAngle: content relies on it
    case OutAngle: return isOut(p0, p1, TargetAngleYModel());
    case InRootAngle: return isIn(p0, p1, TargetAngleY());
    case OutRootAngle: return isOut(p0, p1, TargetAngleY());
    // p1 above 0 makes p0 a percentage. At exactly 50 percent LifeUnder with 50 holds and
    // LifeAbove doesn't, so the two never hold together.
    case LifeAbove: return p0 < (p1 > 0 ? unitBase_->getHitPointRatio() * 100 : unitBase_->getHitPoint());
    case LifeUnder: return p0 >= (p1 > 0 ? unitBase_->getHitPointRatio() * 100 : unitBase_->getHitPoint());
    case RingOut: {
        const Vector3 at = unitBase_->transform()->position();
        const UnitManager& manager = *UnitManager::Instance();
        // The height counts only with p0 above 0; the radius is measured on the ground plane.
        return (p0 > 0 && std::abs(at.y) > manager.MovableHeight) ||
               at.x * at.x + at.z * at.z > manager.MovableRadius * manager.MovableRadius;
    }
    default: return false; // only those who derive from this know
    }
}

bool ActionCtrlBase::checkOrderDamage(const OrderController& order, CheckParam param) {
    using Common::Attribute;
    const Attribute::FirstFlag flags = Attribute::FirstFlagHelper::parse(order.param(0));
    // Without an attribute to ask for, any hit will do, even one that names no bullet.
    if (flags == Attribute::FirstFlag::None) return true;
    const BulletBase* bullet = param.getBulletOrNull();
    return bullet && Attribute::FirstFlagHelper::contains(flags, Attribute::First(bullet->Attribute1st()));
}

// --- where the target is

float ActionCtrlBase::calcTargetAngle(Vector3 forward) const {
    const Vector3 way = lockCtrl_->getLastTargetPosition() - unitBase_->transform()->position();
    return UnitActionUtility::isEnable(way) ? angle(forward, way) : 0;
}

float ActionCtrlBase::calcTargetAngleY(Vector3 forward) const {
    Vector3 way = lockCtrl_->getLastTargetPosition() - unitBase_->transform()->position();
    // Flattened, so that a difference in height doesn't change the sideways angle.
    way.y = 0;
    if (!UnitActionUtility::isEnable(way)) return -1;
    return UnitActionUtility::clampAngle(Quaternion::fromTo(forward, way.normalized()).euler().y);
}

float ActionCtrlBase::TargetAngle() {
    return targetAngle_ == Unknown ? targetAngle_ = calcTargetAngle(unitBase_->transform()->forward()) : targetAngle_;
}
float ActionCtrlBase::TargetAngleModel() {
    // A unit whose model has no transform of its own shares the answer, and the stored value, of
    // the unit.
    if (!unitAnchor_) return TargetAngle();
    return targetAngleModel_ == Unknown ? targetAngleModel_ = calcTargetAngle(unitAnchor_->forward())
                                        : targetAngleModel_;
}
float ActionCtrlBase::TargetAngleY() {
    return targetAngleY_ == Unknown ? targetAngleY_ = calcTargetAngleY(unitBase_->transform()->forward())
                                    : targetAngleY_;
}
float ActionCtrlBase::TargetAngleYModel() {
    if (!unitAnchor_) return TargetAngleY();
    return targetAngleYModel_ == Unknown ? targetAngleYModel_ = calcTargetAngleY(unitAnchor_->forward())
                                         : targetAngleYModel_;
}

float ActionCtrlBase::targetSqrDistance() {
    // -1 stands both for not yet asked and for no target, so without a target the lock is asked on
    // each call.
    if (targetSqrDistance_ < 0 && lockCtrl_ && lockCtrl_->getLockTarget())
        targetSqrDistance_ = lockCtrl_->getTargetDist();
    return targetSqrDistance_;
}

// --- nodes and effects

ActionTransformInfo* ActionCtrlBase::getTransformInfo(bool isLocal) {
    return transformInfos_ ? &transformInfos_->get(isLocal) : nullptr;
}

ActionTransformInfo* ActionCtrlBase::getNodeTransformInfo(const std::string& name, bool isLocal) {
    auto known = nodeTransformInfos_.find(name);
    if (known == nodeTransformInfos_.end()) {
        const engine::Object* node = unitBase_->object()->findBroad(name);
        if (!node) return nullptr;
        // Held by pointer, so the infos handed out and those in the update list stay where they
        // are while the map grows. A name that isn't found is not remembered and is searched for
        // again.
        known = nodeTransformInfos_.emplace(name, std::make_unique<ActionTransformInfos>(node->transform())).first;
        nodeTransformInfoUpdateList_.push_back(known->second.get());
    }
    return &known->second->get(isLocal);
}

ActionCtrlBase::EffectHolder* ActionCtrlBase::getEffectHolder(const std::string& effect,
                                                              const std::string& node) const {
    const auto nodes = manageEffectHolders_.find(effect);
    if (nodes == manageEffectHolders_.end()) return nullptr;
    const auto holder = nodes->second.find(node);
    return holder == nodes->second.end() ? nullptr : holder->second.get();
}

void ActionCtrlBase::destroy() {
    // The map is emptied before anything is stopped, so a second call finds nothing left to stop.
    for (auto& [effect, nodes] : std::exchange(manageEffectHolders_, {}))
        for (auto& [node, holder] : nodes)
            if (holder) holder->destroy();
}
