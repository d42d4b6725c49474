/*
 * Makes an object on the first request for a name and returns the stored one from then on. The key
 * is the CRC32 of the name; the name itself isn't kept. The release function runs only from clear.
 */
#pragma once
#include "math/CRC32.h"
#include <functional>
#include <string>
#include <unordered_map>

namespace Container {

// Objects that are made when they are first asked for by name.
template <class T>
class ObjectCache {
public:
    ObjectCache() = default; // answers every name with nothing
    ObjectCache(std::function<T(const std::string& name)> create, std::function<void(T&)> release)
        : create_(std::move(create)), release_(std::move(release)) {}

    T operator[](const std::string& name) {
        if (!create_) return {};
        const base::Hash key = PMath::CRC32::compute(name);
        if (auto found = cache_.find(key); found != cache_.end()) return found->second;
        // The right side runs first, so when create_ throws, no entry is left behind.
        return cache_[key] = create_(name);
    }
    void clear() {
        // Emptied before anything is released, so a release_ that asks this cache doesn't disturb
        // the loop.
        auto all = std::exchange(cache_, {});
        if (!release_) return;
        for (auto& [key, object] : all) release_(object);
    }

private:
    std::unordered_map<base::Hash, T> cache_;
    std::function<T(const std::string& name)> create_;
    std::function<void(T&)> release_;
};

}
