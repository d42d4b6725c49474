#pragma once
#include <filesystem>

namespace packer {

// The pages on which players read what gachas, festas and battles give: they always tell what the tables and
// content/server/ say.
void writeRewardPages(const std::filesystem::path& content, const std::filesystem::path& world);

}
