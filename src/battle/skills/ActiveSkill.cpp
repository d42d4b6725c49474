/*
 * Builds an active skill from its table row and keeps its charge, its number of uses and its
 * state. create fills the fields through setupSheetData, which also makes the passive skills, node
 * effects and shield, registers shots and attacks with the unit's controllers, and at last signals
 * the first state. From then on skillPoint_ or time_ measures the charge and activateCount_ the
 * uses, while detailBuffData_ changes the limit whenever it is read. checkEnableActivate weighs
 * these against the state of the unit, and the functions that end or reset a skill send signals to
 * state_.
 */
#include "battle/skills/ActiveSkill.h"
#include "avatar/AnimationRule.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/ShieldCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/SkillNodeEffect.h"
#include "battle/skills/SkillValueRange.h"
#include "battle/skills/SpType.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Object.h"
#include "engine/Random.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include <cmath>
#include <limits>

namespace UnitCtrl::Skill {

using BattleUI::SkillType;
using Signals = ActiveSkill::ActiveSkillSignal;

static SkillactiveTableAccessor& rows() { return *Singleton<SkillactiveTableAccessor>::Instance(); }

// --- made from its row

ActiveSkill::ActiveSkill() : spSkillType_(::SpType::None) { go<&ActiveSkill::initState>(); }
ActiveSkill::~ActiveSkill() = default;

// An id without a row still yields an object rather than null, since setupSheetData just returns
// before it fills anything in.
std::shared_ptr<ActiveSkill> ActiveSkill::create(const Source& source) {
    auto skill = std::make_shared<ActiveSkill>();
    skill->setupSheetData(source);
    skill->setIconCtrl(source.iconCtrl);
    return skill;
}

void ActiveSkill::onDestroy() {
    if (shield_) shield_->release();
    shield_ = nullptr;
    passiveSkillList_.clear();
    nodeEffects_.clear();
    onFinishMove = nullptr;
    unit_ = nullptr;
}

// Without a row it never gets ready.
void ActiveSkill::setupSheetData(const Source& source) {
    const std::string& id = source.id;
    if (!rows().containsKey(id)) return;
    sheetId_ = id;
    unit_ = source.unit;
    ButtonType = source.buttonType;
    shotCommand_ = source.commandType;
    equipmentIdHash_ = source.equipmentId;
    special_ = shotCommand_ == ShotCommandType::Special || shotCommand_ == ShotCommandType::Special2;
    iconCtrl_ = source.iconCtrl;

    DetailCategoryName = rows().getDetailCategoryName(id);
    category_ = Category(rows().getEffectCategory(id));
    attackParamType_ = rows().getAttackType(id);
    attribute1st_ = rows().getAttribute1st(id);
    // A special skill takes the character's own attribute if there is one; 0 leaves the row's.
    attribute2nd_ = special_ && source.charaGoodAttribute != 0 ? source.charaGoodAttribute : rows().getAttribute2nd(id);
    shotId_ = rows().getShotId(id);
    attackId_ = rows().getAttackId(id);
    comboId_ = rows().getComboId(id);
    effectTime_ = rows().getEffectTime(id);
    coolTime_ = rows().getCoolTime(id);
    activateLimitFloat_ = rows().getActivateLimit(id);
    // Kept beside the fraction: 2.5 counts as 3 uses here, while ActivateLimit applies buffs to
    // the 2.5 itself.
    activateLimit_ = base::toInteger<int>(std::ceil(activateLimitFloat_));
    freezeTime_ = rows().getFreezeTime(id);
    invincibleTime_ = rows().getInvincibleTime(id);
    isExclusive_ = rows().getExclusiveInvocation(id) == 1;
    nolockActivate_ = rows().getIsNolockActivate(id) == 1;
    settingFlags_ = rows().getSettingFlags(id);
    animationLoopTime_ = rows().getLoopTime(id);
    using Common::Avatar::AnimationRule;
    // The first two buttons take their motion from the equipment, arm or leg, the others from the
    // row.
    enterMotionId_ = ButtonType == SkillType::First    ? AnimationRule::getArmSkillState(equipmentIdHash_)
                     : ButtonType == SkillType::Second ? AnimationRule::getLegSkillState(equipmentIdHash_)
                                                       : rows().getEnterMotionId(id);
    needSkillPoint_ = rows().getNeedPoint(id); // 0 and less: charged by time alone
    if (source.gradeBonus) setupGradeBonus(*source.gradeBonus);
    oneShotSeId_ = rows().getEffSeId(id);
    setupNodeEffects();
    // Points per second: 300 points over a coolTime_ of 20 give 15. Bonus points from
    // setupGradeBonus don't raise the rate, so filling up to them takes longer.
    if (CoolTime() > 0 && IsSkillPointValid()) coolTimePoint_ = needSkillPoint_ / coolTime_;
    // Comes after the times, special_ and iconCtrl_ are set, as the new passive skills are made
    // with them.
    setupPassiveSkills();
    setupAttacks();

    oneShotEffectId_ = rows().getEffTemplate(id);
    if (!oneShotEffectId_.empty() && EffectManager::Instance())
        EffectManager::Instance()->requestCreateEffectTemplate(oneShotEffectId_, 8);
    if (const std::string shieldId = rows().getShieldId(id); !shieldId.empty()) {
        shield_ = engine::Object::create("activeSkill_shield")->add<ShieldCtrl>();
        shield_->setup(unit_, shieldId);
    }
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    // Special skills start out charging. The others start ready if the define is above 0; without
    // a Battle they charge as well.
    const bool isReady = !special_ && defines && defines->getValue("startStageExecutableActiveSkill") > 0;
    state_.call(isReady ? Signals::FirstStateWait : Signals::FirstStateCool);
}

// In whole percent of the row's numbers, rounded up to a hundredth.
void ActiveSkill::setupGradeBonus(const GradeBonus& bonus) {
    // Percent times hundredths is 10000 times the result, so adding 9999 rounds up to a whole
    // number: 10 percent of 255 is 25.5 and gives (10 * 25500 + 9999) / 10000 = 26.
    const auto share = [](int percent, int64_t hundredths) { return (percent * hundredths + 9999) / 10000; };
    if (needSkillPoint_ > 0 && bonus.spPointMaxPer != 100)
        bonusSkillPoint_ = float(share(bonus.spPointMaxPer - 100, base::toNearest<int64_t>(needSkillPoint_ * 100)));
    if (activateLimitFloat_ <= 0 || bonus.spStockPer == 100) return;
    const auto limit = base::toNearest<int64_t>(activateLimitFloat_ * 100);
    // A limit of 2.5 at 150 percent gives 4, less the 3 that 2.5 is rounded up to anyway: a bonus
    // of 1. The fraction then becomes 3.5 and the whole limit 4.
    bonusActivateLimit_ = int(share(bonus.spStockPer, limit) - (limit + 99) / 100);
    activateLimitFloat_ += float(bonusActivateLimit_);
    activateLimit_ = base::toInteger<int>(std::ceil(activateLimitFloat_));
}

void ActiveSkill::setupNodeEffects() {
    if (!unit_) return;
    const auto isNodeBase = rows().getNodeBaseRotations(sheetId_);
    const auto scales = rows().getNodeEffectScales(sheetId_);
    const auto in = rows().getNodeEffectIn(sheetId_), loop = rows().getNodeEffectLoop(sheetId_);
    const auto out = rows().getNodeEffectOut(sheetId_);
    const auto nodes = rows().getEffNodes(sheetId_);
    auto at = [](const auto& list, int i, auto missing) { return i < list.Count() ? list[i] : missing; };
    for (int i = 0; i < nodes.Count(); ++i)
        nodeEffects_.push_back(
            std::make_unique<SkillNodeEffect>(unit_, SkillNodeEffect::Setting{.nodeName = nodes[i],
                                                                              .isNodeBase = at(isNodeBase, i, false),
                                                                              .scale = at(scales, i, 1.f),
                                                                              .inEffect = at(in, i, std::string()),
                                                                              .loopEffect = at(loop, i, std::string()),
                                                                              .outEffect = at(out, i, std::string())}));
}

void ActiveSkill::setupPassiveSkills() {
    const auto passives = Singleton<SkillpassiveTableAccessor>::Instance();
    for (const std::string& key : rows().getPassiveList(sheetId_)) {
        const base::Hash id = passives->getHashFromKey(key);
        // A key that leads to an empty hash is passed over along with its additional skills. These
        // are followed one step only: an additional skill brings no further ones.
        if (id == base::Hash()) continue;
        passiveSkillList_.push_back(createActivePassiveSkill(id));
        for (base::Hash additional : passives->getAdditionalPassiveId(id))
            passiveSkillList_.push_back(createActivePassiveSkill(additional));
    }
}

std::shared_ptr<PassiveSkill> ActiveSkill::createActivePassiveSkill(base::Hash id) {
    using Place = PassiveSkill::AttachPlaceType;
    // Only rows with this flag are given the skill's own effect time; the others get -1.
    const bool isOverwritten = Singleton<SkillpassiveTableAccessor>::Instance()->getOverwriteEffectTime(id);
    auto skill = PassiveSkill::create({.id = id,
                                       .unit = unit_,
                                       .place = special_ ? Place::Special : Place::Active,
                                       .effectTime = isOverwritten ? EffectTime() : -1,
                                       .iconCtrl = iconCtrl_});
    skill->ProcessType |= SkillInfoTypes::WithActiveSkill;
    return skill;
}

::SpType ActiveSkill::findSpType() const {
    // The order counts: a row with both ids of an attack is taken as one even if it names a shot
    // too. Buff is what is left without a shot.
    if (!attackId_.empty() && !comboId_.empty())
        return DetailCategoryName == "acsk_sp_combo" ? ::SpType::Combo : ::SpType::Short;
    if (shotId_.empty()) return ::SpType::Buff;
    return DetailCategoryName == "acsk_sp_altshot" ? ::SpType::AltShot : ::SpType::Long;
}

void ActiveSkill::setupAttacks() {
    UnitSkillCtrl* skills = unit_ ? unit_->SkillCtrl() : nullptr;
    if (!skills) return;
    // Has to come before the shots, because getSpShotCommandId below asks about the sheetId_ that
    // is registered here.
    if (special_) {
        spSkillType_ = findSpType();
        skills->setupSpSkill(unit_, sheetId_, spSkillType_);
    }
    PlayerActionCtrl* action = unit_->ActionCtrl();
    if (!action) return;
    // A normal skill registers its one command. An alternative weapon brings its events as a
    // whole, and any other special skill goes under both special commands, each with an id of its
    // own.
    if (ShotCtrl* shots = shotId_.empty() ? nullptr : action->getShotCtrl()) {
        if (!special_)
            shots->setupSkillEvent(unit_, shotId_, int(shotCommand_), 0);
        else if (spSkillType_ == ::SpType::AltShot)
            action->setupSpShotEvents(shotId_);
        else
            for (ShotCommandType command : {ShotCommandType::Special, ShotCommandType::Special2})
                shots->setupSkillEvent(unit_, shotId_, int(command),
                                       skills->getSpSkillCtrl()->getSpShotCommandId(sheetId_, command));
    }
    AttackCtrl* attacks = action->getAttackCtrl();
    if (attackId_.empty() || comboId_.empty() || !attacks) return;
    if (DetailCategoryName == "acsk_sp_combo") {
        skills->IsSpComboSkill = true;
        attacks->setupSpCombo(attackId_, comboId_);
    } else {
        skills->IsShortSpSkill = true;
        attacks->setupSp(sheetId_, attackId_, comboId_);
    }
}

void ActiveSkill::setIconCtrl(BattleUI::UIStatusIconCtrl* iconCtrl) {
    iconCtrl_ = iconCtrl;
    for (const auto& skill : passiveSkillList_) skill->setIconCtrl(iconCtrl);
}

void ActiveSkill::registardActiveDitaile(std::vector<std::shared_ptr<SkillDetail>>& details) {
    for (const auto& skill : passiveSkillList_) skill->registardActiveDitaile(details);
}

// --- what passive skills change

void ActiveSkill::SkillBuffData::clampRangeValue() {
    effectTimePct = SkillValueRange::DetailCategoryActiveSkillEffectTimePct.clamp(effectTimePct);
    effectTimeAdd = SkillValueRange::DetailCategoryActiveSkillEffectTimeAdd.clamp(effectTimeAdd);
    coolTimePct = SkillValueRange::DetailCategoryActiveSkillCoolTimePct.clamp(coolTimePct);
    coolTimeAdd = SkillValueRange::DetailCategoryActiveSkillCoolTimeAdd.clamp(coolTimeAdd);
}

// -1 is a mark, not a time, so buffs leave it alone. 10 with 0.2 and -3 gives 12 - 3 = 9; 10 with
// -0.5 and -8 falls to -3 and becomes -1. Exactly 0 stays 0.
float ActiveSkill::buffed(float time, float pct, float add) {
    if (time == -1) return -1;
    const float value = time * (1 + pct) + add;
    return value < 0 ? -1 : value;
}

int ActiveSkill::ActivateLimit() const {
    if (activateLimit_ == -1) return -1;
    // The percentage acts before rounding, the addition after it: 2.5 with 0.5 and 1 gives 3.75,
    // then 4, then 5. The floor of 0 keeps a large deduction from ending at -1, which would mean
    // no limit.
    const float limit = activateLimitFloat_ * (1 + detailBuffData_.countPct);
    return std::max(0, base::toInteger<int>(std::ceil(limit)) + detailBuffData_.countAdd);
}

// --- charged

void ActiveSkill::setSkillPoint(float point) {
    if (!IsSkillPointValid() || IsExecuteState()) return;
    // Points may go beyond needSkillPoint_ by the bonus. The inner max keeps the upper bound from
    // falling below 0, which std::clamp doesn't allow.
    skillPoint_ = std::clamp(point, 0.f, std::max(0.f, needSkillPoint_ + bonusSkillPoint_));
}

float ActiveSkill::ChargeNormalizedRatio() const {
    // Goes above 1 with bonus points: 330 of 300 gives 1.1. The ratio by time is held between 0
    // and 1.
    if (IsSkillPointValid()) return skillPoint_ / needSkillPoint_;
    if (CoolTime() > 0 && IsCoolState()) return std::clamp(time_ / CoolTime(), 0.f, 1.f);
    return IsUnusableState() ? 1 : 0;
}

void ActiveSkill::updateCoolTime() {
    const float dt = Common::AppTime::DeltaTime();
    if (IsSkillPointValid() && coolTimePoint_ != 0)
        addSkillPoint(coolTimePoint_ * dt);
    else
        time_ += dt;
}

void ActiveSkill::endCoolTime() {
    // The largest float is beyond any cool time, and adding the time of a frame leaves it as it
    // is.
    if (IsCoolState() && CoolTime() > 0) time_ = std::numeric_limits<float>::max();
}

void ActiveSkill::refreshCoolTimePoint() {
    // Follows a changed CoolTime(): with 15 seconds instead of 20, 300 points come at 20 a second
    // rather than 15. Without a cool time the old rate stays.
    if (CoolTime() > 0 && IsSkillPointValid()) coolTimePoint_ = needSkillPoint_ / CoolTime();
}

void ActiveSkill::addActivateCount(int addCount) {
    if (ActivateLimit() == -1) return;
    activateCount_ = std::clamp(activateCount_ + addCount, 0, ActivateLimit());
    if (IsUnusableState()) state_.call(Signals::RecoverySkill);
}

void ActiveSkill::setDeactivateLimit() {
    // Enough by itself, as ActivateLimit looks at this whole number before it turns to the
    // fraction.
    activateLimit_ = -1;
    if (IsUnusableState()) state_.call(Signals::RecoverySkill);
}

void ActiveSkill::setUsageConditions(int count) {
    // Must come before the assignment, since it sets the count to 0.
    resetUsageConditions();
    activateCount_ = count;
}

void ActiveSkill::resetUsageConditions() {
    time_ = skillPoint_ = 0;
    activateCount_ = activateCountAfter_ = 0;
    for (const auto& skill : passiveSkillList_) skill->onRetryReset(PassiveSkill::CheckTiming::NonCheck);
}

// --- may it be used?

bool ActiveSkill::isReceiver() const { return unit_ && unit_->MainCtrl() && unit_->MainCtrl()->Receiver; }

bool ActiveSkill::checkEnableActivate() const {
    if (!unit_ || !unit_->isAlive) return false;
    if (isReceiver()) return true; // her own device has decided
    if (ActivateLimit() != -1 && activateCount_ >= ActivateLimit()) return false;
    const UnitSkillCtrl* skills = unit_->SkillCtrl();
    if (skills->IsExecSpSkill() || !isIn<&ActiveSkill::waitState>()) return false;
    // Skills with nolockActivate_ need no target. For the rest, a unit without a LockCtrl counts
    // as not locked on.
    if (!nolockActivate_ && !(unit_->LockCtrl() && unit_->LockCtrl()->isLockOn())) return false;
    if (skills->isFreezingActiveSkills() || skills->isExclusiveActiveSkill()) return false;
    return !(unit_->BadStatusCtrl() && unit_->BadStatusCtrl()->isActiveActionRestrictDetailed());
}

// Supporters draw here; all others bring the number that their player's device has drawn.
void ActiveSkill::setExecRuntimeRandomSeed(uint32_t seed) {
    if (seed == 0 && unit_ && unit_->MainCtrl() && unit_->MainCtrl()->Supporter)
        seed = uint32_t(engine::Random::value() * 1000000);
    // Brings the seed into 1 to 120: 250 gives 250 % 120 + 1 = 11, and a 0 that wasn't replaced
    // gives 1.
    ExecRuntimeRandomSeed = seed % 120 + 1;
}

// --- ended from outside

void ActiveSkill::breakEffect() {
    // currentState_ can say Execute while the state machine isn't there. Nothing is left to abort
    // then, so only this note goes back to Wait.
    if (currentState_ == State::Execute && !IsExecuteState()) currentState_ = State::Wait;
    if (IsExecuteState()) state_.call(Signals::AbortSkill);
    // Passive skills are ended even if the skill itself isn't being executed.
    for (const auto& skill : passiveSkillList_) skill->breakEffect();
    IsChangeState = true;
}

void ActiveSkill::onContinueReset() {
    breakEffect();
    // Sent before the counts are cleared. onRetryReset clears them first, so that its signal finds
    // time, points and uses at 0.
    state_.call(Signals::RecoverySkill);
    resetUsageConditions();
}

void ActiveSkill::onRetryReset() {
    breakEffect();
    resetUsageConditions();
    state_.call(Signals::RetryResetSkill);
}

}
