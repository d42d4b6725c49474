// What the special attack asks of the unit's skills: colours, glow, and how it begins and ends.
#include "base/Format.h"
#include "battle/BattleUtil.h"
#include "battle/cameras/TransAmClone.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/SpType.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "core/Singleton.h"
#include "tables/skills/Power_Color_ParameterTableAccessor.h"

using Pallet = BattleUtil::ColorPallet;

// --- colours

engine::Colour UnitSkillCtrl::getFlashColor(ColorType type) {
    switch (type) {
    case ColorType::Gold: return Pallet::superArmorColor_g;
    case ColorType::Blue: return Pallet::invincibleColor_g;
    case ColorType::Red: return Pallet::shinePinkColor_g;
    case ColorType::Green: return Pallet::shineGreenColor_g;
    default: return Pallet::shineWhiteColor_g;
    }
}

UnitSkillCtrl::PowerColor UnitSkillCtrl::getColorParams(int type) {
    const auto colours = Singleton<Power_Color_ParameterTableAccessor>::Instance();
    // The number is filled up to four digits: type 7 looks for pco_unitskill_0007. An unknown type
    // takes the default row, and if that is missing too the colour is white.
    base::Hash key = base::hashName(base::format("pco_unitskill_{0:D4}", type));
    if (!colours->isValid(key)) key = base::hashName("pco_unitskill_default");
    const auto* line = colours->get(key);
    return line ? PowerColor{line->color, line->effectType} : PowerColor{engine::Colour::white()};
}

// Only the player's own character flashes. A new flash ends the one before.
static void flash(engine::Component& owner, engine::Serial& running, StopHandle& stop, auto play) {
    // The handle must already exist, as it is used without a test. The old flash is ended before
    // the handle is replaced, for afterwards nothing here could reach it; the new handle has to be
    // there before play, which takes it along.
    stop->Dispose();
    running = nullptr;
    stop = std::make_shared<StopDisposable>();
    running = play(stop).bindTo(owner).subscribe();
}
void UnitSkillCtrl::spModelFlashOn(engine::Colour colour) {
    // Tested before anything is stopped, so a call without an avatar leaves a running flash alone.
    // Body and special model have a handle each and flash independently.
    if (!parentUnit_->isCurrentPlayer() || !parentUnit_->AvatarCtrl()) return;
    flash(*this, spModelShining_, spModelShiningStop_,
          [&](StopHandle stop) { return parentUnit_->AvatarCtrl()->playShiningSpModel(colour, std::move(stop)); });
}
void UnitSkillCtrl::bodyModelFlashOn(engine::Colour colour) {
    if (!parentUnit_->isCurrentPlayer() || !parentUnit_->AvatarCtrl()) return;
    flash(*this, bodyModelShining_, bodyModelShiningStop_,
          [&](StopHandle stop) { return parentUnit_->AvatarCtrl()->playShining(colour, std::move(stop)); });
}
void UnitSkillCtrl::spModelFlashOff() {
    // Ends the flash through its handle only; the subscription stays where it is until the next
    // flash replaces it.
    if (parentUnit_->isCurrentPlayer()) spModelShiningStop_->Dispose();
}
void UnitSkillCtrl::bodyModelFlashOff() {
    if (parentUnit_->isCurrentPlayer()) bodyModelShiningStop_->Dispose();
}

void UnitSkillCtrl::transAmEffectOn(engine::Colour colour) {
    if (UnitMainCtrl* main = parentUnit_->MainCtrl())
        main->setEnableAvatarSpTransAmEffect(true, colour, TransAmEffectType::Add);
}
// Interval and keep are set before the effect is switched on, so that it starts with the values
// from the extension and not with older ones.
void UnitSkillCtrl::transAmEffectOnParam() {
    UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (!main) return;
    main->setTransAmInterval(SpTransAmInterval);
    main->setTransAmKeep(SpTransAmKeep);
    transAmEffectOn(SpTransAmColor);
}
void UnitSkillCtrl::transAmEffectOff() {
    if (UnitMainCtrl* main = parentUnit_->MainCtrl()) main->setEnableAvatarSpTransAmEffect(false);
}

// --- its forms

int UnitSkillCtrl::setupSpSkill(UnitBase* unit, const std::string& id, SpType type) {
    // Gives back the number under which the form is registered, or -1 if that id was there
    // already.
    return spSkillCtrl_->setup(unit, id, type);
}
void UnitSkillCtrl::activeSpSkill(const std::string& id) { spSkillCtrl_->activate(id); }
void UnitSkillCtrl::abortSpSkill(bool force) { spSkillCtrl_->abort(force); }

void UnitSkillCtrl::executeBranchSpSkill(int index, bool skillCancel) {
    // Only a skill cancel breaks the effect of the running special attack; otherwise the branch
    // begins with that effect untouched.
    if (ActiveSkill* special = skillCancel ? getActiveSkill(SkillType::Special) : nullptr) special->breakEffect();
    spSkillCtrl_->activateBranchSp(index);
}

void UnitSkillCtrl::activeSkillTriggerCallback(ActiveSkill& skill, bool isBegin, bool isAbort) {
    if (!skill.IsSpecialSkill()) return;
    UnitAvatarCtrl* avatar = parentUnit_->AvatarCtrl();
    // Three events arrive in two flags: begin, abort, and neither of them, which is the regular
    // end.
    const bool isFinished = !isBegin && !isAbort;
    if (skill.SpSkillType() == SpType::Combo) {
        if (!avatar) return;
        // The parts go on at the begin and off at either kind of end, but the closing animation
        // below is for the regular end alone.
        avatar->setActiveSpComboParts(isBegin);
        if (isBegin) avatar->resetEquipScale();
        if (isFinished) avatar->requestFinishSpComboAnim();
    } else if (skill.SpSkillType() == SpType::AltShot) {
        PlayerActionCtrl* action = parentUnit_->ActionCtrl();
        // Done at the begin and at the end, so no charge is carried into the special shots or out
        // of them.
        if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->requestChargeReset();
        if (isBegin) {
            if (avatar) avatar->resetEquipScale();
            if (action) action->requestSpAltShot();
            // From here on only the end is handled, regular or aborted.
            return;
        }
        if (avatar) avatar->setActiveSpComboParts(false);
        // Takes away the last shot, so that pressing the button after the attack can't call it any
        // more.
        skill.onFinishMove = nullptr;
        if (avatar && isFinished)
            avatar->requestFinishSpModeAnim("y99", ReleaseSpModeFreezeTime, ReleaseSpModeInvincibleTime);
        // Needed after an abort too, or the action control would stay in the mode that
        // requestSpAltShot began.
        if (action) action->finishSpAltShot();
        spSkillCtrl_->requestSpStopMusicForce();
    }
}

// --- shots of its own can be ended by a last one: the player presses the button again

void UnitSkillCtrl::enableSpAltShotFinish() {
    ActiveSkill* special = getActiveSkill(SkillType::Special);
    // A function already in place is kept. Whether one is set is also the only mark of the state,
    // which isEnableSpAltShotFinish reads.
    if (!special || special->onFinishMove) return;
    special->onFinishMove = [self = engine::Ref<UnitSkillCtrl>(this)] {
        UnitSkillCtrl* skills = self; // the last shot can end the attack, and that lets go of this function
        if (!skills) return;
        skills->executeSpAltShotFinish();
        skills->disableSpAltShotFinish();
    };
}
void UnitSkillCtrl::disableSpAltShotFinish() {
    if (ActiveSkill* special = getActiveSkill(SkillType::Special)) special->onFinishMove = nullptr;
}
bool UnitSkillCtrl::isEnableSpAltShotFinish() const {
    const ActiveSkill* special = getActiveSkill(SkillType::Special);
    return special && special->onFinishMove;
}
void UnitSkillCtrl::executeSpAltShotFinish() {
    // The last shot is the form with number 1, so it has to be registered second, after the main
    // form. A press outside of the special shots does nothing.
    if (parentUnit_->ActionCtrl() && parentUnit_->ActionCtrl()->isActiveSpAltShot()) spSkillCtrl_->activateBranchSp(1);
}
int UnitSkillCtrl::getSpAltShotFinishCommand(ShotCommandType commandType) const {
    // For form 1 this is the command plus 2. If no second form is registered, its id comes back
    // empty and the result is -1.
    return spSkillCtrl_->getSpShotCommandId(spSkillCtrl_->getRegistSkillId(1), commandType);
}
