#include "app/GameInitializer.h"
#include "app/Configs.h"
#include "app/ConfigsParameters.h"
#include "app/GameRestarter.h"
#include "app/RetryErrorNotifier.h"
#include "app/SoundConfigsParameters.h"
#include "assets/SceneResources.h"
#include "avatar/AvatarAssetsCache.h"
#include "core/ServiceLocator.h"
#include "engine/Random.h"
#include "engine/World.h"
#include "engine/machine/Device.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/PageBase.h"

COMPONENT(GameInitializer)

void GameInitializer::fields(engine::Fields& f) { f("reactiveObjects_", reactiveObjects_); }

bool GameInitializer::IsResourceLoadScene() {
    const std::string& scene = engine::World::sceneName();
    return scene.starts_with("game") || scene.starts_with("battleTest") || scene.starts_with("mirelScriptViewer");
}

void GameInitializer::setup() {
    ServiceLocator<RetryErrorNotifier>::create();
    ServiceLocator<GameRestarter>::create();

    static bool isInitialized_g = false;
    if (isInitialized_g) return;
    engine::Random::seed(uint32_t(engine::device().localNow().clock & 0xFFFF));
    Configs::initialize(std::make_unique<Config::ConfigsParameters>());
    ::Sound::PlayerConfigEngine::initialize(std::make_unique<Config::SoundConfigsParametersEngine>());
    ::Sound::PlayerConfigAdx::initialize(std::make_unique<Config::SoundConfigsParametersAdx>());
    isInitialized_g = true;
}

void GameInitializer::created() {
    setup();
    if (!IsResourceLoadScene()) return;
    SceneResources::setAdditionalLocalAssetFileName([] {
        return std::vector{Config::SoundConfigsParametersAdx::AcfFilePath(),
                           Config::SoundConfigsParametersAdx::AcbFilePath(),
                           Common::Avatar::AvatarAssetsCache::AllStatesAnimationControllerPath()};
    });
    Pages::PageBase::faderGetter_g = []() -> ::Fx::IFader* { return Foreground::Instance()->UniversalFader(); };
}

void GameInitializer::started() {
    if (!IsResourceLoadScene()) return;
    for (auto& held : reactiveObjects_) {
        if (held) held->setActive(true);
    }
    showLoadingIcon();
    engine::destroy(object());
}

void GameInitializer::showLoadingIcon() {
    using enum Common::LoadingEffect::Type;
    std::vector effects{Common::showLoading(Loading), Common::showLoading(SetupBattle)};
    ServiceLocator<::Fx::Fader>::Instance()->play(0, 0, false);

    auto end = [effects] {
        for (auto& effect : effects) effect->end();
    };
    SceneResources::IsRestored()
        .stream()
        .where([](bool isRestored) { return isRestored; })
        .map([](bool) { return engine::Unit{}; })
        .merge(ServiceLocator<GameRestarter>::Instance()->OnRestartAsObservable())
        .first()
        .subscribe([end](engine::Unit) { end(); });
}
