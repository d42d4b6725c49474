/*
 * Checks melee attacks against small tables that each test writes itself. The first two tests send
 * requests through AttackCtrl and read the chosen command, its flag and the stamina it costs. The
 * last asks the event table directly, stepping through time as a running motion would. Tables must
 * be set before the controller that reads them is set up.
 */
#include "base/Format.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/units/TargetBase.h"
#include "core/Singleton.h"
#include "tables/battle/AttackeventTableAccessor.h"
#include "tests/battle/Field.h"

namespace {

struct Attacks : Field {};

// An input is a place in the list of the present command: None, Up, Down, Left, Right, Counter, Cancel, then the first
// five again for who is in time.
TEST_F(Attacks, LeadFromCommandToCommand) {
    // By position in the list, None leads to 1, Up to 2, Down to 0, which refuses, Left to 3,
    // Right to 4, Counter to 5 and Cancel to 6. The eighth entry, 7, is None in time.
    std::string rows = R"("combo_0": {"commandMax": 8.0, "justAttack": [0.0, 0.5],
                          "enableInput": [1.0, 2.0, 0.0, 3.0, 4.0, 5.0, 6.0, 7.0]})";
    for (int i = 1; i < 8; ++i) rows += base::format(R"(, "combo_{0}": {{"motionId": "d0{0}"}})", i);
    setTable("comboPattern", "{" + rows + "}");
    UnitBase* unit = addPlayer(0);
    unit->ActionCtrl()->setupAttackCtrl(unit);
    AttackCtrl& attacks = *unit->ActionCtrl()->getAttackCtrl();
    attacks.setupNormal("attack", "combo", 0);
    // Puts the clock at about 0.1, inside the window from 0 to 0.5. The loop below runs no frames,
    // so each request is still in time.
    frames(0.1f);
    const AttackBase& attack = *attacks.getCurrentAttackBase();
    constexpr int just = AttackBase::AttackFlag::JustAttack, cancel = AttackBase::AttackFlag::CancelAttack;
    const struct {
        engine::Vector3 dir;
        bool isCancel;
        // Only None has an entry for being in time, so Up falls back to its ordinary one and
        // carries no flag. At {1, 1} Up wins the tie, while at {-1, 0.5} the larger part, Left,
        // decides.
        int command, flag; // command 0: refused
    } cases[] = {{{}, false, 7, just},        {{0, 1, 0}, false, 2, 0},     {{1, 1, 0}, false, 2, 0},
                 {{0, -1, 0}, false, 0, 0},   {{-1, 0.5f, 0}, false, 3, 0}, {{}, true, 6, cancel},
                 {{1, 0, 0}, true, 4, cancel}};
    for (const auto& [dir, isCancel, command, flag] : cases) {
        // Drops the request of the row before. Otherwise a refused one would still show the former
        // command instead of 0.
        attacks.attackCancel(false);
        EXPECT_EQ(attacks.request(dir, isCancel), command != 0) << dir.x << " " << dir.y << " " << isCancel;
        EXPECT_EQ(attack.getNextCommandId(), command);
        if (command != 0) EXPECT_EQ(attack.getAttackFlag(), flag) << command;
    }
    // Without a target nothing begins.
    frames(0.1f);
    EXPECT_FALSE(attack.isAttack() || attack.isRequest());
    EXPECT_EQ(unit->ActionCtrl()->getAttackState(), PlayerAttackState::None);
}

// No sword of the sample world asks for any.
TEST_F(Attacks, TakeTheStaminaOfTheirCommand) {
    setTable("comboPattern", R"({"combo_0": {"commandMax": 2.0, "enableInput": [1.0]},
                                 "combo_1": {"motionId": "d07", "stamina": 0.2, "chaseDist": 8.0}})");
    UnitBase* unit = addPlayer(0);
    unit->ActionCtrl()->setupAttackCtrl(unit);
    unit->ActionCtrl()->getAttackCtrl()->setupNormal("attack", "combo", 0);
    // The enemy at 5 is within the chase distance of 8, and the lock comes before the request
    // because without a target no attack begins and no stamina is spent.
    unit->LockCtrl()->setLockTarget(addEnemy({0, 0, 5})->getTargetBaseFirst(), false);
    EXPECT_TRUE(unit->ActionCtrl()->getAttackCtrl()->request({}, false));
    frames(0.1f);
    // A full bar is 1, and the command takes 0.2 of it.
    EXPECT_NEAR(unit->MainCtrl()->getStaminaRatio(), 0.8f, 0.001f);
}

TEST_F(Attacks, HaveEventsAtTheirMoments) {
    // Numbers must follow one another: 3 is absent, so the search ends there and "lost" is never
    // found.
    setTable("attackEvent", R"({
        "attack_d07_1": {"motionId": "d07", "eventTiming": 0.5, "eventType": 1.0, "effectId": "plain",
            "seIds": ["swish"], "overrideEffectSet": "set_{0}", "repeatTiming": [0.6, 0.7], "varIds": [2]},
        "attack_d07_2": {"motionId": "d07", "eventTiming": 0.0, "eventType": 1.0, "effectId": "first"},
        "attack_d07_4": {"motionId": "d07", "eventTiming": 0.0, "eventType": 1.0, "effectId": "lost"}})");
    setTable("attackEventEffectSet", R"({"set_01007": {"effectId": "burning"}})");
    const auto& table = *Singleton<AttackeventTableAccessor>::Instance();
    const auto play = [&](int attribute, uint8_t variation, std::initializer_list<float> times) {
        const AttackEvents events =
            AttackEventsExtension::getAttackEvents(table, AttackType::Normal, "attack", attribute);
        std::string text;
        float before = 0;
        for (float time : times) {
            // exchange hands over the end of the last step as the start of this one, so the steps
            // join without gap or overlap.
            for (const AttackEvent* event : events.getEvents("d07", time, std::exchange(before, time), variation))
                text += event->effectId + (event->seIds.empty() ? " " : "! ");
            text += "| ";
        }
        return text;
    };
    EXPECT_EQ(play(0, 2, {0.45f, 0.75f, 1}), "first | plain! plain! plain! | | ");
    // A step includes its start but not its end. From 0 to 0.5 the event at 0.5 isn't due yet, an
    // empty step gives nothing, and from 0.5 to 0.6 it comes once, without the repeat at 0.6.
    EXPECT_EQ(play(0, 2, {0.5f, 0.5f, 0.6f}), "first | | plain! | ");
    // Events with varIds need a matching variation; "first" has none and suits them all.
    EXPECT_EQ(play(0, 1, {1}), "first | ");
    // The attribute fills {0} with five digits, giving set_01007. Only the effect is replaced, the
    // sounds stay, and events come in the order of their numbers, not of their times.
    EXPECT_EQ(play(1007, 2, {0.55f}), "burning! first | ");
}

}
