#pragma once
#include <filesystem>
#include <vector>

namespace packer {

// Makes every written template and scene once, as the game will, so that what doesn't fit its components is told now.
void checkTemplates(const std::filesystem::path& content, const std::vector<std::filesystem::path>& bundles);

}
