#pragma once
#include "base/Hash.h"
#include "engine/Fields.h"
#include "engine/Ref.h"

class UnitBase;
namespace UI {
class UIRawImageEx;
}
namespace engine {
class Object;
class RectTransform;
}

namespace BattleUI {

class UIReserveBase;
class UIReserveSupporter;

// The face of the current character, and the buttons of the others.
class UIUnitIcons {
public:
    static constexpr int PLAYER_NUM = 4;

    using Reserves = std::vector<engine::Ref<UIReserveBase>>;
    const Reserves& Reserve() const { return reserveUnits_; }
    UIReserveSupporter* Supporter() const { return supporter_; }

    void setup();
    void setupCharaIcon();
    void reloadIcon() { setupCharaIcon(); }
    void setPushReserveEnable(bool enable);
    void onPushUnitButton(); // somebody comes to the front
    UnitBase* changeUnitButton(int nextPlayerIdx, int prevPlayerIdx);
    void onRemove();
    void onRestart();

    void fields(engine::Fields& f);

private:
    void setupButtons();

    engine::Ref<UI::UIRawImageEx> img_;
    engine::Ref<engine::Object> onTemplate_, offTemplate_; // online, offline
    engine::Ref<UIReserveSupporter> supporter_;
    std::vector<engine::Ref<engine::RectTransform>> onRoot_, offRoot_;
    Reserves reserveUnits_;
};

}
