#pragma once
#include "base/Hash.h"

// Those who shoot or are hit at once would drown each other, and all else: so the same sound begins ten times a second
// at most. What the player's own girl does or suffers counts by itself, so nobody silences her.
class SoundGap {
public:
    static bool passes(base::Hash sound, bool isOwn);
};
