#pragma once
#include <filesystem>

namespace packer {

// The pages on which players read what a gacha gives and how often, so that they always tell what the tables say.
void writeGachaPages(const std::filesystem::path& content, const std::filesystem::path& world);

}
