/*
 * Declares the hit point display, which keeps real values beside the shown ones that follow them.
 * setup() comes first, then reset() for a starting value and set() for later changes.
 */
#pragma once
#include "core/ComponentEx.h"

namespace UI::NumericText {
class Root;
}

namespace BattleUI {

class BarAnimBase;
class SimpleAnim;

// The current character's hit points.
class UIHPBar : public ComponentEx {
public:
    static inline bool isPerfect_g = true; // nobody has been hit

    void setup();
    void reset(float hitPoint, float hpRatio); // shows them at once
    void set(float hitPoint, float hpRatio);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void updateText();
    void updateSlider();
    void setText(int hitPoint);
    void showPinch();

    // The value of isPerfect_g that updateText() last saw; a difference triggers the change of
    // colour.
    static inline bool isPerfectPrev_g = true;
    engine::Ref<BarAnimBase> bar_;
    engine::Ref<UI::NumericText::Root> hp_;
    engine::Ref<SimpleAnim> dmg_;
    engine::Ref<engine::Object> hpPinch_;
    // Holds unless setup() finds a battle, whose own value then replaces it. A ratio equal to it
    // already counts as a pinch.
    float pinchRatio_ = 0.2f;
    int currentHp_ = 0, displayHp_ = 0;
    float currentHpRatio_ = 0, displayHpRation_ = 0;
};

}
