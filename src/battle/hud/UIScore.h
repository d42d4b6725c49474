#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace UI::NumericText {
class Root;
}

namespace BattleUI {

// Counts up to the score.
class UIScore : public ComponentEx {
public:
    void setScore(int score) { currentScore_ = score; }
    int Score() const { return currentScore_; }
    void reset();
    void forceDisplayScore();

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setDisplayText(int score, engine::Colour colour);

    engine::Ref<UI::NumericText::Root> scoreText_;
    int currentScore_ = 0, displayScore_ = 0;
};

}
