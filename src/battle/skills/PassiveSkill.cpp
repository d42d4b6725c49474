/*
 * Runs a passive skill from its making to its end. A skill is built from a table row or from a
 * bare list of details, and is then checked from outside: while off, its start conditions are
 * asked, while on, its time and its end conditions. Switching on shows icon, effects and sound and
 * tells other players; breakEffect takes back what lasts. While it is on, its details are handed
 * out to whoever applies them, and interval executors registered with it run on. Objects must live
 * in a shared_ptr, since switching on and handing out details both call shared_from_this.
 */
#include "battle/skills/PassiveSkill.h"
#include "battle/BattleScoreV2.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/skills/OnSkillTriggerManager.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/SkillRegularIntervalExecutor.h"
#include "battle/skills/SkillTriggerType.h"
#include "battle/skills/SkillVisualEffector.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/SkillCommandPacket.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "gfx/effects/EffectBody.h"
#include "sound/Player.h"
#include "tables/skills/BadstatusTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"

namespace UnitCtrl::Skill {

using engine::Vector3;
using Table = SkillpassiveTableAccessor;

// An empty id stands for a row without that effect, so callers pass table values on unchecked.
static void loadEffectManager(const std::string& effectId) {
    if (!effectId.empty() && EffectManager::Instance())
        EffectManager::Instance()->requestCreateEffectTemplate(effectId, 8);
}

// Short lists are filled up with 0 and longer ones cut: {0, 1.5} gives (0, 1.5, 0), an empty list
// (0, 0, 0).
static Vector3 toVector(const ParameterTable::IArray<float>& numbers) {
    auto at = [&](int i) { return i < numbers.Count() ? numbers[i] : 0; };
    return {at(0), at(1), at(2)};
}

PassiveSkill::PassiveSkill() = default;
PassiveSkill::~PassiveSkill() = default;

// --- made

std::shared_ptr<PassiveSkill> PassiveSkill::create(const Source& source) {
    auto skill = std::make_shared<PassiveSkill>();
    skill->setupSheetData(source);
    skill->setIconCtrl(source.iconCtrl);
    return skill;
}

// Without a row there is no use limit, no end time and no condition of its own, the timing stays
// Battle and hashSheetId_ stays 0. hasTriggerSyncFlags_ stays false too, so resetupTriggerSync
// leaves such a skill as it is.
std::shared_ptr<PassiveSkill> PassiveSkill::createForDetail(std::span<const base::Hash> detailIds, UnitBase* unit,
                                                            AttachPlaceType place, IconCtrl* iconCtrl) {
    auto skill = std::make_shared<PassiveSkill>();
    skill->sheetId_ = "fromDetail";
    skill->ownerUnit_ = unit;
    skill->attachPlace_ = place;
    skill->ProcessType = SkillInfoTypes::Begin;
    for (base::Hash id : detailIds) skill->addDetail(id, SkillTargetFlags::Self, true);
    skill->setIconCtrl(iconCtrl);
    return skill;
}

// The order matters: details and conditions are given the owner, the check for an automatic end
// reads place, timing, time and end conditions, and preloadEffects walks the finished details.
void PassiveSkill::setupSheetData(const Source& source) {
    const Table& table = *Singleton<Table>::Instance();
    const base::Hash id = source.id;
    hashSheetId_ = id;
    sheetId_ = table.getKeyFromHash(id).value_or("");
    ownerUnit_ = source.unit;
    attachPlace_ = source.place;
    ProcessType = SkillInfoTypes::Begin;
    // The table counts the timings from 1 to 4, while the enum uses bits: 3 becomes Attack, whose
    // value is 4. Numbers outside that range, such as 0 or 5, fall back to Battle.
    constexpr CheckTiming timings[] = {CheckTiming::Battle, CheckTiming::Always, CheckTiming::Attack,
                                       CheckTiming::Defense};
    const int timing = table.getCheckTiming(id);
    timing_ = timings[timing >= 1 && timing <= 4 ? timing - 1 : 0];
    // Only exactly -1 takes the row's time; a given 0 counts as a real time and wins over the row.
    activeTime_ = source.effectTime == -1 ? table.getEffectTime(id) : source.effectTime;
    activateLimit_ = table.getActivateLimit(id);
    TargetRange = table.getTargetRange(id);
    IsOverWriteEffectTime = table.getOverwriteEffectTime(id);
    oneShotSeId_ = table.getEffSeId(id);
    effOffset_ = toVector(table.getEffOffset(id));
    effScale_ = toVector(table.getEffScale(id));
    // A row without a scale reads as all zeros, which would shrink its effects to nothing.
    if (effScale_ == Vector3()) effScale_ = Vector3::one();

    // Flags go by the position in the row's list, and details past the end of the flags follow the
    // conditions: one flag of false with three details gives false, true, true.
    const auto flags = table.getTriggerSyncFlags(id);
    hasTriggerSyncFlags_ = flags.Count() > 0;
    const auto detailIds = table.getDetailList(id);
    for (int i = 0; i < detailIds.Count(); ++i)
        addDetail(detailIds[i], source.effectTarget, i < flags.Count() ? flags[i] : true);

    for (base::Hash trigger : table.getActivateTriggerList(id))
        if (trigger != base::Hash()) activateTrigger_.addCondition(trigger, ownerUnit_);
    for (base::Hash trigger : table.getDeactivateTriggerList(id))
        if (trigger != base::Hash()) deactivateTrigger_.addCondition(trigger, ownerUnit_);
    // Has to come after the row's own end conditions are in, because it counts them.
    if (isCheckTimingNextTimingDeactivate())
        deactivateTrigger_.addCondition(SkillTriggerType::SystemNextCheckDeactivate, 0, "", ownerUnit_);

    // The effect ids left empty here make the play methods return early. preloadEffects is skipped
    // as well, and with it the registering of nodes.
    if (attachPlace_ == AttachPlaceType::System) return; // these show nothing
    loopEffectId_ = table.getEffTemplate(id);
    oneShotEffectId_ = table.getEffOneShotTemplate(id);
    effectNodes_ = table.getEffNodes(id).toArray();
    oneShotNodeEffects_ = table.getOneshotNodeEffects(id).toArray();
    preloadEffects();
}

// Ids that are 0 or not in the table are dropped silently, so detailList_ can be shorter than the
// row's list. One detail that reaches other units is enough to make the whole skill one to be
// synced.
void PassiveSkill::addDetail(base::Hash id, uint8_t effectTarget, bool isTrgSync) {
    if (id == base::Hash() || !Singleton<SkilldetailTableAccessor>::Instance()->containsKeyHash(id)) return;
    detailList_.push_back(SkillDetail::create(this, id, effectTarget, isTrgSync));
    isSync_ |= detailList_.back()->IsSyncTarget();
}

// What is asked for at an attack or a hit, and has no end of its own, lasts until the next one.
bool PassiveSkill::isCheckTimingNextTimingDeactivate() const {
    // An attack skill with a time of 5 that may not be overwritten gives false and runs its 5
    // seconds. With a time of 0 or -1 it gives true, unless the row brings an end condition.
    // Special and Active skills whose time may be overwritten give true whatever their time is.
    if (timing_ != CheckTiming::Attack && timing_ != CheckTiming::Defense) return false;
    const bool isOfActive = attachPlace_ == AttachPlaceType::Special || attachPlace_ == AttachPlaceType::Active;
    if (isOfActive && IsOverWriteEffectTime) return true;
    return activeTime_ <= 0 && deactivateTrigger_.Count() == 0;
}

void PassiveSkill::preloadEffects() {
    loadEffectManager(loopEffectId_);
    loadEffectManager(oneShotEffectId_);
    for (const std::string& effect : oneShotNodeEffects_) loadEffectManager(effect);
    if (ownerUnit_) ownerUnit_->registryNode(effectNodes_);
    // A detail that inflicts a bad status names it in valueStr; the effect to load stands in that
    // status's own row.
    for (const auto& detail : detailList_) {
        const auto& effect = detail->Effect();
        if (effect.type == SkillDetailType::WreakBadStatusAdd ||
            effect.type == SkillDetailType::WreakBadStatusDamageRatioAdd)
            loadEffectManager(Singleton<BadstatusTableAccessor>::Instance()->getEffectId(
                UnitBadStatusCtrl::convertStatusIDToBadstatusId(effect.valueStr)));
    }
}

// Serves callers that have no skill yet, so it covers the row's own effects but not those of bad
// statuses in its details.
void PassiveSkill::loadEffect(base::Hash id) {
    if (id == base::Hash()) return;
    const Table& table = *Singleton<Table>::Instance();
    loadEffectManager(table.getEffTemplate(id));
    loadEffectManager(table.getEffOneShotTemplate(id));
    for (const std::string& effect : table.getOneshotNodeEffects(id)) loadEffectManager(effect);
}

void PassiveSkill::presetTriggers() {
    activateTrigger_.presetTriggers(ownerUnit_);
    deactivateTrigger_.presetTriggers(ownerUnit_);
}

// --- on and off

void PassiveSkill::checkActivate(CheckTiming callTiming, UnitBase* unit) {
    // The refusals that need no condition come first. NonCheck as the call's timing fits every
    // skill. With a limit of 2, counts 0 and 1 pass and 2 is refused until resetUsageConditions.
    if ((ownerUnit_ && !ownerUnit_->isAlive) || isActive_) return;
    if (callTiming != CheckTiming::NonCheck && callTiming != timing_) return;
    if (activateLimit_ != -1 && activateCount_ >= activateLimit_) return;
    if (!activateTrigger_.check(unit)) return;

    // Reported before the end is checked below: if that check breaks the skill at once, offActive
    // must find the entry to remove it, or the id would stay listed as active.
    if (ownerUnit_ && ownerUnit_->SkillCtrl())
        ownerUnit_->SkillCtrl()->OnSkillTrigger().onActive(hashSheetId_, uniqueSkillNumber_);
    isActive_ = true;
    // Must be cleared before checkDeactivate, which would otherwise measure the time left over
    // from the previous run.
    transitTime_ = 0;
    checkDeactivate(unit); // its end may have come already; it counts all the same
    // While the skill is on the two counts differ by one, and breakEffect makes them equal: the
    // first run gives 0 and 1, its end 1 and 1.
    prevActivateCount_ = activateCount_++;
    if (isActive_) playSwitchOn();
}

// One-shot effects and the sound need an avatar that is active in the scene. The icon, the loop
// effect, the score and the message to other players do not depend on it.
void PassiveSkill::playSwitchOn() {
    setHudIcon(true);
    const UnitAvatarCtrl* avatar = ownerUnit_ ? ownerUnit_->AvatarCtrl() : nullptr;
    if (avatar && avatar->getAvatarObj() && avatar->getAvatarObj()->isActive()) {
        playOneShotEffect();
        playOneShotNodeEffect();
        if (oneShotSeId_ != base::Hash()) Sound::Player::playSE(oneShotSeId_);
    }
    // The loop effect is not started here but handed to the visual effector, together with a share
    // in this skill.
    if (!loopEffectId_.empty() && ownerUnit_ && ownerUnit_->SkillCtrl())
        ownerUnit_->SkillCtrl()->VisualEffector().setVisibleEffectPassiveSkill(shared_from_this());
    if (auto* score = BattleScoreV2::Instance()) score->addSupportPoint(ownerUnit_, this);
    syncSkillDetails();
}

void PassiveSkill::checkDeactivate(UnitBase* unit) {
    if (!isActive_) return;
    // Repeated at each check, so an icon that had no control to go to at the start appears once
    // there is one. If it is already shown, the call returns at once.
    setHudIcon(true);
    if (checkActiveTimeLimit() || deactivateTrigger_.check(unit)) breakEffect();
}

// A time of 0 lasts until the first check after some time has passed.
bool PassiveSkill::checkActiveTimeLimit() const {
    // With a time of 5 the skill ends at the first check that finds 5 seconds or more passed; -1
    // never ends by time.
    return activeTime_ > -1 && transitTime_ >= activeTime_ && !(activeTime_ == 0 && transitTime_ == 0);
}

// Also called on skills that are off, where offActive finds no entry and the rest changes little.
// activateCount_ is kept, so a broken skill still has that use counted against its limit.
void PassiveSkill::breakEffect() {
    if (ownerUnit_ && ownerUnit_->SkillCtrl()) ownerUnit_->SkillCtrl()->OnSkillTrigger().offActive(uniqueSkillNumber_);
    isActive_ = false;
    prevActivateCount_ = activateCount_;
    for (const auto& detail : detailList_) detail->resetExecuteParam();
    intervalExecutor_.clear();
    stopEffect();
    setHudIcon(false);
}

// Either the end or the start is checked, not both: a skill that ends here can come on again at
// the next call at the earliest.
void PassiveSkill::checkActivateCondition(UnitBase* unit, CheckTiming timing) {
    if (isActive_)
        checkDeactivate(unit);
    else
        checkActivate(timing, unit);
    updateChangeStateFlag();
}

// Compares the state with that after the previous check. A skill that comes on and ends within one
// check reports no change, and a breakEffect from outside shows up at the next check.
void PassiveSkill::updateChangeStateFlag() {
    IsChangeState = prevActive_ != isActive_;
    prevActive_ = isActive_;
}

// Time is added after the check, so the frame that switches a skill on counts towards its time but
// cannot end it by time. A skill with a time of 0 comes on in one frame and, once some time has
// been added, ends at the next frame's check.
void PassiveSkill::update(UnitBase* unit, CheckTiming timing) {
    checkActivateCondition(unit, timing);
    if (isActive_) transitTime_ += Common::AppTime::DeltaTime();
    updateIntervalExecutor(unit);
    updateEffectPosition();
}

// Time runs on here even after the skill has ended, which does no harm, as checkActivate starts it
// from 0 again.
void PassiveSkill::updateDeactivate(UnitBase* unit) {
    checkDeactivate(unit);
    transitTime_ += Common::AppTime::DeltaTime();
    updateChangeStateFlag();
    updateIntervalExecutor(unit);
    updateEffectPosition();
}

void PassiveSkill::updateIntervalExecutor(UnitBase* unit) {
    // Goes by index and reads the size anew each round, because breakEffect clears the list from
    // inside an executor's update. The copied pointer keeps that executor alive until its update
    // returns.
    for (size_t i = 0; i < intervalExecutor_.size(); ++i) {
        const auto executor = intervalExecutor_[i]; // what it does can end this skill
        executor->update(unit);
    }
}

// A spared skill keeps its state and its use count. For the others prevActive_ is cleared as well,
// so the next check does not report the reset as a change, and the limit starts afresh.
void PassiveSkill::onRetryReset(CheckTiming spared) {
    if (spared != CheckTiming::NonCheck && spared == timing_) return;
    breakEffect();
    prevActive_ = false;
    resetUsageConditions();
}

// Unlike onRetryReset, this keeps the use count, and the next check reports the switch.
void PassiveSkill::designateTimingBreakEffectTiming(CheckTiming spared) {
    if (spared == CheckTiming::NonCheck || spared != timing_) breakEffect();
}

// Works on a running skill too, whose passed time is kept: a new time of 3 after 4 seconds ends it
// at the next check. Anything below -1 becomes -1, without an end.
void PassiveSkill::setActiveSkillTime(float seconds) {
    if (IsOverWriteEffectTime) activeTime_ = std::max(-1.f, seconds);
}

bool PassiveSkill::isNotActivateMySelf() const {
    return attachPlace_ == AttachPlaceType::None || attachPlace_ == AttachPlaceType::System ||
           attachPlace_ == AttachPlaceType::FrontierBuff || attachPlace_ == AttachPlaceType::StageBuff;
}

// --- its details

void PassiveSkill::registardActiveDitaile(Details& details) {
    if (!isActive_) return;
    // Each entry points at the detail but shares ownership of the skill, so it stays valid even if
    // the skill's holder lets go. It does not hold the single detail, so a list has to be gathered
    // anew after resetupTriggerSync has erased some.
    for (const auto& detail : detailList_) details.emplace_back(shared_from_this(), detail.get());
    for (const auto& executor : intervalExecutor_) executor->setEnableApply(true);
}

// Null is dropped here, so the update loop can call each entry without asking. Entries stay until
// breakEffect.
void PassiveSkill::registerIntervalExecutor(std::shared_ptr<SkillRegularIntervalExecutor> executor) {
    if (executor) intervalExecutor_.push_back(std::move(executor));
}

bool PassiveSkill::isAnyExecutedDetails() const {
    return std::ranges::any_of(detailList_, [](const auto& detail) { return detail->isExecuted(); });
}

// Joins the bits of the details: 1 and 4 give 5, and no details give 0.
uint8_t PassiveSkill::targetFlag() const {
    uint8_t flags = 0;
    for (const auto& detail : detailList_) flags |= detail->TargetFlag();
    return flags;
}

// Asks the details themselves, unlike isSync_, which setSync can override.
bool PassiveSkill::IsAllRange() const {
    return std::ranges::any_of(detailList_, [](const auto& detail) { return detail->IsSyncTarget(); });
}

// --- seen and heard

void PassiveSkill::setIconCtrl(IconCtrl* iconCtrl) {
    iconCtrl_ = iconCtrl;
    // Marked as hidden, so that a later setHudIcon(true) with a new control shows the icon again.
    if (!iconCtrl) isIconVisible_ = false;
}

// The current player's icons go to the battle display, those of others to the control given for
// them. Showing without a control leaves the flag unset so that a later call tries again, while
// hiding is passed on even without one.
void PassiveSkill::setHudIcon(bool isVisible) {
    if (!IsValidIconVisible || isVisible == isIconVisible_) return;
    auto* display = BattleUI::BattleUICtrl::Instance();
    const bool isCurrent = display && ownerUnit_ && ownerUnit_->isCurrentPlayer();
    IconCtrl* icons = isCurrent ? display->StatusCtrl() : iconCtrl_;
    if (isVisible && !icons) return;
    isIconVisible_ = isVisible;
    for (const auto& detail : detailList_) detail->setHudIcon(icons, isVisible);
}

// No unit counts as reserve, so callers may use the pointer once this returns false.
static bool isReserve(const UnitBase* unit) { return !unit || (unit->MainCtrl() && unit->MainCtrl()->Reserve); }

void PassiveSkill::playOneShotEffect() {
    if (oneShotEffectId_.empty() || isReserve(ownerUnit_) || !EffectManager::Instance()) return;
    EffectManager::Instance()->playOneShot(oneShotEffectId_, ownerUnit_->transform(), effOffset_, {}, effScale_);
}

void PassiveSkill::playOneShotNodeEffect() {
    if (isReserve(ownerUnit_) || !EffectManager::Instance()) return;
    // Nodes and effects belong together by position, up to the shorter list: with three nodes and
    // two effects the third node gets none. An empty name on either side skips that pair.
    for (size_t i = 0; i < std::min(effectNodes_.size(), oneShotNodeEffects_.size()); ++i)
        if (!effectNodes_[i].empty() && !oneShotNodeEffects_[i].empty())
            EffectManager::Instance()->playOneShot(oneShotNodeEffects_[i], ownerUnit_->getCacheNode(effectNodes_[i]),
                                                   {}, {}, Vector3::one());
}

// The offset is added before the conversion to local space, so it does not turn with the unit.
// Callers must have checked the owner.
Vector3 PassiveSkill::getEffectOffsetPosition() const {
    return ownerUnit_->transform()->pointToLocal(ownerUnit_->getCenter() + effOffset_);
}

void PassiveSkill::playEffect() {
    // A body that exists is kept, so repeated calls do not stack effects; stopEffect has to clear
    // it before a new one can be made.
    if (loopEffectBody_ || loopEffectId_.empty() || !ownerUnit_ || !EffectManager::Instance()) return;
    loopEffectBody_ = EffectManager::Instance()->create(loopEffectId_, ownerUnit_->transform(),
                                                        getEffectOffsetPosition(), {}, effScale_);
    if (loopEffectBody_) loopEffectBody_->play();
}

void PassiveSkill::updateEffectPosition() {
    if (loopEffectBody_ && ownerUnit_)
        loopEffectBody_->LocalPosition(loopEffectBody_->InitLocalPosition() + getEffectOffsetPosition());
}

void PassiveSkill::stopEffect() {
    if (loopEffectBody_) loopEffectBody_->stop();
    loopEffectBody_ = nullptr;
}

// --- other players

bool PassiveSkill::IsSync() const {
    // A true result also promises an owner, which syncSkillDetails and getInnerRangeObjIds rely
    // on.
    if (!isSync_ || !ownerUnit_) return false;
    const UnitMainCtrl* main = ownerUnit_->MainCtrl();
    return (main && (main->Supporter || main->Reserve)) || ownerUnit_->isCurrentPlayer();
}

void PassiveSkill::syncSkillDetails() {
    if (!IsSync() || !ownerUnit_->SkillCtrl() || !Synchronizer2::Instance()) return;
    // Has to run before the packet is filled, because it can set the SetTarget bit in ProcessType,
    // which goes out as `info`.
    const std::array<ObjId, 4> targets = getInnerRangeObjIds();
    ownerUnit_->SkillCtrl()->sendPassiveSkill({.uid = ownerUnit_->objId,
                                               .targetId0 = targets[0],
                                               .targetId1 = targets[1],
                                               .targetId2 = targets[2],
                                               .targetId3 = targets[3],
                                               .param = sheetId_,
                                               .effTime = activeTime_,
                                               .info = ProcessType,
                                               .target = targetFlag()});
}

// Slots follow the player list, not the distance. If the owner is first, the second player 8 away
// and the third 12 away, a range of 10 fills only targets[1]; the other slots keep their generated
// ids. A distance of exactly the range is inside.
std::array<ObjId, 4> PassiveSkill::getInnerRangeObjIds() {
    if (TargetRange == -1) return UnitSkillCtrl::emptySyncObjIdTargets();
    std::array<ObjId, 4> targets;
    for (ObjId& target : targets) target = ObjId::generateObjId(ObjId::ManagedType::Default);
    // Set as soon as the range is limited, even if nobody turns out to be within it.
    ProcessType |= SkillInfoTypes::SetTarget;
    const UnitManager::Units players =
        UnitManager::Instance() ? UnitManager::Instance()->getPlayerList() : UnitManager::Units();
    if (players.size() < 2) return targets;
    for (size_t i = 0; i < std::min(players.size(), targets.size()); ++i) {
        const UnitBase* player = players[i];
        if (!player || player == ownerUnit_ || isReserve(player)) continue;
        const Vector3 way = player->transform()->position() - ownerUnit_->transform()->position();
        if (way.lengthSquared() <= TargetRange * TargetRange) targets[i] = player->objId;
    }
    return targets;
}

// Say A reaches others and follows the conditions, B reaches others without following them, and C
// concerns only the owner. If the conditions hold, A and B stay with the triggers. If not, only B
// stays, and since nothing left follows the conditions, both triggers are emptied. Rows without
// flags, skills whose details all follow, and dead owners are left alone.
void PassiveSkill::resetupTriggerSync(UnitBase* unit) {
    auto follows = [](const auto& detail) { return detail->IsTriggerSync; };
    if (!hasTriggerSyncFlags_ || std::ranges::all_of(detailList_, follows)) return;
    if (ownerUnit_ && !ownerUnit_->isAlive) return;
    // Asked once before erasing, so all details are judged by the same answer.
    const bool isHeld = activateTrigger_.check(unit);
    std::erase_if(detailList_,
                  [&](const auto& detail) { return !detail->IsSyncTarget() || (detail->IsTriggerSync && !isHeld); });
    if (detailList_.empty() || std::ranges::any_of(detailList_, follows)) return;
    activateTrigger_.clearTriggers();
    deactivateTrigger_.clearTriggers();
}

}
