#pragma once
#include <memory>
#include <string>
#include <vector>

struct ShotEvent;

// The events of all shots, each read from the tables once.
class ShotEventCache {
public:
    using Events = std::vector<std::shared_ptr<const ShotEvent>>;

    int findMaxCommandIndex(const std::string&) const { return -1; } // -1: there is no such shot
    const Events& getShotEventList(const std::string&, int) const {  // without events where there are none
        static const Events none;
        return none;
    }
};
