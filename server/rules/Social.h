#pragma once
#include "server/GameApi.h"

// Who follows whom, and what they write to each other. Beside the accounts there are residents, who belong to the
// sample world: they follow back, and answer.
namespace server::Social {

// Another player with the character she lends, as this one sees her; null: there is none.
base::Value otherUser(const Call& call, int64_t userId);

std::vector<int64_t> related(const Call& call);     // players whom this one follows, or who follow her; the newest last
std::vector<base::Value> helpers(const Call& call); // who lend their characters for a stage: friends come first
// Another player's character has helped in a stage: she gets some gold for it when she comes home.
void thank(const Call& call, int64_t userId, int64_t gold);
base::Value thanks(const Call& call); // gives what has come together, as CommonSupportRewardType; null: nothing
bool isFollowing(const Call& call, int64_t userId);
bool areFriends(const Call& call, int64_t userId); // follow each other

bool isForbidden(const std::string& text); // words that nobody may write to others

int64_t newFollowers(const Call& call); // since the player looked at them last
int64_t unread(const Call& call);       // friends whose messages wait

}
