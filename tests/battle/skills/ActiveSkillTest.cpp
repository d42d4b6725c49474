/*
 * Takes active skills through their whole course: pressed, in effect, cooling down, ready again or
 * used up, and for special attacks the choice of the next form. Most tests make a character
 * through SkillField, take a skill from its SkillCtrl, start it with press and let time pass with
 * frames before they look at its state. Others build a single part by hand, such as a skill from a
 * row of their own or a UnitSpDerivedCtrl. State changes and buffs need a frame to show, so the
 * order of press, frames and check matters.
 */
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/SpExtensionParams.h"
#include "battle/skills/SpSkillCtrl.h"
#include "battle/skills/SpType.h"
#include "battle/skills/UnitSpDerivedCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "tests/battle/skills/SkillField.h"

using namespace UnitCtrl::Skill;
using State = ActiveSkill::State;

namespace {

class ActiveSkills : public SkillField {
protected:
    // A press of the button, and her next step.
    static bool press(ActiveSkill& skill) {
        if (!skill.execute()) return false;
        UnitBase* unit = skill.getOwnerUnit();
        // execute only leaves the number of the skill in ExecSkillIndex. It is taken out here and
        // set back to -1, so that one press can't start the skill twice, and executeUnitMain then
        // does the actual start.
        return unit->SkillCtrl()->executeUnitMain(std::exchange(unit->MainCtrl()->ExecSkillIndex, -1));
    }
};

// Half a second still, one second unhurt, two seconds of effect, ten seconds until the next one, and two uses.
TEST_F(ActiveSkills, TakeTheirTime) {
    UnitBase* unit = addCharacter(0, {.special = "spSkill_0002"});
    ActiveSkill& arm = *unit->SkillCtrl()->getActiveSkill(SkillType::First);
    arm.refreshActivateLimit();
    EXPECT_FALSE(press(arm)) << "at nobody";
    // Without a locked target the press before this was refused. The enemy has to be locked before
    // the skill can start.
    unit->LockCtrl()->setLockTarget(addEnemy({0, 0, 5})->getTargetBaseFirst(), true);
    frames(10.1f); // it begins uncharged without a battle
    ASSERT_EQ(arm.getState(), State::Wait);
    ASSERT_TRUE(press(arm));
    EXPECT_TRUE(unit->MainCtrl()->checkForceFreeze());
    EXPECT_TRUE(unit->MainCtrl()->isDisableBodyCollider());
    // A skill that is already running refuses a second press, so this one must not cost a use.
    EXPECT_FALSE(press(arm));
    frames(0.6f);
    EXPECT_FALSE(arm.IsFreezing());
    EXPECT_TRUE(unit->MainCtrl()->isDisableBodyCollider());
    frames(0.5f);
    EXPECT_FALSE(unit->MainCtrl()->isDisableBodyCollider());
    EXPECT_EQ(arm.getState(), State::Execute);
    // 1.1 of the 2 seconds have passed by now, which leaves 0.9. The effect is counted from the
    // press and not from the end of the freeze.
    EXPECT_NEAR(arm.EffectRestTime(), 0.9f, 0.05f);
    frames(1);
    EXPECT_EQ(arm.getState(), State::Cool);
    // The ten seconds of cooling begin when the effect ends, so the skill is ready 2 + 10 = 12
    // seconds after the press. The checks lie on both sides of that, at 11.9 and 12.2 seconds.
    frames(9.8f);
    EXPECT_EQ(arm.getState(), State::Cool);
    frames(0.3f);
    EXPECT_EQ(arm.getState(), State::Wait);
    EXPECT_EQ(arm.ReminingActivateCount(), 1);

    ASSERT_TRUE(press(arm));
    // Thirty seconds would be enough for effect and cooling, but with no use left the skill ends
    // in Disable and not in Wait.
    frames(30);
    EXPECT_EQ(arm.getState(), State::Disable);
    EXPECT_FALSE(press(arm));
    arm.refreshActivateLimit(); // another skill got its uses back
    EXPECT_EQ(arm.getState(), State::Disable);
    // The retry gives both uses back and also lifts Disable, so the press below works without any
    // waiting.
    unit->SkillCtrl()->onRetryReset();
    EXPECT_EQ(arm.ReminingActivateCount(), 2);
    EXPECT_TRUE(press(arm));
}

TEST_F(ActiveSkills, OfPointsAreFilledByHits) {
    UnitBase* unit = addCharacter(0, {.special = "spSkill_0002"});
    ActiveSkill& special = *unit->SkillCtrl()->getActiveSkill(SkillType::Special);
    ActiveSkill& arm = *unit->SkillCtrl()->getActiveSkill(SkillType::First);
    // A hit of 10 with the factor 2 and a bonus of 0.5 gives 10 * 2 * 1.5 = 30 points. Only the
    // special attack collects them; the arm skill, which works by time, stays at 0.
    unit->SkillCtrl()->onDamageAddSkillPoint(10, 1, 2, 0.5f, 1);
    EXPECT_FLOAT_EQ(special.SkillPoint(), 30);
    EXPECT_FLOAT_EQ(arm.SkillPoint(), 0);
    unit->SkillCtrl()->onDamageAddSkillPoint(10, 1, 1, -5, 1);
    unit->SkillCtrl()->addSkillPointRatio(0.5f, true);
    EXPECT_FLOAT_EQ(special.SkillPoint(), 45);
    unit->SkillCtrl()->addSkillPointRatio(2, false);
    // More than is needed was added, but the charge stops at 1.
    EXPECT_FLOAT_EQ(special.ChargeNormalizedRatio(), 1);
    frames(0.05f);
    ASSERT_TRUE(press(special));
    EXPECT_FLOAT_EQ(special.SkillPoint(), 0);
    EXPECT_FALSE(unit->SkillCtrl()->IsExecSpSkill()); // without a model nobody would give her back
    EXPECT_TRUE(unit->MoveCtrl()->EnableMove());
    frames(0.1f);
    // The press spent all points, and the buff of the skill shows up in the totals a few frames
    // later.
    EXPECT_FLOAT_EQ(buffs(unit).finallyGivenDamagePct, 0.3f);
    special.addSkillPoint(50);
    EXPECT_FLOAT_EQ(special.SkillPoint(), 0); // lost while it runs
    // Breaking off takes the buff away and goes on to the cooling at once, without waiting for the
    // rest of the effect.
    unit->SkillCtrl()->breakEffect();
    EXPECT_FLOAT_EQ(buffs(unit).finallyGivenDamagePct, 0);
    EXPECT_EQ(special.getState(), State::Cool);
}

TEST_F(ActiveSkills, OfHigherGradesHoldMore) {
    setTable("skillActive",
             R"({"s": {"needPoint": 100.0, "activateLimit": 2.5, "coolTime": -1.0, "effectTime": -1.0}})");
    UnitBase* unit = addPlayer(0);
    const ActiveSkill::GradeBonus bonus{.spPointMaxPer = 110, .spStockPer = 150};
    const auto skill =
        ActiveSkill::create({.unit = unit, .id = "s", .commandType = ShotCommandType::Skill1, .gradeBonus = &bonus});
    // The grade raises the limit of 100 points to 110 percent, and anything above 110 is cut off.
    skill->setSkillPoint(1000);
    EXPECT_FLOAT_EQ(skill->SkillPoint(), 110);
    // Uses are whole numbers: the 2.5 of the table at 150 percent come out as 4.
    EXPECT_EQ(skill->ActivateLimit(), 4);
    EXPECT_EQ(skill->BonusActivateLimit(), 1);
    // The seed is the drawn number modulo 120, plus 1: 239 % 120 + 1 = 120, and 120 begins again
    // at 1. It is never 0.
    for (auto [drawn, seed] : {std::pair(0u, 1u), {5u, 6u}, {120u, 1u}, {239u, 120u}}) {
        skill->setExecRuntimeRandomSeed(drawn);
        EXPECT_EQ(skill->ExecRuntimeRandomSeed, seed);
    }
    // An id without a row still gives a skill object, so callers needn't check for null here, but
    // it can't be executed.
    const auto unknown = ActiveSkill::create({.unit = unit, .id = "nowhere"});
    EXPECT_FALSE(unknown->execute());
}

// "button,mode,category" of those that get a use back.
TEST_F(ActiveSkills, GetUsesBack) {
    struct Case {
        const char* text;
        int remaining; // of two
    };
    // The arm skill is button 1, which -1 and -2 reach as well, while 0 and 2 don't. A mode that
    // is no number still works like 0, but a button that is no number matches nothing. Texts with
    // two or four parts give nothing back.
    const Case cases[] = {{"1,0,acsk_shot", 1}, {"1,0,acsk", 0}, {"1,1,shot", 1}, {"-1,1,shot", 1},
                          {"-1,2,", 1},         {"-2,2,", 1},    {"0,2,", 0},     {"2,2,", 0},
                          {"1,x,acsk_shot", 1}, {"x,2,Cat", 0},  {"1,2", 0},      {"1,2,a,b", 0}};
    std::string details, passives;
    for (const Case& c : cases) {
        // The address of c equals the array only for the first case, which therefore gets no comma
        // before it. The text serves as the id of the detail and of the passive alike.
        const std::string row = (&c == cases ? "\"" : ", \"") + std::string(c.text) + "\": ";
        details += row + R"({"type": 1512, "value": 1.0, "target": [1], "valueStr": ")" + c.text + "\"}";
        passives +=
            row + R"({"checkTiming": 2, "effectTime": -1.0, "activateLimit": -1, "detailList": [")" + c.text + "\"]}";
    }
    setTable("skillDetail", "{" + details + "}");
    setTable("skillPassive", "{" + passives + "}");
    UnitBase* unit = addCharacter(0, {});
    ActiveSkill& arm = *unit->SkillCtrl()->getActiveSkill(SkillType::First);
    for (const Case& c : cases) {
        // Uses up both uses again before each case, so a result of 1 can only come from the skill
        // added next.
        arm.setUsageConditions(2);
        const uint32_t number = unit->SkillCtrl()->addSystemSkill(c.text, -1, false);
        frames(0.05f);
        EXPECT_EQ(arm.ReminingActivateCount(), c.remaining) << c.text;
        // Taken away again, or it would go on working in the cases after it.
        unit->SkillCtrl()->takeSystemSkill(number);
        frames(0.05f);
    }
}

// --- which form of a special attack follows

TEST_F(ActiveSkills, LeadOnByATapAtTheRightMoment) {
    struct Case {
        float tap; // below 0: none
        int form;
        float at;
    };
    // The window for a tap is open from 1 to 1.5 seconds. A tap at 1.2 leads to form 1, one at 0.5
    // or 1.7 falls to the default form 2 right away, and without a tap form 2 comes with the
    // time-out at 2 seconds.
    for (const Case& c : {Case{1.2f, 1, 1.2f}, {0.5f, 2, 0.5f}, {1.7f, 2, 1.7f}, {-1, 2, 2}}) {
        UnitSpDerivedCtrl next;
        next.setup(nullptr, {.DeriveType = 3,
                             .DeriveTimeOut = 2,
                             .DefaultDeriveId = 2,
                             .DeriveIdx = {1},
                             .EnableFinishSpTiming = 1,
                             .DisableFinishSpTiming = 1.5f});
        // Before checkStart there is nothing to decide, so the answer is -1.
        EXPECT_EQ(next.checkNiceShot(nullptr), -1);
        next.checkStart(nullptr);
        float time = 0;
        int form = -1;
        // The time is raised once more after the form is found, about 0.017 seconds, which the
        // tolerance of 0.05 below allows for. The limit of 5 seconds ends the loop if no form ever
        // comes.
        for (; form < 0 && time < 5; time += 1 / 60.f) {
            if (c.tap >= 0 && time >= c.tap) next.onNiceShotTap();
            form = next.checkNiceShot(nullptr);
            if (form < 0 && next.checkTimeOut()) form = next.DefaultDeriveId();
            world.frame();
        }
        EXPECT_EQ(form, c.form) << c.tap;
        EXPECT_NEAR(time, c.at, 0.05f) << c.tap;
    }
}

TEST_F(ActiveSkills, GiveEachFormItsCommands) {
    UnitBase* unit = addCharacter(0, {.special = "spSkill_0101"});
    const UnitSpSkillCtrl& forms = *unit->SkillCtrl()->getSpSkillCtrl();
    // Making the character with the first form registers the ones that follow it too. They are
    // numbered from 0, so spSkill_0102 is 1 and spSkill_0103 is 2.
    EXPECT_EQ(forms.getRegistId("spSkill_0103"), 2);
    EXPECT_EQ(forms.getRegistSkillId(1), "spSkill_0102");
    EXPECT_EQ(forms.getSpShotCommandId("spSkill_0103", ShotCommandType::Special2), 16);
    EXPECT_EQ(forms.getSpShotCommandId("spSkill_0103", ShotCommandType::Skill1), -1);
    // The commands 15 and 16 of a later form go back to the 11 and 12 they stand for. Others, such
    // as 11 and 64, come back as they are.
    for (auto [command, back] : {std::pair(15, 11), {16, 12}, {11, 11}, {64, 64}})
        EXPECT_EQ(UnitSpSkillCtrl::exCommandToShotCommand(command), back);
}

// A late time-out would begin another form while the player already plays on.
TEST_F(ActiveSkills, WaitForNoTapOnceSheIsGivenBack) {
    UnitBase* unit = addCharacter(0, {.special = "spSkill_0101"});
    UnitSpSkillCtrl& forms = *unit->SkillCtrl()->getSpSkillCtrl();
    SpSkillCtrl form;
    // The form is a local object but reports to the unit's own forms, so what it requests can be
    // read from their getSpDerivedCtrl.
    form.setupSpEvent(unit, &forms, "spSkill_0101", SpType::Long);
    form.requestSpEvent(SpAttackEvent::EventType::SpDeriveCheckStart);
    EXPECT_TRUE(forms.getSpDerivedCtrl().IsCheck());
    form.requestSpEvent(SpAttackEvent::EventType::ControlleOn);
    EXPECT_FALSE(forms.getSpDerivedCtrl().IsCheck());
}

}
