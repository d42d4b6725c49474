#include "battle/hud/BarAnim.h"
#include "engine/RectTransform.h"
#include "ui/UIImageEx.h"

COMPONENT(BattleUI::BarAnimBase)
COMPONENT(BattleUI::BarAnim)
COMPONENT(BattleUI::BarAnimStage)
COMPONENT(BattleUI::BarAnimSize)

namespace BattleUI {

using engine::Colour;

void BarAnimBase::fields(engine::Fields& f) {
    f("col0_", col0_);
    f("col1_", col1_);
}
void BarAnim::fields(engine::Fields& f) {
    BarAnimBase::fields(f);
    f("curve_", curve_);
}
void BarAnimStage::fields(engine::Fields& f) {
    BarAnimBase::fields(f);
    f("sepRatio_", sepRatio_);
}
void BarAnimSize::fields(engine::Fields& f) {
    BarAnimStage::fields(f);
    f("width_", width_);
}

void BarAnimBase::created() {
    if (isInitialized_) return;
    setup();
    reflesh();
}

void BarAnimBase::setup() {
    isInitialized_ = true;
    img_ = get<UI::UIImageEx>();
}

void BarAnimBase::setRatio(float ratio) {
    if (ratio == ratio_) return;
    ratio_ = ratio;
    if (isInitialized_) reflesh();
}

void BarAnimBase::setColor(Colour colour) {
    if (isInitialized_ && img_) img_->setColour(colour);
}

void BarAnimBase::reflesh() {
    if (!img_) return;
    img_->setColour(getColor(ratio_));
    img_->setFillAmount(ratio_);
}
void BarAnimSize::reflesh() {
    BarAnimBase::reflesh();
    rectTransform()->setWidth(width_ * Ratio());
}

Colour BarAnimBase::getColor(float ratio) const { return lerp(col0_, col1_, ratio); }
Colour BarAnim::getColor(float ratio) const { return BarAnimBase::getColor(curve_.evaluate(ratio)); }
Colour BarAnimStage::getColor(float ratio) const { return ratio < sepRatio_ ? col0_ : col1_; }

}
