/*
 * Runs the game as one phase at a time, pages or a battle, and clears up between them. The create
 * methods hand a routine to requestFunction, which keeps it and clears isExecute_; the loop at the
 * end of the running page or battle phase sees that, and the phase destroys what it made. Each of
 * these phases sets the flag again itself, once its loading is done. What a battle needs travels
 * in UserStatus, and the page to open in a static, not as arguments.
 */
#include "app/Game.h"
#include "app/GraphicsSettingRegister.h"
#include "app/OptionParameters.h"
#include "app/RegularGarbageCollector.h"
#include "assets/Loader.h"
#include "assets/SceneResources.h"
#include "avatar/AvatarAssetsCache.h"
#include "battle/Battle.h"
#include "battle/BattleStartSetting.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/containers/TemporaryListPool.h"
#include "core/time/AppTime.h"
#include "engine/Pace.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Memory.h"
#include "engine/widgets/EventSystem.h"
#include "gfx/textures/TexClusterForImage.h"
#include "platform/TrevokFoxPlugin.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/result/PlayedQuest.h"
#include "screens/room/ConnectionStatus.h"
#include "screens/shop/GemShopWin.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "tables/MessageTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/AutoSafeAreaRectTransform.h"
#include "ui/covers/UniversalFader.h"
#include "ui/input/InputEffect.h"
#include "ui/pages/FramePages.h"
#include "ui/pages/PageRoot.h"
#include "ui/pages/VexilHeader.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

using engine::Routine;
using Page = Pages::Frame::BootupPage::Page;

// Phases are stepped by hand: each wait costs one frame, whatever it names.

static void openOn(Game& game, Page page, Routine phase) {
    // The page goes through a static because all these openings share phaseHomePage, which takes
    // no arguments. Page and routine are replaced together, so of two requests in a row the later
    // one counts for both.
    Pages::Frame::BootupPage::startPage_g = page;
    game.requestFunction(std::move(phase));
}

void Game::requestFunction(Routine function) {
    // Nothing is cut off here: the cleared flag only lets the waiting loop of the running phase
    // run out, so that the phase can still tidy up after itself.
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

void Game::createBattle() {
    const auto& setting = UserStatus::Instance()->battleSetting;
    if (!setting || !setting->stageTable) return Diagnostics::Error::stop("no stage to begin a battle with");
    const int stageType = setting->stageTable->getStageType(setting->stageCode);
    // Types up to 99 are battles: 99 leads to phaseBattle, 100 to phaseMiniGame(100). Without a
    // setting or a stage table the method has returned above, and no phase is requested.
    requestFunction(stageType > 99 ? phaseMiniGame(stageType) : phaseBattle());
}

// --- memory

// Behind a cover, so there is time for all of it.
Routine Game::unloadResources() {
    co_await RegularGarbageCollector::unloadResourcesInfinity();
    // Second, so that what the unloading has just freed can be given back too.
    engine::giveBackMemory();
}

Routine Game::memoryFresh() { co_await unloadResources(); }

// Kept apart from requestFunction_, so asking for memory neither replaces a requested phase nor
// ends the running one.
void Game::requestMemoryRefresh() { memoryFunction_ = memoryFresh(); }

engine::Stream<engine::Unit> Game::gcCollectAsObservable() {
    // Deferred: the work is done when somebody subscribes, not when the stream is asked for. The
    // caches let go of their things before the bundles are searched for unused ones.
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
    // Both subscriptions are needed: the outer one waits a frame, the inner one sets the deferred
    // work going.
    engine::oneFrame().subscribe([](engine::Unit) { gcCollectAsObservable().subscribe(); });
}

void Game::setTutorialStatusForce() {
    // A reference, so that the steps are made in the user's own data. The loop has no other way
    // out than isLearning() turning false, which advanceMainNext has to bring about.
    auto& tutorial = UserStatus::Instance()->tutorialData;
    while (Lessons::isLearning()) tutorial.advanceMainNext();
}

static void releaseAvatarCacheIfLow() {
    using AssetsCache = Singleton<Common::Avatar::AvatarAssetsCache>;
    if (Game::IsLowMemory() && AssetsCache::Valid()) AssetsCache::Instance()->release2ndCache();
}

static void clearSelection() {
    if (auto* events = engine::EventSystem::current()) events->setSelected(nullptr);
}

static void showHeader(bool visible) {
    if (auto header = Common::VexilHeader::Root::Instance()) header->IsVisible = visible;
}

static void placeMessages(bool isOverBattle) {
    if (auto header = Common::VexilHeader::Root::Instance()) header->isOverBattle = isOverBattle;
}

// --- pages

Routine Game::phaseHomePage() {
    // Held only while the pages are prepared. It is let go before the loop below, which lasts as
    // long as the player stays on the pages.
    engine::Pace::Work hurry = engine::Pace::hurry();
    const auto options = Singleton<Config::OptionParameters>::Instance();
    // A battle or a story before it may have left it otherwise.
    Core::SafeArea::AutoSafeAreaRectTransform::setForceSet9x16(options->IsForce9x16Mode.value() == 1);
    Common::AppTime::Instance()->play(); // a battle that was lost or left in a pause has stopped it
    TrevokFox::TrevokFoxPlugin::TrackSession();
    IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::Low);
    releaseAvatarCacheIfLow();
    clearSelection();
    // After the avatar cache and the selection have been let go, so that what they held can be
    // unloaded with the rest.
    co_await unloadResources();

    Container::TemporaryListPool<>::clear();
    co_await engine::nextFrame();
    // A mini game applies (true, false) and a battle (true, true), so this has to be set anew on
    // each way back to the pages.
    Singleton<Config::GraphicsSettingRegister>::Instance()->apply(false, false);
    co_await engine::nextFrame();
    ::Sound::Player::setAutoBGMCache(true);
    co_await engine::nextFrame();

    // From here on what leavePages switched off comes back: the header, the purchases and, if the
    // player's option allows it, the tap effect.
    showHeader(true);
    Sub::Fx::InputEffect::setEnable(options->IsTapEffect.value());
    Common::ConnectionStatus::Overlay::Handler::hide(true);
    Common::GemShopWin::Body::setReprocceingPurchasing(true);
    // If create() already asks for another phase, requestFunction clears the flag and the loop
    // below is passed without a wait. Set after create(), the flag would hide that request and the
    // pages would stay.
    isExecute_ = true; // first: a page can lead on at once
    engine::Ref<Pages::PageRoot> pages = Pages::PageRoot::create(safeAreaRect_ ? safeAreaRect_.get() : transform());
    pages->transform()->setFirst(); // the header lies over it
    hurry = nullptr;
    while (isExecute_) co_await engine::nextFrame();
    if (pages) engine::destroyNow(pages->object());
}

// --- battles

// How battles and mini games begin: nothing of the pages goes on beside them.
Routine Game::leavePages() {
    Common::GemShopWin::Body::setReprocceingPurchasing(false);
    showHeader(false);
    Sub::Fx::InputEffect::setEnable(false);
    co_await engine::nextFrame();
    ::Sound::Player::setAutoBGMCache(false);
    if (auto voices = ::Sound::MirelVoicePlayer::Instance()) voices->setBusAnalyzer(false);
    releaseAvatarCacheIfLow();
    // Before the callers unload resources, so that those of the home stage can go with them.
    Scenario::Home::HomeStageManager::destroy();
    co_await engine::nextFrame();
}

// Unused textures go on any device that IsLowMemory() counts as low, the message table only on
// VeryLow ones. The overlay shown for an online battle is hidden again by phaseHomePage.
void Game::makeRoomForBattle(const BattleStartSetting& setting) {
    if (setting.isOnlineMode) Common::ConnectionStatus::Overlay::Handler::show(true);
    if (auto* textures = TexManager(); textures && IsLowMemory()) textures->unloadUnused();
    if (AppInfo::SystemMemorySizeType() == AppInfo::MemorySizeType::VeryLow) Singleton<MessageTableAccessor>::clear();
}

static engine::RoutineOf<Battle*> loadBattle() {
    auto source = SceneResources::loadAsync<engine::Object>("battle");
    // The exception comes out in phaseBattle, where it awaits this routine, before there is a
    // battle to set up.
    if (!source) throw std::runtime_error("there is no template battle");
    co_return engine::instantiate(co_await *source)->get<Battle>();
}

Routine Game::phaseBattle() {
    engine::Pace::Work hurry = engine::Pace::hurry();
    co_await leavePages();

    using SafeArea = Core::SafeArea::AutoSafeAreaRectTransform; // a battle has the whole screen
    // The forced 9:16 shape is off just for the call of apply and then put back: with the option
    // on, the flag goes true, false, true. No co_await lies in between, so no frame passes with
    // the changed flag.
    const bool isForced = SafeArea::ForceSet9x16();
    SafeArea::setForceSet9x16(false);
    Singleton<Config::GraphicsSettingRegister>::Instance()->apply(true, true);
    SafeArea::setForceSet9x16(isForced);
    co_await engine::nextFrame();

    const auto setting = UserStatus::Instance()->battleSetting;
    makeRoomForBattle(*setting);
    using Common::UniversalFader::Tips, Common::UniversalFader::TransitionFade;
    const Pages::Frame::StageResult::PlayedQuest quest(setting->questType, setting->questInfo);
    Tips::Instance().open(quest.tips.value, [] { // what there is to read while the battle loads
        Tips::cacheClear();
        TransitionFade::cacheClear();
    });
    clearSelection();
    co_await unloadResources();

    Container::TemporaryListPool<>::clear();
    engine::Ref<Battle> battle = co_await loadBattle();
    placeMessages(true);
    hurry = nullptr;   // the battle tells by itself
    isExecute_ = true; // first: a room whose quest has ended leads back at once
    battle->setup(setting, UserStatus::Instance()->btlResult);
    // The near plane belongs to the UI camera, which outlives the battle: it is remembered here
    // and put back after the loop, else the pages would be drawn with the battle's value of 3.
    const float near = uiCamera_ ? uiCamera_->nearPlane() : 0;
    if (uiCamera_) uiCamera_->setNearPlane(3);
    while (isExecute_) co_await engine::nextFrame();
    if (uiCamera_) uiCamera_->setNearPlane(near);
    placeMessages(false);
    if (battle) engine::destroyNow(battle->object());
}
