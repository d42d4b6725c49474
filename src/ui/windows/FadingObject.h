#pragma once
#include "core/ComponentEx.h"
#include "engine/NameId.h"

namespace engine {
class Animator;
class CanvasGroup;
}

namespace Sub::UI::SimpleWindow {

// The part of a window that comes and goes by animation, and how opaque it is. The animator beside it has a state for
// each way, "FadeIn_ZoomOut1" or "FadeOut_SlideDown1", which goes on to "FadeIn_Complete" or "FadeOut_Complete". All
// windows share their lengths.
class FadingObject : public ComponentEx {
public:
    enum class FadeInAnim { SlideUp1, SlideRight1, SlideRollUp1, ZoomOut1 };
    enum class FadeOutAnim { SlideDown1, SlideRight1, SlideRollDown1, ZoomOut1 };

    // Plays states, also a little later.
    class AnimatorRapper {
    public:
        explicit AnimatorRapper(engine::Animator* animator = nullptr);
        engine::Animator* Animator() const { return animator_; }
        void playAnim(engine::NameId state, float delayTimeSpan = 0); // what still waits is dropped
        void update(float deltaTime);
        bool isAnimComplete(); // not while one waits

    private:
        void play(engine::NameId state);
        engine::Ref<engine::Animator> animator_;
        engine::NameId nextAnim_;
        float delayTimeLeft_ = 0;
    };

    void setup(); // once, before all below; by itself when the component starts
    void setAlpha(float alpha);
    void playAnim(FadeInAnim anim); // 0.01 s later
    void playAnim(FadeOutAnim anim);
    bool isAnimComplete();
    float getTimeLength(FadeInAnim anim) const;
    float getTimeLength(FadeOutAnim anim) const;

    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void mustBeSetUp() const;

    float alpha_ = 1; // written by the animations
    engine::Ref<engine::CanvasGroup> canvasGroup_;
    AnimatorRapper animator_;
    bool isInitialized_ = false;
};
ENUM_NAMES(FadingObject::FadeInAnim, {"SlideUp1", 0}, {"SlideRight1", 1}, {"SlideRollUp1", 2}, {"ZoomOut1", 3})
ENUM_NAMES(FadingObject::FadeOutAnim, {"SlideDown1", 0}, {"SlideRight1", 1}, {"SlideRollDown1", 2}, {"ZoomOut1", 3})

}
