#pragma once
#include "packer/checks/KnownRows.h"

namespace packer {

// What only the local server reads, content/server/: a mistake there would end an answer while somebody plays.
void checkServerFiles(const std::filesystem::path& content, const KnownRows& rows);

// Whether the server knows a file of this name there.
bool isServerFile(const std::string& name);

}
