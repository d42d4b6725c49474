#pragma once
#include "battle/shots/ShotEvents.h"

// The events of all shots, each read from the tables once.
class ShotEventCache {
public:
    using Events = ShotEvents::List;

    int findMaxCommandIndex(const std::string& shotId) const; // -1: there is no such shot
    // Without events where there are none. The list stays where it is while more are read.
    const Events& getShotEventList(const std::string& shotId, int command);
    std::vector<std::string> getCacheBulletList() const;
    std::vector<std::string> getCacheEffectList() const;

private:
    std::vector<std::string> collectEffectIds(std::initializer_list<ShotEventType> types) const;

    std::map<std::string, std::map<int, Events>> cache_;
};
