#pragma once
#include "base/Value.h"

namespace server::Service {

// The answer with what whoever runs the server has put into content/server/service.json for it: "status", "login" or
// "home".
base::Value tell(const char* where, base::Value answer);

bool isClosed(); // all of the game is under maintenance now

}
