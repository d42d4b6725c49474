/*
 * Drives an enemy's actions on top of ActionCtrlBase and holds what its orders share: conditions,
 * progress curves, effects and the choice of units. Update first counts the living parts and crew,
 * shows the effects of low life and turns the nodes that trace the target, and then lets the base
 * class go on, so that checkOrderMain compares fresh counts with those of the step before. Turns
 * go into ActionTransformInfo records, where they add up with what other orders want. When an
 * action ends, finishAction hands the anchor's place over to the enemy itself.
 */
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/Battle.h"
#include "battle/areas/AreaManager.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyEffect.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionOrderParamCache.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "sound/Player.h"
#include <cmath>

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;
using K = UnitActionOrderParamKey;

// The anchor has to exist before this runs, as the local record works on it while the world's
// record works on the enemy's own transform. A null action leaves the controller ready but idle.
EnemyActionCtrl::EnemyActionCtrl(EnemyBase* enemyBase, UnitActionData* enemyAction, bool editMode)
    : ActionCtrlBase(enemyBase->UnitBase(), editMode), enemyBase_(enemyBase) {
    unitAnchor_ = enemyBase->Anchor();
    transformInfos_ = std::make_unique<ActionTransformInfos>(enemyBase->transform(), unitAnchor_);
    if (!enemyAction) return;
    SetAction(enemyAction);
    // Whether it can be aimed at is right from the first frame on.
    std::vector<UnitActionOrder*> orders;
    enemyAction->getSortedOrders(orders);
    for (UnitActionOrder* order : orders)
        if (order->Enabled() && order->Type() == UnitActionType::EnableLockOn && order->invokeTime() <= 0) {
            // An order without the flag switches aiming off. If several are due at 0, the last in
            // sorted order decides.
            const std::string* flag = order->getOrderParamValue(K::EnableFlag);
            unitBase_->EnableLock(flag && UnitActionUtility::parseStringToBool(*flag, false));
        }
}

EnemyActionCtrl::~EnemyActionCtrl() = default;

void EnemyActionCtrl::finishAction() {
    // A motion that the action wants to keep isn't replaced by the common one.
    if (Action() && !Action()->motionKeep()) enemyBase_->RequestCommonMotion();
    ActionCtrlBase::finishAction();
    // An enemy with a parent unit keeps its own transform and whatever offset its anchor has.
    if (!unitAnchor_ || !enemyBase_ || enemyBase_->parentUnit()) return;
    // What the action did to the model becomes the enemy's own place.
    enemyBase_->transform()->setPlace(unitAnchor_->position(), unitAnchor_->rotation());
    // The anchor hangs below the enemy and has just moved along with it, so its offset must go or
    // it would count twice. Without turns: enemy at x 10, anchor 3 further, so the enemy goes to
    // 13, the anchor for a moment to 16, and back to 13 here.
    unitAnchor_->setLocalPosition({});
    unitAnchor_->setLocalRotation({});
}

// --- a step

void EnemyActionCtrl::Update() {
    // The old values move to prev and the new ones are counted from zero. This has to come before
    // the base class's update, because conditions on parts compare the two.
    prevChildAliveFlags_ = std::exchange(nextChildAliveFlags_, 0);
    prevChildAliveCount_ = std::exchange(nextChildAliveCount_, 0);
    const auto& parts = enemyBase_->childUnits;
    for (size_t i = 0; i < parts.size(); ++i)
        if (parts[i] && parts[i]->isAlive) {
            ++nextChildAliveCount_;
            // There are 32 bits, so part 32 shares bit 0 with part 0.
            nextChildAliveFlags_ |= 1u << (i % 32);
        }
    updateWeakenEffects();
    for (const auto& [name, speed] : targetTraceNodes_) updateTargetTraceNode(name, speed);
    nextCruesAliveCount_ = 0;
    for (const UnitBase* crue : enemyBase_->CrueUnits()) nextCruesAliveCount_ += crue && crue->isAlive;
    ActionCtrlBase::Update();
}

// An effect's clock runs only while life is below its ratio, and it stands still when the enemy is
// healed above it. A repeat of 0 or less is left out, since the time is divided by it.
void EnemyActionCtrl::updateWeakenEffects() {
    for (WeakenEffect& effect : weakenEffects_) {
        if (unitBase_->getHitPointRatio() >= effect.ratio || effect.repeat <= 0) continue;
        // With a repeat of 2 seconds, the first one shows when the clock reaches 2 (floor 1 is
        // above count 0) and the second at 4. A long step still gives one at most, and the rest
        // follow in later steps.
        if (effect.count < int(std::floor(effect.second / effect.repeat))) {
            const engine::Object* node = enemyBase_->object()->findDeep(effect.node);
            const Vector3 offset = effect.offset + UnitActionUtility::random(effect.offsetRandom);
            createEffect(effect.name, node ? *node->transform() : *enemyBase_->transform(),
                         {offset, engine::Random::rotation().euler(), effect.scale, effect.attach});
            // Putting the clock back delays the next one. With repeat 2, repeatRandom 1 and a
            // random value of 0.5 it falls from 2 to 1.5, so the next takes 2.5 seconds.
            effect.second -= effect.repeatRandom * engine::Random::value();
            ++effect.count;
        }
        effect.second += AppTime::DeltaTime();
    }
}

// Does nothing without a record, its node or a lock control. The world's record is used because
// the target's position is in the world too.
void EnemyActionCtrl::updateTargetTraceNode(const std::string& name, float speed) {
    ActionTransformInfo* record = getNodeTransformInfo(name, false);
    if (!record || !record->Transform() || !lockCtrl_) return;
    const Quaternion wanted = Quaternion::look(lockCtrl_->getLastTargetPosition() - record->Position()),
                     next = turnTowards(record->Rotation(), wanted, speed * AppTime::DeltaTime());
    // Asks for the difference to the present angles, not for the angles themselves, because the
    // record adds up turns. At 90 degrees a second, a step of 0.1 seconds turns by 9 degrees at
    // most.
    record->addTurn(UnitActionUtility::clampAngles(next.euler() - record->Angles()));
}

bool EnemyActionCtrl::checkOrderMain(const OrderController& order, CheckParam param) {
    using enum UnitActionInvokeType;
    // Relies on the order of the enum: what stands before DeadParent, and RingOut, belongs to the
    // base class. A new condition for enemies has to come after DeadParent.
    if (order.invoke < DeadParent || order.invoke == RingOut) return ActionCtrlBase::checkOrderMain(order, param);
    const auto& parts = enemyBase_->childUnits;
    const int index = int(std::floor(order.param(0)));
    // A negative index means that one matching part is enough. An index beyond the list matches
    // nothing, so neither ChildLifeUnder nor ChildLifeAbove holds for it.
    const auto anyPart = [&](auto&& matches) {
        if (index < 0) return std::any_of(parts.begin(), parts.end(), matches);
        return index < int(parts.size()) && matches(parts[size_t(index)]);
    };
    const float life = std::floor(order.param(1));
    switch (order.invoke) {
    // No ship counts as a dead one. With a parameter of 0 the ship's hit points must be used up,
    // and a higher one lets the condition hold earlier.
    case DeadParent: return !enemyBase_->ShipUnit() || order.param(0) >= enemyBase_->ShipUnit()->getHitPoint();
    case DeadChild:
        if (prevChildAliveCount_ == nextChildAliveCount_) return false;
        // True if a bit was set before and isn't now. From 101 to 001 the union is 101, which
        // differs from 001; from 001 to 011 it equals the new flags, so a part that only joins
        // doesn't count.
        if (index < 0) return (prevChildAliveFlags_ | nextChildAliveFlags_) != nextChildAliveFlags_;
        return anyPart([](UnitBase* part) { return !UnitActionUtility::checkAlive(part); });
    case LiveChildUnder: return order.param(0) >= float(nextChildAliveCount_);
    case LiveCruesUnder: return order.param(0) >= float(nextCruesAliveCount_);
    // A parameter of 1 asks for being in sight, and any other value for being out of it.
    case InnerCamera: return isInSight() == (order.param(0) == 1);
    case LockedOn:
        for (int slot = 0; slot < UnitManager::Instance()->getPlayerListCount(); ++slot) {
            const UnitBase* player = UnitManager::Instance()->getPlayer(slot);
            const TargetBase* target = player && player->LockCtrl() ? player->LockCtrl()->getLockTarget() : nullptr;
            if (target && unitBase_->containsTargetBase(target)) return true;
        }
        return false;
    case ChildLifeUnder:
        // A dead part is under any limit, whereas ChildLifeAbove wants a living one.
        return anyPart(
            [=](UnitBase* part) { return !UnitActionUtility::checkAlive(part) || part->getHitPoint() <= life; });
    case ChildLifeAbove:
        return anyPart(
            [=](UnitBase* part) { return UnitActionUtility::checkAlive(part) && part->getHitPoint() >= life; });
    default: return ActionCtrlBase::checkOrderMain(order, param);
    }
}

bool EnemyActionCtrl::isInSight() const { return unitBase_ && unitBase_->HasInnerCameraTarget(); }

void EnemyActionCtrl::sendActionEvent(BattleScriptActionEventType type) const {
    if (AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr)
        area->pushActionEvent(unitBase_, type);
}
void EnemyActionCtrl::sendActionEvent(const std::string& name) const {
    if (AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr)
        area->pushActionEvent(unitBase_, name);
}

// --- rates

constexpr float Pi = 3.1415927f;

// For orders that move by a share of what is left. Going from 0.5 to 0.75 covers half of the
// remaining way, so 0.5 comes out. From 1 on it is the whole rest, which also avoids a division by
// zero.
float EnemyActionCtrl::advanceRate(float prevProgress, float nextProgress) {
    return prevProgress < 1 ? (nextProgress - prevProgress) / (1 - prevProgress) : 1;
}

// Both start at 0 and end at 1. Halfway, the plain curve is at about 0.71 and the reversed one at
// about 0.29.
float EnemyActionCtrl::rateToSine90(float rate, bool reverse) {
    return reverse ? 1 - std::sin((rate * 0.5f + 0.5f) * Pi) : std::sin(rate * (Pi / 2));
}

// Beyond 1 the way goes to the negative side: 0.5 gives 1, 1 gives 0 and 1.5 gives -1. The
// reversed curve meets the same points but starts slowly, with about 0.29 instead of 0.71 at 0.25.
float EnemyActionCtrl::rateToSine180(float rate, bool reverse) {
    if (!reverse) return std::sin(rate * Pi);
    const float a = std::abs(std::sin((rate + 0.5f) * Pi));
    return std::fmod(rate, 2.0f) < 1 ? 1 - a : a - 1;
}

float EnemyActionCtrl::smoothStep(float rate) {
    rate = engine::clamp01(rate);
    return rate * rate * (3 - 2 * rate);
}

// Liner, Lerp and Smooth stop at 1, while Round and Loop go on for as long as the rate grows.
// Round takes the absolute value, so it swings to the same side again and again.
float EnemyActionCtrl::getNextInplRate(UnitActionInterpolateType type, const OrderController& orderCtrl, float rate) {
    using enum UnitActionInterpolateType;
    const bool reverse = orderCtrl.cache->getOrderParamAsBool(K::ReverceSineFlag);
    switch (type) {
    case Liner: return std::min(rate, 1.0f);
    case Lerp: return rateToSine90(std::min(rate, 1.0f), reverse);
    case Round: return std::abs(rateToSine180(rate, reverse));
    case Loop: return rateToSine180(rate, reverse);
    case Smooth: return smoothStep(rate);
    default: return 0;
    }
}

float EnemyActionCtrl::rateOf(const OrderController& orderCtrl) const {
    const float seconds = orderCtrl.cache->getOrderParamAsFloat(K::Interpolation);
    // Without a time the order is complete at once.
    return seconds > 0 ? elapsed(orderCtrl) / seconds : 1;
}

// An empty node name means the enemy itself. For a named node the result can be null, so check it
// before use.
ActionTransformInfo* EnemyActionCtrl::recordOf(const OrderController& orderCtrl) {
    const bool isLocal = orderCtrl.cache->getOrderParamAsBool(K::LocalTransFlag);
    const std::string& node = orderCtrl.cache->text(K::NodeName);
    return node.empty() ? getTransformInfo(isLocal) : getNodeTransformInfo(node, isLocal);
}

// Paces repeated work: due at the start, and then whenever the elapsed time passes f. If f begins
// at 0 and repeat is 0.5, that is at the start and in the first steps after 0.5 and 1. Adding to f
// instead of setting it to the present time keeps late steps from shifting the rhythm.
bool EnemyActionCtrl::isDue(Operate phase, OrderController& orderCtrl, float repeat) const {
    if (phase == Operate::Finish) return false;
    if (phase == Operate::Update && elapsed(orderCtrl) <= orderCtrl.f) return false;
    orderCtrl.f += repeat;
    return true;
}

// --- effects

bool EnemyActionCtrl::createEffect(const std::string& effectId, engine::Transform& node, const EffectPlace& place,
                                   EffectHolder* holder) {
    EffectManager* effects = EffectManager::Instance();
    const auto effect = effects ? effects->getEnemyEffect(effectId) : nullptr;
    // An unknown effect or a dead unit gives false, and neither models nor sounds begin.
    if (!effect || !unitBase_ || !unitBase_->isAlive) return false;
    for (size_t i = 0; i < effect->modelIds.size(); ++i) {
        const Vector3 scale = effect->getScaleSafe(int(i)) * place.scale;
        Common::EffectBody* model =
            place.attach
                ? effects->create(effect->modelIds[i], &node, place.position, Quaternion::euler(place.angles), scale)
                : effects->create(effect->modelIds[i], nullptr, node.position() + node.rotation() * place.position,
                                  Quaternion::euler(node.angles() + place.angles), scale);
        if (!model) continue;
        if (CutDemoManager* demos =
                enemyBase_->isPlayingDemo() && Battle::Instance() ? Battle::Instance()->CutMan() : nullptr)
            demos->addExcludeEffectInDemo(enemyBase_, model);
        // Nobody keeps these models, so they play once and are left to themselves.
        if (!holder) {
            model->playOneShot(0);
            continue;
        }
        if (i < effect->delays.size() && effect->delays[i] > 0)
            holder->delayFlags |= 1 << (i % 32);
        else
            model->play();
        holder->models.push_back(model);
    }
    // Sounds start once for the whole effect, even if no model could be made. Handles below 0
    // aren't kept.
    for (const std::string& sound : effect->soundIds)
        if (const int handle = Sound::Player::playSE(sound); holder && handle >= 0) holder->seIds.push_back(handle);
    return true;
}

void EnemyActionCtrl::createEffect(const std::string& effectId, engine::Transform& node, const EffectPlace& place) {
    createEffect(effectId, node, place, nullptr);
}

std::shared_ptr<ActionCtrlBase::EffectHolder>
EnemyActionCtrl::createEffectHolder(const std::string& effectId, engine::Transform& node, const EffectPlace& place) {
    auto holder = std::make_shared<EffectHolder>();
    // Null when the effect couldn't begin, so callers have to check. A holder that does come back
    // may still have no models.
    return createEffect(effectId, node, place, holder.get()) ? holder : nullptr;
}

// --- whom an order means

EnemyActionCtrl::OrderUnits EnemyActionCtrl::getOrderUnit(const OrderController& orderCtrl) const {
    // Self ignores the index. A negative index means the whole list, and one past its end sets
    // exists to false. An unknown type names nobody but leaves exists true, so eachOrderCtrl then
    // calls nothing.
    const int index = orderCtrl.cache->getOrderParamAsInt(K::ChildIndex);
    const auto type = orderCtrl.cache->getOrderParamAsEnum<UnitActionPartType>(K::ChildType);
    if (type == UnitActionPartType::Self) return {.one = unitBase_};
    if (type != UnitActionPartType::Part && type != UnitActionPartType::Crue) return {};
    const Units& list = type == UnitActionPartType::Part ? enemyBase_->childUnits : enemyBase_->CrueUnits();
    if (index < 0) return {.many = &list};
    if (index >= int(list.size())) return {.exists = false};
    return {.one = list[size_t(index)]};
}

void EnemyActionCtrl::eachOrderUnit(const OrderController& orderCtrl, void (*call)(void*, UnitBase&),
                                    void* callback) const {
    const OrderUnits units = getOrderUnit(orderCtrl);
    if (UnitActionUtility::isValid(units.one)) call(callback, *units.one);
    for (size_t i = 0; units.many && i < units.many->size(); ++i) // it can grow meanwhile
        if (UnitBase* unit = (*units.many)[i]; UnitActionUtility::isValid(unit)) call(callback, *unit);
}

void EnemyActionCtrl::eachOrderCtrl(const OrderController& orderCtrl, void (*call)(void*, EnemyActionCtrl&),
                                    void* callback) {
    const OrderUnits units = getOrderUnit(orderCtrl);
    // The order falls back on this controller instead of being lost. eachOrderUnit has no such
    // fallback and calls nobody.
    if (!units.exists) return call(callback, *this);
    const auto ctrlOf = [](UnitBase* unit) {
        return unit && unit->EnemyBase() ? unit->EnemyBase()->ActionCtrl() : nullptr;
    };
    if (EnemyActionCtrl* ctrl = ctrlOf(units.one)) call(callback, *ctrl);
    // In a list, inactive enemies are passed over. A unit that is named singly gets the call
    // whether it is active or not.
    for (size_t i = 0; units.many && i < units.many->size(); ++i)
        if (EnemyActionCtrl* ctrl = ctrlOf((*units.many)[i]); ctrl && ctrl->enemyBase_->isActive) call(callback, *ctrl);
}
