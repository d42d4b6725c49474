#pragma once
#include "base/OrderedMap.h"

namespace WebApi {
template <class X>
class Records;
namespace Decoder {
class CommonDropElementType;
}
}

// What the enemies of a stage drop. The server has decided it before the battle; each thing is handed out once.
class DropItemPlan {
public:
    struct Drop {
        int treasureType = -1; // 0 an item, 1 copper, 2 silver, 3 gold
        std::string catalogId;
        int amount = 0;
        bool isDroped = false;
    };

    void setDropPlan(const WebApi::Records<WebApi::Decoder::CommonDropElementType>& plans); // in place of the old one
    void reset() { areas_ = {}; }

    // What a member's defeat brings now, and that of the whole group if it was the last.
    std::vector<Drop> getDropItems(int area, const std::string& groupId, int inGroupIndex, bool isAllDestroy);

private:
    struct Group {
        std::vector<std::pair<int, std::vector<Drop>>> defeats; // by member, from 1
        std::vector<Drop> wipeouts;
    };
    base::OrderedMap<int, base::OrderedMap<std::string, Group>> areas_;
};
