/*
 * Gathers what hits do toward each ailment, lets an ailment break out when its value reaches a
 * threshold, and runs it until it ends. onDamage adds to wreakValueList_; update then turns full
 * values into entries of activeBadStatusList_, lets the others ebb, steps the running ailments and
 * ends the finished ones. Outbreaks decided here are sent to other players, whose receive methods
 * enter the same activateBadStatus with isSyncExecute set. blow_ carries the last blow from hit or
 * packet to the outbreak. Ailments end through end() or reset(), which take them off the list
 * before telling them.
 */
#include "battle/skills/UnitBadStatusCtrl.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/BattleLogManager.h"
#include "battle/UnitVoiceManager.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/EnemyParams.h"
#include "battle/skills/ActionRestrict.h"
#include "battle/skills/AdditionalTime.h"
#include "battle/skills/ApplySkill.h"
#include "battle/skills/BlowOut.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SlipDamage.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/EnemyBadStatusPacket.h"
#include "battle/sync/PlayerBadStatusPacket.h"
#include "battle/sync/SynchronizedObject2.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "tables/skills/BadstatusTableAccessor.h"
#include "tables/skills/BadstatuswreakTableAccessor.h"

COMPONENT(UnitBadStatusCtrl)

static BadstatusTableAccessor& rows() { return *Singleton<BadstatusTableAccessor>::Instance(); }

UnitBadStatusCtrl::UnitBadStatusCtrl() = default;
UnitBadStatusCtrl::~UnitBadStatusCtrl() = default;

void UnitBadStatusCtrl::loaded() { parentUnit_ = get<UnitBase>(); }
void UnitBadStatusCtrl::started() {
    BattleDefines* defines = Battle::Instance() ? Battle::Instance()->Defines() : nullptr;
    if (!defines) return;
    defaultActivateThreshold_ = defines->getValue("badStatusActivateThreshold");
    badstatusSkillReset_ = defines->getValue("badStatusSkillReset") != 0;
}
void UnitBadStatusCtrl::destroyed() {
    // Must come before the unit is let go, because each ailment is handed the unit when it is
    // reset and removed.
    reset();
    parentUnit_ = nullptr;
}

// --- hits fill the values

void UnitBadStatusCtrl::onDamage(BulletBase* bullet, const AdditionalInfo& additionalInfo) {
    const bool isOnline = Battle::isOnline();
    // Online, a unit marked Receiver gathers nothing from hits; its ailments begin through
    // receiveBadStatus instead.
    if (!bullet || (isOnline && parentUnit_->MainCtrl() && parentUnit_->MainCtrl()->Receiver)) return;
    // Only the table's values are scaled by the link ratio. With 20 from the table at a link ratio
    // of 0.5, 5 added flat and 10 added at a damage ratio of 0.3, the sum is 10 + 5 + 3 = 18.
    WreakList list = createWreakList(bullet->BadStatusWreak(), additionalInfo.linkDamageRatio);
    addSkillWreakValue(list, bullet->BadstatusWreakListAdd(), 1);
    addSkillWreakValue(list, bullet->BadstatusWreakListDamageRatioAdd(), bullet->getDamageRatio());

    const auto* part = dynamic_cast<UnitBase*>(additionalInfo.hrObj); // of a larger enemy, with resistances of its own
    const EnemyParams* enemy = part && part->EnemyBase() ? part->EnemyBase()->enemyParams() : nullptr;
    // The part's own parameters count only if its link type says so; otherwise the resistances are
    // those of the unit itself.
    const bool isOwn = part && EnemyLinkTypeHelepr::isGetBattleParamFromChild(enemy ? enemy->link : EnemyLinkType{});
    calcWreakValue(list, (isOwn ? part : parentUnit_)->getBattleParam(), *bullet);
}

UnitBadStatusCtrl::WreakList UnitBadStatusCtrl::createWreakList(const std::string& wreakId, float valueRatio) {
    WreakList list;
    const auto wreaks = Singleton<BadstatuswreakTableAccessor>::Instance();
    const auto ids = wreaks->getStatusIds(wreakId);
    const auto values = wreaks->getValues(wreakId);
    // Ids and values are paired by place. An id named twice adds up, and one without a value
    // counts 0: ids a, b, a with values 10, 5 give a 10 and b 5.
    for (int i = 0; i < ids.Count(); ++i) list[ids[i]] += (i < values.Count() ? values[i] : 0) * valueRatio;
    return list;
}

void UnitBadStatusCtrl::addSkillWreakValue(WreakList& list, const WreakList& skillList, float damageRatio) {
    for (const auto& [id, value] : skillList) list[id] += value * damageRatio;
}

void UnitBadStatusCtrl::calcWreakValue(const WreakList& list, const UnitBattleParam* resisting, BulletBase& bullet) {
    for (const auto& [id, value] : list) {
        // Hits add nothing toward an ailment that is already active.
        if (isActiveBadStatus(id)) continue;
        const float decayed = value * bullet.calcDecayBadstatusRatio();
        const int kind = getCategoryTypeValueFromStatusId(id);
        // Resistance from skills comes from this unit even when a part was hit; only the one added
        // below may be the part's.
        float resist = getSkillResistValue(kind);
        if (resisting)
            if (const auto found = resisting->badStatusResistList.find(kind);
                found != resisting->badStatusResistList.end())
                resist += found->second;
        // Both resistances are summed before they are applied: 20 decayed by 0.5 is 10, and with
        // resistances of 0.2 and 0.1 it leaves 7. From a sum of 1 upward nothing is left, and the
        // limit at 0 keeps a hit from lowering the value.
        addWreakValue(id, std::max(0.f, decayed - decayed * resist));
        const auto param = getBadStatusParam(id);
        // The outbreak comes in a later update, when the bullet is no longer at hand, so its blow
        // is kept here. There is one blow for the whole unit, and the latest hit replaces it.
        if (param && param->category == 0 && param->blowOut)
            blow_ = {bullet.getBlowOutTime(), bullet.getBlowOutForce(), blowDirection(bullet)};
    }
}

// Enemies are never pushed: they fly away from whoever struck them.
engine::Vector3 UnitBadStatusCtrl::blowDirection(const BulletBase& bullet) const {
    const engine::Vector3 pushed = parentUnit_->getKnockBackVector();
    const UnitBase* owner = bullet.getOwnerUnit();
    if (pushed != engine::Vector3() || !owner) return pushed;
    engine::Vector3 away = parentUnit_->getCenter() - owner->getCenter();
    // The flight direction is level, however much higher or lower the striker stands.
    away.y = 0;
    return away.normalized();
}

// While she can't fall ill, the value stays just below.
void UnitBadStatusCtrl::addWreakValue(const std::string& statusId, float value) {
    if (value == 0) return;
    float& sum = wreakValueList_[statusId] += value;
    const float threshold = getActivateThreshold(statusId);
    // With a threshold of 100, 95 and a hit of 10 make 105, which is cut to 99.99. Nothing breaks
    // out now, but the next hit after the lock can tip it over.
    if (sum >= threshold && activateLockedValue(statusId)) sum = threshold - 0.01f;
}
float UnitBadStatusCtrl::getWreakValue(const std::string& statusId) const {
    const float* value = wreakValueList_.find(statusId);
    return value ? *value : 0;
}

bool UnitBadStatusCtrl::activateLockedValue(const std::string& statusId) const {
    // A special attack locks every ailment, super armour only those of category 0.
    if (parentUnit_->SkillCtrl() && parentUnit_->SkillCtrl()->IsExecSpSkill()) return true;
    const auto param = getBadStatusParam(statusId);
    return param && param->category == 0 && parentUnit_->MainCtrl() && parentUnit_->MainCtrl()->isSuperArmor();
}

float UnitBadStatusCtrl::getActivateThreshold(const std::string& statusId) const {
    const auto raised = activateThresholdList_.find(statusId);
    return raised == activateThresholdList_.end() ? defaultActivateThreshold_ : raised->second;
}
void UnitBadStatusCtrl::addActivateThreshold(const std::string& statusId) {
    const float threshold = getActivateThreshold(statusId);
    const auto param = getBadStatusParam(statusId);
    // Grows from the threshold already raised, not from the default: 100 with a ratio of 0.5
    // becomes 150, then 225. Without a row it stays the same. reset() doesn't clear this list.
    activateThresholdList_[statusId] = threshold + threshold * (param ? param->addThresholdRatio : 0);
}

float UnitBadStatusCtrl::getSkillResistValue(int categoryType) const {
    const UnitBattleParam* params = parentUnit_->getBattleParam();
    const float* resist = params ? params->buffParams->badStatusResistList.find(categoryType) : nullptr;
    return resist ? *resist : 0;
}

// --- each frame

void UnitBadStatusCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}

void UnitBadStatusCtrl::update() {
    if (!isEnabled() || !parentUnit_) return;
    // Runs before the check of EnableUpdate, so the effects still follow the unit's visibility
    // while the ailments stand still.
    for (const auto& [id, status] : activeBadStatusList_) status->updateLoopEffectVisible(parentUnit_);
    if (!EnableUpdate) return;
    updateActivate();
    updateBadStatus();
}

void UnitBadStatusCtrl::updateActivate() {
    if (wreakValueList_.empty()) return;
    const bool isSpecial = parentUnit_->SkillCtrl() && parentUnit_->SkillCtrl()->IsExecSpSkillFast();
    due_.clear();
    ebbing_.clear();
    // The ids are copied into two lists first, so that the walk over the values is over before
    // outbreaks begin to change things. During a special attack even full values land among the
    // ebbing ones.
    for (const auto& [id, value] : wreakValueList_)
        (value >= getActivateThreshold(id) && !isSpecial ? due_ : ebbing_).push_back(id);

    bool hasBrokenOut = false;
    // A refused outbreak, such as one under super armour, keeps its full value and is tried again
    // in the next update.
    for (const std::string& id : due_)
        if (activateBadStatus(id, false)) {
            wreakValueList_[id] = 0;
            hasBrokenOut = true;
        }
    for (const std::string& id : ebbing_) {
        float& value = wreakValueList_[id];
        const float threshold = getActivateThreshold(id);
        // decRatio is the share of the threshold lost per second: at 0.1 and a threshold of 100 a
        // frame of 0.02 seconds takes away 0.2. A raised threshold therefore ebbs faster.
        if (const auto param = getBadStatusParam(id); param && param->decRatio > 0)
            value = std::max(0.f, value - param->decRatio * threshold * Common::AppTime::DeltaTime());
        // Holds down values that were full before the special attack began: 105 at a threshold of
        // 100 becomes 99, so it takes another hit to break out afterwards.
        if (isSpecial) value = std::min(value, threshold - 1);
    }
    if (hasBrokenOut && UnitVoiceManager::Instance()) UnitVoiceManager::Instance()->receiceBadStatus(parentUnit_);
}

// What an ailment does can end it and all others.
void UnitBadStatusCtrl::updateBadStatus() {
    // updateActivate is done with this list by now, so it serves again for the ids of the running
    // ailments.
    due_.clear();
    for (const auto& [id, status] : activeBadStatusList_) due_.push_back(id);
    for (const std::string& id : due_) {
        const auto* found = activeBadStatusList_.find(id);
        if (!found) continue;
        // The copied pointer keeps the ailment alive through its own update, even if that takes it
        // off the list.
        const std::shared_ptr<BadStatusBase> status = *found;
        status->update(parentUnit_);
        if (!status->isActive()) end(id);
    }
}

void UnitBadStatusCtrl::end(const std::string& statusId) {
    const auto* found = activeBadStatusList_.find(statusId);
    if (!found) return;
    const std::shared_ptr<BadStatusBase> status = *found;
    // Taken off first, so that code called by reset and remove no longer finds the ailment and
    // can't end it twice.
    activeBadStatusList_.erase(statusId);
    status->reset(parentUnit_);
    status->remove(parentUnit_);
}

// --- ailments break out

bool UnitBadStatusCtrl::activateBadStatus(const std::string& statusId, bool isSyncExecute) {
    const auto param = getBadStatusParam(statusId);
    if (isActiveBadStatus(statusId) || !param) return false;
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    // Not asked for an ailment from a packet: the sender has already passed this check before
    // sending.
    if (param->category == 0 && !isSyncExecute && main && main->isSuperArmor()) return false;

    bool isBlocked = false; // of one kind the stronger one stays
    std::vector<std::string> weaker;
    for (const auto& [id, status] : activeBadStatusList_)
        if (status->checkCategory(*param))
            status->checkPriority(*param) ? weaker.push_back(id) : void(isBlocked = true);
    // Ended only after the loop, since end() erases from the list being walked. The weaker ones go
    // even if another ailment blocks the new one.
    for (const std::string& id : weaker) end(id);
    // True although nothing begins, so that updateActivate empties the value and it has to fill
    // anew instead of trying every frame.
    if (isBlocked) return true;

    // A copy gives the setup and the packet the same blow, whatever happens to blow_ in between.
    const ExParam blow = blow_;
    setupBadStatus(*param, blow);
    // An ailment that came from a packet isn't sent on, or the players would keep echoing it to
    // each other.
    if (!isSyncExecute) requestBadStatus(*param, blow);
    addActivateThreshold(statusId);
    return true;
}

void UnitBadStatusCtrl::forceActivateBadStatus(const std::string& statusId, const ExParam& exParam) {
    // Goes past threshold, super armour and priority, and neither tells other players nor raises
    // the threshold.
    if (const auto param = getBadStatusParam(statusId)) setupBadStatus(*param, exParam);
}

bool UnitBadStatusCtrl::setupBadStatus(const BadStatusParam& param, const ExParam& exParam) {
    // The ailment is on the list before its setup runs, so code called from there already finds
    // it. BlowOut keeps the same order by hand, because its setup also takes the blow.
    auto begin = [&](auto status) {
        activeBadStatusList_.add(param.statusId, status);
        status->setup(parentUnit_, param, statusIconCtrl_);
        return status;
    };
    switch (param.category) {
    case 0:
        if (param.blowOut) {
            const auto blow = std::make_shared<BlowOut>();
            activeBadStatusList_.add(param.statusId, blow);
            blow->setup(parentUnit_, param, exParam, statusIconCtrl_);
        } else {
            begin(std::make_shared<ActionRestrict>());
        }
        if (parentUnit_->AvatarCtrl() && !param.motionId.empty())
            parentUnit_->AvatarCtrl()->requestAnim({.id = param.motionId, .force = true});
        break;
    case 1: begin(std::make_shared<SlipDamage>()); break;
    case 2: {
        const auto status = begin(std::make_shared<ApplySkill>());
        // The number ties the ailment to the skill it added. Without a skill id or a SkillCtrl the
        // ailment still runs, but brings no buff.
        if (parentUnit_->SkillCtrl() && !param.skillId.empty())
            status->BuffUniqueNumber = parentUnit_->SkillCtrl()->addSystemSkill(param.skillId, param.time, false);
        break;
    }
    case 3: { // makes others longer. Without any, nothing has happened
        // This category reads two columns in its own way: damage holds the combined category and
        // type to lengthen, damageInterval the time to add.
        const auto [category, type] = divideBadstatusCategoryType(base::toInteger<int>(param.damage));
        if (!addTimeActivateBadstatus(category, type, param.damageInterval)) return false;
        begin(std::make_shared<AdditionalTime>());
        break;
    }
    }
    takeOnBattleLog(param);
    return true;
}

bool UnitBadStatusCtrl::addTimeActivateBadstatus(int category, int type, float time) {
    // Ailments that lengthen others can't be lengthened themselves, and a time of 0 counts as
    // having found none.
    if (category == 3 || time == 0) return false;
    bool found = false;
    for (const auto& [id, status] : activeBadStatusList_) {
        if (!status->isActive() || !status->checkCategoryAndType(category, type)) continue;
        status->setAdditionalTime(time);
        found = true;
    }
    return found;
}

void UnitBadStatusCtrl::takeOnBattleLog(const BadStatusParam& param) {
    const UnitMainCtrl* main = parentUnit_->MainCtrl();
    BattleLogManager* logs = Battle::Instance() ? Battle::Instance()->LogMan() : nullptr;
    if (main && logs) logs->PlayerLog().addTakeBadCondition(parentUnit_->objId.PlayerSlot(), main->Supporter, param.id);
}

// --- other players

void UnitBadStatusCtrl::requestBadStatus(const BadStatusParam& param, const ExParam& exParam) {
    // A unit with a SynchronizedObject2 sends its blow along. The enemy packet has none, so the
    // receiving side uses the blow it noted last itself.
    if (auto* synchronized = get<SynchronizedObject2>())
        synchronized->requestBadStatus(param.statusId, exParam.blowForce, exParam.blowTime, exParam.blowVector);
    else if (Synchronizer2::Instance())
        Synchronizer2::Instance()->requestEnemyBadStatus(
            {.sheetId = rows().getHashFromKey(param.id), .target = parentUnit_->objId});
}
void UnitBadStatusCtrl::receiveBadStatus(const Common::Network::PlayerBadStatusPacket& packet) {
    // Set first, because activateBadStatus takes the blow from here.
    blow_ = {packet.blowTime, packet.blowForce, packet.blowVector};
    activateBadStatus(packet.statusId, true);
}
void UnitBadStatusCtrl::receiveEnemyBadStatus(const Common::Network::EnemyBadStatusPacket& packet) {
    if (packet.sheetId == base::Hash()) return;
    if (const std::string statusId = rows().getStatusId(packet.sheetId); !statusId.empty())
        activateBadStatus(statusId, true);
}

// --- and pass

void UnitBadStatusCtrl::reset() {
    wreakValueList_.clear();
    // The list is swapped for an empty one before the ailments are told, so that nothing they call
    // can change the list being walked.
    const auto ended = std::exchange(activeBadStatusList_, {});
    for (const auto& [id, status] : ended) {
        status->reset(parentUnit_);
        status->remove(parentUnit_);
    }
}
void UnitBadStatusCtrl::resetBadStatus(const std::string& statusId) {
    resetActiveBadStatus(statusId);
    resetWreakValue(statusId);
}
// The copy lets the id outlive the entry that end() erases, even if the caller passed a reference
// into that entry.
void UnitBadStatusCtrl::resetActiveBadStatus(const std::string& statusId) { end(std::string(statusId)); }
void UnitBadStatusCtrl::resetWreakValue(const std::string& statusId) {
    if (float* value = wreakValueList_.find(statusId)) *value = 0;
}

std::vector<std::string> UnitBadStatusCtrl::idsOf(const auto& list, int category, int type) const {
    std::vector<std::string> ids;
    const int kind = combineBadstatusCategoryType(category, type);
    // Reads only the keys, so it serves the values as well as the ailments, and returns copies so
    // that callers may erase while they walk them. An invalid pair matches nothing, not even ids
    // whose own kind is invalid.
    for (const auto& [id, each] : list)
        if (kind != INVALID_CATEGORY_TYPE && getCategoryTypeValueFromStatusId(id) == kind) ids.push_back(id);
    return ids;
}
void UnitBadStatusCtrl::resetActiveBadStatus(int category, int type) {
    for (const std::string& id : idsOf(activeBadStatusList_, category, type)) end(id);
}
void UnitBadStatusCtrl::resetWreakValue(int category, int type) {
    for (const std::string& id : idsOf(wreakValueList_, category, type)) resetWreakValue(id);
}

bool UnitBadStatusCtrl::isActiveCategory(int category) const {
    return std::ranges::any_of(activeBadStatusList_, [&](const auto& entry) {
        // An entry may have run out and still be listed until updateBadStatus ends it, so being on
        // the list isn't enough.
        return entry.second->getCategory() == category && entry.second->isActive();
    });
}
bool UnitBadStatusCtrl::isActiveActionRestrict() const { return isActiveCategory(0); }
bool UnitBadStatusCtrl::isActiveActionRestrictDetailed() const {
    // Also counts a value that has reached its threshold but waits for the next update to break
    // out.
    return isActiveActionRestrict() || std::ranges::any_of(wreakValueList_, [&](const auto& entry) {
               const auto param = getBadStatusParam(entry.first);
               return param && param->category == 0 && entry.second >= getActivateThreshold(entry.first);
           });
}
BadStatusBase* UnitBadStatusCtrl::getActiveBadStatus(const std::string& statusId) const {
    const auto* status = activeBadStatusList_.find(statusId);
    // The list keeps ownership, so the pointer is good only until the ailment ends. One that has
    // run out but is still listed gives null.
    return status && (*status)->isActive() ? status->get() : nullptr;
}
float UnitBadStatusCtrl::getActiveBadStatusTime(const std::string& statusId) const {
    const BadStatusBase* status = getActiveBadStatus(statusId);
    return status ? status->Time() : 0;
}

// --- seen

void UnitBadStatusCtrl::setIconCtrl(IconCtrl* iconCtrl) {
    statusIconCtrl_ = iconCtrl;
    for (const auto& [id, status] : activeBadStatusList_) {
        // The icon goes before the control is changed, while the ailment still has the one that
        // shows it.
        status->removeIcon();
        status->setIconCtrl(iconCtrl);
        status->activeIcon(parentUnit_, false);
    }
}
void UnitBadStatusCtrl::onCurrentUnitReserve() {
    // Only the signs of the ailments go; the ailments stay on the list, and onReserveUnitEnter
    // shows them again.
    for (const auto& [id, status] : activeBadStatusList_) {
        status->removeIcon();
        status->loopEffectActive(false, parentUnit_);
    }
}
void UnitBadStatusCtrl::onReserveUnitEnter() {
    for (const auto& [id, status] : activeBadStatusList_) {
        status->activeIcon(parentUnit_, true);
        status->loopEffectActive(true, parentUnit_);
    }
}
