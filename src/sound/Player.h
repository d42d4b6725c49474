#pragma once
#include "base/Hash.h"
#include "engine/Stream.h"
#include <string_view>

namespace Sound {

// Plays sounds by their ids. There is no core player yet, so nothing is heard and the handle is 0.
class Player {
public:
    static engine::Stream<engine::Unit> setupAsObservable() { return engine::unit(); }
    static bool IsValid() { return false; }
    static void clear() {}
    static void setAutoBGMCache(bool) {}
    static void setSeVolume(float) {}
    static void setBGMVolume(float) {}
    static void setSeEnable(bool) {}
    static void setBgmEnable(bool) {}
    static int playSE(std::string_view) { return 0; }
    static int playSE(base::Hash) { return 0; }
    static void stopSE(int) {}
    static void stopBGM(float) {}
};

}
