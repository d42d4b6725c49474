#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"

namespace UI {
class UIButtonEx;
class UIGraphicPointerInsideChecker;
class UIRawImageEx;
}

namespace Sub::UI {

// Dims what lies behind a window, and tells of short taps on itself.
class BackBlackCurtain : public ComponentEx {
public:
    static constexpr float FADE_IN_TIME_LENGTH = 0.5f;
    enum class State { Idle, FadeIn, FadeOut };
    using Callback = std::function<void()>;

    static BackBlackCurtain* create(engine::Transform* parent, Callback tappedCallback = nullptr,
                                    bool showCloseBtn = false);
    // Destroyed afterwards; 0: at once. While it fades out already, nothing changes.
    void close(float fadeOutTimeLength = 0.1f, Callback onClosedCallback = nullptr);
    bool ShowCloseButton() const { return showCloseButton_; }
    void ShowCloseButton(bool show);

    Callback TappedCallback; // also of the close button

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct TemplateCache;
    void transition(State next);

    engine::Ref<::UI::UIRawImageEx> bgImage_;
    engine::Colour bgColor_{1, 1, 1, 1}; // when it is fully there; it tints the picture
    engine::Ref<::UI::UIGraphicPointerInsideChecker> bgPIC_;
    engine::Ref<::UI::UIButtonEx> closeButton_;
    State state_ = State::Idle;
    float stateTimeCount_ = 0, fadeOutTimeLength_ = 0;
    bool showCloseButton_ = false;
    Callback onClosedCallback_;
    InputSystem::FingerInput fingerInput_{false};
};

}
