#pragma once
#include "battle/hud/UIFlipHorizontal.h"
#include "battle/hud/party/UIReserveBase.h"

namespace Common::ConnectionStatus {
class Handler;
}
namespace UI {
class UITextEx;
}
namespace engine {
class Animator;
}

namespace BattleUI {

class BarAnimBase;
class UIStatusIconCtrl;

// Another player's character: whose it is, her face, hit points and what ails her.
class UIReserveOnline : public UIReserveBase {
public:
    void set(int index, UnitBase* unit) override;
    void onRemove() override;

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void turnToMiddle();

    engine::Ref<engine::Animator> animator_; // flag "Dead"
    engine::Ref<BarAnimBase> bar_;
    engine::Ref<UI::UITextEx> name_; // the player's
    engine::Ref<UIStatusIconCtrl> iconCtrl_;
    engine::Ref<Common::ConnectionStatus::Handler> connect_;
    engine::Ref<UnitBase> unitBase_;
    UIFlipHorizontal beside_; // what stands to the right of her face, or to the left of one at the right edge
    bool isAlive_ = true, isRight_ = false;
};

}
