/*
 * Builds a small set of tables whose numbers are easy to add up, dresses a character from it and
 * checks what CalcCharacterParameter makes of her and her pieces. SkilledWorld writes the tables
 * as JSON, ako(), weapon() and shield() make the character and pieces with their skills and cards,
 * and Calc gives the base values and, apart from them, what skills raise. A table of cases covers
 * hit points and attacks; further tests cover elements, cost and missing pieces. The last one
 * compares the sums with the parameters a Unit takes into battle.
 */
#include "user/CalcCharacterParameter.h"
#include "battle/units/UnitBattleParam.h"
#include "tests/user/World.h"
#include "user/Unit.h"
#include <gtest/gtest.h>

using namespace UserData;
using Calc = Common::Helper::CalcCharacterParameter;
using Info = Calc::AttrParam::Info;

namespace {

// Ako has 100 hit points and attacks of 10 and 20, and so has each piece. Skills are called after what they add.
struct SkilledWorld : World {
    SkilledWorld() {
        // Minimum and maximum are equal, so that the sums don't depend on a piece's level.
        const std::string level = R"("maxLv":50,"gradeupType":1,"cost":4,"hpMin":100,"hpMax":100,"defMin":1,"defMax":1,
            "spdMin":5,"spdMax":5,"longAtkMin":10,"longAtkMax":10,"shortAtkMin":20,"shortAtkMax":20,"spPoint":12,
            "armaSeriesId":@arma_series_000,)";
        // Far attacks have two equal highest values, 9 at places 1 and 2. Near attacks have just
        // the 7 at place 3.
        const std::string fire = R"("longAttrMin":[5,9,9,0],"longAttrMax":[5,9,9,0],"shortAttrMin":[0,0,0,7],
            "shortAttrMax":[0,0,0,7])";
        const auto piece = [&](const char* name, const char* more) {
            return "\"" + std::string(name) + "\":{" + level + fire + "," + more + "}";
        };
        const char *one = R"("isDefault":true,"category":1)", *two = R"("isDefault":true,"category":2)";
        add("weapon_base", "{" + piece("sword", R"("category":1,"type":5,"attribute1st":1)") + "," +
                               piece("rifle", R"("category":2,"type":1,"attribute1st":2)") + "," + piece("fist", one) +
                               "," + piece("sling", two) + "}");
        add("equipment_base",
            "{" + piece("shield", R"("category":1)") + "," + piece("sleeve", one) + "," + piece("boot", two) + "}");
        // Places in the attribute lists count from arrayIndex 4: thunder, 5, is place 1 and fire,
        // 7, is place 3. Slash and bullet come before them and match attribute1st of sword and
        // rifle.
        add("attack_attribute", R"({"slash":{"arrayIndex":1},"bullet":{"arrayIndex":2},"gravity":{"arrayIndex":6},
            "thunder":{"arrayIndex":5},"fire":{"arrayIndex":7}})");
        // Types that end in 1 add a share in percent and those that end in 2 an amount. 1403 is
        // neither, so hpTwice passes over "hp?" and takes the 5 of "hp5", not the 7 after it.
        add("skillDetail", R"({"hp10%":{"type":1401,"value":10},"hp0.6":{"type":1402,"value":0.6},
            "hp5":{"type":1402,"value":5},"hp7":{"type":1402,"value":7},"hp?":{"type":1403,"value":9},
            "bullets":{"type":1602,"value":8,"valueStr":"bullet"},"slashes":{"type":1601,"value":50,"valueStr":"slash"},
            "thunder3":{"type":1302,"value":3,"valueStr":"thunder"},"fire50%":{"type":1301,"value":50,"valueStr":"fire"}})");
        const auto skill = [](const std::string& id, const std::string& details, const std::string& more = "") {
            return "\"" + id + R"(":{"checkTiming":1,"detailList":[)" + details + "]" + more + "}";
        };
        // forAko and forUmi differ just in the order of their triggers, to show that the first one
        // decides. What sets "later" apart is its checkTiming of 2.
        add("skillPassive", "{" + skill("hp10%", crc("hp10%")) + "," + skill("hp0.6", crc("hp0.6")) + "," +
                                skill("hpTwice", crc("hp?") + "," + crc("hp5") + "," + crc("hp7")) + "," +
                                skill("bullets", crc("bullets")) + "," + skill("slashes", crc("slashes")) + "," +
                                skill("thunder3", crc("thunder3")) + "," + skill("fire50%", crc("fire50%")) + "," +
                                skill("forAko", crc("hp5"), R"(,"activateTriggerList":[@is_ako,@is_umi])") + "," +
                                skill("forUmi", crc("hp5"), R"(,"activateTriggerList":[@is_umi,@is_ako])") + "," +
                                skill("withGun", crc("hp5"), R"(,"activateTriggerList":[@has_gun])") + "," +
                                skill("withRifle", crc("hp5"), R"(,"activateTriggerList":[@has_rifle])") + "," +
                                skill("withTwin", crc("hp5"), R"(,"activateTriggerList":[@has_twin])") + "," +
                                skill("whenHurt", crc("hp5"), R"(,"activateTriggerList":[@is_hurt])") +
                                R"(,"later":{"checkTiming":2,"detailList":[)" + crc("hp5") + "]}}");
        // Weapon conditions hold category times 100 plus type: 105 fits the sword (1, 5) and 201
        // the rifle (2, 1). Nobody carries 203, so the three skills of 5 give 10.
        add("skillTrigger", R"({"is_ako":{"type":7101,"valueStr":"ako"},"is_umi":{"type":7101,"valueStr":"umi"},
            "has_gun":{"type":3101,"value":105},"has_rifle":{"type":3101,"value":201},
            "has_twin":{"type":3101,"value":203},"is_hurt":{"type":1,"value":30}})");
        add("memoca", R"({"lucky":{"passiveSkillId":"hp7"},"card":{"passiveSkillId":"hp10%"},
            "plain":{"passiveSkillId":"none"}})");
        // This comes last, since the default pieces are in the tables added above.
        UserStatus::Instance()->weaponList.clear(); // reads the default pieces
        UserStatus::Instance()->equipmentList.clear();
    }
    static std::string crc(const char* name) { return std::to_string(id(name).value); }
};

IdList idsOf(const std::vector<const char*>& names) {
    IdList ids(uint32_t(names.size()));
    for (uint32_t i = 0; i < names.size(); ++i) ids[i] = id(names[i]);
    return ids;
}
std::shared_ptr<Chara> ako() {
    return std::make_shared<Chara>(id("ako_01"), 1, 0, 0, 0, id("uniform"), std::vector<base::Hash>{}, nullptr, nullptr,
                                   nullptr, nullptr, id("strike"));
}
std::shared_ptr<Wep> weapon(const char* name, const std::vector<const char*>& skills = {},
                            const std::vector<const char*>& cards = {}) {
    return std::make_shared<Wep>(id(name), 1, 0, 0, idsOf(skills), 0, idsOf(cards), 1, false);
}
std::shared_ptr<Equip> shield(const std::vector<const char*>& skills = {}) {
    return std::make_shared<Equip>(id("shield"), 1, 0, 0, idsOf(skills), 0, IdList(), 1, false);
}

}

TEST(CalcCharacterParameter, AddsWhatSkillsRaise) {
    using Names = std::vector<const char*>;
    struct Case {
        const char* what;
        Names ofShield, ofSword, ofRifle, cards; // the cards are in the sword
        int hp, lAtk, sAtk;                      // what skills add to 400, 30 and 60
    };
    // 0.6 on two pieces is cut to 0 + 0, but twice on one piece it makes 1.2, cut to 1. Slashes
    // add half of 60, which is 30. The card's 10% of 400 is 40, and a card whose skill isn't in
    // the table adds nothing.
    const Case cases[] = {
        {"nothing", {}, {}, {}, {}, 0, 0, 0},
        {"a share of all, rounded down", {"hp10%"}, {}, {}, {}, 40, 0, 0},
        {"each piece is rounded down on its own", {"hp0.6"}, {"hp0.6"}, {}, {}, 0, 0, 0},
        {"but not each skill", {"hp0.6", "hp0.6"}, {}, {}, {}, 1, 0, 0},
        {"the first detail that is a share or an amount", {"hpTwice"}, {}, {}, {}, 5, 0, 0},
        {"what acts only later", {"later"}, {}, {}, {}, 0, 0, 0},
        {"only the first condition counts", {"forAko", "forUmi"}, {}, {}, {}, 5, 0, 0},
        {"kinds of weapons", {"withGun", "withRifle", "withTwin"}, {}, {}, {}, 10, 0, 0},
        {"conditions of a battle", {"whenHurt"}, {}, {}, {}, 0, 0, 0},
        {"attacks with bullets, near and far", {"bullets"}, {"slashes"}, {}, {}, 0, 8, 30},
        {"memory cards", {}, {}, {}, {"card", "", "plain"}, 40, 0, 0},
    };
    SkilledWorld world;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        // The null slot adds nothing. Character, shield, sword and rifle make 4 x 100 hit points;
        // character and two weapons make attacks of 3 x 10 and 3 x 20.
        const Calc worth(ako(), shield(c.ofShield), nullptr, weapon("sword", c.ofSword, c.cards),
                         weapon("rifle", c.ofRifle));
        EXPECT_EQ(worth.Hp().basis, 400);
        EXPECT_EQ(worth.Hp().skillUp, c.hp);
        EXPECT_EQ(worth.LAtk().basis, 30); // equipment adds nothing to attacks
        EXPECT_EQ(worth.LAtk().skillUp, c.lAtk);
        EXPECT_EQ(worth.SAtk().basis, 60);
        EXPECT_EQ(worth.SAtk().skillUp, c.sAtk);
    }
}

TEST(CalcCharacterParameter, FindsTheStrongestElement) {
    SkilledWorld world;
    // Skills count across pieces. The shield's thunder makes 9 into 12, and the sword's fire makes
    // 7 into 10.5, cut to 10. The AttrParam made from the sword's data alone knows no skills and
    // stays at 7.
    const Calc worth(ako(), shield({"thunder3", "forUmi"}), nullptr, weapon("sword", {"fire50%"}), weapon("rifle"));
    EXPECT_EQ(worth.WepLAttr().infoL, (Info{1, 12})); // the first of two equal ones
    EXPECT_EQ(worth.WepLAttr().infoS, (Info{3, 10})); // 7 and a half of it, cut
    EXPECT_EQ(Calc::AttrParam(&weapon("sword")->LvData(), nullptr).infoS, (Info{3, 7}));
    EXPECT_EQ(worth.Attr().infoL, (Info{1, 12}));

    // All five may be null, and the sums are then 0.
    const Calc bare(nullptr, nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(bare.Attr().infoS, (Info{0, 0}));
    EXPECT_EQ(bare.Hp().Total() + bare.Cost().total + bare.Cost().capacity + bare.WepLSP().basis, 0);
    EXPECT_EQ(Info({1, 5}).comp(std::optional(Info{2, 5})), (Info{2, 5})); // the later of equal ones
}

TEST(CalcCharacterParameter, KnowsWhatSheCanCarry) {
    SkilledWorld world;
    // Three pieces at 4 each make 12. A load equal to the capacity is still allowed, but 21 of 20
    // is over.
    const Calc worth(ako(), shield(), nullptr, weapon("sword"), weapon("rifle"));
    EXPECT_EQ(worth.Cost().total, 12);
    EXPECT_EQ(worth.Cost().capacity, 20);
    EXPECT_FALSE((Calc::CostParam{20, 20}.IsOver()));
    EXPECT_TRUE((Calc::CostParam{21, 20}.IsOver()));
    EXPECT_THROW(Calc::TypeName(Calc::WepLType(9)), std::out_of_range);
}

// What the screens promise is what the battle begins with.
TEST(CalcCharacterParameter, IsWhatABattleStartsWith) {
    SkilledWorld world;
    auto chara = ako();
    // The character and four pieces make 500 hit points, and the rifle's skill adds 10% of that,
    // 50.
    chara->forceSetArma4Tuto(weapon("rifle", {"hp10%"}), weapon("sword"), shield(), shield());
    const Unit unit(chara, false);
    const Calc worth(unit);
    EXPECT_EQ(worth.Hp().Total(), 550);
    EXPECT_EQ(unit.GetBattleParam()->maxHitPoint, 550);
    EXPECT_EQ(unit.GetBattleParam()->baseDefence, float(worth.Def().basis));
}
