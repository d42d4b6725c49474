/*
 * Counts what a player does in the block "deeds": for today by daily mission, for ever by deed and
 * bingo condition. happened is the one writer here: it loads the block through deedsOf, raises the
 * counters that fit and stores them all at once. The readers go through deedsOf too, so they see
 * today's counts empty once the day has changed, even before anything is stored.
 */
#include "server/rules/Missions.h"
#include "server/Clock.h"
#include "server/Tables.h"
#include "server/rules/Bingo.h"
#include <algorithm>

namespace server::Missions {

using base::Value;

namespace {

// {"day": 20000, "today": {"daily_001": 2}, "ever": {"60": 14}}
Value deedsOf(const Call& call) {
    const Value known = call.block("deeds"), none = Value::map();
    const Value* day = known.isNull() ? nullptr : known.find("day");
    const int64_t today = Clock::todayAfter(day ? day->asInt64() : 0);
    // On another day only "today" starts empty; "ever" is carried over.
    const bool isToday = !known.isNull() && (!day || day->asInt64() == today); // tests tell no day
    return Value::map(
        {{"day", today}, {"today", isToday ? known["today"] : none}, {"ever", known.isNull() ? none : known["ever"]}});
}

Value counted(const Value& counts, const std::string& key, int64_t times) {
    return counts.with(key, Tables::number(counts, key.c_str()) + times);
}

// What the mission asks for, as one text: ["1", "3"] is "1/3".
std::string askedFor(const Value& mission) {
    const Value* parts = mission.find("value1");
    std::string all;
    if (parts && parts->isList())
        for (const Value& part : parts->asList()) all += (all.empty() ? "" : "/") + std::string(part.asText());
    return all;
}

}

void happened(const Call& call, Deed deed, int64_t times, const std::vector<std::string>& with) {
    Value deeds = deedsOf(call), today = deeds["today"];
    for (auto [id, mission] : Tables::rows("daily_mission").asMap()) {
        if (Tables::number(mission, "category") != deed) continue;
        const std::string asked = askedFor(mission);
        // A mission that asks for nothing counts the deed whatever came with it. One with ["1",
        // "3"] needs "1/3" in `with`; a deed done twice then adds 2.
        if (asked.empty() || std::ranges::count(with, asked)) today = counted(today, id.string(), times);
    }
    Value ever = counted(deeds["ever"], std::to_string(deed), times);
    for (const std::string& key : Bingo::conditions(call, deed, with)) ever = counted(ever, key, times);
    call.setBlock("deeds", deeds.with("today", today).with("ever", ever));
}

int64_t day(const Call& call) { return deedsOf(call)["day"].asInt64(); }

int64_t today(const Call& call, std::string_view mission) {
    return Tables::number(deedsOf(call)["today"], std::string(mission).c_str());
}

int64_t ever(const Call& call, const std::string& deed) { return Tables::number(deedsOf(call)["ever"], deed.c_str()); }

}
