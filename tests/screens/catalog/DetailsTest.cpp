/*
 * Checks the parts of the detail windows: birthdays, places for accessories, fading lines and the
 * list of passive skills. The list is filled as in the game, then its rows are walked in order and
 * written as one line of text, so that order, locks and the end of the frame are compared
 * together.
 */
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/CharaSpec.h"
#include "screens/catalog/detail/PassiveBlock.h"
#include "screens/catalog/detail/ResumeWin.h"
#include "screens/catalog/detail/SkillParts.h"
#include "screens/catalog/select/SelectHolder.h"
#include "tests/FieldOf.h"
#include "tests/engine/Page.h"
#include "tests/user/World.h"
#include "user/Chara.h"
#include <set>

using namespace Common;

TEST(Details, SplitBirthdays) {
    // The second argument is a set of separators, not one text: either sign in "月日" parts the
    // date. Without a separator the whole text is the first part.
    const auto split = CharaDetailWin::Resume::Body::splitBirthday;
    using Parts = std::pair<std::string, std::string>;
    EXPECT_EQ(split("4/12", "/"), Parts("4", "12"));
    EXPECT_EQ(split("4月12日", "月日"), Parts("4", "12"));
    EXPECT_EQ(split("spring", "/"), Parts("spring", ""));
    EXPECT_EQ(split("", "/"), Parts("", ""));
}

TEST(Details, HaveAPlaceForEachAccessory) {
    // Counts below 0 give no places and those above 16 give 16. The set beneath proves that no two
    // accessories share a place.
    for (int count = -1; count <= 20; count++) {
        const std::vector<int> places = DetailWin::CharaSpec::placesOf(count);
        EXPECT_EQ(int(places.size()), std::clamp(count, 0, 16));
        EXPECT_EQ(std::set(places.begin(), places.end()).size(), places.size()) << count;
    }
    EXPECT_EQ(DetailWin::CharaSpec::linesOf(2), 1);
    // Nine still fit on two lines, and the tenth opens a third.
    EXPECT_EQ(DetailWin::CharaSpec::linesOf(9), 2);
    EXPECT_EQ(DetailWin::CharaSpec::linesOf(10), 3);
}

TEST(Details, FadeTheLinesOfFestas) {
    const auto alpha = SelectCatWin::Holder::FestaAdvLine::alphaAt;
    // The light rises from 0 to 1 in 0.7 seconds and is gone again at 1.4, when it begins anew.
    EXPECT_FLOAT_EQ(alpha(0), 0);
    EXPECT_FLOAT_EQ(alpha(0.7), 1);
    EXPECT_NEAR(alpha(1.3999), 0, 0.01);
    // At 1.4 million seconds a float moves in steps of 0.125, too coarse for a round of 1.4, so
    // the time must stay a double.
    EXPECT_NEAR(alpha(1e6 * 1.4 + 0.7), 1, 0.01); // a long evening
}

namespace {

struct SkillList : Page {
    ::World tables;
    engine::Ref<DetailWin::ScrollHolder::Elem> row;

    void SetUp() override {
        Page::SetUp();
        ::World::load(::World::property());
        // Two kinds of World meet here: ::World loads the tables and the player's property,
        // engine::World has the objects. The row is made as a template while `making` lives.
        engine::World::MakingTemplates making;
        row = engine::Object::createRect("Row")->add<DetailWin::ScrollHolder::Elem>();
    }
    void TearDown() override {
        engine::destroyNow(row->object());
        Page::TearDown();
    }
    // Fills a new list and names its rows in order. A locked skill shows the level that opens it,
    // and a dot marks a row that says it is the last.
    std::string shown(const UserData::Chara& her, const DetailWin::MasterSkills& masters) {
        using DetailWin::ScrollHolder::Type;
        auto* list = make<DetailWin::ScrollHolder::ScrollHolder>("List", {0, 0, 700, 900});
        fieldOf<engine::Ref<DetailWin::ScrollHolder::Elem>>(*list, "elementTmpl_") = row;
        list->setup(nullptr, DetailWin::ScrollHolder::ScrollHolder::Mode::Skill);
        DetailWin::addPassiveSkills(*list, her, masters);
        std::string all;
        for (auto* each = list->firstElemData(); each; each = each->NextElem()) {
            const auto info = list->infoOf(each);
            switch (info->type) {
            case Type::PassiveLabel: all += "title "; break;
            case Type::LongWeaponMiniSkillHeader: all += "long: "; break;
            case Type::ShortWeaponMiniSkillHeader: all += "short: "; break;
            case Type::PassiveSkill: all += info->isLast ? "skill. " : "skill "; break;
            case Type::LockPassiveSkill: all += std::to_string(info->skillOpenLv) + (info->isLast ? ". " : " "); break;
            case Type::CustomInfoMini: all += info->isLast ? "card. " : "card "; break;
            default: break;
            }
        }
        return all;
    }
};

}

TEST_F(SkillList, EndsItsFrameWithTheLastOne) {
    const auto status = UserStatus::Instance();
    const auto her = *status->characterList.find(id("ako_01"));
    EXPECT_EQ(shown(*her, {}), "title skill long: skill card short: skill card. ");
    // Only haste, which opens at 20, appears as a lock; guard at level 1 doesn't.
    EXPECT_EQ(shown(*her, {{id("guard"), 1}, {id("haste"), 20}}),
              "title skill 20 long: skill card short: skill card. ");
    // Without her gear the rows of the weapons and the card go, so the end of the frame has to
    // move to her last skill or lock.
    Gear::wearAll(*her, {}, false);
    EXPECT_EQ(shown(*her, {{id("guard"), 1}, {id("haste"), 20}, {id("fly"), 50}}), "title skill 20 50. ");
    EXPECT_EQ(shown(*her, {}), "title skill. ");
}

TEST_F(SkillList, HasNothingForThoseWithoutSkills) {
    // The unit has no passive skills of its own, and its gear is taken off below because that
    // would add rows. Then even the title is missing, although a master skill is given.
    tables.load(::World::property().with("units", list({::World::unit("ako_01").with("passive_skills", list({}))})));
    const auto her = *UserStatus::Instance()->characterList.find(id("ako_01"));
    Gear::wearAll(*her, {}, false);
    EXPECT_EQ(shown(*her, {{id("guard"), 10}}), "");
}
