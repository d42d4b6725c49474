/*
 * Tests what the details of skills do to a unit's buffs. Each test writes skillDetail and
 * skillPassive rows before the skills that use them are added, gives those skills to a character
 * as passives, buffs or system skills, and reads the result from the totals in buffs or from the
 * unit itself. A new skill shows only after some time has passed, so frames stands between adding
 * and checking. rebuild adds everything up anew, and the totals must not grow by that.
 */
#include "app/Configs.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/SkillBuffBulletParams.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Attribute.h"
#include "engine/Object.h"
#include "tests/battle/skills/SkillField.h"

using namespace UnitCtrl::Skill;
using Type = SkillDetailType;

namespace {

class Buffs : public SkillField {};

TEST_F(Buffs, AddUpOnceHoweverOftenTheyAreAddedUp) {
    // The detail "others" is aimed at other units and not at her own, so its 50 must not show up
    // in her totals.
    setTable("skillDetail", R"({
        "ten": {"type": 201, "value": 10.0, "target": [1]}, "five": {"type": 202, "value": 5.0, "target": [1]},
        "others": {"type": 201, "value": 50.0, "target": [0, 1]}})");
    // The list names "nowhere", which has no row. It is passed over, and the details around it
    // still count.
    setTable("skillPassive", R"({
        "ten": {"detailList": ["ten", "nowhere", "others"], "checkTiming": 2, "effectTime": -1.0, "activateLimit": -1},
        "five": {"detailList": ["five"], "checkTiming": 2, "effectTime": -1.0, "activateLimit": -1},
        "while": {"detailList": ["ten"], "checkTiming": 2, "effectTime": 3.0, "activateLimit": -1}})");
    UnitBase* unit = addCharacter(0, {.passives = {"ten", "five"}});
    frames(0.1f);
    // Each rebuild has to start from zero. If it added to the last totals, ten of them would turn
    // the 0.1 into more than 1.
    for (int i = 0; i < 10; ++i) rebuild(unit);
    EXPECT_FLOAT_EQ(buffs(unit).longAttackPct, 0.1f);
    EXPECT_FLOAT_EQ(buffs(unit).longAttackAdd, 5);

    // Unlike the passives, this buff ends by itself after 3 seconds: 0.1 + 0.1 at 2.9 seconds, and
    // back to 0.1 at 3.2.
    unit->SkillCtrl()->addBuff(base::hashName("while"), -1, false, 0);
    frames(2.9f);
    EXPECT_FLOAT_EQ(buffs(unit).longAttackPct, 0.2f);
    frames(0.3f);
    EXPECT_FLOAT_EQ(buffs(unit).longAttackPct, 0.1f);
    // The buff has run out and is removed from the list. The two passives, though still in effect,
    // aren't kept there.
    EXPECT_TRUE(unit->SkillCtrl()->BuffSkills().empty());
}

TEST_F(Buffs, OfOneTagDontCountTogether) {
    setTable("skillDetail", R"({
        "low": {"type": 201, "value": 1.0, "target": [1], "tag": 7, "tagPriority": 1},
        "low2": {"type": 201, "value": 2.0, "target": [1], "tag": 7, "tagPriority": 1},
        "high": {"type": 201, "value": 4.0, "target": [1], "tag": 7, "tagPriority": 5},
        "three": {"type": 201, "value": 8.0, "target": [1], "tag": 7, "tagPriority": 3}})");
    auto skill = [](const char* id, const char* details) {
        return std::string("\"") + id + R"(": {"detailList": [)" + details +
               R"(], "checkTiming": 2, "effectTime": -1.0, "activateLimit": -1})";
    };
    setTable("skillPassive", "{" + skill("later", R"("low", "low2")") + "," + skill("stronger", R"("high", "low")") +
                                 "," + skill("pairs", R"("high", "low", "three")") + "}");
    // With equal priority the later detail counts, so "later" gives 2 percent. In "stronger" the
    // higher priority wins with 4. In "pairs" the low one drops out, but high and three both
    // count: 4 + 8 = 12 percent.
    const std::pair<const char*, float> cases[] = {{"later", 0.02f}, {"stronger", 0.04f}, {"pairs", 0.12f}};
    for (int i = 0; i < 3; ++i) {
        // Every case has a character of its own, since the tag is the same in all of them.
        UnitBase* unit = addCharacter(i, {.passives = {cases[i].first}});
        frames(0.1f);
        EXPECT_FLOAT_EQ(buffs(unit).longAttackPct, cases[i].second) << cases[i].first;
    }
}

// Each type of detail, as its row stands in the table, and what there is to see afterwards.
TEST_F(Buffs, DoWhatTheirTypesSay) {
    // value and text go into the row of the detail, and seen picks the one number to compare,
    // either from the unit or from the totals.
    struct Case {
        Type type;
        float value;
        const char* text;
        std::function<float(UnitBase&, const SkillBuffParams&)> seen;
        float expected;
    };
    using Unit = UnitBase&;
    using Buff = const SkillBuffParams&;
    // A command that no buff touches has no parameters. It gets fresh ones here, so that it reads
    // as 0 and not through a null pointer.
    auto bullet = [](Unit unit, int command) {
        const auto* params = unit.getBattleParam()->buffParams->getShotBulletParams(command, false);
        return params ? *params : SkillBuffBulletParams();
    };
    auto arm = [](Unit unit) { return unit.SkillCtrl()->getActiveSkill(SkillType::First); };
    // Each case starts with 500 of 1000 hit points. Taking 2000 leaves 1, a tenth more maximum
    // raises both to give 600, and 2.5 heals just 2. Damage of up to 100, a tenth of the maximum,
    // falls to 1, while 100.5 passes unchanged. A recoil of -150 percent stops at -1, and the
    // unknown type at the end changes nothing.
    const std::vector<Case> cases{
        {Type::LongAttackPct, 33.333333f, "", [](Unit, Buff b) { return b.longAttackPct; }, 0.33334f},
        {Type::ShortAttackPct, 7, "", [](Unit, Buff b) { return b.shortAttackPct; }, 0.07f},
        {Type::DefenceAdd, -5, "", [](Unit, Buff b) { return b.defenceAdd; }, -5},
        {Type::WrapAddingHPAdd, -2000, "", [](Unit u, Buff) { return u.getHitPoint(); }, 1},
        {Type::WrapAddingMaxHPPct, 10, "", [](Unit u, Buff) { return u.getHitPoint(); }, 600},
        {Type::RecoveryCurrentHPPct, 50, "", [](Unit u, Buff) { return u.getHitPoint(); }, 750},
        {Type::RecoveryHPAdd, 2.5f, "", [](Unit u, Buff) { return u.getHitPoint(); }, 502},
        {Type::RecoveryStaminaPct, 50, "", [](Unit u, Buff) { return float(u.MainCtrl()->getStaminaRatio() < 0.6f); },
         1},
        {Type::AbsorbGivenDamagePct, 20, "", [](Unit u, Buff) { return float(u.MainCtrl()->isAddDamageAbsorb()); }, 1},
        {Type::DamageRateLossDamage, 10, "", [](Unit u, Buff b) { return b.damageOnDamage(100, &u); }, 1},
        {Type::DamageRateLossDamage, 10, "", [](Unit u, Buff b) { return b.damageOnDamage(100.5f, &u); }, 100.5f},
        {Type::ResistBadStatus, 0, "resist_boss",
         [](Unit u, Buff) { return u.BadStatusCtrl()->getSkillResistValue(1); }, 0.8f},
        {Type::WreakBadStatusAdd, 30, "stun", [](Unit, Buff b) { return *b.badStatusWreakList.find("stun"); }, 30},
        {Type::AttackFirstAttributeAggressivityPct, 10, "attr_fire",
         [](Unit, Buff b) { return b.getAttackAttributeAggressivityPct(Common::Attribute::Fire); }, 0},
        {Type::AttackAttributeAggressivityPct, 10, "attr_fire",
         [](Unit, Buff b) { return b.getAttackAttributeAggressivityPct(Common::Attribute::Fire); }, 0.1f},
        {Type::DetailCategoryActiveSkillCountAdd, 1.9f, "acsk_shot",
         [=](Unit u, Buff) { return float(arm(u)->ActivateLimit()); }, 3},
        {Type::DetailCategoryActiveSkillCoolTimePct, -50, "acsk_shot", [=](Unit u, Buff) { return arm(u)->CoolTime(); },
         5},
        {Type::DetailCategoryActiveSkillCoolTimePct, -50, "acsk", [=](Unit u, Buff) { return arm(u)->CoolTime(); }, 10},
        {Type::HomingLimitationSetGrater, 4, "",
         [](Unit u, Buff) { return u.MoveCtrl()->getCorrectCancelRangeForSkill(); }, 4},
        {Type::WeightDivisionDashForceMaxPct, 10, "",
         [](Unit, Buff b) { return b.weightParams.weightDivisionDashForceMaxPct; }, 0.1f},
        {Type::StepPeakTimingFBPct, 10, "", [](Unit, Buff b) { return b.stepParams.stepPeakTimingFBPct; }, 0.1f},
        {Type::ExArmShot, 0, "", [](Unit u, Buff) { return float(u.SkillCtrl()->exArmShot()); }, 1},
        {Type::IsEndureDeath, 2, "", [](Unit, Buff b) { return b.endureDeath.invincibleTime; }, 2},
        {Type::IsInvincible, 1, "", [](Unit, Buff b) { return float(b.isInvincible); }, 3},
        {Type::CustomAttackMotionSpeedPct, 10, "12", [](Unit, Buff b) { return b.getShortAttackMotionSpeedPct(12, 3); },
         0.1f},
        {Type::CustomShotSpeedAdd, 3, "1", [=](Unit u, Buff) { return bullet(u, 1).speedAdd; }, 3},
        {Type::CustomShotSpeedAdd, 3, "9", [=](Unit u, Buff) { return bullet(u, 9).speedAdd; }, 0}, // no plain shot
        {Type::CustomShotCorrectTimeAdd, 3, "64",
         [=](Unit u, Buff) { return float(bullet(u, 64).getBallisticsTypeId(5)); }, 1},
        {Type::CustomShotRecoilForcePct, -150, "2", [](Unit, Buff b) { return b.getShotRecoilForcePct(2); }, -1},
        {Type::CancelUniqueEquipment, 10, "", [](Unit, Buff b) { return b.longAttackPct; }, 0},
        {Type(424242), 10, "", [](Unit, Buff b) { return b.longAttackPct; }, 0},
    };
    std::string details, passives;
    for (size_t i = 0; i < cases.size(); ++i) {
        // The place of the case in the list serves as the id of both rows, so several cases may
        // share a type.
        const std::string id = (i ? ", \"" : "\"") + std::to_string(i) + "\": ";
        details += id + "{\"type\": " + std::to_string(int(cases[i].type)) +
                   ", \"value\": " + std::to_string(cases[i].value) + ", \"valueStr\": \"" + cases[i].text +
                   "\", \"target\": [1]}";
        passives += id + "{\"detailList\": [\"" + std::to_string(i) +
                    "\"], \"checkTiming\": 2, \"effectTime\": -1.0, \"activateLimit\": -1}";
    }
    setTable("skillDetail", "{" + details + "}");
    setTable("skillPassive", "{" + passives + "}");
    UnitBase* unit = addCharacter(0, {});
    for (size_t i = 0; i < cases.size(); ++i) {
        // Some details change the hit points for good, so each case needs the same start.
        unit->setHitPoint(500);
        const uint32_t number = unit->SkillCtrl()->addSystemSkill(std::to_string(i), -1, false);
        frames(0.05f);
        // Healing from 500 to 750 must happen once, when the skill is added, and not again with
        // each rebuild.
        for (int again = 0; again < 3; ++again) rebuild(unit);
        EXPECT_FLOAT_EQ(cases[i].seen(*unit, buffs(unit)), cases[i].expected)
            << int(cases[i].type) << " " << cases[i].text;
        // The skill is taken back and given time to go, so the next case sees only its own effect.
        unit->SkillCtrl()->takeSystemSkill(number);
        frames(0.05f);
    }
}

TEST_F(Buffs, RecoverEverySecond) {
    setTable("skillDetail", R"({"heal": {"type": 506, "value": 10.0, "target": [1]}})");
    setTable("skillPassive",
             R"({"heal": {"detailList": ["heal"], "checkTiming": 2, "effectTime": 3.0, "activateLimit": -1}})");
    UnitBase* unit = addCharacter(0, {});
    unit->setHitPoint(100);
    for (float expected : {110.f, 130.f}) { // at once, then twice more
        unit->SkillCtrl()->addBuff(base::hashName("heal"), -1, false, 0);
        frames(0.1f);
        // The first round starts at 100 and expects 110 right away. The second starts at the 130
        // set below and expects 130 + 10 = 140.
        EXPECT_FLOAT_EQ(unit->getHitPoint(), expected + (expected > 110 ? 10 : 0));
        // This is longer than the 3 seconds of effect, so the first buff has ended before the next
        // one is added.
        frames(3.5f);
        unit->setHitPoint(130);
    }
}

// The command comes back to who sent it, and to all others.
TEST_F(Buffs, ReachTheReserveOnce) {
    setTable("skillDetail", R"({"all": {"type": 201, "value": 10.0, "target": [1, 1]}})");
    // The targets of the detail are her own unit and the others, and the range of -1 keeps
    // distance from deciding who is reached.
    setTable(
        "skillPassive",
        R"({"all": {"detailList": ["all"], "checkTiming": 2, "effectTime": -1.0, "activateLimit": -1, "targetRange": -1.0}})");
    Configs::setUserId(7, true);
    // With a synchronizer in the scene the command goes out and returns to its sender as well. If
    // it were applied on both ways, the sender would end up with 0.2.
    engine::Object::create("Synchronizer")->add<Synchronizer2>()->setup();
    std::vector<UnitBase*> party;
    for (int slot = 0; slot < 3; ++slot) {
        party.push_back(addCharacter(slot, {}));
        // The first character plays, and the other two are in reserve.
        party.back()->MainCtrl()->Reserve = slot > 0;
    }
    for (size_t sender : {0u, 1u}) {
        party[sender]->SkillCtrl()->addBuff(base::hashName("all"), -1, false, 0);
        frames(0.1f);
        // Sent by the playing character, the buff reaches all three. Sent from the reserve, it
        // stays with the two there, and the playing one gets nothing.
        EXPECT_FLOAT_EQ(buffs(party[0]).longAttackPct, sender == 0 ? 0.1f : 0.f);
        EXPECT_FLOAT_EQ(buffs(party[1]).longAttackPct, 0.1f);
        EXPECT_FLOAT_EQ(buffs(party[2]).longAttackPct, 0.1f);
        for (UnitBase* unit : party) {
            // Ends the buffs of this round and adds up again, so that the next sender starts with
            // totals of 0.
            for (const auto& buff : unit->SkillCtrl()->BuffSkills()) buff->breakEffect();
            rebuild(unit);
        }
    }
}

TEST_F(Buffs, LetHerSurviveOnceUntilTheRetry) {
    setTable("skillDetail", R"({"endure": {"type": 6002, "value": 1.0, "target": [1]}})");
    setTable("skillPassive",
             R"({"endure": {"detailList": ["endure"], "checkTiming": 2, "effectTime": -1.0, "activateLimit": -1}})");
    UnitBase* unit = addCharacter(0, {.passives = {"endure"}});
    frames(0.1f);
    auto survives = [&] { return unit->checkEndureDeathSkill(); };
    ASSERT_TRUE(survives());
    // Uses up her survival. It goes on protecting her until the frame is over, so a second hit in
    // the same frame can't kill her either.
    unit->endEndureDeathSkill();
    EXPECT_TRUE(survives()); // the whole frame
    frames(0.1f);
    EXPECT_FALSE(survives());
    // The passive is still there and would grant the survival anew when everything is added up.
    // That it was used has to outlast the rebuild.
    rebuild(unit);
    EXPECT_FALSE(survives());
    // Only the retry clears the used mark, and after the next frames the passive protects her
    // again.
    unit->SkillCtrl()->onRetryReset();
    frames(0.1f);
    EXPECT_TRUE(survives());
}

}
