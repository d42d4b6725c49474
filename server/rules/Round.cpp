/*
 * Reads the round that an account has noted, in whichever form, and compares it by its bounds with
 * a round from a record, to tell whether that one begins anew.
 */
#include "server/rules/Round.h"
#include "server/Tables.h"
#include <limits>

namespace server {

using base::Value;

namespace {

constexpr int64_t Never = std::numeric_limits<int64_t>::max();

// A 0 is no end.
int64_t endIn(const Value& map, const char* name) {
    const int64_t end = Tables::number(map, name);
    return end ? end : Never;
}

}

Round Round::of(const Value& record) {
    return {Tables::number(record, "start_at"), endIn(record, record.contains("end_at") ? "end_at" : "expire_at")};
}

std::optional<Round> Round::in(const Value& state) {
    // A lone start gets the shortest length: 100 becomes 100 to 101, so a start of 101 is already
    // past its end.
    if (state.isInteger()) return Round{state.asInt64(), state.asInt64() + 1};
    if (!state.isMap()) return {};
    for (const auto& [start, end] : {std::pair("since", "until"), {"start_at", "end_at"}})
        if (state.contains(start) || state.contains(end)) {
            const int64_t since = Tables::number(state, start);
            return Round{since, state.contains(end) ? endIn(state, end) : since + 1};
        }
    return {};
}

Value Round::notedIn(const Value& state) const {
    const std::optional<Round> known = in(state);
    if (known && end <= known->start && !isAfter(known)) return state;
    // The older names go, so that the note holds one round.
    const Value rest = state.isMap() ? state.without("start_at").without("end_at") : Value::map();
    return rest.with("since", start).with("until", end);
}

bool Round::isAfter(const std::optional<Round>& known) const {
    // A later start within the known bounds, say 150 in 100 to 200, is still the same round.
    return known && Tables::isNextRound(known->start, start) && (known->start > start || start >= known->end);
}

}
