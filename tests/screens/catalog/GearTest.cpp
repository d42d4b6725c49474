/*
 * Checks what a character may wear and what her levels cost: who wears a piece, what the choice
 * offers, how outfits come back and how accessories make room. Tables and property are loaded
 * through World into the shared UserStatus, from which the characters are then fetched. A case
 * that changes them therefore starts with a World of its own.
 */
#include "engine/files/Preferences.h"
#include "screens/catalog/CalcArmaList.h"
#include "screens/catalog/Outfits.h"
#include "screens/catalog/levelup/LvUpResultWin.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/catalog/strip/BtmCatHolder.h"
#include "tests/Errors.h"
#include "tests/user/World.h"
#include "user/Chara.h"
#include <gtest/gtest.h>

using namespace Common;
using Category = Gear::Category;

namespace {

// The usual property, ready to use. Tests that add tables or change units take World itself and
// load the property afterwards.
struct Player : World {
    Player() { load(property()); }
};

// The name has to be that of a loaded unit, as the result of find isn't checked. The character is
// shared, so changes to her are seen by whoever fetches her again.
std::shared_ptr<UserData::Chara> chara(const char* name) {
    return *UserStatus::Instance()->characterList.find(id(name));
}

std::string nameOf(base::Hash what) { return Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(what); }

// What may be worn, what others would lose, and what can't be chosen.
std::string shown(const SelectCatWin::CalcArmaList::Result& result) {
    using namespace SelectCatWin::CatStatus;
    // A piece that ako wears reads "rifle(ako_01) " for others, and one that can't be chosen reads
    // "sword! ".
    std::string all;
    for (const auto& [piece, status] : result.list) {
        all += nameOf(piece->Id());
        // A piece with another status, or with none, gives null here and is listed without
        // wearers.
        if (const auto* used = dynamic_cast<const ArmaAlreadyUsing*>(status.get()))
            for (const auto& wearer : used->usingChara) all += "(" + nameOf(wearer->Id()) + ")";
        all += isInvalid(status) ? "! " : " ";
    }
    return all;
}

}

TEST(Gear, KnowsWhoWearsWhat) {
    Player world;
    const Gear::InUse inUse;
    // An ASSERT, because front() of an empty list below would be undefined.
    ASSERT_EQ(inUse.wearersOf(Category::WeaponL, 2).size(), 1u);
    EXPECT_EQ(inUse.wearersOf(Category::WeaponL, 2).front(), chara("ako_01"));
    // Numbers count within their category: piece 2 is worn as a long weapon, not as a short one.
    EXPECT_TRUE(inUse.wearersOf(Category::WeaponS, 2).empty());
    EXPECT_TRUE(inUse.wearersOf(Category::WeaponL, 0).empty()); // default pieces are everybody's
    EXPECT_TRUE(inUse.isInParty(*chara("ako_01")));
    // Has to be announced before the call that reports it. The unknown id then gives the default
    // category.
    expectError("invalid id");
    EXPECT_EQ(CatalogTableAccessor::categoryOf(id("no such thing")), Category{});
    EXPECT_EQ(Gear::costOf(nullptr), 0);
    EXPECT_EQ(Gear::totalCostOf(nullptr), 0);
}

TEST(CalcArmaList, TellsWhatSheMayWear) {
    struct Case {
        const char* who;
        Category slot;
        const char* shown;
    };
    // Her own rifle is listed for ako without a name, while umi is told who would lose it. A
    // costume is no category for this list, so it reports an error and gives nothing.
    const Case cases[] = {
        {"ako_01", Category::WeaponL, "rifle broom sling "},
        {"umi_01", Category::WeaponL, "rifle(ako_01) broom sling "},
        {"umi_01", Category::WeaponS, "sword(ako_01) fist "},
        {"umi_01", Category::EquipL, "skates boot "},
        {"ako_01", Category::Costume, ""},
    };
    // Belongs to the costume, the last of the cases.
    expectError("invalid category : 100");
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.who) + " " + std::to_string(int(c.slot)));
        Player world;
        const auto her = chara(c.who);
        EXPECT_EQ(shown(SelectCatWin::CalcArmaList::calcArma(*her, c.slot)), c.shown);
    }
}

TEST(CalcArmaList, LeavesOutWhatIsTooHeavy) {
    World world;
    world.add("chara_base",
              R"({"ako_01":{"id":"ako_01","actressId":@ako,"costLimit":7,"maxLv":80,"defaultCostume":@uniform,
        "armaSeriesId":@arma_series_000,"armaDefaultId":@adef,"gradeupBonusPatternType":""}})");
    // She wears rifle 2 and no short weapon of her own. With her limit of 7 neither short weapon
    // fits beside it, so both are listed, but marked as not to be chosen.
    World::load(World::property().with("units", list({World::unit("ako_01", 0, 2)})));
    EXPECT_EQ(shown(SelectCatWin::CalcArmaList::calcArma(*chara("ako_01"), Category::WeaponS)), "sword! fist! ");
}

// She takes the broom, which goes with nothing else. After a restart she takes the sword again.
TEST(Outfits, ComeBackWithTheirSeries) {
    // `units` and `weapons` are what the player has after the restart, and `after` is what she
    // wears once she has taken the sword again.
    struct Case {
        const char* what;
        base::Value units, weapons;
        const char* after;
    };
    const auto weapon = World::weapon;
    const auto unit = World::unit;
    const base::Value all = list({weapon(1, "sword", 1), weapon(2, "rifle", 1), weapon(3, "broom", 1)});
    // The restart finds her with the broom, number 3, and 0 for the other slots, which means
    // default pieces.
    const base::Value her = unit("ako_01", 0, 3, 0, 0);
    // The sword brings back the rifle, shield and skates worn with it before. What another wears
    // by now or what was sold is replaced by a default piece: sleeve for the shield, sling for the
    // rifle.
    const Case cases[] = {
        {"all is there", list({her, unit("umi_01", 0, 0, 0, 0)}), all, "rifle sword shield skates "},
        {"umi wears the shield now", list({her, unit("umi_01", 0, 0, 5, 0)}), all, "rifle sword sleeve skates "},
        {"the rifle was sold", list({her, unit("umi_01", 0, 0, 0, 0)}),
         list({weapon(1, "sword", 1), weapon(3, "broom", 1)}), "sling sword shield skates "},
    };
    const auto worn = [] {
        std::string names;
        for (const auto& piece : Gear::allPieces(*chara("ako_01"))) names += nameOf(piece->Id()) + " ";
        return names;
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        World world;
        // At first she wears sword, rifle, shield and skates, under the numbers 1, 2, 5 and 6.
        World::load(World::property().with("units", list({unit("ako_01", 1, 2, 5, 6), unit("umi_01", 0, 0, 0, 0)})));
        const auto broom = UserStatus::Instance()->weaponList.getUnique(3, true);
        Gear::Outfits(*chara("ako_01")).put(*chara("ako_01"), Category::WeaponL, broom);
        EXPECT_EQ(worn(), "broom wand glove sock ");

        // Drops what is held in memory, so the former outfit can only come from what was stored.
        engine::Preferences::reload();
        World::load(World::property().with("units", c.units).with("weapons", c.weapons));
        // Loading alone doesn't bring the former outfit back. That happens only when she puts the
        // sword on.
        EXPECT_EQ(worn(), "broom wand glove sock ");
        const auto sword = UserStatus::Instance()->weaponList.getUnique(1, true);
        Gear::Outfits(*chara("ako_01")).put(*chara("ako_01"), Category::WeaponS, sword);
        EXPECT_EQ(worn(), c.after);
    }
}

TEST(Accessories, MakeRoomForAnother) {
    struct Case {
        const char *what, *worn, *next, *after;
        bool changes = true;
    };
    // The results fit a limit of 3. Beside hat and watch the cape, at 3, makes 5, then 4 without
    // the hat, and fits only when the watch is gone too. The belt makes 4 beside three others, so
    // the hat alone goes. The crown costs 4 by itself, and nothing is taken off for it.
    const Case cases[] = {
        {"there is room", "hat", "watch", "hat watch "},
        {"two at the same place", "hat watch", "ribbon", "watch ribbon "},
        {"the oldest go until it fits", "hat watch", "cape", "cape "},
        {"only the oldest goes", "hat ring watch", "belt", "ring watch belt "},
        {"dearer than all that one may wear", "hat watch", "crown", "hat watch ", false},
        {"one that nobody knows", "hat", "ghost", "hat ghost "},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        World world;
        // Pieces that share a bit of the mask are worn at the same place: ribbon, 3, covers the
        // hat's 1 but not the watch's 4. The ghost is missing on purpose; it takes neither place
        // nor cost.
        world.add("accessory_base", R"({"hat":{"regionMask":1,"cost":1},"ribbon":{"regionMask":3,"cost":1},
            "watch":{"regionMask":4,"cost":1},"cape":{"regionMask":8,"cost":3},"crown":{"regionMask":16,"cost":4},
            "ring":{"regionMask":32,"cost":1},"belt":{"regionMask":64,"cost":1}})");
        World::load(World::property());
        const auto her = chara("ako_01");
        her->removeAccessory({});
        std::istringstream worn(c.worn);
        // The order of the words is the order of wearing, which decides who is the oldest.
        for (std::string each; worn >> each;) her->addAccessory(id(each.c_str()));
        EXPECT_EQ(Common::UI::BtmCatHolder::Root::wearAccessory(*her, id(c.next)), c.changes);
        std::string after;
        // Compares the hashes with a fixed list of names, since the ghost is in no table where its
        // name could be looked up.
        for (const base::Hash each : her->AcsSlots())
            for (const char* name : {"hat", "ribbon", "watch", "cape", "crown", "ring", "belt", "ghost"})
                if (each == id(name)) after += std::string(name) + " ";
        EXPECT_EQ(after, c.after);
    }
}

TEST(Levels, CostWhatIsStillMissing) {
    // A plan whose level costs ten times its number, so that sums can be worked out by hand. The
    // other functions only fill in what the base asks for.
    struct Plan : LvUpUpgWindow::LvUpWin::TgtData {
        using TgtData::TgtData;
        int64_t ResAmount() const override { return 0; }
        int64_t ResLimit() const override { return 0; }
        int64_t getLvUpCost(int lv) const override { return lv * 10; }
        int SubmitIconIdx() const override { return 0; }
        Answer callWebAPI(int, int64_t) override { return {}; }
    };
    Player world;
    const Plan plan(chara("ako_01")); // level 5, with 12 towards the next
    // Leaving level 5 costs 50, of which 12 are there: 38. Up to level 8 it is 50 + 60 + 70 - 12 =
    // 168.
    EXPECT_EQ(plan.getTotalReqRes(6), 38);
    EXPECT_EQ(plan.getTotalReqRes(8), 168);
}

TEST(Levels, TellOfNewSkills) {
    struct Case {
        std::vector<int> now, before, fresh;
    };
    // A second copy of a known skill counts as new, 0 is left out, and a skill that has gone is
    // not reported.
    const Case cases[] = {{{1, 2}, {1}, {2}}, {{1, 1}, {1}, {1}}, {{1, 0}, {}, {1}}, {{1}, {1, 2}, {}}, {{}, {}, {}}};
    const auto ids = [](const std::vector<int>& numbers) {
        std::vector<base::Hash> all;
        for (const int number : numbers) all.emplace_back(uint32_t(number));
        return all;
    };
    for (const Case& c : cases)
        EXPECT_EQ(LvUpUpgWindow::LvUpResultWin::newSkills(ids(c.now), ids(c.before)), ids(c.fresh));
}
