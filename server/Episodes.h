#pragma once
#include "server/GameApi.h"
#include <set>

namespace server {

// The episodes of the characters that the player can read, by their ids.
std::set<std::string> openEpisodes(const Call& call);

}
