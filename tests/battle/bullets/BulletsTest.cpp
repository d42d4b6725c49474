#include "battle/BattleDivisionSetting.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/CollisionManager.h"
#include "battle/bullets/SetoffCollider.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/ShieldCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/machine/Device.h"
#include "engine/physics/CapsuleCollider.h"
#include "tests/battle/bullets/BulletField.h"
#include "tests/tools/Allocations.h"

using Common::AppTime;
using engine::Vector3;

namespace {

class Bullets : public BulletField {};

const std::string straight = R"("speed": 2.0, "speedMax": 2.0, "lifeTime": 9.0, "rangeMax": 5.0)";

// --- flight

TEST_F(Bullets, FlyAsFarAsTheyReachAndGoBack) {
    give({{"p_ball", "", straight}});
    BulletBase* ball = fire("p_ball");
    std::vector<float> places;
    while (!ball->isFinish()) {
        world.frame();
        places.push_back(ball->getPosition().z);
    }
    EXPECT_EQ(places, (std::vector<float>{2, 4, 5, 5}));
    EXPECT_TRUE(bullets->getActiveBulletList(CollisionAttributeType::PlayerBullet).empty());
    frames(0.14f);
    EXPECT_TRUE(ball->object()->isActive()); // it fades out
    frames(0.04f);
    EXPECT_FALSE(ball->object()->isActive());
}

TEST_F(Bullets, HomeOnlySoFastAndOnlyOnTheLiving) {
    give({{"p_homing", "", R"("typeId": 1.0, "speed": 0.2, "speedMax": 0.2, "lifeTime": 9.0, "rangeMax": 99.0,
        "correctRatio": 1.0, "correctMax": 1.0, "correctStart": 0.1, "correctAngleMax": 3.0)"}});
    UnitBase* target = addDummy("a", {30, 0, -5});
    BulletBase* missile = fire("p_homing", {}, {0, 0, 1}, target->getTargetBaseFirst());
    Vector3 before = missile->getDirection();
    float most = 0;
    for (int i = 0; i < 60; i++) {
        world.frame();
        const float turn = engine::angle(before, missile->getDirection());
        if (i < 5) EXPECT_EQ(turn, 0);
        most = std::max(most, turn);
        before = missile->getDirection();
    }
    EXPECT_NEAR(most, 3, 0.05f);
    EXPECT_LT(engine::angle(before, Vector3(30, 0, -5) - missile->getPosition()), 1);

    target->isAlive = false;
    target->transform()->setPosition({-30, 0, 0});
    frames(0.5f);
    EXPECT_LT(engine::angle(before, missile->getDirection()), 0.01f);
    target->isAlive = true; // too late
    frames(0.2f);
    EXPECT_LT(engine::angle(before, missile->getDirection()), 0.01f);
}

TEST_F(Bullets, AreShakenOffByAStepInTheirLastMetres) {
    give({{"p_homing", "", R"("typeId": 1.0, "speed": 0.2, "speedMax": 0.2, "lifeTime": 9.0, "rangeMax": 99.0,
        "correctRatio": 0.1, "correctMax": 0.1, "correctAngleMax": 3.0, "correctEndRange": 0.5)"}});
    UnitBase* girl = addPlayer(1);
    const BattleDivisionSetting light{.legTypeId = 1};
    girl->MoveCtrl()->setupDivisionSetting(light, 1, 1, 0);
    girl->MainCtrl()->setupDivisionSetting(light);
    for (const bool isStep : {false, true}) {
        girl->transform()->setPosition({0, 0, 9});
        BulletBase* missile = fire("p_homing", {}, {0, 0, 1}, girl->getTargetBaseFirst());
        while (missile->getPosition().z < 6.5f) world.frame();
        if (isStep) ASSERT_TRUE(girl->MoveCtrl()->requestStepMove({1, 0, 0}));
        girl->transform()->setPosition({1, 0, 9}); // as far as a run or a step brings her
        frames(0.1f);
        EXPECT_EQ(engine::angle(missile->getDirection(), Vector3(0, 0, 1)) > 3, !isStep);
    }
}

TEST_F(Bullets, HomeWhenSkillsMakeThem) {
    give({{"p_ball", "", R"("speed": 0.1, "speedMax": 0.1, "lifeTime": 9.0, "rangeMax": 99.0)"}});
    UnitBase* target = addDummy("a", {20, 0, 0});
    UnitCtrl::Skill::SkillBuffBulletParams buffs;
    buffs.isApply = true;
    buffs.correctRatioAdd = buffs.correctMaxAdd = 0.2f;
    buffs.speedPct = 1;
    BulletBase* ball = fire("p_ball", {}, {0, 0, 1}, target->getTargetBaseFirst());
    ball->setupSkillBuff(0, true, &buffs, false);
    frames(0.5f);
    EXPECT_FLOAT_EQ(ball->getSpeed(), 0.1f); // its greatest speed is the same
    EXPECT_LT(engine::angle(Vector3(20, 0, 0), ball->getDirection()), 5);
}

// The frames are of any length, and rarely end with the flight.
TEST_F(Bullets, LandOnTheirPointWithoutALeap) {
    give({{"p_ghost", "", R"("typeId": 4.0, "speed": 0.3, "speedMax": 3.0, "lifeTime": 0.7)"}});
    for (const float lifeTime : {0.7f, 0.708f, 0.711f}) {
        SCOPED_TRACE(lifeTime);
        const Vector3 point(6, 3, 12);
        UnitCtrl::Skill::SkillBuffBulletParams buffs;
        buffs.isApply = true;
        buffs.lifeTimeAdd = lifeTime - 0.7f;
        BulletBase* ghost = fire("p_ghost", {}, {-1, 0, 0.2f});
        ghost->setupSkillBuff(0, true, &buffs, false);
        ghost->setupGhostTarget(point);
        float last = 0;
        while (!ghost->isFinish()) {
            const Vector3 before = ghost->getPosition();
            world.frame();
            last = distance(ghost->getPosition(), before);
            EXPECT_LT(last, 1.2f); // a little more than on the way
        }
        EXPECT_EQ(ghost->getPosition(), point);
        frames(0.3f);
    }
}

TEST_F(Bullets, CircleTheirOwnerAndEndBesideTheirTarget) {
    give({{"p_moon", "", R"("typeId": 3.0, "speed": 0.5, "speedMax": 0.5, "lifeTime": 9.0, "satelliteNode": "Moon",
        "satelliteAttach": true, "satelliteRadius": 2.0, "satelliteAxis": [0.0, 1.0, 0.0])"},
          {"p_side", "", R"("typeId": 5.0, "speed": 1.0, "speedMax": 1.0, "lifeTime": 9.0, "rangeMax": 99.0)"}});
    engine::Object* node = engine::Object::create("Moon", shooter->transform());
    BulletBase* moon = fire("p_moon");
    moon->setupSatellite();
    world.frame();
    const Vector3 first = moon->getPosition(), middle = node->transform()->position();
    EXPECT_NEAR(distance(first, middle), 2, 0.001f);
    frames(1);
    EXPECT_NEAR(distance(moon->getPosition(), middle + (middle - first)), 0, 0.05f); // half a round
    engine::destroyNow(node);
    world.frame();
    EXPECT_TRUE(moon->isFinish());

    UnitBase* target = addDummy("a", {4, 0, 10.3f});
    BulletBase* side = fire("p_side", {}, {0, 0, 1}, target->getTargetBaseFirst());
    frames(1);
    EXPECT_EQ(side->getPosition(), Vector3(0, 0, 10.3f));
}

// --- hits

// All three stand within one step.
TEST_F(Bullets, HitTheNearestFirstAndOnlyThatWhereTheyEndWithIt) {
    const std::string flight = R"("speed": 6.0, "speedMax": 6.0, "lifeTime": 1.0, "rangeMax": 12.0)";
    give({{"p_pierce", R"("hitCountMax": 1.0)", flight}, {"p_end", R"("hitDelete": 1)", flight}});
    addDummy("c", {0, 0, 5});
    addDummy("a", {0, 0, 2});
    addDummy("b", {0, 0, 3.5f});
    fire("p_pierce");
    frames(0.5f);
    EXPECT_EQ(hits, "abc");
    hits.clear();
    BulletBase* end = fire("p_end");
    frames(0.5f);
    EXPECT_EQ(hits, "a");
    EXPECT_TRUE(end->isFinish());
}

TEST_F(Bullets, OfABeamHitAgainAndAgainAndEndWhereSomethingIntercepts) {
    give({{"p_beam", R"("effectId": "eff1_beam", "hitDelay": 0.25, "hitCountMax": 3.0)",
           R"("typeId": 2.0, "lifeTime": 9.0, "rangeMax": 16.0)"}});
    UnitBase* dummy = addDummy("a", {0, 0, 8});
    std::vector<int> frames;
    dummy->onDamageCallback = [&](auto&&...) { frames.push_back(int(engine::Time::frame())); };
    BulletBase* beam = fire("p_beam");
    Field::frames(1.2f);
    ASSERT_EQ(frames.size(), 3u);
    EXPECT_NEAR(frames[1] - frames[0], 15, 1);
    EXPECT_NEAR(frames[2] - frames[1], 15, 1);

    auto* shield = engine::instantiate(findTemplate("SetoffCollider").get())->get<SetoffCollider>();
    shield->setup(CollisionAttributeType::Enemy, {0, 0, 4}, {}, {1, 2}, 99);
    Field::frames(0.1f);
    const float blocked = beam->transform()->localScale().z;
    EXPECT_GT(blocked, 0.1f);
    EXPECT_LT(blocked, 0.3f);
    engine::destroyNow(shield->object());
    Field::frames(0.1f);
    EXPECT_EQ(beam->transform()->localScale().z, 1);
}

TEST_F(Bullets, AreCancelledByTheOtherSide) {
    give({{"p_ball", R"("hitDelete": 1)", R"("speed": 0.5, "speedMax": 0.5, "lifeTime": 2.0, "rangeMax": 50.0)"},
          {"p_guard", R"("setoffType": 1, "setoffValues": [1.0, 2.0], "setoffDeleteType": 2)",
           R"("typeId": 2.0, "lifeTime": 5.0, "rangeMax": 9.0)"}});
    addDummy("a", {0, 0, 10});
    BulletBase* guard = fire("p_guard", {0, 0, 5});
    guard->transform()->setLocalPosition({0, 0, 5});
    BulletBase* ball = fire("p_ball");
    frames(0.1f);
    // On the players' side it lets their bullets pass.
    EXPECT_FALSE(guard->isFinish());
    frames(1);
    EXPECT_EQ(hits, "a");
    EXPECT_TRUE(ball->isFinish());

    hits.clear();
    auto* theirs = bullets->allocSetoffCollider();
    theirs->setup(CollisionAttributeType::EnemyBullet, {0, 0, 5}, {}, {1, 2}, 99);
    fire("p_ball");
    frames(1);
    EXPECT_EQ(theirs->getSetoffCount(), 1);
    EXPECT_EQ(hits, "");
}

// The effect of a shield is what they strike.
TEST_F(Bullets, EndOnAShieldThatWearsOut) {
    give({{"p_theirs", R"("usage": 1, "hitDelete": 1, "hitCountMax": 1.0)", straight}});
    auto* shield = engine::Object::create("shield")->add<UnitCtrl::ShieldCtrl>();
    shield->setup(shooter, "shield_wind");
    load();
    shield->protectShield();
    world.frame();
    UnitBase* enemy = addDummy("a", {0, 0, 9});
    int shots = 0;
    while (!shield->IsBroken() && shots < 50) {
        BulletBase* shot = fire("p_theirs", {0, 0, 4}, {0, 0, -1});
        shot->setOwnerUnit(enemy);
        shot->bulletAttackParams.atk = 100;
        frames(0.3f);
        EXPECT_TRUE(shot->isFinish());
        ++shots;
    }
    EXPECT_TRUE(shield->IsBroken());
    EXPECT_GT(shots, 1);
}

TEST_F(Bullets, DoLessDamageFurtherAway) {
    give({{"p_ball", "", R"("speed": 1.0, "speedMax": 1.0, "lifeTime": 9.0, "rangeMax": 100.0, "decayStartRatio": 0.5,
        "decayMaxRatio": 0.4, "decayBSTStartRatio": 0.2, "decayBSTEndRatio": 0.6, "decayBSTMaxRatio": 0.5)"},
          {"p_still", "", R"("typeId": 2.0, "lifeTime": 9.0, "rangeMax": 0.0, "decayMaxRatio": 0.4)"}});
    BulletBase* ball = fire("p_ball");
    for (const auto [way, damage, ailment] :
         {std::array{10.f, 1.f, 1.f}, {40.f, 1.f, 0.75f}, {75.f, 0.8f, 0.5f}, {99.f, 0.608f, 0.5f}}) {
        while (ball->getPosition().z < way - 0.5f) world.frame();
        EXPECT_NEAR(ball->calcDecayBulletDamageRatio(), damage, 0.001f) << way;
        EXPECT_NEAR(ball->calcDecayBadstatusRatio(), ailment, 0.001f) << way;
    }
    EXPECT_EQ(fire("p_still")->calcDecayBulletDamageRatio(), 1); // without any way
    EXPECT_EQ(BulletBase::createLinkDamageList(0.5f, 0.5f, 0.2f), (std::vector{1.f, 0.5f, 0.25f, 0.2f}));
    EXPECT_EQ(BulletBase::createLinkDamageList(0.5f, 1, 0.2f), (std::vector{1.f, 0.5f})); // never gets there
}

// --- what they release

TEST_F(Bullets, ReleaseAnotherOneWhereTheyHit) {
    const std::string flight = R"("speed": 1.0, "speedMax": 1.0, "lifeTime": 1.0, "rangeMax": 9.0)";
    give({{"p_shell", R"("hitDelete": 1, "eventType": 1, "eventBulletId": "p_burst")", flight},
          {"p_burst", R"("effectId": "eff1_missile", "hitCountMax": 1.0)", flight},
          {"p_same", R"("hitDelete": 1, "eventType": 1, "eventBulletId": "p_same")", flight}},
         1);
    addDummy("a", {0, 0, 4});
    addDummy("b", {0, 0, 6});
    fire("p_shell");
    frames(1);
    EXPECT_EQ(hits, "aab"); // the burst begins within the first one
    hits.clear();
    BulletBase* same = fire("p_same"); // the only one of its look can't be its own child
    frames(0.3f);
    EXPECT_EQ(hits, "a");
    EXPECT_TRUE(same->isFinish());
    hits.clear();
    shooter->isForceVanishBullet = true;
    fire("p_shell");
    frames(1);
    EXPECT_EQ(hits, "");
}

TEST_F(Bullets, WaitForTheShotThatTheyRelease) {
    setTable("playerShotEvent", R"({
        "pshot_test_1_1": {"commandType": 1, "eventType": 2, "effectId": "p_shell"},
        "pshot_after_1_1": {"commandType": 1, "eventType": 1, "eventTiming": 1.0}})");
    give({{"p_shell", R"("eventType": 10, "eventBulletId": "pshot_after_1")", straight}}, 1);
    shooter->ActionCtrl()->setupShotEvents("pshot_test");
    const auto shots = shooter->ActionCtrl()->getShotCtrl()->shared_from_this();
    for (const bool isRecycled : {false, true}) {
        BulletBase* shell = fire("p_shell");
        shell->setShotCtrl(shots);
        frames(0.5f);
        const int released = shell->evShotId;
        EXPECT_TRUE(shots->isActiveEvShot(released));
        EXPECT_TRUE(shell->object()->isActive());
        if (isRecycled) fire("p_shell")->stop();
        EXPECT_EQ(shots->isActiveEvShot(released), !isRecycled);
        frames(0.8f);
        EXPECT_FALSE(shell->object()->isActive());
    }
}

// Those that are only asked for as a battle begins aren't among them.
TEST_F(Bullets, GiveTheirOwnerSkillsWhenTheyEnd) {
    setTable("skillPassive", R"({"always": {"checkTiming": 2, "effectTime": -1.0, "activateLimit": -1},
                                 "first": {"checkTiming": 1, "effectTime": -1.0, "activateLimit": -1}})");
    give({{"p_gift", R"("skillEventType": 1, "skillEventIds": ["always", "first"])", straight}});
    fire("p_gift");
    frames(0.2f);
    const auto& buffs = shooter->SkillCtrl()->BuffSkills();
    ASSERT_EQ(buffs.size(), 1u);
    EXPECT_EQ(buffs[0]->HashSheetId(), base::hashName("always"));
}

// --- pools

TEST_F(Bullets, MakeRoomForNewOnes) {
    give({{"p_ball", "", R"("speed": 0.01, "speedMax": 0.01, "lifeTime": 2.0, "rangeMax": 99.0)"}}, 16);
    std::vector<BulletBase*> flying;
    for (int i = 0; i < 16; i++) flying.push_back(fire("p_ball", {float(i), 0, 0}));
    frames(0.1f);
    EXPECT_EQ(fire("p_ball"), flying[0]);
    frames(0.1f);
    EXPECT_EQ(bullets->getActiveBulletList(CollisionAttributeType::PlayerBullet).size(), 16u);

    AppTime::Instance()->pause();
    frames(0.2f);
    bullets->freeAll();
    std::vector<BulletCollider*> colliders;
    while (auto* collider = bullets->allocCollider()) colliders.push_back(collider);
    EXPECT_EQ(colliders.size(), 32u); // all are back
    for (auto* collider : colliders) bullets->freeCollider(collider);
    for (int i = 0; i < 16; i++) fire("p_ball");
    AppTime::Instance()->play();
    frames(2.5f);
    for (BulletBase* bullet : flying) EXPECT_FALSE(bullet->object()->isActive());
}

// There they are made as they are fired, and destroyed as they end.
TEST_F(Bullets, ComeAndGoWhereMemoryIsShort) {
    const engine::Device before = engine::device();
    engine::device().memoryMegabytes = 1024;
    give({{"p_end", R"("hitDelete": 1, "hitEffectId": "eff1_hit")",
           R"("speed": 0.2, "speedMax": 0.2, "lifeTime": 2.0, "rangeMax": 20.0)"}});
    engine::device() = before;
    const auto all = [] { return engine::Object::findAll<BulletBase>().size(); };
    EXPECT_EQ(all(), 0);
    addDummy("a", {0, 0, 6});
    for (int volley = 0; volley < 2; volley++) {
        for (int i = 0; i < 6; i++) { // the oldest make room
            ASSERT_TRUE(fire("p_end"));
            frames(0.05f);
            EXPECT_EQ(all(), size_t(std::min(i + 1, 4)));
        }
        frames(1);
        EXPECT_EQ(hits, volley ? "aaaaaaaa" : "aaaa");
        EXPECT_EQ(all(), 0);
        EXPECT_TRUE(bullets->getActiveBulletList(CollisionAttributeType::PlayerBullet).empty());
    }
    fire("p_end");
    bullets->freeAll();
    world.frame();
    EXPECT_EQ(all(), 0);
    EXPECT_TRUE(fire("p_end"));
}

static thread_local long allocations_g; // others work meanwhile
TEST_F(Bullets, AllocateNothingWhileTheyFly) {
    give({{"p_ball", R"("hitDelay": 0.1)", R"("speed": 0.5, "speedMax": 0.5, "lifeTime": 9.0, "rangeMax": 900.0)"}},
         32);
    for (int i = 0; i < 10; i++) addDummy("", {0, 0, float(i) * 8 + 4}, 2);
    const auto fly = [&](int count) {
        for (int i = 0; i < count; i++) {
            engine::Contacts::pass();
            CollisionManager::Instance()->update();
            bullets->eachLateUpdate();
        }
    };
    for (int volley = 0; volley < 2; volley++) {
        for (int i = 0; i < 32; i++) fire("p_ball", {float(i % 3) * 0.5f, 0, float(i % 7)});
        if (volley == 0) fly(300);
    }
    fly(2);
    __sanitizer_install_malloc_and_free_hooks([](const volatile void*, size_t) { allocations_g++; },
                                              [](const volatile void*) {});
    const long before = allocations_g;
    for (int i = 0; i < 60; i++) { // those that are fired meanwhile take the place of the oldest
        fire("p_ball");
        fly(2);
    }
    EXPECT_EQ(allocations_g, before);
}

}
