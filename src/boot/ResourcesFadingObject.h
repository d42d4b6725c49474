/*
 * Declares a component whose animation is just a direction and a time counter. The enum's type,
 * not its value, picks the direction and the length.
 */
#pragma once
#include "core/ComponentEx.h"

namespace engine {
class CanvasGroup;
}

namespace Title {

// The part of a window that slides and fades. All of its animations look the same.
class ResourcesFadingObject : public ComponentEx {
public:
    // Where a fade in starts and a fade out ends; 0 is the place of rest.
    static constexpr float SLIDE_OFFSET_Y = -83.0f;
    enum class FadeInAnim { SlideUp1, SlideRight1, SlideRollUp1, ZoomOut1 };
    enum class FadeOutAnim { SlideDown1, SlideRight1, SlideRollDown1, ZoomOut1 };

    void setup(); // once; by itself when the component starts
    void setAlpha(float alpha);
    bool isAnimComplete() const { return timeCnt_ >= (isFadeIn_ ? fadeInLength_ : fadeOutLength_); }
    // Drops an animation that is still running; the next update places the object near the start
    // of the new one.
    void playAnim(FadeInAnim) { isFadeIn_ = true, timeCnt_ = 0; }
    void playAnim(FadeOutAnim) { isFadeIn_ = false, timeCnt_ = 0; }
    float getTimeLength(FadeInAnim) const { return fadeInLength_; }
    float getTimeLength(FadeOutAnim) const { return fadeOutLength_; }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void place(float y, float alpha);

    float alpha_ = 1, fadeInLength_ = 0.35f, fadeOutLength_ = 0.1f;
    bool isInitialized_ = false, isFadeIn_ = false;
    engine::Ref<engine::CanvasGroup> canvasGroup_;
    // 0 counts as a fade out in progress until setup() raises it.
    float timeCnt_ = 0;
};

}
