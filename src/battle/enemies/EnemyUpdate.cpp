// What an enemy does in each frame.
#include "battle/Battle.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyAmbientCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include <cmath>

using Common::AppTime;
using engine::Quaternion;
using engine::Vector3;

// Only one of the two may call update() in a frame, or timers such as the shake would run down
// twice as fast.
void EnemyBase::eachUpdate() {
    if (!::UnitBase::debugUpdateComponentManual_g) update(); // else its unit calls
}

// Whether it has to wait: for the host's word, or for a special attack to end before its scene.
static bool waits(const EnemyBase& enemy) {
    const Battle* battle = Battle::Instance();
    const ::UnitBase& unit = *enemy.UnitBase();
    if (battle && battle->IsOnlineMode() && enemy.enemyParams()->isSynchroBoss() && Synchronizer2::Instance() &&
        !Synchronizer2::Instance()->isSyncStarted(unit.objId))
        return true;
    const ::UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    return enemy.isPlayDemoAppear() && !enemy.isDemoFinish && unit.getHitPoint() > 1 && player && player->SkillCtrl() &&
           player->SkillCtrl()->IsExecSpSkill();
}

void EnemyBase::update() {
    if (!isEnabled() || !enemyParams_) return;
    // exchange stores the new scale and returns the old one, so the motion speed is set again only
    // when the scale has changed. It comes before the pause check, so a change made during a pause
    // is taken over too.
    if (std::exchange(preTimeScale_, AppTime::TimeScale()) != AppTime::TimeScale()) setMotionSpeed(motionSpeedScale_);
    if (UnitManager::enemyPause_g || AppTime::Instance()->IsPause()) return;
    if (isActive) {
        if (waits(*this)) return;
        const Vector3 before = transform()->position(), forward = transform()->forward();
        CheckAutoDestroy();
        if (!debugActionDisable_g) updateAction();
        if (!enemyParams_) return; // it has destroyed itself
        UpdateTrans();
        if (Vector3 place = transform()->position(); !parentUnit_ && place.y < UnitManager::Instance()->MovableFloor)
            transform()->setPosition({place.x, UnitManager::Instance()->MovableFloor, place.z});
        // Taken after the floor has lifted it, so that this is the way really gone. updateSynchro
        // moves it later, and its correction therefore doesn't count as movement of the enemy.
        moveVec_ = transform()->position() - before;
        UpdateMotion(before, forward);
        applyShotEventParams();
        updateShake();
        updateSynchro();
    }
    // These go on for an enemy that isn't active, but not for one that waits or is paused, as both
    // have returned above.
    UpdateCutoff();
    UpdateDissolve();
    UpdateInvinsible();
    updateCrue();
    if (ambientCtrl_) ambientCtrl_->update();
    onDestroyState_.update();
}

// --- actions

void EnemyBase::updateAction() {
    // Either may be dropped while it runs.
    if (const auto action = actionCtrl_; action && action->IsActive()) {
        if (playDeadAction()) startDeadAction();
        if (action->IsPlaying())
            action->Update();
        else if (actionCtrl_)
            nextCategory();
    }
    if (const auto logic = logicCtrl_) {
        const std::string name = logic->Update(actionCtrl_.get());
        if (name.empty()) return;
        const auto place = std::find(logicActions_.begin(), logicActions_.end(), name);
        playlogicActionIndex_ = place == logicActions_.end() ? -1 : int(place - logicActions_.begin());
        changeLogicAction_ = true;
        // Counts decisions, so that the same action chosen twice in a row can still be told apart:
        // the index stays, the number goes from 4 to 5, and SetLogicActionSync compares the
        // number.
        ++playLogicIncrement_;
    }
}

bool EnemyBase::playDeadAction() const { return deadActionIndex >= 0 && unitBase_->getHitPoint() <= 1; }

void EnemyBase::startDeadAction() {
    const std::string name = getMainActionName(deadActionIndex);
    // updateAction calls this in each frame while the enemy is dying, so this test keeps the
    // action from starting over and the defeat from being sent again.
    if (actionCtrl_->Action() && actionCtrl_->Action()->name() == name) return;
    UnitManager& manager = *UnitManager::Instance();
    UnitActionData* action = name.empty() ? nullptr : manager.getUnitAction(name, {}, enemyParams_->attribute2nd);
    if (!action) {
        // Still being loaded: the next frame tries again.
        if (!name.empty() && manager.isLoadingLogicOrAction()) return;
        // It would stay at its last hit point for ever, and its area would never end.
        Diagnostics::Error::stop(enemyParams_->enemyId + " has no dying action " + std::to_string(deadActionIndex));
        // Cleared so that playDeadAction is false from here on and the error isn't reported in
        // each frame.
        deadActionIndex = -1;
        return RequestDestroy(DestroyMode::Normal, false, nullptr);
    }
    actionCtrl_->SetAction(action);
    // Its formation and its wave give it up when the dying action starts, not when that ends.
    if (formCtrl_) formCtrl_->remove(unitBase_);
    if (WaveManager* waves = WaveManager::Instance())
        waves->sendDefeat({.groupId = groupId,
                           .unit = unitBase_,
                           .mode = DestroyMode::Normal,
                           .isContact = IsLastHitContact,
                           .perpetrator = PerpetratorRootUnit()});
}

void EnemyBase::nextCategory() {
    switch (actionCategory_) {
    case UnitActionCategory::Spawn:
    case UnitActionCategory::Path:
        // An attached enemy keeps its node. The others let go, or UpdateTrans would go on pulling
        // them towards it during the main action.
        if (nodeType_ != NodeType::Attach) SetReferenceNode(nullptr, NodeType::None, 0);
        setCategoryAction(UnitActionCategory::Main);
        break;
    case UnitActionCategory::Main: setCategoryAction(UnitActionCategory::Leave); break;
    default: break;
    }
}

// One that has no main action leaves.
void EnemyBase::setCategoryAction(UnitActionCategory category) {
    if (!categoryActions_[size_t(category)]) category = UnitActionCategory::Leave;
    actionCategory_ = category;
    SetAction(categoryActions_[size_t(category)]);
}

void EnemyBase::SetAction(UnitActionData* action) {
    if (const auto ctrl = actionCtrl_) ctrl->SetAction(action);
}

const std::string& EnemyBase::getMainActionName(int actionIndex) const {
    static const std::string none;
    const auto& names = enemyParams_->actionMain;
    return actionIndex >= 0 && actionIndex < int(names.size()) ? names[size_t(actionIndex)] : none;
}

void EnemyBase::SetMainActionByName(const std::string& actionName, const MainActionInfo& info) {
    if (playDeadAction()) {
        // A dying enemy takes only forced requests, and such a one gives up the dying action by
        // clearing its index.
        if (!info.force) return;
        deadActionIndex = -1;
    }
    // A minimum of 0 is no bound. With 500, an enemy at 500 points takes the action and one at 499
    // keeps what it does.
    if (actionName.empty() || (info.hitPointMin > 0 && unitBase_->getHitPoint() < info.hitPointMin)) return;
    UnitActionData* action = UnitManager::Instance()->getUnitAction(actionName, {}, enemyParams_->attribute2nd);
    if (action && actionCtrl_ && !(info.excludeSame && actionCtrl_->Action() == action)) SetAction(action);
}

void EnemyBase::SetMainActionByIndex(int actionIndex, const MainActionInfo& info) {
    SetMainActionByName(getMainActionName(actionIndex), info);
}

// --- the host's decisions

void EnemyBase::SetLogicActionSync(int actionIndex, int increment) {
    if (increment == playLogicIncrement_) return;
    if (increment > 3 && !unitBase_->EnableGame()) { // it has missed the enemy's entrance
        setEnableGame(true);
        Spawn({.to = 0.5f, .time = 2.5f, .delay = 0.1f, .effect = true});
    }
    playLogicIncrement_ = increment;
    SetLogicAction(actionIndex);
}

void EnemyBase::SetLogicAction(int actionIndex) {
    if (actionIndex < 0 || actionIndex >= logicActionsCount()) return;
    const std::string& name = logicActions_[size_t(actionIndex)];
    if (UnitActionData* action = UnitManager::Instance()->getUnitAction(name, {}, enemyParams_->attribute2nd))
        SetAction(action);
}

constexpr float SynchroSeconds = 1;

// The correction is spread over SynchroSeconds. A new one replaces what is left of the last.
void EnemyBase::setSynchroTransform(Vector3 offset, Vector3 angles) {
    synchroOffset_ = offset;
    synchroAngles_ = angles;
    synchroCount_ = SynchroSeconds;
}

void EnemyBase::updateSynchro() {
    if (synchroCount_ <= 0 || (isPlayDemoAppear() && !isDemoFinish)) return;
    // The last step is cut to what is left, so the shares add up to 1: frames of 0.4 seconds give
    // 0.4, 0.4 and 0.2, and an offset of 2 is moved by 0.8, 0.8 and 0.4.
    const float step = std::min(synchroCount_, AppTime::DeltaTime()), share = step / SynchroSeconds;
    transform()->setPlace(transform()->position() + synchroOffset_ * share,
                          transform()->rotation() * Quaternion::euler(synchroAngles_ * share));
    synchroCount_ -= step;
}

// --- the node that it keeps to

void EnemyBase::UpdateTrans() {
    if (!unitBase_ || !unitBase_->isAlive) return;
    engine::Transform& own = *transform();
    // Put back to the origin of its parent in each frame, so it moves only with it; its scale
    // stays its own.
    if (nodeType_ == NodeType::Attach) return own.setLocal({}, {}, own.localScale());
    if (!referenceNode_) return;
    if (nodeType_ == NodeType::Formation) {
        float share = 1;
        if (nodeInterporateSec_ < nodeInterporate_) {
            // The share is of the way still left, not of the whole. With 1 second, frames of 0.25
            // and a node at rest 4 away, the shares 0, 0.25, 0.5, 0.75 and 1 leave 4, 3, 1.5,
            // 0.375 and 0.
            share = nodeInterporateSec_ / nodeInterporate_;
            nodeInterporateSec_ += engine::Time::delta();
        }
        own.setPlace(lerp(own.position(), referenceNode_->position(), share),
                     lerp(own.rotation(), referenceNode_->rotation(), share));
    } else if (nodeType_ == NodeType::Trace) {
        const float frames = AppTime::DeltaRatio();
        // Closes a part of the gap in each frame, so it slows down as it comes near: 0.1 at a
        // ratio of 2 closes 0.2 of it. A scale of 0 leaves the position alone.
        if (moveScale_ > 0) own.setPosition(lerp(own.position(), referenceNode_->position(), moveScale_ * frames));
        if (turnScale_ > 0) own.setForward(lerp(own.forward(), referenceNode_->forward(), turnScale_ * frames));
    }
}

void EnemyBase::SetReferenceNode(engine::Transform* node, NodeType type, float speed) {
    referenceNode_ = node;
    nodeType_ = type;
    traceSpeed_ = speed;
}

// Keeps the node it has and starts the approach in UpdateTrans anew; with 0 it is on the node at
// once.
void EnemyBase::SetReferenceNode(NodeType type, float interporate) {
    nodeType_ = type;
    nodeInterporate_ = interporate;
    nodeInterporateSec_ = 0;
}

void EnemyBase::ReserveParentNode(engine::Transform* node) { parentNode_ = node; }

void EnemyBase::AttachParentNode() {
    if (parentNode_) transform()->setParent(parentNode_, false);
}

void EnemyBase::DetachSpline(bool) {
    if (nodeType_ != NodeType::Trace) return;
    SetReferenceNode(nullptr, NodeType::None, 0);
    // A dead one lets go of the node but starts nothing new.
    if (unitBase_ && unitBase_->isAlive) setCategoryAction(UnitActionCategory::Main);
}

// --- small things

void EnemyBase::updateShake() {
    if (damageShakeCount_ <= 0) return;
    damageShakeCount_ -= AppTime::DeltaTime();
    // The swing fades with the time left. At t seconds left, sin(30πt) makes 15 swings a second
    // sideways and sin(15πt) half as many up and down.
    const float ratio = damageShakeCount_ / DamageShakeSeconds, turn = damageShakeCount_ * 3.1415927f;
    if (shaker_) shaker_->setLocalPosition({ratio * std::sin(turn * 30), ratio * std::sin(turn * 15), 0});
}

void EnemyBase::updateCrue() {
    if (shipUnit_ && !shipUnit_->isAlive) shipUnit_ = nullptr;
    for (auto& crue : crueUnits_)
        if (crue && !crue->isAlive) crue = nullptr; // its place stays, for those behind it
}
