#include "app/Game.h"
#include "app/GraphicsSettingRegister.h"
#include "app/NotYetBuilt.h"
#include "app/OptionParameters.h"
#include "app/RegularGarbageCollector.h"
#include "assets/Loader.h"
#include "core/TemporaryListPool.h"
#include "engine/Bundle.h"
#include "engine/EventSystem.h"
#include "platform/TrevokFoxPlugin.h"
#include "screens/PageRoot.h"
#include "sound/Player.h"
#include "user/UserStatus.h"

using engine::Routine;
using Page = Pages::Frame::BootupPage::Page;

// Phases are stepped by hand: each wait costs one frame, whatever it names.

static void openOn(Game& game, Page page, Routine phase) {
    Pages::Frame::BootupPage::startPage_g = page;
    game.requestFunction(std::move(phase));
}

void Game::requestFunction(Routine function) {
    isExecute_ = false;
    requestFunction_ = std::move(function);
}

void Game::createForceTutorial() { openOn(*this, Page::Tutorial, phaseHomePage()); }
void Game::createHomeTopPage() { openOn(*this, Page::Home, phaseHomePage()); }
void Game::createForceTopQuestTopPage() { openOn(*this, Page::Quest, phaseHomePage()); }
void Game::createForceTopUpdatePage() { openOn(*this, Page::Quest, phaseHomePage()); }
void Game::createForceTopBattleStartingPage() { openOn(*this, Page::BattleStarting, phaseHomePage()); }
void Game::createForceTopMultiTopPage() { openOn(*this, Page::Multi, phaseHomePage()); }
void Game::createForceTutorialStageResultPage() { openOn(*this, Page::Result, phaseHomePage()); }
void Game::createForceTopSingleStageResultPage() { openOn(*this, Page::Result, phaseHomePage()); }
void Game::createForceTopMultiStageResultPage() { openOn(*this, Page::ResultMulti, phaseHomePage()); }

void Game::createBattle() {} // there are no battles yet

// --- memory

Routine Game::unloadResources() {
    auto isOver = std::make_shared<bool>(false);
    RegularGarbageCollector::unloadResources([isOver] { *isOver = true; });
    while (!*isOver) co_await engine::nextFrame();
}

Routine Game::memoryFresh() { co_await unloadResources(); }

void Game::requestMemoryRefresh() { memoryFunction_ = memoryFresh(); }

engine::Stream<engine::Unit> Game::gcCollectAsObservable() {
    return engine::Stream<engine::Unit>::defer([] {
        if (AppInfo::SystemMemorySizeType() == AppInfo::MemorySizeType::VeryLow) {
            using AssetsCache = Singleton<Common::Avatar::AvatarAssetsCache>;
            if (AssetsCache::Valid()) AssetsCache::Instance()->release2ndCache();
            if (auto* textures = TexManager()) textures->unloadUnused();
        }
        AppInfo::releseURLCache();
        engine::Bundle::unloadUnused();
        return engine::unit();
    });
}

void Game::gcCollect() {
    engine::oneFrame().subscribe([](engine::Unit) { gcCollectAsObservable().subscribe(); });
}

void Game::setTutorialStatusForce() {
    auto& tutorial = UserStatus::Instance()->tutorialData;
    while (tutorial.CurMainProg() && tutorial.CurMainProg()->Next()) tutorial.advanceMainNext();
}

static void releaseAvatarCacheIfLow() {
    using AssetsCache = Singleton<Common::Avatar::AvatarAssetsCache>;
    if (Game::IsLowMemory() && AssetsCache::Valid()) AssetsCache::Instance()->release2ndCache();
}

static void clearSelection() {
    if (auto* events = engine::EventSystem::current()) events->setSelected(nullptr);
}

// --- pages

Routine Game::phaseHomePage() {
    TrevokFox::TrevokFoxPlugin::TrackSession();
    IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::Low);
    releaseAvatarCacheIfLow();
    clearSelection();
    co_await unloadResources();

    Container::TemporaryListPool<>::clear();
    co_await engine::nextFrame();
    Singleton<Config::GraphicsSettingRegister>::Instance()->apply(false, false);
    co_await engine::nextFrame();
    ::Sound::Player::setAutoBGMCache(true);
    co_await engine::nextFrame();

    Common::VexilHeader::Root::IsVisible = true;
    Sub::Fx::InputEffect::setEnable(Singleton<Config::OptionParameters>::Instance()->IsTapEffect.value());
    Common::ConnectionStatus::Overlay::Handler::hide(true);
    Common::GemShopWin::Body::setReprocceingPurchasing(true);
    engine::Ref<Pages::PageRoot> pages = Pages::PageRoot::create(safeAreaRect_ ? safeAreaRect_.get() : transform());
    isExecute_ = true;
    while (isExecute_) co_await engine::nextFrame();
    if (pages) engine::destroyNow(pages->object());
}
