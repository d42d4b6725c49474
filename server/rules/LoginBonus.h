#pragma once
#include "server/GameApi.h"

namespace server::LoginBonus {

// Adds to home's answer what the player gets for coming today. It is given with the first such answer of a day, and
// begins on her second one.
base::Value greet(const Call& call, const base::Value& top);

}
