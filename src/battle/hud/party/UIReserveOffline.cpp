#include "battle/hud/party/UIReserveOffline.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "engine/animation/Animator.h"
#include "sound/Player.h"
#include "ui/controls/UIButtonEx.h"

COMPONENT(BattleUI::UIReserveOffline)

namespace BattleUI {

void UIReserveOffline::fields(engine::Fields& f) {
    UIReserveBase::fields(f);
    f("anim_", anim_);
    f("btn_", btn_);
    f("bar_", bar_);
    f("cool_", cool_);
    f("loop_", loop_);
    f("activeTappedSe_", activeTappedSe_);
    f("inactiveTappedSe_", inactiveTappedSe_);
}

void UIReserveOffline::setup() {
    using Type = BattleInput::ButtonType;
    BattleButtonSetupUtility::setupButton(btn_, [this] { onPush(); }, uid_ == 1 ? Type::Change1 : Type::Change2);
    if (auto* display = BattleUICtrl::Instance()) display->ButtonCtrl()->addActionButton(btn_);
}

void UIReserveOffline::set(int index, UnitBase* unit) {
    if (!unit) return;
    UIReserveBase::set(index, unit);
    unitBase_ = unit;
    index_ = index;
    loadIcon(unit->charaBaseId);
}

void UIReserveOffline::onRemove() {
    unitBase_ = nullptr;
    isEnable_ = false;
}

bool UIReserveOffline::canChange() const {
    const auto* units = UnitManager::Instance();
    const auto* display = BattleUICtrl::Instance();
    if (!isEnable_ || isChanged_ || !units || !display || !display->enableChangePlayer) return false;
    const UnitBase *next = units->getPlayer(index_), *current = units->getCurrentPlayer();
    if (next && !next->isAlive) return false;
    return !current ||
           (!current->isActionRestrict() && (!current->MainCtrl() || current->MainCtrl()->enableCharaChange()));
}

void UIReserveOffline::onPush() {
    const bool isAccepted = canChange();
    const std::string& sound = isAccepted ? activeTappedSe_ : inactiveTappedSe_;
    if (!sound.empty()) Sound::Player::playSE(sound);
    if (!isAccepted) return;
    UnitManager::Instance()->requestChangePlayer(index_, false);
    change();
    BattleUICtrl::Instance()->UnitIcons()->onPushUnitButton();
}

void UIReserveOffline::onPushOther() {
    if (!isChanged_) change();
}
void UIReserveOffline::change() {
    if (anim_) anim_->setTrigger("Change");
    isChanged_ = true;
}

void UIReserveOffline::eachUpdate() {
    if (!unitBase_) return;
    if (bar_) bar_->setRatio(unitBase_->getHitPointRatio());
    if (!isChanged_ || !anim_ || !anim_->current().is(cool_)) return;
    if (!unitBase_->isAlive) return anim_->play(cool_, 0, 0);
    const auto* units = UnitManager::Instance();
    const UnitBase* current = units ? units->getCurrentPlayer() : nullptr;
    if (!current || !current->MainCtrl()) return;
    const float progress = units->isExecChangePlayer() ? 0 : current->MainCtrl()->charaChangeAuthRation();
    anim_->play(cool_, 0, progress);
    if (progress < 1 || !current->MainCtrl()->enableCharaChange()) return;
    isChanged_ = false;
    anim_->play(loop_, 0, 0);
    Sound::Player::playSE("se_cooltime_end_01");
}

}
