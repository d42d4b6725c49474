#pragma once
#include "packer/checks/KnownRows.h"

namespace packer {

// What cells of tables, and the files of content/server/, name by rule: things of the catalog, shots, skills, motions,
// texts, stages, times. A wrong one would be met by the player, far from its cause.
void checkRows(const std::filesystem::path& content, const KnownRows& rows);

}
