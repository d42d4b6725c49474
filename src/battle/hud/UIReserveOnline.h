#pragma once
#include "battle/hud/UIReserveBase.h"

namespace engine {
class Animator;
}

namespace BattleUI {

class BarAnimBase;
class UIStatusIconCtrl;

// Another player's character: her face, hit points and what ails her.
class UIReserveOnline : public UIReserveBase {
public:
    void set(int index, UnitBase* unit) override;
    void onRemove() override;

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> animator_; // flag "Dead"
    engine::Ref<BarAnimBase> bar_;
    engine::Ref<UIStatusIconCtrl> iconCtrl_;
    engine::Ref<UnitBase> unitBase_;
    bool isAlive_ = true;
};

}
