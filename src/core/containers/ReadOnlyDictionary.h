#pragma once
#include "base/OrderedMap.h"

namespace Container {

// What an owner hands out over a map that it goes on writing itself. The view shows every change; it must not outlive
// the map.
template <class K, class V, class Map = base::OrderedMap<K, V>>
class ReadOnlyDictionary {
public:
    ReadOnlyDictionary(const Map& src) : _src(&src) {}
    ReadOnlyDictionary(const Map&&) = delete;

    int Count() const { return int(_src->size()); }
    const V& operator[](const K& key) const { return _src->at(key); } // a missing key is an error
    bool ContainsKey(const K& key) const { return _src->contains(key); }
    bool ContainsValue(const V& value) const {
        for (auto& entry : *_src)
            if (entry.second == value) return true;
        return false;
    }
    // Null where the key isn't there.
    const V* TryGetValue(const K& key) const {
        auto found = _src->find(key);
        if constexpr (std::is_pointer_v<decltype(found)>)
            return found;
        else
            return found == _src->end() ? nullptr : &found->second;
    }
    std::vector<K> Keys() const {
        std::vector<K> keys;
        for (auto& entry : *_src) keys.push_back(entry.first);
        return keys;
    }
    std::vector<V> Values() const {
        std::vector<V> values;
        for (auto& entry : *_src) values.push_back(entry.second);
        return values;
    }
    auto begin() const { return _src->begin(); }
    auto end() const { return _src->end(); }

private:
    const Map* _src;
};

}
