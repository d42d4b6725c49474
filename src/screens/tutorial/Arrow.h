#pragma once
#include "screens/tutorial/Target.h"
#include <optional>

namespace engine {
class Animator;
class CanvasGroup;
}
namespace InputSystem {
class SystemButtonListener;
}
namespace Sub::UI::FastScrollHolder {
class ElemBaseInnerTrick;
}
namespace UI {
class UIButtonEx;
class UIFlipButton;
class UITextEx;
}
namespace Common::UI::TabButton {
class Elem;
}

namespace Common::TutorialMask {

// Points at something to press. It can also shade all else, take all taps, and pass on those at its target.
class Arrow : public ComponentEx {
public:
    using Target = TutorialMask::Target; // not the engine's
    enum class Mode {
        OnlyArrow,          // the player presses the target itself
        Block,              // nothing but the target can be pressed
        BlockAndNotTellTgt, // and the target doesn't hear of it
    };
    struct Param {
        std::optional<std::string> desc; // the text TUTO_MSG_…
        bool hFlip = false;
        Mode mode = Mode::OnlyArrow;
        std::function<void()> onFinish = {}; // once, when the player has done it
    };

    void setup(const Target& target, const Param& param); // what it is, its components tell
    void setup(::UI::UIButtonEx* target, const Param& param);
    void setup(Common::UI::TabButton::Elem* target, const Param& param);
    void setup(Sub::UI::FastScrollHolder::ElemBaseInnerTrick* target, const Param& param);
    void setup(const std::string& desc); // words alone, without an end
    void hide();                         // it destroys itself after that

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setupCore(engine::RectTransform* target, const Param& param, std::function<void()> tell,
                   const engine::Stream<engine::Unit>& finish);
    static engine::RectTransform* animRootOf(const engine::Object& target); // what moves when it is pressed
    void giveUp(const std::string& why);
    void shade(bool on);
    void setPosition(engine::RectTransform& target, bool hFlip);
    struct Span {
        float bottom, top; // in units of the overlay
    };
    void placeWords(Span target, std::optional<Span> window, float height);
    void finish(const std::function<void()>& onFinish);

    engine::Ref<InputSystem::SystemButtonListener> sysBtnLsnr_;
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<engine::RectTransform> top_, bottom_, left_, right_; // the shade around the target
    engine::Ref<::UI::UITextEx> text_;
    engine::Ref<engine::Object> bg_;
    engine::Ref<engine::RectTransform> arrow_;
    engine::Ref<::UI::UIFlipButton> btn_; // lies over the target
    engine::Ref<engine::Animator> mainAnim_;
    bool isVis_ = true;
    std::function<void()> updater_;
};

}
