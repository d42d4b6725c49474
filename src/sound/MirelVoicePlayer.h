#pragma once
#include "engine/Stream.h"
#include "sound/AtomSourcePool.h"

namespace Sound {

class AcbFileData;

// The voices of the characters: a cue sheet for each character and use, a line in each cue. Nobody says two things at
// once.
class MirelVoicePlayer : public engine::Component {
public:
    static constexpr const char* VOICE_CATEGORY_NAME = "voice";
    static constexpr const char* DSP_BUS_NAME = "DspBusSetting_0";
    static constexpr int DSP_BUS_ID = 1;
    static constexpr int MostVoices = 20; // at a time
    enum class AssetType { Battle, Scenario, Strengthen, Home };
    enum class AssetStatus { NOT_EXIST, LOADING, READY };

    static engine::Ref<MirelVoicePlayer> Instance();
    void setup();
    void setVolume(float volume);
    void setEnable(bool isEnable);

    // Cue sheets. Loading one that is there or on its way is over at once; the forms with a callback also call it where
    // a load fails.
    engine::Stream<engine::Unit> loadVoiceAsset(const std::string& assetBundle, const std::string& acbFile,
                                                const std::string& cueSheet);
    engine::Stream<engine::Unit> loadVoiceAsset(base::Hash ownerId, AssetType type);
    void loadVoiceAsset(base::Hash ownerId, AssetType type, std::function<void()> callback);
    void loadVoiceAsset(const std::string& acbFile, std::function<void()> callback);
    AssetStatus getVoiceAssetStatus(const std::string& cueSheet) const;
    AssetStatus getVoiceAssetStatus(base::Hash ownerId, AssetType type) const;
    bool isLoadedVoiceAsset(const std::string& cueSheet) const {
        return getVoiceAssetStatus(cueSheet) == AssetStatus::READY;
    }
    bool isLoadedVoiceAsset(base::Hash ownerId, AssetType type) const {
        return getVoiceAssetStatus(ownerId, type) == AssetStatus::READY;
    }
    const AcbFileData* searchACBCueSheet(const std::string& cueSheet) const; // null: not there
    std::vector<std::string> getLoadedList() const;
    std::string getCueSheet(base::Hash ownerId, AssetType type) const;
    void removeVoiceAssetCueSheet(const std::string& cueSheet); // silences all voices
    void removeVoiceAsset(base::Hash ownerId, AssetType type);
    void removeVoiceAssetAll();

    // A speaker's new line takes the place and the handle of the one before; -1 speaks for nobody in particular.
    int playVoice(const std::string& cuesheet, const std::string& voiceId, int playerId);
    int playVoice(base::Hash ownerId, AssetType type, const std::string& voiceId, int playerId);
    bool IsPlaying() const { return !atomSources_.Active().empty(); }
    bool isPlayVoice(int handle) const;
    void stopVoice(int handle);
    void stopVoiceAll();

    // How loud the voices are, for lips: measured while the analyser is on.
    void setBusAnalyzer(bool isOn);
    float PeakLevel() const { return peakLevel_; }
    float RMSLevel() const { return rmsLevel_; }
    float PeakHoldLevel() const { return peakHoldLevel_; }

    void created() override;
    void eachLateUpdate() override;
    void destroyed() override;

private:
    AtomSourceHolder* holderFor(int playerId);

    AtomSourcePool atomSources_;
    std::vector<std::shared_ptr<AcbFileData>> acbFileData_; // in the order of their loads
    bool isActiveBusAnalyzer_ = false;
    float peakLevel_ = 0, rmsLevel_ = 0, peakHoldLevel_ = 0;
};

}
