/*
 * Holds one attack for each AttackType in use and one for each special skill set up, and passes
 * requests and frames on to the right one. update() runs the current attack; once that is idle or
 * missing, nextType() reads the state of the skills to choose the type for the next frame. Sp
 * attacks are looked up by currentSpAttackId_ as well, which requestSp(skillId) sets. setup() has
 * to come before the other setup methods, because each attack is given parentUnit_ when it is
 * made.
 */
#include "battle/shots/AttackCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/shots/AttackSp.h"
#include "battle/shots/AttackStandard.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/units/UnitBase.h"

// --- given her attacks

void AttackCtrl::setup(UnitBase* parentUnit) { parentUnit_ = parentUnit; }

// An attack already held for this type is destroyed, so pointers got earlier from getAttackBase()
// must not be kept across this call.
void AttackCtrl::add(AttackType type, const std::string& attackId, const std::string& comboId) {
    auto attack = std::make_unique<AttackStandard>();
    attack->setup(type, parentUnit_, attackId, comboId);
    attackBaseList_[type] = std::move(attack);
}
void AttackCtrl::setupNormal(const std::string& attackId, const std::string& comboId, int) {
    add(AttackType::Normal, attackId, comboId);
}
void AttackCtrl::setupEx(const std::string& attackId, const std::string& comboId) {
    add(AttackType::Ex, attackId, comboId);
}
void AttackCtrl::setupSpCombo(const std::string& attackId, const std::string& comboId) {
    add(AttackType::SpCombo, attackId, comboId);
}

int AttackCtrl::setupSp(const std::string& skillId, const std::string& attackId, const std::string& comboId) {
    const int id = spSkills() ? spSkills()->getRegistId(skillId) : -1;
    // Unlike add(), a second setup of the same skill keeps the first attack and just returns its
    // number.
    if (id < 0 || spAttackBaseList_.contains(id)) return id;
    auto attack = std::make_unique<AttackSp>();
    attack->setup(AttackType::Sp, parentUnit_, attackId, comboId);
    spAttackBaseList_[id] = std::move(attack);
    return id;
}

// --- asked for

AttackBase* AttackCtrl::getAttackBase(AttackType type) const {
    const auto find = [](const auto& list, auto key) {
        const auto found = list.find(key);
        return found == list.end() ? nullptr : found->second.get();
    };
    return type == AttackType::Sp ? find(spAttackBaseList_, currentSpAttackId_) : find(attackBaseList_, type);
}

bool AttackCtrl::request(engine::Vector3 dir, bool isCancelAttack) {
    if (UnitBase::debugResetKnockBackFromAction_g && parentUnit_) parentUnit_->resetKnockBackParams();
    AttackBase* attack = getCurrentAttackBase();
    return attack && attack->request(dir, isCancelAttack);
}
bool AttackCtrl::requestSp(engine::Vector3 dir) {
    AttackBase* attack = getAttackBase(AttackType::Sp);
    return attack && attack->request(dir, false);
}
bool AttackCtrl::requestSp(const std::string& skillId) {
    const int id = spSkills() ? spSkills()->getRegistId(skillId) : -1;
    // Negative numbers are never stored by setupSp(), so an unknown skill fails here and the
    // current number stays as it was.
    if (!spAttackBaseList_.contains(id)) return false;
    currentSpAttackId_ = id;
    return requestSp(engine::Vector3());
}

// Covers attackBaseList_ only; an Sp attack is ended by reset(). The speed goes back to 1 because
// a MotionSpeed event may have changed it.
void AttackCtrl::attackCancel(bool isStepCancel) {
    for (const auto& [type, attack] : attackBaseList_) {
        if (!attack->isAttack() && !attack->isRequest()) continue;
        attack->reset(isStepCancel);
        if (parentUnit_ && parentUnit_->AvatarCtrl()) parentUnit_->AvatarCtrl()->requestAnimSpeed(1);
    }
}

void AttackCtrl::reset() {
    if (skills() && skills()->IsSpSoftAbort) return;
    // Must come before the type is set to Normal, since getCurrentAttackBase() looks the attack up
    // by that type.
    if (currentAttackType_ == AttackType::Sp && getCurrentAttackBase()) getCurrentAttackBase()->reset(false);
    currentAttackType_ = AttackType::Normal;
}

// --- each frame

void AttackCtrl::update() {
    AttackBase* attack = getCurrentAttackBase(); // a skill that brings none must still be able to end
    if (attack) attack->Update();
    if ((!attack || !attack->isAttack()) && skills()) currentAttackType_ = nextType();
}

// Sp goes before SpCombo, and SpCombo before Ex. An SpCombo never turns straight into Sp: when it
// ends while isExecSp() holds, one update gives Ex or Normal, and a later one, with that attack
// idle, gives Sp.
AttackType AttackCtrl::nextType() const {
    const AttackType now = currentAttackType_;
    if (now != AttackType::SpCombo && isExecSp()) return AttackType::Sp;
    if (isExecSpCombo()) return AttackType::SpCombo;
    return isExecEx() ? AttackType::Ex : AttackType::Normal;
}

// --- how her skills stand

UnitSkillCtrl* AttackCtrl::skills() const { return parentUnit_ ? parentUnit_->SkillCtrl() : nullptr; }
UnitSpSkillCtrl* AttackCtrl::spSkills() const { return skills() ? skills()->getSpSkillCtrl() : nullptr; }

bool AttackCtrl::isExecSp() const { return skills() && skills()->IsExecSpSkill() && skills()->IsShortSpSkill; }
bool AttackCtrl::isExecSpCombo() const {
    if (!skills() || !skills()->IsSpComboSkill) return false;
    const auto* special = skills()->getActiveSkill(BattleUI::SkillType::Special);
    return special && special->IsExecuteState();
}
bool AttackCtrl::isExecEx() const { return skills() && skills()->exArmAttack(); }
bool AttackCtrl::checkJustStep() const {
    const AttackBase* attack = getCurrentAttackBase();
    return attack && attack->checkJustStep();
}
