// Which action a decision logic begins in each step.
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/LogicPerson.h"
#include "battle/units/UnitManager.h"
#include "tests/battle/enemies/EnemyField.h"
#include <gtest/gtest.h>

namespace {

// Fixture for logics that choose among four short actions, named by one letter so that a whole run
// reads as a word such as "abab".
struct Logic : testing::Test, EnemyField {
    Logic() {
        // An action lasts 0.05 s, less than a step of 0.1 s in play, so it can be over when the
        // next step comes. Nothing is loaded yet: each test adds its logics first and then calls
        // load.
        for (const char* action : {"a", "b", "c", "d"}) write(action, "@UnitActionData  finishTime=0.05\n    Charge\n");
        target = makeTarget({0, 0, 10});
    }
    // What begins, a letter for each.
    std::string play(UnitBase& unit, int steps) {
        // Steps in which no action begins add nothing, so the log may be shorter than the number
        // of steps.
        std::string log;
        for (; steps > 0; --steps) {
            world.frame(0.1);
            log += unit.EnemyBase()->isChangeLogicAction() ? names[unit.EnemyBase()->playLogicActionIndex()] : "";
        }
        return log;
    }
    // Has to be filled from GetAllActions of the logic before play is called, as play looks up the
    // index of the begun action here.
    std::vector<std::string> names;
    UnitBase* target = nullptr;
};

TEST_F(Logic, BeginsActionsAsSectionsAndConditionsSay) {
    // Without any link the section starts over after its last action, hence "abab".
    const char* pair = "    First\n        Pattern  actions=[a, b]\n";
    struct {
        std::string sections;
        float life; // in hundredths
        const char* log;
        EnemyParams::Type type = EnemyParams::Type::SZako;
    } cases[] = {
        {pair, 100, "abab"},
        {"    First  trueLink=Second\n        Pattern  actions=[a]\n    Second  trueLink=Second\n        Pattern  "
         "actions=[b]\n",
         100, "abbb"},
        // The first pattern that holds, else none.
        {"    First\n        Pattern  judge=[[LifeRate, 50, Under, Persent]]  actions=[a]\n        Pattern  "
         "actions=[b]\n",
         100, "bbbb"},
        {"    First\n        Pattern  judge=[[LifeRate, 50, Under, Persent]]  actions=[a]\n        Pattern  "
         "actions=[b]\n",
         40, "aaaa"},
        {"    First\n        Pattern  judge=[[OffenceDist, 5, Under], or, [LifeRate, 50, Under, Persent]]  "
         "actions=[a]\n"
         "        Pattern  actions=[b]\n",
         40, "aaaa"},
        // The branch decides before anything plays.
        {"    First  branchJudge=[[LifeRate, 50, Above, Persent]]  falseLink=Second\n        Pattern  actions=[a]\n"
         "    Second  trueLink=Second\n        Pattern  actions=[b]\n",
         40, "bbbb"},
        {"    First  branchJudge=[[LifeRate, 50, Above, Persent]]  falseLink=Second\n        Pattern  actions=[a]\n"
         "    Second  trueLink=Second\n        Pattern  actions=[b]\n",
         100, "aaaa"},
        // Each time but the first two.
        {"    First\n        Pattern  judge=[[Repeat, 2]]  actions=[a]\n        Pattern  actions=[b]\n", 100, "bab"},
        // Small enemies never hesitate.
        {"    First\n        Pattern  judge=[[Random, 0]]  actions=[a]\n        Pattern  actions=[b]\n", 100, "aaaa"},
        {"    First\n        Pattern  judge=[[Random, 0]]  actions=[a]\n        Pattern  actions=[b]\n", 100, "bbbb",
         EnemyParams::Type::MBossBody},
    };
    // Numbers the assets; it starts again at 0 below, so that each case finds the logic written
    // for it.
    int number = 0;
    for (auto& c : cases) write("lgc_" + std::to_string(number++), "@LogicPerson  type=Enemy\n" + c.sections);
    load();
    number = 0;
    for (auto& c : cases) {
        auto enemy = params(c.type);
        enemy->logicIds = {"lgc_" + std::to_string(number++)};
        // The 0 is the place in logicIds, which holds just the logic of this case.
        UnitBase* unit = makeEnemy(enemy, {.logic = 0});
        // Life is set before the first step, since the conditions on LifeRate are asked from the
        // beginning: 40 means 0.4 of the maximum.
        unit->setHitPoint(unit->getMaxHitPoint() * c.life / 100);
        names = manager->getLogicPerson(enemy->logicIds[0])->GetAllActions();
        const std::string log = play(*unit, 40);
        // 40 steps give room for slow starts, and only as many letters as the case lists are
        // compared.
        EXPECT_EQ(log.substr(0, std::string(c.log).size()), c.log) << c.sections;
        engine::destroyNow(unit->object());
    }
}

// With weights 1 and 3 every fourth jump would lead to the lighter one, but what came last comes half as often.
TEST_F(Logic, DrawsJumpsByWeight) {
    // The hub has no patterns and only sends on. Both other sections play one action and link back
    // to it, so each letter in the log stands for one draw.
    write("jumps", "@LogicSectionMultiJumpCond\n"
                   "    Jump  currentLabel=hub  nextLabel=light  weight=1\n"
                   "    Jump  currentLabel=hub  nextLabel=heavy  weight=3\n");
    write("lgc", "@LogicPerson  type=Enemy\n"
                 "    Hub  label=hub  multiJumpCond=jumps\n"
                 "    Light  label=light  trueLink=Hub\n        Pattern  actions=[a]\n"
                 "    Heavy  label=heavy  trueLink=Hub\n        Pattern  actions=[b]\n");
    load();
    auto enemy = params(EnemyParams::Type::MBossBody);
    enemy->logicIds = {"lgc"};
    // A fixed seed makes the draws the same in every run.
    manager->Rand().Seed(7);
    UnitBase* unit = makeEnemy(enemy, {.logic = 0});
    names = manager->getLogicPerson("lgc")->GetAllActions();
    const std::string log = play(*unit, 20000);
    // The share below means little with few draws.
    ASSERT_GT(log.size(), 2000u);
    // After an a the weights are 0.5 and 3, so another a has a chance of 1/7. After a b they are 1
    // and 1.5, which gives 0.4. The share p that solves p = p/7 + 0.4(1 - p) is about 0.318.
    EXPECT_NEAR(double(std::count(log.begin(), log.end(), 'a')) / double(log.size()), 0.32, 0.04);
}

}
