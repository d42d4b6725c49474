/*
 * Runs the aiming cursor on a target, with its distance, lock count, charge and range pictures.
 * play goes on only if begin accepts the target, then fills the enemy panel and the resistances
 * and hooks up the lock count. From there eachUpdate drives it: follow moves the cursor, refreshes
 * its parts from the owner's controllers and says whether the lock still holds, and the first
 * false leads to stop, which clears the panel and hands the cursor back. Setters skip an unchanged
 * state, so a reused cursor needs the force flag to start afresh.
 */
#include "battle/hud/targets/UILock.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/targets/EnemyStatus.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/text/NumericText.h"

COMPONENT(BattleUI::Lock::Main::Distance)
COMPONENT(BattleUI::Lock::Main::UILock)

namespace BattleUI::Lock::Main {

// --- distance

void Distance::fields(engine::Fields& f) {
    f("lockCountObj_", lockCountObj_);
    f("dist_", dist_);
    f("outOfRangeColor_", outOfRangeColor_);
    f("shotColor_", shotColor_);
    f("combatColor_", combatColor_);
    f("outLockPosX_", outLockPosX_);
    f("shotLockPosX_", shotLockPosX_);
    f("outDistPosX_", outDistPosX_);
    f("shotDistPosX_", shotDistPosX_);
}

void Distance::setDistance(float distance) {
    if (dist_) dist_->setValue(distance, true);
}

void Distance::setAttackType(Type type, bool isForce) {
    if (type == curType_ && !isForce) return;
    curType_ = type;
    const auto place = [](engine::RectTransform* rect, float x) {
        rect->setAnchoredPosition({x, rect->anchoredPosition().y});
    };
    const bool isOut = type == Type::OutOfRange;
    if (dist_) {
        dist_->setColour(isOut ? outOfRangeColor_ : type == Type::Shot ? shotColor_ : combatColor_);
        place(dist_->rectTransform(), isOut ? outDistPosX_ : shotDistPosX_);
    }
    if (!lockCountObj_) return;
    lockCountObj_->object()->setActive(type != Type::Combat);
    place(lockCountObj_, isOut ? outLockPosX_ : shotLockPosX_);
}

void Distance::setLockOnMax(int max) {
    lockCountNodes_.clear();
    if (!lockCountObj_) return;
    // Centres the shown pips among the children: with 8 children and a max of 4, first is 2 and
    // children 2 to 5 show. A max above the child count makes first zero or less, and all of them
    // show.
    const int first = (lockCountObj_->childCount() - max) / 2;
    for (int i = 0; i < lockCountObj_->childCount(); ++i) {
        engine::Transform* pip = lockCountObj_->child(i);
        const bool isShown = i >= first && i < first + max;
        pip->object()->setActive(isShown);
        setLockOnParam(pip, false);
        if (isShown) lockCountNodes_.push_back(pip);
    }
    // Reversed so that counting fills from the last shown child backwards.
    std::ranges::reverse(lockCountNodes_);
}

void Distance::setLockOnCount(int count) {
    for (size_t i = 0; i < lockCountNodes_.size(); ++i) setLockOnParam(lockCountNodes_[i], int(i) < count);
}

void Distance::setLockOnParam(engine::Transform* pip, bool isFilled) {
    // A pip holds the empty picture as child 0 and the filled one as child 1; with fewer children
    // it is left alone.
    if (!pip || pip->childCount() < 2) return;
    pip->child(0)->object()->setActive(!isFilled);
    pip->child(1)->object()->setActive(isFilled);
}

// --- parts of the cursor

void UILock::LockPair::fields(engine::Fields& f) {
    f("front_", front_);
    f("back_", back_);
}
void UILock::LockPair::setFront(bool isFront) {
    if (isFront == isFront_) return;
    isFront_ = isFront;
    for (const auto& object : front_)
        if (object) object->setActive(isFront);
    for (const auto& object : back_)
        if (object) object->setActive(!isFront);
}

void UILock::ChargeGauge::fields(engine::Fields& f) {
    f("root_", root_);
    f("front_", front_);
    f("limitRoot_", limitRoot_);
}
void UILock::ChargeGauge::reset() {
    // Equal to vanishTime in update, so a fresh cursor keeps the gauge hidden until there is some
    // charge.
    time_ = 1;
    colorTime_ = 0;
    if (front_) front_->setFillAmount(0);
    if (limitRoot_) limitRoot_->setActive(false);
}
void UILock::ChargeGauge::update(float ratio) {
    constexpr float vanishTime = 1, halfFlash = 0.075f;
    const float dt = engine::Time::delta();
    // The empty gauge lingers for a second after the charge falls to zero, then root_ goes off.
    time_ = ratio > 0 ? 0 : time_ + dt;
    colorTime_ = ratio >= 1 ? colorTime_ + dt : 0;
    if (root_) root_->setActive(time_ < vanishTime);
    if (limitRoot_) limitRoot_->setActive(ratio >= 1);
    if (!front_) return;
    front_->setFillAmount(ratio);
    // One flash on reaching full charge: black at 0 s, white at 0.075 s, black again from 0.15 s
    // on. Below full, colorTime_ is 0 and the picture stays black.
    const float dark = engine::clamp01(std::abs(colorTime_ - halfFlash) / halfFlash);
    front_->setColour(lerp(engine::Colour::white(), engine::Colour::black(), dark));
}

// --- the cursor

void UILock::fields(engine::Fields& f) {
    f("plate_", plate_);
    f("stateRoot_", stateRoot_);
    f("IndestructibleMk_", IndestructibleMk_);
    f("rangeModeAnim_", rangeModeAnim_);
    f("distance_", distance_);
    f("eneStatus_", eneStatus_);
    f("chargeGauge_", chargeGauge_);
    f("lockPairs_", lockPairs_);
    f("resistIconCtrl_", resistIconCtrl_);
}

void UILock::play(UnitBase* ownerUnit, TargetBase* targetBase) {
    // On false the cursor has already been given back, so nothing of it may be touched here.
    if (!begin(ownerUnit, targetBase)) return;
    isActive_ = true;
    updateHide(true);
    chargeGauge_.reset();
    EnemyBase* enemy = TargetUnit()->EnemyBase();
    const EnemyParams* params = enemy ? enemy->enemyParams() : nullptr;
    // A target without enemy params counts as having a panel; where there is no enemy at all, set
    // gets null.
    const bool hasPanel = !params || !EnemyParams::isBossBodyTypeNotHumanoid(params->type); // a boss has its own
    if (stateRoot_) stateRoot_->setActive(hasPanel);
    if (eneStatus_) hasPanel ? eneStatus_->set(enemy) : eneStatus_->clear();
    showResistances();
    followOwner();
    Sound::Player::playSE("se_lockon_01");
}

void UILock::showResistances() {
    const auto* attack = ownerUnit_ ? ownerUnit_->getBattleParam() : nullptr;
    const auto* defence = TargetUnit()->getBattleParam();
    if (!attack || !defence) return resistIconCtrl_.clear();
    const auto show = [&](int icon, WeaponPart part, const UnitBattleParam::Resist& resist) {
        resistIconCtrl_.set(
            icon, attack->calcAttackAvailability(ownerUnit_, part, false, defence->attrResistList, resist).ratio);
    };
    show(1, WeaponPart::Short, defence->ShortWepResist);
    show(0, WeaponPart::Long, defence->LongWepResist);
}

void UILock::followOwner() {
    const auto* camera = BattleCameraCtrl::Instance();
    // The unit comes from the camera, not from ownerUnit_, so the pips count the locks of the
    // camera's owner.
    UnitBase* unit = camera ? camera->OwnerUnit() : nullptr;
    UnitLockCtrl* ctrl = unit ? unit->LockCtrl() : nullptr;
    if (!ctrl) return;
    if (distance_) distance_->setLockOnMax(ctrl->getMaxTargetCount());
    // whileAlive ties the callback to this cursor, so that a later lock change doesn't reach a
    // destroyed one.
    ctrl->setOnChangeLockCallback(engine::whileAlive(*this, [this](UnitLockCtrl& changed) { onChangeLock(changed); }));
}

void UILock::onChangeLock(UnitLockCtrl& ctrl) {
    if (distance_) distance_->setLockOnCount(ctrl.countMultiTarget());
}

void UILock::stop() {
    isActive_ = false;
    if (eneStatus_) eneStatus_->clear();
    UILockBase::stop();
}

void UILock::setTarget(TargetBase* target) {
    UILockBase::setTarget(target);
    // stop sets a null target through this override, and then there is nothing to refresh.
    if (target) updateAnimator(true);
}

void UILock::setDestructible(bool isDestructible) {
    if (IndestructibleMk_) IndestructibleMk_->setActive(!isDestructible);
}

bool UILock::isNeedUnlockEffect(const UnitBase* unit) {
    return unit && (!unit->EnemyBase() || unit->EnemyBase()->IsEnableUnlockEffect());
}

void UILock::eachUpdate() {
    if (!isActive_) return;
    if (eneStatus_) eneStatus_->update();
    if (!follow()) stop();
}

// Who is aimed at is told above the cursor, and below it where the header leaves no room.
void UILock::placePlate() {
    if (!plate_) return;
    constexpr float half = 28, play = 40; // it doesn't go to and fro with a target that sways
    engine::Vector3 at = plate_->localPosition();
    const float away = std::abs(at.y);
    const float room = BattleUICtrl::HeaderBottom() - half - transform()->localPosition().y - away;
    // Above, the plate flips down once room is negative; below, it flips up only when 40 are free.
    // With the header at 400 and the plate 100 away, it goes below when the cursor passes 272 and
    // returns at 232 or lower.
    at.y = room < (at.y < 0 ? play : 0) ? -away : away;
    plate_->setLocalPosition(at);
}

// Whether it stays for another frame.
bool UILock::follow() {
    // Owner and target unit are checked first because the calls below use both without testing.
    if (!ownerUnit_ || !IsTargetAlive()) return false;
    updatePosition();
    placePlate();
    updateHide(false);
    updateAnimator(false);
    const UnitChargeCtrl* charge = ownerUnit_->ChargeCtrl();
    chargeGauge_.update(charge ? charge->getChargeRatio() : 0);
    // The target can't be locked any more: the jamming effect is started while owner and target
    // are still set, since stop clears them.
    if (!TargetUnit()->EnableLock()) {
        if (isNeedUnlockEffect(TargetUnit()) && BattleUICtrl::Instance())
            BattleUICtrl::Instance()->LockCtrl()->createJamming(ownerUnit_, targetBase_);
        return false;
    }
    const UnitLockCtrl* lock = ownerUnit_->LockCtrl();
    const UnitMainCtrl* main = ownerUnit_->MainCtrl();
    return IsOwnerAlive() && lock && lock->getLockTarget() == targetBase_ && !(main && main->Reserve);
}

void UILock::updateAnimator(bool isForce) {
    if (!TargetUnit() || !ownerUnit_) return;
    PlayerActionCtrl* action = ownerUnit_->ActionCtrl();
    if (distance_ && ownerUnit_->LockCtrl()) distance_->setDistance(ownerUnit_->LockCtrl()->getTargetDist());
    if (!action) return;
    const RangeMode mode = action->getUIRangeMode();
    setRangeMode(mode, isForce);
    if (distance_)
        distance_->setAttackType(mode == RangeMode::OutOfRange ? Distance::Type::OutOfRange
                                 : action->isCombatMode()      ? Distance::Type::Combat
                                                               : Distance::Type::Shot,
                                 isForce);
}

void UILock::setRangeMode(RangeMode mode, bool force) {
    if (force || mode != curRangeMode_) {
        // Indexed by mode, in reverse: Short is 0 and sends "3", OutOfRange is 3 and sends "0".
        static constexpr const char* triggers[] = {"3", "2", "1", "0"};
        if (rangeModeAnim_) rangeModeAnim_->setTrigger(triggers[int(mode)]);
        curRangeMode_ = mode;
        // Set to front first, so that the call below sees a change and switches the objects even
        // if the target is hidden from the start.
        if (size_t(mode) < lockPairs_.size()) lockPairs_[size_t(mode)].setFront(true);
    }
    // Runs on every call, not just on a new mode, because what hides the target can change while
    // the range stays the same.
    if (size_t(curRangeMode_) < lockPairs_.size())
        lockPairs_[size_t(curRangeMode_)].setFront(!targetBase_->isHideForUI);
}

void UILock::updateHide(bool isForce) {
    // Static, so the layer names are looked up on the first call only.
    static const engine::LayerMask layers = engine::Layers::mask({"Enemy", "EnemyGimmick", "CommonGimmick"});
    const auto* camera = BattleCameraCtrl::Instance();
    if (camera && targetBase_) targetBase_->updateHide(camera->transform()->position(), layers, hitBuf_, isForce);
}

}
