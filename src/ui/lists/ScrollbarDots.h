/*
 * Keeps the value and handle size itself, with no engine scrollbar behind them and no handle
 * object to offer. The size is only stored by its setter; the dots follow in the next eachUpdate.
 */
#pragma once
#include "ui/lists/FastScrollHolder.h"

namespace engine {
class Sprite;
}
namespace UI {
class UIImageEx;
}

namespace Sub::UI::PagingScrollHolder {

// A dot for each page; that of the page in view is lit and larger.
class ScrollbarDots : public FastScrollHolder::ScrollbarBase {
public:
    // Half-lives of the light's alpha and of the dot's scale, not full durations.
    static constexpr float DOT_CFADE_TIME_LENGTH = 0.08f, DOT_SFADE_TIME_LENGTH = 0.1f;
    // Scales at the moment of change; both then ease back to 1.
    static constexpr float DOT_SELECT_SCALE = 1.7f, DOT_DESELECT_SCALE = 0.9f;

    float Value() const override { return value_; }
    engine::Object* Handle() const override { return nullptr; }
    float HandleSize() const override { return handleSize_; }
    void setValue(float value) override;
    void setHandleSize(float size) override { handleSize_ = size; }

    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Dot {
        engine::Ref<::UI::UIImageEx> baseImg, lightImg;
    };
    void makeDots(int count);

    engine::Ref<::UI::UIImageEx> dotBase_;
    engine::Ref<engine::Sprite> dotSpUnlight_, dotSpLight_;
    float dotIntervalX_ = 10, anchorX_ = 0.5f;
    float value_ = 0, handleSize_ = 0;
    std::vector<Dot> dots_;
    // May point past the end of dots_ until setValue runs again.
    int lightIndex_ = 0;
};

}
