/*
 * Carries out what a script asks of an effect, switching its root object and setting one animator
 * parameter, each only if given.
 */
#include "scenario/view/EffectCtrl.h"
#include "engine/animation/Animator.h"

namespace Scenario {

COMPONENT(EffectCtrl)

void EffectCtrl::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("root_", root_);
}

void EffectCtrl::ctrl(const Param& prm) {
    // The root comes first, so an effect switched on by the same Param is already active when its
    // animator is set.
    if (prm.active && root_) root_->setActive(*prm.active);
    if (prm.anim) ctrlAnim(*prm.anim);
}

void EffectCtrl::ctrlAnim(const Param::Anim& anim) {
    if (!anim_) return;
    if (const auto* flag = std::get_if<bool>(&anim.value))
        anim_->setFlag(anim.key, *flag);
    else if (const auto* number = std::get_if<int>(&anim.value))
        anim_->setInteger(anim.key, *number);
    else if (const auto* value = std::get_if<float>(&anim.value))
        anim_->setFloat(anim.key, *value);
    else
        anim_->setTrigger(anim.key);
}

}
