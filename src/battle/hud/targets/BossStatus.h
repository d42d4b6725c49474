#pragma once
#include "battle/hud/targets/EnemyStatus.h"

namespace engine {
class RectTransform;
}

namespace BattleUI {

// One mark for a further bar of a boss.
class BossHpEx : public engine::Component {
public:
    void setActive(bool isLit);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> img_;
};

// The panel of a boss. Many hit points are several bars, one behind the other. It appears with the boss's warning, or
// by itself after five seconds.
class BossStatus : public EnemyStatus {
public:
    static constexpr int exGaugeCountMax_g = 11;

    void set(EnemyBase* enemy) override;
    void off();
    void show();
    void setTutorialPosition(bool isTutorial) { isTutorial_ = isTutorial; }

    void update() override;
    void setHp(float ratio) override;
    void setResist(EnemyBase* enemy) override;
    void fields(engine::Fields& f) override;

private:
    void makeMarks(float maxHp);

    engine::Ref<UIStatusIconCtrl> weakCtrl_;
    engine::Ref<engine::Object> weakText_, exPrefab_;
    engine::Ref<engine::RectTransform> root_, exGaugeRoot_;
    float tutorialPosY_ = -60;
    std::vector<engine::Ref<BossHpEx>> exArray_;
    float notWarningTime_ = 0, oneEx_ = 1, preRatio_ = 0;
    int preIndex_ = 0;
    bool isTutorial_ = false, isCalledWarning_ = false;
};

}
