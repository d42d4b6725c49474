#include "battle/hud/UIScore.h"
#include "ui/text/NumericText.h"

COMPONENT(BattleUI::UIScore)

namespace BattleUI {

using engine::Colour;
static constexpr Colour yellow{1, 0.92f, 0.016f, 1};

void UIScore::fields(engine::Fields& f) { f("scoreText_", scoreText_); }

void UIScore::reset() {
    currentScore_ = 0;
    forceDisplayScore();
}
void UIScore::forceDisplayScore() {
    displayScore_ = currentScore_;
    setDisplayText(displayScore_, Colour::white());
}
void UIScore::setDisplayText(int score, Colour colour) {
    if (!scoreText_) return;
    scoreText_->setValue(score, true);
    scoreText_->setColour(colour);
}

void UIScore::eachUpdate() {
    const int gap = currentScore_ - displayScore_;
    if (gap == 0) return;
    for (const int step : {100, 10, 1}) {
        if (std::abs(gap) < step) continue;
        displayScore_ += gap > 0 ? step : -step;
        break;
    }
    setDisplayText(displayScore_, displayScore_ == currentScore_ ? Colour::white() : yellow);
}

}
