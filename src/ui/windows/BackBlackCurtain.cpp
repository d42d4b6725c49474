/*
 * Shows a tinted picture behind a window, fades it in and out, and passes short taps on to a
 * callback. create() clones a template, created() begins the fade-in, and eachUpdate() advances
 * the running state by its elapsed time. FadeIn ends in Idle; FadeOut, which close() starts, ends
 * with the destruction of the object.
 */
#include "ui/windows/BackBlackCurtain.h"
#include "assets/SceneResources.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "math/NTweener.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"

namespace Sub::UI {

COMPONENT(BackBlackCurtain)

using PMath::NTweener;

struct BackBlackCurtain::TemplateCache {
    engine::Ref<engine::Object> object = SceneResources::load<engine::Object>("backBlackCurtain");
};

void BackBlackCurtain::fields(engine::Fields& f) {
    f("bgImage_", bgImage_);
    f("bgColor_", bgColor_);
    f("bgPIC_", bgPIC_);
    f("closeButton_", closeButton_);
}

BackBlackCurtain* BackBlackCurtain::create(engine::Transform* parent, Callback tappedCallback, bool showCloseBtn) {
    auto* curtain = engine::instantiate(Singleton<TemplateCache>::Instance()->object->get<BackBlackCurtain>(), parent);
    curtain->TappedCallback = std::move(tappedCallback);
    curtain->showCloseButton_ = showCloseBtn;
    if (curtain->closeButton_) curtain->closeButton_->object()->setActive(showCloseBtn);
    return curtain;
}

void BackBlackCurtain::created() {
    if (closeButton_)
        closeButton_->onClick.add([this] {
            // Looked up at the click, since create() assigns the callback after instantiating and
            // close() clears it; the copy keeps it alive if it calls close() itself.
            if (auto callback = TappedCallback) callback();
        });
    transition(State::FadeIn);
    // Must follow transition(), which paints bgColor_; white is where the fade-in's blend starts.
    bgImage_->setColour(engine::Colour::white());
}

void BackBlackCurtain::ShowCloseButton(bool show) {
    if (std::exchange(showCloseButton_, show) != show && closeButton_) closeButton_->object()->setActive(show);
}

void BackBlackCurtain::transition(State next) {
    if (int(next) < 0 || int(next) > 2) throw Diagnostics::SystemError();
    state_ = next;
    if (next == State::FadeOut && closeButton_) closeButton_->object()->setActive(false);
    bgImage_->setColour(bgColor_);
    stateTimeCount_ = 0;
}

void BackBlackCurtain::close(float fadeOutTimeLength, Callback onClosedCallback) {
    // The callback of such a second call is dropped.
    if (state_ == State::FadeOut) return;
    if (fadeOutTimeLength <= 0) {
        engine::destroyNow(object());
        if (onClosedCallback) onClosedCallback();
        return;
    }
    onClosedCallback_ = std::move(onClosedCallback);
    fadeOutTimeLength_ = fadeOutTimeLength;
    TappedCallback = nullptr;
    transition(State::FadeOut);
}

void BackBlackCurtain::eachUpdate() {
    stateTimeCount_ += Timer::Statics::fixedDeltaT(2, false);
    if (state_ == State::FadeIn) {
        const float rate = stateTimeCount_ / FADE_IN_TIME_LENGTH;
        if (rate >= 1)
            transition(State::Idle);
        else
            bgImage_->setColour(
                engine::lerpUnclamped(engine::Colour::white(), bgColor_, NTweener::easeOutQuint(0, 1, rate)));
    } else if (state_ == State::FadeOut) {
        // The length is above 0 here, as close() deals with the others itself; 0.05 s of the
        // default 0.1 s gives 0.5.
        const float rate = stateTimeCount_ / fadeOutTimeLength_;
        if (rate >= 1) {
            // Moved out first, because the destruction takes the members with it; hence also the
            // return, before anything below reads them.
            const auto callback = std::move(onClosedCallback_);
            engine::destroyNow(object());
            if (callback) callback();
            return;
        }
        // Only the alpha falls, from that of bgColor_ to 0, so the tint stays.
        bgImage_->setColour(bgColor_.withAlpha(bgColor_.a * NTweener::easeInQuint(1, 0, rate)));
    }
    fingerInput_.update(bgPIC_ && bgPIC_->IsPointerInside());
    if (!fingerInput_.IsLastTapped || !fingerInput_.LastTappedParam.isShortTap) return;
    if (auto callback = TappedCallback) callback();
}

}
