#include "battle/hud/targets/BossStatus.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/targets/EnemyIcons.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/RectTransform.h"

COMPONENT(BattleUI::BossHpEx)
COMPONENT(BattleUI::BossStatus)

namespace BattleUI {

void BossHpEx::fields(engine::Fields& f) { f("img_", img_); }
void BossHpEx::setActive(bool isLit) {
    if (img_) img_->setActive(isLit);
}

void BossStatus::fields(engine::Fields& f) {
    EnemyStatus::fields(f);
    f("weakCtrl_", weakCtrl_);
    f("weakText_", weakText_);
    f("root_", root_);
    f("exGaugeRoot_", exGaugeRoot_);
    f("exPrefab_", exPrefab_);
    f("tutorialPosY_", tutorialPosY_);
}

void BossStatus::set(EnemyBase* enemy) {
    if (enemy && enemy->UnitBase()) makeMarks(enemy->UnitBase()->getMaxHitPoint());
    if (isTutorial_ && root_) root_->setLocalPosition({0, tutorialPosY_, 0});
    EnemyStatus::set(enemy);
}

// Each further bar is worth one base more than the one before.
void BossStatus::makeMarks(float maxHp) {
    const Battle* battle = Battle::Instance();
    const float base =
        battle ? battle->Defines()->getValue(battle->IsOnlineMode() ? "bossHpExBaseUpMulti" : "bossHpExBaseUpSingle")
               : 0;
    int count = 0;
    if (base > 0)
        for (float step = base, rest = maxHp; step < rest && count < exGaugeCountMax_g; rest -= step, step += base)
            ++count;
    for (const auto& mark : exArray_)
        if (mark) engine::destroy(mark->object());
    exArray_.clear();
    for (int i = 0; i < count && exPrefab_; ++i) {
        engine::Object* mark = engine::instantiate(exPrefab_.get(), exGaugeRoot_);
        mark->setActive(true);
        exArray_.push_back(mark->get<BossHpEx>());
    }
    oneEx_ = 1 / float(exArray_.size() + 1);
}

void BossStatus::setHp(float ratio) {
    if (ratio == preRatio_) return;
    preRatio_ = ratio;
    if (exArray_.empty()) return EnemyStatus::setHp(ratio);
    int index = int(ratio / oneEx_);
    float bar = ratio;
    if (ratio != 0 && ratio != 1) {
        bar = (ratio - oneEx_ * float(index)) / oneEx_;
        if (bar == 0 && index > 0) {
            --index;
            bar = 1;
        }
    }
    if (index != preIndex_)
        for (int i = 0; i < int(exArray_.size()); ++i)
            if (const auto& mark = exArray_[size_t(i)]) mark->setActive(i < index);
    EnemyStatus::setHp(bar);
    preIndex_ = index;
}

void BossStatus::setResist(EnemyBase* enemy) {
    if (!enemy || !enemy->enemyParams()) return;
    for (const std::string& icon : enemy->enemyParams()->registIcons) {
        auto handle = resistCtrl_ ? resistCtrl_->add(icon) : nullptr;
        if (!handle && weakCtrl_) handle = weakCtrl_->add(icon);
        resistIcons_->handles.push_back(std::move(handle));
    }
    setResistText();
    if (weakText_) weakText_->setActive(weakCtrl_ && weakCtrl_->Count() > 0);
}

void BossStatus::update() {
    if (!target_) return;
    if (object()->isActive()) return EnemyStatus::update();
    if (UnitManager::enemyPause_g || isCalledWarning_) return;
    const WaveManager* waves = Battle::Instance() ? Battle::Instance()->WaveMan() : nullptr;
    if (waves && waves->IsWarning()) {
        isCalledWarning_ = true;
        return;
    }
    notWarningTime_ += Common::AppTime::DeltaTime();
    if (notWarningTime_ > 5) show();
}

void BossStatus::show() {
    if (target_) object()->setActive(true);
}
void BossStatus::off() {
    clear();
    object()->setActive(false);
}

}
