#pragma once
#include "core/ComponentEx.h"
#include "engine/Routine.h"
#include "sound/SoundId.h"

namespace Sound {

// Plays what `Player` is asked for. A back end brings the sounds; fades and changes of music are the same for all.
class CorePlayer : public ComponentEx {
public:
    using Callback = std::function<void(bool success)>;

    // Calls back once, with false where it can't play. `destroy` is called when it goes.
    virtual void setup(Callback callback, std::function<void()> destroy) = 0;

    virtual bool IsBgmEnable() const = 0;
    virtual bool IsSeEnable() const = 0;
    virtual float BGMVolume() const = 0;
    virtual float SeVolume() const = 0;
    virtual void setBgmEnable(bool enable) = 0; // a mute: what plays goes on
    virtual void setSeEnable(bool enable) = 0;
    virtual void setBGMVolume(float volume) = 0;
    virtual void setSeVolume(float volume) = 0;
    virtual void setBGMVolumeMultiplier(float volume) = 0; // of fades, on top of the volume

    virtual uint32_t getUintIdFromStrId(const std::string& id) const = 0; // 0: unknown
    virtual int playSE(SoundId seId, const std::optional<std::string>& comments = {}) = 0;
    virtual int play3DSE(SoundId seId, const engine::Vector3& pos) = 0;
    virtual int play3DSE(SoundId seId, engine::Transform* parent) = 0;
    virtual void stopSE(int handle) = 0;
    virtual void stopSEComments(const std::optional<std::string>& comments) = 0; // all that were played with them
    virtual void setSeVolume(int handle, float volume) = 0;
    virtual bool isSEPlaying(int handle) const = 0;
    virtual void stopAllSE() = 0;

    virtual std::string BgmId() const = 0; // empty while it fades out
    virtual bool IsBGMPlaying() const = 0;
    virtual std::string getPlayingMusicId() const = 0;
    virtual float getPlayingBGMTime() const = 0;
    virtual void playBGM(const std::string& musicId, Callback callback, bool redo) = 0;
    virtual void stopBGM() = 0;
    virtual void pauseBGM(bool isPause) = 0;
    virtual engine::Stream<engine::Unit> loadBGM(const std::vector<std::string>& musicIds) = 0;
    virtual void unloadBGM(const std::optional<std::vector<std::string>>& musicIds) = 0;
    virtual void setAutoBGMCache(bool isAuto) = 0;

    virtual void setListenerPos(const engine::Vector3& pos, const engine::Quaternion& rot) = 0;
    virtual void setEarshot(float distance, float minVolume) = 0;

    engine::Subscription delayPlaySE(float delayTimeSpan, SoundId seId, std::function<void(int handle)> callback);
    void stopBGM(float sec);
    bool IsBGMFading() const { return !fadeBgmVolObserver_.empty(); }
    void changeBGMFade(const std::string& musicId, float stopFadeSec, float startFadeSec, Callback callback, bool redo);
    void stopChangeBGMForce();
    void stopChangeBGM(); // one that still fades out does so to its end

protected:
    engine::Serial fadeBgmVolObserver_; // a timed stop

private:
    engine::Routine startChangeBGM(std::string musicId, float stopFadeSec, float startFadeSec, bool redo);
    void reportChange(bool success);

    engine::Run changeBgm_;
    int changes_ = 0; // so far: what begins a new one ends the steps of the last
    Callback changeBgmCallback_;
    bool isRunningStop_ = false; // the change fades the old music out
};

}
