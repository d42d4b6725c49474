// A character's weapons, equipment, trails and glow.
#include "avatar/AttachmentParts.h"
#include "avatar/MirelAvatarProvider.h"
#include "avatar/SpPartsSyncAnimController.h"
#include "battle/cameras/CutType.h"
#include "battle/cameras/UnitShiningCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitTransAmCtrl.h"
#include "battle/skills/JustCounts.h"
#include "battle/units/UnitBase.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/TrailRenderer.h"

using Done = engine::Stream<engine::Unit>;

void UnitAvatarCtrl::collectNodes() {
    // Searches the figure itself, so avatarObj_ must be set before this is called.
    auto find = [&](const std::string& name) { return avatarObj_->findDeep(name); };
    auto enter = [&](EquipType type, const char* name) {
        // A figure without such a node gets no entry, and later calls for that type do nothing.
        if (engine::Object* node = find(name)) equipList_[type] = node->transform();
    };
    enter(EquipType::WeaponL, "wep_L");
    enter(EquipType::WeaponR, "wep_R");
    enter(EquipType::Arm, "arm_unit_root");
    enter(EquipType::Leg, "leg_unit_root");
    // Builds the names "@ver_01" to "@ver_06" for Normal and "@ver_11" to "@ver_16" for the other
    // type. Gaps in the numbers are allowed.
    for (auto type : {VernierTrailType::Normal, VernierTrailType::ExcludeStageResult})
        for (int number = 1; number <= 6; number++)
            if (engine::Object* node = find("@ver_" + std::to_string(int(type)) + std::to_string(number)))
                vernierNodeList_[type].push_back(node);
}

// --- weapons

void UnitAvatarCtrl::changeWeaponMode(WeaponMode weaponMode, bool initialize) {
    // The exchange gives back the old mode, so the sound plays on a real change and not when the
    // same mode is set again or a new figure is prepared.
    if (std::exchange(weaponMode_, weaponMode) != weaponMode && !initialize)
        parentUnit_->playSE("se_weapon_change_01", true);
    // Applied even when the mode is the same, which brings models back in line that were switched
    // one by one.
    setActiveLongWeapon(weaponMode == WeaponMode::Long);
    setActiveShortWeapon(weaponMode == WeaponMode::Short);
    setActiveSpComboWeapon(weaponMode == WeaponMode::SpCombo || weaponMode == WeaponMode::SpAltShot);
}
void UnitAvatarCtrl::setActiveLongWeapon(bool active) {
    if (provider_)
        for (const auto& weapon : provider_->getLongWeapon()) weapon->setActive(active);
}
void UnitAvatarCtrl::setActiveShortWeapon(bool active) {
    if (provider_)
        for (const auto& weapon : provider_->getShortWeapon()) weapon->setActive(active);
}
void UnitAvatarCtrl::setActiveSpComboWeapon(bool active) {
    if (provider_)
        for (const auto& parts : provider_->getAllSPCombo())
            parts->setActive(Common::Avatar::SPComboObject::TargetMode::All, true, active);
}
void UnitAvatarCtrl::setActiveSpComboParts(bool active) {
    if (provider_)
        for (const auto& parts : provider_->getAllSPCombo())
            parts->setActive(Common::Avatar::SPComboObject::TargetMode::All, false, active);
}
void UnitAvatarCtrl::setActiveSpComboAll(bool active) {
    if (provider_)
        for (const auto& parts : provider_->getAllSPCombo()) parts->setActiveAll(active);
}

void UnitAvatarCtrl::weaponOpenRequest() {
    weaponOpen_ = true;
    // Opening again within the delay cancels the pending close, so the weapon doesn't shut between
    // two quick attacks.
    weaponCloseRequest_ = false;
}
void UnitAvatarCtrl::weaponCloseRequest() {
    constexpr float WeaponCloseDelayTime = 0.5f;
    weaponCloseRequest_ = true;
    // Each call starts the half second anew, so a close that is asked for in every frame doesn't
    // come about until the asking stops.
    weaponCloseDelay_ = WeaponCloseDelayTime;
}
void UnitAvatarCtrl::updateWeaponAnim() {
    // A close request without an open weapon just waits and its delay doesn't count; the next
    // weaponOpenRequest() drops it.
    if (!weaponOpen_ || !weaponCloseRequest_) return;
    weaponCloseDelay_ -= Common::AppTime::DeltaTime();
    // Both flags fall together, so the next close needs a new opening first.
    if (weaponCloseDelay_ <= 0) weaponOpen_ = weaponCloseRequest_ = false;
}

// --- equipment

void UnitAvatarCtrl::setActiveEquipNode(EquipType type, bool active) {
    auto found = equipList_.find(type);
    // Both checks are needed: the figure may lack the node, or the stored reference may be empty.
    if (found != equipList_.end() && found->second) found->second->object()->setActive(active);
}
void UnitAvatarCtrl::setActiveEquipNodes(bool active) {
    // Just the two weapons; arm and leg equipment stays visible during a skill motion.
    setActiveEquipNode(EquipType::WeaponL, active);
    setActiveEquipNode(EquipType::WeaponR, active);
}
void UnitAvatarCtrl::setEquipScale(EquipType type, float scale) {
    auto found = equipList_.find(type);
    if (found != equipList_.end() && found->second) found->second->setLocalScale(engine::Vector3::one() * scale);
}
void UnitAvatarCtrl::setEquipScale(float scale) {
    // Reaches the nodes that collectNodes() found, weapons as well as arm and leg.
    for (const auto& [type, node] : equipList_) setEquipScale(type, scale);
}
void UnitAvatarCtrl::setCenterScale(float scale) {
    // Scales the node "center" itself and leaves the equipment's own scales untouched.
    if (engine::Transform* centre = getCollectNode("center")) centre->setLocalScale(engine::Vector3::one() * scale);
}

void UnitAvatarCtrl::changeArmOptionParts(int state) {
    // The number is kept even without a figure, and the provider is told only when it changes:
    // asking for state 2 twice switches the parts once.
    if (std::exchange(ArmOptionPartsStateNumber, state) != state && provider_) provider_->changeArmOptionParts(state);
}
void UnitAvatarCtrl::changeLegOptionParts(int state) {
    if (std::exchange(LegOptionPartsStateNumber, state) != state && provider_) provider_->changeLegOptionParts(state);
}
void UnitAvatarCtrl::resetOptionPartsState() {
    // Unlike the two methods above, this passes 0 on even if the numbers are 0 already, so the
    // figure is surely put back.
    ArmOptionPartsStateNumber = LegOptionPartsStateNumber = 0;
    if (!provider_) return;
    provider_->changeArmOptionParts(0);
    provider_->changeLegOptionParts(0);
}
void UnitAvatarCtrl::updateOptionParts() {
    // The reset comes before the checkers are updated, so they see state 0 in this same update.
    // The flag is cleared as it is read and works once.
    if (std::exchange(IsResetOptionPartsNextUpdate, false)) resetOptionPartsState();
    armOptionPartsStateChecker_->update(ArmOptionPartsStateNumber, false);
    legOptionPartsStateChecker_->update(LegOptionPartsStateNumber, false);
}

void UnitAvatarCtrl::activateSpSkill(bool active) {
    if (provider_)
        for (const auto& model : provider_->getAllSpAttack()) model->setActive(active);
}

// --- trails of her thrusters

void UnitAvatarCtrl::setEnableVernierTrail(CutType cutType, bool enable) {
    // For switching off, the cut makes no difference: both groups go dark.
    enable ? enableVernierTrail(cutType) : disableVernierTrail();
}
void UnitAvatarCtrl::enableVernierTrail(CutType cutType) {
    setEnableVernierTrail({VernierTrailType::Normal}, true);
    // At the end of a stage the second group is left as it is, not switched off. If it may still
    // be on, call disableVernierTrail() first.
    if (cutType != CutType::StageEnd) setEnableVernierTrail({VernierTrailType::ExcludeStageResult}, true);
}
void UnitAvatarCtrl::disableVernierTrail() {
    setEnableVernierTrail({VernierTrailType::Normal, VernierTrailType::ExcludeStageResult}, false);
}
void UnitAvatarCtrl::setEnableVernierTrail(const std::vector<VernierTrailType>& types, bool enable) {
    for (VernierTrailType type : types)
        for (const auto& node : vernierNodeList_[type])
            if (engine::Object* trail = node ? node->findDeep("Trail_eff") : nullptr) trail->setActive(enable);
}
void UnitAvatarCtrl::resetVernierTrail() {
    for (const auto& [type, nodes] : vernierNodeList_)
        for (const auto& node : nodes)
            if (auto* trail = node ? node->getInChildren<engine::TrailRenderer>(true) : nullptr) trail->clear();
}

// --- glow

static Done playOn(const std::shared_ptr<UnitShiningCtrl>& glow, auto... arguments) {
    // Without a figure the caller gets a stream that simply holds a value, so it can subscribe in
    // the same way in both cases and needs no null check.
    return glow ? glow->play(arguments...) : Done::value({});
}
Done UnitAvatarCtrl::playShining(engine::Colour colour, StopHandle stop) {
    // The handle is shared with the effect, so the caller keeps a copy and ends the glow with
    // Dispose().
    return playOn(unitShiningCtrl_, colour, false, std::move(stop));
}
Done UnitAvatarCtrl::playShining(engine::Colour colour, float interval) {
    // No handle here: the caller passes an interval and cannot end this glow through a StopHandle.
    return playOn(unitShiningCtrl_, colour, interval);
}
Done UnitAvatarCtrl::playShiningSpModel(engine::Colour colour, StopHandle stop) {
    // Has a glow control of its own, so body and special model can shine independently.
    return playOn(spModelShiningCtrl_, colour, false, std::move(stop));
}
Done UnitAvatarCtrl::playShiningSpModel(engine::Colour colour, float interval) {
    return playOn(spModelShiningCtrl_, colour, interval);
}
Done UnitAvatarCtrl::playShiningSpCombo(engine::Colour colour, StopHandle stop) {
    // This glow is of another type than the two above, so playOn() doesn't fit, but a missing
    // figure is answered in the same way.
    return spComboShiningCtrl_ ? spComboShiningCtrl_->play(colour, std::move(stop)) : Done::value({});
}
