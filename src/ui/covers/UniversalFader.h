/*
 * A fader whose overloads of play all lead to the one with five arguments, which takes the holds
 * and starts the fade. Callers can wait by callback, run, stream or routine, while the component's
 * own update brings the picture along.
 */
#pragma once
#include "engine/widgets/EventSystem.h"
#include "ui/covers/Fader.h"
#include "ui/covers/TransitionFade.h"
#include "ui/covers/UniversalFadeCtrl.h"
#include "ui/input/SystemButtonListener.h"

namespace Common::UniversalFader {

// Covers the screen with the picture of its control and uncovers it. While it covers, the back key and all widgets are
// held, unless the caller says otherwise.
class UniversalFader : public ComponentEx, public ::Fx::IFader {
public:
    static constexpr float THRESHOLD = 0.0001f, FADE_SEC = 0.25f;

    // Of seconds only the size counts, not the sign. A target between 0 and 1 leaves the screen
    // partly covered and the holds in place.
    engine::Run play(float targetAlpha, float seconds, std::function<void()> callback, bool disabledEventSystem,
                     bool useSysBtnListener);
    engine::Run play(bool tgtFaderVis, std::function<void()> callback, bool disabledEventSystem) {
        return play(tgtFaderVis ? 1.f : 0.f, FADE_SEC, std::move(callback), disabledEventSystem, true);
    }
    void play(bool tgtFaderVis, float seconds, std::function<void()> onComplete) override {
        play(tgtFaderVis ? 1.f : 0.f, seconds, std::move(onComplete), true, true);
    }
    // Takes no new holds; earlier ones last until a fade to 0 ends or is stopped.
    engine::Run playWithoutBlockBtn(float targetAlpha, float seconds, std::function<void()> callback) {
        return play(targetAlpha, seconds, std::move(callback), false, false);
    }
    engine::Stream<engine::Unit> playAsStream(bool tgtFaderVis, bool disabledEventSystem);
    void stop(std::function<void()> callback = nullptr); // only calls back where a fade was running
    engine::Routine fading();
    // Turns false before the run has ended and the callback is called.
    bool IsRunning() const { return percentFadeInOrOut_ < 1; }
    bool CurrentTarget() const { return targetAlpha_ > 0.5f; } // is, or is becoming, covered
    UniversalFadeCtrl* Ctrl() const { return universalFadeCtrl_; }
    void setUniversalFadeCtrl(UniversalFadeCtrl* ctrl) { universalFadeCtrl_ = ctrl; }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine fade(float seconds, std::function<void()> callback);
    void release();
    void refreshDrawing();

    engine::Ref<UniversalFadeCtrl> universalFadeCtrl_;
    // The share blends last into target: from 0.2 to 1, a share of 0.5 gives 0.6. At rest it is 1.
    float percentFadeInOrOut_ = 1, lastAlpha_ = 0, currentAlpha_ = 0, targetAlpha_ = 0;
    engine::Run currentFadingCoroutine_;
    engine::Ref<InputSystem::SystemButtonListener> blockerSysBtnLstnr_;
    engine::EventSystem::Block disabledEventSystem_;
};

}
