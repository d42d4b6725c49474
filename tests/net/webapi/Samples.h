#pragma once
#include "base/Value.h"
#include <map>
#include <string>

// For each call, by its path, a map with every key that the lists give it. Free calls have none.
std::map<std::string, base::Value> sampleCalls();
