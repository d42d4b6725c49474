#pragma once
#include "server/GameApi.h"
#include <set>

namespace server::Bingo {

base::Value info(const Call& call); // for home; null while there is no card
void settle(const Call& call);      // what a card that is over has earned goes to the inbox
int64_t waiting(const Call& call);  // missions that are achieved, and that the player hasn't seen as such

// A cell can ask for more than a number: its category's "argTypes" name what the values behind it are. Answers the
// names under which the running card counts a deed done with all this: {"actress_006_001", "110/section_001",
// "AttrID/7"}.
std::set<std::string> conditions(const Call& call, int64_t deed, const std::vector<std::string>& with);

}
