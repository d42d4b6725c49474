#pragma once
#include <filesystem>

namespace packer {

// What the model viewer reads of the tables, as comma-separated values in WORLD/sheet/csv: names that no player sees.
void writeViewerSheets(const std::filesystem::path& content, const std::filesystem::path& world);

}
