// When orders begin and end.
#include "base/Format.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/ActionCtrlBase.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gtest/gtest.h>

namespace {

using engine::Vector3;

// Tells what orders do, with the action's time: "+1 -1.5".
struct Probe : ActionCtrlBase {
    using ActionCtrlBase::ActionCtrlBase;
    // Grows through the whole life of the probe, also across a change of action, so one string
    // shows how the old action gives way to the new one.
    std::string log;
    std::function<void()> onSkill = [] {};

    // The time is that of the current action, not of the world, so the numbers fall back to near
    // zero once another action is set.
    void tell(const char* what) {
        log += (log.empty() ? "" : " ") + std::string(what) + base::format("{0}", ProgressTime());
    }
    // Any phase that is neither Update nor Invoke is written as an end. Updates are left out, or a
    // long order would bury its begin and end.
    void orderOperateShoot(Operate phase, OrderController&) override {
        if (phase != Operate::Update) tell(phase == Operate::Invoke ? "+" : "-");
    }
    // A running Charge shows its updates but neither begin nor end, so a test can keep one going
    // without a "+" of its own in the log.
    void orderOperateCharge(Operate phase, OrderController&) override {
        if (phase == Operate::Update) tell("~");
    }
    void orderOperateSkill(Operate phase, OrderController&) override {
        if (phase == Operate::Invoke) onSkill();
    }
};

// A test writes its assets, calls load() and sets unit, in this order; before that begin() has
// neither a unit to give the probe nor an action to find by name.
struct ActionCtrl : testing::Test, EnemyField {
    // One step lasts an eighth of a second, so that all sums are exact.
    static constexpr double Step = 0.125;

    std::shared_ptr<Probe> begin(const std::string& action) {
        auto probe = std::make_shared<Probe>(unit, false);
        probe->SetAction(manager->getUnitAction(action));
        return probe;
    }
    // The world moves first and the probe is updated after it, so the first update sees 0.125 and
    // not 0.
    void steps(Probe& probe, int count) {
        while (count-- > 0) {
            world.frame(Step);
            probe.Update();
        }
    }
    UnitBase* unit = nullptr;
};

// An order starts in the first step that goes past its invokeTime and ends in the first that goes
// past its actionTime. With invokeTime=1 and actionTime=0.5 the step at 1 is not yet enough, so it
// starts at 1.125; its end is due at 1.625, and the next step is 1.75.
TEST_F(ActionCtrl, PlaysOrdersAtTheirTimes) {
    struct {
        const char *action, *order, *log;
        // Sixteen steps make two seconds. With repeatTime=1 and invokeTime=0.9 the second start
        // falls on the last of them, at 2, so its end is no longer in the log.
        int steps = 16;
        // MaxRound is the first round that is too late: with 2 and 4, round 3 plays and round 4
        // doesn't. A MaxRound of 0 sets no upper bound, as round 9 shows.
        int round = 1;
    } cases[] = {
        {"finishTime=9", "Shoot", "+0.125 -0.25"},
        {"finishTime=9", "Shoot  actionTime=0.5  invokeTime=1", "+1.125 -1.75"},
        {"finishTime=1", "Shoot  actionTime=-1  invokeTime=0.5", "+0.625 -1.125"}, // with the action
        {"finishTime=1", "Shoot  invokeTime=1", "+1.125 -1.125"},                  // the step that goes past the end
        {"finishTime=9", "Shoot  enabled=false", ""},
        // The clock of orders begins anew, and with it the orders that have ended.
        {"finishTime=9  repeatTime=1", "Shoot  invokeTime=0.5", "+0.625 -0.75 +1.625 -1.75"},
        {"finishTime=9  repeatTime=1", "Shoot  invokeTime=0.9", "+1 -1.125 +2", 16},
        // Within its duration a condition is asked in each step, and again with checkRepeat.
        {"finishTime=9", "Shoot  invokeTime=0.5  invokeCheckDuration=0.25  actionTime=9  checkRepeat=true",
         "+0.5 -0.75"},
        {"finishTime=9", "Shoot  invokeTime=0.5  actionTime=9  checkRepeat=true", "+0.625 -0.75"},
        {"finishTime=0.25", "Shoot  invokeTime=-1", "+0.125 -0.25 +0.25 -0.375 +0.375 -0.375"},
        // What is important gets a last chance, and no end.
        {"finishTime=0.5", "Shoot  invokeTime=3  isImportant=true", "+0.625"},
        {"finishTime=0.5", "Shoot  isImportant=true", "+0.125 -0.25"},
        // Rounds count from where they stand.
        {"finishTime=9", "Shoot", "+0.125 -0.25", 16, 3},
        {"finishTime=9", "RoundIsolation  MinRound=2  MaxRound=4\n    Shoot", "", 16, 1},
        {"finishTime=9", "RoundIsolation  MinRound=2  MaxRound=4\n    Shoot", "+0.125 -0.25", 16, 3},
        {"finishTime=9", "RoundIsolation  MinRound=2  MaxRound=4\n    Shoot", "", 16, 4},
        {"finishTime=9", "RoundIsolation  MinRound=2  MaxRound=0\n    Shoot", "+0.125 -0.25", 16, 9},
    };
    int number = 0;
    // The actions are named by their place in the table. The second loop counts from 0 again and
    // must go through the cases in the same order to find them.
    for (auto& c : cases)
        write("act_" + std::to_string(number++),
              std::string("@UnitActionData  ") + c.action + "\n    " + c.order + "\n");
    load();
    unit = makeTarget({});
    number = 0;
    for (auto& c : cases) {
        // One unit serves all cases and still has the round of the case before, so the round is
        // set before the action begins.
        unit->setRound(c.round);
        const auto probe = begin("act_" + std::to_string(number++));
        steps(*probe, c.steps);
        EXPECT_EQ(probe->log, c.log) << c.action << ": " << c.order;
    }
}

TEST_F(ActionCtrl, StartsNothingWhileTheClockStands) {
    write("act", "@UnitActionData  finishTime=9\n    Shoot  invokeTime=0.25\n    Shoot  invokeTime=5\n    Charge  "
                 "actionTime=-1\n");
    load();
    unit = makeTarget({});
    const auto probe = begin("act");
    steps(*probe, 4);
    // Up to here half a second has passed: the first Shoot has begun, the second is far off, and
    // the Charge goes on with the action. What is logged later stands behind this length.
    const std::string before = probe->log;
    Common::AppTime::timeScale_g = 0;
    steps(*probe, 10);
    // The scale is global, so it is set back before anything is checked.
    Common::AppTime::timeScale_g = 1;
    // Just a new "+" is forbidden. The Charge may go on telling its updates while the clock
    // stands.
    EXPECT_EQ(probe->log.find('+', before.size()), std::string::npos) << probe->log;
    // Four steps of 0.125, and nothing from the ten that followed. The sum is exact, so it can be
    // compared without a tolerance.
    EXPECT_EQ(probe->ProgressTime(), 0.5f);
}

TEST_F(ActionCtrl, AnOrderMayChooseTheNextAction) {
    write("act", "@UnitActionData  finishTime=9\n    Shoot  actionTime=-1\n    Skill  invokeTime=0.25\n    Shoot  "
                 "invokeTime=0.25\n");
    write("act_next", "@UnitActionData  finishTime=9\n    Shoot\n");
    load();
    unit = makeTarget({});
    auto probe = begin("act");
    // The probe is captured by reference. A copy of the shared pointer, kept inside the probe
    // itself, would hold it alive forever.
    probe->onSkill = [&] { probe->SetAction(manager->getUnitAction("act_next")); };
    steps(*probe, 5);
    // The Skill is due at 0.375 and sets the next action. This ends the first Shoot, still with
    // the old time, and the last Shoot, due in the same step, doesn't start. The two steps that
    // remain belong to the new action, whose clock begins at 0.
    EXPECT_EQ(probe->log, "+0.125 -0.375 +0.125 -0.25") << "what stands behind it in the old action is over";

    // One that ends asks too: who came first has his way, but an end to all is one.
    for (bool isEnd : {false, true}) {
        probe = begin("act");
        steps(*probe, 1);
        struct Ending : Probe {
            using Probe::Probe;
            UnitActionData* next = nullptr;
            void orderOperateShoot(Operate phase, OrderController&) override {
                // This runs in the midst of the SetAction below that ends the order, so one change
                // of action is asked for inside another.
                if (phase == Operate::Finish) SetAction(next);
            }
        } ending(unit, false);
        ending.SetAction(manager->getUnitAction("act"));
        steps(ending, 1);
        // Set just before the change, when the Shoot is already running and its Finish is still to
        // come.
        ending.next = isEnd ? nullptr : manager->getUnitAction("act");
        ending.SetAction(manager->getUnitAction("act_next"));
        // The outer call wants "act_next" and the order, while it ends, wants "act": the outer one
        // wins. If the order asks for null instead, no action is left.
        EXPECT_EQ(ending.Action(), isEnd ? nullptr : manager->getUnitAction("act_next"));
    }
}

TEST_F(ActionCtrl, KnowsWhenAConditionHolds) {
    // The target stands 10 ahead, and 45 degrees to the right of where the unit looks.
    struct {
        // Bounds belong to the range: at a distance of 10, "Close, 10, 2" and "Leave, 10" hold.
        // Angles may run through 180 degrees: "InRootAngle, 150, 50" goes up from 150, round the
        // back and on to 50, and so contains 45. At half life LifeUnder holds with 50, but
        // LifeAbove doesn't.
        const char* invoke;
        bool holds;
    } cases[] = {
        {"Close, 10, 2", true},
        {"Close, 9, 2", false},
        {"Close, 20, 10", true},
        {"Close, 20, 11", false},
        {"Leave, 10", true},
        {"Leave, 11", false},
        {"InRootSight, 0, 50", true},
        {"InRootSight, 0, 40", false},
        {"InRootAngle, 30, 60", true},
        {"InRootAngle, -60, -30", false},
        {"InRootAngle, 150, 50", true},
        {"InAngle, 60, 30", true},
        {"InAngle, 30, 60", false},
        {"OutRootAngle, 50, 60", true},
        {"OutRootAngle, 46, 60", true},
        {"OutRootAngle, 30, 60", false},
        {"LifeUnder, 50, 1", true},
        {"LifeUnder, 49, 1", false},
        {"LifeUnder, 50, 0", true},
        {"LifeAbove, 49, 1", true},
        {"LifeAbove, 50, 1", false},
        {"Defeat", false},
        {"Damage, 0", false},
        {"SkillEnd", false},
        {"RingOut, 0", false},
    };
    int number = 0;
    for (auto& c : cases)
        write("act_" + std::to_string(number++),
              std::string("@UnitActionData  finishTime=9\n    Shoot  invokeTime=-1  invoke=[") + c.invoke + "]\n");
    load();
    // The target must come first, as the lock below is set on the target base of the current
    // player.
    makeTarget({0, 0, 10});
    unit = makeEnemy(params(), {.actions = {}});
    unit->transform()->setAngles({0, -45, 0});
    unit->setHitPoint(unit->getMaxHitPoint() / 2);
    unit->LockCtrl()->setLockTarget(manager->getCurrentPlayer()->getTargetBaseFirst(), true);
    number = 0;
    for (auto& c : cases) {
        const auto probe = begin("act_" + std::to_string(number++));
        // Asked once before time moves and once after it. The log stays empty if the condition
        // held neither time.
        probe->Update();
        world.frame(Step);
        probe->Update();
        EXPECT_EQ(!probe->log.empty(), c.holds) << c.invoke;
    }
    // The bounds count as in and as out, so 30 is both. Where the first bound is the greater one,
    // the range runs through 180: 170 lies between 150 and -150, and 0 doesn't.
    for (auto [under, head, value, in, out] :
         std::initializer_list<std::tuple<float, float, float, bool, bool>>{{-30, 30, 30, true, true},
                                                                            {-30, 30, 31, false, true},
                                                                            {150, -150, 170, true, false},
                                                                            {150, -150, 0, false, true}}) {
        EXPECT_EQ(ActionCtrlBase::isIn(under, head, value), in) << value;
        EXPECT_EQ(ActionCtrlBase::isOut(under, head, value), out) << value;
    }
}

}
