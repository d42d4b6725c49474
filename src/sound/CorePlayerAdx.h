/*
 * Keeps the state of a player that knows sound effects by integer handles and music by a string
 * id. A handle leads to a holder in the source pool until that sound has ended, and the late
 * update lets the pool reclaim. What a sound needs is looked up by hash in a table that stays
 * empty until setup. Music has one source of its own, with a cache of shared bindings beside it,
 * and switches and volumes are plain fields that getters read without asking a source.
 */
#pragma once
#include "base/OrderedMap.h"
#include "sound/AtomSourcePool.h"
#include "sound/CorePlayer.h"

namespace engine {
// Declared by name only: a pointer or a `shared_ptr` can be declared with an incomplete type, so
// this header needn't include their definitions.
class CueSheet;
class SoundBinding;
}

namespace Sound {

// Plays cue sheets: one with all sound effects, and an archive of its own for each piece of music.
class CorePlayerAdx : public CorePlayer {
public:
    static constexpr int MostSounds = 20; // at a time
    using AtomSourceHolder = Sound::AtomSourceHolder;

    void setup(Callback callback, std::function<void()> destroy) override;

    bool IsBgmEnable() const override { return isBgmEnable_; }
    bool IsSeEnable() const override { return isSeEnable_; }
    float BGMVolume() const override { return bgmVolume_; }
    float SeVolume() const override { return seVolume_; }
    void setBgmEnable(bool enable) override;
    void setSeEnable(bool enable) override;
    void setBGMVolume(float volume) override;
    void setSeVolume(float volume) override;
    void setBGMVolumeMultiplier(float volume) override;

    uint32_t getUintIdFromStrId(const std::string& id) const override;
    int playSE(SoundId seId, const std::optional<std::string>& comments = {}) override;
    int playSECue(uint32_t cueId); // as it is, whatever its table says
    int play3DSE(SoundId seId, const engine::Vector3& pos) override;
    int play3DSE(SoundId seId, engine::Transform* parent) override;
    void stopSE(int handle) override;
    void stopSEComments(const std::optional<std::string>& comments) override;
    void setSeVolume(int handle, float volume) override;
    // The holder pointer turns into a bool, so a handle counts as playing exactly as long as the
    // pool still finds it.
    bool isSEPlaying(int handle) const override { return atomSources_.get(handle); }
    bool IsLoopSE(int handle) const;
    void stopAllSE() override;
    AtomSourceHolder* getAtomSourceHolder(int handle) { return atomSources_.get(handle); } // null: it has ended

    // The cues of the sheet with all sound effects, in its order. What isn't there has the id 0 and no name.
    int CueTotal() const;
    // An index is a place in the sheet, while `playSECue` wants an id, so convert an index here
    // before playing it.
    uint32_t index2CueId(int index) const;
    std::string index2CueName(int index) const;
    std::string cueId2CueName(uint32_t id) const;

    // Empty during a fade although `musicId_` is still set; ask `getPlayingMusicId` for the id
    // regardless of fading.
    std::string BgmId() const override { return IsBGMFading() ? "" : musicId_; }
    bool IsBGMPlaying() const override;
    std::string getPlayingMusicId() const override { return musicId_; }
    float getPlayingBGMTime() const override;
    void playBGM(const std::string& musicId, Callback callback, bool redo) override;
    using CorePlayer::stopBGM;
    void stopBGM() override;
    // Empties only the slot of the pending load; `musicId_` keeps its value.
    void stopAsyncLoading() { asyncBgmLoading_ = nullptr; }
    void pauseBGM(bool isPause) override;
    engine::Stream<engine::Unit> loadBGM(const std::vector<std::string>& musicIds) override;
    void unloadBGM(const std::optional<std::vector<std::string>>& musicIds) override;
    void unloadUnusedBGM();                                                  // keeps a single one in any case
    void setAutoBGMCache(bool isAuto) override { isAutoBgmCache_ = isAuto; } // music stays anyway
    static std::string getCueSheetName(const std::string& musicId);

    void setListenerPos(const engine::Vector3& pos, const engine::Quaternion& rot) override;
    void setEarshot(float, float) override {} // each cue has its own

    void eachLateUpdate() override { atomSources_.reclaim(); }
    void appPause(bool isPause) override;
    void appFocus(bool hasFocus) override;
    void destroyed() override;

private:
    struct SEParam {
        std::string FileName, CueSheetName;
        float Volume = 1;
        bool IsLoop = false, IsLowLatency = false;
    };
    using Binder = std::shared_ptr<engine::SoundBinding>;
    struct Music;

    // Takes the callback by value because a coroutine keeps its own copy of such a parameter,
    // while a reference could outlive its target.
    engine::Routine setupCore(Callback callback);
    const engine::CueSheet* sheet() const;
    int play(SoundId seId, const std::optional<std::string>& comments, engine::Transform* place);
    engine::Stream<Binder> bindBGM(std::string name, std::string cueName);
    void startMusic(const Binder& binder, const Music& music);
    void removeMusicSheet();
    void releaseBGM(const std::string& cueName);
    void applyVolumes();
    void restoreVolumes();

    std::unordered_map<base::Hash, SEParam> seReverseTable_; // empty: not set up
    AtomSourcePool atomSources_;
    std::function<void()> destroy_;

    std::string musicId_, bgmFileName_;
    engine::Serial asyncBgmLoading_;
    // The bindings are shared, so erasing an entry frees one only when nobody else holds a copy.
    base::OrderedMap<std::string, Binder> bgmAssetCache_; // by cue sheet
    engine::Ref<engine::SoundSource> atomSourceBgm_;
    engine::Ref<engine::Transform> atomListenerTrans_;

    bool isAutoBgmCache_ = false, isBgmEnable_ = true, isSeEnable_ = true;
    // The three volumes are kept apart so that one can change without losing the others.
    float bgmVolume_ = 1, seVolume_ = 1, bgmVolumeMultiplier_ = 1;
    // Has three states: unset, paused and resumed. Test for a value before reading it.
    std::optional<bool> pauseStatus_;
    engine::Serial resumeMuteDisposable_;
};

}
