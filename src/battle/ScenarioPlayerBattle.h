#pragma once
#include "scenario/ScenarioPlayer.h"

namespace Scenario {

// Plays talks over a battle, which pauses and resumes it. It leaves music, header and screen alone.
class ScenarioPlayerBattle : public ScenarioPlayer {
public:
    void created() override;
    void destroyed() override;
    void eachLateUpdate() override;

protected:
    std::optional<bool> VexilHeaderVisOverride() const override { return std::nullopt; }
    VoiceAsset VoiceAssetType() const override { return VoiceAsset::Battle; }
    LoadEffect onLoadEffect() override { return nullptr; }
    engine::Routine closeComeback(bool forceClose) override;
    bool isClick() override;
    engine::Routine renderMessageWindow(engine::Ref<EffectiveText> text, std::string message, Setting setting,
                                        engine::Ref<EffectiveText> body) override;
    void bind(FunctionUtil::FunctionBinder& binder) override;

private:
    void bindVoices(FunctionUtil::FunctionBinder& binder);

    bool isClickOverride_ = false; // any press leads on
    float clickIgnoreTime_ = 0;    // but not for so long
    Slots btlVoiceLoadHandle_;     // they stay loaded after the talk
};

}
