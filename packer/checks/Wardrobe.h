#pragma once
#include "packer/Assets.h"
#include <set>

namespace packer {

// What one can own and wear has a model, and the tables lead there from each screen.
void checkWardrobe(const std::filesystem::path& tables, const std::set<std::string>& bundles);

}
