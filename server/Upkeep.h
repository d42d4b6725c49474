#pragma once
#include "server/GameApi.h"

namespace server {

// Gives the account what others get from their first day on: called at its login, before the device asks for anything.
void putRight(const Call& call);

}
