#pragma once
#include <functional>

namespace Shooting {

// Nobody has built this mini game yet: it ends as soon as it begins.
struct Shooting {
    static inline bool isPlayed = false; // to its end
    static inline int score = 0;
    static void create(std::function<void()> onFinish, std::function<void()>) { onFinish(); }
};

}
