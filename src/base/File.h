#pragma once
#include <optional>
#include <string>

namespace base {

// All that a file holds; nothing where it can't be read.
std::optional<std::string> readFile(const std::string& path);

}
