#pragma once
#include "packer/Assets.h"

namespace packer {

// What belongs together in several files: sounds with their archives, steps with blades and legs, places of shots with
// models.
void checkReferences(const std::filesystem::path& content);

// About a cell of a table, in whichever file that row stands.
ContentError cellError(const std::filesystem::path& tables, const std::string& table, const std::string& row,
                       const std::string& column, const std::string& what);

}
