/*
 * Tests shots from the sorting of command numbers and the flight direction of each bullet up to
 * whole commands run on a character. The tests of ShotDefine, ShotSpread and ShotReloader work on
 * plain values, without a fixture. Those on ShotField begin with give, which writes the event rows
 * and creates unit and shots, so nothing may use these two before it. After that exec starts a
 * command, frames lets time pass, and log shows which commands have ended by then and in what way.
 */
#include "base/Convert.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/ShotEventCache.h"
#include "battle/shots/ShotSpread.h"
#include "battle/skills/SkillBuffParams.h"
#include "tests/battle/shots/ShotField.h"
#include <cmath>

using engine::Vector3;

namespace {

using Shots = ShotField;

TEST(ShotDefine, SortsCommands) {
    using Category = ShotCommandCategory;
    // The numbers stand on both sides of each border, so a range that is off by one shows up: 8 is
    // still Shot and 9 is Arm, 63 is still Sp and 64 is Shot again, 127 is Invalid and 128 begins
    // the extended commands.
    const std::pair<int, Category> categories[] = {
        {-1, Category::Shot},    {0, Category::Shot},     {8, Category::Shot},      {9, Category::Arm},
        {10, Category::Leg},     {11, Category::Sp},      {63, Category::Sp},       {64, Category::Shot},
        {65, Category::Shot},    {66, Category::Invalid}, {127, Category::Invalid}, {128, Category::ShotEx},
        {159, Category::ShotEx}, {160, Category::ArmEx},  {191, Category::ArmEx},   {192, Category::LegEx},
        {223, Category::LegEx},  {224, Category::SpEx},   {255, Category::SpEx}};
    for (const auto& [command, category] : categories)
        EXPECT_EQ(ShotDefine::commandIdToCategory(command), category) << command;

    // A result of true means that next may follow prev. From 9 (Arm) the way leads to 160 (ArmEx)
    // and from 2 to 130, but not back from 130 to 2, nor across to another family as from 2 to 9.
    // The invalid 66 can't even follow itself.
    for (const auto& [prev, next, mayFollow] : {std::tuple{2, 130, true},
                                                {2, 9, false},
                                                {2, 3, true},
                                                {130, 2, false},
                                                {130, 131, true},
                                                {9, 160, true},
                                                {66, 66, false},
                                                {11, 224, true}})
        EXPECT_EQ(ShotDefine::isInvalidExtendCategory(prev, next), mayFollow) << prev << " " << next;

    // Of these names only the one with three parts gives a cartridge node. With two or four parts
    // the answer is an empty name.
    for (const auto& [node, cartridge] : {std::pair{"shw_eff_01", "ctg_g00_01"}, {"shw_01", ""}, {"a_b_c_d", ""}})
        EXPECT_EQ(ShotDefine::shotNodeToCartridgeNode(node), cartridge);
}

// --- where the bullets of an event fly to, as "yaw/pitch" of each

static std::string directions(ShotAxisType axis, int count, float angle, Vector3 forward = Vector3::forward(),
                              float angleEnd = 0) {
    ShotEvent evt;
    evt.axisType = axis;
    evt.count = count;
    evt.angle = angle;
    evt.angleEnd = angleEnd;
    ShotSpread spread(evt, 0);
    std::string text;
    for (int i = 0; i < count; ++i) {
        // The spread has to be moved on to bullet i before the direction is worked out, since
        // calcDirection gets no bullet number of its own.
        spread.update(i);
        const Vector3 angles = engine::Quaternion::look(ShotDefine::calcDirection(forward, spread)).euler();
        // Brings angles from -180 upwards into the range of -180 to 179, so that 340 reads as -20.
        // Half a turn therefore reads as -180, never as 180.
        const auto rounded = [](float degrees) {
            return std::to_string((int(std::lround(degrees)) + 180) % 360 - 180);
        };
        text += (i ? " " : "") + rounded(angles.y) + "/" + rounded(angles.x);
    }
    return text;
}

TEST(ShotSpread, TurnsEachBulletItsOwnWay) {
    using Axis = ShotAxisType;
    // A centred fan lies evenly around the forward direction: with five bullets, 10 degrees apart,
    // bullet 0 is two steps to the left at -20 and bullet 2 flies straight on. The fans to the
    // right and left begin at 0 instead and open to one side.
    EXPECT_EQ(directions(Axis::FwFanCenter, 5, 10), "-20/0 -10/0 0/0 10/0 20/0");
    EXPECT_EQ(directions(Axis::FwFanCenterReverse, 3, 10), "10/0 0/0 -10/0");
    EXPECT_EQ(directions(Axis::FwFanRight, 3, 10), "0/0 10/0 20/0");
    EXPECT_EQ(directions(Axis::FwFanLeft, 3, 10), "0/0 -10/0 -20/0");
    // The circle is shared out by the count, 360 / 4 = 90 degrees for each bullet, while the angle
    // given here is 0.
    EXPECT_EQ(directions(Axis::FwAround, 4, 0), "0/0 90/0 -180/0 -90/0");
    // Both put the four bullets 30 degrees off the forward direction, a quarter turn apart on a
    // ring around it. They go round in opposite ways: the second bullet is at yaw 30 with Up and
    // at -30 with UpRight.
    EXPECT_EQ(directions(Axis::Up, 4, 30), "0/30 30/0 0/-30 -30/0");
    EXPECT_EQ(directions(Axis::UpRight, 4, 30), "0/30 -30/0 0/-30 30/0");
    EXPECT_EQ(directions(Axis::RightFanCenter, 3, 10), "90/-10 90/0 90/10");
    EXPECT_EQ(directions(Axis::LeftFanCenter, 3, 10), "-90/10 -90/0 -90/-10");
    EXPECT_EQ(directions(Axis::UpToDown, 3, 10), "0/-10 0/0 0/10");
    EXPECT_EQ(directions(Axis::None, 2, 10, {1, 0, 0}), "90/0 90/0");

    // A forward that points straight up is parallel to the world's up, and the two give no
    // sideways axis to tilt around. The direction has to come back unchanged then, not as a zero
    // or broken vector.
    ShotEvent up;
    up.axisType = Axis::UpToDown;
    up.count = 3;
    up.angle = 10;
    EXPECT_EQ(ShotDefine::calcDirection(Vector3::up(), ShotSpread(up, 0)), Vector3::up());
}

TEST(ShotSpread, LiesInLayersWhereItHasAnEnd) {
    ShotEvent evt;
    // Each entry reads angle:count/maxCount. The twelve bullets fill layers at 10, 20, 30 and 40
    // degrees with 3 + 2 + 3 + 4 = 12, and every second layer is shifted by half a place, so its
    // counts begin at 0.5.
    evt.count = 12;
    evt.angle = 10;
    evt.angleEnd = 40;
    ShotSpread spread(evt, 0);
    std::string layers;
    for (int i = 0; i < 13; ++i) { // one more than there is room for
        spread.update(i);
        layers += std::to_string(std::lround(spread.angle())) + ":" + base::toText(spread.count()) + "/" +
                  std::to_string(spread.maxCount()) + " ";
    }
    // The thirteenth bullet opens no fifth layer. It stays at 40 degrees with the count 4.5,
    // beyond the layer's room of 4.
    EXPECT_EQ(layers, "10:0/3 10:1/3 10:2/3 20:0.5/2 20:1.5/2 30:0/3 30:1/3 30:2/3 40:0.5/4 40:1.5/4 40:2.5/4 40:3.5/4 "
                      "40:4.5/4 ");
}

// --- read from the tables

TEST_F(Shots, AreReadOnceForAll) {
    // The numbers are odd on purpose: 2.9 as a whole count is cut to 2, 0.5 still counts as a set
    // attach, 11 sets the attachEndLifetimeEffect as well, and an offset of two values gets 0 for
    // the third.
    give({{"1_1", R"("attach": 11, "count": 2.9, "nodeOffset": [1, 2], "motionIds": ["a", "bMS"])"},
          {"1_2", R"("attach": 0.5)"},
          {"1_4", ""},
          {"3_1", ""},
          {"20_1", ""}});
    ShotEventCache& cache = units->shotEventCache();
    // The reference is kept to the end of the test. Asking for sixty commands of another id must
    // neither move nor reload this list, which the comparison of addresses shows.
    const auto& events = cache.getShotEventList("pshot_test", 1);
    // Three rows belong to command 1, but the numbering breaks off at the missing 1_3, so 1_4
    // isn't read.
    ASSERT_EQ(events.size(), 2);
    EXPECT_TRUE(events[0]->attach && events[0]->attachEndLifetimeEffect);
    EXPECT_TRUE(events[1]->attach && !events[1]->attachEndLifetimeEffect);
    EXPECT_EQ(events[0]->count, 2);
    EXPECT_EQ(events[0]->nodeOffset, Vector3(1, 2, 0));
    EXPECT_EQ(events[0]->getMotionId(3), "movingShot");
    // The gap at command 2 doesn't end the search, and 20, which belongs to the Sp category,
    // doesn't count. An id without rows gives -1.
    EXPECT_EQ(cache.findMaxCommandIndex("pshot_test"), 3);
    EXPECT_EQ(cache.findMaxCommandIndex("pshot_none"), -1);
    for (int command = 0; command < 60; ++command) cache.getShotEventList("pshot_other", command);
    EXPECT_EQ(&cache.getShotEventList("pshot_test", 1), &events);
}

// --- commands

TEST_F(Shots, CompleteWhenAllTheirEventsHave) {
    give({{"1_1", R"("eventTiming": 0.2)"},
          {"1_2", R"("eventTiming": 0.5, "cancelTime": 0.3)"},
          {"2_1", ""},
          {"3_1", R"("justType": 1)"},
          {"3_2", R"("justType": 2, "eventTiming": 0.2)"},
          {"4_1", R"("varId": 1, "eventTiming": 0.2)"}});
    // The command lasts as long as its latest event, 0.5 seconds. It may be cancelled from 0.3 on,
    // so after 0.4 seconds isEnableCancel is true while the log is still empty.
    exec(1);
    EXPECT_FALSE(shots->isEnableCancel());
    frames(0.4f);
    EXPECT_TRUE(shots->isEnableCancel());
    EXPECT_EQ(log, "");
    frames(0.2f);
    EXPECT_EQ(log, ".");
    // The command is already over, so breaking it off must not call its callback a second time.
    shots->abortShotEvent(unit, false, 0, 0);
    EXPECT_EQ(log, ".");

    exec(2); // all at once
    EXPECT_EQ(log, "..");
    exec(7); // nothing
    EXPECT_EQ(log, "...");
    exec(1);
    // Breaking off reports at once and drops the waiting events. The full second that follows
    // would otherwise bring a late "." when they ran out.
    shots->abortShotEvent(unit, false, 0, 0);
    EXPECT_EQ(log, "...!");
    frames(1);
    EXPECT_EQ(log, "...!");

    log.clear();
    // The flag chooses between the two events of command 3. With JustShot the one of justType 1
    // runs, which ends at once; without it the one of justType 2 runs and takes 0.2 seconds.
    exec(3, ShotDefine::ShotFlag::JustShot);
    EXPECT_EQ(log, ".");
    exec(3);
    EXPECT_EQ(log, ".");
    frames(0.3f);
    EXPECT_EQ(log, "..");
    exec(4); // has no such variation yet
    EXPECT_EQ(log, "...");
    // From now on the event with varId 1 takes part, so the same command no longer ends at once
    // but after its 0.2 seconds.
    shots->setCommandVariation(unit, ShotCommandCategory::Shot, 1);
    exec(4);
    EXPECT_EQ(log, "...");
    frames(0.3f);
    EXPECT_EQ(log, "....");

    // With 1 as the permitted command, 4 isn't run. Its callback still comes, and at once, so that
    // nobody waits for an end that never arrives.
    shots->setPermitCommand(1);
    exec(4);
    EXPECT_EQ(log, "....."); // refused
}

TEST_F(Shots, BeginTheNextCommandFromTheirEnd) {
    give({{"1_1", ""}, {"2_1", R"("eventTiming": 0.1)"}});
    // Command 1 has no timed event, so this callback runs while execEvents is still at work on it.
    // The command begun inside must survive the clearing up after the first one.
    shots->execEvents(unit, 1, 0, [&](bool) {
        log += "1";
        exec(2);
    });
    EXPECT_TRUE(shots->isExecuteEvent());
    frames(0.2f);
    EXPECT_EQ(log, "1.");
}

// An event that breaks its own command off, and leads on to another of the family.
TEST_F(Shots, LeadOnToExtendedCommands) {
    give({{"2_1", R"("eventType": 99, "eventTiming": 0.1, "extra": [130])"},
          {"2_2", R"("eventTiming": 5)"},
          {"3_1", R"("eventType": 99, "extra": [9])"},
          {"3_2", R"("eventTiming": 5)"},
          {"130_1", R"("eventTiming": 0.2)"}});
    // At 0.1 seconds event 99 breaks command 2 off, which logs "!", and begins 130, which runs its
    // own 0.2 seconds until about 0.3. Its end is reported to the same callback.
    exec(2);
    frames(0.2f);
    EXPECT_EQ(log, "!");
    // The extended command remembers which one led to it. 160 was never led to, so it has the root
    // 0.
    EXPECT_EQ(shots->getRootCommandId(130), 2);
    EXPECT_EQ(shots->getRootCommandId(160), 0);
    frames(0.2f);
    EXPECT_EQ(log, "!.");
}

// --- what events do

TEST_F(Shots, HoldOneControlBackAndGiveAllFree) {
    give({{"1_1", R"("eventType": 7, "extra": [0.5, 1])"}});
    // Fire is switched off by hand, not by the event, which holds back only the movement for half
    // a second. That it is on again afterwards shows that the end of the hold frees every control
    // tested here.
    unit->ActionCtrl()->EnableFire = false;
    exec(1);
    EXPECT_FALSE(unit->MoveCtrl()->EnableMove());
    frames(0.6f);
    EXPECT_TRUE(unit->MoveCtrl()->EnableMove());
    EXPECT_TRUE(unit->ActionCtrl()->EnableFire);
    exec(1);
    shots->abortShotEvent(unit, false, 0, 0);
    EXPECT_TRUE(unit->MoveCtrl()->EnableMove());
}

TEST_F(Shots, TurnHerAsTheSlowestCommandAsks) {
    give({{"1_1", R"("eventType": 8, "extra": [0.5])"},
          {"1_2", R"("eventTiming": 1)"},
          {"2_1", R"("eventType": 8, "extra": [0.2])"},
          {"2_2", R"("eventTiming": 0.3)"}});
    // Command 1 asks for 0.5 and runs for a second, command 2 asks for 0.2 and runs for 0.3. While
    // both run the smaller scale wins, then 0.5 returns, and with no command left it is 1.
    exec(1);
    EXPECT_EQ(shots->getLookAtLerpScale(), 0.5f);
    exec(2);
    EXPECT_EQ(shots->getLookAtLerpScale(), 0.2f);
    frames(0.5f);
    EXPECT_EQ(shots->getLookAtLerpScale(), 0.5f);
    frames(0.7f);
    EXPECT_EQ(shots->getLookAtLerpScale(), 1);
}

TEST_F(Shots, UseStaminaAtOnceAndInTime) {
    give({{"1_1", R"("eventType": 14, "eventTiming": 0.2, "stamina": 0.1)"}});
    // The stamina column is paid when the command begins, and event 14 takes the same tenth again
    // at 0.2 seconds.
    exec(1);
    EXPECT_NEAR(unit->MainCtrl()->getStaminaRatio(), 0.9f, 0.01f);
    frames(0.25f);
    EXPECT_NEAR(unit->MainCtrl()->getStaminaRatio(), 0.8f, 0.01f);
}

TEST_F(Shots, HaveAnotherOneInReserve) {
    give({{"1_1", R"("eventType": 13, "extra": [2, 3, 0.2, 0.5, 1])"},
          {"2_1", R"("eventType": 13, "extra": [2, 3, 0.2, 0.5, 1, 1])"},
          {"3_1", R"("eventType": 13, "extra": [2, 3, 0.2, 0.5, 1, 0, 0, 2, 1])"}});
    exec(1);
    // This refers to the one reserve that shots keeps, so it also shows what the later commands
    // and the reset make of it.
    const ShotCommandReserve& reserve = *shots->getCommandReserve();
    const auto timings = [&] {
        std::string text;
        // The results 0, 1 and 2 become i, S and F. For the first row that means S from 0.2 up to
        // just before 0.5, F around it, and i from 1 on. The sixth value of the second row turns
        // the early F at 0.1 into i.
        for (float time : {0.1f, 0.2f, 0.49f, 0.5f, 0.99f, 1.f}) text += "iSF"[int(reserve.checkTiming(time))];
        return text;
    };
    EXPECT_EQ(timings(), "FSSFFi");
    EXPECT_EQ(int(reserve.SucceedCommand), 2);
    exec(2);
    EXPECT_EQ(timings(), "iSSFFi");
    // Without the reset the reserve of command 2 might still be enabled, and the last check would
    // say nothing about command 3.
    shots->resetCommandReserve();
    unit->ActionCtrl()->ShotComboCount = 1;
    exec(3); // only for a shorter combo
    EXPECT_FALSE(reserve.Enable);
}

TEST_F(Shots, ReachAsFarAsSkillsLetThem) {
    give({{"1_1", R"("justRange": 20)"}});
    EXPECT_EQ(shots->calcShotRange(unit, 1), 20);
    EXPECT_EQ(shots->calcShotRange(unit, 2), 0);
    // The bullets of command 3 have a range of 0, so the ratio of 0.1 has nothing to enlarge and
    // just the added 5 is left. Command 12 gets nothing from it.
    shots->setShotRangeBuff(3, 0.1f, 5);
    EXPECT_EQ(shots->getStandardShotRange(3, false), 5); // its bullets have none of their own
    EXPECT_EQ(shots->getStandardShotRange(12, false), 0);
    shots->resetShotRangeBuff();
    EXPECT_EQ(shots->getStandardShotRange(3, false), 0);
}

TEST(ShotReloader, RecoversAfterAPause) {
    ShotReloader energy;
    EXPECT_TRUE(energy.IsEnableShot());
    energy.setup();
    // The full energy is 100, so 30 leaves a ratio of 0.7. The first 0.3 seconds fall into the
    // pause and give nothing back; the next 0.3 bring 7.5 points.
    energy.expend(30);
    energy.update(0.3f);
    EXPECT_NEAR(energy.getEnergyRatio(), 0.7f, 0.001f);
    energy.update(0.3f);
    EXPECT_NEAR(energy.getEnergyRatio(), 0.775f, 0.001f);
    // More is taken than the 77.5 there are, which empties it. It then recovers 20 points a second
    // and stays barred at 20, until four more seconds have filled it: 20 + 4 * 20 = 100.
    energy.expend(100);
    EXPECT_FALSE(energy.IsEnableShot());
    energy.update(1); // without a pause, but slower
    EXPECT_NEAR(energy.getEnergyRatio(), 0.2f, 0.001f);
    EXPECT_FALSE(energy.IsEnableShot());
    energy.update(4);
    EXPECT_TRUE(energy.IsEnableShot());
}

}
