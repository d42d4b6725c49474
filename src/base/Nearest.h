#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace base {

// For a name that nobody knows: "; did you mean "a" or "b"?", with those known ones that somebody might have misspelt
// so. Nothing where none is like it.
std::string nearestNames(std::string_view misspelt, const std::vector<std::string_view>& known);
template <class Known> // a set of names, or a map by them
std::string nearestNames(std::string_view misspelt, const Known& known) {
    std::vector<std::string_view> names;
    for (const auto& each : known)
        if constexpr (requires { each.first; })
            names.emplace_back(each.first);
        else
            names.emplace_back(each);
    return nearestNames(misspelt, names);
}

}
