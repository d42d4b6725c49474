/*
 * Lets a player choose a whole number with a slider or step by step with two buttons. value_ holds
 * the exact count, while the slider shows it only as a float. A drag or a button press ends in
 * change(), which stores the value, refreshes the buttons, plays the sound and tells the listener.
 * setup() has to come before reset(), which moves everything without telling anyone.
 */
#include "ui/controls/ItemNumSlider.h"
#include "core/Diagnostics.h"
#include "engine/widgets/Selectable.h"
#include "sound/Player.h"
#include "ui/controls/CountUpButton.h"
#include <cmath>

namespace Common::UI {

COMPONENT(ItemNumSlider)

void ItemNumSlider::fields(engine::Fields& f) {
    f("coreSlider_", coreSlider_);
    f("plusBtn_", plusBtn_);
    f("minusBtn_", minusBtn_);
    f("processSeName_", processSeName_);
}

ItemNumSlider* ItemNumSlider::create(const engine::Ref<ItemNumSlider>& prefab, engine::RectTransform* parent,
                                     const Range& range, OnValueChanged onValueChanged) {
    ItemNumSlider* made = engine::instantiate(prefab, parent);
    made->setup(range.value, range.minValue, range.maxValue, std::move(onValueChanged));
    return made;
}

void ItemNumSlider::setup(int64_t value, int64_t minValue, int64_t maxValue, OnValueChanged onValueChanged) {
    // The flag is raised here already, because reset() below refuses to run without it.
    if (std::exchange(isInitialized_, true)) return Diagnostics::Error::stop("");
    onValueChanged_ = std::move(onValueChanged);
    // The slider's float can't tell large numbers one from the next, so a button changes the value itself.
    plusBtn_->onProcess = [this] { step(1); };
    minusBtn_->onProcess = [this] { step(-1); };
    plusBtn_->processSeName.clear();
    minusBtn_->processSeName.clear();
    coreSlider_->onChanged.add([this](float x) {
        if (forceSkipOnChange_) return;
        const double whole = std::round(double(x));
        // A maximum of 16777219 becomes 16777220 as a float, so the slider's full end can exceed
        // it; such a position counts as the exact maximum.
        const bool isBeyond = whole >= double(maxValue_); // also where its float lies above the maximum
        change(isBeyond ? maxValue_ : std::max(int64_t(whole), minValue_));
    });
    reset(value, minValue, maxValue);
}

void ItemNumSlider::reset(int64_t value, int64_t minValue, int64_t maxValue) {
    if (!isInitialized_) return Diagnostics::Error::stop("");
    value_ = std::max(minValue, std::min(value, maxValue));
    maxValue_ = maxValue;
    minValue_ = minValue;
    refreshButtons();
    place();
}

void ItemNumSlider::refreshButtons() {
    minusBtn_->setIsInteractive(value_ != minValue_);
    plusBtn_->setIsInteractive(value_ != maxValue_);
}

void ItemNumSlider::place() {
    forceSkipOnChange_ = true;
    const bool canMove = minValue_ != maxValue_; // else the handle stands at the full end
    // With 5 to 5 the slider runs from 4 to 5 and stands at 5.
    coreSlider_->setRange(float(canMove ? minValue_ : minValue_ - 1), float(maxValue_));
    coreSlider_->setValue(float(value_));
    coreSlider_->setInteractable(canMove);
    forceSkipOnChange_ = false;
}

void ItemNumSlider::step(int by) {
    if (value_ == (by > 0 ? maxValue_ : minValue_)) return;
    // The slider may round the new value, as 16777217 becomes 16777216, so its listener must not
    // write that back over the exact count.
    forceSkipOnChange_ = true;
    coreSlider_->setValue(float(value_ + by));
    forceSkipOnChange_ = false;
    change(value_ + by);
}

void ItemNumSlider::change(int64_t value) {
    if (value == value_) return;
    value_ = value;
    refreshButtons();
    Sound::Player::playSE(processSeName_);
    // Called through a copy and as the last step, so the listener may even destroy this slider.
    if (auto told = onValueChanged_) told(value_);
}

}
