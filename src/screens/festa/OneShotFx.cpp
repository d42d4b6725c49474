/*
 * Puts a celebration under the window root and closes it in two steps. A short tap or a key only
 * turns off the animator's flag; the object stays until the animation calls _AnimEv_EndFx, which
 * destroys it and then runs the caller's callback.
 */
#include "screens/festa/OneShotFx.h"
#include "engine/animation/Animator.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

COMPONENT(OneShotUIFx)

void OneShotUIFx::fields(engine::Fields& f) {
    f("mainAnim_", mainAnim_);
    f("mainPIC_", mainPIC_);
    f.operation<&OneShotUIFx::_AnimEv_EndFx>("_AnimEv_EndFx", this);
}

OneShotUIFx* OneShotUIFx::show(const engine::Ref<OneShotUIFx>& prefab, std::function<void()> onComplete) {
    OneShotUIFx* made = engine::instantiate(prefab.get(), FramePageController::WindowRoot());
    made->onComplete_ = std::move(onComplete);
    using InputSystem::SystemButtonListener;
    made->backKey_ = SystemButtonListener::create(made->transform(), SystemButtonListener::Priority::Normal, 0.1f);
    return made;
}

void OneShotUIFx::eachUpdate() {
    fingerInput_.update(mainPIC_->IsPointerInside());
    const bool isTapped = fingerInput_.IsLastTapped && fingerInput_.LastTappedParam.isShortTap;
    if (isTapped || backKey_->IsEscapeKeyTapped(false) || backKey_->IsNextKeyTapped())
        mainAnim_->setFlag("Visible", false);
}

void OneShotUIFx::_AnimEv_EndFx() {
    // The callback is moved to a local because it must outlive the object that held it. A second
    // end event would find null and call nothing.
    const auto ended = std::exchange(onComplete_, nullptr);
    engine::destroy(object());
    if (ended) ended();
}

}
