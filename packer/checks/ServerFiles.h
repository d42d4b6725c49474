#pragma once
#include "packer/checks/KnownRows.h"
#include <optional>

namespace packer {

// What only the local server reads, content/server/: a mistake there would end an answer while somebody plays.
void checkServerFiles(const std::filesystem::path& content, const KnownRows& rows);

// Whether the server knows a file of this name there.
bool isServerFile(const std::string& name);

// Seconds of a time that counts from a server's first day, "+7d"; none: it is no such time.
std::optional<int64_t> spanOf(std::string_view time);

}
