#pragma once
#include "engine/Component.h"
#include "engine/Stream.h"
#include "engine/drawing/Texture.h"
#include "engine/widgets/EventSystem.h"

namespace InputSystem {
class SystemButtonListener;
}

namespace Fx {

// What fades between two pictures: this whole-screen fader, or the one of the pages.
class IFader {
public:
    virtual void play(bool tgtFaderVis, float seconds, std::function<void()> onComplete) = 0;

protected:
    ~IFader() = default;
};

// Covers the screen with a colour. Nobody can press anything from the start of a fade until it is transparent again.
class Fader : public engine::Component, public IFader {
public:
    static constexpr float THRESHOLD = 0.0001f;
    static constexpr int GUI_DEPTH = 2;

    // An empty run when the fade is over at once. A running fade ends without its callback.
    engine::Run play(float targetAlpha, float seconds, bool isRealTime, std::function<void()> callback = nullptr);
    void play(bool tgtFaderVis, float seconds, std::function<void()> onComplete) override {
        play(tgtFaderVis ? 1.0f : 0.0f, seconds, false, std::move(onComplete));
    }
    engine::Stream<engine::Unit> playAsObservable(float targetAlpha, float seconds, bool isRealTime);
    void stop(std::function<void()> callback = nullptr); // calls back only where a fade was running
    bool IsRunning() const { return percentFadeInOrOut_ < 1; }
    engine::Routine fading(); // until the fade is over
    float Alpha() const { return currentAlpha_; }
    void setColor(float r, float g, float b);
    void FadeImage(engine::Texture* image) { image_ = image; } // in place of a colour
    engine::Texture* FadeImage() const { return image_; }

    void eachLateUpdate() override;
    void destroyed() override { release(); }

private:
    engine::Routine fade(float seconds, bool isRealTime, std::function<void()> callback);
    void block();
    void release();

    float percentFadeInOrOut_ = 1;
    float lastAlpha_ = 0, currentAlpha_ = 0, targetAlpha_ = 0;
    engine::Colour color_{0, 0, 0, 1};
    engine::Ref<engine::Texture> image_;
    engine::Serial draw_;
    engine::Run currentFadingRoutine_;
    engine::EventSystem::Block disabledEventSystem_;
    engine::Ref<InputSystem::SystemButtonListener> blockerSysBtnLstnr_; // takes the back key meanwhile
};

}
