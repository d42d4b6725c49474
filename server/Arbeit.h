#pragma once
#include "server/GameApi.h"

// Side jobs.
namespace server::Arbeit {

int64_t waiting(const Call& call); // what the player can collect, for home's badge

}
