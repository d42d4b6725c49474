/*
 * Declares the control for choosing an amount within a range. create() makes one from a prefab and
 * sets it up in one go; an instance that is already there needs setup() once, and can then take
 * new limits through reset().
 */
#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Slider;
}

namespace Common::UI {

class CountUpButton;

// Chooses how many: with a slider, and one by one with the buttons beside it.
class ItemNumSlider : public ComponentEx {
public:
    using OnValueChanged = std::function<void(int64_t value)>;
    struct Range {
        int64_t value = 0, minValue = 0, maxValue = 0;
    };

    static ItemNumSlider* create(const engine::Ref<ItemNumSlider>& prefab, engine::RectTransform* parent,
                                 const Range& range, OnValueChanged onValueChanged);
    void setup(int64_t value, int64_t minValue, int64_t maxValue, OnValueChanged onValueChanged); // once
    void reset(int64_t value, int64_t minValue, int64_t maxValue);                                // tells nobody
    int64_t Value() const { return value_; }
    int64_t MaxValue() const { return maxValue_; }
    int64_t MinValue() const { return minValue_; }

    void fields(engine::Fields& f) override;

private:
    void place();
    void step(int by);
    void change(int64_t value);
    void refreshButtons();

    engine::Ref<engine::Slider> coreSlider_;
    engine::Ref<CountUpButton> plusBtn_, minusBtn_;
    std::string processSeName_ = "common_slider_tick";
    // After reset() value_ lies within minValue_ and maxValue_, and both ways of changing it keep
    // it there.
    int64_t value_ = 0, maxValue_ = 0, minValue_ = 0;
    // forceSkipOnChange_ is up while the code itself moves the slider, so that its listener
    // ignores the move.
    bool isInitialized_ = false, forceSkipOnChange_ = false;
    OnValueChanged onValueChanged_;
};

}
