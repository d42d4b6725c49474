#pragma once
#include "base/Hash.h"
#include "engine/Component.h"
#include <functional>

namespace Sound {

// The voices of the characters. There is none yet.
class MirelVoicePlayer : public engine::Component {
public:
    static engine::Ref<MirelVoicePlayer> Instance() { return nullptr; }
    void setup() {}
    void setVolume(float) {}
    void setEnable(bool) {}
    void setBusAnalyzer(bool) {}

    enum class AssetType { Battle, Scenario, Strengthen, Home };
    void loadVoiceAsset(base::Hash /*actressId*/, AssetType, const std::function<void()>& callback) { callback(); }
    void loadVoiceAsset(const std::string& /*acbFile*/, const std::function<void()>& callback) { callback(); }
    void removeVoiceAssetAll() {}
    int playVoice(const std::string& /*cuesheet*/, const std::string& /*voiceId*/, int /*playerId*/) { return -1; }
    bool isPlayVoice(int /*handle*/) const { return false; }
    void stopVoice(int /*handle*/) {}
};

}
