/*
 * Runs the skills of a unit from setup to destruction. Each frame it updates active skills,
 * passive skills and buffs, and if one of them has changed, the buff record is added up again;
 * super armour and invincibility are set from that record. Presses come in through executeUnitMain
 * and executeSpUnitMain, which look a skill up and let it run itself. A fall, a retry, a continue
 * and an exit from the field go through breakEffect and differ in what else they break. loaded or
 * setup has to find the unit first, as update does nothing without it.
 */
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/Battle.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/units/UnitBattleParam.h"

COMPONENT(UnitSkillCtrl)

using BattleUI::BattleUICtrl;
using UnitCtrl::Skill::SkillBuffParams;

UnitSkillCtrl::UnitSkillCtrl() : spSkillCtrl_(std::make_unique<UnitSpSkillCtrl>()) {}
UnitSkillCtrl::~UnitSkillCtrl() = default;

// --- made and destroyed

void UnitSkillCtrl::loaded() { parentUnit_ = get<UnitBase>(); }

void UnitSkillCtrl::setup() {
    if (!parentUnit_) parentUnit_ = get<UnitBase>();
    if (!parentUnit_) return;
    // The guard lets this happen once, so a repeated setup doesn't switch EnableUpdate back on for
    // an enemy that has had it turned off.
    if (parentUnit_->EnemyBase() && !isOwnerEnemy_) isOwnerEnemy_ = EnableUpdate = true;
    // Called for its effect: the record is set up for a player or an enemy, which has to be known
    // by now.
    buffParams();
}

void UnitSkillCtrl::initialize() {
    activeSkillList_.clear();
    activeSpSkillList_.clear();
    activeSkillValueList_.clear();
    passiveSkillList_.clear();
    unitBuffList_.clear();
    activeSkillAttribute_.fill(0);
}

void UnitSkillCtrl::destroyed() {
    // From here on buffParams gives null, so a skill that asks for the record while it is torn
    // down finds none.
    parentUnit_ = nullptr;
    for (const auto& [button, skill] : activeSkillList_) skill->onDestroy();
    for (const auto& [id, skill] : activeSpSkillList_) skill->onDestroy(); // the special attack for the second time
    initialize();
    skillDetailList_.clear();
    visualEffector_.clear();
    onSkillTriggerManager_.clearSetting();
    spModelShining_.dispose();
    bodyModelShining_.dispose();
}

// The unit can get another record at any time.
SkillBuffParams* UnitSkillCtrl::buffParams() const {
    UnitBattleParam* params = parentUnit_ ? parentUnit_->getBattleParam() : nullptr;
    if (!params) return nullptr;
    // Done on each access, since a record that has just been swapped in may not be set up yet.
    params->buffParams->setup(!isOwnerEnemy_);
    return params->buffParams.get();
}

// --- what she can do

UnitSkillCtrl::ActiveSkill* UnitSkillCtrl::getActiveSkill(SkillType type) const {
    const auto* skill = activeSkillList_.find(int(type));
    return skill ? skill->get() : nullptr;
}

bool UnitSkillCtrl::isSkillReady(SkillType type) const {
    const ActiveSkill* skill = getActiveSkill(type);
    return skill && skill->checkEnableActivate();
}

int UnitSkillCtrl::getActiveSkillAttribute(SkillType type) const {
    // The array is indexed by the button itself, so a type outside of Special to Second has to be
    // caught here.
    return type >= SkillType::Special && type <= SkillType::Second ? activeSkillAttribute_[size_t(type)] : 0;
}

bool UnitSkillCtrl::isExclusiveActiveSkill() const {
    return std::ranges::any_of(activeSkillValueList_,
                               [](const auto& skill) { return skill->IsExecuteState() && skill->IsExclusive(); });
}
bool UnitSkillCtrl::isFreezingActiveSkills() const {
    return std::ranges::any_of(activeSkillValueList_, [](const auto& skill) { return skill->IsFreezing(); });
}

bool UnitSkillCtrl::executeUnitMain(int button) {
    const auto* found = activeSkillList_.find(button);
    // The copied pointer keeps the skill alive until its run returns, even if the lists change
    // meanwhile. An empty button gives false.
    return found && std::shared_ptr(*found)->executeUnitMain(false);
}
bool UnitSkillCtrl::executeSpUnitMain(const std::string& specialSkillId) {
    const auto* found = activeSpSkillList_.find(specialSkillId);
    return found && std::shared_ptr(*found)->executeUnitMain(true);
}
void UnitSkillCtrl::setExecRuntimeRandomSeed(SkillType type, uint32_t seed) {
    if (ActiveSkill* skill = getActiveSkill(type)) skill->setExecRuntimeRandomSeed(seed);
}
void UnitSkillCtrl::executeActiveSkill(SkillType type, uint32_t seed) {
    // The seed has to be in place before the skill runs.
    setExecRuntimeRandomSeed(type, seed);
    executeUnitMain(int(type));
}

// From the press on. Bad status and hits treat that frame as hers already.
bool UnitSkillCtrl::IsExecSpSkillFast() const {
    const UnitMainCtrl* main = parentUnit_ ? parentUnit_->MainCtrl() : nullptr;
    return main && (isExecSpSkill_ || main->ExecSkillIndex == int(SkillType::Special));
}

bool UnitSkillCtrl::exArmShot() const { return buffParams() && buffParams()->isExArmShot; }
bool UnitSkillCtrl::exLegShot() const { return buffParams() && buffParams()->isExLegShot; }
bool UnitSkillCtrl::exArmAttack() const { return buffParams() && buffParams()->isExArmAttack; }

// --- skill points

void UnitSkillCtrl::addSkillPoint(float points) {
    for (const auto& skill : activeSkillValueList_) skill->addSkillPoint(points);
}
// The share is taken of what each skill has, or else of what it needs. With 40 points of 100 and a
// ratio of 0.5, isCurrent adds 20, otherwise 50.
void UnitSkillCtrl::addSkillPointRatio(float ratio, bool isCurrent) {
    if (ratio == 0) return;
    for (const auto& skill : activeSkillValueList_)
        skill->addSkillPoint((isCurrent ? skill->SkillPoint() : skill->NeedSkillPoint()) * ratio);
}
void UnitSkillCtrl::onDamageAddSkillPoint(float base, float bulletRatio, float enemyRatio, float otherRatio,
                                          float stepCancelRatio) {
    // With base 10, bulletRatio 1.5 and enemyRatio 2 this is 30. An otherRatio of 0.2 makes it 36,
    // and a stepCancelRatio of 0.5 leaves 18. Negative results become 0, so a hit can't take
    // points away.
    const float points = bulletRatio * enemyRatio * base;
    addSkillPoint(std::max(0.f, (points + points * otherRatio) * stepCancelRatio));
}

// --- each frame

void UnitSkillCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

void UnitSkillCtrl::update() {
    if (!isEnabled() || !parentUnit_) return;
    // Effects and guards are kept up even with EnableUpdate off; skills, the special attack and
    // the sum wait for it.
    visualEffector_.update();
    for (const auto& skill : activeSkillValueList_) skill->updateNodeEffectVisible();
    updateGuards();
    if (!EnableUpdate) return;
    if (SkillBuffParams* buffs = buffParams()) buffs->endureDeath.update();
    spSkillCtrl_->update();
    // Skills go before the sum, so that one which comes on or ends in this frame is counted in
    // this frame.
    updateUnitSkills();
    updateSkillDetail();
    // Other units keep their two refresh flags raised until they are the current player.
    if (isOwnerEnemy_ || !parentUnit_->isCurrentPlayer()) return;
    refreshSkillButton();
    refreshActiveCoolTime();
}

// Called each frame and after each sum, but it tells the unit something just when the state
// differs from the one told last. Both guards are off during the special attack, whatever the
// buffs say.
void UnitSkillCtrl::updateGuards() {
    UnitMainCtrl* main = parentUnit_->MainCtrl();
    const SkillBuffParams* buffs = buffParams();
    if (!main || !buffs) return;
    const bool isInArea = visualEffector_.IsEnableUpdate && !isExecSpSkill_;
    const CutDemoManager* cuts = Battle::Instance() ? Battle::Instance()->CutMan() : nullptr;
    const bool isArmoured = isInArea && buffs->isSuperArmor && !(cuts && cuts->IsBlinkParts());
    if (std::exchange(superArmor_, isArmoured) != isArmoured) main->enableSuperArmor(isArmoured);

    using Flags = UnitCtrl::Skill::InvincibleFlags;
    const bool isInvincible = isInArea && (buffs->isInvincible & Flags::SkillActive);
    // Turning on and off come in turn, one call for each change. The shining flag is read at the
    // moment of the change, from the record as it is then.
    if (std::exchange(isInvincible_, isInvincible) != isInvincible)
        main->setEnableInvincibleCount(isInvincible, !(buffs->isInvincible & Flags::DisableShining));
}

void UnitSkillCtrl::updateUnitSkills() {
    for (size_t i = 0; i < activeSkillValueList_.size(); ++i) {
        const auto skill = activeSkillValueList_[i];
        skill->update();
        updateSkillDetail_ |= skill->IsChangeState;
    }
    updatePassiveSkills(passiveSkillList_);
    updatePassiveSkills(unitBuffList_);
}

// The list can grow meanwhile.
void UnitSkillCtrl::updatePassiveSkills(const PassiveSkillList& skills) {
    for (size_t i = 0; i < skills.size(); ++i) {
        const auto skill = skills[i];
        skill->update(parentUnit_, CheckTiming::Always);
        updateSkillDetail_ |= skill->IsChangeState;
    }
}

void UnitSkillCtrl::refreshSkillButton() {
    if (!std::exchange(IsRefreshSkillButton, false)) return;
    // Limits are brought up to date before the buttons are set from the skills.
    for (const auto& skill : activeSkillValueList_) skill->refreshActivateLimit();
    applySkillButton();
}
void UnitSkillCtrl::refreshActiveCoolTime() {
    if (!std::exchange(IsRefreshSkillCoolTime, false)) return;
    for (const auto& skill : activeSkillValueList_) skill->refreshCoolTimePoint();
}

// --- what happens to the unit

void UnitSkillCtrl::breakActiveSkillEffect() {
    for (size_t i = 0; i < activeSkillValueList_.size(); ++i) std::shared_ptr(activeSkillValueList_[i])->breakEffect();
}

// Adds up at once instead of with the next frame, for callers that have just broken effects.
void UnitSkillCtrl::rebuildNow() {
    updateSkillDetail_ = true;
    visualEffector_.update();
    updateSkillDetail();
}

void UnitSkillCtrl::breakEffect() {
    UnitMainCtrl* main = parentUnit_ ? parentUnit_->MainCtrl() : nullptr;
    if (!main) return;
    breakActiveSkillEffect();
    main->ExecSkillIndex = -1;
    // Goes over a copy, as breaking a buff may change the list. Buffs that don't belong to an
    // active skill stay.
    for (const auto& buff : PassiveSkillList(unitBuffList_))
        if (buff->ProcessType & SkillInfoTypes::WithActiveSkill) buff->breakEffect();
    // Comes after all the breaking above, so that the new sum no longer holds what was broken.
    rebuildNow();
    visualEffector_.stopPassiveEffect();
    if (PlayerActionCtrl* action = parentUnit_->ActionCtrl()) {
        // Remembered before abortSpSkill, which may change the flag; the shot event below depends
        // on how things stood before.
        const bool wasSpecial = isExecSpSkill_;
        if (wasSpecial) abortSpSkill(false);
        // After a special attack, the shot event is aborted here for supporters only; without one,
        // for any unit that has a ShotCtrl.
        if ((!wasSpecial || main->Supporter) && action->getShotCtrl())
            action->getShotCtrl()->abortShotEvent(parentUnit_, false, 0, 0);
    }
    if (UnitAvatarCtrl* avatar = parentUnit_->AvatarCtrl()) {
        avatar->abortFinishSpComboAnim();
        avatar->abortFinishModeAnim();
    }
}

// What came on as the battle began outlasts her fall.
void UnitSkillCtrl::onDeadPlayer() {
    for (const auto& skill : PassiveSkillList(passiveSkillList_))
        if (skill->Timing() != CheckTiming::Battle) skill->breakEffect();
    // Here all buffs go, not just those of active skills. breakEffect comes last, so that its
    // rebuild takes their loss in.
    for (const auto& buff : PassiveSkillList(unitBuffList_)) buff->breakEffect();
    breakEffect();
}

void UnitSkillCtrl::onRetryReset() {
    if (SkillBuffParams* buffs = buffParams()) buffs->endureDeath.allClear();
    breakEffect();
    for (const auto& skill : activeSkillValueList_) skill->onRetryReset();
    for (const auto& skill : passiveSkillList_) skill->onRetryReset(CheckTiming::Battle);
    if (parentUnit_ && parentUnit_->isCurrentPlayer()) applySkillButton();
    for (const auto& buff : PassiveSkillList(unitBuffList_)) buff->breakEffect();
    // breakEffect has added up already, but before the passive skills were reset and the remaining
    // buffs broken, so it has to be done again.
    rebuildNow();
}

// Milder than a retry: her passive skills are not reset, and buffs that don't belong to an active
// skill live on.
void UnitSkillCtrl::onContinueReset() {
    if (SkillBuffParams* buffs = buffParams()) buffs->endureDeath.allClear();
    breakEffect();
    for (const auto& skill : activeSkillValueList_) skill->onContinueReset();
    if (parentUnit_ && parentUnit_->isCurrentPlayer()) applySkillButton();
}

void UnitSkillCtrl::onCurrentPlayerExit() {
    breakEffect();
    // breakEffect returns early on a unit without a MainCtrl; the passive effects are stopped here
    // all the same.
    visualEffector_.stopPassiveEffect();
    setEnableActiveDetailIcon(false);
}
void UnitSkillCtrl::onReservePlayerEnter() {
    visualEffector_.setupValidPassiveSkillEffect();
    setEnableActiveDetailIcon(true);
}

// --- the display

void UnitSkillCtrl::applySkillButton() {
    auto* display = BattleUICtrl::Instance();
    if (!display) return;
    const auto& buttons = display->getSkillButtonList();
    // The place in the list is the skill type. Missing buttons and buttons without a skill are
    // left as they are.
    for (size_t i = 0; i < buttons.size(); ++i)
        if (ActiveSkill* skill = getActiveSkill(SkillType(i)); skill && buttons[i]) buttons[i]->set(skill);
}

void UnitSkillCtrl::setIconCtrl(BattleUI::UIStatusIconCtrl* iconCtrl) {
    // Kept for skills that are made later, such as those from addBuff and receiveSyncSkill.
    iconCtrl_ = iconCtrl;
    for (const auto& [button, skill] : activeSkillList_) skill->setIconCtrl(iconCtrl);
    for (const auto& skill : passiveSkillList_) skill->setIconCtrl(iconCtrl);
    for (const auto& buff : unitBuffList_) buff->setIconCtrl(iconCtrl);
}

void UnitSkillCtrl::setEnableActiveDetailIcon(bool isVisible) {
    auto* display = BattleUICtrl::Instance();
    if (skillDetailList_.empty() || isOwnerEnemy_ || !display) return;
    auto apply = [&](const PassiveSkillList& skills) {
        for (const auto& skill : skills) {
            // Hidden skills and those not in force are passed over, and details that work once get
            // no icon either.
            if (!skill->isActive() || !skill->IsValidIconVisible) continue;
            for (const auto& detail : skill->DetailList())
                if (!detail->IsOneTimeExecute) detail->setHudIcon(display->StatusCtrl(), isVisible);
            if (isVisible) skill->IsIconVisible(true);
        }
    };
    apply(passiveSkillList_);
    apply(unitBuffList_);
    for (const auto& skill : activeSkillValueList_) apply(skill->PassiveSkills());
}
