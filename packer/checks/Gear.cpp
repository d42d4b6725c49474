// Gear that is no gain: nobody would learn it before a player has it.
#include "base/Folder.h"
#include "packer/Assets.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"
#include <regex>
#include <sstream>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// The end of the message in both searches, through the tables and through the server's files; the
// quoted name goes before it.
constexpr const char* common = "everybody has this piece, and a second one can't be worn or sold";

// A cell that is missing or isn't a boolean counts as false, so a text "true" doesn't make a piece
// a default one.
bool isDefault(const Value& row) {
    const Value* cell = row.find("isDefault");
    return cell && cell->isBool() && cell->asBool();
}

// Where the files of the server give something, it is a "catalog_id", or the first of a pair such as ["gold", 3000].
void checkGifts(const fs::path& file, const std::set<std::string>& pieces) {
    // Group 1 is the name, whichever side matched: "gold" in ["gold", 3000] as well as in
    // "catalog_id": "gold".
    static const std::regex gift(R"re((?:"catalog_id"\s*:|\[)\s*"(\w+)")re");
    // Read as text and not as JSON, so that the number of the line is at hand for the error.
    std::istringstream text(textIn(file));
    int number = 0;
    for (std::string line; std::getline(text, line);) {
        ++number;
        for (std::sregex_iterator at(line.begin(), line.end(), gift), end; at != end; ++at)
            if (const std::string name = (*at)[1]; pieces.contains(name))
                attempt([&] { throw ContentError(file, "\"" + name + "\": " + common, number); });
    }
}

}

// A button without a picture of its own shows the skill of the girl before.
static void checkButtons(const KnownRows& rows) {
    const std::string skills = "skillActive";
    std::set<std::string> played;
    for (const char* table : {"weapon_base", "equipment_base"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) played.insert(textOf(row, "activeSkill"));
    for (auto [id, row] : rows.rowsOf("chara_base").asMap())
        for (const Value& skill : listOf(row, "spSkillIds")) played.emplace(skill.asText());
    // A set, since several pieces and girls can share a skill. One without a row in skillActive is
    // passed over here.
    for (const std::string& skill : played)
        if (const Value* row = rows.rowsOf(skills).find(skill))
            for (const char* column : {"name", "buttonIcon"})
                if (textOf(*row, column).empty())
                    rows.refuse(skills, skill, column, "is missing, and the skill stands on a button");
}

// The laboratory shows three ways.
static void checkRecipes(const KnownRows& rows) {
    constexpr int most = 3;
    for (const char* table : {"weapon_recipe", "equipment_recipe"}) {
        // Counted in the order of the rows, and before comparing: the third row for a piece makes
        // 3 and passes, the fourth makes 4 and is refused.
        std::map<std::string, int> ways;
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (const std::string piece = textOf(row, "catalogId"); ++ways[piece] > most)
                rows.refuse(table, id.string(), "catalogId",
                            "three recipes for \"" + piece + "\" stand above, and no more are offered");
    }
}

void checkGear(const fs::path& content, const KnownRows& rows) {
    checkButtons(rows);
    checkRecipes(rows);
    for (auto [id, row] : rows.rowsOf("memoca").asMap())
        if (textOf(row, "passiveSkillId").empty())
            rows.refuse("memoca", id.string(), "passiveSkillId", "is missing, and without it the card does nothing");
    // Has to hold the pieces of both tables before the tables and the server's files are searched
    // for them below.
    std::set<std::string> pieces;
    for (const char* table : {"weapon_base", "equipment_base"})
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (!row.isMap()) {
                continue; // told elsewhere
            } else if (isDefault(row)) {
                pieces.insert(id.string());
            } else if (!row.contains("materialExp") && !row.empty()) {
                // A refusal shows the line of a cell, and the missing one has no line. So the
                // first cell of the row is named, which is why an empty row is left out above.
                const auto [column, cell] = *row.asMap().begin();
                rows.refuse(table, id.string(), column.string(),
                            "the row needs \"materialExp\", or others learn nothing from this piece");
            }
    for (const KnownRows::File& file : rows.files())
        for (auto [id, row] : file.rows.asMap()) {
            if (!row.isMap()) continue;
            // Without its first letter the ending fits "catalogId" as well as
            // "firstRewardCatalogIds". A single cell is seen as a span of one, so it takes the
            // same path as a list.
            for (auto [column, cell] : row.asMap())
                if (column.string().ends_with("atalogId") || column.string().ends_with("atalogIds"))
                    for (const Value& good : cell.isList() ? cell.asList() : std::span<const Value>(&cell, 1))
                        if (good.isText() && pieces.contains(std::string(good.asText())))
                            rows.refuse(file.table, id.string(), column.string(),
                                        "\"" + std::string(good.asText()) + "\": " + common);
        }
    for (const fs::path& file : base::entriesIn(content / "server")) checkGifts(file, pieces);
}

}
