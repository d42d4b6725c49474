#pragma once
#include "server/GameApi.h"
#include "server/Lobbies.h"

// Who may enter a lobby that shows itself in lists. Whoever types its number always may.
namespace server::Matching {

bool fits(const Call& call, const Lobby& lobby);
bool isFriends(const Call& call, const Lobby& lobby); // of a friend, or of who has invited her
std::optional<Lobby> lost(const Call& call);          // where the player's connection broke
std::optional<Lobby> rejoinable(const Call& call);    // the same, if she can come back and hasn't been asked yet
int64_t invitations(const Call& call);                // that wait for the player

}
