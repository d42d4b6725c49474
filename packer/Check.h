#pragma once
#include <filesystem>
#include <vector>

namespace packer {

// Makes every written template and scene once, as the game will, so that what doesn't fit its components is told now.
void checkTemplates(const std::filesystem::path& content, const std::vector<std::filesystem::path>& bundles);

// The tables that the client has before any download, and what a new account owns.
void checkPackagedTables(const std::filesystem::path& content);
void checkNewcomer(const std::filesystem::path& content);

}
