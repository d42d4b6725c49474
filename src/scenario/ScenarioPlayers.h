#pragma once
#include "scenario/ScenarioPlayer.h"

// Players that differ little from the plain one.
namespace Scenario {

// Of quests: a service, since it outlives its page. Its scripts can begin the shooting game.
class ScenarioPlayerQuest : public ScenarioPlayer {
public:
    static engine::Ref<ScenarioPlayerQuest> Instance();

protected:
    void bind(FunctionUtil::FunctionBinder& binder) override;

private:
    engine::Routine startShootingGame();
};

// Of hints: its window stays open from line to line.
class ScenarioPlayerTutorial : public ScenarioPlayer {
public:
    static ScenarioPlayerTutorial* createPlayer(engine::Transform* parent);

protected:
    std::optional<bool> VexilHeaderVisOverride() const override { return std::nullopt; }
    bool ReopenMessage() const override { return false; }
    LoadEffect onLoadEffect() override { return nullptr; }
};

// Of the laboratory, on the stage of its page.
class ScenarioPlayerLaboratory : public ScenarioPlayer {
public:
    void setup(PageCommon::TheaterStage* stage);

protected:
    engine::Routine open() override;
    std::optional<bool> VexilHeaderVisOverride() const override { return std::nullopt; }
    VoiceAsset VoiceAssetType() const override { return VoiceAsset::Home; }
    LoadEffect onLoadEffect() override { return nullptr; }
};

}
