#pragma once
#include <functional>
#include <string>

namespace Shooting {

// Nobody has built this mini game yet: it ends as soon as it begins.
struct Shooting {
    static inline bool isPlayed = false; // to its end
    static inline int score = 0;
    static void setTitleBgm(const std::string&) {} // the music of the next game
    static void setGameBgm(const std::string&) {}
    static void create(std::function<void()> onFinish, std::function<void()>) { onFinish(); }
};

}
