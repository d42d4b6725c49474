/*
 * Runs the catalog's filters and sort orders over a small made-up stock. Shelf fills the master
 * tables and loads the player, entry() wraps a thing by its name as the catalog would hold it, and
 * namesOf() turns a result back into text for comparison. Because entry() looks into UserStatus, a
 * Shelf must exist before the first entry is made. The last test reads from the sort_scene table
 * which orders and filter buttons a window offers.
 */
#include "screens/catalog/CatalogSortList.h"
#include "screens/catalog/ElemInfo.h"
#include "tests/user/World.h"
#include "user/Chara.h"
#include <gtest/gtest.h>
#include <map>

using namespace Common::SortFilterWin;
using Common::CatalogHolder::ElemInfo;
using Category = CatalogTableAccessor::Category;
using Entries = std::vector<std::shared_ptr<ElemInfo>>;

namespace {

// The player has a sword that can evolve, a favourite rifle, the broom of the other series, a shield, and two
// characters.
struct Shelf : World {
    Shelf() {
        const auto row = [](const char* name, int type, int rarity, double priority) {
            return "\"" + std::string(name) + "\":{\"type\":" + std::to_string(type) +
                   ",\"rare\":" + std::to_string(rarity) + ",\"sortPriority\":" + std::to_string(priority) + "}";
        };
        // Each of these rows begins with a comma, since they are appended to the catalog after its
        // last named row.
        std::string others;
        for (const auto& [type, names] : std::map<int, std::vector<const char*>>{{50, {"fist", "wand"}},
                                                                                 {55, {"sling", "orb"}},
                                                                                 {70, {"sleeve", "glove"}},
                                                                                 {75, {"boot", "sock"}},
                                                                                 {120, {"card"}},
                                                                                 {130, {"cake"}},
                                                                                 {190, {"iron"}}})
            for (const char* name : names) others += "," + row(name, type, 1, 0);
        // Builds {"1":{"targetGradeupType":1,"targetRarity":1},"2":... up to "5", each rarity
        // leading to itself. The first round opens the brace, the later ones put a comma, and the
        // closing brace is added where the text is used.
        std::string gradeups;
        for (const char* rarity : {"1", "2", "3", "4", "5"})
            gradeups += (gradeups.empty() ? "{\"" : ",\"") + std::string(rarity) +
                        R"(":{"targetGradeupType":1,"targetRarity":)" + rarity + "}";
        add("weapon_gradeup", gradeups + "}");
        add("equipment_gradeup", gradeups + "}");
        add("attack_attribute", R"({"a":{"arrayIndex":1}})");
        add("skillPassive", R"({"a":{"checkTiming":2}})");
        add("skillDetail", R"({"a":{"type":1}})");
        add("memoca", R"({"card":{"passiveSkillId":"none"}})");
        // The priorities are chosen for the sort test: rifle 20.2 and broom 20.9, like ako_01 5
        // and umi_01 5.5, lie less than 1 apart, while sword 30 and shield 10 stand clear of the
        // others.
        add("catalog", "{" + row("sword", 50, 1, 30) + "," + row("rifle", 55, 2, 20.2) + "," +
                           row("broom", 55, 3, 20.9) + "," + row("shield", 70, 5, 10) + "," + row("ako_01", 30, 3, 5) +
                           "," + row("umi_01", 30, 1, 5.5) + "," + row("hero", 160, 1, 1) + "," +
                           row("saint", 160, 1, 2) + "," + row("uniform", 100, 1, 3) + "," + row("dress", 100, 1, 3) +
                           others + "}");
        // The sword's recipe asks for 2 iron, the amount on which the evolution test turns.
        add("weapon_recipe", R"({"blade":{"id":"blade","catalogId":@sword,"materialIds":[@iron],"materialAmounts":[2]},
            "stick":{"id":"","catalogId":@broom}})");
        add("equipment_recipe", R"({"none":{"id":"none"}})");
        add("title_base", R"({"hero":{"means":3},"saint":{"means":1}})");
        add("actress", R"({"ako":{"reading":"あこ"},"umi":{"reading":"うみ"}})");
        // The table refers to sort and filter kinds by the number of their hashed name, so the
        // names are hashed here and joined to a JSON list.
        const auto ids = [](std::initializer_list<const char*> names) {
            std::string all;
            for (const char* name : names) all += (all.empty() ? "" : ",") + std::to_string(id(name).value);
            return "[" + all + "]";
        };
        // SOME sets everything itself, LIKE takes what it lacks from SOME through baseId, PLAIN
        // has no filter, and BROKEN names a sort kind that isn't known.
        add("sort_scene",
            R"({"SOME":{"sortKind":)" + ids({"NAME", "EVOL"}) + R"(,"filterKind2":)" + ids({"RARE3", "RARE4"}) +
                R"(,"filterKind4":)" + ids({"FAN"}) + R"(},"LIKE":{"baseId":"SOME","filterKind4":)" + ids({"QUEST"}) +
                R"(},"PLAIN":{"sortKind":)" + ids({"LEVEL"}) + R"(},"BROKEN":{"sortKind":)" + ids({"SIZE"}) + "}}");
        // with() gives back the changed value, so each result is assigned or passed on. Nothing
        // reaches UserStatus before load().
        base::Value player = World::property();
        // entry() fetches these by the numbers 1, 2 and 3, and the shield by 5, so both places
        // have to change together.
        player = player.with(
            "weapons", list({weapon(1, "sword"), weapon(2, "rifle").with("is_favorite", true), weapon(3, "broom", 9)}));
        player = player.with("equipments", list({equipment(5, "shield")}));
        World::load(player.with("units", list({unit("ako_01", 1, 2), unit("umi_01")})));
    }
};

// Characters, equipment and weapons come from what the player owns, so level, favourite mark and
// the like are there to be judged. Other names, such as the titles, give an entry from the id
// alone. The result of find() is dereferenced unchecked: both characters have to be in the loaded
// player.
std::shared_ptr<ElemInfo> entry(const std::string& name) {
    const auto status = UserStatus::Instance();
    if (name == "ako_01" || name == "umi_01")
        return std::make_shared<ElemInfo>(*status->characterList.find(id(name.c_str())));
    if (name == "shield") return std::make_shared<ElemInfo>(status->equipmentList.getUnique(5, true));
    const int number = name == "sword" ? 1 : name == "rifle" ? 2 : name == "broom" ? 3 : 0;
    if (number) return std::make_shared<ElemInfo>(status->weaponList.getUnique(number, true));
    return std::make_shared<ElemInfo>(id(name.c_str()));
}

std::string namesOf(const Entries& entries) {
    std::string names;
    for (const auto& e : entries) {
        for (const char* name : {"sword", "rifle", "broom", "shield", "ako_01", "umi_01", "hero", "saint"})
            if (e->id == id(name)) names += std::string(name) + " ";
        // An entry without an id has no name to print and would go unnoticed, so it gets a dash.
        if (e->id == base::Hash()) names += "- ";
    }
    return names;
}

constexpr std::optional<bool> no, off = false, on = true; // not offered, offered, selected

}

TEST(CatalogFilter, ShowsWhatItShould) {
    struct Case {
        const char* what;
        std::vector<CategorySetting> categories;
        const char* shown;
    };
    // These four buttons don't all act alike. The first must be offered or nothing passes;
    // selected, it takes out favourites and also characters and titles. The second, selected,
    // leaves only what can evolve. The third and fourth each take out the weapons and equipment of
    // one side, so both together leave just characters and titles.
    const auto other = CategorySetting::createOther;
    const auto rarity = CategorySetting::createRarity;
    const auto element = CategorySetting::createAttrType;
    const auto title = CategorySetting::createTtlType;
    // An entry has to pass every category. For rarity it passes if its own button is offered and
    // not selected: {off, on, off, off} hides rifle, whose rarity is 2. shield has rarity 5, for
    // which there is no button, so it drops out as soon as rarity is asked. With rarity 1 and the
    // first title button, hero passes the first and fails the second, and only saint passes both.
    const Case cases[] = {
        {"no filter", {}, "sword rifle broom shield ako_01 umi_01 hero saint "},
        {"all rarities that there are", {rarity({off, off, off, off})}, "sword rifle broom ako_01 umi_01 hero saint "},
        {"the higher ones", {rarity({no, no, off, off})}, "broom ako_01 "},
        {"a selected one is hidden", {rarity({off, on, off, off})}, "sword broom ako_01 umi_01 hero saint "},
        {"all are selected", {rarity({on, on, on, on})}, ""},
        {"nothing asked", {other({off, off, off, off})}, "sword rifle broom shield ako_01 umi_01 hero saint "},
        {"no favourites", {other({on, no, no, no})}, "sword broom shield "},
        {"without the first button nothing shows", {other({no, off, no, no})}, ""},
        {"what can evolve", {other({off, on, no, no})}, "sword "},
        {"not the first series", {other({off, no, on, no})}, "broom ako_01 umi_01 hero saint "},
        {"not the others", {other({off, no, no, on})}, "sword rifle shield ako_01 umi_01 hero saint "},
        {"no series at all", {other({off, no, on, on})}, "ako_01 umi_01 hero saint "},
        {"weapons without an element pass no element filter", {element({off, no, no, no, no, no, no, no})}, ""},
        {"titles won by trust", {title({no, no, off, off, no})}, "hero "},
        {"two categories", {rarity({off, no, no, no}), title({off, no, no, no, no})}, "saint "},
        {"a category that there isn't", {{TypeCategory(7), {CategoryParam::Fav}, {off}}}, ""},
    };
    Shelf shelf;
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        const FilterSetting filter(c.categories);
        Entries shown;
        for (const char* name : {"sword", "rifle", "broom", "shield", "ako_01", "umi_01", "hero", "saint"})
            if (const auto e = entry(name); filter.filterCore(*e)) shown.push_back(e);
        EXPECT_EQ(namesOf(shown), c.shown);
    }
}

TEST(CatalogSort, PutsListsInOrder) {
    struct Case {
        const char* what;
        OrderBy order;
        std::vector<const char*> list;
        const char *ascending, *descending;
    };
    // Descending isn't just ascending read backwards, because ties keep the order of the list:
    // umi_01 and ako_01 stay in that order both ways, while shield changes ends. Several cases go
    // against the priorities to prove that the asked order decides: by level broom (20.9) comes
    // after sword (30), by weapon type sword comes before rifle (20.2), and by cost ako_01 (5)
    // comes after sword.
    const Case cases[] = {
        {"what has no id comes first", OrderBy::Default, {"sword", "", "shield"}, "- shield sword ", "- sword shield "},
        {"priorities less than 1 apart are equal",
         OrderBy::Default,
         {"broom", "rifle"},
         "rifle broom ",
         "broom rifle "},
        {"levels", OrderBy::Level, {"broom", "sword", "rifle"}, "rifle sword broom ", "broom sword rifle "},
        {"equipment has no strength",
         OrderBy::Atk,
         {"shield", "rifle", "sword"},
         "shield rifle sword ",
         "sword rifle shield "},
        {"short-range weapons first", OrderBy::WeaponType, {"rifle", "sword"}, "sword rifle ", "rifle sword "},
        {"others keep the usual order",
         OrderBy::WeaponType,
         {"umi_01", "shield", "ako_01"},
         "umi_01 ako_01 shield ",
         "shield umi_01 ako_01 "},
        {"readings", OrderBy::Name, {"umi_01", "ako_01"}, "ako_01 umi_01 ", "umi_01 ako_01 "},
        {"all that she wears", OrderBy::Cost, {"ako_01", "sword"}, "sword ako_01 ", "ako_01 sword "},
        {"titles that she lacks are the oldest", OrderBy::TimeGet, {"hero", "saint"}, "saint hero ", "hero saint "},
        {"below its last level nothing evolves", OrderBy::Evol, {"sword", "rifle"}, "rifle sword ", "sword rifle "},
    };
    Shelf shelf;
    // Only hero has a time at which it was won; saint is left out to stand for a title not yet
    // owned.
    UserStatus::Instance()->titleList = {UserData::Title(id("hero"), 5)};
    const SortList sortList;
    for (const Case& c : cases) {
        for (const bool isAsc : {true, false}) {
            SCOPED_TRACE(std::string(c.what) + (isAsc ? "" : ", turned"));
            Entries all, pushed;
            for (const char* name : c.list) all.push_back(entry(name));
            // One by one, each goes before the first that it beats.
            const auto compare = sortList.getSortFunc(c.order);
            // Only a result above 0 moves an entry forward, so on a tie the later one lands behind
            // the earlier.
            for (const auto& e : all)
                pushed.insert(std::ranges::find_if(pushed, [&](auto& there) { return compare(*e, *there, isAsc) > 0; }),
                              e);
            EXPECT_EQ(namesOf(pushed), isAsc ? c.ascending : c.descending);
            // sort() starts from the untouched list and must agree with the insertion above, ties
            // included.
            sortList.sort(all, SortSetting({c.order}, c.order, isAsc));
            EXPECT_EQ(namesOf(all), namesOf(pushed)) << "at once";
        }
    }
}

// Two weapons made by hand are compared twice, and only the amount of iron differs. With 2 the
// recipe is covered and sword goes first. With 1 neither is ready, and the usual ascending order
// puts rifle (20.2) before sword (30).
TEST(CatalogSort, EvolvesWhatIsReadyFirst) {
    Shelf shelf;
    UserStatus::Instance()->itemList.setAmount(id("iron"), 2);
    const auto sword =
        std::make_shared<UserData::Wep>(id("sword"), 50, 0, 0, UserData::IdList(), 0, UserData::IdList(), 9, false);
    const auto rifle =
        std::make_shared<UserData::Wep>(id("rifle"), 50, 0, 0, UserData::IdList(), 0, UserData::IdList(), 8, false);
    const ElemInfo a(sword), b(rifle);
    EXPECT_GT(SortList().getSortFunc(OrderBy::Evol)(a, b, true), 0);
    // The same two entries are used again, so the amount has to be looked up when comparing and
    // not be kept in the entry.
    UserStatus::Instance()->itemList.setAmount(id("iron"), 1);
    EXPECT_LT(SortList().getSortFunc(OrderBy::Evol)(a, b, true), 0);
}

TEST(CatalogSort, OffersWhatTheTableSays) {
    Shelf shelf;
    const SortList list;
    EXPECT_EQ(list.createSortSetting("SOME")->OrderByList(), (std::vector{OrderBy::Name, OrderBy::Evol}));
    // A new setting starts with the first order of its list, ascending.
    EXPECT_EQ(list.createSortSetting("SOME")->ToString(), "[Setting: currentOrder=Name, currentIsAsc=True]");
    EXPECT_EQ(list.createFilterSetting("PLAIN"), nullptr);
    const auto filtersOf = [&](const char* name) {
        std::string offered;
        // Not for a row without filters such as PLAIN: the setting would be null and is
        // dereferenced below.
        const auto filter = list.createFilterSetting(name);
        for (const auto& category : filter->categorySetting)
            for (const auto& param : category.categoryParams) offered += param.isOffered ? 'o' : '-';
        return offered;
    };
    // The first four signs are the rarities, the last five the kinds of title: RARE3 and RARE4
    // give "--oo", FAN gives "---o-".
    EXPECT_EQ(filtersOf("SOME"), "--oo---o-");
    EXPECT_EQ(filtersOf("LIKE"), "--ooo----") << "what a row doesn't set it has from another one";
    // LIKE has no sortKind of its own, so its orders have to be those of SOME.
    EXPECT_EQ(list.createSortSetting("LIKE")->OrderByList(), list.createSortSetting("SOME")->OrderByList());
    EXPECT_EQ(list.getOrderLabel(OrderBy::TimeGet), "SYSTEM_MSG_SORT_FLT_WIN_SORT_TIMEGET");
    // These two orders exist in the enum, but there is neither a label nor a comparison for them,
    // and asking must throw instead of giving a default.
    for (const OrderBy order : {OrderBy::MasterId, OrderBy::Fav}) {
        EXPECT_THROW(list.getOrderLabel(order), std::out_of_range);
        EXPECT_THROW(list.getSortFunc(order), std::out_of_range);
    }
    EXPECT_THROW(list.createSortSetting("BROKEN"), std::out_of_range);
    EXPECT_THROW(list.createSortSetting("NOBODY"), std::out_of_range);
}
