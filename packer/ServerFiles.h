#pragma once
#include "packer/KnownRows.h"

namespace packer {

// What only the local server reads, content/server/: a mistake there would end an answer while somebody plays.
void checkServerFiles(const std::filesystem::path& content, const KnownRows& rows);

}
