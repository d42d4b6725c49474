#include "battle/hud/UIVMediumStatus.h"
#include "battle/areas/VMediumCtrl.h"
#include "engine/RectTransform.h"
#include "engine/animation/Animator.h"

COMPONENT(BattleUI::Lock::UIVMediumStatus)

namespace BattleUI::Lock {

void UIVMediumStatus::fields(engine::Fields& f) {
    f("hpGaugeRect_", hpGaugeRect_);
    f("mainAnim_", mainAnim_);
}

void UIVMediumStatus::setup() {
    visible_ = false;
    object()->setActive(false);
}

void UIVMediumStatus::show(VMediumCtrl* target) {
    visible_ = true;
    target_ = target;
    object()->setActive(true);
    if (mainAnim_) mainAnim_->setFlag("Visible", true);
}

void UIVMediumStatus::hide() {
    if (std::exchange(visible_, false) && mainAnim_) mainAnim_->setFlag("Visible", false);
}

void UIVMediumStatus::update() {
    if (!object()->isActive()) return;
    if (visible_ && target_ && hpGaugeRect_) hpGaugeRect_->setAnchorMax({1 - target_->UIPhase, 1});
    if (!visible_ && mainAnim_ && mainAnim_->current().is("Hidden")) object()->setActive(false);
}

void UIVMediumStatus::playDamage() {
    if (object()->isActive() && mainAnim_) mainAnim_->setTrigger("Damage");
}

}
