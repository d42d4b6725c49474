#pragma once
#include "base/OrderedMap.h"
#include <cstdint>
#include <string>
#include <variant>

namespace Fennic {

// A constant that the game hands to a script as it is loaded.
using ConstValue = std::variant<int64_t, float, std::string>;
using ConstValues = base::OrderedMap<std::string, ConstValue>;

}
