#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Graphic.h"

namespace Sub::UI {

// Fades an element with all below it. A request before it is created is remembered.
class ImageVisibleFader : public ComponentEx {
public:
    enum class State { Idle, FadeOut, FadeIn, Hidden };

    void setVisible(bool visible, bool isImmediate = false);
    void resetTargetObjects(); // collects anew what it colours, when it has no canvas group
    bool IsVisible() const { return state_ == State::Idle || state_ == State::FadeIn; }
    bool IsCompletelyVisible() const { return state_ == State::Idle; }
    bool IsCompletelyHidden() const { return state_ == State::Hidden; }
    float FadeInTimeLength() const { return fadeInTimeLength_; }
    void FadeInTimeLength(float seconds) { fadeInTimeLength_ = seconds; }
    float FadeOutTimeLength() const { return fadeOutTimeLength_; }
    void FadeOutTimeLength(float seconds) { fadeOutTimeLength_ = seconds; }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    virtual void setAlpha(float rate);
    State state() const { return state_; }

private:
    struct ImageData {
        engine::Ref<engine::Graphic> target;
        engine::Colour ColorDefault;
    };
    void transition(State next);

    bool setOffGOActiveWhenHidden_ = true, useCanvasGroup_ = true;
    float fadeInTimeLength_ = 0.25f, fadeOutTimeLength_ = 0.1f;
    State state_ = State::Idle, initializedFirstState_ = State::Idle;
    float fadeTimeCount_ = 0;
    std::vector<ImageData> imageDatas_;
    engine::Ref<engine::CanvasGroup> canvasGroup_;
    bool initialized_ = false;
};

}
