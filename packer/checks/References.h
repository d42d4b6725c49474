#pragma once
#include "packer/checks/KnownRows.h"

namespace packer {

// What belongs together in several files: sounds with their archives, steps with blades and legs, places of shots with
// models.
void checkReferences(const std::filesystem::path& content, const KnownRows& rows);

}
