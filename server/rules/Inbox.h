#pragma once
#include "server/GameApi.h"

// What waits for the player until she takes it.
namespace server::Inbox {

void put(const Call& call, const std::string& id, int64_t amount, const std::string& message);
int64_t waiting(const Call& call);

}
