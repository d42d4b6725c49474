#include "battle/hud/targets/EnemyStatus.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/targets/EnemyIcons.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::EnemyStatus)

namespace BattleUI {

EnemyStatus::EnemyStatus() : resistIcons_(std::make_unique<Icons>()) {}
EnemyStatus::~EnemyStatus() = default;

void EnemyStatus::fields(engine::Fields& f) {
    f("nameObj_", nameObj_);
    f("name_", name_);
    f("lv_", lv_);
    f("hpBar_", hpBar_);
    f("bufCtrl_", bufCtrl_);
    f("resistCtrl_", resistCtrl_);
    f("resistText_", resistText_);
}

void EnemyStatus::set(EnemyBase* enemy) {
    clear();
    if (!enemy || !enemy->UnitBase()) return;
    target_ = enemy;
    if (enemy->enemyParams()) setName(enemy->enemyParams()->dispName);
    setLv(enemy->UnitBase()->getLevel());
    setHp(enemy->UnitBase()->getHitPointRatio());
    setBuf(enemy);
    setResist(enemy);
}

void EnemyStatus::clear() {
    setName("");
    resetBuf();
    resetResist();
    target_ = nullptr;
}

void EnemyStatus::update() {
    if (target_ && target_->UnitBase()) setHp(target_->UnitBase()->getHitPointRatio());
}

void EnemyStatus::setName(const std::string& name) {
    if (nameObj_) nameObj_->setActive(!name.empty());
    if (name_) name_->setText(name);
}
void EnemyStatus::setLv(int level) {
    if (lv_) lv_->setText(std::to_string(level));
}
void EnemyStatus::setHp(float ratio) {
    if (hpBar_) hpBar_->setRatio(ratio);
}

// --- icons

void EnemyStatus::setBuf(EnemyBase* enemy) {
    const UnitBase* unit = enemy ? enemy->UnitBase() : nullptr;
    if (!bufCtrl_ || !unit || !unit->BadStatusCtrl() || !unit->SkillCtrl()) return;
    unit->BadStatusCtrl()->setIconCtrl(bufCtrl_);
    unit->SkillCtrl()->setIconCtrl(bufCtrl_);
}

void EnemyStatus::resetBuf() {
    const UnitBase* unit = target_ ? target_->UnitBase() : nullptr;
    if (unit && unit->BadStatusCtrl()) unit->BadStatusCtrl()->setIconCtrl(nullptr);
    if (unit && unit->SkillCtrl()) unit->SkillCtrl()->setIconCtrl(nullptr);
    if (bufCtrl_) bufCtrl_->clear();
}

void EnemyStatus::setResist(EnemyBase* enemy) {
    if (!enemy || !enemy->enemyParams()) return;
    for (const std::string& icon : enemy->enemyParams()->registIcons)
        if (resistCtrl_) resistIcons_->handles.push_back(resistCtrl_->add(icon));
    setResistText();
}

void EnemyStatus::setResistText() {
    if (resistText_) resistText_->setActive(resistCtrl_ && resistCtrl_->Count() > 0);
}

void EnemyStatus::resetResist() {
    resistIcons_->handles.clear();
    if (resistCtrl_) resistCtrl_->clear();
}

}
