/*
 * Writes rows of game tables as JSON, converts them to enemy params and checks what comes out. A
 * row may name a base row, and the conversion follows that chain, so many checks tell an inherited
 * value from an own one. Further steps then change the converted params in place: a stage's
 * attributes, the look of an element, the icons of resistances. Tables have to be set before the
 * first conversion, as the accessor is a singleton. Scales of effects and the helpers for enemy
 * types and demos are checked without tables.
 */
#include "battle/enemies/EnemyParams.h"
#include "battle/enemies/EnemyDemoType.h"
#include "battle/enemies/EnemyEffect.h"
#include "battle/enemies/EnemyParamsExtension.h"
#include "battle/enemies/EnemyTypeHelper.h"
#include "battle/units/BattleParamEn.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tests/Errors.h"
#include "tests/tables/GameTables.h"
#include <gtest/gtest.h>

namespace {

using Type = EnemyParams::Type;
using Texts = std::vector<std::string>;

// Reads through the singleton accessor, so a test needs its GameTables filled before this call. An
// id without a row throws std::invalid_argument.
std::shared_ptr<EnemyParams> enemy(const char* id) {
    return EnemyParamsExtension::convert(*Singleton<EnemyparameterTableAccessor>::Instance(), id);
}

// Follows a chain of three rows, odd to hard to ball, where each may leave values to the one below
// it.
TEST(EnemyParams, BeginWithTheBaseRowAndTakeWhatTheOwnRowSets) {
    GameTables game;
    // The row "hard" tries the values that don't override: an empty list, a mass of 0 and a
    // weakAttr of 255 all leave what "ball" has. "odd" shows that a weakAttr of 0 does count as
    // set. "loop" and "pool" name each other as base.
    game.set("enemyParameter", R"({
        "ball": {"icon": "ico", "model": "ene1", "type": 1, "hp": 200, "attack": 5, "risingHp": 20, "weakAttr": 5,
                 "registAry": [0.1, 0.2, 0.3], "logic": ["a"], "mass": 2, "attribute2nd": 4},
        "hard": {"baseId": "ball", "hp": 900, "icon": "", "logic": [], "mass": 0, "weakAttr": 255, "registAry": [0.5]},
        "odd": {"baseId": "hard", "icon": "ico2", "type": 20.9, "weakAttr": 0},
        "bare": {"weakAttr": 0}, "lost": {"baseId": "bal"}, "loop": {"baseId": "pool", "hp": 7}, "pool": {"baseId": "loop", "attack": 3}})");
    const auto ball = enemy("ball"), hard = enemy("hard"), odd = enemy("odd"), bare = enemy("bare");
    EXPECT_EQ(hard->enemyId, "hard");
    EXPECT_EQ(hard->param->maxHitPoint, 900);
    EXPECT_EQ(hard->param->baseAttack, 5);
    EXPECT_EQ(hard->logicIds, Texts{"a"}) << "nothing takes a list away";
    // Its own 0 counts as not set, so the 2 of the base remains.
    EXPECT_EQ(hard->mass, 2);
    EXPECT_EQ(hard->weakAttr, 5);
    // The own list has one entry and the base three. They aren't merged: index 0 is the own 0.5,
    // and index 2 reads as 0 rather than the inherited 0.3.
    EXPECT_EQ(hard->param->attrResistList.get(0), 0.5f);
    EXPECT_EQ(hard->param->attrResistList.get(2), 0) << "a list of resistances replaces all";
    // Converting "hard" has left the params of its base as they were.
    EXPECT_EQ(ball->param->attrResistList.get(2), 0.3f);
    EXPECT_EQ(odd->type, Type::MBossBody);
    EXPECT_EQ(odd->weakAttr, 0);
    EXPECT_EQ(odd->udIcon, "ico2") << "the copy of the icon that is shown in the end";
    EXPECT_FALSE(odd->hasUdIcon);
    EXPECT_EQ(bare->param->maxHitPoint, 0);
    EXPECT_TRUE(bare->param->attrResistList.empty());
    EXPECT_FALSE(bare->limitBreakName);
    EXPECT_THROW(enemy("nobody"), std::invalid_argument);

    // The row "odd" sets neither value: 900 comes from "hard", one step down, and 20 from "ball",
    // two steps down. The row is looked up by the hash of its name here.
    float hp, rising;
    const auto table = Singleton<EnemyparameterTableAccessor>::Instance();
    EnemyParamsExtension::getMaxHPAndRisingHPRecursion(*table, base::hashName("odd"), hp, rising);
    EXPECT_EQ(std::pair(hp, rising), std::pair(900.f, 20.f));

    EXPECT_THROW(enemy("lost"), std::invalid_argument) << "its base has no row";
    // A circle of bases ends instead of running on: 7 is the own value, 3 comes from "pool", and
    // the return to "loop" is reported as an error without throwing.
    const auto loop = enemy("loop");
    EXPECT_EQ(loop->param->maxHitPoint, 7);
    EXPECT_EQ(loop->param->baseAttack, 3);
    expectError("is its own base");
}

TEST(EnemyParams, TakeTheAttributesOfAStageUnlessTheirMaskKeepsThem) {
    GameTables game;
    game.set("enemyParameter", R"({"a": {"attribute1st": 2, "attribute2nd": 4, "registAry": [0.1, 0.1, 0.1, 0.1, 0.1]},
                                   "b": {"baseId": "a", "overrideMaskId": "keep"}, "c": {"attribute1st": 1}})");
    // 10 is 2 + 8, thus two bits, one for each of the two things that "b" keeps.
    game.set("enemyOverrideMask", R"({"keep": {"maskValue": 10}})"); // second attribute, resistance 1
    // In this set 255 leaves an attribute as it is, and so does -999 for a resistance. -998 is an
    // ordinary value and gets written.
    game.set("enemyAttributeSet", R"({"fire": {"attribute1st": 255, "attribute2nd": 7, "longWepResist": 0.4,
                                               "registAry": [-999, 0.7, -998, 0.8]}})");
    const auto a = enemy("a"), b = enemy("b"), c = enemy("c");
    // The same set goes over all three, so differences afterwards come from their rows alone.
    for (const auto& params : {a, b, c}) EnemyParams::overrideAttributeSet(params.get(), base::hashName("fire"));
    EXPECT_EQ(a->attribute1st, 2);
    EXPECT_EQ(a->attribute2nd, 7);
    EXPECT_EQ(a->param->longWepResist, 0.4f);
    // Cuts the list to the five entries that the row gives; a shorter or empty list stays as long
    // as it is.
    const auto resists = [](const EnemyParams& params) {
        std::vector<float> values;
        for (auto& entry : params.param->attrResistList) values.push_back(entry.value);
        values.resize(std::min<size_t>(values.size(), 5));
        return values;
    };
    // Entry by entry: -999 keeps 0.1, then 0.7, -998 and 0.8 are taken, and the fifth, for which
    // the set has nothing, keeps 0.1.
    EXPECT_EQ(resists(*a), (std::vector{0.1f, 0.7f, -998.f, 0.8f, 0.1f})) << "a list that is too short leaves the rest";
    EXPECT_EQ(b->attribute2nd, 4);
    EXPECT_EQ(resists(*b)[1], 0.1f);
    // The row "c" has no resistances, and a stage doesn't give it a list.
    EXPECT_TRUE(resists(*c).empty());

    // The params were changed by "fire" before, so the 7 must survive this call. The missing row
    // is reported as an error, not thrown.
    EnemyParams::overrideAttributeSet(a.get(), base::hashName("nothing"));
    EXPECT_EQ(a->attribute2nd, 7) << "an unknown set changes nothing";
    expectError("enemyAttributeSet has no row");
}

// Both rows have the same involveAttribute, 5. The second attribute 7 puts "_07" behind model,
// icon and the shown copy of the icon, while 4 leaves the model's name alone.
TEST(EnemyParams, ShowTheirElementWhereTheirRowAsksForIt) {
    GameTables game;
    game.set("enemyParameter", R"({"fire": {"model": "m", "icon": "i", "attribute2nd": 7, "involveAttribute": 5},
                                   "plain": {"model": "m", "attribute2nd": 4, "involveAttribute": 5}})");
    game.setDefines();
    const auto fire = enemy("fire"), plain = enemy("plain");
    EnemyParams::overrideAppearance(fire.get());
    EnemyParams::overrideAppearance(plain.get());
    EXPECT_EQ(fire->model + fire->icon + fire->udIcon, "m_07i_07i_07");
    EXPECT_EQ(plain->model, "m");
}

TEST(EnemyParams, ShowIconsOfTheirExtremeResistances) {
    GameTables game;
    game.setDefines();

    game.set("battle_resist_icons",
             R"({"weak": {"shortAttr": "w-short", "attrList": ["w0", "w1", "w2", "w3", "w4"], "sword": "w-sword"},
                 "resist": {"longAttr": "r-long", "attrList": ["r0", "r1", "r2", "r3", "r4", "r5"], "sword": "r-sword"}})");
    struct {
        const char* row;
        Texts icons;
    } cases[] = {
        {R"("registAry": [-0.5, -0.5, 0.1])", {"w-short"}},
        {R"("registAry": [-0.4, 0, 0.5, 0.5, 0, 0.3])", {"w0", "r-long", "r5"}},
        {R"("registAry": [-0.2, 0.2])", {}},
        {R"("registAry": [0], "shortWepResistType": 1, "shortWepResist": -0.5)", {"w-sword"}},
        {R"("registAry": [0], "shortWepResistType": 1, "shortWepResist": 0.5)", {"r-sword"}},
    };
    for (auto& c : cases) {
        game.set("enemyParameter", std::string(R"({"x": {)") + c.row + "}}");
        // Each case writes the row "x" anew. Without dropping the accessor, the next conversion
        // could still see the row of the case before.
        Singleton<EnemyparameterTableAccessor>::clear();
        const auto params = enemy("x");
        EnemyParams::overrideResistIcons(params.get());
        EXPECT_EQ(params->registIcons, c.icons) << c.row;
    }
}

TEST(EnemyEffect, HasAScaleForEachModelOrOneForAllDirections) {
    using V = engine::Vector3;
    // Two models need six numbers, three for each; the seventh is left over and ignored.
    EXPECT_EQ(EnemyEffectExtension::convertScales({"a", "b"}, {1, 2, 3, 4, 5, 6, 7}),
              (std::vector{V{1, 2, 3}, V{4, 5, 6}}));
    // Four numbers are too few for two models with three each, so every number becomes a scale of
    // its own for all directions.
    EXPECT_EQ(EnemyEffectExtension::convertScales({"a", "b"}, {1, 2, 3, 4}).size(), 4u);
    EXPECT_TRUE(EnemyEffectExtension::convertScales({}, {1, 2}).empty());
    // Without any scales the index 0 is still allowed and gives a scale of one.
    EXPECT_EQ(EnemyEffect().getScaleSafe(0), V::one());
}

TEST(EnemyTypeHelper, KnowsWhatEachTypeCanDo) {
    struct {
        Type type;
        bool isBoss, isBody, isAuto, isStagger;
        const char* destroy;
    } cases[] = {{Type::SZako, false, false, false, true, "cmn_zako_s_destroy"},
                 {Type::Humanoid, true, true, true, true, "cmn_zako_m_destroy"},
                 {Type::LBossPart, true, false, true, false, "cmn_part_l_destroy"},
                 {Type::BonusItem, false, false, false, false, "cmn_zako_s_destroy"}};
    for (auto& c : cases) {
        EXPECT_EQ(EnemyTypeHelper::isBossType(c.type), c.isBoss) << int(c.type);
        EXPECT_EQ(EnemyTypeHelper::isBossBodyType(c.type), c.isBody) << int(c.type);
        EXPECT_EQ(EnemyTypeHelper::isEnableAutoMotion(c.type), c.isAuto) << int(c.type);
        EXPECT_EQ(EnemyTypeHelper::isEnableStagger(c.type), c.isStagger) << int(c.type);
        // The third of the common effects is the one for destruction.
        EXPECT_STREQ(EnemyTypeHelper::getCmnEffects(c.type)[2], c.destroy);
    }
    // A number that is no known type throws rather than falling back to some default effects.
    EXPECT_THROW(EnemyTypeHelper::getCmnEffects(Type(7)), std::out_of_range);
    EXPECT_EQ(EnemyDemoTypeHelper::fromWarning("bossWarning"), EnemyDemoType::Both);
    EXPECT_EQ(EnemyDemoTypeHelper::fromWarning("boss"), EnemyDemoType::None);
}

}
