#include "battle/control/UnitMainCtrl.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/drawing/Renderer.h"
#include "gfx/effects/EffectBody.h"
#include "tests/Errors.h"
#include "tests/battle/bullets/BulletField.h"

using Common::EffectBody;
using engine::Vector3;

namespace {

class BulletPools : public BulletField {
protected:
    int count(const char* effect) {
        bullets->fixRequestCreatePool();
        const int* found = bullets->FixedEffectCount().find(effect);
        return found ? *found : 0;
    }
};

TEST_F(BulletPools, AreAsLargeAsTheirPartyNeedsThem) {
    give({{"p_ball", R"("effectId": "eff1_hit")", ""}});
    const auto request = [&](UnitBase* unit, const char* command, int count) {
        bullets->requestCreatePool(unit, "p_ball", command, count, 0);
        return this->count("eff1_hit");
    };
    UnitBase* second = addPlayer(1);
    UnitBase* helper = addPlayer(2);
    helper->MainCtrl()->Supporter = true;
    EXPECT_EQ(request(shooter, "1", 3), 3);
    EXPECT_EQ(request(shooter, "1", 3), 6);
    EXPECT_EQ(request(shooter, "2", 4), 6);
    EXPECT_EQ(request(shooter, "11", 2), 8); // a skill's, beside any other
    EXPECT_EQ(request(second, "1", 5), 8);   // they take turns
    EXPECT_EQ(request(helper, "1", 3), 11);
    EXPECT_EQ(request(addEnemy(), "1", 99), 19);
}

TEST_F(BulletPools, HoldWhatBulletsReleaseToo) {
    give({{"p_many", R"("eventType": 20, "hitCountMax": 5.0, "eventBulletId": "p_spark")", ""},
          {"p_endless", R"("eventType": 20, "eventBulletId": "p_spark2")", ""},
          {"p_shot", R"("eventType": 10, "eventBulletId": "p_spark3")", ""},
          {"p_spark", R"("effectId": "spark")", ""},
          {"p_spark2", R"("effectId": "spark2")", ""},
          {"p_spark3", R"("effectId": "spark3")", ""},
          {"p_ring", R"("effectId": "ring", "eventBulletId": "p_back")", ""},
          {"p_back", R"("effectId": "back", "eventBulletId": "p_ring")", ""}},
         0);
    for (const char* id : {"p_many", "p_endless", "p_shot", "p_ring"}) bullets->requestCreatePool(shooter, id, 1, 3, 0);
    EXPECT_EQ(count("spark"), 15);
    EXPECT_EQ(count("spark2"), 3);
    EXPECT_EQ(count("spark3"), 0);
    EXPECT_EQ(count("ring"), 3);
    EXPECT_EQ(count("back"), 3);
}

TEST_F(BulletPools, GoOnWithoutWhatNobodyHas) {
    expectError("there is no template eff1_nobody"); // once for each of both
    expectError("there is no template eff1_nowhere");
    give({{"p_none", R"("effectId": "eff1_nobody", "hitEffectId": "eff1_nowhere")", ""}, {"p_ball", "", ""}});
    for (int i = 0; i < 2; i++) {
        bullets->requestCreatePool(shooter, "p_none", 1, 3, 0);
        bullets->setNeedFixRequestCreatePool();
        EXPECT_FALSE(bullets->isLoadRequestComplete());
        load();
    }
    EXPECT_EQ(fire("p_none"), nullptr);
    EXPECT_NE(fire("p_ball"), nullptr);
}

TEST_F(BulletPools, OfEffectsGrowAndGiveTheOldestOneUp) {
    effects->requestCreateEffectTemplate("eff1_hit", 2);
    effects->requestCreateEffectTemplate("eff1_hit", 3); // while the first two load
    load();
    const auto play = [&](const char* id) { return effects->playOneShot(id, nullptr, {}, {}, Vector3::one()); };
    std::set<engine::Object*> shown;
    engine::Object* first = play("eff1_hit");
    for (int i = 0; i < 2; i++) shown.insert(play("eff1_hit"));
    EXPECT_EQ(shown.size(), 2u);
    EXPECT_EQ(effects->create("eff1_hit", nullptr, {}, {}, Vector3::one()), nullptr);
    EXPECT_EQ(play("eff1_hit"), first);
    EXPECT_EQ(play("none"), nullptr);
    EXPECT_EQ(play(""), nullptr);
    frames(3);
    EXPECT_FALSE(first->isActive()); // over by itself
    EXPECT_NE(effects->create("eff1_hit", nullptr, {}, {}, Vector3::one()), nullptr);
}

TEST_F(BulletPools, OfEffectsFlashOnceAFrameForEachMuzzle) {
    effects->requestCreateEffectTemplate("eff1_muzzle", 8);
    load();
    const auto shown = [&] {
        int count = 0;
        for (auto* body : engine::Object::findAll<EffectBody>()) count += body->name().starts_with("eff1_muzzle");
        return count;
    };
    engine::Transform* left = engine::Object::create("left")->transform();
    engine::Transform* right = engine::Object::create("right")->transform();
    for (engine::Transform* node : {left, left, right})
        effects->requestMuzzleFlashEffect(node, {"eff1_muzzle", node->position(), Vector3::forward()});
    EXPECT_EQ(shown(), 0);
    world.frame();
    EXPECT_EQ(shown(), 2);
}

TEST_F(BulletPools, OfEffectsHideWhileACutPlays) {
    effects->requestCreateEffectTemplate("eff1_hit", 2);
    load();
    EffectBody* hidden = effects->create("eff1_hit", nullptr, {}, {}, Vector3::one());
    EffectBody* seen = effects->create("eff1_hit", nullptr, {}, {}, Vector3::one());
    for (EffectBody* body : {hidden, seen}) body->playOneShot(0.5f);
    const auto isShown = [](EffectBody* body) { return body->getInChildren<engine::Renderer>()->isEnabled(); };
    EffectManager::PauseData cut;
    cut.excludePauseBodies = {seen};
    effects->pushPauseEffect(cut);
    frames(1);
    EXPECT_FALSE(isShown(hidden));
    EXPECT_TRUE(hidden->object()->isActive());
    EXPECT_FALSE(seen->object()->isActive()); // it has played to its end
    effects->popPauseEffect(cut);
    EXPECT_TRUE(isShown(hidden));
    frames(1);
    EXPECT_FALSE(hidden->object()->isActive());
}

}
