#pragma once
#include "server/GameApi.h"
#include <set>

// Episodes of the characters.
namespace server {

std::set<std::string> openEpisodes(const Call& call); // the ids of those that the player can read
base::Value unreadEpisodes(const Call& call);         // how many each actress has, for home's button

}
