#pragma once
#include "server/GameApi.h"

namespace server {

// The world changes while people play. Gives the account what others get from their first day on, and lets nobody wear,
// lead or do what is gone. Called at its login, before the device asks for anything.
void putRight(const Call& call);

// A block of the account as devices get it, the player's profile too: without what the world doesn't have any more.
// That is kept, in case it comes back.
base::Value blockOfToday(const Call& call, const std::string& block);

// "none" where the world doesn't have it any more. Her player may not have been here since.
std::string titleIn(const base::Value& profile);

}
