#pragma once
#include "engine/Stream.h"
#include "sound/SoundId.h"

namespace engine {
class Transform;
struct Quaternion;
struct Vector3;
}

namespace Sound {

class CorePlayer;

// Where everybody plays music and sound effects. Until the core player is set up, and after it has gone, nothing is
// heard: handles are 0, all else is false, 0 or empty, and nobody is called back.
class Player {
public:
    static constexpr const char* PP_BGM_VOLUME_KEY_NAME = "BGMVolume";
    static constexpr const char* PP_SE_VOLUME_KEY_NAME = "SEVolume";
    static constexpr const char* PP_VOICE_VOLUME_KEY_NAME = "VoiceVolume";
    using Callback = std::function<void(bool success)>;

    // Also calls back where it can't be set up: the game then goes on without sound.
    static void setup(std::function<void()> callback);
    static engine::Stream<engine::Unit> setupAsObservable();
    static bool IsValid();
    static void clear();

    static bool IsBgmEnable();
    static bool IsSeEnable();
    static float BGMVolume();
    static float SeVolume();
    static void setBgmEnable(bool enable);
    static void setSeEnable(bool enable);
    static void setBGMVolume(float volume);
    static void setSeVolume(float volume);
    static void saveVolume();

    // Sound effects. What plays has a handle, -1 is none; an old handle names nothing.
    static int playSE(SoundId seId);
    static int play3DSE(SoundId seId, const engine::Vector3& pos);
    static int play3DSE(SoundId seId, engine::Transform* parent);
    static engine::Subscription delayPlaySE(float delayTimeSpan, SoundId seId,
                                            std::function<void(int handle)> callback = nullptr);
    static void stopSE(int handle);
    static void stopAllSE();
    static bool isSEPlaying(int handle);
    static bool IsLoopSE(int handle);
    static void setSeVolume(int handle, float volume); // a factor on what its table says
    static uint32_t getUintIdFromStrId(const std::string& id);

    // Music. `callback` gets false where it doesn't begin: it plays already and `redo` isn't set, it can't be loaded,
    // or something else comes first.
    static void playBGM(const std::string& musicId, Callback callback = nullptr, bool redo = false);
    static void changeBGMFade(const std::string& musicId, float stopFadeSec, float startFadeSec,
                              Callback callback = nullptr, bool redo = false);
    static void stopBGM(float sec = 0); // fades out
    static void pauseBGM(bool isPause);
    static bool IsBgmPlaying();
    static bool IsBgmFading();
    static std::string BgmId();
    static std::string getPlayingMusicId();
    static float getPlayingBGMTime();                                                      // whole seconds
    static engine::Stream<engine::Unit> loadBGM(const std::vector<std::string>& musicIds); // in advance
    static void unloadBGM(const std::optional<std::vector<std::string>>& musicIds = {});   // none: all
    static void setAutoBGMCache(bool isAuto);

    static void setListenerPos(const engine::Vector3& pos, const engine::Quaternion& rot);
    static void setEarshot(float distance, float minVolume);
};

}
