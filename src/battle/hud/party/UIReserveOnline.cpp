#include "battle/hud/party/UIReserveOnline.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/Sprites.h"
#include "battle/hud/UIStatusIconCtrl.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "engine/animation/Animator.h"
#include "screens/room/ConnectionStatus.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::UIReserveOnline)

namespace BattleUI {

void UIReserveOnline::fields(engine::Fields& f) {
    UIReserveBase::fields(f);
    f("animator_", animator_);
    f("bar_", bar_);
    f("name_", name_);
    f("iconCtrl_", iconCtrl_);
    f("connect_", connect_);
    f("beside_", beside_);
}

void UIReserveOnline::set(int index, UnitBase* unit) {
    unitBase_ = unit;
    if (!unit) return;
    UIReserveBase::set(index, unit);
    loadIcon(unit->charaBaseId);
    if (unit->BadStatusCtrl()) unit->BadStatusCtrl()->setIconCtrl(iconCtrl_);
    if (unit->SkillCtrl()) unit->SkillCtrl()->setIconCtrl(iconCtrl_);
    const auto* room = Synchronizer2::Instance();
    if (name_) name_->setText(room ? room->getPlayerName(index).value_or("") : "");
    if (connect_) connect_->setup(unit->objId.PlayerSlot() + 1);
}
void UIReserveOnline::onRemove() { unitBase_ = nullptr; }

// The faces' places and the hand can be changed while the battle stands.
void UIReserveOnline::turnToMiddle() {
    const auto* display = BattleUICtrl::Instance();
    const bool isRight = display && transform()->position().x > display->transform()->position().x;
    if (isRight == std::exchange(isRight_, isRight)) return;
    if (!beside_.IsSetuped()) beside_.setup();
    isRight ? beside_.arrange() : beside_.original();
    const auto side = isRight ? engine::TextAlignment::MiddleRight : engine::TextAlignment::MiddleLeft;
    if (name_) name_->setAlignment(side);
    if (auto* icons = iconCtrl_ ? iconCtrl_->get<Sprites::Root>() : nullptr) icons->setAnchor(side);
}

void UIReserveOnline::eachUpdate() {
    turnToMiddle();
    if (!unitBase_) return;
    if (bar_) bar_->setRatio(unitBase_->getHitPointRatio());
    if (unitBase_->isAlive == isAlive_) return;
    isAlive_ = unitBase_->isAlive;
    if (animator_) animator_->setFlag("Dead", !isAlive_);
}

}
