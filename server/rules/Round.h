#pragma once
#include "base/Value.h"

namespace server {

// One time of something that comes back, such as a festa or a shelf. An account notes the one that it takes part in,
// anew at each visit, since authors let it begin later while it runs, or last longer.
struct Round {
    int64_t start = 0, end = 0;

    static Round of(const base::Value& record); // by its "start_at" and its end
    // As an account has it: {"since": 17…, "until": 17…}. Older ones have other names for these, or the start alone:
    // whatever begins later is another round then. None: it has noted nothing.
    static std::optional<Round> in(const base::Value& state);
    // `state` with this round, unless that is an earlier one, which only a clock that is turned back can show.
    base::Value notedIn(const base::Value& state) const;

    // Whether it begins anew for who knows the other one. Nothing does by a clock that is turned back; only a round
    // that lies months ahead was noted by one that was wrong.
    bool isAfter(const std::optional<Round>& known) const;
};

}
