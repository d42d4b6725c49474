#pragma once
#include "avatar/AvatarController.h"
#include "packer/Assets.h"

namespace packer {

// What the tables say about motions: which of them go on for ever, and which shapes a face has.
void readMotionTables(const std::filesystem::path& tables);

// The controller that all bodies share, with the clips of its folder in place of its own.
Asset bodyController(std::vector<Asset>& folder);

}
