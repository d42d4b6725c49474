#pragma once
#include <filesystem>

namespace packer {

// The pages on which players read what gachas and the stalls of a festa give: they tell what the tables say.
void writeGachaPages(const std::filesystem::path& content, const std::filesystem::path& world);

}
