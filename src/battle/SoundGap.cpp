/*
 * Remembers when each sound last began, apart for own and others, and refuses it again within 0.1
 * s.
 */
#include "battle/SoundGap.h"
#include "engine/Time.h"
#include <map>

bool SoundGap::passes(base::Hash sound, bool isOwn) {
    static std::map<std::pair<bool, base::Hash>, double> begun;
    constexpr double Gap = 0.1;
    const double now = engine::Time::unscaledTime();
    // Also drops times that lie ahead of the clock. A refused try leaves the old time: begun at
    // 5.0, refused at 5.05, it passes at 5.2.
    std::erase_if(begun, [=](const auto& one) { return now < one.second || now - one.second >= Gap; });
    return begun.try_emplace({isOwn, sound}, now).second;
}
