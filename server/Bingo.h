#pragma once
#include "server/GameApi.h"

namespace server::Bingo {

base::Value info(const Call& call); // for home; null while there is no card
int64_t waiting(const Call& call);  // missions that are achieved, and that the player hasn't seen as such

}
