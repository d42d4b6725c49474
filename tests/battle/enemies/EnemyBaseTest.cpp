// How enemies with their parts live and end.
#include "battle/TemplatePoolManager.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletParams.h"
#include "battle/cameras/WindTrailParam.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/Radar.h"
#include "battle/enemies/RadarManager.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitManager.h"
#include "core/ServiceLocator.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "tests/Errors.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gtest/gtest.h>

namespace {

using Type = EnemyParams::Type;
using Hits = std::vector<float>;
using Ref = engine::Ref<UnitBase>;

// The tests build enemies with the field's helpers, let time pass, and then look at the units or
// at what debugEvent_g has told. That hook is static and captures locals of the test, so it must
// be set to null before they go.
struct Enemy : testing::Test, EnemyField {
    // The owner is the body for each part, however deep it hangs, while the parent is the unit
    // that it hangs on. The toe thus has the body as owner and the leg as parent.
    UnitBase* makePart(UnitBase* body, UnitBase* parent, const char* id) {
        return makeEnemy(params(Type::MBossPart), {.id = id, .owner = body, .parent = parent});
    }
    // A boss with three parts, the second of which has two of its own. Parts are there before the whole is activated.
    struct Boss {
        // These are references that become false once the unit is destroyed, so a test can ask
        // whether a part is gone without touching it.
        Ref body, arm, leg, toe, heel, head;
        // The order is that in which makeBoss creates the units, and also that in which
        // GetHitPoints lists them. A change here shifts the numbers that the test of hit points
        // expects.
        std::vector<Ref> all() const { return {body, arm, leg, toe, heel, head}; }
        EnemyBase& enemy() const { return *body->EnemyBase(); }
    };
    Boss makeBoss() {
        Boss boss;
        boss.body = makeEnemy(params(Type::MBossBody), {.id = "g_1_0"});
        boss.arm = makePart(boss.body, boss.body, "g_1_0_0");
        boss.leg = makePart(boss.body, boss.body, "g_1_0_1");
        boss.toe = makePart(boss.body, boss.leg, "g_1_0_2");
        boss.heel = makePart(boss.body, boss.leg, "g_1_0_3");
        boss.head = makePart(boss.body, boss.body, "g_1_0_4");
        float points = 10;
        for (const Ref& unit : boss.all()) {
            // The body gets 20, the arm 30, and so on up to 70 for the head, so each value tells
            // whose it is.
            unit->setHitPoint(points += 10);
            // makeEnemy has activated each unit already, but at that time the later parts didn't
            // exist yet. This second round finds the boss complete.
            unit->EnemyBase()->Activate(); // the body first, as the registry does it
        }
        return boss;
    }
};

// Two bosses of the same build stand for the same enemy in two places: what the host tells is
// written into the guest, which must then lose the same parts.
TEST_F(Enemy, TellsItsHitPointsWithAllPartsInOneOrder) {
    load();
    const Boss host = makeBoss(), guest = makeBoss();
    Hits points;
    host.enemy().GetHitPoints(points, false);
    EXPECT_EQ(points, (Hits{20, 30, 40, 50, 60, 70}));

    // The leg falls, and what hangs on it. The lists stay as long, also when those are gone.
    host.leg->EnemyBase()->RequestDestroy(EnemyDestroyMode::Normal, false, nullptr);
    // Just the leg is brought down. Toe and heel have to follow because they hang on it.
    host.leg->setHitPoint(0);
    play(3);
    EXPECT_FALSE(host.leg || host.toe || host.heel);
    host.head->setHitPoint(7);
    // The list is filled anew and not added to: six values come back, with 0 in the places of the
    // three that are gone.
    host.enemy().GetHitPoints(points, false);
    EXPECT_EQ(points, (Hits{20, 30, 0, 0, 0, 7}));
    // The return value is the number of entries taken, here one for each of the six units. The
    // zeros make the guest's leg, toe and heel fall.
    EXPECT_EQ(guest.enemy().SetHitPoints(points, 0), 6);
    play(3);
    EXPECT_FALSE(guest.leg || guest.toe || guest.heel);
    // What follows reaches through these references, so the test stops here if one of them is
    // empty.
    ASSERT_TRUE(guest.body && guest.arm && guest.head);
    guest.enemy().GetHitPoints(points, false);
    EXPECT_EQ(points, (Hits{20, 30, 0, 0, 0, 7}));
    guest.enemy().SetHitPoints(Hits{5, 6}, 0); // another player's list may be too short
    // The two values are for body and arm. The head is sixth in the order and keeps what it had.
    EXPECT_EQ(guest.head->getHitPoint(), 7);
}

TEST_F(Enemy, LeavesAsItsKindAndItsEndSay) {
    write("dying", "@UnitActionData  finishTime=5\n    Extermination  invokeTime=2\n");
    load();
    using Mode = EnemyDestroyMode;
    struct {
        Type type;
        Mode mode;
        bool isSeen;
        // A range and not one value, since the end is noticed frame by frame. A small enemy fades
        // for a while, also when nothing of it is to be seen; large ones, bodies and whatever is
        // forced go almost at once.
        double from, to; // seconds until it is gone
    } cases[] = {
        {Type::SZako, Mode::Normal, true, 0.25, 0.6}, {Type::SZako, Mode::Exit, true, 0.9, 1.2},
        {Type::SZako, Mode::Exit, false, 0.9, 1.2},   {Type::SZako, Mode::Force, true, 0, 0.1},
        {Type::LZako, Mode::Normal, true, 0, 0.1},    {Type::MBossBody, Mode::Normal, true, 0, 0.1},
    };
    for (auto& c : cases) {
        const Ref unit = makeEnemy(params(c.type), {.isSeen = c.isSeen});
        play(0.2);
        unit->EnemyBase()->RequestDestroy(c.mode, false, nullptr);
        // Dead from the moment of the request, even where the object stays for another second.
        EXPECT_FALSE(unit->isAlive);
        // Given up after 3 seconds, which lies above each upper bound, so a unit that stays fails
        // the check.
        const double seconds = playUntil([&] { return !unit; }, 3);
        EXPECT_TRUE(c.from <= seconds && seconds <= c.to) << int(c.type) << ", " << int(c.mode) << ": " << seconds;
    }
    // A frame without time, as after a lost connection, throws nothing out of the world.
    const Ref unit = makeEnemy(params(), {});
    play(0.2);
    Common::AppTime::timeScale_g = 0;
    unit->EnemyBase()->RequestDestroy(Mode::Normal, false, nullptr);
    world.frame(0.02);
    Common::AppTime::timeScale_g = 1;
    world.frame(0.02);
    // This also catches a position that is no number: a comparison with NaN is false, and the
    // check fails.
    EXPECT_LT(unit->transform()->position().length(), 1);
}

// Break the core, and the boss dies: his end reaches the core once more, which is falling already.
TEST_F(Enemy, FallsOnceAlsoWhenItsOwnEndDestroysTheWhole) {
    write("core",
          "@UnitActionData  finishTime=-1\n    Extermination  invokeTime=-1  invoke=Defeat  ExterminationType=All\n");
    load();
    const Boss boss = makeBoss();
    boss.arm->EnemyBase()->SetAction(manager->getUnitAction("core"));
    // The action must be running before the arm is struck, or its order wouldn't be there to
    // notice the defeat.
    play(0.2);
    std::vector<std::string> ends;
    EnemyBase::debugEvent_g = [&](const EnemyBase& enemy, const char* event, const std::string& what) {
        // The name of the event is compared as text, since two equal literals needn't have the
        // same address. Other units of the boss may report defeats of their own, so just those of
        // the arm are kept.
        if (event == std::string_view("defeat") && enemy.UnitBase() == boss.arm.get()) ends.push_back(what);
    };
    boss.arm->EnemyBase()->RequestDestroy(EnemyDestroyMode::Normal, false, nullptr);
    play(2);
    EnemyBase::debugEvent_g = nullptr;
    // One entry, with the mode of the first request. The end of the whole, which comes back to the
    // arm, must not add a second.
    EXPECT_EQ(ends, std::vector<std::string>{"Normal"});
    // Nobody asked the body to go; it falls through the arm's order, whose type is All.
    EXPECT_FALSE(boss.body);
}

TEST_F(Enemy, TrailsAreSeenAlsoWithoutCurveAndGradient) {
    write("trail", "@UnitActionData  finishTime=1\n"
                   "    EffectTrailSetup  TrailIndex=1  IgnitionScale=2  NormalColor=#ff0000\n");
    load();
    const Ref unit = makeEnemy(params(), {});
    unit->EnemyBase()->SetAction(manager->getUnitAction("trail"));
    play(0.2);
    const WindTrailParam& look = unit->EnemyBase()->ActionCtrl()->getWindTrailParam(1);
    // Curve and multiplier are checked as a product, as are gradient and colour below, because it
    // doesn't matter which of the two carries the value. Without a curve the product must not drop
    // to zero.
    EXPECT_GT(look.widthCurve.evaluate(0.1f) * look.widthMultiplier, 1);
    EXPECT_EQ(look.colorGradient->evaluate(0.5f) * look.color, engine::Colour(1, 0, 0, 1));
}

// With "Unbreakable" a deadly blow leaves one hit point and starts the action named by
// ActionIndex, which then ends the unit. If that name is empty, an error is reported and the unit
// dies of the blow.
TEST_F(Enemy, KeepsItsLastHitPointForTheActionThatEndsIt) {
    write("fight", "@UnitActionData  finishTime=-1\n    Unbreakable  ActionIndex=0\n");
    write("dying", "@UnitActionData  finishTime=5\n    Extermination  invokeTime=2\n");
    load();
    for (bool isWritten : {true, false}) {
        auto boss = params(Type::MBossBody);
        // ActionIndex=0 in "fight" points to the first name here, and the 1 among the actions
        // below to the second.
        boss->actionMain = {isWritten ? "dying" : "", "fight"};
        const Ref unit = makeEnemy(boss, {.actions = {-1, -1, 1, -1}});
        play(0.5);
        // The error comes with the blow, so it has to be expected before.
        if (!isWritten) expectError("has no dying action 0");
        unit->addDamage({.damage = 1000});
        play(1);
        EXPECT_EQ(bool(unit), isWritten);
        if (!unit) continue;
        EXPECT_EQ(unit->getHitPoint(), 1);
        EXPECT_TRUE(unit->isAlive);
        // The Extermination comes 2 seconds into the dying action. One second has been played
        // since the blow, so about one remains.
        EXPECT_NEAR(playUntil([&] { return !unit; }, 4), 1, 0.2);
    }
}

// The next enemy that gets its model must find it as it was.
TEST_F(Enemy, GivesItsModelBackAsItCame) {
    write("act", "@UnitActionData  finishTime=-1\n"
                 "    ScaleChange  actionTime=-1  NodeName=arm  Scale=(3, 3, 3)  Speed=20\n"
                 "    TurnDirect  actionTime=-1  NodeName=arm  LocalTransFlag=true  Angles=(0, 0, 40)  Speed=90\n"
                 "    EnableCollider  actionTime=-1  NodeName=Model\n");
    load();
    ServiceLocator<Common::TemplatePoolManager>::create();
    const Ref unit = makeEnemy(params(Type::LZako), {});
    unit->EnemyBase()->SetAction(manager->getUnitAction("act"));
    play(1);
    const engine::Transform* arm = unit->EnemyBase()->getNode("arm");
    const auto* collider = unit->EnemyBase()->getNode("Model")->get<engine::Collider>();
    // Proves that the orders have changed the model. Without this, the checks after the end would
    // also pass if nothing had ever happened to it.
    ASSERT_GT(arm->localScale().x, 2);
    ASSERT_FALSE(collider->isEnabled());
    auto* animator = unit->EnemyBase()->getNode("ene_mesh")->get<engine::Animator>();
    animator->keepState = true; // as a boss's scene leaves it
    unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Force, false, nullptr);
    // No frame is played in between, so the model must be restored within the request itself. The
    // pointers were taken while the enemy still had it.
    EXPECT_FALSE(animator->keepState);
    EXPECT_EQ(arm->localScale(), engine::Vector3::one());
    EXPECT_EQ(arm->localRotation(), engine::Quaternion());
    EXPECT_TRUE(collider->isEnabled());
}

// What the small enemies of the sample world do.
constexpr const char* Small[] = {"act_001_near",
                                 "act_001_burst",
                                 "act_001_burst_left",
                                 "act_001_burst_back",
                                 "lgc_001",
                                 "act_002_near",
                                 "act_002_circle",
                                 "act_002_circle_left",
                                 "act_002_wait",
                                 "act_002_rush",
                                 "act_004_guard",
                                 "act_004_late",
                                 "lgc_002",
                                 "lgc_004",
                                 "jmp_side"};

// They come near, each takes a side of its own, and they fire one after the other.
TEST_F(Enemy, OfAGroupHaveWillsOfTheirOwn) {
    for (const char* name : Small) writeSample(name);
    load();
    makeTarget({0, 0, 30});
    auto kind = params();
    kind->logicIds = {"lgc_001"};
    kind->shotList = {"gun"};
    std::map<std::string, int> sides;
    std::map<int, int> shots; // by the tenth of a second
    EnemyBase::debugEvent_g = [&](const EnemyBase&, std::string_view event, const std::string& what) {
        // Coming near is common to the whole group and is left out. What remains are the sides, of
        // which exactly three must occur.
        if (event == "action" && what != "act_001_near") ++sides[what];
        // Shots within the same tenth of a second fall under one key, so a group that fires all at
        // once would give a single entry.
        if (event == "shot") ++shots[int(engine::Time::time() * 10)];
    };
    std::vector<UnitBase*> group;
    for (int i = 0; i < 12; ++i)
        group.push_back(makeEnemy(kind, {.position = {float(i), 0, 0}, .id = "g_1_" + std::to_string(i), .logic = 0}));
    for (const UnitBase* unit : group) unit->getTargetBaseFirst()->isInnerCamera = true; // or they wouldn't fire
    play(8);
    EnemyBase::debugEvent_g = nullptr;
    EXPECT_EQ(sides.size(), 3u);
    EXPECT_GE(shots.size(), 3u);
    for (const UnitBase* unit : group) {
        // They start at least 30 away from the target. After 8 seconds each has come closer, yet
        // none stands on top of it.
        const float off = (unit->transform()->position() - engine::Vector3(0, 0, 30)).length();
        EXPECT_TRUE(8 < off && off < 20) << off;
    }
}

// Or who knows nothing would chase it, blow by blow, until the end of her days.
TEST_F(Enemy, OfTheSampleWorldCanBeReached) {
    for (const char* name : Small) writeSample(name);
    load();
    // Made once for all three logics. She isn't put back, so each chase begins where the one
    // before has ended.
    UnitBase* girl = makeTarget({0, 0, 10});
    for (const char* logic : {"lgc_001", "lgc_002", "lgc_004"}) {
        auto kind = params();
        kind->logicIds = {logic};
        UnitBase* unit = makeEnemy(kind, {.logic = 0});
        constexpr float runs = 6; // metres a second, without a dash
        const double seconds = playUntil(
            [&] {
                const engine::Vector3 way = unit->transform()->position() - girl->transform()->position();
                // The condition itself moves her, by the way she can run in one frame. This gives
                // the right speed as long as the condition is asked once per frame.
                girl->transform()->setPosition(girl->transform()->position() + way.normalized() * (runs / Rate));
                // Measured before her step, so she may stand a little nearer than this when the
                // chase ends.
                return way.length() < 2;
            },
            15);
        EXPECT_LT(seconds, 8) << logic;
        // The enemy is removed, and a few frames are played, so that the next one is alone with
        // her.
        unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Force, false, nullptr);
        play(0.2);
    }
}

constexpr const char* Giant[] = {"lgc_101",        "act_101_enter", "act_101_wait",   "act_101_fan",
                                 "act_101_walk",   "act_101_stamp", "act_101_strike", "act_101_beam",
                                 "act_101_falter", "act_101_limit", "act_101_kneel",  "act_101_blast"};

// Below 30 % of his life the giant gathers his light. Whoever breaks the gauge sees him kneel at once; else he strikes.
TEST_F(Enemy, GiantKneelsWhenHisGreatestAttackIsBroken) {
    for (const char* name : Giant) writeSample(name);
    load();
    makeTarget({0, 0, 20});
    for (const bool isBroken : {true, false}) {
        auto kind = params();
        kind->logicIds = {"lgc_101"};
        UnitBase* unit = makeEnemy(kind, {.logic = 0});
        // A share of the full life: 0.25 lies below the 30 % at which the attack is chosen, so it
        // is the first action.
        unit->resetHitPoint(0.25f);
        std::vector<std::string> actions;
        EnemyBase::debugEvent_g = [&](const EnemyBase&, std::string_view event, const std::string& what) {
            if (event == "action") actions.push_back(what);
        };
        play(3);
        if (isBroken) unit->EnemyBase()->IsStopedLimit(true);
        play(1);
        // Four seconds have gone by. Whoever was broken has already changed to the second action;
        // the other is still gathering.
        EXPECT_EQ(actions.size(), isBroken ? 2u : 1u);
        play(4.5);
        // Taken off before the ASSERT, which leaves the function when it fails, while the list
        // that the hook writes to dies with this round of the loop.
        EnemyBase::debugEvent_g = nullptr;
        ASSERT_GE(actions.size(), 2u);
        EXPECT_EQ(actions[0], "act_101_limit");
        EXPECT_EQ(actions[1], isBroken ? "act_101_kneel" : "act_101_blast");
        unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Force, false, nullptr);
        play(0.2);
    }
}

// Each arm that he loses brings him to his knees, once; but nothing of the kind ends his greatest attack.
TEST_F(Enemy, GiantKneelsForEachArm) {
    for (const char* name : Giant) writeSample(name);
    load();
    makeTarget({0, 0, 20});
    auto kind = params();
    kind->logicIds = {"lgc_101"};
    UnitBase* giant = makeEnemy(kind, {.logic = 0});
    std::vector<UnitBase*> parts;
    for (const char* id : {"g_1_0_0", "g_1_0_1", "g_1_0_2"}) {
        parts.push_back(makeEnemy(params(), {.id = id}));
        // The parts are ordinary enemies without owner or parent, hung into the list by hand. The
        // giant knows of them through this list alone.
        giant->EnemyBase()->childUnits.emplace_back(parts.back());
    }
    int kneels = 0;
    bool isGathering = false;
    EnemyBase::debugEvent_g = [&](const EnemyBase&, std::string_view event, const std::string& what) {
        kneels += event == "action" && what == "act_101_falter";
        // Stays true once set, so the wait below can't miss an attack that begins between two
        // questions.
        isGathering |= event == "action" && what == "act_101_limit";
    };
    // Returns the total since the beginning, not the count within these seconds.
    const auto kneelsAfter = [&](double seconds) {
        play(seconds);
        return kneels;
    };
    EXPECT_EQ(kneelsAfter(1), 0);
    parts[2]->resetHitPoint(0);
    EXPECT_EQ(kneelsAfter(0.1), 1);
    // The arm is still at 0 during these 7 seconds, but a loss counts once.
    EXPECT_EQ(kneelsAfter(7), 1);
    giant->resetHitPoint(0.25f);
    playUntil([&] { return isGathering; }, 20);
    // The second arm is lost in the middle of the attack. The kneeling is put off, not dropped:
    // the total stays 1 for the next second and is 2 within the following twenty.
    parts[0]->resetHitPoint(0);
    EXPECT_EQ(kneelsAfter(1), 1) << "he gathers his light";
    EXPECT_EQ(kneelsAfter(20), 2) << "afterwards";
    EnemyBase::debugEvent_g = nullptr;
}

// Whoever gets close to the giant's heart feels it; further off he has other blows.
TEST_F(Enemy, GiantsHeartBurstsForWhoIsNear) {
    for (const char* name : Giant) writeSample(name);
    load();
    UnitBase* girl = makeTarget({0, 0, 5});
    for (const bool isNear : {true, false}) {
        girl->transform()->setPosition({0, 0, isNear ? 5.f : 8.f});
        auto kind = params(Type::MBossBody);
        kind->logicIds = {"lgc_101"};
        UnitBase* giant = makeEnemy(kind, {.logic = 0});
        int bursts = 0;
        EnemyBase::debugEvent_g = [&](const EnemyBase&, std::string_view event, const std::string& what) {
            bursts += event == "action" && what == "act_101_stamp";
        };
        play(40);
        EnemyBase::debugEvent_g = nullptr;
        // Far away up to two bursts are let pass, since the logic chooses by chance; near by there
        // must be more than two in 40 seconds.
        EXPECT_EQ(bursts > 2, isNear) << bursts;
        giant->EnemyBase()->RequestDestroy(EnemyDestroyMode::Force, false, nullptr);
        play(0.2);
    }
}

// He doesn't finish first what he has begun.
TEST_F(Enemy, RivalStepsAsideAsSoonAsAShotComesNear) {
    for (const char* name : {"lgc_020", "act_020_dodge", "act_020_strike", "act_020_shoot", "act_020_shoot_left",
                             "act_020_stagger", "act_020_gather", "act_020_blast"})
        writeSample(name);
    load();
    auto* radars = engine::Object::create("Radars")->add<RadarManager>();
    makeTarget({0, 0, 20});
    auto kind = params(Type::Humanoid);
    kind->logicIds = {"lgc_020"};
    UnitBase* rival = makeEnemy(kind, {.logic = 0});
    std::vector<std::string> actions;
    EnemyBase::debugEvent_g = [&](const EnemyBase&, std::string_view event, const std::string& what) {
        if (event == "action") actions.push_back(what);
    };
    auto flight = std::make_shared<BulletParams>();
    flight->attribute1st = 2;
    auto* bullet = engine::Object::create("Bullet")->add<BulletBase>();
    bullet->setup(flight);
    play(3.5);
    // The first action is over and the second is running. It began after 2 seconds at the earliest
    // and so lasts beyond 4; a dodge at 3.6 can't be its natural successor.
    ASSERT_EQ(actions.size(), 2u); // each takes longer than two seconds
    Radar* radar = radars->getOrAlloc(rival, 7);
    AdditionalInfo info(radar, {});
    // The contact is reported by hand. The bullet needs no flight or collision, just its
    // parameters.
    radar->hit(bullet, info);
    play(0.1);
    EnemyBase::debugEvent_g = nullptr;
    EXPECT_EQ(actions.back(), "act_020_dodge");
}

// Helpers are named after who calls them.
TEST_F(Enemy, NumbersItselfByItsObjectId) {
    load();
    for (auto [id, index] : std::initializer_list<std::pair<const char*, int>>{
             {"g_3_0", 1}, {"g_3_2", 3}, {"g_3_2_0", 301}, {"g_3_2_11", 312}})
        EXPECT_EQ(makeEnemy(params(), {.id = id})->EnemyBase()->inGroupIndex, index) << id;
}

}
