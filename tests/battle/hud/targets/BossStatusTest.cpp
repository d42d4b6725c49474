/*
 * Checks the panel with a boss's hit points: how many bars it divides them into, what is lit as
 * they fall, and when it appears. The fixture sets up a real enemy with a bare model and waits
 * until its loading is over. come() then gives the boss new hit points and hands it to the panel,
 * which each test does first.
 */
#include "battle/hud/targets/BossStatus.h"
#include "avatar/TemplateSkinMeshs.h"
#include "battle/BattleDefines.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BarAnim.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/UnitBattleParam.h"
#include "engine/Transform.h"
#include "engine/physics/SphereCollider.h"
#include "tests/Errors.h"
#include "tests/battle/BattleField.h"

using BattleUI::BossStatus;

class BossPanel : public BattleField {
protected:
    BossPanel() {
        begin();
        battle->Defines()->setup();
        panel = engine::instantiate(findTemplate("hud/HudBoss"))->get<BossStatus>();
        boss = addEnemy({0, 0, 10});
        auto params = std::make_shared<EnemyParams>();
        params->param = std::make_shared<BattleParamEn>();
        params->enemyId = "enemy_001";
        engine::Object* model = engine::Object::create("Model");
        model->add<engine::SphereCollider>();
        model->add<Common::Avatar::TemplateSkinMeshs>();
        // Has to be announced before Setup(), during which the error comes.
        expectError("there is no act_cmn_disappear");
        EXPECT_TRUE(boss->EnemyBase()->Setup({.model = model, .params = params, .actions = {}, .group = ""}));
        while (units->isLoadingLogicOrAction()) world.frame();
    }
    void come(float hitPoint) {
        // The maximum goes first, so that the reset and then the panel start from the new one.
        boss->getBattleParam()->maxHitPoint = hitPoint;
        boss->resetHitPoint();
        panel->set(boss->EnemyBase());
    }
    int marks(bool isLit) const {
        int count = 0;
        // Marks of an earlier boss can still be among the children while they are dying, so they
        // are left out.
        for (engine::Transform* mark : panel->transform()->find("Marks")->children())
            count += !mark->object()->isDying() && (!isLit || mark->find("Lit")->object()->isActive());
        return count;
    }
    float bar() const { return panel->transform()->find("Hp/Bar")->get<BattleUI::BarAnimBase>()->Ratio(); }

    BossStatus* panel = nullptr;
    UnitBase* boss = nullptr;
};

// Each further bar takes a thousand hit points more than the one before.
TEST_F(BossPanel, ShowsManyHitPointsAsSeveralBars) {
    // Bars of 1000, 2000 and 3000 make 6000, that is three bars and two marks, as the bar in use
    // has no mark. 9100 needs a fourth. However many hit points there are, 11 marks is the most.
    const std::pair<float, int> bosses[] = {{900, 0}, {1000, 0}, {1001, 1}, {6000, 2}, {9100, 3}, {1e7f, 11}};
    for (const auto& [hitPoint, count] : bosses) {
        come(hitPoint);
        EXPECT_EQ(marks(false), count) << hitPoint;
    }
    come(6000);
    const struct {
        float left, bar;
        int lit;
    } cases[] = {{1, 1, 2}, {0.9f, 0.7f, 2}, {0.5f, 0.5f, 1}, {0.1f, 0.3f, 0}, {0, 0, 0}, {0.75f, 0.25f, 2}};
    for (const auto& c : cases) {
        panel->setHp(c.left);
        EXPECT_NEAR(bar(), c.bar, 1e-4) << c.left;
        EXPECT_EQ(marks(true), c.lit) << c.left;
    }
}

TEST_F(BossPanel, AppearsByItselfAfterFiveSeconds) {
    come(6000);
    const auto isSeenAfter = [&](double seconds) {
        for (double time = 0; time < seconds; time += 1.0 / 60) {
            world.frame();
            // Called by hand, so the panel's time runs while its object is inactive.
            panel->update();
        }
        return panel->object()->isActive();
    };
    EXPECT_FALSE(isSeenAfter(1));
    UnitManager::enemyPause_g = true;
    EXPECT_FALSE(isSeenAfter(10)) << "not while enemies stand still";
    UnitManager::enemyPause_g = false;
    // 1 + 3.8 is 4.8 seconds, the ten paused ones not counted; 0.4 more passes five.
    EXPECT_FALSE(isSeenAfter(3.8));
    EXPECT_TRUE(isSeenAfter(0.4));
    panel->off();
    EXPECT_FALSE(isSeenAfter(10)) << "there is nobody";
}
