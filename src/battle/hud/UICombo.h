#pragma once
#include "battle/BattleScoreReason.h"
#include "core/ComponentEx.h"
#include <deque>

namespace UI::NumericText {
class Root;
}
namespace engine {
class Animator;
class CanvasGroup;
}

namespace BattleUI::Combo {

// By how much the factor has just changed.
class Elem : public ComponentEx {
public:
    static constexpr float FINISH_TIME = 1;

    void play(float add); // adds up while it shows
    void setIn(bool isIn);
    bool IsPlay() const { return isIn_; }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<UI::NumericText::Root> numText_;
    float val_ = 0, elapsedTime_ = 0;
    bool isIn_ = false;
};

// The factor of the score. Changes that come fast show one after the other.
class UICombo : public ComponentEx {
public:
    static constexpr float SHOW_INTERVAL = 0.2f;

    void show(float curMulti, BattleScoreReason flag, float add);
    void stop();
    void reset() { stop(); }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Que {
        float multiple, add;
    };
    bool showMultiple(float multiple);
    void fade(bool isIn, float dt);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::CanvasGroup> canvas_;
    engine::Ref<UI::NumericText::Root> multiple_;
    engine::Ref<Elem> elem_;
    std::vector<int> infos_; // reasons that get a pop-up, as flags
    std::deque<Que> queues_;
    float elapsedTime_ = 0;
};

}
