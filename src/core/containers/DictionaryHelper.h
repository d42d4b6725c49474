/*
 * Looks up a key and gives a fallback where it is missing, whichever way the map reports a miss.
 */
#pragma once
#include <type_traits>

namespace Container {

class DictionaryHelper {
public:
    // For std::map and std::unordered_map as well as base::OrderedMap.
    template <class Map, class V>
    static V getOrElse(const Map& self, const auto& key, V elseValue) {
        auto found = self.find(key);
        // Here `find` gives a pointer, null for a miss.
        if constexpr (std::is_pointer_v<decltype(found)>)
            return found ? *found : elseValue;
        else
            return found == self.end() ? elseValue : found->second;
    }
};

}
