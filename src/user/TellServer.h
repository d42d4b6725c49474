#pragma once
#include "base/Value.h"

namespace UserData {

// Sends a call whose answer nobody waits for. Nothing leaves until the Web API's typed calls are here.
void tellServer(std::string_view path, const base::Value& map);

}
