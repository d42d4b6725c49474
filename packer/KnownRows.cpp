/*
 * Reads the row names of a content folder once, in the constructor, into a sorted set for each
 * table, and answers later questions from these sets without going back to the disk. `has` and
 * `hasAny` take a list of tables and are content with a match in one of them. `missing` words the
 * complaint for a name that isn't there and gathers the names to suggest from the same tables. The
 * parsed rows are kept beside the names for whoever asks for `files()`.
 */
#include "packer/KnownRows.h"
#include "base/Json.h"
#include "base/Nearest.h"
#include "packer/Assets.h"
#include <algorithm>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

KnownRows::KnownRows(const fs::path& content, const std::set<std::string>& bundles) {
    names_["bundles"].insert(bundles.begin(), bundles.end());
    Names &scripts = names_["scripts"], &stages = names_["stages"], &sections = names_["sections"],
          &chapters = names_["chapters"];
    // Walking a folder that doesn't exist throws, so this one, which may be absent, is asked for
    // first. `tables` has to be there.
    if (exists(content / "bundles/scriptAssets"))
        for (const auto& entry : fs::recursive_directory_iterator(content / "bundles/scriptAssets"))
            if (entry.path().extension() == ".txt") scripts.insert(entry.path().stem());
    for (const auto& entry : fs::recursive_directory_iterator(content / "tables")) {
        const std::string table = entry.path().stem();
        if (entry.path().extension() != ".json") continue;
        Value rows;
        try {
            // Only what stands below the key that equals the file's own name counts as its rows.
            const Value all = base::readJson(textIn(entry.path()));
            if (const Value* own = all.find(table); own && own->isMap()) rows = *own;
        } catch (const std::runtime_error&) { // told by who packs it
        }
        // A file that can't be read or has no map of its own is left out of both the names and the
        // files.
        if (!rows.isMap()) continue;
        for (auto [id, row] : rows.asMap()) {
            names_[table].insert(id.string());
            // A row of "stage_data_x" is thus found in "stage_data_x" and in "stages".
            if (table.starts_with("stage_data_")) stages.insert(id.string());
            if (table.ends_with("quest_section")) sections.insert(id.string());
            if (table.ends_with("quest_chapter")) chapters.insert(id.string());
        }
        files_.emplace_back(table, std::move(rows));
    }
}

bool KnownRows::has(const Tables& tables, const std::string& name, bool isBeginning) const {
    return std::ranges::any_of(tables, [&](const std::string& table) {
        const auto rows = names_.find(table);
        if (rows == names_.end()) return false;
        if (!isBeginning) return rows->second.contains(name);
        // The set is sorted: if the first name from "pshot_rifle_" on doesn't begin so, no other
        // does. What follows the underscore isn't looked at.
        const auto next = rows->second.lower_bound(name + "_");
        return next != rows->second.end() && next->starts_with(name + "_");
    });
}

bool KnownRows::hasAny(const Tables& tables) const {
    return std::ranges::any_of(tables, [&](const std::string& table) {
        const auto rows = names_.find(table);
        return rows != names_.end() && !rows->second.empty();
    });
}

// "pshot_rifle" of "pshot_rifle_1_2".
static std::string_view beginningOf(std::string_view row) {
    // Takes one number off in each round: "pshot_rifle_1_2", "pshot_rifle_1", "pshot_rifle".
    // "rifle2" stays whole, as no underscore stands before its number.
    for (size_t at; (at = row.find_last_not_of("0123456789")) + 1 < row.size() && row[at] == '_';)
        row = row.substr(0, at);
    return row;
}

std::string KnownRows::missing(const Tables& tables, const std::string& name, bool isBeginning) const {
    std::string text = "there is no \"" + name + (isBeginning ? "_…" : "") + "\" in ";
    std::vector<std::string_view> known;
    for (const std::string& table : tables) {
        text += (&table == tables.data() ? "" : " or ") + table;
        if (const auto rows = names_.find(table); rows != names_.end())
            for (const std::string& row : rows->second) known.push_back(isBeginning ? beginningOf(row) : row);
    }
    // "a_1" and "a_2" both became "a" and are neighbours, because their set is sorted; one of them
    // stays.
    known.erase(std::unique(known.begin(), known.end()), known.end());
    return text + base::nearestNames(name, known);
}

}
