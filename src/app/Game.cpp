#include "app/Game.h"
#include "app/AnalyzeLocalNotification.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/GameInput.h"
#include "app/GameRestarter.h"
#include "app/GraphicsSettingRegister.h"
#include "app/OptionParameters.h"
#include "app/SessionKeeper.h"
#include "app/Suppression.h"
#include "assets/Loader.h"
#include "avatar/AvatarAssetsCache.h"
#include "avatar/MirelAvatar.h"
#include "core/time/AppTime.h"
#include "engine/Pace.h"
#include "engine/Report.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Device.h"
#include "gfx/GlobalShaderParam.h"
#include "gfx/textures/TexClusterForImage.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/Schema.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/shop/GemShopWin.h"
#include "sound/CorePlayer.h"
#include "sound/MirelVoicePlayer.h"
#include "sound/Player.h"
#include "tables/GameTableStartup.h"
#include "ui/covers/Fader.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePages.h"
#include "ui/windows/FullscreenWindow.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

using engine::Routine;
using WebApi::Decoder::Api::User::GetProperty;

COMPONENT(Game)

Game::Game() = default;
Game::~Game() = default;

void Game::fields(engine::Fields& f) {
    f("mainCamera_", mainCamera_);
    f("vexilHeader_", vexilHeader_);
    f("uiCamera_", uiCamera_);
    f("safeAreaRect_", safeAreaRect_);
}

void Game::created() {
    Common::AnalyzeLocalNotification::clearAll();
    Common::GemShopWin::Body::setReprocceingPurchasing(false);
    ServiceLocator<Game>::set(this);
    ServiceLocator<::Fx::Fader>::Instance()->play(1, 0, false);
    if (vexilHeader_) vexilHeader_->setActive(true);
    ServiceLocator<GameRestarter>::create();
    if (AppInfo::DevType() == AppInfo::DevelopmentType::Dev) // developers are told at once what went wrong
        if (const auto* window = engine::ClassInfo::find("Sub.ExceptionWindow")) object()->addComponent(*window);
}

void Game::started() {
    engine::device().sleepTimeout = Configs::SleepTimeOut();
    Common::AppTime::Instance();
    ServiceLocator<GameInput>::create();
    Common::Avatar::MirelAvatar::IsUnloadBattleModeDisableObjectMeshData = IsLowMemory();
    start(setup());
}

// --- set-up

static engine::Stream<base::Value> askForPlayer() {
    WebApi::Caller::Map flags;
    for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) flags.set(block, true);
    return WebApi::Caller::api_user_get_property(flags).map(
        [](const GetProperty& answer) { return answer.CoreJson(); });
}

Routine Game::setup() {
    engine::Pace::Work hurry = engine::Pace::hurry(); // behind the cover, where each step takes a frame
    if (auto* foreground = Foreground::Instance()) foreground->setConcealActive(true);
    co_await engine::nextFrame();
    ServiceLocator<::Fx::Fader>::Instance()->play(0, 0, false);
    co_await engine::nextFrame();

    IO::Loader::LoadingPriority(IO::Loader::LoadingPriorityType::High);
    const bool isFirstEvent = ServiceLocator<Config::SessionKeeper>::Instance()->IsFirstEvent;
    if (isFirstEvent) Common::UniversalFader::Tips::Instance().open(FirstTipsId().value);
    auto sound = ::Sound::Player::setupAsObservable().run();
    auto connecting = isFirstEvent ? nullptr : Common::showLoading(Common::LoadingEffect::Type::Connecting);
    auto endEffect = [connecting] {
        if (connecting) connecting->end();
    };
    auto restart = ServiceLocator<GameRestarter>::Instance()->OnRestartAsObservable().first().subscribe(
        [endEffect](engine::Unit) { endEffect(); });
    Common::FullscreenWindow::RootFrame::staticSetup(transform(), nullptr);
    ServiceLocator<Common::Suppression>::create();

    hurry = nullptr; // the player may be asked to try again
    try {
        auto [tables, player] =
            co_await engine::whenAll(Singleton<GameTableStartup>::Instance()->setupAsync(), askForPlayer())
                .bindTo(this);
        co_await sound;
        if (const auto core = Configs::SoundCorePlayer())
            core->object()->getOrAdd<::Sound::MirelVoicePlayer>()->setup();
        hurry = engine::Pace::hurry();
        takeOver(player);
        restart.dispose();
        endEffect();
        co_await engine::nextFrame();
        applySettings();
        co_await engine::nextFrame();
        beginPages();
    } catch (...) {
        engine::reportCurrent("setting the game up");
        ServiceLocator<GameRestarter>::Instance()->notifyForce("");
    }
}

// What the server has told of the player.
void Game::takeOver(const base::Value& property) {
    auto result = GetProperty(property).Result();
    Singleton<Config::OptionParameters>::Instance()->setup(result.Setting());
    engine::device().sleepTimeout = Configs::SleepTimeOut(); // the option for it is known only now
    UserStatus::Instance()->updateUserParams(result);
    Singleton<Common::GachaPtWin::Manager>::Instance()->init();
}

void Game::applySettings() {
    if (!mainCamera_) mainCamera_ = engine::Object::find("Main Camera");
    if (mainCamera_) engine::destroy(mainCamera_);
    mainCamera_ = nullptr;
    auto graphics = Singleton<Config::GraphicsSettingRegister>::Instance();
    graphics->setQuality(*Singleton<Config::OptionParameters>::Instance());
    ServiceLocator<Config::SessionKeeper>::Instance()->OnRefreshKeepAliveContainer().bindTo(object()).subscribe(
        [this](const Config::SessionKeeper::MaintenanceStatus& status) {
            if (!status) return;
            if (auto suppression = ServiceLocator<Common::Suppression>::InstanceOrNull()) suppression->update(status);
            OperationalMessage = status.Result().OperationalMessage().value_or("");
        });
    graphics->apply(false, false);
}

void Game::beginPages() {
    using Page = Pages::Frame::BootupPage::Page;
    Pages::Frame::BootupPage::startPage_g = Lessons::isLearning() ? Page::Tutorial : Page::Home;
    begin(phaseHomePage());
}

void Game::begin(Routine firstPhase) {
    mainFunction_ = std::move(firstPhase);
    step(mainFunction_);
}

// --- each frame

// A phase that fails would leave the player without any way on.
bool Game::step(Routine& routine) {
    try {
        return routine.step();
    } catch (...) {
        engine::reportCurrent("a phase of the game");
        ServiceLocator<GameRestarter>::Instance()->notifyForce("");
        return false;
    }
}

void Game::eachUpdate() {
    Common::GlobalShaderParam::Updater::update();
    if (memoryFunction_) {
        if (step(memoryFunction_)) return;
        memoryFunction_ = {};
    }
    if (texManager_) texManager_->update();
    if (!mainFunction_ || step(mainFunction_)) return;
    mainFunction_ = std::exchange(requestFunction_, {});
    requestMemoryRefresh();
}

TexClusterForImage::ManagerRoot* Game::TexManager() {
    auto game = Instance();
    if (!game) return nullptr;
    if (!game->texManager_) {
        using Size = AppInfo::MemorySizeType;
        const Size size = AppInfo::SystemMemorySizeType();
        const int64_t limit = size <= Size::Low      ? 2'097'152
                              : size == Size::Middle ? 4'194'304
                              : size == Size::Hi     ? 8'388'608
                                                     : 10'485'760;
        game->texManager_ = std::make_unique<TexClusterForImage::ManagerRoot>(limit);
    }
    return game->texManager_.get();
}

void Game::destroyed() {
    Common::GemShopWin::Body::setReprocceingPurchasing(false);
    if (Instance().get() == this || !Instance()) ServiceLocator<Game>::clear();
    using AssetsCache = Singleton<Common::Avatar::AvatarAssetsCache>;
    if (AssetsCache::Valid()) {
        AssetsCache::Instance()->Dispose();
        AssetsCache::clear();
    }
    using Graphics = Singleton<Config::GraphicsSettingRegister>;
    if (Graphics::Valid()) {
        Graphics::Instance()->clear();
        Graphics::clear();
    }
    if (texManager_) texManager_->Dispose();
    texManager_.reset();
    for (Routine* phase : {&memoryFunction_, &mainFunction_, &requestFunction_}) *phase = {}; // they hold this object
    ::Sound::Player::clear();
}

void Game::appPause(bool isPause) {
    isPause_ = isPause;
    using Options = Singleton<Config::OptionParameters>;
    if (Options::Valid()) Options::Instance()->updateTime(!isPause);
    if (!isPause) Common::AnalyzeLocalNotification::clearAll();
}

void Game::appQuit() {
    using Options = Singleton<Config::OptionParameters>;
    if (!isPause_ && Options::Valid()) Options::Instance()->updateTime(false);
}
