#pragma once
#include "battle/hud/targets/UILockBase.h"

class EnemyBase;
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class CanvasGroup;
class ParticleSystem;
}

namespace BattleUI {
class BarAnimBase;
class BarAnimSize;
}

namespace BattleUI::Lock {

// How long a boss can be hurt more than usual.
class UIChanceGauge : public UILockBase {
public:
    void play(UnitBase* owner, TargetBase* target) override;
    void setShowTime(float showTime) { showTime_ = showTime; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<BarAnimSize> bar_;
    engine::Ref<engine::CanvasGroup> canvas_;
    float elapsedTime_ = 0, showTime_ = 0;
};

// A boss charges its great attack: so much damage in so many seconds breaks it.
class UILimitGauge : public UILockBase {
public:
    using OnEnd = std::function<void(bool isBroken)>;

    void play(UnitBase* owner, TargetBase* target) override;
    void setParam(float time, float hpVal, bool isRatio, OnEnd onEnd);
    void stop() override { stopCore(false); }
    bool IsActive() const { return isActive_; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void stopCore(bool isBreak);
    void setTime(float time);
    bool setScale();
    bool setBar();
    void placeWords();

    engine::Ref<engine::Object> words_;        // go when it bursts
    engine::Ref<engine::RectTransform> title_; // its name and bar
    engine::Ref<UI::UITextEx> name_;
    engine::Ref<BarAnimBase> bar_;
    engine::Ref<engine::RectTransform> circleRoot_;
    engine::Ref<UI::NumericText::Root> time_;
    engine::Ref<engine::ParticleSystem> breakPt_;
    float circleScaleMax_ = 5, circleScaleMin_ = 1;
    engine::Ref<EnemyBase> enemy_;
    float startHp_ = 0, endHp_ = 0, elapsedTime_ = 0, finishTime_ = 0;
    float raised_ = 0; // the words
    bool isActive_ = false, isBreaked_ = false;
    OnEnd onEnd_;
};

}
