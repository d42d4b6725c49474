/*
 * Checks the sums and orders behind the pages that level up, take apart and sell weapons. Workshop
 * fills the user world with small round prices, and sword() and piece() make elements on top of
 * it, so a Workshop has to be alive before either is called. The expected values follow from those
 * prices and are worked out by hand.
 */
#include "screens/laboratory/FinalWin.h"
#include "screens/laboratory/Inheritance.h"
#include "screens/laboratory/MainPage.h"
#include "screens/laboratory/RemodelWin.h"
#include "screens/laboratory/Sale.h"
#include "tests/tools/TestParameters.h"
#include "tests/user/World.h"
#include "user/Arma.h"
#include <gtest/gtest.h>

using namespace Pages::Frame::Laboratory::SubPages;

namespace {

struct Workshop : World {
    Workshop() {
        // All four rarities get the same prices, so results don't hang on the sword's rarity.
        // Prices stop at level 3, because 4 is the highest level and leads nowhere.
        for (const char* rarity : {"1", "2", "3", "4"})
            add("weapon_cost_rarity_" + std::string(rarity), R"({"1":{"cost":100},"2":{"cost":200},"3":{"cost":301}})");
        add("weapon_base", R"({"sword":{"id":"sword","category":1,"gradeupType":1,"maxLv":4,"enhanceCostScale":1,
            "armaSeriesId":@arma_series_000}})");
        add("defines", R"({"materialExpRate":{"value":1},"charaArmaMaxLevel":{"value":4},
            "gachaEndOfSsn":{"value":"2030/01/01"},"aprilFoolEventStart":{"value":"2030/04/01"},
            "aprilFoolEventEnd":{"value":"2030/04/02"},"battleScoreReasonFastBreak":{"value":[]},
            "analyzeBulkBonus":{"value":[]},"actressPointScalesByRarity":{"value":[]},
            "tutorialGachaLotCountByRarity":{"value":[]}})");
    }
};

ElemPtr sword(int level, int64_t exp, int quality = 0) {
    return std::make_shared<ElemInfo>(std::make_shared<UserData::Wep>(id("sword"), level, 0, exp, UserData::IdList(),
                                                                      quality, UserData::IdList(), 1, false));
}

ElemPtr piece(float priority, int quality) {
    const ElemPtr made = sword(1, 0, quality);
    made->sortPriority = priority;
    return made;
}

}

TEST(Laboratory, GivesBackWhatLevelsHaveCost) {
    const Workshop workshop;
    EXPECT_EQ(GivingPage::worthOf(*sword(1, 0)), 0);
    EXPECT_EQ(GivingPage::worthOf(*sword(1, 40)), 40);
    // Levels 1 and 2 have cost 100 and 200, and the 40 gathered since are added: 340.
    EXPECT_EQ(GivingPage::worthOf(*sword(3, 40)), 340);
}

TEST(Laboratory, KnowsWhereExperienceLeads) {
    const Workshop workshop;
    struct Case {
        int level, exp;
        float more;
        int reached;
        float left;
    };
    // Experience the sword already has counts too: 30 and 70 more make the 100 for level 2. From
    // nothing, 350 pays 100 and 200, reaches level 3 and leaves 50.
    const Case cases[] = {{1, 0, 99, 1, 99}, {1, 0, 100, 2, 0}, {1, 30, 70, 2, 0}, {1, 0, 350, 3, 50}};
    for (const Case& c : cases) {
        const auto at = Inheritance::Main::reach(*sword(c.level, c.exp), c.more);
        EXPECT_EQ(at.lv, c.reached) << c.more;
        EXPECT_EQ(at.exp, c.left) << c.more;
    }
    EXPECT_EQ(Inheritance::Main::reach(*sword(4, 0), 1e6f).next, 0); // the last one
}

TEST(Laboratory, ChoosesTheLowestFirst) {
    const Workshop workshop;
    std::vector<ElemPtr> pieces{piece(2, 5), piece(1.9f, 3), piece(1.2f, 3), piece(0, 9)};
    // The copy holds the same pointers, so the comparisons below tell the two pieces of quality 3
    // apart.
    const std::vector<ElemPtr> before = pieces;
    Sale::Main::sortBy(pieces, Sale::AutoType::Quality);
    EXPECT_EQ(pieces, (std::vector{before[1], before[2], before[0], before[3]})); // less than 1 apart: as they were
    Sale::Main::sortBy(pieces, Sale::AutoType::Long);
    // This sort starts from the order the last one left. 0 goes to the front, while 1.9, 1.2 and 2
    // keep their places, although 1.2 is the smallest of them.
    EXPECT_EQ(pieces, (std::vector{before[3], before[1], before[2], before[0]}));
}

TEST(Laboratory, NamesWhatWillBeGone) {
    const Workshop workshop;
    const auto named = [](const char* name, uint8_t rarity) {
        const ElemPtr made = sword(1, 0);
        made->name = name;
        made->rarity = rarity;
        return made;
    };
    const std::vector<ElemPtr> pieces{named("a", 1), named("b", 4), named("c", 1)};
    setTestMessage("P_LAB_MSG_GEAR_FORMAT", "{0}: {1}");
    // Higher rarities come first, and the heading stands once before the names that share it.
    EXPECT_EQ(FinalWin::namesOf(pieces, 1), "P_LAB_MSG_RARITY4: b\nP_LAB_MSG_RARITY1: a\nc\n");
    // The second argument is the lowest rarity to be named, so 3 leaves out a and c.
    EXPECT_EQ(FinalWin::namesOf(pieces, 3), "P_LAB_MSG_RARITY4: b\n");
    EXPECT_EQ(FinalWin::namesOf({}, 1), "");
}

TEST(Laboratory, SellsRoomInSteps) {
    using Pages::Frame::ArmamentTop::SubPages::ArmamentList::OverCapacity::Body;
    // The difference of 100 holds three whole steps of 30, and the rest is dropped. A negative
    // difference or a step of 0 gives 0.
    EXPECT_EQ(Body::stepsTo(400, 300, 30), 3);
    EXPECT_EQ(Body::stepsTo(400, 500, 30), 0);
    EXPECT_EQ(Body::stepsTo(400, 300, 0), 0);
}
