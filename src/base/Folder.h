#pragma once
#include <filesystem>
#include <vector>

// What people write into folders, by name, without what their editors leave there for a while: names that begin with
// "." or end in "~", "#" or ".orig". A folder that isn't there has nothing in it.
namespace base {

std::vector<std::filesystem::path> entriesIn(const std::filesystem::path& folder);
std::vector<std::filesystem::path> foldersIn(const std::filesystem::path& folder);
std::vector<std::filesystem::path> filesBelow(const std::filesystem::path& folder); // also those of its folders

}
