#pragma once

namespace BattleUI {

class UIScore {
public:
    void setScore(int score) { score_ = score; }
    int Score() const { return score_; }

private:
    int score_ = 0;
};

}
