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
    static void setBgmEnable(bool enable) { isBgmEnable_g = enable; }
    static bool IsBgmEnable() { return isBgmEnable_g; }
    static int playSE(std::string_view) { return 0; }
    static int playSE(base::Hash) { return 0; }
    static void delayPlaySE(std::string_view, float /*seconds*/) {}
    static void stopSE(int) {}
    static bool IsLoopSE(int /*handle*/) { return false; }
    static void setVolumeOf(int /*handle*/, float) {}
    static void stopAllSE() {}

    // Loads and changes are over at once. False: it plays already, and `redo` isn't set.
    using Callback = std::function<void(bool success)>;
    static engine::Stream<engine::Unit> loadBGM(const std::vector<std::string>&) { return engine::unit(); }
    static void playBGM(const std::string& musicId, const Callback& callback, bool redo) {
        const bool isNew = redo || musicId != musicId_g;
        musicId_g = musicId;
        if (callback) callback(isNew);
    }
    static void changeBGMFade(const std::string& musicId, float /*stopFadeSec*/, float /*startFadeSec*/,
                              const Callback& callback, bool redo) {
        playBGM(musicId, callback, redo);
    }
    static void stopBGM(float) { musicId_g.clear(); }
    static const std::string& getPlayingMusicId() { return musicId_g; }

private:
    static inline std::string musicId_g;
    static inline bool isBgmEnable_g = true;
};

}
