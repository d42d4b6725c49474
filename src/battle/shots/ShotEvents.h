#pragma once
#include "battle/shots/ShotEvent.h"
#include <map>

namespace MsgPackTable {
class ShoteventTableAccessorBase;
}

// The events of a shot, by command and in their order.
struct ShotEvents {
    using ShotEvent = ::ShotEvent;
    using List = std::vector<std::shared_ptr<ShotEvent>>;

    // Null: it doesn't know the command.
    const List* find(int command) const;
    List getEvents(int command, float currentTime,
                   float prevTime) const;          // from `prevTime` to just before `currentTime`
    static float getJustRange(const List& events); // 0: none has one

    std::map<int, List> eventList;
};

struct ShotEventsHelper {
    static std::string makeShotKey(const std::string& shotId, int command, int eventId);
};

// Reads them from the tables.
struct ShotEventsExtension {
    using Table = MsgPackTable::ShoteventTableAccessorBase;
    static ShotEvents::List getEvents(const Table& acc, const std::string& shotId, int command);
    static int findMaxCommandIndex(const Table& acc, const std::string& shotId); // -1: there is no such shot
};
