#pragma once
#include "base/OrderedMap.h"
#include <concepts>
#include <cstdint>
#include <string>

namespace Fennic {

// A named constant that the game hands to a script before that is loaded.
struct ConstValue {
    enum Type { I64, F, Str };

    ConstValue() = default;
    template <std::integral T>
    ConstValue(T value) : i64(static_cast<int64_t>(value)) {}
    ConstValue(float value) : f(value), type(F) {}
    ConstValue(std::string value) : str(std::move(value)), type(Str) {}
    ConstValue(const char* value) : ConstValue(std::string(value)) {}

    int64_t i64 = 0;
    float f = 0;
    std::string str;
    Type type = I64;
};
using ConstValues = base::OrderedMap<std::string, ConstValue>;

}
