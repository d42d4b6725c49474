#pragma once
#include "server/GameApi.h"

// How far players are in the tutorial, step by step through the table "tutorial_progress".
namespace server {
class Goods;
}

namespace server::Tutorial {

bool isAt(const Call& call, std::string_view step);

// To the step after the present one, if the present one is this. Some steps begin with a gift, once.
void finish(const Call& call, Goods& goods, std::string_view step);

// Who stands in a lesson that is gone goes on with the one behind it, and what opens earlier now is open. Whoever lacks
// something that a lesson can't end without has it from today's newcomers.
void putRight(const Call& call);

// The first gacha alone ends the lessons, and takes tickets that expire. Who comes back late has them all the same.
void renewTickets(const Call& call);

// The frontier's lessons go on with each hex, until the last one is about its goal.
void hexCleared(const Call& call, Goods& goods);

// An inventory that also says how far the player is now.
base::Value tell(const Call& call, const base::Value& inventory);

}
