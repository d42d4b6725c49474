/*
 * Checks how Suggestion picks weapons for up to three members. Its constructor changes what they
 * wear at once, and undo() puts back what everybody wore, also those who lost a piece without
 * being members. Armoury builds the tables and a player who owns the named pieces; wear() sets the
 * start, and worn() tells by name who has what afterwards. The last argument of Suggestion says
 * whether pieces may be taken from characters outside the party.
 */
#include "screens/party/Suggestion.h"
#include "tests/user/World.h"
#include "user/Chara.h"
#include <gtest/gtest.h>
#include <map>

using Pages::Frame::PartyTop::SeriesChange;
using Pages::Frame::PartyTop::Suggestion;
using UserData::Chara;

namespace {

// Ako is good with the first kind of weapons and with fire, Umi with nothing; both can carry 20.
struct Armoury : World {
    // The pieces differ only in what their names and rows say. A name ending in "10" gives level
    // 10 instead of 5, and the name "rare" gives rarity 4 instead of 1. The map is sorted, so
    // unique numbers follow the alphabet from 1: with "a" and "b10", a is 1 and therefore the
    // older one.
    explicit Armoury(const std::map<std::string, std::string>& pieces) { // by name: more of its row
        const std::string base = R"("armaSeriesId":@arma_series_000,"gradeupType":1,"maxLv":50,"hpMin":9,"hpMax":9,
            "defMin":1,"defMax":1,"spdMin":1,"spdMax":1,"longAtkMin":9,"longAtkMax":9,"shortAtkMin":9,"shortAtkMax":9,
            "longAttrMin":[0],"longAttrMax":[0],"shortAttrMin":[0],"shortAttrMax":[0],)";
        std::string weapons, catalog;
        int number = 0;
        std::vector<base::Value> owned;
        for (const auto& [name, more] : pieces) {
            // The extra text comes after the common part, so a series named there counts instead
            // of the common one. The common part has no cost, so each piece has to bring its own.
            weapons += ",\"" + name + "\":{" + base + R"("category":2,"attribute2nd":4,)" + more + "}";
            catalog += ",\"" + name + R"(":{"type":55,"rare":)" + std::to_string(name == "rare" ? 4 : 1) + "}";
            const int level = name.ends_with("10") ? 10 : 5;
            owned.push_back(weapon(++number, name, level));
            numbers[name] = number;
        }
        // Default weapons cost nothing and are not in numbers, so a member who wears one has no
        // piece of the test's.
        const std::string isDefault = R"("isDefault":true,"cost":0,)";
        add("weapon_base", "{\"fist\":{" + base + isDefault + R"("category":1},"sling":{)" + base + isDefault +
                               R"("category":2},"wand":{)" + base + isDefault + R"("category":1},"orb":{)" + base +
                               isDefault + R"("category":2})" + weapons + "}");
        std::string all =
            R"({"ako_01":{"type":30,"rare":1},"umi_01":{"type":30,"rare":1},"card":{"type":120,"rare":1})";
        for (const auto& [name, type] : std::map<std::string, int>{{"fist", 50},
                                                                   {"sling", 55},
                                                                   {"wand", 50},
                                                                   {"orb", 55},
                                                                   {"sleeve", 70},
                                                                   {"boot", 75},
                                                                   {"glove", 70},
                                                                   {"sock", 75},
                                                                   {"uniform", 100},
                                                                   {"dress", 100},
                                                                   {"hat", 110},
                                                                   {"watch", 110},
                                                                   {"cake", 130},
                                                                   {"iron", 190}})
            all += ",\"" + name + "\":{\"type\":" + std::to_string(type) + ",\"rare\":1}";
        add("catalog", all + catalog + "}");
        add("weapon_gradeup", gradeups);
        add("equipment_gradeup", gradeups);
        add("skillPassive", R"({"a":{"checkTiming":2}})");
        add("skillDetail", R"({"a":{"type":1}})");
        add("memoca", R"({"card":{"passiveSkillId":"none"}})");
        add("attack_attribute", R"({"a":{"arrayIndex":1}})");
        add("defines", R"({"accessoryCostLimit":{"value":3},"cfgDefaultBirthday":{"value":"2001/02/03"},
            "gachaEndOfSsn":{"value":"2030/01/01"},"aprilFoolEventStart":{"value":"2030/04/01"},
            "aprilFoolEventEnd":{"value":"2030/04/02"},"battleScoreReasonFastBreak":{"value":[]},
            "analyzeBulkBonus":{"value":[]},"actressPointScalesByRarity":{"value":[]},
            "tutorialGachaLotCountByRarity":{"value":[]},"suggestGoodWeaponGear":{"value":2},
            "suggestGoodWeaponAttr":{"value":3},"suggestPrivateRatio":{"value":2},"suggestQualityRatio":{"value":1}})");
        base::Value player = World::property();
        load(player.with("weapons", owned)
                 .with("equipments", list({}))
                 .with("units", list({unit("ako_01"), unit("umi_01")})));
    }
    // Finds the name by the unique number of the long weapon. Anything that isn't one of the
    // test's pieces, such as a default weapon, gives "-". The character has to exist, since the
    // pointer from find() is used unchecked.
    std::string worn(const char* chara) {
        const auto& piece = (*UserStatus::Instance()->characterList.find(id(chara)))->WepLong();
        for (const auto& [name, number] : numbers)
            if (piece->UniqueId() == number) return name;
        return "-";
    }
    static std::shared_ptr<Chara> chara(const char* name) {
        return *UserStatus::Instance()->characterList.find(id(name));
    }
    // The name must be one of the pieces given to the constructor; at() throws for another.
    void wear(const char* who, const char* piece) {
        chara(who)->setWepLong(UserStatus::Instance()->weaponList.getUnique(numbers.at(piece), true), false);
    }

    // The unique number of each piece by its name, which lets wear() and worn() speak of pieces by
    // name.
    std::map<std::string, int> numbers;
    // One row for each rarity from 1 to 4, used for weapons and equipment alike, so it covers both
    // rarities that pieces can have here.
    static constexpr const char* gradeups = R"({"1":{"targetGradeupType":1,"targetRarity":1},
        "2":{"targetGradeupType":1,"targetRarity":2},"3":{"targetGradeupType":1,"targetRarity":3},
        "4":{"targetGradeupType":1,"targetRarity":4}})";
};

}

TEST(Suggestion, ChoosesTheBestPiece) {
    struct Case {
        const char* what;
        std::map<std::string, std::string> pieces;
        const char* best;
    };
    const Case cases[] = {
        {"the higher level", {{"a", R"("cost":1)"}, {"b10", R"("cost":1)"}}, "b10"},
        {"too dear", {{"a", R"("cost":1)"}, {"b10", R"("cost":24)"}}, "a"},
        {"somebody else's own", {{"a", R"("cost":1)"}, {"b10", R"("cost":1,"actressId":@umi)"}}, "a"},
        {"her own counts twice", {{"a", R"("cost":1)"}, {"b", R"("cost":1,"actressId":@ako)"}}, "b"},
        {"the other series", {{"a", R"("cost":1)"}, {"b10", R"("cost":1,"armaSeriesId":@arma_series_010)"}}, "a"},
        {"the rarer of equal ones", {{"a", R"("cost":1)"}, {"rare", R"("cost":1)"}}, "rare"},
        {"the older of equal ones", {{"a", R"("cost":1)"}, {"b", R"("cost":1)"}}, "a"},
        {"nothing", {}, "-"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Armoury armoury(c.pieces);
        // Nothing has to be called after this: the choice is made and worn once the object exists.
        // Each case has its own Armoury, so no undo() is needed.
        const Suggestion suggestion({Armoury::chara("ako_01"), nullptr, nullptr}, true);
        EXPECT_EQ(armoury.worn("ako_01"), c.best);
        EXPECT_FALSE(suggestion.isOtherEquipping());
    }
}

TEST(Suggestion, TakesFromOthersOnlyIfAllowed) {
    Armoury armoury({{"a", R"("cost":1)"}, {"b10", R"("cost":1)"}});
    armoury.wear("umi_01", "b10");
    armoury.wear("ako_01", "a");
    const auto ako = Armoury::chara("ako_01"), umi = Armoury::chara("umi_01");
    {
        const Suggestion modest({ako, nullptr, nullptr}, false);
        // Names are joined, Ako's first: "ab10" is a for Ako and b10 for Umi. b10 would be better
        // for Ako, but Umi isn't in the party and keeps it.
        EXPECT_EQ(armoury.worn("ako_01") + armoury.worn("umi_01"), "ab10");
    }
    const Suggestion suggestion({ako, nullptr, nullptr}, true);
    // Umi isn't a member, so she isn't given the piece a that Ako puts down and is left with a
    // default weapon.
    EXPECT_EQ(armoury.worn("ako_01") + armoury.worn("umi_01"), "b10-");
    EXPECT_TRUE(suggestion.isOtherEquipping());
    // The first number is the member's place in the party, the second the place of the piece.
    EXPECT_EQ(suggestion.formerOwner(0, 0), umi);
    EXPECT_EQ(suggestion.formerOwner(0, 1), nullptr); // she has what everybody has
    suggestion.undo();
    EXPECT_EQ(armoury.worn("ako_01") + armoury.worn("umi_01"), "ab10");
}

// What members wear is free for all of them; the first one chooses first.
TEST(Suggestion, DividesAmongMembers) {
    Armoury armoury({{"a", R"("cost":1)"}, {"b10", R"("cost":1)"}});
    armoury.wear("umi_01", "b10");
    const auto ako = Armoury::chara("ako_01"), umi = Armoury::chara("umi_01");
    // Umi's b10 may move although taking from others isn't allowed, because she is a member
    // herself. Ako comes first and gets it, and a is left for Umi.
    const Suggestion suggestion({ako, umi, nullptr}, false);
    EXPECT_EQ(armoury.worn("ako_01") + armoury.worn("umi_01"), "b10a");
    // This asks about owners outside the party only, so it stays false, while formerOwner() names
    // a member as well.
    EXPECT_FALSE(suggestion.isOtherEquipping());
    EXPECT_EQ(suggestion.formerOwner(0, 0), umi); // still told on the piece
    suggestion.undo();
    // Ako had none of the pieces before, so she goes back to her default weapon, not to a.
    EXPECT_EQ(armoury.worn("ako_01") + armoury.worn("umi_01"), "-b10");
}

TEST(Suggestion, TellsWhoChangesSeries) {
    // a and c belong to the first series, b and d to the other. The suggestion leads to the first
    // one, and there are enough pieces of it for both members, whatever they wear at the start.
    const std::map<std::string, std::string> pieces{{"a", R"("cost":1)"},
                                                    {"b", R"("cost":1,"armaSeriesId":@arma_series_010)"},
                                                    {"c", R"("cost":1)"},
                                                    {"d", R"("cost":1,"armaSeriesId":@arma_series_010)"}};
    struct Case {
        const char *what, *ako, *umi;
        SeriesChange change;
    };
    const Case cases[] = {{"nobody", "a", "c", SeriesChange::None},
                          {"one", "b", "c", SeriesChange::SpecialToNormal},
                          {"two, the same way", "b", "d", SeriesChange::Other}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        Armoury armoury(pieces);
        armoury.wear("ako_01", c.ako);
        armoury.wear("umi_01", c.umi);
        const Suggestion suggestion({Armoury::chara("ako_01"), Armoury::chara("umi_01"), nullptr}, true);
        EXPECT_EQ(suggestion.seriesChange(), c.change);
        suggestion.undo();
        // Both members have to be back in what the case gave them, including whoever changed
        // series.
        EXPECT_EQ(armoury.worn("ako_01") + armoury.worn("umi_01"), std::string(c.ako) + c.umi);
    }
}
