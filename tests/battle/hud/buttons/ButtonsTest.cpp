/*
 * Checks the skill button and the button that changes the target, on a character with one active
 * skill. The fixture makes unit, skill and button, but the button knows its skill only after
 * show(). From there a push leaves an index at the unit's main control, press() carries it out,
 * and states() tells which parts of the button are lit. The last test needs a camera as well,
 * because the choice of target depends on what is in view.
 */
#include "app/OptionParameters.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/hud/buttons/UISkillButton.h"
#include "battle/hud/buttons/UITargetChangeCtrl.h"
#include "battle/units/TargetBase.h"
#include "core/Singleton.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "tests/battle/skills/SkillField.h"

using State = UnitCtrl::Skill::ActiveSkill::State;

class BattleButtonsOf : public SkillField {
protected:
    BattleButtonsOf() {
        unit = addCharacter(0, {.special = "spSkill_0002"});
        skill = unit->SkillCtrl()->getActiveSkill(SkillType::First);
        skill->refreshActivateLimit();
        button = engine::instantiate(findTemplate("hud/HudSkill"))->get<BattleUI::UISkillButton>();
    }
    void show() {
        if (!unit->LockCtrl()->isLockOn()) // missiles want a target
            unit->LockCtrl()->setLockTarget(addEnemy({0, 0, 5})->getTargetBaseFirst(), true);
        button->setup();
        button->set(skill);
    }
    // Tells whether the push used the skill, by comparing the remaining uses before and after. The
    // index is taken out and replaced by -1, so one push is carried out once, in whichever of the
    // frames it turns up.
    bool press(int framesAfter = 3) {
        const int before = skill->ReminingActivateCount();
        button->onPushButton();
        for (int i = 0; i < framesAfter; ++i) {
            world.frame();
            if (const int index = std::exchange(unit->MainCtrl()->ExecSkillIndex, -1); index >= 0)
                unit->SkillCtrl()->executeUnitMain(index);
        }
        return skill->ReminingActivateCount() < before;
    }
    void playUntil(const std::function<bool()>& isOver) {
        // The limit of 3000 frames lets a state that never comes fail instead of hanging.
        for (int i = 0; i < 3000 && !isOver(); ++i) world.frame();
        EXPECT_TRUE(isOver());
    }
    std::string states() const {
        std::string lit;
        // The order of these names is the order in the result, as in "Off Effect".
        for (const char* name : {"On", "Off", "Effect", "Finish", "Lock"})
            if (button->transform()->find(name)->object()->isActive())
                lit += (lit.empty() ? "" : " ") + std::string(name);
        return lit;
    }

    UnitBase* unit = nullptr;
    UnitCtrl::Skill::ActiveSkill* skill = nullptr;
    BattleUI::UISkillButton* button = nullptr;
};

// Two seconds of effect, ten until the next one.
TEST_F(BattleButtonsOf, SkillsShowHowTheyStand) {
    show();
    frames(0.1f);
    EXPECT_EQ(states(), "Off");
    EXPECT_FALSE(press());
    // The skill starts out cooling, so it is ready only after the first ten seconds.
    frames(10.1f);
    EXPECT_EQ(states(), "On");
    EXPECT_TRUE(press());
    frames(0.1f);
    EXPECT_EQ(states(), "Off Effect");
    EXPECT_FALSE(press());
    frames(2.1f);
    EXPECT_EQ(states(), "Off");
    // With the 2.2 seconds and the few frames since the push, this passes the twelve that effect
    // and cooling take together.
    frames(10);
    EXPECT_EQ(states(), "On");
    // The lock holds a ready skill back without using it, so the push after unlocking works at
    // once.
    button->forceLock(true);
    frames(0.1f);
    EXPECT_EQ(states(), "Off Lock");
    EXPECT_FALSE(press());
    button->forceLock(false);
    frames(0.1f);
    EXPECT_TRUE(press());
}

// Where the player has chosen so.
TEST_F(BattleButtonsOf, APressShortlyBeforeCountsAsSoonAsItIsReady) {
    for (const bool isWanted : {false, true})
        for (const int early : {30, 5}) {
            unit->SkillCtrl()->onRetryReset();
            Singleton<Config::OptionParameters>::Instance()->IsPrecedeInputGearSkill = isWanted;
            show();
            playUntil([&] { return states() == "On"; });
            ASSERT_TRUE(press());
            playUntil([&] { return skill->getState() == State::Cool; });
            playUntil([&] { return skill->CoolTime() - skill->getTime() <= float(early) / 60; });
            // The 40 frames outlast both waits: the skill does get ready after the push that came
            // 30 frames early, and still must not start.
            EXPECT_EQ(press(40), isWanted && early == 5) << early;
        }
    Singleton<Config::OptionParameters>::Instance()->IsPrecedeInputGearSkill = false;
}

TEST_F(BattleButtonsOf, TheNextTargetIsTheNearestThatWasntAimedAt) {
    engine::Object* eye = engine::Object::create("eye");
    eye->transform()->setPosition({0, 1, -8});
    eye->add<engine::Camera>();
    eye->add<BattleCameraCtrl>();
    UnitBase *a = addEnemy({0, 0, 5}), *b = addEnemy({1, 0, 8}), *c = addEnemy({-1, 0, 11});
    // It stands behind the eye at z -8 and must not turn up below.
    addEnemy({0, 0, -30}); // unseen
    unit->LockCtrl()->setLockTarget(a->getTargetBaseFirst(), true);
    frames(0.1f);
    BattleUI::UITargetChangeCtrl change;
    // With a locked first, b at z 8 comes before c at z 11. Then all three have had their turn and
    // it begins again with a, then b.
    for (const UnitBase* next : {b, c, a, b}) {
        change.onClickL();
        EXPECT_EQ(unit->LockCtrl()->getLockTarget()->getUnitBase(), next);
        frames(0.1f);
    }
}
