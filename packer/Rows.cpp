/*
 * Checks that what a table's cells name is there in the tables it should come from. checkRows
 * gathers the known rows once and lets a Checker walk through them: columns are matched with the
 * rules by the end of their names, texts that look like message ids with the message tables, and
 * two more checks take a row as a whole, for released bullets and for the rarity of prizes. The
 * server's files are checked last, against the same rows. Each finding is thrown inside an attempt
 * of its own and names table, row and column.
 */
#include "packer/Rows.h"
#include "packer/KnownRows.h"
#include "packer/References.h"
#include "packer/ServerFiles.h"
#include "tables/MessageTableAccessor.h"
#include "tables/TableContent.h"

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// A column whose name ends so, in whichever table, names rows of these tables. "bundles" and "scripts" are files.
struct Rule {
    // The first letter is left off where it may be small or large: "atalogId" fits "catalogId" as
    // well as a longer name that ends in "CatalogId".
    std::vector<std::string> endings;
    std::vector<std::string> tables;
    bool isBeginning = false; // several rows have the name, each with a number behind it
};
const Rule rules[] = {
    {{"atalogId", "atalogIds", "materialIds", "remodelId"}, {"catalog", "skillPassive", "skillActive"}},
    {{"shotId", "shot"}, {"playerShotEvent", "enemyShotEvent"}, true},
    {{"otionId"}, {"mirel_state_list"}},
    {{"passiveSkills", "activeSkill"}, {"skillPassive", "skillActive"}},
    {{"ffectId"}, {"bundles", "playerBulletParameter", "enemyBulletParameter"}},
    {{"seIds", "SeIds"}, {"sound_effect"}},
    {{"ballisticsId"}, {"playerBallisticsParameter", "enemyBallisticsParameter"}},
    {{"questId"}, {"stages", "scripts"}},
};

class Checker {
public:
    // Notes the stars of the catalog's rows before any table is checked, for checkStars. A row
    // without "rare" gets no entry, so prizes that name it are not compared.
    Checker(const fs::path& content, const KnownRows& rows) : tables_(content / "tables"), rows_(rows) {
        for (const auto& [table, all] : rows.files())
            if (table == "catalog")
                for (auto [id, row] : all.asMap())
                    if (const Value* stars = row.find("rare")) stars_[id.string()] = stars->asInt64();
    }

    void checkTables() {
        for (const auto& [table, rows] : rows_.files())
            for (auto [id, row] : rows.asMap()) {
                if (!row.isMap()) continue;
                for (auto [column, cell] : row.asMap())
                    for (const std::string& name : textsOf(cell)) checkCell(table, id.string(), column.string(), name);
                checkStars(table, id.string(), row);
                checkReleased(table, id.string(), row);
            }
    }

private:
    // A single cell counts as a list of one. Numbers and empty texts are dropped, so a reference
    // that was left empty is not reported.
    static std::vector<std::string> textsOf(const Value& cell) {
        std::vector<std::string> texts;
        for (const Value& one :
             cell.isList() ? std::vector(cell.asList().begin(), cell.asList().end()) : std::vector{cell})
            if (one.isText() && !one.asText().empty()) texts.emplace_back(one.asText());
        return texts;
    }

    void checkCell(const std::string& table, const std::string& row, const std::string& column,
                   const std::string& name) {
        for (const Rule& rule : rules) {
            // A rule is passed over if the column ends otherwise, if none of its tables is known,
            // or if the name is found.
            if (std::ranges::none_of(rule.endings, [&](const std::string& end) { return column.ends_with(end); }) ||
                !rows_.hasAny(rule.tables) || rows_.has(rule.tables, name, rule.isBeginning))
                continue;
            attempt([&] {
                throw cellError(tables_, table, row, column, rows_.missing(rule.tables, name, rule.isBeginning));
            });
        }
        // A text that begins with a route's prefix and has no space is taken for a message id,
        // whatever its column is called. Sentences have spaces and are left alone.
        for (const auto& route : MessageTableAccessor::tableFileNames())
            if (name.starts_with(route.prefix) && name.find(' ') == name.npos && rows_.hasAny({route.tableName}) &&
                !rows_.has({route.tableName}, name))
                attempt([&] {
                    throw cellError(tables_, table, row, column,
                                    std::string(route.tableName) + " has no text \"" + name + "\"");
                });
    }

    // What a bullet releases: another one, or a whole shot.
    void checkReleased(const std::string& table, const std::string& id, const Value& row) {
        const Value *cell = row.find("eventBulletId"), *type = row.find("eventType");
        if (!cell || !cell->isText() || cell->asText().empty()) return;
        // With eventType 11 the name is looked up among the shots, as a beginning; with 9, or with
        // no type, among the bullets.
        const bool isShot = type && type->asDouble() >= 10 && type->asDouble() <= 12;
        const KnownRows::Tables tables = isShot ? KnownRows::Tables{"playerShotEvent", "enemyShotEvent"}
                                                : KnownRows::Tables{"playerBulletParameter", "enemyBulletParameter"};
        const std::string name(cell->asText());
        if (rows_.hasAny(tables) && !rows_.has(tables, name, isShot))
            attempt([&] { throw cellError(tables_, table, id, "eventBulletId", rows_.missing(tables, name, isShot)); });
    }

    // A prize is as rare as the page of odds says, and everywhere else.
    void checkStars(const std::string& table, const std::string& id, const Value& row) {
        constexpr int64_t byPickup = 10; // drawn by a weight of its own
        const Value *good = row.find("catalogId"), *rarity = row.find("rarity");
        const auto stars = good && rarity ? stars_.find(good->asText()) : stars_.end();
        // Rarity 3 for something with 4 stars is refused. Rarity 10 passes whatever the stars, and
        // so does a row that lacks a column or names something without known stars.
        if (stars == stars_.end() || rarity->asInt64() == byPickup || rarity->asInt64() == stars->second) return;
        attempt([&] {
            throw cellError(tables_, table, id, "rarity",
                            "\"" + stars->first + "\" has " + std::to_string(stars->second) + " stars in the catalog");
        });
    }

    const fs::path tables_;
    // Borrowed, so the rows must outlive the checker, as they do in checkRows.
    const KnownRows& rows_;
    std::map<std::string, int64_t, std::less<>> stars_; // of what the catalog has
};

}

void checkRows(const fs::path& content, const std::set<std::string>& bundles) {
    const KnownRows rows(content, bundles);
    Checker(content, rows).checkTables();
    checkServerFiles(content, rows);
}

}
