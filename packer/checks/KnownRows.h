#pragma once
#include "base/Value.h"
#include "tables/TableColumns.h"
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace packer {

// The names of all rows of all tables, and as tables of their own "bundles", "templates", "scripts", "voices",
// "archives" of music, "status pictures", the pictures of "packaged" and of each bundle that is always open, the tables
// of "Ctalk_Condition", and of all kinds of quests "stages", "sections" and "chapters". Each file is read once: who has
// many tables packs them often.
class KnownRows {
public:
    using Tables = std::vector<std::string>;
    using Names = TableColumns::Names;
    using Columns = std::map<std::string, Names, std::less<>>; // those that name something
    struct File {
        std::filesystem::path path;
        std::string table;
        base::Value rows;
        const Columns* columns;

        Names namedBy(std::string_view column) const {
            const auto known = columns->find(column);
            return known == columns->end() ? Names::Nothing : known->second;
        }
    };

    KnownRows(const std::filesystem::path& content, const std::set<std::string>& bundles);

    // `isBeginning`: several rows have the name, each with a number behind it.
    bool has(const Tables& tables, const std::string& name, bool isBeginning = false) const;
    bool hasAny(const Tables& tables) const; // a world for tests has some tables only
    // "there is no "x" in catalog; did you mean "y"?"
    std::string missing(const Tables& tables, const std::string& name, bool isBeginning = false) const;

    const std::vector<File>& files() const { return files_; }
    const base::Value& rowsOf(const std::string& table) const; // of all its files; an empty map where it has none

    // Refuses a cell, with the line where it stands.
    void refuse(const std::string& table, const std::string& row, const std::string& column,
                const std::string& what) const;

private:
    using Texts = std::set<std::string, std::less<>>;

    void addFiles(const std::filesystem::path& content, const std::set<std::string>& bundles);

    std::vector<File> files_;
    std::map<std::string, base::Value, std::less<>> rows_;
    std::map<std::string, Texts, std::less<>> names_;
    std::map<std::string, Columns> columns_; // by table, or by the folder of its kind
};

}
