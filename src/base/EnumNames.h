#pragma once
#include <cstdint>
#include <span>

namespace base {

struct EnumName {
    const char* name;
    int64_t value;
};

// The names of an enumeration's members, for templates, scripts and texts. Written beside the enumeration, in its own
// namespace (for a nested one: in the namespace of the class):
//
//     ENUM_NAMES(Battle::Side, {"Player", 0}, {"Enemy", 1})
template <class E>
std::span<const EnumName> enumNames() {
    return enumNamesOf(static_cast<E*>(nullptr)); // where this doesn't compile, E has no ENUM_NAMES
}

}

#define ENUM_NAMES(E, ...)                                                                                             \
    inline std::span<const ::base::EnumName> enumNamesOf(E*) {                                                         \
        static constexpr ::base::EnumName names[] = {__VA_ARGS__};                                                     \
        return names;                                                                                                  \
    }
