#pragma once
#include "core/ComponentEx.h"

class VMediumCtrl;
namespace engine {
class Animator;
}

namespace BattleUI::Lock {

// How far the core has broken open.
class UIVMediumStatus : public ComponentEx {
public:
    void setup(); // hidden at once
    void show(VMediumCtrl* target);
    void hide();
    void update();
    void playDamage();

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::RectTransform> hpGaugeRect_;
    engine::Ref<engine::Animator> mainAnim_;
    bool visible_ = false;
    VMediumCtrl* target_ = nullptr; // a part of the battle
};

}
