/*
 * Checks when an area counts as cleared, lost or still open. Each case sets off its event on
 * freshly cleared rules, and judge() then turns the next update() into one letter. No frames pass
 * for the time: at() sets the elapsed seconds of the area directly.
 */
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "tests/battle/BattleField.h"

using State = AreaFinishCondition::GameOverState;

class FinishRules : public BattleField {
protected:
    // What is decided, as one word: c cleared, o over, - nothing.
    char judge() { return !rules->update() ? '-' : rules->IsClearArea() ? 'c' : rules->IsGameOver() ? 'o' : '?'; }
    void at(float seconds) { area->InActionElapsedTime(seconds); }
};

TEST_F(FinishRules, DecideOnceAndForThePlayer) {
    struct Case {
        const char* what;
        std::function<void()> happens;
        char decided;
    };
    const Case cases[] = {
        {"all have fallen", [&] { rules->IsEnemyAllDead(true); }, 'c'},
        {"nobody has", [&] {}, '-'},
        {"the time is over", [&] { rules->setLimitTime(false, 90), at(90); }, 'o'},
        {"the last one falls as the time is over",
         [&] { rules->setLimitTime(false, 90), at(90), rules->IsEnemyAllDead(true); }, 'c'},
        {"thirty seconds were to be lasted out", [&] { rules->setLimitTime(true, 30), at(30); }, 'c'},
        {"twenty-nine were", [&] { rules->setLimitTime(true, 30), at(29.9f); }, '-'},
        {"all players have fallen", [&] { rules->IsPlayerAllDead(true); }, 'o'},
        {"five of any kind",
         [&] {
             rules->setEnemyAllDestroy(true, false);
             // With "all" the name doesn't matter: 0, 2 and 4 fall as enemy_b, 1 and 3 as enemy_a,
             // which makes five.
             rules->setDestroyTarget(true, "all", 5);
             for (int i = 0; i < 5; i++) rules->countDestroyTarget(i % 2 ? "enemy_a" : "enemy_b", false);
         },
         'c'},
        {"two of the random boss A, B, A",
         [&] {
             rules->setEnemyAllDestroy(true, false);
             rules->setRandomBossIds({base::hashName("boss_a"), base::hashName("boss_b")});
             rules->setRandomBoss(true, 2);
             // Each boss is counted for itself. A, B, A brings boss_a to the two that are wanted;
             // A, B in the next case leaves both at one, though two have fallen.
             for (const char* boss : {"boss_a", "boss_b", "boss_a"}) rules->countDestroyTarget(boss, false);
         },
         'c'},
        {"one of each random boss",
         [&] {
             rules->setEnemyAllDestroy(true, false);
             rules->setRandomBossIds({base::hashName("boss_a"), base::hashName("boss_b")});
             rules->setRandomBoss(true, 2);
             for (const char* boss : {"boss_a", "boss_b"}) rules->countDestroyTarget(boss, false);
         },
         '-'},
    };
    begin();
    addPlayer(0);
    for (const Case& each : cases) {
        SCOPED_TRACE(each.what);
        // All cases share one battle, so limits, flags and time of the case before have to go
        // first, or its 90 seconds would decide this one.
        rules->clear();
        at(0);
        rules->areaStart();
        each.happens();
        EXPECT_EQ(judge(), each.decided);
        // A verdict is reported once; asking again gives nothing new, even though its cause still
        // holds.
        EXPECT_EQ(judge(), '-');
    }
}

TEST_F(FinishRules, AContinueGivesTheWholeTimeAgain) {
    begin();
    addPlayer(0);
    rules->setLimitTime(false, 90);
    rules->areaStart();
    at(90);
    EXPECT_EQ(judge(), 'o');
    EXPECT_TRUE(rules->IsTimeOver());
    rules->clearContinue();
    // The elapsed time stays at 90, and the limit moves instead: 90 more seconds end at 180, so
    // 179 is still in time.
    EXPECT_FLOAT_EQ(rules->getAreaRemainingTime(), 90);
    at(179);
    EXPECT_EQ(judge(), '-');
    at(180);
    EXPECT_EQ(judge(), 'o');
}
