// Passive skills are asked at their moments, buffs come and go, and all that is in force is added up.
#include "base/Convert.h"
#include "battle/UnitVoiceManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/targets/UIDamageCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/SkillCommandPacket.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBattleParam.h"
#include "core/StrId.h"
#include <cmath>

using UnitCtrl::Skill::SkillBuffParams;
using UnitCtrl::Skill::SkillTargetFlags;
using UnusualCheck = UnitCtrl::Skill::SkillTrigger::UnusualCheckType;

// --- passive skills at their moments

void UnitSkillCtrl::activatePassiveSkillAttackTiming() { activateAt(CheckTiming::Attack, UnusualCheck::None); }
void UnitSkillCtrl::activatePassiveSkillDefenseTiming() { activateAt(CheckTiming::Defense, UnusualCheck::None); }
// The moment travels in the mask here: the timing is Always, and the ActiveExec bit narrows the
// round to skills that have it in their UnusualCheckFlag.
void UnitSkillCtrl::activatePassiveSkillActiveSkillTiming() {
    activateAt(CheckTiming::Always, UnusualCheck::ActiveExec);
}

// Asks her own passive skills, then those of active skills that are executing, and adds up in the
// same call, so that the record is current when the caller goes on. Enemies, and units with
// EnableUpdate off, skip the asking but still get a rebuild that is due.
void UnitSkillCtrl::activateAt(CheckTiming timing, uint8_t unusual) {
    if (EnableUpdate && !isOwnerEnemy_) {
        checkPassiveSkills(passiveSkillList_, timing, unusual);
        for (size_t i = 0; i < activeSkillValueList_.size(); ++i)
            if (const auto skill = activeSkillValueList_[i]; skill->IsExecuteState())
                checkPassiveSkills(skill->PassiveSkills(), timing, unusual);
    }
    visualEffector_.update();
    updateSkillDetail();
}

// A mask of 0 lets each skill through; otherwise skill and mask need a bit in common. For mask 2,
// a flag of 6 passes and a flag of 1 is skipped.
void UnitSkillCtrl::checkPassiveSkills(const PassiveSkillList& skills, CheckTiming timing, uint8_t unusual) {
    for (size_t i = 0; i < skills.size(); ++i) {
        if (unusual && !(skills[i]->UnusualCheckFlag() & unusual)) continue;
        const auto skill = skills[i];
        skill->checkActivateCondition(parentUnit_, timing);
        // One changed skill is enough for a rebuild, and an unchanged one after it can't take the
        // request back.
        updateSkillDetail_ |= skill->IsChangeState;
    }
}

// Goes through checkActivate with the Battle timing, not through checkActivateCondition as the
// other moments do. Buffs and the passive skills inside active skills are not asked. The copied
// pointer keeps a skill alive until its call returns.
void UnitSkillCtrl::activatePassiveskillOneTimeCheck() {
    for (size_t i = 0; i < passiveSkillList_.size(); ++i)
        std::shared_ptr(passiveSkillList_[i])->checkActivate(CheckTiming::Battle, parentUnit_);
}

// --- buffs for a while

std::shared_ptr<UnitSkillCtrl::PassiveSkill> UnitSkillCtrl::keepIfActive(std::shared_ptr<PassiveSkill> skill) {
    // Whether a skill came on shows after checkActivate, so callers run that first. One that
    // stayed inactive is not stored and null goes back. A stored one stays until
    // resetActiveDetailList finds it inactive.
    if (!skill->isActive()) return nullptr;
    unitBuffList_.push_back(skill);
    return skill;
}

// Copies of other players' units get theirs from there.
void UnitSkillCtrl::addBuff(base::Hash passiveSkillId, float effectTime, bool isTimingNonCheck, uint8_t infoType) {
    if (passiveSkillId == base::Hash() || !parentUnit_) return;
    if (parentUnit_->MainCtrl() && parentUnit_->MainCtrl()->Receiver) return;
    const auto buff = PassiveSkill::create({.id = passiveSkillId,
                                            .unit = parentUnit_,
                                            .place = infoType ? AttachPlace::StageBuff : AttachPlace::UnitAction,
                                            .effectTime = effectTime,
                                            .iconCtrl = iconCtrl_});
    // Sync and ProcessType have to stand before checkActivate, since the skill can come on within
    // that call.
    buff->setSync(true);
    buff->ProcessType |= infoType;
    buff->checkActivate(isTimingNonCheck ? CheckTiming::NonCheck : CheckTiming::Always, parentUnit_);
    keepIfActive(buff);
}

// Gives the unit a skill that its caller can take back by the number returned. 0 means that
// nothing was kept: the id is empty, there is no unit, or the skill didn't come on at once. Unlike
// addBuff it also works on copies of other players' units.
uint32_t UnitSkillCtrl::addSystemSkill(const std::string& passiveSkillId, float effectTime, bool isValidIconVisible) {
    const base::Hash id = StrId::cnv(passiveSkillId);
    if (id == base::Hash() || !parentUnit_) return 0;
    const auto skill = PassiveSkill::create(
        {.id = id, .unit = parentUnit_, .place = AttachPlace::System, .effectTime = effectTime, .iconCtrl = iconCtrl_});
    skill->setSync(false);
    skill->IsValidIconVisible = isValidIconVisible;
    skill->checkActivate(CheckTiming::Always, parentUnit_);
    return keepIfActive(skill) ? skill->UniqueSkillNumber() : 0;
}

void UnitSkillCtrl::takeSystemSkill(uint32_t uniqueNumber) {
    if (uniqueNumber == 0) return;
    for (size_t i = 0; i < unitBuffList_.size(); ++i) {
        if (unitBuffList_[i]->UniqueSkillNumber() != uniqueNumber) continue;
        // The copy keeps the skill alive past erase, so that breakEffect can still run on it. The
        // raised flag makes the next updateSkillDetail add up without it.
        const auto skill = unitBuffList_[i];
        unitBuffList_.erase(unitBuffList_.begin() + std::ptrdiff_t(i));
        skill->breakEffect();
        updateSkillDetail_ = true;
        return;
    }
}

// --- the sum of all that is in force

bool UnitSkillCtrl::isActivateDetail(const SkillDetail* detail) const {
    return detail && detail->isExecuted() &&
           std::ranges::any_of(skillDetailList_, [&](const auto& each) { return each.get() == detail; });
}

// Refills the record from scratch, so nothing has to be subtracted when a skill ends. The steps
// depend on each other: gather, filter, reset, apply, clamp, and then pass the result on.
void UnitSkillCtrl::updateSkillDetail() {
    if (!updateSkillDetail_) return;
    // Lowered before the work, so that a request raised while details are applied stays up for the
    // next call.
    updateSkillDetail_ = false;
    SkillBuffParams* buffs = buffParams();
    if (!buffs) return;
    resetActiveDetailList();
    tagFilterActiveDetailList();
    // Has to come before buffs->reset(), as it reads from the previous sum which shot commands to
    // put back.
    resetOutsideBuffs();
    buffs->reset();
    for (const auto& skill : activeSkillValueList_) skill->DetailBuffData().reset();
    for (size_t i = 0; i < skillDetailList_.size(); ++i) {
        const auto detail = skillDetailList_[i]; // it can end the skill that it belongs to
        detail->apply(parentUnit_);
    }
    buffs->paramPostProcessing();
    for (const auto& skill : activeSkillValueList_) skill->DetailBuffData().clampRangeValue();
    // Hit points and guards follow from the new record, so both wait until the last detail is in
    // and the ranges are clamped.
    execWrapAddingHitpoint();
    updateGuards();

    parentUnit_->getBattleParam()->dirty = true;
    if (isOwnerEnemy_) return;
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->IsBuffParamDirty = true;
    if (parentUnit_->MainCtrl()) parentUnit_->MainCtrl()->IsBuffParamDirty = true;
    if (parentUnit_->ChargeCtrl()) parentUnit_->ChargeCtrl()->IsBuffParamDirty = true;
    if (parentUnit_->LockCtrl()) parentUnit_->LockCtrl()->IsBuffParamDirty = true;
}

// The order matters to tagFilterActiveDetailList, which compares from front to back: her own
// passive skills, then buffs, then active skills. Buffs that have run out are dropped here, before
// they can register anything.
void UnitSkillCtrl::resetActiveDetailList() {
    skillDetailList_.clear();
    for (const auto& skill : passiveSkillList_) skill->registardActiveDitaile(skillDetailList_);
    std::erase_if(unitBuffList_, [](const auto& buff) { return !buff->isActive(); });
    for (const auto& buff : unitBuffList_) buff->registardActiveDitaile(skillDetailList_);
    for (const auto& skill : activeSkillValueList_) skill->registardActiveDitaile(skillDetailList_);
}

// Each detail meets the next one of its tag only, so that of three two can count. Skills are made for that.
void UnitSkillCtrl::tagFilterActiveDetailList() {
    // Losers are noted by index first, so that the list keeps its shape under both loops. Take
    // priorities 3, 1, 2 on one tag: the first beats the second and stops, the second is skipped,
    // the third has nobody after it, and so the first and third stay. With 1, 2, 3 the first loses
    // to the second and the second to the third, which stays alone.
    std::vector<size_t> losers;
    auto hasLost = [&](size_t i) { return std::ranges::find(losers, i) != losers.end(); };
    for (size_t i = 0; i < skillDetailList_.size(); ++i) {
        const SkillDetail::EffectTag& tag = skillDetailList_[i]->Tag();
        if (tag.TagNumber == 0 || hasLost(i)) continue;
        for (size_t k = i + 1; k < skillDetailList_.size(); ++k) {
            const SkillDetail::EffectTag& other = skillDetailList_[k]->Tag();
            if (!tag.tagEqual(other) || hasLost(k)) continue;
            // The earlier detail has to be larger to stay. If it isn't, it goes, and the later one
            // is left for further meetings.
            losers.push_back(tag.isLargerPriorityThan(other) ? k : i);
            break;
        }
    }
    for (size_t i : losers) skillDetailList_[i]->onRemovePriority();
    // Highest index first: erasing 4 leaves 1 in its place, whereas erasing 1 first would move 4
    // to 3.
    std::ranges::sort(losers, std::greater());
    for (size_t i : losers) // what recovers over time stays, and is held back
        if (skillDetailList_[i]->IsOverlapRemove())
            skillDetailList_.erase(skillDetailList_.begin() + std::ptrdiff_t(i));
}

// What details change outside of the record.
void UnitSkillCtrl::resetOutsideBuffs() {
    if (parentUnit_->MoveCtrl()) parentUnit_->MoveCtrl()->setCorrectCancelRangeForSkill(0);
    if (parentUnit_->MainCtrl()) parentUnit_->MainCtrl()->resetAddDamageAbsorb();
    ShotCtrl* shots = parentUnit_->ActionCtrl() ? parentUnit_->ActionCtrl()->getShotCtrl() : nullptr;
    if (!shots) return;
    // Bit n - 1 stands for category n. A flag of 5 puts categories 1 and 3 back to variation 0 and
    // leaves 2 and 4 as they are.
    const int changed = buffParams()->shotCommandVariationFlg;
    for (int category = 1; category <= 4; ++category)
        if (changed >> (category - 1) & 1) shots->setCommandVariation(parentUnit_, ShotCommandCategory(category), 0);
    shots->resetShotRangeBuff();
}

// Never kills.
void UnitSkillCtrl::execWrapAddingHitpoint() {
    using BattleUI::UIDamageType;
    const int value = buffParams()->wrapAddingHitPoint;
    if (value == 0) return;
    int amount = std::abs(value);
    if (value > 0) {
        parentUnit_->recoverHitPoint(amount);
        parentUnit_->refreshHitPointBar();
    } else {
        const float hitPoint = parentUnit_->getHitPoint();
        if (hitPoint < 2) return;
        // A loss that would use up her hit points is cut: with 50 left and a value of -80,
        // floor(50 - 1) makes it 49. With less than 2 left the method has returned already.
        if (hitPoint <= float(amount)) amount = base::toInteger<int>(std::floor(hitPoint - 1));
        if (!parentUnit_->basicAddDamage(float(amount))) return;
    }
    if (parentUnit_->isCurrentPlayer())
        parentUnit_->emitDamageValue({.damage = float(amount),
                                      .triggerUnit = parentUnit_,
                                      .kind = value > 0 ? UIDamageType::Recover : UIDamageType::Player});
}

// --- other players

const std::array<ObjId, 4>& UnitSkillCtrl::emptySyncObjIdTargets() {
    auto make = [] { return ObjId::generateObjId(ObjId::ManagedType::Default); };
    static const std::array<ObjId, 4> targets{make(), make(), make(), make()};
    return targets;
}

void UnitSkillCtrl::sendPassiveSkill(const Common::Network::SkillCommandPacket& packet) {
    if (auto* synchronizer = Synchronizer2::Instance()) synchronizer->requestSkillCommand(packet);
}

// Commands come back to their sender, who has begun the skill already: only copies begin it here.
bool UnitSkillCtrl::isValidTargetSelf(uint8_t targetFlags, uint8_t processType) const {
    if (!(targetFlags & SkillTargetFlags::Self)) return false;
    // An end passes on any unit that is targeted. A beginning needs a copy that isn't the current
    // player, and is turned away if it came with an active skill.
    if (processType & SkillInfoTypes::End) return true;
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    return main && main->Receiver && !parentUnit_->isCurrentPlayer() &&
           !(processType & SkillInfoTypes::WithActiveSkill);
}
bool UnitSkillCtrl::isValidTargetResurve(uint8_t targetFlags) const {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    return (targetFlags & SkillTargetFlags::Reserve) && (!main || main->Reserve);
}
bool UnitSkillCtrl::isValidTargetSupporter(uint8_t targetFlags) const {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    if (!(targetFlags & SkillTargetFlags::Supporter)) return false;
    // The current player passes outright. Another unit has to be on the field and be a supporter
    // or a copy; one without a MainCtrl passes too.
    return !main || parentUnit_->isCurrentPlayer() || (!main->Reserve && (main->Supporter || main->Receiver));
}

// One matching target is enough. The string has two readings: with IsActiveSkill it is a button
// number, and just the end of an effect is acted on; otherwise it names a passive skill, which is
// made here and kept if it comes on.
void UnitSkillCtrl::receiveSyncSkill(const std::string& skillParam, uint8_t processType, uint8_t effectTarget,
                                     float effectTime) {
    const base::Hash id = StrId::cnv(skillParam);
    if (!parentUnit_ || !parentUnit_->isAlive || id == base::Hash()) return;
    if (!isValidTargetSelf(effectTarget, processType) && !isValidTargetResurve(effectTarget) &&
        !isValidTargetSupporter(effectTarget))
        return;
    if (processType & SkillInfoTypes::IsActiveSkill) { // "1": the shield of that button is down
        // Both bits are compared, so Begin and End together are no end. Text that isn't a number
        // and a button without a skill are passed over.
        const bool isEnd = (processType & (SkillInfoTypes::Begin | SkillInfoTypes::End)) == SkillInfoTypes::End;
        const auto button = isEnd ? base::tryParse<int>(skillParam) : std::nullopt;
        if (const auto* skill = button ? activeSkillList_.find(*button) : nullptr) (*skill)->breakEffect();
        return;
    }
    const auto skill = PassiveSkill::create(
        {.id = id, .unit = parentUnit_, .effectTime = effectTime, .iconCtrl = iconCtrl_, .effectTarget = effectTarget});
    skill->setSync(false);
    skill->ProcessType = processType;
    // The triggers are set up again for a received skill before checkActivate asks them.
    skill->resetupTriggerSync(parentUnit_);
    skill->checkActivate(CheckTiming::Always, parentUnit_);
    if (keepIfActive(skill) && UnitVoiceManager::Instance())
        UnitVoiceManager::Instance()->receiveSkillBuff(parentUnit_, processType);
}
