#include "battle/hud/party/UIReserveSupporter.h"
#include "battle/Battle.h"
#include "battle/control/SupportInfo.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::UIReserveSupporter)

namespace BattleUI {

using State = StateMachineBase::FSMBase;

static const SupportInfo* info() {
    return UnitManager::Instance() ? UnitManager::Instance()->getSupportInfo() : nullptr;
}

void UIReserveSupporter::NodeSet::fields(engine::Fields& f) {
    f("root", root);
    f("bar_", bar_);
}
void UIReserveSupporter::NodeSet::active(bool isOn) const {
    if (root) root->setActive(isOn);
}
void UIReserveSupporter::NodeSet::setAmount(float ratio) const {
    if (bar_) bar_->setRatio(ratio);
}

void UIReserveSupporter::fields(engine::Fields& f) {
    UIReserveBase::fields(f);
    f("offImg_", offImg_);
    f("onRoot_", onRoot_);
    f("offRoot_", offRoot_);
    f("btn_", btn_);
    f("excute_", excute_);
    f("cool_", cool_);
    f("onCount_", onCount_);
}

void UIReserveSupporter::created() {
    BattleButtonSetupUtility::setupButton(btn_, [this] { onPush(); }, BattleInput::ButtonType::Supporter);
}
void UIReserveSupporter::started() { update_.transition(State::state<&UIReserveSupporter::state__ready>(this)); }

void UIReserveSupporter::setup() {
    if (auto* display = BattleUICtrl::Instance()) display->ButtonCtrl()->addActionButton(btn_);
}

void UIReserveSupporter::set(int index, UnitBase* unit) {
    unit_ = unit;
    if (!unit) return;
    UIReserveBase::set(index, unit);
    loadIcon(unit->charaBaseId, offImg_);
    const auto* support = unit->MainCtrl() ? unit->MainCtrl()->getSupportCtrl() : nullptr;
    isResident_ = support && support->isResident();
    if (btn_) btn_->setControllable(!isResident_);
}

void UIReserveSupporter::onRemove() { unit_ = nullptr; }

void UIReserveSupporter::onRestart() {
    UIReserveBase::onRestart();
    update_.transition(State::state<&UIReserveSupporter::state__ready>(this));
}

void UIReserveSupporter::onPush() {
    if (!onRoot_ || !onRoot_->isActive() || !isEnable_ || isResident_) return;
    if (onClick_) onClick_();
    update_.transition(State::state<&UIReserveSupporter::state__running>(this));
}

void UIReserveSupporter::eachUpdate() {
    if (unit_) update_.update();
}

// --- its states

void UIReserveSupporter::state__global(int signal) {
    if (signal != State::Signal::ENTER) return;
    if (onRoot_) onRoot_->setActive(false);
    if (offRoot_) offRoot_->setActive(false);
    cool_.active(false);
    excute_.active(false);
    if (btn_) btn_->setInteractable(false);
    const int limit = info() ? info()->execLimit : -1;
    if (onCount_) onCount_->setText(limit < 0 ? "-" : std::to_string(limit));
}

int UIReserveSupporter::state__ready(int signal) {
    state__global(signal);
    if (signal != State::Signal::ENTER) return 0;
    const bool canCome = !info() || info()->execLimit != 0;
    if (engine::Object* face = canCome ? onRoot_ : offRoot_) face->setActive(true);
    if (btn_) btn_->setInteractable(canCome);
    return 0;
}

int UIReserveSupporter::state__running(int signal) {
    state__global(signal);
    if (signal == State::Signal::ENTER) {
        if (offRoot_) offRoot_->setActive(true);
        excute_.active(true);
    } else if (signal == State::Signal::EXECUTE && info()) {
        excute_.setAmount(1 - info()->activeRatio);
        if (info()->activeRatio >= 1) update_.transition(State::state<&UIReserveSupporter::state__cool>(this));
    }
    return 0;
}

int UIReserveSupporter::state__cool(int signal) {
    state__global(signal);
    if (signal == State::Signal::ENTER) {
        if (offRoot_) offRoot_->setActive(true);
        cool_.active(true);
    } else if (signal == State::Signal::EXECUTE && info()) {
        cool_.setAmount(info()->coolRatio);
        if (info()->coolRatio < 1) return 0;
        if (Battle::isFighting()) Sound::Player::playSE("se_cooltime_end_01");
        update_.transition(State::state<&UIReserveSupporter::state__ready>(this));
    }
    return 0;
}

}
