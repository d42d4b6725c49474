/*
 * Shows the hit points as a number and a bar that sink gradually after a loss and jump up at once
 * after a gain. reset() sets the real and the shown values together; set() changes the real ones,
 * and eachUpdate() lets the shown ones follow. The pinch warning goes by the real ratio, so it
 * doesn't wait for the bar.
 */
#include "battle/hud/party/UIHPBar.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/hud/BarAnim.h"
#include "battle/hud/SimpleAnim.h"
#include "ui/text/NumericText.h"
#include <cmath>

COMPONENT(BattleUI::UIHPBar)

namespace BattleUI {

static constexpr engine::Colour cyan{0, 1, 1, 1};

void UIHPBar::fields(engine::Fields& f) {
    f("bar_", bar_);
    f("hp_", hp_);
    f("dmg_", dmg_);
    f("hpPinch_", hpPinch_);
}

void UIHPBar::setup() {
    if (hpPinch_) hpPinch_->setActive(false);
    if (const Battle* battle = Battle::Instance()) pinchRatio_ = battle->Defines()->getValue("showHpPinchRatio");
    // Both flags start equal, so the number stays cyan until isPerfect_g changes; updateText()
    // then turns it white.
    isPerfect_g = isPerfectPrev_g = true;
    if (hp_) hp_->setColour(cyan);
}

void UIHPBar::reset(float hitPoint, float hpRatio) {
    currentHp_ = displayHp_ = int(std::ceil(hitPoint));
    currentHpRatio_ = displayHpRation_ = hpRatio;
    setText(displayHp_);
    showPinch();
}

void UIHPBar::set(float hitPoint, float hpRatio) {
    if (hitPoint < float(currentHp_) && dmg_) dmg_->play();
    currentHp_ = int(hitPoint);
    currentHpRatio_ = hpRatio;
    showPinch();
}

void UIHPBar::showPinch() {
    if (hpPinch_) hpPinch_->setActive(currentHpRatio_ <= pinchRatio_);
}
void UIHPBar::setText(int hitPoint) {
    if (hp_) hp_->setValue(hitPoint);
}

void UIHPBar::eachUpdate() {
    updateText();
    updateSlider();
}

void UIHPBar::updateText() {
    if (isPerfect_g != isPerfectPrev_g) {
        isPerfectPrev_g = isPerfect_g;
        if (hp_) hp_->setColour(engine::Colour::white());
    }
    if (currentHp_ == displayHp_) return;
    const float share = currentHp_ < displayHp_ ? 0.125f : 1;
    // From 100 to 20 the first step gives 90. Cutting off the fraction makes the last step arrive:
    // 21 gives 20.875, shown as 20.
    displayHp_ = int(engine::lerp(float(displayHp_), float(currentHp_), share));
    setText(displayHp_);
}

void UIHPBar::updateSlider() {
    if (currentHpRatio_ != displayHpRation_) {
        const float share = currentHpRatio_ < displayHpRation_ ? 0.3f : 1;
        displayHpRation_ = engine::lerp(displayHpRation_, currentHpRatio_, share);
        // Steps of 0.3 only come closer and closer, so a rest below 0.001 is dropped to end the
        // movement.
        if (std::abs(displayHpRation_ - currentHpRatio_) < 0.001f) displayHpRation_ = currentHpRatio_;
    }
    if (bar_) bar_->setRatio(displayHpRation_);
}

}
