#include "screens/minigames/volleyball/Rules.h"
#include <gtest/gtest.h>

using namespace Scenario::MiniGame::Volleyball;
using base::hashName;

static std::shared_ptr<Skill> makeSkill(float rate, int power, float stability = 0, float refrection = 0) {
    auto skill = std::make_shared<Skill>();
    skill->setParam(hashName("rate"), rate);
    skill->setParam(hashName("power"), power);
    skill->setParam(hashName("stability"), stability);
    skill->setParam(hashName("refrection"), refrection);
    return skill;
}
static Unit makeUnit(int stamina = 8) {
    Unit unit;
    unit.setParam(hashName("name"), std::string("Ako"));
    unit.setParam(hashName("stamina"), stamina);
    return unit;
}
static int hits(const Unit& unit, const Skill& skill, const Ball& ball) {
    int count = 0;
    for (int i = 0; i < 2000; ++i) count += isSkillSuccess(unit, skill, ball);
    return count;
}

TEST(Volleyball, ChanceGrowsWithTheTossAndHalvesWithoutStrength) {
    Ball calm, steady;
    steady.StabilityPower = 0.3f;
    EXPECT_EQ(hits(makeUnit(), *makeSkill(1, 0), calm), 2000);
    EXPECT_EQ(hits(makeUnit(), *makeSkill(0, 0), calm), 0);
    EXPECT_NEAR(hits(makeUnit(), *makeSkill(0.5f, 0), steady), 1600, 100);
    EXPECT_NEAR(hits(makeUnit(0), *makeSkill(0.5f, 0), steady), 800, 120);

    Skill whole; // a chance that isn't told as a number with a point counts as none
    whole.setParam(hashName("rate"), 1);
    EXPECT_EQ(hits(makeUnit(), whole, calm), 0);
}

TEST(Volleyball, EachTouchChangesTheBallsPower) {
    const Unit unit = makeUnit();
    Ball ball;
    ball.serve(makeSkill(1, 9), unit, true);
    EXPECT_TRUE(ball.IsServe);
    EXPECT_EQ(ball.AttackPower, 9);
    ball.reseve(makeSkill(1, 7), unit, true);
    EXPECT_EQ(ball.AttackPower, 0);
    ball.support(makeSkill(1, 2, 0.15f), unit, true);
    EXPECT_FLOAT_EQ(ball.StabilityPower, 0.15f);
    ball.attack(makeSkill(1, 12, 0, 0.4f), unit, true);
    EXPECT_EQ(ball.AttackPower, 14);
    EXPECT_EQ(ball.StabilityPower, 0);
    EXPECT_FLOAT_EQ(ball.ReflectPower, 0.4f);
    ball.block(makeSkill(1, 7), unit, true);
    EXPECT_EQ(ball.AttackPower, 7);
    ball.refrect(makeSkill(1, 0), unit, false);
    EXPECT_EQ(ball.AttackPower, 3);
    EXPECT_FALSE(ball.IsAlive);
    EXPECT_EQ(ball.UnitName, "Ako");
}

TEST(Volleyball, SetsEndAtTheLimitOrTwoAhead) {
    GameStatus plain;
    plain.setup(4, 3, false);
    EXPECT_EQ(plain.GameSetNum, 2);
    for (bool isSelf : {true, false, true, false}) plain.addPoint(isSelf);
    EXPECT_FALSE(plain.isSetOver());
    plain.addPoint(true);
    EXPECT_TRUE(plain.isSetOver());

    GameStatus deuce;
    deuce.setup(1, 3, true);
    for (bool isSelf : {true, false, true, false}) deuce.addPoint(isSelf);
    EXPECT_TRUE(deuce.IsDeuce);
    deuce.addPoint(true);
    EXPECT_FALSE(deuce.isSetOver()) << "one ahead";
    deuce.addPoint(true);
    EXPECT_TRUE(deuce.isSetOver());
    deuce.addSet(true);
    EXPECT_TRUE(deuce.isGameOver());
}
