#pragma once
#include "base/OrderedMap.h"
#include "engine/Math.h"
#include "engine/Routine.h"
#include "engine/sound/AudioSource.h"
#include "math/Xorshift.h"
#include "sound/CorePlayer.h"
#include "sound/PlayerConfig.h"
#include <array>

namespace Sound {

// Plays single sounds, without cue sheets: the back end for a device that can't play those. Its music is asked for and
// told of like all, but silent as long as it comes through `playBGM`; `bgmPlay` and its like are heard.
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

    // Music out of single files, which is heard. One that begins fades the one before out. `isLoop` and `callback` are
    // its; a volume below 0 means that of its row. What answers with a run answers with an ended one when it can't
    // begin.
    using Clip = engine::Ref<engine::AudioClip>;
    struct Begin {
        float sec = 0, volume = -1;
        bool isLoop = true;
        std::function<void()> callback = nullptr; // just before it is heard, or stays silent
    };
    void bgmPlay(const std::string& musicId, const Begin& begin, bool isAsync = true); // from the scene's bundles
    void bgmPlay(const Clip& clip, const Begin& begin);
    void bgmPlayStream(const std::string& musicId, const Begin& begin); // from a bundle of its own
    // At once, fading in for a second.
    engine::Run bgmPlayStream1(const std::string& musicId, const Begin& begin); // as a file that is still fetched
    engine::Run bgmPlayResource(const std::string& fileName);
    engine::Run bgmPlayWWW(const std::string& in_url);
    // Both are heard while one goes into the other.
    engine::Run bgmCrossFadePlayStream(const std::string& musicId, float sec);
    engine::Run bgmCrossFadePlayStream2(const std::string& musicId, float sec);
    engine::Run bgmCrossFadeResource(const std::string& fileName, float sec);
    engine::Run bgmCrossFadeWWW(const std::string& url, float sec);
    engine::Run bgmStopWWW(float sec); // until the next one begins, none comes in
    void haltBgmStopCoroutine();
    static engine::Routine updateFade(float from, float to, float sec, std::function<void(float)> updateDelegate);
    static std::string getBasePath();
    static std::string getUrl(const std::string& fileName);
    static std::string getBgmPath(const std::string& fileName);
    float BgmCurrentTime() const { return float(bgmSource_->position()); }
    float BgmLengthTime() const { return bgmLengthTime_; }

    void created() override;
    void eachUpdate() override;
    void destroyed() override;

private:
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

    std::optional<MusicInfo> accept(const std::string& musicId, const Begin& begin);
    engine::Run run(engine::Routine routine); // in place of the one that runs
    void stopMusicRoutines();
    engine::Routine fadeOut(float sec);
    void hear(const Clip& clip, const Begin& begin);
    engine::Routine fadeThenLoad(engine::Stream<Clip> load, Begin begin);
    engine::Routine loadThenFade(engine::Stream<Clip> load, Begin begin);
    engine::Routine fadeIn(Clip clip, std::function<void()> callback);
    engine::Routine crossFade(engine::Stream<Clip> load, float sec, bool mayBeStopped);
    engine::Routine fadeToSilence(float sec);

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
    engine::Ref<engine::AudioSource> newAudioSource_; // the one that comes in
    engine::Run bgmRoutine_, bgmStopCoroutine_;
    bool isBgmStop_ = false; // a timed stop holds until the next music begins
    float bgmBaseVolume_ = 1, bgmFadeRatio_ = 1, bgmLengthTime_ = 0;
    bool isAutoBgmCache_ = false;
    float bgmVolume_ = 1, seVolume_ = 0.4f, bgmVolumeMultiplier_ = 1;
    engine::Vector3 listenerPosition_;
    float earshot_ = 1, earshotMinVolume_ = 1;
};

}
