#pragma once
#include "base/Hash.h"

namespace engine {

// The name of an animation's state or parameter, given as text or as its id: the CRC-32 over its UTF-8 bytes. 0 is
// none.
struct NameId {
    int32_t value = 0;

    constexpr NameId() = default;
    constexpr NameId(int32_t id) : value(id) {}
    constexpr NameId(base::Hash id) : value(int32_t(id.value)) {}
    constexpr NameId(std::string_view text) : value(int32_t(base::hashUtf8(text).value)) {}
    constexpr NameId(const char* text) : NameId(text ? std::string_view(text) : std::string_view()) {}
    NameId(const std::string& text) : NameId(std::string_view(text)) {}

    explicit constexpr operator bool() const { return value != 0; }
    constexpr bool operator==(const NameId&) const = default;
};

}
