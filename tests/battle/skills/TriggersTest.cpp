/*
 * Checks the conditions that switch skills and combos on. The first test writes a table row for
 * each condition, brings one unit into a state where it holds and then into one where it fails,
 * and asks SkillTrigger each time. The others follow conditions over time: a use that is seen for
 * a moment, a skill that two pieces of gear bring, and a state number that is out of range.
 */
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/skills/JustCounts.h"
#include "battle/skills/SkillTrigger.h"
#include "battle/skills/SkillTriggerType.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitTriggerSet.h"
#include "core/Attribute.h"
#include "engine/Transform.h"
#include "tests/Errors.h"
#include "tests/battle/skills/SkillField.h"

using namespace UnitCtrl::Skill;
using Type = SkillTriggerType;

namespace {

class Triggers : public SkillField {};

// A condition, as its row stands in the table; what makes it hold, and what makes it fail.
TEST_F(Triggers, HoldAndFail) {
    using Unit = UnitBase&;
    struct Case {
        Type type;
        float value;
        const char* text;
        // Either one may be left empty, and that half of the case is then skipped.
        std::function<void(Unit)> holds, fails;
    };
    // She has 1000 points, so a row's 50 percent is 500. HpOver includes the limit and HpLess does
    // not: 500 meets the first, 499 the second.
    auto hp = [](float point) { return [=](Unit u) { u.setHitPoint(point); }; };
    // Here both sides include the limit: exactly 30 points satisfy SPPointOver as well as
    // SPPointUnder.
    auto points = [](float point) {
        return [=](Unit u) { u.SkillCtrl()->getActiveSkill(SkillType::Special)->setSkillPoint(point); };
    };
    // The rows for remaining times run against the count: one use satisfies "over 1", and the
    // second use turns it into "under 1".
    auto uses = [](int count) {
        return [=](Unit u) { u.SkillCtrl()->getActiveSkill(SkillType::First)->setUsageConditions(count); };
    };
    // Unlike an empty function, this one still has the condition checked, in whatever state the
    // unit is.
    auto nothing = [](Unit) {};
    // -1 is not compared like a short distance: it fails the Over row and satisfies the Greater
    // row, while 5 does the opposite.
    auto lockDistance = [](float distance) {
        return [=](Unit u) { u.SkillCtrl()->getActiveSkill(SkillType::First)->LockTargetDistance = distance; };
    };
    // The upper end belongs to the range: with "30,60", 60 is inside and 61 is not. A text that is
    // not a pair of numbers gives no range, so "30,60,90" never holds as inside, and "x" holds as
    // outside.
    auto seed = [](uint32_t drawn) {
        return [=](Unit u) { u.SkillCtrl()->getActiveSkill(SkillType::First)->ExecRuntimeRandomSeed = drawn; };
    };
    // The reset comes first in both directions, so that nothing from an earlier case is left.
    auto ill = [](bool isIll) {
        return [=](Unit u) {
            u.BadStatusCtrl()->reset();
            if (isIll) u.BadStatusCtrl()->forceActivateBadStatus("poison", {});
        };
    };
    auto charging = [](bool isOn) {
        return [=](Unit u) { isOn ? u.ChargeCtrl()->chargeStart(1) : u.ChargeCtrl()->requestChargeReset(); };
    };
    // A weapon's number is its category times 100 plus its type: the fixture's long weapon is 203
    // and the short one 103, while nobody carries 204. Attribute 4 does not count as a good one
    // even when it is set. The random rows use 100 and 0 percent, so that chance has no say. A
    // type that is not known holds.
    const std::vector<Case> cases{
        {Type::HpOver, 50, "", hp(500), hp(499)},
        {Type::HpLess, 50, "", hp(499), hp(500)},
        {Type::StaminaOver, 90, "", [](Unit u) { u.MainCtrl()->resetStamina(1); },
         [](Unit u) { u.MainCtrl()->useStamina(50, 10); }},
        {Type::SPPointOver, 30, "", points(30), points(29)},
        {Type::SPPointUnder, 30, "", points(30), points(31)},
        {Type::ActiveSkillUsageCountOver, 2, "1", uses(2), uses(1)},
        {Type::ActiveSkillUsageCountUnder, 2, "1", uses(1), uses(2)},
        {Type::ActiveSkillReminingTimesOver, 1, "1", uses(1), uses(2)},
        {Type::ActiveSkillReminingTimesUnder, 1, "1", uses(2), uses(1)},
        {Type::TotalDefeat, 1, "", [](Unit u) { u.addDefeatCount(); }, [](Unit u) { u.resetDefeatCount(); }},
        {Type::EquipWeaponCategory, 203, "", nothing, {}},
        {Type::EquipWeaponCategory, 103, "", nothing, {}},
        {Type::EquipWeaponCategory, 204, "", {}, nothing},
        {Type::GoodAttributeIsInMemberOver, 1, "7", [](Unit u) { u.MainCtrl()->setGoodAttribute(7); },
         [](Unit u) { u.MainCtrl()->setGoodAttribute(8); }},
        {Type::GoodAttributeIsInMemberOver, 1, "4", {}, [](Unit u) { u.MainCtrl()->setGoodAttribute(4); }},
        {Type::WhenCharging, 0, "", charging(true), charging(false)},
        {Type::WhenNotDashing, 0, "", nothing, {}},
        {Type::WhenShortAttack, 0, "", [](Unit u) { u.ActionCtrl()->changeState(PlayerAttackState::Attack); },
         [](Unit u) { u.ActionCtrl()->changeState(PlayerAttackState::None); }},
        {Type::ActSkillLockTargetDistanceOver, 5, "1", lockDistance(5), lockDistance(-1)},
        {Type::ActSkillLockTargetDistanceGreater, 5, "1", lockDistance(-1), lockDistance(5)},
        {Type::OptionPartsStateNumber, 3, "2", [](Unit u) { u.AvatarCtrl()->LegOptionPartsStateNumber = 3; },
         [](Unit u) { u.AvatarCtrl()->LegOptionPartsStateNumber = 2; }},
        {Type::RandomPercent, 100, "", nothing, {}},
        {Type::RandomPercent, 0, "", {}, nothing},
        {Type::ActSkillExecRuntimeRandomInRange, 1, "30,60", seed(60), seed(61)},
        {Type::ActSkillExecRuntimeRandomInRange, 1, "30,60,90", {}, seed(60)},
        {Type::ActSkillExecRuntimeRandomOutOfRange, 1, "x", seed(60), {}},
        {Type::ActivateBadStatus, 0, "poison", ill(true), ill(false)},
        {Type::DeactivateBadStatus, 0, "poison", ill(false), ill(true)},
        {Type::AnyBadStatus, 0, "", ill(true), ill(false)},
        {Type::AlivePlayerUnitOver, 1, "", nothing, {}},
        {Type::AlivePlayerUnitUnder, 0, "", {}, nothing},
        {Type::BossNotChargeNow, 0, "", nothing, {}},
        {Type::TotalDamage, 5, "", nothing, {}}, // declared, and always holds
        {Type(4711471), 5, "", nothing, {}},
    };
    std::string rows;
    // The key of a row is the index of its case, and the loop below finds the row again by the
    // hash of that index.
    for (size_t i = 0; i < cases.size(); ++i)
        rows += (i ? ", \"" : "\"") + std::to_string(i) + "\": {\"type\": " + std::to_string(int(cases[i].type)) +
                ", \"value\": " + std::to_string(cases[i].value) + ", \"valueStr\": \"" + cases[i].text + "\"}";
    setTable("skillTrigger", "{" + rows + "}");
    // points() reaches into the special skill, so she has to have one.
    UnitBase* unit = addCharacter(0, {.special = "spSkill_0002"});
    frames(0.1f);
    for (size_t i = 0; i < cases.size(); ++i) {
        SkillTrigger trigger;
        trigger.addCondition(base::hashName(std::to_string(i)), unit);
        // One unit goes through all the cases, so each change must set up the state that it needs.
        // The holding state comes first, and the failing one then has to undo it.
        for (const auto& [change, expected] : {std::pair(cases[i].holds, true), {cases[i].fails, false}}) {
            if (!change) continue;
            change(*unit);
            frames(0.05f);
            EXPECT_EQ(trigger.check(unit), expected) << int(cases[i].type) << " " << cases[i].text;
        }
    }
    // Without conditions a trigger holds, unless it was built with false.
    EXPECT_TRUE(SkillTrigger().check(unit));
    EXPECT_FALSE(SkillTrigger(nullptr, false).check(unit));
}

// Her melee attacks ask for it before she has any skill.
TEST_F(Triggers, SeeTheUseOfASkillThatCameLater) {
    // "used" answers for the moment of a use, "second" for the number of uses so far. The combo
    // asks the first, the passive waits for the other.
    setTable("skillTrigger",
             R"({"used": {"type": 421, "valueStr": "1"}, "second": {"type": 411, "value": 2.0, "valueStr": "1"}})");
    setTable("actionTriggerSet", R"({"combo": {"triggerIds": ["used"]}})");
    setTable("skillDetail", R"({"ten": {"type": 201, "value": 10.0, "target": [1]}})");
    setTable("skillPassive", R"({"after": {"detailList": ["ten"], "checkTiming": 2, "effectTime": -1.0,
        "activateLimit": -1, "activateTriggerList": ["second"]}})");
    // addPlayer() gives her no skills, so the combo is set up before there is anything for its
    // condition to look at.
    UnitBase* unit = addPlayer(0);
    unit->ActionCtrl()->setupAttackCtrl(unit);
    UnitTriggerSet& combos = *unit->ActionCtrl()->getTriggerSet();
    combos.setup(unit, "combo");
    // A name that the table lacks may be set up without an error; its check is false.
    combos.setup(unit, "nowhere");
    // With no current player, the conditions have to go by the unit that they are given.
    units->setCurrentPlayer(nullptr);
    addSkills(unit, {.passives = {"after"}});
    ActiveSkill& arm = *unit->SkillCtrl()->getActiveSkill(SkillType::First);
    frames(0.1f);
    EXPECT_FALSE(combos.check(unit, "combo"));
    EXPECT_FALSE(combos.check(unit, "nowhere"));
    // Each use is seen before any frame passes and is gone 0.1 seconds later. The buff comes with
    // the second use, as the first leaves the count at 1, below the 2 of the row.
    for (int use : {1, 2}) {
        arm.executeUnitMain(true);
        EXPECT_TRUE(combos.check(unit, "combo")) << use;
        EXPECT_FLOAT_EQ(buffs(unit).longAttackPct, use == 2 ? 0.1f : 0.f); // at once
        frames(0.1f);
        EXPECT_FALSE(combos.check(unit, "combo")) << use;
    }
}

// Two pieces of gear can bring the same skill, and one of them may not be on.
TEST_F(Triggers, SeeASkillAsLongAsOneOfItIsOn) {
    setTable("skillTrigger", R"({"on": {"type": 701, "valueStr": "twice"}})");
    setTable("skillPassive",
             R"({"twice": {"checkTiming": 2, "effectTime": -1.0, "activateLimit": -1, "detailList": []}})");
    UnitBase* unit = addCharacter(0, {.passives = {"twice", "twice"}});
    SkillTrigger isOn;
    isOn.addCondition(base::hashName("on"), unit);
    // The passives are there but not yet on: they start in the frames that follow.
    EXPECT_FALSE(isOn.check(unit));
    frames(0.1f);
    EXPECT_TRUE(isOn.check(unit));
    // The first skill is ended twice on purpose. A mere counter would go from 2 to 1 to 0 and fail
    // the third check, although the second skill is still on.
    for (int i : {0, 0, 1}) {
        EXPECT_TRUE(isOn.check(unit)) << i;
        unit->SkillCtrl()->PassiveSkills()[size_t(i)]->breakEffect(); // also what is off already
    }
    EXPECT_FALSE(isOn.check(unit));
}

TEST_F(Triggers, RefuseAStateThatPartsDontHave) {
    UnitBase* unit = addCharacter(0, {});
    SkillTrigger just, wrong;
    // 5 is still accepted, while 6 reports the error and leaves a condition that does not hold.
    just.addCondition(Type::OptionPartsStateNumberJust, 5, "1", unit);
    expectError("スキル条件設定値が対応範囲を超えています");
    wrong.addCondition(Type::OptionPartsStateNumberJust, 6, "1", unit);
    frames(0.1f);
    unit->AvatarCtrl()->ArmOptionPartsStateNumber = 5;
    bool seen = false;
    // The condition holds only for a moment after the change, so the frames are run one by one and
    // a single hit among the three is enough.
    for (int i = 0; i < 3; ++i) {
        world.frame();
        seen |= just.check(unit);
        EXPECT_FALSE(wrong.check(unit));
    }
    EXPECT_TRUE(seen);
}

}
