#include "battle/hud/party/UIReserveBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "ui/UIImageEx.h"

namespace BattleUI {

void UIReserveBase::fields(engine::Fields& f) { f("img_", img_); }

void UIReserveBase::set(int index, UnitBase*) {
    if (firstIndex_ == -1) firstIndex_ = index;
}

void UIReserveBase::onRestart() {
    if (firstIndex_ != -1 && UnitManager::Instance()) set(firstIndex_, UnitManager::Instance()->getPlayer(firstIndex_));
}

void UIReserveBase::loadIcon(base::Hash characterId, UI::UIRawImageEx* another) {
    const std::string icon = Singleton<Chara_BaseTableAccessor>::Instance()->getBattleIcon(characterId);
    if (auto* display = BattleUICtrl::Instance(); display && !icon.empty())
        display->Textures()->setTexture(icon, {img_.get(), another});
}

}
