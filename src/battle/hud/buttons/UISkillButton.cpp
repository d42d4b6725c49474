/*
 * Drives a skill button from an ActiveSkill that it polls. set() binds the skill and chooses a
 * state; then eachUpdate() retries a buffered press and runs the state machine, whose states read
 * the skill's progress, fill the bars and call setState() to follow the skill. A press ends in
 * executeAction(), which needs both isEnable_ and isEnableInner_; entering a state rewrites the
 * inner flag, except state__zero, which clears the other. setup() must come before set(), because
 * it drops the skill and resets the nodes.
 */
#include "battle/hud/buttons/UISkillButton.h"
#include "app/OptionParameters.h"
#include "base/EnumNames.h"
#include "battle/Battle.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/SimpleAnim.h"
#include "battle/hud/UIAttributeRoot.h"
#include "battle/hud/UITextures.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/hud/buttons/SkillWindow.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/sync/SynchronizedObject2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "sound/Player.h"
#include "tables/battle/ShieldparameterTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

namespace BattleUI {
ENUM_NAMES(SkillType, {"Special", 0}, {"First", 1}, {"Second", 2})
}
COMPONENT(BattleUI::UISkillButton)

namespace BattleUI {

using Skill = UnitCtrl::Skill::ActiveSkill;
using Signal = StateMachineBase::FSMBase::Signal;

static constexpr float usable = 1, unusable = 0.5f; // opacity of the attribute

void UISkillButton::NodeSet::fields(engine::Fields& f) {
    f("obj_", obj_);
    f("bar1_", bar1_);
    f("bar2_", bar2_);
}
void UISkillButton::NodeSet::active(bool isOn) const {
    if (obj_) obj_->setActive(isOn);
}
void UISkillButton::NodeSet::setBar(float rate1, float rate2) const {
    if (bar1_) bar1_->setRatio(rate1);
    if (bar2_) bar2_->setRatio(rate2);
}

void UISkillButton::fields(engine::Fields& f) {
    f("onNode_", onNode_);
    f("offNode_", offNode_);
    f("lockNode_", lockNode_);
    f("effectNode_", effectNode_);
    f("finishMoveNode_", finishMoveNode_);
    f("coolNode_", coolNode_);
    f("button_", button_);
    f("onText_", onText_);
    f("icon_", icon_);
    f("iconBase_", iconBase_);
    f("iconAnim_", iconAnim_);
    f("offIconAlpha_", offIconAlpha_);
    f("skillType_", skillType_);
    f("inactiveTappedSe_", inactiveTappedSe_);
    f("attr_", attr_);
    f("resistIconCtrl_", resistIconCtrl_);
    f("skillWindow_", skillWindow_);
}

void UISkillButton::created() {
    using Type = BattleInput::ButtonType;
    const Type type = skillType_ == SkillType::Special  ? Type::SkillSp
                      : skillType_ == SkillType::First  ? Type::SkillTop
                      : skillType_ == SkillType::Second ? Type::SkillButtom
                                                        : Type::None;
    BattleButtonSetupUtility::setupButton(button_, [this] { onPushButton(); }, type);
}

void UISkillButton::setup() {
    if (auto* display = BattleUICtrl::Instance()) display->ButtonCtrl()->addActionButton(button_);
    isPrecedeInputGearSkill_ = Singleton<Config::OptionParameters>::Instance()->IsPrecedeInputGearSkill;
    activeSkill_ = nullptr;
    onNode_.active(true);
    offNode_.active(false);
    lockNode_.active(false);
    resistIconCtrl_.clear();
    precedeInputBufferFrame_ = 0;
}

// --- whose it is

void UISkillButton::set(Skill* skill) {
    if (!skill) {
        isEnableInner_ = false;
        return lockButton(true);
    }
    const bool isExecuting = skill->IsExecuteState();
    activeSkill_ = skill;
    if (onText_) onText_->setText(getActiavteCount(isExecuting));
    const std::string icon = Singleton<SkillactiveTableAccessor>::Instance()->getButtonIcon(skill->SheetId());
    if (auto* display = BattleUICtrl::Instance(); display && icon_ && !icon.empty())
        if (engine::Texture* texture = display->Textures()->get(icon)) icon_->setTexture(texture);
    setAttr(skill->SheetId());
    using Common::Attribute;
    // setAttr() must run first, as this line reads the attr2nd_ it found; a value that isn't a
    // second attribute shows as Normal.
    if (attr_) attr_->setAttr(Attribute::isSecondAttribute(attr2nd_) ? attr2nd_ : uint8_t(Attribute::Normal));
    lockButton(false);
    // Raised before the state is chosen, because state__zero clears it on entry. A skill with
    // Count() 0 goes there unless it is still executing; -1, no limit, passes as usable.
    isEnable_ = true;
    if (forceLock_) return;
    Count() != 0 || isExecuting ? setState() : go<&UISkillButton::state__zero>();
}

void UISkillButton::setAttr(const std::string& skillId) {
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    // A skill with neither shot nor attack keeps both unset; a shield then overrides the second
    // one, whatever the skill table gave.
    attr1st_ = attr2nd_ = Common::Attribute::NoneSetteing_g;
    if (!skills->getShotId(skillId).empty() || !skills->getAttackId(skillId).empty()) {
        attr1st_ = uint8_t(skills->getAttribute1st(skillId));
        attr2nd_ = uint8_t(skills->getAttribute2nd(skillId));
    }
    const std::string shield = skills->getShieldId(skillId);
    if (!shield.empty()) attr2nd_ = uint8_t(Singleton<ShieldparameterTableAccessor>::Instance()->getAttribute(shield));
}

int UISkillButton::Count() const {
    // -1 also stands for no skill. The state choices compare with 0, so an unlimited skill never
    // counts as used up.
    return activeSkill_ && activeSkill_->ActivateLimit() >= 0 ? activeSkill_->ReminingActivateCount() : -1;
}
std::string UISkillButton::getActiavteCount(bool isExecState) const {
    // With Count() 2 the text is "3" while the skill executes and "2" otherwise; a negative count
    // shows "-".
    return Count() < 0 ? "-" : std::to_string(Count() + isExecState);
}

void UISkillButton::forceLock(bool forceLock) {
    forceLock_ = forceLock;
    lockButton(forceLock);
}
// The forced lock wins: lockButton(false) still ends in state__lock while forceLock_ is set.
void UISkillButton::lockButton(bool isLock) { isLock || forceLock_ ? go<&UISkillButton::state__lock>() : setState(); }

void UISkillButton::setResistIcons(UnitBase* player, UnitBase* target) {
    const auto* attack = player ? player->getBattleParam() : nullptr;
    const auto* defence = target ? target->getBattleParam() : nullptr;
    if (!attack || !defence) return resistIconCtrl_.clear();
    const WeaponPart part = skillType_ == SkillType::First ? WeaponPart::Arm : WeaponPart::Leg;
    resistIconCtrl_.set(
        0, attack->calcAttackAvailability(player, part, skillType_ == SkillType::Special, defence->attrResistList, {})
               .ratio);
}

// --- pressed

void UISkillButton::onPushButton() {
    // With buffering, a press only starts the counter and eachUpdate() tries it, so a refused
    // press makes no sound. Without it, the press runs at once.
    if (isPrecedeInputGearSkill_)
        precedeInputBufferFrame_ = PRECEDE_INPUT_FRAME_INTERVAL;
    else if (!executeAction())
        Sound::Player::playSE(inactiveTappedSe_);
}

bool UISkillButton::executeAction() {
    UnitBase* unit = activeSkill_ ? activeSkill_->getOwnerUnit() : nullptr;
    if (!isEnable_ || !isEnableInner_ || !unit || !unit->isAlive) return false;
    if (activeSkill_->IsExecuteState()) {
        // A press during execution triggers the finish move, if there is one. The callback is
        // copied, so it may clear onFinishMove while it runs.
        const auto finish = activeSkill_->onFinishMove;
        if (finish) finish();
        return bool(finish);
    }
    // Without a LockCtrl() this stays false, so help is asked for only if a lock control exists
    // and has no target. It must come before execute(), so that the skill can start with a target.
    const bool seesNobody = unit->LockCtrl() && !unit->LockCtrl()->getLockTarget();
    if (activeSkill_->wantsTarget() && seesNobody && unit->MainCtrl()) unit->MainCtrl()->assistTargetLock();
    if (!activeSkill_->execute()) return false;
    // One seed goes to the action control, the skill and the request to the others, so that all
    // three start from the same value; it stays 0 without an ActionCtrl().
    uint32_t seed = 0;
    if (auto* action = unit->ActionCtrl()) {
        seed = action->getRandomSeed(true);
        action->setRandomSeed(seed);
        activeSkill_->setExecRuntimeRandomSeed(seed);
    }
    constexpr int skillCommand = 2;
    if (auto* others = unit->get<SynchronizedObject2>())
        others->requestActionCommand(skillCommand, int(skillType_), {}, seed, 0);
    // A skill without effect time skips the effect state and starts cooling at once.
    activeSkill_->EffectTime() != 0 ? go<&UISkillButton::state__effect>() : go<&UISkillButton::state__cool>();
    return true;
}

void UISkillButton::eachUpdate() {
    // From 10, a press gets ten tries, one per update: a failure counts down by one, a success
    // clears the rest. A new press starts again at 10.
    if (isPrecedeInputGearSkill_ && precedeInputBufferFrame_ > 0)
        precedeInputBufferFrame_ = executeAction() ? 0 : precedeInputBufferFrame_ - 1;
    state_.update();
}

// --- its states

void UISkillButton::setState() {
    if (!activeSkill_) return;
    // The states call this on their updates, so transition() is used: entering the present state
    // again would replay its animation and sound.
    switch (activeSkill_->getState()) {
    case Skill::State::Wait: return transition<&UISkillButton::state__on>();
    case Skill::State::Execute:
        return activeSkill_->onFinishMove ? transition<&UISkillButton::state__finishReady>()
                                          : transition<&UISkillButton::state__effect>();
    case Skill::State::Cool: return transition<&UISkillButton::state__cool>();
    case Skill::State::Disable: return transition<&UISkillButton::state__zero>();
    }
}

void UISkillButton::state__global(int signal) {
    // Each state calls this first: on entry it puts the nodes back to a common start, so a state
    // turns on just what it needs. Only the cool node is left on; state__zero and state__lock turn
    // it off.
    if (signal != Signal::ENTER) return;
    if (onText_) onText_->setText(getActiavteCount(false));
    for (const NodeSet* node : {&onNode_, &offNode_, &finishMoveNode_, &effectNode_, &lockNode_}) node->active(false);
    coolNode_.active(true);
    if (iconAnim_) iconAnim_->stop(false);
    if (icon_) icon_->transform()->setLocalScale({1, 1, 0});
}

void UISkillButton::enterUsable(bool isUsable) {
    isEnableInner_ = isUsable;
    setAttrAlpha(isUsable ? usable : unusable);
    setIconAlpha(isUsable ? 1 : offIconAlpha_);
    if (!isUsable) return offNode_.active(true);
    if (iconAnim_) iconAnim_->play();
    playReadySound();
}

// The second bar takes what exceeds a full charge: 1.4 fills the first and sets the second to 0.4,
// while 0.6 gives 0.6 and 0.
void UISkillButton::showCharge(float ratio) const { coolNode_.setBar(std::min(ratio, 1.f), std::max(0.f, ratio - 1)); }

int UISkillButton::state__on(int signal) {
    state__global(signal);
    if (signal == Signal::ENTER) {
        onNode_.active(true);
        enterUsable(true);
    } else if (signal == Signal::EXECUTE && activeSkill_) {
        showCharge(activeSkill_->ChargeNormalizedRatio());
        setState();
    }
    return 0;
}

int UISkillButton::state__finishReady(int signal) {
    state__global(signal);
    if (signal == Signal::ENTER) {
        finishMoveNode_.active(true);
        effectNode_.active(true);
        // Stays pressable although the skill runs, since a press now means the finish move in
        // executeAction().
        enterUsable(true);
    }
    if (signal == Signal::EXECUTE) runEffect();
    if (signal == Signal::EXIT) effectNode_.setBar(0, 0);
    return 0;
}

int UISkillButton::state__effect(int signal) {
    state__global(signal);
    if (signal == Signal::ENTER) {
        effectNode_.active(true);
        enterUsable(false);
    }
    if (signal == Signal::EXECUTE) runEffect();
    if (signal == Signal::EXIT) effectNode_.setBar(0, 0);
    return 0;
}

void UISkillButton::runEffect() {
    if (!activeSkill_) return;
    const float left = activeSkill_->EffectTimeNormalizedRatio();
    effectNode_.setBar(left, 0);
    // While time is left the skill decides, which may bring in the finish move; at 0 the button
    // moves on by itself, to cooling or, without uses left, to state__zero.
    if (left > 0) return setState();
    Count() != 0 ? go<&UISkillButton::state__cool>() : go<&UISkillButton::state__zero>();
}

int UISkillButton::state__cool(int signal) {
    state__global(signal);
    if (signal == Signal::ENTER) enterUsable(false);
    if (signal != Signal::EXECUTE || !activeSkill_) return 0;
    const float charge = activeSkill_->ChargeNormalizedRatio();
    showCharge(charge);
    if (charge < 1)
        setState();
    else
        Count() != 0 ? go<&UISkillButton::state__on>() : go<&UISkillButton::state__zero>();
    return 0;
}

int UISkillButton::state__zero(int signal) {
    state__global(signal);
    if (signal != Signal::ENTER) return 0;
    coolNode_.active(false);
    // setState() doesn't raise this again; set() with a skill or enableButton(true) does.
    isEnable_ = false;
    setAttrAlpha(unusable);
    setIconAlpha(offIconAlpha_);
    offNode_.active(true);
    return 0;
}

int UISkillButton::state__lock(int signal) {
    state__global(signal);
    if (signal != Signal::ENTER) return 0;
    coolNode_.active(false);
    enterUsable(false);
    lockNode_.active(true);
    return 0;
}

void UISkillButton::playReadySound() const {
    if (Battle::isFighting())
        Sound::Player::playSE(skillType_ == SkillType::Special ? "se_spskill_gauge_max_01" : "se_cooltime_end_01");
}
void UISkillButton::setAttrAlpha(float alpha) const {
    if (attr_) attr_->setAlpha(alpha);
}
void UISkillButton::setIconAlpha(float alpha) const {
    if (icon_) icon_->setAlpha(alpha);
    if (iconBase_) iconBase_->setAlpha(alpha);
}

// --- the window that names the skill

bool UISkillButton::enableSkillWindow() const { return activeSkill_ && skillWindow_ && !skillWindow_->IsPlayed(); }
void UISkillButton::playSkillWindow(float time) {
    if (!skillWindow_ || !activeSkill_) return;
    skillWindow_->setSkill(activeSkill_->SheetId(), skillType_);
    skillWindow_->play(time);
}
void UISkillButton::stopSkillWindow() {
    if (skillWindow_) skillWindow_->stop();
}
void UISkillButton::moveSkillWindow() {
    engine::RectTransform* window = skillWindow_ ? skillWindow_->object()->rect() : nullptr;
    if (!window || !transform()->parent()) return;
    // The first call stores the window's own place; later calls start from it, not from the moved
    // window, so shifts don't add up.
    if (!windowPlace_) windowPlace_ = window->anchoredPosition();
    const float most = (BattleUICtrl::RootSize().x - window->size().x) / 2; // and never out of the picture
    // With a root 1280 wide and a window of 400, most is 440. edge is the gap between local and
    // anchored x, so an edge of 100 gives an allowed anchored range of -540 to 340.
    const float edge = window->localPosition().x - window->anchoredPosition().x;
    engine::Vector2 place = *windowPlace_ + transform()->parent()->localPosition().xy();
    constexpr float Gap = 10; // beyond that the button would cover it: it stands on the other side
    // Mirrors x about the button. With edge 0, most 440, the button at -400 and place at -500, the
    // limit of -450 is passed and x becomes 2 * -400 + 500 = -300.
    if (place.x < -most - edge - Gap && window->parent())
        place.x = 2 * (window->parent()->pointToLocal(transform()->position()).x - edge) - place.x;
    // The window must not be wider than the root, as std::clamp needs a low bound no greater than
    // the high one.
    place.x = std::clamp(place.x, -most - edge, most - edge);
    if (place != window->anchoredPosition()) window->setAnchoredPosition(place);
}
void UISkillButton::resetSkillWindow() {
    if (skillWindow_) skillWindow_->reset();
}

void UISkillButton::onRemove() {
    resistIconCtrl_.clear();
    // Leave the state while the skill is still bound, then drop the pointer.
    state_.exit();
    activeSkill_ = nullptr;
}

}
