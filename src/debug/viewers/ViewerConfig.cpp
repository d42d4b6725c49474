#include "debug/viewers/ViewerConfig.h"
#include "app/GameInitializer.h"
#include "assets/AssetDataBaseUpdaterBase.h"
#include "core/Singleton.h"
#include "engine/Object.h"
#include "platform/SocialServiceUtility.h"

COMPONENT(Sandbox::MirelViewer::GameInitializer)

namespace Sandbox::MirelViewer {

IO::AssetDataBaseUpdaterBase* ConfigsParameters::AssetDataBaseUpdater() const {
    return &*Singleton<IO::AssetDataBaseUpdaterBase>::Instance();
}
SocialService::SocialServiceUtility* ConfigsParameters::SocialServiceUtility() const {
    return &*Singleton<SocialService::SocialServiceUtilityMock>::Instance();
}

void GameInitializer::created() {
    if (!std::exchange(isInitialized_g, true)) Configs::initialize(std::make_unique<ConfigsParameters>());
    ::GameInitializer::setup(); // sound, and whoever hears of errors; the configuration is there already
    engine::destroy(object());
}

}
