#pragma once
#include "base/OrderedMap.h"
#include "engine/AudioSource.h"
#include "engine/Math.h"
#include "math/Xorshift.h"
#include "sound/CorePlayer.h"
#include "sound/PlayerConfig.h"
#include <array>

namespace Sound {

// Plays single sounds, without cue sheets: the back end for a device that can't play those. Its music is asked for and
// told of like all, but silent as long as it comes through `playBGM`.
class CorePlayerEngine : public CorePlayer {
public:
    static constexpr int SE_SOURCE_COUNT = 32;

    void setup(Callback callback, std::function<void()> destroy) override;

    bool IsBgmEnable() const override { return !bgmSource_->mute; }
    bool IsSeEnable() const override { return !seStatus_[0].source->mute; }
    float BGMVolume() const override { return bgmVolume_; }
    float SeVolume() const override { return seVolume_; }
    void setBgmEnable(bool enable) override { bgmSource_->mute = !enable; }
    void setSeEnable(bool enable) override;
    void setBGMVolume(float volume) override { bgmVolume_ = engine::clamp01(volume); }
    void setSeVolume(float volume) override { seVolume_ = volume; } // of sounds that begin from now on
    void setBGMVolumeMultiplier(float volume) override { bgmVolumeMultiplier_ = volume; }

    uint32_t getUintIdFromStrId(const std::string& id) const override { return base::hashName(id).value; }
    int playSE(SoundId seId, const std::optional<std::string>& comments = {}) override;
    int play3DSE(SoundId seId, const engine::Vector3& pos) override;
    int play3DSE(SoundId seId, engine::Transform* parent) override;
    void stopSE(int handle) override;
    void stopSEComments(const std::optional<std::string>& comments) override;
    void setSeVolume(int handle, float volume) override;
    bool isSEPlaying(int handle) const override { return find(handle) != nullptr; }
    void stopAllSE() override; // silent at once, but over only when their time is

    std::string BgmId() const override { return IsBGMFading() ? "" : bgmId_; }
    bool IsBGMPlaying() const override { return bgmSource_ && bgmSource_->isPlaying(); }
    std::string getPlayingMusicId() const override { return {}; }
    float getPlayingBGMTime() const override { return 0; }
    void playBGM(const std::string& musicId, Callback callback, bool redo) override;
    using CorePlayer::stopBGM;
    void stopBGM() override;
    void pauseBGM(bool) override {}
    engine::Stream<engine::Unit> loadBGM(const std::vector<std::string>& musicIds) override;
    void unloadBGM(const std::optional<std::vector<std::string>>& musicIds) override;
    void setAutoBGMCache(bool isAuto) override { isAutoBgmCache_ = isAuto; }

    void setListenerPos(const engine::Vector3& pos, const engine::Quaternion&) override { listenerPosition_ = pos; }
    void setEarshot(float distance, float minVolume) override { earshot_ = distance, earshotMinVolume_ = minVolume; }

    void created() override;
    void eachUpdate() override;
    void destroyed() override;

private:
    using Clip = engine::Ref<engine::AudioClip>;
    struct SeParam {
        Clip clip;
        SoundInfo info;
    };
    struct SoundStatus {
        engine::Ref<engine::AudioSource> source;
        int handle = -1; // free
        base::Hash id = {};
        double startTime = 0, endTime = 0;
        float volume = 1; // what the caller asked for
        std::optional<std::string> comments = {};
    };
    engine::AudioSource* addSource(const char* name, int priority);
    const SeParam* getByRandom(base::Hash id); // one of those with this key
    int sePlay(base::Hash id, float volume, const std::optional<std::string>& comments);
    bool isFrequencyPlaying(base::Hash id) const;
    const SoundStatus* find(int handle) const;
    SoundStatus* find(int handle) { return const_cast<SoundStatus*>(std::as_const(*this).find(handle)); }
    void stop(SoundStatus& status);
    engine::Stream<Clip> loadClip(const std::string& name);

    std::array<SoundStatus, SE_SOURCE_COUNT> seStatus_;
    std::vector<int> freeList_;   // the last one is taken first
    std::vector<int> activeList_; // in the order in which they began
    std::unordered_map<base::Hash, std::vector<SeParam>> seTable_;
    engine::Ref<engine::AudioSource> bgmSource_;
    int serialNumber_ = 0;
    double now_ = 0;
    PMath::Xorshift random_;
    std::function<void()> destroy_;

    std::string bgmId_; // empty: none
    base::OrderedMap<std::string, Clip> bgmAssetCache_;
    engine::Serial asyncBgmLoading_;
    bool isAutoBgmCache_ = false;
    float bgmVolume_ = 1, seVolume_ = 0.4f, bgmVolumeMultiplier_ = 1;
    engine::Vector3 listenerPosition_;
    float earshot_ = 1, earshotMinVolume_ = 1;
};

}
