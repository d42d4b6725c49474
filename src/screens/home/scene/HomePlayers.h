#pragma once
#include "scenario/ScenarioPlayer.h"

namespace Scenario {

class ScenarioPlayerHome;

// Plays the scene of the character in front: what she does when she is touched, and so on.
class ScenarioPlayerHomeAction : public ScenarioPlayer {
public:
    bool isUIVisibled() const; // a chat of hers is on the screen
    void closeUIModule();
    bool playAvatarAnim(base::Hash handle, base::Hash state, float transDuration, float normalizedTime) override;

protected:
    std::optional<bool> VexilHeaderVisOverride() const override { return std::nullopt; }
    VoiceAsset VoiceAssetType() const override { return VoiceAsset::Home; }
    LoadEffect onLoadEffect() override { return nullptr; }
    engine::Routine open() override;
    engine::Routine close(bool forceClose) override;

private:
    engine::Ref<ScenarioPlayerHome> parent_; // while a scene plays
};

// Plays the small games that home can begin.
class ScenarioPlayerHomeGame : public ScenarioPlayer {
protected:
    VoiceAsset VoiceAssetType() const override { return VoiceAsset::Home; }
    LoadEffect onLoadEffect() override { return nullptr; }
    engine::Routine open() override;
    engine::Routine close(bool forceClose) override;

private:
    engine::Ref<ScenarioPlayerHome> parent_;
};

}
