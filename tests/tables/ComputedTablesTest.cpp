/*
 * Tests table accessors that do more than return a cell: they merge sheets, group rows, convert
 * values or fall back to defaults. GameTables holds the sheets that a test writes, and an accessor
 * made afterwards reads them. Errors that an accessor should report are announced with expectError
 * before the call that causes them. Accessors also reach each other through shared singletons, so
 * a test that replaces a sheet has to clear these before it reads again.
 */
#include "app/Suppression.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/Premise_AssetTableAccessor.h"
#include "tables/avatar/Hanger_MotionTableAccessor.h"
#include "tables/battle/BulletparameterTableAccessor.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include "tables/characters/Chara_ExpTableAccessor.h"
#include "tables/characters/Chara_Gradeup_BonusTableAccessor.h"
#include "tables/gear/Armament_DefaultTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Gradeup_ItemTableAccessor.h"
#include "tables/gear/Quality_GrowthTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_CostTableAccessor.h"
#include "tables/gear/Weapon_GradeupTableAccessor.h"
#include "tables/gear/Weapon_RarityTableAccessor.h"
#include "tables/home/User_LevelTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "tests/Errors.h"
#include "tests/tables/GameTables.h"
#include <gtest/gtest.h>

namespace {

base::Hash id(const char* name) { return StrId::cnv(name); }
template <class T>
auto use() {
    // Gives the shared instance, where the tests otherwise make an accessor of their own.
    return Singleton<T>::Instance();
}

}

TEST(MergedTable, LooksForARowWhereItsFirstLetterSays) {
    GameTables game;
    game.set("playerBulletParameter", R"({"p1": {"angle": 1}, "e9": {"angle": 2}, "both": {"angle": 3}})");
    game.set("enemyBulletParameter",
             R"({"e1": {"angle": 4}, "p9": {"angle": 5}, "Pbig": {"angle": 6}, "both": {"angle": 7}})");
    // A key that begins with "e" is read from the enemy sheet, while for the other keys here the
    // player sheet answers. So "Pbig" gives 0 although the enemy sheet has 6 for it, and "both"
    // gives the player's 3. containsKey doesn't go by the letter and finds a row in either sheet.
    BulletparameterTableAccessor table;
    struct {
        const char* key;
        float angle;
        bool contains;
    } cases[] = {{"p1", 1, true}, {"e1", 4, true},   {"both", 3, true}, {"p9", 0, true}, // in the wrong file
                 {"e9", 0, true}, {"Pbig", 0, true}, {"", 0, false},    {"none", 0, false}};
    for (auto& c : cases) {
        EXPECT_EQ(table.getAngle(c.key), c.angle) << c.key;
        // A hash doesn't show the first letter, yet it must lead to the same row as the name.
        EXPECT_EQ(table.getAngle(base::hashName(c.key)), c.angle) << c.key;
        EXPECT_EQ(table.containsKey(c.key), c.contains) << c.key;
        EXPECT_EQ(table.containsKeyHash(base::hashName(c.key)), c.contains) << c.key;
    }
    EXPECT_EQ(table.Keys(), (std::vector<std::string>{"p1", "e9", "both", "e1", "p9", "Pbig"}));
    // Count adds up the rows of both sheets, 3 and 4, so "both" counts twice, while Keys names it
    // once.
    EXPECT_EQ(table.Count(), 7);

    table.release();
    // After release the table answers like an empty one and doesn't load its sheets again.
    EXPECT_EQ(table.getAngle("p1"), 0);
    EXPECT_TRUE(table.Keys().empty());
    EXPECT_FALSE(table.containsKey("p1"));
    EXPECT_EQ(table.Count(), 0);
}

TEST(DefinesTable, ReadsEachConstantAsItsType) {
    GameTables game;
    game.set("defines", R"({"playerMaxLevel": {"value": 300}, "charaArmaMaxRarity": {"value": 260},
        "battleResistAttrWeapon": {"value": 1.5}, "battleResistWeapon": {"value": 9}, "gameTitle": {"value": "G"},
        "isNewStageClearDemo": {"value": 2}, "qualityMax": {"value": 5}, "analyzeBulkBonus": {"value": [1, 257]},
        "actressPointScalesByRarity": {"value": [0.5, 2]}, "tutorialGachaLotCountByRarity": {"value": []},
        "gachaEndOfSsn": {"value": "2020/01/02"}, "aprilFoolEventStart": {"value": "1970-01-01 09:00:00"}})");
    // These two are left out of the sheet above, and each is reported. A missing plain number,
    // like playerNameMaxLength below, silently becomes 0.
    for (const char* missing : {"battleScoreReasonFastBreak", "aprilFoolEventEnd"}) expectError(missing);
    DefinesTableAccessor defines;
    EXPECT_EQ(defines.playerMaxLevel, 300);
    // The value is kept in a byte: 260 - 256 = 4. In the same way 257 becomes 1 in
    // analyzeBulkBonus.
    EXPECT_EQ(defines.charaArmaMaxRarity, 4);
    // Filled from the row battleResistAttrWeapon. The 9 in the row with its own name is not used.
    EXPECT_EQ(defines.battleResistWeapon, 1.5f);
    EXPECT_EQ(defines.gameTitle, "G");
    // The number 2 is no truth value, so the flag stays false.
    EXPECT_FALSE(defines.isNewStageClearDemo);
    // Stays at 99 whatever the sheet says.
    EXPECT_EQ(defines.qualityMax, 99);
    EXPECT_EQ(defines.analyzeBulkBonus, (std::vector<uint8_t>{1, 1}));
    EXPECT_EQ(defines.actressPointScalesByRarity, (std::vector<double>{0.5, 2}));
    EXPECT_EQ(defines.gachaEndOfSsn.text("yyyy-MM-dd zzz"), "2020-01-02 +09:00");
    // 09:00 at +09:00 is midnight UTC, the moment from which Unix time counts.
    EXPECT_EQ(defines.aprilFoolEventStart, 0);
    EXPECT_EQ(defines.playerNameMaxLength, 0);
    EXPECT_EQ(defines.getLong("playerMaxLevel"), 0); // the file is given back
}

namespace {

// Levels up to 4, four rarities.
struct Growth : GameTables {
    // Sets the limits that the growth tables ask the defines for. The empty lists and dates are
    // there because leaving them out would be reported as errors and fail the tests.
    Growth() {
        set("defines",
            R"({"charaArmaMaxLevel": {"value": 4}, "charaArmaMaxRarity": {"value": 4}, "battleScoreReasonFastBreak": {"value": []},
            "analyzeBulkBonus": {"value": []}, "actressPointScalesByRarity": {"value": []}, "tutorialGachaLotCountByRarity": {"value": []},
            "gachaEndOfSsn": {"value": ""}, "aprilFoolEventStart": {"value": ""}, "aprilFoolEventEnd": {"value": ""}})");
    }
};

}

TEST(GrowthTables, CostsOfLevels) {
    Growth game;
    for (const char* table : {"chara_exp_rarity_4", "weapon_cost_rarity_4"}) {
        // The two sheets have the same rows and differ in the name of their column, chosen here by
        // the first letter of the table.
        const char* column = table[0] == 'c' ? "exp" : "cost";
        std::string c = std::string("\"") + column + "\": ";
        game.set(table, "{\"1\": {" + c + "10}, \"2\": {" + c + "20}, \"3\": {" + c + "30}, \"4\": {" + c + "40}}");
    }
    // Level 4 is the highest. For exp, levels 4 and 9 both give 30, the value of level 3, from
    // which the last step is made. For cost, level 4 gives 0 as there is nothing left to pay, and
    // level 9 is an error. Invalid input gives 1, while a valid rarity without a sheet gives 0.
    // The last case shows that the level is checked before the rarity.
    struct {
        int rarity, level, exp, cost;
        const char *expError, *costError;
    } cases[] = {
        {4, 1, 10, 10, nullptr, nullptr},
        {4, 3, 30, 30, nullptr, nullptr},
        {4, 4, 30, 0, nullptr, nullptr}, // the highest
        {4, 9, 30, 1, nullptr, "invalid level:9"},
        {1, 2, 0, 0, nullptr, nullptr}, // no such row
        {4, 0, 1, 1, "invalid level:0", "invalid level:0"},
        {0, 3, 1, 1, "invalid rarity:0", "invalid rarity:0"},
        {5, 0, 1, 1, "invalid level:0", "invalid level:0"},
    };
    for (auto& c : cases) {
        // The error must be expected just before its own call, since exp and cost can differ in
        // whether they report the level.
        if (c.expError) expectError(c.expError);
        EXPECT_EQ(use<Chara_ExpTableAccessor>()->getExp(c.rarity, c.level), c.exp) << c.rarity << " " << c.level;
        if (c.costError) expectError(c.costError);
        EXPECT_EQ(use<Weapon_CostTableAccessor>()->getCost(c.rarity, c.level), c.cost) << c.rarity << " " << c.level;
    }
}

TEST(GrowthTables, GradeupsByTypeAndRarity) {
    Growth game;
    game.set("weapon_gradeup",
             R"({"a": {"targetGradeupType": 7, "targetRarity": 2, "gradeupHp": 5, "gradeupLongAttr": [1, 2]},
        "b": {"targetGradeupType": 7, "targetRarity": 4}, "c": {"targetGradeupType": 7, "targetRarity": 4, "gradeupHp": 1},
        "d": {"targetGradeupType": 7}})");
    // Type 7 has rows for rarity 2 and 4, so 1 and 3 are missing, but the message comes for 1 and
    // not for 3. The accessor is made after these lines because the errors belong to reading the
    // sheet.
    expectError("weapon_gradeup sheet: レアリティ指定が不正です: 1が無い"); // the first gap alone
    expectError("repeated type: c");
    expectError("repeated type: d");
    Weapon_GradeupTableAccessor gradeups;
    EXPECT_EQ(gradeups.get(7, 2)->hp, 5);
    EXPECT_EQ(gradeups.get(7, 2)->lattr, (std::vector<int>{1, 2}));
    // Rows "b" and "c" both claim rarity 4. The first stays, so hp is 0 and not the 1 of "c".
    EXPECT_EQ(gradeups.get(7, 4)->hp, 0);
    // A gap, a rarity above the highest, rarity 0 and an unknown type all end in the same message
    // and a null pointer.
    for (auto [type, rarity] : {std::pair(7, 3), {7, 5}, {7, 0}, {8, 2}}) {
        expectError("weapon_gradeup sheet: 指定のデータはありません: type=" + std::to_string(type) +
                    ", rarity=" + std::to_string(rarity));
        EXPECT_EQ(gradeups.get(type, rarity), nullptr);
    }

    game.set("weapon_rarity", R"({"1": {"rarity1Amount": 3, "rarity4Amount": 9}, "2": {}})");
    Weapon_RarityTableAccessor rarities;
    EXPECT_EQ(rarities.get(1)->getGradeupItemAmount(1), 3);
    EXPECT_EQ(rarities.get(1)->getGradeupItemAmount(4), 9);
    // A rarity outside the columns gives 0 without an error. A missing row, as below, is reported
    // and gives null.
    EXPECT_EQ(rarities.get(1)->getGradeupItemAmount(5), 0);
    expectError("invalid rarity:3");
    EXPECT_EQ(rarities.get(3), nullptr);
}

TEST(GrowthTables, GradeupItemsByTypeAndTier) {
    Growth game;
    // This sheet lists the items, and the three below tell what each is for. An item that none of
    // them mentions, like "lost", is treated as unknown.
    game.set("gradeup_item", R"({"both": {"name": "n"}, "late": {}, "high": {}, "lost": {}, "arm": {}})");
    game.set("chara_gradeup_item", R"({"both": {"targetUnitId": 5, "targetRarity": 1}})");
    game.set("weapon_gradeup_item", R"({"both": {"targetWeaponId": 6, "targetRarity": 2},
        "late": {"targetWeaponId": 5, "targetRarity": 1}, "high": {"targetWeaponId": 5, "targetRarity": 9}})");
    game.set("equipment_gradeup_item", R"({"arm": {"targetPartsId": 5, "targetRarity": 4}})");
    Gradeup_ItemTableAccessor items;
    EXPECT_EQ(items.get(id("both"))->name, "n");
    EXPECT_EQ(items.get(id("both"))->itemType, 5); // a character's, though it is also a weapon's
    // "both" and "late" claim the same type and rarity. The weapon sheet comes after the character
    // sheet, and its entry wins this place.
    EXPECT_EQ(items.getByItemType(5, 1), items.get(id("late")));
    EXPECT_EQ(items.getByItemType(5, 2), nullptr);
    EXPECT_EQ(items.getByItemType(5, 4), items.get(id("arm")));
    // Rarity 9 lies beyond the highest, so the item has no place by type but can still be found by
    // its id.
    EXPECT_NE(items.get(id("high")), nullptr);
    expectError("invalid id:");
    EXPECT_EQ(items.get(id("lost")), nullptr);
    // The weapon row of "both" names type 6, but the item already belongs to a character, so type
    // 6 never comes into being.
    expectError("invalid itemType:6");
    EXPECT_EQ(items.getByItemType(6, 1), nullptr);
    expectError("invalid rarity:5");
    EXPECT_EQ(items.getByItemType(5, 5), nullptr);
}

TEST(GrowthTables, FilesThatAreNamedAtRunTime) {
    Growth game;
    game.set("Chara_Gradeup_Bonus_Pattern/bonus1",
             R"({"1": {"gradeupCount": 2, "costCapacityBonus": 1}, "2": {"gradeupCount": 1},
        "3": {"gradeupCount": 2, "costCapacityBonus": 7, "spPointMaxBonusPercent": 10}, "4": {"gradeupCount": 0}})");
    Chara_Gradeup_BonusTableAccessor bonuses;
    // Rows "1" and "3" have the same gradeupCount, and the later one wins with 7.
    EXPECT_EQ(bonuses.get("bonus1", 2).cost, 7);
    // Percentages are kept with the base included: a bonus of 10 becomes 110, and no bonus is 100,
    // as in none.
    EXPECT_EQ(bonuses.get("bonus1", 2).spPointMaxPer, 110);
    // Repeated calls must give the same object and not a copy made anew, so a caller can hold on
    // to the reference.
    EXPECT_EQ(&bonuses.get("bonus1", 2), &bonuses.get("bonus1", 2));
    const auto& none = bonuses.get("nowhere", 0);
    EXPECT_EQ(none.spStockPer, 100);
    // Unknown counts share one default object. Count 0 gets it too, although row "4" is written
    // for 0.
    for (int count : {0, 3, -1}) EXPECT_EQ(&bonuses.get("bonus1", count), &none) << count;
    EXPECT_EQ(&bonuses.get("", 2), &none);
    // All these calls together read the file once. The count is kept under the file's name without
    // its folder.
    EXPECT_EQ(game.reads["bonus1.json"], 1);

    game.set("Quality_Growth/growth1", R"({"0": {"hp": 1}, "99": {"hp": 5, "longAttr": [1, 2]}})");
    Quality_GrowthTableAccessor growth;
    EXPECT_EQ(growth.getRow("growth1", 0).Hp, 1);
    EXPECT_EQ(growth.getRow("growth1", 99).LongAttr, (std::vector<int16_t>{1, 2}));
    // A gap, a negative quality and one above 99 give a default row, whose list has eight zeros
    // and isn't empty. Callers can index it without asking whether the row exists.
    for (int quality : {1, -1, 100})
        EXPECT_EQ(growth.getRow("growth1", quality).LongAttr, std::vector<int16_t>(8)) << quality;
    EXPECT_EQ(growth.getRow("", 5).Hp, 0);
    // An empty name must be answered before a file name is built from it, or the table would ask
    // for ".json".
    EXPECT_FALSE(game.reads.contains(".json"));
}

TEST(CatalogTable, KeepsPricesAndOrder) {
    GameTables game;
    game.set("catalog",
             R"({"z": {"type": 999, "rare": 3, "sellPriceIds": ["medal_001_01", "gold"], "sellPriceAmounts": [5, 100]},
        "a": {"type": 240, "sellPriceIds": ["gold", "gold"], "sellPriceAmounts": [40000, 7]},
        "m": {"sellPriceIds": ["x", "gold"], "sellPriceAmounts": [1]}})");
    CatalogTableAccessor catalog;
    // The keys keep the order of the sheet, z, a, m, and are not sorted.
    EXPECT_EQ(catalog.HashKeys(), (std::vector{id("z"), id("a"), id("m")}));
    // Ids and amounts belong together by position, so gold, second in the list, costs 100 and the
    // medal 5.
    EXPECT_EQ(catalog.get(id("z"))->saleGoldPrice, 100);
    EXPECT_EQ(catalog.get(id("z"))->saleMedalPrice, 5);
    // 40000 is above 32767 and counts as 0. The second gold entry with its 7 doesn't replace it.
    EXPECT_EQ(catalog.get(id("a"))->saleGoldPrice, 0); // 32768 and more
    // Gold is second in the ids, but the amounts have one entry, so it has no price.
    EXPECT_EQ(catalog.get(id("m"))->saleGoldPrice, 0);
    EXPECT_EQ(catalog.get(id("z")), catalog.get(id("z")));
    EXPECT_EQ(catalog.getKeyFromHash(id("a")), "a");
    // A missing key throws here, while get reports an error and returns null.
    EXPECT_THROW(catalog.getKeyFromHash(id("b")), std::exception);
    expectError("invalid id:");
    EXPECT_EQ(catalog.get(id("b")), nullptr);
}

// One item of each category; each table gives its own name to it.
TEST(CatalogTable, FindsTheNamesOfEachCategory) {
    Growth game;
    using Category = CatalogTableAccessor::Category;
    // "D" and "S" name the column from which the text is expected. A character has no short text
    // of its own and gives its description for both. Categories without a table, and the unknown
    // 999, must give empty texts without an error.
    struct {
        Category category;
        const char* table;
        const char *desc, *shortDesc; // "" where there is none
    } cases[] = {
        {Category::Resource, "resource", "D", "S"},       {Category::ExResource, "item_exchange_resource", "D", "S"},
        {Category::UpgItem, "gradeup_item", "D", "S"},    {Category::Character, "chara_base", "D", "D"},
        {Category::WeaponS, "weapon_base", "D", "S"},     {Category::WeaponL, "weapon_base", "D", "S"},
        {Category::EquipA, "equipment_base", "D", "S"},   {Category::EquipL, "equipment_base", "D", "S"},
        {Category::Costume, "costume_base", "D", "S"},    {Category::Accessory, "accessory_base", "D", "S"},
        {Category::Memoca, "memoca", "D", "S"},           {Category::Present, "present", "D", "S"},
        {Category::ExpPresent, "present", "D", "S"},      {Category::RecycleOpt, nullptr, "", ""},
        {Category::Cube, "analyze_cube", "D", "S"},       {Category::Title, "title_base", "D", "S"},
        {Category::Consume, "item_consume", "D", "S"},    {Category::Event, "item_event", "D", "S"},
        {Category::Material, "item_material", "D", "S"},  {Category::ExpTicket, "item_expiration", "D", "S"},
        {Category::Ticket, "item_ticket", "D", "S"},      {Category::FestaPt, "festa_point", "D", "S"},
        {Category::FestaRsc, "festa_resource", "D", "S"}, {Category::PromoTicket, "item_promo_ticket", "", ""},
        {Category::UnlockItem, nullptr, "", ""},          {Category::ArbeitPrj, "arbeit_project", "D", "S"},
        {Category::SpSkill, "skillActive", "D", ""},      {Category{999}, nullptr, "", ""},
    };
    for (auto& c : cases) {
        if (!c.table) continue;
        auto table = std::string(c.table);
        std::string row = "\"name\": \"N " + table + "\"";
        // Writes just the columns that the case expects, so a text that turns up from elsewhere is
        // noticed. Categories that share a table write the same row again.
        if (*c.desc) row += ", \"desc\": \"D " + table + "\"";
        if (*c.shortDesc == 'S') row += ", \"shortDesc\": \"S " + table + "\"";
        if (table == "weapon_base" || table == "equipment_base") row += ", \"category\": 1";
        game.set(table, "{\"item\": {" + row + "}}");
    }
    // A gradeup item is unknown until one of the target sheets mentions it, so its texts couldn't
    // be found without this row.
    game.set("chara_gradeup_item", R"({"item": {"targetUnitId": 1, "targetRarity": 1}})");
    for (auto& c : cases) {
        // The line is built by hand, without a catalog sheet, because the getters need no more
        // than its id and category.
        CatalogTableAccessor::Line line{id("item"), c.category, 0, "", 0, 0, 0};
        // Builds the text that was written above, such as "N resource", or an empty one where the
        // case has no column or no table.
        auto text = [&](const char* kind) { return *kind && c.table ? std::string(kind) + " " + c.table : ""; };
        EXPECT_EQ(line.getName(), text("N")) << static_cast<int>(c.category);
        EXPECT_EQ(line.getDesc(), text(c.desc)) << static_cast<int>(c.category);
        EXPECT_EQ(line.getShortDesc(), text(c.shortDesc)) << static_cast<int>(c.category);
    }
}

TEST(CatalogTable, GivesACubeItsNewTextsAfterTheSwitch) {
    GameTables game;
    game.set("analyze_cube", R"({"cube": {"name": "N", "desc": "old", "shortDesc": "old"}, "bad": {"desc": "old"}})");
    game.set("analyze_switch_time",
             R"({"cube": {"switchDateTime": "2020/01/02 09:00:00", "desc": "new", "shortDesc": "new"},
        "bad": {"switchDateTime": "soon", "desc": "new"}})");
    // Midnight UTC is 09:00 at +09:00, the switch time in the sheet. The minute before and the
    // minute after therefore lie on either side of it.
    int64_t moment = base::DateTime::of(2020, 1, 2).unixSeconds();
    CatalogTableAccessor::Line cube{id("cube"), CatalogTableAccessor::Category::Cube, 0, "", 0, 0, 0}, bad = cube;
    bad.id = id("bad");
    // The server clock is global. It is reset here to drop what earlier tests left, and again at
    // the end for later ones.
    Timer::ServerClock::reset();
    Timer::ServerClock::update(moment - 60);
    EXPECT_EQ(cube.getDesc(), "old");
    Timer::ServerClock::update(moment + 60);
    EXPECT_EQ(cube.getDesc(), "new");
    EXPECT_EQ(cube.getShortDesc(), "new");
    // The switch sheet has no name for the cube, so the one from analyze_cube stays.
    EXPECT_EQ(cube.getName(), "N");
    // "soon" can't be read as a date, so the row never switches, even after the moment has passed.
    EXPECT_EQ(bad.getDesc(), "old");
    Timer::ServerClock::reset();
}

TEST(ArmamentTables, TellCategorySeriesAndDefaults) {
    GameTables game;
    game.set("weapon_base",
             R"({"s": {"category": 1, "attribute1st": 1, "attribute2nd": 12, "armaSeriesId": "arma_series_010"},
        "l": {"category": 2}, "odd": {"category": 3}})");
    Weapon_BaseTableAccessor weapons;
    using Category = Weapon_BaseTableAccessor::Category;
    using Series = Armament_SeriesTableAccessor::Series;
    EXPECT_EQ(weapons.get(id("s"))->category, Category::Short);
    EXPECT_EQ(weapons.get(id("s"))->attribute.fst, Common::Attribute::Slash);
    // The number 12 is kept as it is written.
    EXPECT_EQ(static_cast<int>(weapons.get(id("s"))->attribute.snd), 12);
    EXPECT_EQ(weapons.get(id("l"))->category, Category::Long);
    // A category other than 1 or 2 falls back to Short.
    EXPECT_EQ(weapons.get(id("odd"))->category, Category::Short);
    EXPECT_EQ(weapons.getArmaSeries(id("s")), Series::Witch);
    // An unknown weapon is reported but still gets a series, Mirel, so the caller has a value to
    // go on with.
    expectError("invalid id : 0");
    EXPECT_EQ(weapons.getArmaSeries(id("none")), Series::Mirel);
    expectError("invalid series : 2");
    // Series 2 has no id. The error comes with an empty hash, which no row answers to.
    EXPECT_EQ(Armament_SeriesTableAccessor::getId(Series{2}), base::Hash());

    game.set("armament_default",
             R"({"d": {"combatMirel": "a", "shootingMirel": "b", "armMirel": "c", "legMirel": "d", "legWitch": "e"}})");
    Armament_DefaultTableAccessor defaults;
    auto* pack = defaults.get(id("d"), Series::Mirel);
    // One row holds the packs of several series, and the column's ending tells which pack a piece
    // goes to.
    EXPECT_EQ((std::array{pack->wepShort, pack->wepLong, pack->armEquip, pack->legEquip}),
              (std::array{id("a"), id("b"), id("c"), id("d")}));
    // The series can also be given by the hash of its id. "arma_series_010" is Witch, as the
    // weapon above shows, and its pack takes legWitch.
    EXPECT_EQ(defaults.get(id("d"), id("arma_series_010"))->legEquip, id("e"));
    expectError("invalid id:");
    EXPECT_EQ(defaults.get(id("none"), Series::Mirel), nullptr);
}

TEST(StageData, GatesByVersionAndTakesTheFirstFile) {
    GameTables game;
    // The rows lie on both sides of the versions where behaviour changes: 3 brings time saving, 15
    // the reset of the boss, 17 the fading music, and 22 is no longer playable.
    game.set("stage_data_story",
             R"({"s2": {"clientVersion": 2}, "s3": {"clientVersion": 3}, "s14": {"clientVersion": 14},
        "s15": {"clientVersion": 15}, "s16": {"clientVersion": 16, "additional": ["enableChangeFadeMusic"]},
        "s17": {"clientVersion": 17, "additional": ["enableChangeFadeMusic", "disableTimeSaving"]},
        "s21": {"clientVersion": 21}, "s22": {"clientVersion": 22, "additional": ["enableChangeFadeMusic"]},
        "two": {"areaNum": 2, "mode": [1, 2], "bgm": ["first"], "weakAttr": [255], "ctalk_condition": "talk"}})");
    game.set("stage_data_frontier", R"({"two": {"areaNum": 9}, "fro": {}})");
    Stage_Data_TableAccessor stages;
    // "s16" asks for fading music one version too early and doesn't get it. "s17" gets it and
    // turns time saving off by its flag. "s22" asks for it as well, but a stage that can't be
    // played has everything off.
    struct {
        const char* key;
        bool playable, timeSaving, fadeMusic, resetBoss;
    } cases[] = {{"s2", 1, 0, 0, 0},  {"s3", 1, 1, 0, 0},  {"s14", 1, 1, 0, 0}, {"s15", 1, 1, 0, 1},
                 {"s16", 1, 1, 0, 1}, {"s17", 1, 0, 1, 1}, {"s21", 1, 1, 0, 1}, {"s22", 0, 0, 0, 0}};
    for (auto& c : cases) {
        // With this global switch off no stage is playable, whatever its version. It is turned off
        // again after the loop so that other tests find it so.
        Common::Suppression::isEnablePlayStage_g = false;
        EXPECT_FALSE(stages.isPlayable(c.key)) << c.key;
        Common::Suppression::isEnablePlayStage_g = true;
        const auto* line = stages.get(c.key);
        EXPECT_EQ(line->IsPlayable(), c.playable) << c.key;
        EXPECT_EQ(line->IsEnableTimeSaving(), c.timeSaving) << c.key;
        EXPECT_EQ(line->IsEnableChangeFadeMusic(), c.fadeMusic) << c.key;
        EXPECT_EQ(line->ISEnableResetBossPosition(), c.resetBoss) << c.key;
    }
    Common::Suppression::isEnablePlayStage_g = false;

    const auto& areas = stages.get("two")->areas;
    ASSERT_EQ(areas.size(), 2);
    // The lists are split up by area: the second area takes the second mode. Where a list is too
    // short, as with bgm, the area has no value.
    EXPECT_EQ(areas[1].mode, 2);
    EXPECT_EQ(areas[0].bgmId, "first");
    EXPECT_EQ(areas[1].bgmId, std::nullopt);
    // 255 stands for no attribute and is dropped, which leaves an empty list.
    EXPECT_TRUE(areas[0].weakAttr.Empty());
    EXPECT_EQ(stages.getCtalk_condition(id("two")), "talk");
    EXPECT_EQ(stages.getCtalk_condition(id("none")), std::nullopt);
    EXPECT_EQ(stages.getAreaNum("none"), 0);
    // "two" is in both sheets. The merged table takes the story's 2 areas, and the frontier table
    // alone gives its own 9.
    EXPECT_EQ(Stage_Data_FrontierTableAccessor().getAreaNum("two"), 9);
    // Many lookups, but the file is read once.
    EXPECT_EQ(game.reads["stage_data_story.json"], 1);
}

TEST(StoryTables, GroupAndFindByName) {
    GameTables game;
    game.set(
        "actress_scenario",
        R"({"late": {"target": "a", "index": 5}, "x": {"target": "b"}, "one": {"target": "a", "index": 2, "requiredPoint": 7},
        "two": {"target": "a", "index": 2}})");
    Actress_ScenarioTableAccessor scenarios;
    std::vector<base::Hash> ids;
    for (auto& line : scenarios.getIdFromActId(id("a"))) ids.push_back(line.id);
    // Sorted by index: 2, 2, 5. Rows with the same index keep the order of the sheet, so "one"
    // stays before "two", and "x" belongs to another actress.
    EXPECT_EQ(ids, (std::vector{id("one"), id("two"), id("late")}));
    EXPECT_EQ(scenarios.getIdFromActId(id("a"))[0].ap, 7);
    expectError("invalid actress id:");
    EXPECT_TRUE(scenarios.getIdFromActId(id("c")).empty());

    game.set("premise_asset", R"({"bundle": {"effect": ["fire"], "enemy": ["fire"]}, "other": {"effect": ["ice"]}})");
    Premise_AssetTableAccessor premises;
    // The sheet lists assets by bundle, and the accessor turns this round to find the bundle of an
    // asset. Each kind has its own list, so "fire" may be an effect and an enemy at once.
    EXPECT_EQ(premises.getEffectPremise("ice"), "other");
    EXPECT_EQ(premises.getEnemyPremise(base::hashName("fire")), "bundle");
    EXPECT_EQ(premises.getSpPartsPremise("fire"), "");
    game.set("premise_asset", R"({"bundle": {"effect": ["fire"]}, "other": {"effect": ["fire"]}})");
    // Drops the shared accessors, so that the replaced sheet is read and not what they had kept.
    Singleton<TableAccessor>::clear();
    // The same effect in two bundles has no clear answer, so the accessor refuses to be made.
    EXPECT_THROW(Premise_AssetTableAccessor(), std::runtime_error);

    // Levels are found by number and not by place, so 2 may come before 1. Level 9 lies beyond the
    // three rows and is reported, and it doesn't fill the place of level 3.
    game.set("user_level", R"({"2": {"exp": 20}, "1": {"exp": 10, "follow": 5}, "9": {}})");
    expectError("user_level: no level: 9");
    User_LevelTableAccessor levels;
    EXPECT_EQ(levels.get(1)->followMax, 5);
    EXPECT_EQ(levels.get(2)->nextExp, 20);
    for (int lv : {0, 3, 4}) {
        expectError("invalid id:" + std::to_string(lv));
        EXPECT_EQ(levels.get(lv), nullptr);
    }
}

namespace {

// Two short weapons, a long one and two pieces of gear to choose motions for. "ws4" has rarity 4
// and belongs to "ako", and "ws1" has rarity 1 and belongs to nobody, so rules about rarity and
// ownership tell them apart.
struct Hangar : GameTables {
    Hangar() {
        set("catalog",
            R"({"ws4": {"type": 50, "rare": 4}, "ws1": {"type": 50, "rare": 1}, "wl": {"type": 55, "rare": 2}, "arm": {"type": 70}, "leg": {"type": 75}})");
        set("weapon_base",
            R"({"ws4": {"category": 1, "actressId": "ako"}, "ws1": {"category": 1}, "wl": {"category": 2}})");
        set("equipment_base", R"({"arm": {"category": 1}, "leg": {"category": 2}})");
    }
    // Replaces the rules and returns the motion names for the short and the long weapon, with "-"
    // where none was chosen. The form and the short weapon can be changed, while the other pieces
    // stay the same.
    std::string eval(const char* rules, const char* shortWeapon = "ws4", const char* form = "exako") {
        set("hanger_motion", rules);
        // Without this a shared accessor could still hold the rules of the call before.
        Singleton<TableAccessor>::clear();
        Hanger_MotionTableAccessor motions;
        auto result = motions.eval(id("ako"), id(form), id(shortWeapon), id("wl"), id("arm"), id("leg"));
        return result.motNameWepShort.value_or("-") + " " + result.motNameWepLong.value_or("-");
    }
};

}

TEST(HangarMotion, ChoosesByTheFourPieces) {
    Hangar game;
    const char* rules = R"({
        "1": {"mode": 0, "priority": 1, "name": "plain"},
        "2": {"mode": 0, "priority": 5, "name": "own", "ruleWepShort": " rarity >= 4 && isPrivate "},
        "3": {"mode": 1, "priority": 1, "name": "first"},
        "4": {"mode": 1, "priority": 1, "name": "later", "ruleWepLong": "id == \"wl\""},
        "5": {"mode": 1, "priority": 1, "name": "form", "exActressId": "exako"},
        "6": {"mode": 1, "priority": 2, "name": "other form", "exActressId": "exmio"}})";
    // Mode 0 rules are for the short weapon and mode 1 rules for the long one. "own" matches the
    // private weapon of rarity 4, and its priority 5 beats the 1 of "plain". For the long weapon
    // "later" comes out ahead of the others with priority 1.
    EXPECT_EQ(game.eval(rules), "own later");
    EXPECT_EQ(game.eval(rules, "ws1"), "plain later");
    EXPECT_EQ(game.eval(rules, "none"), "plain later"); // an empty slot
    // The form "exmio" lets "other form" match, and its priority 2 beats "later".
    EXPECT_EQ(game.eval(rules, "ws1", "exmio"), "plain other form");

    expectError("no one rule is muched");
    // When nothing matches the short weapon the choice ends there, so "long" isn't used although
    // it would match.
    EXPECT_EQ(game.eval(R"({"1": {"mode": 1, "name": "long"}})"), "- -"); // the long weapon isn't asked
    expectError("invalid mode:2");
    // A row with an unknown mode is reported and skipped, and the others still work.
    EXPECT_EQ(game.eval(R"({"1": {"mode": 2}, "2": {"mode": 0, "name": "s"}, "3": {"mode": 1, "name": "l"}})"), "s l");
}

TEST(HangarMotion, ReadsRules) {
    Hangar game;
    // Rules are tried on "ws4" with rarity 4. In the one with || and &&, the right side is false
    // and the left true, which makes true; taken from left to right it would be false. The index
    // in a message points behind the character that was read last: in "rarity = 4" the sign is at
    // 7, and a second one was wanted at 8.
    struct {
        const char* rule;
        bool matches;
        const char* error;
    } cases[] = {
        {"", true, nullptr},
        {"  ", true, nullptr},
        {"rarity > 3", true, nullptr},
        {"rarity<=3", false, nullptr},
        {"rarity == 4 || rarity == 1 && rarity == 2", true, nullptr}, // && binds tighter
        {"id == 'ws4'", false, nullptr},                              // a variable that nobody sets
        {"rarity", false, nullptr},                                   // a number is no truth value
        {"isPrivate == 0", true, "type is Bool"},                     // nor is a truth value a number: it counts as 0
        {"true", false, nullptr},
        {"rarity = 4", false, "invalid expression. index=8, src=rarity = 4"},
        {"rarity =< 4", false, "invalid expression. index=8"},
        {"rarity <", false, "invalid node list : operator is not found. src=rarity <"},
        {"rarity & 1", false, "invalid expression. index=8"},
        {"4x == 4", false, "not a number"},
        {"id == \\\"", false, "a quote without its end"},
    };
    for (auto& c : cases) {
        // A rule that can't be read is reported and counts as not matching, so the choice goes on
        // to the next one.
        if (c.error) expectError(c.error);
        // The tested rule has priority 1 and goes before "else", which has no rule and always
        // matches. The name that comes out thus tells whether the rule was true. The text goes
        // into JSON as it stands, so a double quote in a rule has to bring its own backslash.
        EXPECT_EQ(game.eval((std::string(R"({"1": {"name": "rule", "priority": 1, "ruleWepShort": ")") + c.rule +
                             R"("}, "2": {"name": "else"}, "3": {"mode": 1, "name": "l"}})")
                                .c_str()),
                  c.matches ? "rule l" : "else l")
            << c.rule;
    }
}
