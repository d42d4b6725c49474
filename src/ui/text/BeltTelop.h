#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Image;
class Text;
}

namespace Sub::UI {

// A belt with a caption, which slides in from the left and out to the right. A new text slides over while the belt
// stays.
class BeltTelop : public ComponentEx {
public:
    enum class State { Idle, FadeOut, FadeIn, Hidden, TextChanging };
    static constexpr float FADE_IN_SHIFT_LENGTH = 79, FADE_OUT_SHIFT_LENGTH = 62;
    static constexpr float FADE_IN_TIME_LENGTH = 0.2f, FADE_OUT_TIME_LENGTH = 0.2f;
    static constexpr float TEXT_CHANGE_FADE_IN_SHIFT_LENGTH = 40, TEXT_CHANGE_FADE_OUT_SHIFT_LENGTH = 35;
    static constexpr float TEXT_CHANGE_FADE_IN_TIME_LENGTH = 0.15f, TEXT_CHANGE_FADE_OUT_TIME_LENGTH = 0.1f;

    void setVisible(bool visible, bool isImmediate = false);
    void showText(const std::string& str, bool isImmediate = false);

    void created() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void transition(State next);
    void show(float shift, float alpha, bool bgAlphaIsMax = false);
    void fadeOutCore(float rate, float shift, bool bgAlphaIsMax) { show(shift * rate, 1 - rate, bgAlphaIsMax); }
    void fadeInCore(float rate, float shift, bool bgAlphaIsMax);
    void showNextText();

    engine::Ref<engine::Image> bg_;
    engine::Ref<engine::Text> text_;
    State state_ = State::Hidden;
    float fadeTimeCount_ = 0;
    engine::Colour textColorDefault_, bgColorDefault_;
    engine::Vector3 textPosDefault_;
    std::optional<std::string> nextText_; // while the old one still goes
};

}
