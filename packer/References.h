#pragma once
#include "packer/Assets.h"
#include <set>

namespace packer {

// What tables name has to be packed: the game would ask for it without end, and a page or a battle would wait for it.
void checkReferences(const std::filesystem::path& content, const std::set<std::string>& bundles);

// About a cell of a table, in whichever file that row stands.
ContentError cellError(const std::filesystem::path& tables, const std::string& table, const std::string& row,
                       const std::string& column, const std::string& what);

}
