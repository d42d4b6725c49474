// What is offered to players, and couldn't be given.
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"
#include "tables/TableContent.h"
#include "tables/items/CatalogTableAccessor.h"
#include <regex>

namespace packer {

namespace fs = std::filesystem;
using base::Value;
using Category = CatalogTableAccessor::Category;

// Each thing has a row of its own in the table of its kind. Who wins a girl without one would lose the victory.
void checkCatalog(const fs::path& content, const KnownRows& rows) {
    // A kind in this list needs a row with the catalog's id in its table, and two kinds can share
    // one, as blades and guns do. A new kind has to be added here or to the others below, or its
    // rows are refused as no kind of thing.
    static const std::map<Category, const char*> tables{{Category::ExResource, "item_exchange_resource"},
                                                        {Category::UpgItem, "gradeup_item"},
                                                        {Category::Character, "chara_base"},
                                                        {Category::WeaponS, "weapon_base"},
                                                        {Category::WeaponL, "weapon_base"},
                                                        {Category::EquipA, "equipment_base"},
                                                        {Category::EquipL, "equipment_base"},
                                                        {Category::Costume, "costume_base"},
                                                        {Category::Accessory, "accessory_base"},
                                                        {Category::Memoca, "memoca"},
                                                        {Category::Present, "present"},
                                                        {Category::ExpPresent, "present"},
                                                        {Category::Cube, "analyze_cube"},
                                                        {Category::Title, "title_base"},
                                                        {Category::Consume, "item_consume"},
                                                        {Category::Event, "item_event"},
                                                        {Category::Material, "item_material"},
                                                        {Category::ExpTicket, "item_expiration"},
                                                        {Category::Ticket, "item_ticket"},
                                                        {Category::FestaPt, "festa_point"},
                                                        {Category::FestaRsc, "festa_resource"},
                                                        {Category::PromoTicket, "item_promo_ticket"},
                                                        {Category::ArbeitPrj, "arbeit_project"}};
    // Kinds without a table to look in: their rows pass without a row elsewhere.
    const std::set<Category> others{Category::Resource, Category::RecycleOpt, Category::UnlockItem, Category::SpSkill};
    for (auto [id, row] : rows.rowsOf("catalog").asMap()) {
        // The cell can hold a number that is no Category. It is then found in neither list and
        // refused below.
        const Category type{int32_t(wholeOf(row, "type"))};
        if (const auto table = tables.find(type); table != tables.end()) {
            if (!rows.has({table->second}, id.string()))
                rows.refuse("catalog", id.string(), "type", rows.missing({table->second}, id.string()));
        } else if (!others.contains(type)) {
            rows.refuse("catalog", id.string(), "type", std::to_string(int(type)) + " is no kind of thing");
        }
        const bool isBlade = type == Category::WeaponS;
        // Wrong when the two answers differ: a blade with "category" 2 gives false against true, a
        // gun with 1 gives true against false. A weapon without a row in weapon_base has been
        // refused above.
        if (const Value* weapon = rows.rowsOf("weapon_base").find(id.string());
            weapon && (isBlade || type == Category::WeaponL) && (wholeOf(*weapon, "category") == 1) != isBlade)
            rows.refuse("catalog", id.string(), "type", "is 50 for a blade, \"category\" 1, and 55 for a gun");
        // This compares the numbers of the enum, so whatever lies from Character to ExpPresent
        // needs stars, and moving a kind there changes what is asked of it. 1 and 4 pass, 0 and 5
        // are refused.
        if (const int64_t stars = wholeOf(row, "rare");
            type >= Category::Character && type <= Category::ExpPresent && (stars < 1 || stars > 4))
            rows.refuse("catalog", id.string(), "rare", "needs 1 to 4 stars: no list to choose from has others");
    }
    constexpr const char* ofEverybody[] = {"medal_001_01", "ticket_001_01", "ticket_010_01", "gold",
                                           "gem",          "energy",        "gacha_point"};
    constexpr const char* ofFrontiers[] = {"cube_001_01", "cube_002_01", "cube_003_01", "ticket_012_01"};
    // A row that is missing has no line to point at, so the error names the file alone.
    const auto need = [&](const char* id) {
        if (!rows.has({"catalog"}, id))
            attempt([&] {
                throw ContentError(content / "tables/catalog.json",
                                   "\"" + std::string(id) + "\" is missing: the server itself gives and takes it");
            });
    };
    for (const char* id : ofEverybody) need(id);
    // These are asked for only where the table "frontier" has rows, so a world without frontiers
    // can leave them out.
    if (!rows.rowsOf("frontier").empty())
        for (const char* id : ofFrontiers) need(id);
}

namespace {

// A price is a picture and a number.
class Prices {
public:
    explicit Prices(const KnownRows& rows) : rows_(rows) {}

    void checkTables() const {
        // All tables are walked through, whether they have a "costId" or not: a row without one
        // gives an empty name, which hasPicture lets pass.
        for (const KnownRows::File& file : rows_.files())
            for (auto [id, row] : file.rows.asMap())
                if (const std::string cost = textOf(row, "costId"); !hasPicture(cost))
                    rows_.refuse(file.table, id.string(), "costId", wanted(cost));
        // Here the costs are a list under "resource", which the search for "costId" above doesn't
        // see.
        for (auto [id, row] : rows_.rowsOf("item_exchange_group").asMap())
            for (const Value& cost : listOf(row, "resource"))
                if (const std::string name(cost.asText()); !hasPicture(name))
                    rows_.refuse("item_exchange_group", id.string(), "resource", wanted(name));
    }

    // `pattern` finds what something costs.
    void checkFile(const fs::path& file, const char* pattern) const {
        if (!exists(file)) return;
        // The text is searched as it stands, since a find gives its place, and the line can be
        // counted from that.
        const std::string text = textIn(file);
        const std::regex cost(pattern);
        // Group 1 of the pattern has to be the name. In a pattern without a group it would be
        // empty, and hasPicture would let all of them pass.
        for (std::sregex_iterator at(text.begin(), text.end(), cost), end; at != end; ++at)
            if (const std::string name = (*at)[1]; !hasPicture(name))
                attempt([&] {
                    throw ContentError(file, wanted(name),
                                       1 + int(std::count(text.begin(), text.begin() + at->position(1), '\n')));
                });
    }

private:
    // As ResourceIcon looks for it. What nobody knows is told elsewhere.
    bool hasPicture(const std::string& name) const {
        // These pass without a look for a picture: no name at all, the three names that need none
        // from a table, and a name that isn't in the catalog.
        if (name.empty() || name == "gold" || name == "gem" || name == "energy" || !rows_.has({"catalog"}, name))
            return true;
        // One table with a filled "resourceIcon" is enough. The kind in the catalog isn't asked
        // for, so the name is tried in one table after the other until one fits.
        return std::ranges::any_of(std::initializer_list<const char*>{"item_exchange_resource", "costume_base",
                                                                      "accessory_base", "present", "analyze_cube",
                                                                      "item_expiration", "item_ticket", "festa_point",
                                                                      "festa_resource"},
                                   [&](const char* table) {
                                       const Value* row = rows_.rowsOf(table).find(name);
                                       return row && !textOf(*row, "resourceIcon").empty();
                                   });
    }
    static std::string wanted(const std::string& name) {
        return "\"" + name +
               "\" has no \"resourceIcon\", so the price would be a bare number: take a thing that has "
               "one, such as those of item_exchange_resource";
    }

    // A reference and no copy, so the rows have to outlive the Prices; checkPrices keeps them no
    // longer than its own call.
    const KnownRows& rows_;
};

}

// Tables come first, then two files of the server. These name their costs under different keys, so
// each comes with a pattern of its own.
void checkPrices(const fs::path& content, const KnownRows& rows) {
    const Prices prices(rows);
    prices.checkTables();
    prices.checkFile(content / "server/exchange.json", R"re("material_id"\s*:\s*"(\w+)")re");
    prices.checkFile(content / "server/gacha.json", R"re("catalog_id"\s*:\s*"(\w+)")re"); // only costs have it there
}

// Nobody could draw from them, or their page would be closed.
void checkGachas(const fs::path& content, const KnownRows& rows) {
    // "prize" holds the name of another table. As rowsOf gives an empty map for a table that
    // doesn't exist, a wrong name is refused just like a table without rows.
    for (const char* table : {"gacha_group", "gacha_exchange"})
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (const std::string prizes = textOf(row, "prize"); rows.rowsOf(prizes).empty())
                rows.refuse(table, id.string(), "prize", "no table \"" + prizes + "\" has a prize for it");
    const fs::path file = content / "server/gacha.json";
    if (!exists(file)) return;
    // The file is read in two ways: the JSON below gives the headers, and the text gives the line
    // for the error.
    const std::string text = textIn(file);
    const Value all = jsonIn(file);
    for (const Value& header : listOf(all, "headers")) {
        // Searched for with its quotes, so that "a_1" isn't found inside "a_10".
        const std::string id = textOf(header, "gacha_group_id"), quoted = "\"" + id + "\"";
        // The machine is a table with the same name as the group, and one row in it is enough. An
        // id that isn't in gacha_group is passed over, so what is refused below is a known group
        // without prizes.
        if (!rows.has({"gacha_group"}, id) || !rows.rowsOf(id).empty()) continue;
        const auto place = text.begin() + ptrdiff_t(text.find(quoted));
        attempt([&] {
            throw ContentError(file,
                               "\"gacha_group_id\": " + quoted + " has no machine, a table of that name with a row",
                               1 + int(std::count(text.begin(), place, '\n')));
        });
    }
}

// Who begins one would get an error, or what is done would bring nothing, and nobody would say so.
void checkJobs(const fs::path& content, const KnownRows& rows) {
    const fs::path file = content / "server/arbeit.json";
    // Without the file an empty map is taken, in which neither block is found, so the check ends
    // at the return below. Both pointers lead into this value, which has to live as long as they
    // are used.
    const Value all = exists(file) ? jsonIn(file) : Value::map(), *rewards = all.find("rewards"),
                *projects = all.find("projects");
    if (!rewards || !rewards->isMap() || !projects || !projects->isMap()) return; // told elsewhere
    // Goes from the table to the file, so a project that stands only in the file isn't looked at.
    // An entry whose "tasks" are empty is refused just like no entry.
    for (auto [id, row] : rows.rowsOf("arbeit_project").asMap())
        if (const Value* own = projects->find(id.text()); !own || listOf(*own, "tasks").empty())
            rows.refuse("arbeit_project", id.string(), "id",
                        "the \"projects\" of server/arbeit.json have no task for it, and players couldn't begin it");
    // A task can end in three ways, and each needs a reward that the file knows. An empty cell is
    // looked up like any name, and the message then says that it is missing.
    for (auto [id, row] : rows.rowsOf("arbeit_task").asMap())
        for (const char* column : {"failureRewardId", "successRewardId", "greatSuccessRewardId"})
            if (const std::string reward = textOf(row, column); !rewards->contains(reward))
                rows.refuse("arbeit_task", id.string(), column,
                            reward.empty() ? "is missing"
                                           : "the \"rewards\" of server/arbeit.json have no \"" + reward + "\"");
}

}
