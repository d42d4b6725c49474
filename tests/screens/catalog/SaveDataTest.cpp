/*
 * Saves the sort and filter settings of a window as text in the preferences and reads them back.
 * The constructor of SaveData restores into the settings it is given, so a test writes the
 * preferences first and then builds a new SaveData over fresh defaults. What was taken shows in
 * the current order and in the string that states() makes of the filter's buttons.
 */
#include "base/Value.h"
#include "engine/files/Preferences.h"
#include "screens/catalog/CatalogSortSetting.h"
#include <gtest/gtest.h>

using namespace Common::SortFilterWin;
using engine::Preferences::setText;

namespace {

using States = CategorySetting::States;

std::shared_ptr<SortSetting> byHpOrDef() {
    return std::make_shared<SortSetting>(std::vector{OrderBy::Hp, OrderBy::Def}, OrderBy::Hp, true);
}
// Offers the two highest rarities.
std::shared_ptr<FilterSetting> rare() {
    return std::make_shared<FilterSetting>(
        std::vector{CategorySetting::createRarity({std::nullopt, std::nullopt, false, false})});
}
std::string states(const FilterSetting& filter) { // selected, offered, or neither
    std::string all;
    for (const auto& param : filter.categorySetting.at(0).categoryParams)
        all += param.isSelected ? 's' : param.isOffered ? 'o' : '-';
    return all;
}

struct SortFilterSaveData : testing::Test {
    // The preferences outlive a single SaveData, so they are emptied before and after each test,
    // or texts of one test would be restored in the next.
    SortFilterSaveData() { engine::Preferences::eraseAll(); }
    ~SortFilterSaveData() override { engine::Preferences::eraseAll(); }
};

}

TEST_F(SortFilterSaveData, KeepsBothSettings) {
    SaveData data("Some", rare(), byHpOrDef());
    data.sortSetting->currentOrder = OrderBy::Def;
    data.sortSetting->currentIsAsc = false;
    data.filterSetting->categorySetting[0].categoryParams[2].isSelected = true;
    data.save();
    EXPECT_EQ(engine::Preferences::getText("SFW_S_Some"), "[[9,13],13,false]");
    // A category is saved as its number, its buttons and one flag for each button: the third of
    // four is selected, hence [false,false,true,false].
    EXPECT_EQ(engine::Preferences::getText("SFW_F_Some"), "[[1,[4,5,6,7],[false,false,true,false]]]");

    const SaveData again("Some", rare(), byHpOrDef());
    EXPECT_EQ(again.sortSetting->ToString(), "[Setting: currentOrder=Def, currentIsAsc=False]");
    EXPECT_EQ(states(*again.filterSetting), "--so");
    // Texts for "Some" are stored by now, yet without a filter to restore into none is created.
    EXPECT_FALSE(SaveData("Some", nullptr, nullptr).filterSetting);
}

TEST_F(SortFilterSaveData, TakesOnlyWhatFits) {
    struct Case {
        const char* what;
        int version;
        const char *sort, *filter;
        bool takesSort, takesFilter;
    };
    const char *sort = "[[9,13],13,false]", *filter = "[[1,[4,5,6,7],[false,false,true,false]]]";
    // The saved texts differ from the defaults, Def against Hp and "--so" against "--oo", so each
    // case tells whether a text was taken. Sort and filter are judged apart, and a bad one doesn't
    // spoil the other; only another version drops both. The category's own number isn't compared,
    // but its buttons and the number of categories and flags are.
    const Case cases[] = {
        {"all of it", 7, sort, filter, true, true},
        {"another version", 6, sort, filter, false, false},
        {"the list has got another order", 7, "[[9,13,5],13,false]", filter, false, true},
        {"an order that the list doesn't offer", 7, "[[9,13],99,false]", filter, false, true},
        {"the category has another number", 7, sort, "[[3,[4,5,6,7],[false,false,true,false]]]", true, true},
        {"it has other buttons", 7, sort, "[[1,[4,5,6,8],[false,false,true,false]]]", true, false},
        {"one more category", 7, sort, "[[1,[4,5,6,7],[false,false,true,false]],[0,[],[]]]", true, false},
        {"damaged", 7, "[[9,13],", "[[1,[4,5,6,7],[true]]]", false, false},
        {"of another shape", 7, "{\"a\":1}", "[7]", false, false},
        {"nothing", 7, "", "", false, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        engine::Preferences::setInt("SFW_FV_Some", c.version);
        setText("SFW_S_Some", c.sort);
        setText("SFW_F_Some", c.filter);
        const SaveData data("Some", rare(), byHpOrDef());
        EXPECT_EQ(data.sortSetting->currentOrder, c.takesSort ? OrderBy::Def : OrderBy::Hp);
        EXPECT_EQ(states(*data.filterSetting), c.takesFilter ? "--so" : "--oo");
    }
}
