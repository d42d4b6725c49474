#pragma once
#include "app/ConfigsParameters.h"
#include "engine/Component.h"

namespace Sandbox::MirelViewer {

// The game's answers to the configuration, but for what hangs on a player: her options, her game service, and lists of
// files that are newer than the others.
class ConfigsParameters : public ::Config::ConfigsParameters {
public:
    int SleepTimeOut() const override { return IParameters::SleepTimeOut(); }
    IO::AssetDataBaseUpdaterBase* AssetDataBaseUpdater() const override;
    SocialService::SocialServiceUtility* SocialServiceUtility() const override;
};

// Stands in each scene of the viewer, and goes at once. Where the game runs already, its configuration stays.
class GameInitializer : public engine::Component {
public:
    void created() override;

private:
    static inline bool isInitialized_g = false;
};

}
