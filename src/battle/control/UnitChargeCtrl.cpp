/*
 * Charges a unit's shot as a small state machine that moves on by at most one state per update.
 * Requests write nextChargeState_, and updateCharge takes it over at the start of the next update,
 * so callers see the old state until then. The usual path is None, Start, Charge, Complete,
 * Release, Reset and back to None, with Keep possible after Complete, which resets itself when its
 * time is up. Entering a state handles the sounds and tells the listeners; the effects follow at
 * the end of the update. loaded must have found the unit before setup looks for nodes on it.
 */
#include "battle/control/UnitChargeCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Attribute.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"

COMPONENT(UnitChargeCtrl)

using Common::AppTime;
using engine::Transform;

// --- the effect on one node

class UnitChargeCtrl::ChargeEffectCtrl {
public:
    explicit ChargeEffectCtrl(Transform* node) : chargeNode_(node) {}
    void setNode(Transform* node) { chargeNode_ = node; }

    void update(ChargeState state, const PlayerActionCtrl* action) {
        if (!chargeNode_) return;
        const bool isShoot = action && action->isShootMode(), isCombat = action && action->isCombatMode();
        const bool isComplete = state == ChargeState::Complete || state == ChargeState::Keep;
        // In shoot mode, the step from Charge to Complete ends the first effect with its spark and
        // starts the second in the same update.
        play(chargeEffect_, "eff1_0037_01", state == ChargeState::Charge, isShoot, isCombat);
        play(completeEffect_, "eff1_0041_01", isComplete, isShoot, isCombat);
    }

private:
    void play(engine::Ref<Common::EffectBody>& effect, const char* id, bool isNow, bool isShoot, bool isCombat) {
        auto* effects = EffectManager::Instance();
        if (!effects) return;
        const engine::Vector3 scale = engine::Vector3::one() * 0.5f;
        // An effect ends when its state is over or combat mode begins; merely leaving shoot mode
        // lets it run on. Starting one does need shoot mode, and it must not exist yet, or it
        // would be created anew on each update.
        if (effect && (!isNow || isCombat)) {
            effect->stop();
            effect = nullptr;
            effects->playOneShot("eff1_0039_01", chargeNode_, {}, {}, scale); // a last spark
        } else if (!effect && isNow && isShoot) {
            effect = effects->create(id, chargeNode_, {}, {}, scale);
            if (effect) effect->play();
        }
    }

    engine::Ref<Transform> chargeNode_;
    engine::Ref<Common::EffectBody> chargeEffect_, completeEffect_;
};

static Transform* nodeOf(const UnitBase& unit, const char* name) {
    engine::Object* node = unit.object()->findDeep(name);
    return node ? node->transform() : nullptr;
}

// The first node falls back to the unit itself. The second may stay null, and its controller then
// does nothing in update.
void UnitChargeCtrl::setup() {
    Transform* first = nodeOf(*parentUnit_, "shw_eff_01");
    effectCtrl_.clear();
    effectCtrl_.push_back(std::make_unique<ChargeEffectCtrl>(first ? first : parentUnit_->transform()));
    effectCtrl_.push_back(std::make_unique<ChargeEffectCtrl>(nodeOf(*parentUnit_, "shw_eff_03")));
}
// The new node serves the next effect or spark; one that is already running isn't moved here.
// Before setup there is nothing to change.
void UnitChargeCtrl::resetChargeEffectNode(bool isSpWeapon) {
    if (effectCtrl_.size() < 2) return;
    effectCtrl_[0]->setNode(nodeOf(*parentUnit_, isSpWeapon ? "spw_eff_01" : "shw_eff_01"));
    effectCtrl_[1]->setNode(nodeOf(*parentUnit_, isSpWeapon ? "spw_eff_03" : "shw_eff_03"));
}

// --- its life

struct UnitChargeCtrl::Events {
    std::vector<Listener> start, release, reset;
    std::vector<TriggerListener> complete, keep;
};
template <class F>
static void tell(const std::vector<F>& listeners, auto... arguments) {
    // Walks a copy, because a listener may clear or extend the list while it is called, which
    // would invalidate the iteration and destroy the function being run. One added meanwhile is
    // first heard at the next event.
    for (const F& listener : std::vector<F>(listeners)) listener(arguments...);
}

UnitChargeCtrl::UnitChargeCtrl() : events_(std::make_unique<Events>()) {}
// Defined here because the header merely declares Events and ChargeEffectCtrl, and unique_ptr
// needs the complete types to delete them.
UnitChargeCtrl::~UnitChargeCtrl() = default;
void UnitChargeCtrl::loaded() { parentUnit_ = get<UnitBase>(); }
// Without a battle or its defines, the keep time stays at the one second set in the header.
void UnitChargeCtrl::started() {
    if (BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr)
        chargeKeepResetSec_ = chargeKeepResetDefault_ = defines->getValue("chargeKeepResetSec");
}
void UnitChargeCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

void UnitChargeCtrl::onChargeStart(Listener listener) { events_->start.push_back(std::move(listener)); }
void UnitChargeCtrl::onChargeComplete(TriggerListener listener) { events_->complete.push_back(std::move(listener)); }
void UnitChargeCtrl::onChargeKeep(TriggerListener listener) { events_->keep.push_back(std::move(listener)); }
void UnitChargeCtrl::onChargeRelease(Listener listener) { events_->release.push_back(std::move(listener)); }
void UnitChargeCtrl::onChargeReset(Listener listener) { events_->reset.push_back(std::move(listener)); }
void UnitChargeCtrl::clearEvents() { *events_ = {}; }

// --- asked for

void UnitChargeCtrl::chargeStart() {
    // A charge that is under way isn't restarted: it has to get back to None first.
    if (isEnableCharge_ && chargeState_ == ChargeState::None) nextChargeState_ = ChargeState::Start;
}
void UnitChargeCtrl::chargeStart(float inputSec) {
    if (inputSec >= chargeStartSec_) chargeStart();
}
void UnitChargeCtrl::requestChargeKeep() {
    if (chargeState_ == ChargeState::Complete && nextChargeState_ != ChargeState::Reset)
        nextChargeState_ = ChargeState::Keep;
}
void UnitChargeCtrl::requestChargeRelease() {
    if (chargeState_ == ChargeState::Keep && nextChargeState_ != ChargeState::Reset)
        nextChargeState_ = ChargeState::Release;
}
// Serves a release straight from Complete; from Keep it is requestChargeRelease that fires. Called
// here in any other state, Keep included, it drops the charge. A reset that is already pending
// wins.
bool UnitChargeCtrl::chargeRelease() {
    const bool isReady = chargeState_ == ChargeState::Complete && nextChargeState_ != ChargeState::Reset;
    nextChargeState_ = isReady ? ChargeState::Release : ChargeState::Reset;
    return isReady;
}
void UnitChargeCtrl::EnableCharge(bool enable) {
    isEnableCharge_ = enable;
    if (!enable && chargeState_ != ChargeState::None) requestChargeReset();
}

// The buff is worked in at the next update. A countdown that is already running keeps the seconds
// it has left.
void UnitChargeCtrl::setChargeCompleteSecMax(float sec) {
    baseChargeCompleteSecMax_ = sec;
    IsBuffParamDirty = true;
}
// A keep time of zero or less means the default. Equal bounds switch isChargeJust off, which is
// what resetChargeJust relies on.
void UnitChargeCtrl::setChargeJust(float keepTime, float rangeMin, float rangeMax) {
    chargeKeepResetSec_ = keepTime > 0 ? keepTime : chargeKeepResetDefault_;
    justBegin_ = rangeMin;
    justEnd_ = rangeMax;
}
void UnitChargeCtrl::resetChargeJust() { setChargeJust(0, 0, 0); }
void UnitChargeCtrl::setAttributeSe(uint8_t attribute) {
    // Read when Start is entered, so a change during a charge is heard from the next one on.
    attrSeId_ = attribute == Common::Attribute::Thunder   ? "se_atr_thunder_add_lp_03"
                : attribute == Common::Attribute::Gravity ? "se_atr_gravity_add_lp_03"
                                                          : "";
}

bool UnitChargeCtrl::isHalfCharge() const {
    // True in the second half of the charge, since the seconds count down: of 0.75 s, it holds
    // once less than 0.375 s is left. Complete no longer counts.
    return chargeState_ == ChargeState::Charge && chargeCompleteSec_ < chargeCompleteSecMax_ / 2;
}
float UnitChargeCtrl::getChargeRatio() const {
    switch (chargeState_) {
    case ChargeState::Start:
    case ChargeState::Charge: return (chargeCompleteSecMax_ - chargeCompleteSec_) / chargeCompleteSecMax_;
    case ChargeState::Complete:
    case ChargeState::Keep: return 1;
    default: return 0;
    }
}
float UnitChargeCtrl::getChargeResetRatio() const {
    return chargeState_ == ChargeState::Keep ? chargeKeepSec_ / chargeKeepResetSec_ : 0;
}
bool UnitChargeCtrl::isChargeJust() const {
    // The used share of the keep time, with the end of the window excluded. With 2 s to keep and a
    // window of 0.25 to 0.5, 1.2 s left gives 0.4, which is inside; 1 s left gives 0.5, which is
    // not. Release leaves chargeKeepSec_ alone, so its listeners can still ask.
    const float used = 1 - chargeKeepSec_ / chargeKeepResetSec_;
    return justBegin_ != justEnd_ && justEnd_ > 0 && justBegin_ <= used && used < justEnd_;
}

// --- each frame

void UnitChargeCtrl::update() {
    // While time stands still, requests stay pending and are taken up when it runs again.
    if (!isEnabled() || !parentUnit_ || AppTime::TimeScale() <= 0) return;
    // The buff comes before the charge, so that a countdown filled in this update starts from the
    // new maximum.
    updateBuffParams();
    updateCharge();
    for (const auto& effect : effectCtrl_) effect->update(chargeState_, parentUnit_->ActionCtrl());
}

void UnitChargeCtrl::updateBuffParams() {
    if (!std::exchange(IsBuffParamDirty, false)) return;
    const ShotCtrl* shot = parentUnit_->ActionCtrl() ? parentUnit_->ActionCtrl()->getShotCtrl() : nullptr;
    const float pct =
        shot && shot->IsExecSpAltShot() ? 0 : parentUnit_->getBattleParam()->buffParams->chargeShotTimePct;
    // A base of 0.75 s with a pct of -0.2 gives 0.6 s. The lower bound keeps getChargeRatio from
    // dividing by zero at -1 or below.
    chargeCompleteSecMax_ = std::max(0.001f, baseChargeCompleteSecMax_ + baseChargeCompleteSecMax_ * pct);
}

void UnitChargeCtrl::enterState(ChargeState state) {
    // Filled on leaving None, whichever state follows.
    if (chargeState_ == ChargeState::None) chargeCompleteSec_ = chargeCompleteSecMax_;
    chargeState_ = state;
    switch (state) {
    case ChargeState::Start:
        seHandleCharge_ = parentUnit_->playSE("se_chg_charge_lp_01", true);
        if (!attrSeId_.empty()) seHandleChargeAttr_ = parentUnit_->playSE(attrSeId_, true);
        // Set before the listeners are told, so that a reset requested by one of them isn't
        // overwritten.
        nextChargeState_ = ChargeState::Charge;
        return tell(events_->start);
    case ChargeState::Complete:
        parentUnit_->playSE("se_chg_charge_max_01", true);
        chargeCompleteTime_ = 0;
        return tell(events_->complete, true);
    case ChargeState::Keep: chargeKeepSec_ = chargeKeepResetSec_; return tell(events_->keep, true);
    case ChargeState::Release: nextChargeState_ = ChargeState::Reset; return tell(events_->release);
    case ChargeState::Reset:
        // Back at None before the listeners are told, so that one of them can ask for the next
        // chargeStart at once.
        chargeState_ = nextChargeState_ = ChargeState::None;
        parentUnit_->stopSE(seHandleCharge_);
        parentUnit_->stopSE(seHandleChargeAttr_);
        chargeCompleteTime_ = 0;
        return tell(events_->reset);
    default: return;
    }
}

void UnitChargeCtrl::updateCharge() {
    // One transition per update; what the switch below asks for waits for the next. With 0.75 s to
    // charge and frames of 0.25 s, the first update enters Start, the second to fourth count down
    // to 0, and the fifth enters Complete.
    if (nextChargeState_ != chargeState_) enterState(nextChargeState_);
    const float dt = AppTime::DeltaTime();
    switch (chargeState_) {
    case ChargeState::Charge:
        chargeCompleteSec_ -= dt;
        if (chargeCompleteSec_ <= 0) nextChargeState_ = ChargeState::Complete;
        break;
    case ChargeState::Complete:
        chargeCompleteTime_ += dt;
        // The update that enters Complete comes through here too, so listeners hear true and then
        // false in it. Keep does the same.
        tell(events_->complete, false);
        break;
    case ChargeState::Keep:
        chargeKeepSec_ -= dt;
        tell(events_->keep, false);
        if (chargeKeepSec_ > 0) break;
        chargeKeepSec_ = 0;
        // Overrules a release that a listener asked for just above: the time is up.
        nextChargeState_ = ChargeState::Reset;
        break;
    default: break;
    }
}
