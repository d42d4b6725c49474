#pragma once
#include "net/webapi/records/Festa.h"
#include "scenario/ScenarioPlayer.h"
#include <deque>

namespace Scenario {

// Plays the script of a festa's page as long as that is open. The script asks for what happens on the page, and how far
// the player is.
class ScenarioPlayerFesta : public ScenarioPlayer {
public:
    enum class EventId { None, FrameIn, FrameOut, GetReward, ShowReward };

    // As the page has it from the server.
    struct FesPrm {
        base::Hash FesId;
        WebApi::Decoder::CommonFestaType FesData;
        WebApi::Decoder::CommonUserFestaType UserFesData;
        WebApi::Records<WebApi::Decoder::CommonFestaScenarioType> FesScenarios;
        WebApi::Decoder::CommonFestaProductType Product; // of a festa where something is built
        WebApi::Records<WebApi::Decoder::CommonFestaFacilityType> Facilities;
        std::string lvUpProductId, lvUpFacilityId; // that rose last

        bool isBuildFesta() const { return Product && Facilities; }
        int getProductLevel() const;
        int getFacilityLevel(const std::string& id) const;
        int getFacilityLevel(int number) const; // of the player's own
    } fesParam_;

    void setup(std::string scriptName) { scriptName_ = std::move(scriptName); }
    void requestEvent(EventId event);
    void play();
    void fields(engine::Fields& f) override;

protected:
    std::optional<bool> VexilHeaderVisOverride() const override { return std::nullopt; }
    VoiceAsset VoiceAssetType() const override { return VoiceAsset::Home; }
    engine::Transform* StageParent() const override { return stageRoot_; }
    LoadEffect onLoadEffect() override { return nullptr; }
    void setLoadEffectEnabled(const ScrArg& enabled) override;
    void unloadResources() override;
    void bind(FunctionUtil::FunctionBinder& binder) override;

private:
    engine::Ref<engine::Transform> stageRoot_;
    std::string scriptName_;
    std::deque<EventId> eventList_;
};
ENUM_NAMES(ScenarioPlayerFesta::EventId, {"None", 0}, {"FrameIn", 1}, {"FrameOut", 2}, {"GetReward", 3},
           {"ShowReward", 4})

}
