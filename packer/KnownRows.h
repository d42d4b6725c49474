#pragma once
#include "base/Value.h"
#include <filesystem>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace packer {

// The names of all rows of all tables, and as tables of their own "bundles", "scripts", and of all kinds of quests
// "stages", "sections" and "chapters". Each file is read once: who has many tables packs them often.
class KnownRows {
public:
    using Tables = std::vector<std::string>;

    KnownRows(const std::filesystem::path& content, const std::set<std::string>& bundles);

    // `isBeginning`: several rows have the name, each with a number behind it.
    bool has(const Tables& tables, const std::string& name, bool isBeginning = false) const;
    bool hasAny(const Tables& tables) const; // a world for tests has some tables only
    // "there is no "x" in catalog; did you mean "y"?"
    std::string missing(const Tables& tables, const std::string& name, bool isBeginning = false) const;

    const std::vector<std::pair<std::string, base::Value>>& files() const { return files_; } // by their tables

private:
    using Names = std::set<std::string, std::less<>>;

    std::vector<std::pair<std::string, base::Value>> files_;
    std::map<std::string, Names, std::less<>> names_;
};

}
