#pragma once
#include <filesystem>

namespace packer {

// What the local game server reads beside the assets: all tables as people wrote them, and content/server/.
void writeForGameServer(const std::filesystem::path& content, const std::filesystem::path& world);

}
