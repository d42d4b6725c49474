/*
 * Declares a curtain with three states, one clock and one pending callback. Idle needs no updates;
 * the two fades share the clock, which each transition sets back to 0.
 */
#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace UI {
class UIRawImageEx;
}

namespace Title {

// Dims what lies behind a window.
class ResourcesBackBlackCurtain : public ComponentEx {
public:
    static constexpr float FADE_IN_TIME_LENGTH = 0.5f;
    enum class State { Idle, FadeIn, FadeOut };

    void reset(engine::RectTransform* parent); // fades in, below this parent
    // A length of 0 or less destroys the curtain at once and then calls back.
    void close(float fadeOutTimeLength, std::function<void()> onClosedCallback);
    void transition(State nextState);
    bool ShowCloseButton() const { return false; }
    void ShowCloseButton(bool) {}

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIRawImageEx> bgImage_;
    engine::Colour bgStartColor_{1, 1, 1, 1}, bgColor_{1, 1, 1, 1};
    State state_ = State::Idle;
    float stateTimeCount_ = 0, fadeOutTimeLength_ = 0;
    // Set by a close() with a length and emptied when it is called.
    std::function<void()> onClosedCallback_;
};

}
