/*
 * Tests how bad statuses build up by hits, break out, act and end. A bullet carries a wreak id,
 * and onDamage adds its value to the status until a threshold is reached; other tests skip this
 * way and call activateBadStatus directly. What follows is read from the unit as a restriction,
 * lost hit points or buffs. Where a test replaces the badStatus table it does so before it makes
 * its unit, and frames passes between cause and check.
 */
#include "app/OptionParameters.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/control/MouseCtrl.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "engine/Transform.h"
#include "tests/battle/skills/SkillField.h"

namespace {

class BadStatus : public SkillField {
protected:
    void hit(UnitBase* unit, const char* wreakId) {
        // One bullet serves all hits of a test and is made with the first. Only its parameters are
        // new each time, and they carry nothing but the wreak id.
        if (!bullet_) bullet_ = engine::Object::create("bullet")->add<BulletBase>();
        auto params = std::make_shared<BulletParams>();
        params->badStatusWreak = wreakId;
        bullet_->setup(params);
        unit->BadStatusCtrl()->onDamage(bullet_, AdditionalInfo(unit, {}));
    }
    engine::Ref<BulletBase> bullet_;
};

// 30 a hit up to 100, and half as much again for the next time.
TEST_F(BadStatus, StunsWithTheFourthHitAndThenWithTheFifth) {
    setTable("badStatus", R"({"bst_stun": {"statusId": "stun", "type": 1, "priority": 1, "time": 3.0,
        "addThresholdRatio": 0.5, "tapRecover": 1.0, "recoverTime": 0.5}})");
    UnitBase* unit = addCharacter(0, {});
    unit->setMouseCtrl(unit->object()->add<MouseCtrl>());
    unit->getMouseCtrl()->setParentUnit(unit);
    frames(0.1f);
    // Four hits of 30 make 120 and pass the threshold of 100. The ratio of 0.5 then raises it to
    // 150, which the fifth hit meets exactly, so reaching the threshold is enough.
    for (int needed : {4, 5}) {
        for (int hits = 1; hits <= needed; ++hits) {
            EXPECT_FALSE(unit->isActionRestrict()) << hits;
            hit(unit, "wreak_stun");
            frames(0.05f);
        }
        EXPECT_TRUE(unit->isActionRestrict());
        hit(unit, "wreak_stun"); // counts for nothing now
        EXPECT_FLOAT_EQ(unit->BadStatusCtrl()->getWreakValue("stun"), 0);
        // The stun lasts 3 seconds. The checks at about 2.85 and 3.15 seconds enclose its end.
        frames(2.8f);
        EXPECT_TRUE(unit->isActionRestrict());
        frames(0.3f);
        EXPECT_FALSE(unit->isActionRestrict());
    }
    unit->BadStatusCtrl()->resetActivateThreshold();
    EXPECT_FLOAT_EQ(unit->BadStatusCtrl()->getActivateThreshold("stun"), 100);

    Singleton<Config::OptionParameters>::Instance()->IsAutoPilot = true; // its finger taps
    frames(0.05f);
    unit->BadStatusCtrl()->activateBadStatus("stun", false);
    unit->getMouseCtrl()->emulateTap({}, 0.05f, true);
    frames(0.3f);
    // Of the 3 seconds, 0.5 went by the recoverTime of a single tap and 0.3 by themselves, so
    // about 2.2 are left.
    EXPECT_NEAR(unit->BadStatusCtrl()->getActiveBadStatusTime("stun"), 3 - 0.5f - 0.3f, 0.05f);
    // The options are shared by the whole process, so a later test would find the autopilot on if
    // this weren't set back.
    Singleton<Config::OptionParameters>::Instance()->IsAutoPilot = false;
}

TEST_F(BadStatus, PoisonsFourTimesButNoWreck) {
    UnitBase* unit = addEnemy({}, 1234);
    frames(0.1f);
    unit->BadStatusCtrl()->activateBadStatus("poison", false);
    frames(0.1f);
    // The flat 10 and a hundredth of 1234 make 22.34, and whole points are taken, rounded up to
    // 23. The first loss comes at once and three more follow, 92 in all.
    EXPECT_FLOAT_EQ(unit->getHitPoint(), 1234 - 23); // 10 and 12.34
    frames(5);
    EXPECT_FLOAT_EQ(unit->getHitPoint(), 1234 - 4 * 23);

    unit->BadStatusCtrl()->activateBadStatus("poison", false);
    // The poison still has losses to come when the 30 points run out. Death must be reported by
    // one of them and not again by those after it.
    unit->setHitPoint(30);
    int deaths = 0;
    unit->onDeadCallback = [&](BulletBase*, engine::Vector3) { ++deaths; };
    frames(5);
    EXPECT_EQ(deaths, 1);
}

TEST_F(BadStatus, OfOneKindTheStrongerStays) {
    // The damage of "longer" isn't damage: 10001 names category 1 and type 1, which "weak" and
    // "strong" have, and its damageInterval is the time to add.
    setTable("badStatus", R"({
        "bst_weak": {"statusId": "weak", "category": 1, "type": 1, "priority": 1, "time": 5.0, "damageInterval": 9.0},
        "bst_strong": {"statusId": "strong", "category": 1, "type": 1, "priority": 2, "time": 5.0, "damageInterval": 9.0},
        "bst_longer": {"statusId": "longer", "category": 3, "time": 1.0, "damage": 10001.0, "damageInterval": 2.0},
        "bst_held": {"statusId": "held", "category": 2, "type": 1, "time": 1.0, "skillId": "skill_weakened"}})");
    UnitBase* unit = addCharacter(0, {});
    UnitBadStatusCtrl& ills = *unit->BadStatusCtrl();
    frames(0.1f);
    // True only means that the id was found and dealt with, not that a status is active now. The
    // unknown id further down gives false.
    EXPECT_TRUE(ills.activateBadStatus("longer", false));
    EXPECT_FALSE(ills.isActiveBadStatus()); // nothing to make longer
    EXPECT_TRUE(ills.activateBadStatus("weak", false));
    EXPECT_TRUE(ills.activateBadStatus("strong", false));
    EXPECT_FALSE(ills.isActiveBadStatus("weak"));
    EXPECT_TRUE(ills.activateBadStatus("weak", false)); // its value is used up all the same
    EXPECT_FALSE(ills.isActiveBadStatus("weak"));
    EXPECT_TRUE(ills.activateBadStatus("longer", false));
    // The full 5 seconds of "strong" and the 2 from "longer".
    EXPECT_FLOAT_EQ(ills.getActiveBadStatusTime("strong"), 7);
    EXPECT_FALSE(ills.activateBadStatus("nowhere", false));

    // This status works through a skill, which lowers the defence by 0.3 and has to go when the
    // status ends after a second.
    ills.activateBadStatus("held", false);
    frames(0.1f);
    EXPECT_FLOAT_EQ(buffs(unit).defencePct, -0.3f);
    frames(1);
    EXPECT_FLOAT_EQ(buffs(unit).defencePct, 0);
}

TEST_F(BadStatus, WaitsWhileSheCantFallIll) {
    UnitBase* unit = addCharacter(0, {});
    frames(0.1f);
    unit->MainCtrl()->enableSuperArmor(true);
    // Five hits would make 150, but under super armor the value stops just below the threshold of
    // 100. It isn't lost, so the first hit without the armor is enough for the stun.
    for (int i = 0; i < 5; ++i) hit(unit, "wreak_stun");
    EXPECT_FLOAT_EQ(unit->BadStatusCtrl()->getWreakValue("stun"), 99.99f);
    frames(0.1f);
    EXPECT_FALSE(unit->isActionRestrict());
    unit->MainCtrl()->enableSuperArmor(false);
    hit(unit, "wreak_stun");
    frames(0.05f);
    EXPECT_TRUE(unit->isActionRestrict());
}

TEST_F(BadStatus, IsResisted) {
    UnitBase* unit = addCharacter(0, {});
    unit->setBadStatusResist("resist_boss");
    hit(unit, "wreak_stun");
    hit(unit, "wreak_blow");
    // A resistance of 0.8 lets a fifth of the 30 through. The blow is resisted completely.
    EXPECT_NEAR(unit->BadStatusCtrl()->getWreakValue("stun"), 30 * 0.2f, 0.001f);
    EXPECT_FLOAT_EQ(unit->BadStatusCtrl()->getWreakValue("blow"), 0);
    // The number is the category times 10000 plus the type, so 20003 is category 2 and type 3. A
    // negative number gives -1 for both.
    EXPECT_EQ(UnitBadStatusCtrl::divideBadstatusCategoryType(20003), std::pair(2, 3));
    EXPECT_EQ(UnitBadStatusCtrl::divideBadstatusCategoryType(-5), std::pair(-1, -1));
}

TEST_F(BadStatus, ABlowThrowsEnemiesAwayFromWhoeverStruck) {
    UnitBase* girl = addCharacter(0, {});
    UnitBase* enemy = addEnemy({0, 0, 2});
    frames(0.1f);
    BulletBase* blow = engine::Object::create("blow")->add<BulletBase>();
    auto params = std::make_shared<BulletParams>();
    params->badStatusWreak = "wreak_blow";
    params->blowOutTime = 0.45f, params->blowOutForce = 0.3f;
    blow->setup(params);
    // The direction of the push depends on the owner. Without one there would be no striker to be
    // thrown away from.
    blow->setOwnerUnit(girl);
    enemy->BadStatusCtrl()->onDamage(blow, AdditionalInfo(enemy, {}));
    frames(0.2f);
    EXPECT_TRUE(enemy->isActionRestrict());
    frames(0.4f);
    EXPECT_FALSE(enemy->isActionRestrict());
    // Within the 0.45 seconds of the blow the enemy slides about 7.3 further along z, straight
    // away from the girl, so x stays at 0.
    EXPECT_NEAR(enemy->transform()->position().z, 2 + 7.3f, 0.6f);
    EXPECT_NEAR(enemy->transform()->position().x, 0, 0.01f);
}

}
