#pragma once
#include "server/GameApi.h"

namespace server::Gacha {

int64_t news(const Call& call); // offers that the player hasn't looked at yet, for home's badge

}
