/*
 * Follows the points of a battle through BattleScore and, for online play, BattleScoreV2, and what
 * the player log reports to the server. Points for falls or damage go to the current area as they
 * happen. The bonuses come at the end, when calcTotalScore() reads the clear times from the log,
 * so these have to be set before it. Results are cut to whole tens, which the expected values
 * write as / 10 * 10.
 */
#include "base/Value.h"
#include "battle/BattleLogManager.h"
#include "battle/BattleScore.h"
#include "battle/BattleScoreInfo.h"
#include "battle/BattleScoreV2.h"
#include "battle/BattleStartSetting.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tests/battle/BattleField.h"

class Score : public BattleField {
protected:
    int points() { return BattleScore::Instance()->getAreaTotalScore(-1, {})->TotalPoint; }
};

TEST_F(Score, GrowsWithEachEnemyAndTheFactor) {
    begin();
    UnitBase* player = addPlayer(0);
    auto* score = BattleScore::Instance();
    const auto& rules = *Singleton<DefinesTableAccessor>::Instance();
    score->setCurrentAreaNumber(1);
    // 100, from the row that the constructor of BattleField packs.
    const int smash = Singleton<EnemyparameterTableAccessor>::Instance()->getSmashScore("enemy_001");
    ASSERT_GT(smash, 0);

    score->addPoint(player, "enemy_001", 1e9f, false); // it lived for long: no bonus for speed
    const int first = points();
    // int() cuts the factor before it is used: a least factor of 1.5 would ask for no more than
    // 100 * 1 / 10 * 10 = 100 points.
    EXPECT_GE(first, smash * int(rules.battleScoreMagnificationMin) / 10 * 10);
    EXPECT_EQ(first % 10, 0);
    score->addPoint(addEnemy(), "enemy_001", 0, true); // by an enemy: nobody's
    EXPECT_EQ(points(), first);
    // Hits in a row raise the factor, and an enemy that lived for 0 seconds is a quick one. The
    // gain must beat the first one, yet stay within the greatest factor; the 1 makes room for
    // rounding.
    for (int i = 0; i < 50; i++) score->onHitPlayerBullet(player, 1);
    score->addPoint(player, "enemy_001", 0, true);
    EXPECT_LE(points() - first, int(float(smash) * rules.battleScoreMagnificationMax) + 1);
    EXPECT_GT(points() - first, first);

    // Ten continues show as nine, and cost both bonuses.
    const int before = points();
    for (int i = 0; i < 10; i++) score->onContinue(player);
    EXPECT_EQ(points(), before + 9);
    battle->LogMan()->PlayerLog().setClearTime(1, 12.9f);
    score->calcTotalScore(true);
    EXPECT_EQ(score->ScoreInfo()->Point, before + 9);
    EXPECT_EQ(score->ScoreInfo()->TimeBonusPoint, 0);
    // The 12.9 seconds are cut, not rounded.
    EXPECT_EQ(score->ScoreInfo()->BattleTime, 12);
}

TEST_F(Score, TimeAndHealthAreWorthABonus) {
    begin(); // 1000 points for the time
    UnitBase* player = addPlayer(0);
    player->getBattleParam()->maxHitPoint = 200;
    player->setHitPoint(100);
    auto* score = BattleScore::Instance();
    score->setCurrentAreaNumber(1);
    score->setAreaMaxTime(100, false);
    battle->LogMan()->PlayerLog().setClearTime(1, 25.5f);
    score->calcTotalScore(true);
    // 25.5 seconds count as 25, which leaves 75 of 100 and so 750 of the 1000 points; the exact
    // time would give 745.
    EXPECT_EQ(score->ScoreInfo()->TimeBonusPoint, 750);
    const int health = Singleton<DefinesTableAccessor>::Instance()->battleScoreUnitHPBonus;
    // 100 of 200 hit points earn half the bonus, cut to tens: 1010 would give 505 and so 500.
    EXPECT_EQ(score->ScoreInfo()->HPBonusPoint, health / 2 / 10 * 10);
    EXPECT_EQ(score->TotalScore(), 750 + health / 2 / 10 * 10);
    // With false no total is left, though the same bonuses have just been counted.
    score->calcTotalScore(false);
    EXPECT_EQ(score->TotalScore(), 0);
}

// Half of an area's 5000 points go to who takes its 1000 hit points.
TEST_F(Score, OnlineEachPlayerGetsHisShareOfTheDamage) {
    // Both are set before begin(), which hands the setting to the battle.
    setting->isOnlineMode = true;
    setting->questType = 140; // a kind of quest that begins without a room
    begin({"{}", "{}"});
    UnitBase* player = addPlayer(0);
    auto* score = BattleScoreV2::Instance();
    // Gives what a single attack adds, on a new enemy each time, so the cases don't depend on what
    // was scored before.
    const auto hit = [&](EnemyGenerateType type, float damage, float hitPoint) {
        UnitBase* enemy = addEnemy();
        enemy->EnemyBase()->generateType = type;
        const int before = BattleScoreV2::getAreaScore();
        score->addAttackPoint(enemy, player, damage, hitPoint);
        return BattleScoreV2::getAreaScore() - before;
    };
    EXPECT_EQ(hit(EnemyGenerateType::Normal, 100, 100), 0); // nobody has said yet what there is to take
    score->setTotalEnemyHitPoint(1000, 1);
    struct Case {
        float damage, hitPoint;
        int points;
    };
    // 2500 points for 1000 hit points are 2.5 for each, cut to tens: 10.3 damage gives 25 and so
    // 20, and 3.9 stays below ten. Damage beyond what the enemy has left doesn't count: 500
    // against 120 brings 120 * 2.5 = 300.
    for (const auto& [damage, hitPoint, points] :
         {Case{3.9f, 100, 0}, {10.3f, 100, 20}, {500, 120, 300}, {1000, 1000, 2500}})
        EXPECT_EQ(hit(EnemyGenerateType::Normal, damage, hitPoint), points) << damage;
    // A summoned enemy brings nothing, whatever is taken from it.
    EXPECT_EQ(hit(EnemyGenerateType::Summon, 100, 100), 0);

    // Ten continues show as nine, and cost nothing else. The time of both areas counts, though only one brought points.
    score->setAreaMaxTime(100, false);
    score->setCurrentAreaNumber(2);
    score->setAreaMaxTime(100, false);
    for (int i = 0; i < 10; i++) score->onContinue();
    // The score of the current area: the second has no points but these, and those of the first
    // don't show.
    EXPECT_EQ(BattleScoreV2::getAreaScore(), 9);
    for (int area : {1, 2}) battle->LogMan()->PlayerLog().setClearTime(area, 50);
    score->calcTotalScore(true);
    const auto& rules = *Singleton<DefinesTableAccessor>::Instance();
    const BattleScoreInfo& info = *score->ScoreInfo();
    // The sum of the cases above: 0 + 20 + 300 + 2500.
    EXPECT_EQ(info.DefeatPoint, 2820);
    // 50 of 100 seconds are left in both areas, so half the bonus is.
    EXPECT_EQ(info.TimeBonusPoint, rules.battleScoreQuestTimeBonus / 2 / 10 * 10);
    EXPECT_EQ(info.HPBonusPoint, rules.battleScoreUnitHPBonus / 10 * 10);
    EXPECT_EQ(info.Point, info.DefeatPoint + info.TimeBonusPoint + info.HPBonusPoint + 9);
}

TEST(ScoreOnline, EachDeathTakesItsShareOfTheBonus) {
    struct Case {
        int deaths, base, left;
        float penalty;
    };
    // Each death takes its part of what is left: 1000 * 0.5 * 0.5 = 250, and 1000 * 0.9 * 0.9 *
    // 0.9 = 729. The low end differs: nine halvings would leave about 2, but 10 are expected,
    // while a bonus of only 10 is gone with the first death. Without a death even 5 stay as they
    // are.
    for (const auto& [deaths, base, left, penalty] : {Case{0, 5, 5, 0.5f},
                                                      {1, 10, 0, 0.5f},
                                                      {1, 1000, 500, 0.5f},
                                                      {2, 1000, 250, 0.5f},
                                                      {9, 1000, 10, 0.5f},
                                                      {3, 1000, 729, 0.1f}})
        EXPECT_EQ(BattleScoreV2::calcOnlineModeHPBonus(deaths, base, penalty), left) << deaths << " of " << base;
}

TEST_F(Score, TheServerHearsWhatEachPlayerDid) {
    begin();
    PlayerLog& log = battle->LogMan()->PlayerLog();
    addPlayer(0);
    log.addDamage(0, false, 12);
    log.addDamage(0, false, 30);
    log.addTakeBadCondition(0, false, "burn");
    log.addTakeBadCondition(0, false, "burn");
    log.addHitBullet(2, true); // a supporter
    log.addDefeatEnemy(nullptr, base::hashName("enemy_001"));
    log.addDefeatEnemy(nullptr, base::hashName("nobody"));
    log.addDefeatEnemy(addEnemy({0, 0, 10}), base::hashName("enemy_001")); // an ember whose shot breaks a wreck
    log.setClearTime(1, 61.7f);
    const base::Value data = log.toApiData();
    EXPECT_EQ(data["area_clear_time"][0].asInt(), 61);
    EXPECT_EQ(data["remained_hp"].size(), 2u); // who isn't in there can't have fallen
    EXPECT_EQ(data["taken_damage"][0]["value"].asInt(), 42);
    EXPECT_EQ(data["taken_bad_condition"][0]["value"].size(), 1u);
    // The second entry, not slot 1: only slots 0 and 2 are in the log, and slots are sent counted
    // from one, so 2 becomes 3.
    EXPECT_EQ(data["hit_number"][1]["slot"].asInt(), 3);
    EXPECT_EQ(data["hit_number"][1]["value"].asInt(), 1);
    // "nobody" has no row in the enemy table and is left out; the falls of enemy_001 give a single
    // entry.
    ASSERT_EQ(data["defeat_enemy"].size(), 1u);
    EXPECT_EQ(data["defeat_enemy"][0]["enemyId"].asText(), "enemy_001");
    // These counts belong to the running area. setClearTime() has closed it, so they are back at
    // zero, while the data above still holds the hit.
    EXPECT_EQ(log.getHitBulletCount(), 0);
    EXPECT_EQ(log.getEnemyDefeatCount(base::hashName("enemy_001")), 0); // that was the last area
}
