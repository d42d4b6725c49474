#include "battle/hud/party/UIUnitIcons.h"
#include "battle/Battle.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/party/UIReserveOffline.h"
#include "battle/hud/party/UIReserveSupporter.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/UIImageEx.h"

namespace BattleUI {

void UIUnitIcons::fields(engine::Fields& f) {
    f("img_", img_);
    f("onTemplate_", onTemplate_);
    f("offTemplate_", offTemplate_);
    f("supporter_", supporter_);
    f("onRoot_", onRoot_);
    f("offRoot_", offRoot_);
}

void UIUnitIcons::setup() {
    setupCharaIcon();
    setupButtons();
    setPushReserveEnable(true);
    if (supporter_)
        supporter_->setOnClick([] {
            if (auto* units = UnitManager::Instance()) units->enableSupportUnit();
        });
}

void UIUnitIcons::setupCharaIcon() {
    const auto* units = UnitManager::Instance();
    const UnitBase* current = units ? units->getCurrentPlayer() : nullptr;
    auto* display = BattleUICtrl::Instance();
    if (!current || !img_ || !display) return;
    const std::string icon = Singleton<Chara_BaseTableAccessor>::Instance()->getBattleIcon(current->charaBaseId);
    if (!icon.empty()) display->Textures()->setTexture(icon, {img_.get()});
}

void UIUnitIcons::setupButtons() {
    if (supporter_) supporter_->object()->setActive(false);
    auto* units = UnitManager::Instance();
    if (!units) return;
    const bool isOnline = Battle::isOnline();
    const auto& source = isOnline ? onTemplate_ : offTemplate_;
    const auto& places = isOnline ? onRoot_ : offRoot_;
    int offline = 0;
    for (int slot = 0; slot < PLAYER_NUM; ++slot) {
        UnitBase* unit = units->getPlayer(slot);
        if (!unit) continue;
        if (unit->MainCtrl() && unit->MainCtrl()->Supporter) {
            if (!supporter_) continue;
            supporter_->object()->setActive(true);
            supporter_->setup();
            supporter_->set(slot, unit);
        } else if (!units->isCurrentPlayer(unit) && source && reserveUnits_.size() < places.size()) {
            engine::Object* made = engine::instantiate(source.get(), places[reserveUnits_.size()]);
            made->setActive(true);
            auto* reserve = made->get<UIReserveBase>();
            if (auto* button = dynamic_cast<UIReserveOffline*>(reserve)) button->uid_ = offline++;
            reserve->setup();
            reserve->set(slot, unit);
            made->transform()->setLocalPosition({});
            reserveUnits_.push_back(reserve);
        }
    }
}

void UIUnitIcons::setPushReserveEnable(bool enable) {
    for (const auto& reserve : reserveUnits_)
        if (reserve) reserve->setEnable(enable);
}
void UIUnitIcons::onPushUnitButton() {
    for (const auto& reserve : reserveUnits_)
        if (reserve) reserve->onPushOther();
}

UnitBase* UIUnitIcons::changeUnitButton(int nextPlayerIdx, int prevPlayerIdx) {
    auto* units = UnitManager::Instance();
    if (!units) return nullptr;
    for (const auto& reserve : reserveUnits_) {
        if (!reserve || !reserve->isTargetUnit(nextPlayerIdx)) continue;
        reserve->set(prevPlayerIdx, units->getPlayer(prevPlayerIdx));
        return units->getPlayer(nextPlayerIdx);
    }
    return nullptr;
}

void UIUnitIcons::onRemove() {
    if (supporter_) supporter_->onRemove();
    for (const auto& reserve : reserveUnits_)
        if (reserve) reserve->onRemove();
}
void UIUnitIcons::onRestart() {
    reloadIcon();
    for (const auto& reserve : reserveUnits_)
        if (reserve) reserve->onRestart();
    if (supporter_) supporter_->onRestart();
}

}
