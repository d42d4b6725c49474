#include "boot/Login.h"
#include "app/AccountHolder.h"
#include "app/AnalyzeLocalNotification.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "app/GameRestarter.h"
#include "app/GameRestarterDialog.h"
#include "app/LoginHostSelector.h"
#include "app/ResolutionAdjuster.h"
#include "app/SceneChanger.h"
#include "app/SessionKeeper.h"
#include "assets/AssetDataBase.h"
#include "assets/Loader.h"
#include "base/Format.h"
#include "boot/LoginLimitUI.h"
#include "boot/MaintenanceWindow.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "boot/VersionupWindow.h"
#include "core/CrashlyticsReporter.h"
#include "core/ServerClock.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "gfx/Fader.h"
#include "net/webapi/Client.h"
#include "platform/Native.h"
#include "platform/TrevokFoxPlugin.h"
#include "tables/PregameDefinesTableAccessor.h"
#include "ui/LoadingMark.h"

using Common::showLoading;
using engine::Routine;
using engine::seconds;
using Title::ResourcesSimpleDialog;
using Effect = Common::LoadingEffect::Type;

COMPONENT(Login)

static constexpr const char* lastVersionupCheck_g = "LastVersionupCheck";
static constexpr const char* nextSceneName_g = "title";

void Login::fields(engine::Fields& f) {
    f("limitUi_", limitUi_);
    f("dialogRoot_", dialogRoot_);
}

void Login::created() {
    ServiceLocator<IO::Loader>::create();
    ServiceLocator<GameRestarter>::create();
}

void Login::destroyed() { limitUi_ = nullptr; }

static Routine uncover() {
    auto fader = ServiceLocator<Fx::Fader>::Instance();
    fader->play(0, 0.5f, false);
    co_await fader->fading();
}

void Login::started() {
    static bool isDefaultResolutionInitialize_g = false;
    if (!std::exchange(isDefaultResolutionInitialize_g, true)) ResolutionAdjuster::DefaultResolution::initialize();
    Native::SetupLocalNotification();
    Common::AnalyzeLocalNotification::clearAll();
    CrashlyticsReporter::EnableReport();
    Singleton<Config::AccountHolder>::Instance()->load();

    std::vector effects{showLoading(Effect::Loading), showLoading(Effect::SetupBattle)};
    auto boot = [self = engine::Ref<Login>(this), effects](bool isSucceeded) {
        for (auto& effect : effects) effect->end();
        if (self) self->start(self->transition(isSucceeded, nextSceneName_g));
    };
    Singleton<Boot::LoginHostSelector>::Instance()->process(boot, uncover(), AppInfo::IsRelease());
}

void Login::restart() {
    if (SceneChanger::process("restart", 0.125f)) return;
    SceneChanger::reset();
    engine::World::loadScene("restart");
}

Routine Login::transition(bool, std::string sceneName) {
    Title::ResourcesSound::setup();
    co_await recoverAccount();
    if (!Configs::UserId()) co_await waitInQueue();
    for (bool isPassed = false;;) {
        co_await checkLoginStatus(&isPassed);
        if (isPassed) break;
        co_await seconds(2);
    }
    TrevokFox::TrevokFoxPlugin::Init();
    TrevokFox::TrevokFoxPlugin::TrackInstall();
    Native::CheckReferrerSendToAppBrowser();
    if (Configs::UserId() && !Config::AccountHolder::IsRefused()) co_await printAccountStatus();
    for (const char* known : {"login", "title", "install", "game", "game2"})
        if (sceneName == known) SceneChanger::process(sceneName, 0);
}

Routine Login::recoverAccount() {
    auto account = Singleton<Config::AccountHolder>::Instance();
    if (Configs::UserId() || !account->HashAccount) co_return;
    account->recovery();
    if (!Configs::UserId()) co_return;
    co_await GameRestarterDialog::create(base::format(Configs::getErrorMessageStr("ERROR_MSG_ACCOUNT_RECOVERY")),
                                         nullptr);
}

// --- what the server says before anybody logs in

engine::Stream<Login::Status> Login::getServerStatus(bool ignoreError, bool useCache) {
    const bool isFresh = engine::Time::realtime() - lastCachingTime_ < API_INTERVAL;
    if (serverStatusCache_ && (isFresh || useCache)) return engine::Stream<Status>::value(serverStatusCache_);

    auto connecting = showLoading(Effect::Connecting);
    return engine::Stream<Status>::create([=, self = engine::Ref<Login>(this)](engine::Observer<Status> observer) {
        auto take = [=](const Status& status) {
            connecting->end();
            if (self) {
                self->lastCachingTime_ = engine::Time::realtime();
                self->serverStatusCache_ = status;
            }
            observer.next(status);
        };
        auto ask = [=](WebApi::Client& client) {
            client.getServerStatus(ignoreError)
                .subscribe(
                    take, [observer](std::exception_ptr e) { observer.fail(e); }, [observer] { observer.complete(); });
        };
        WebApi::Client::createQueue(ask, WebApi::Client::QueueType::sequential);
        return engine::Subscription();
    });
}

// Errors are reported: whoever hears of them shows the player a notice and tries again, or restarts.
Routine Login::askStatus(Status* status) {
    auto answer = getServerStatus(false, false).run();
    co_await answer;
    if (answer.result()) *status = *answer.result();
}

static std::optional<std::pair<int64_t, int64_t>> exceededLimit(const Login::Status& status) {
    auto online = status.Result().OnlineCount(), limit = status.Result().LimitCount();
    if (!online || !limit || *online < *limit) return std::nullopt;
    return std::pair(*online, *limit);
}

Routine Login::waitInQueue() {
    Status status;
    co_await askStatus(&status);
    auto limit = exceededLimit(status);
    if (!limit) co_return;
    limitUi_->WaitCount(limit->first - limit->second);
    limitUi_->setStatusCount(limit->first, limit->second);
    limitUi_->IsScreenLock(true);
    limitUi_->setTapAction([this] { limitUi_->IsScreenLock(true); });
    co_await limitUi_->show();
    const float tapWait = float(PregameDefinesTableAccessor().getDouble("login_limit_tap_wait"));
    for (bool isFree = false; !isFree;) {
        auto connecting = showLoading(Effect::Connecting);
        co_await seconds(tapWait);
        connecting->end();
        limitUi_->IsScreenLock(false);
        while (!limitUi_->IsScreenLock()) co_await engine::nextFrame();
        co_await checkOnlineLimit(&isFree);
    }
}

Routine Login::checkOnlineLimit(bool* isFree) {
    Status status;
    co_await askStatus(&status);
    if (auto limit = exceededLimit(status)) {
        limitUi_->WaitCount(limit->first - limit->second);
        limitUi_->setStatusCount(limit->first, limit->second);
        co_return;
    }
    co_await limitUi_->hide();
    *isFree = true;
}

Login::LoginMaintenanceStatus::LoginMaintenanceStatus(const Status& status)
    : VersionupStatus(status.Result().VersionupStatus()), AssetVersion(status.Result().AssetVersion()) {
    for (auto one : status.Result().Statuses()) Statuses.push_back(one);
}

Routine Login::checkLoginStatus(bool* isPassed) {
    Status answer;
    co_await askStatus(&answer);
    const LoginMaintenanceStatus status(answer);
    if (status.AssetVersion)
        SessionKeeperBase::setVerisons(Config::SessionKeeper::createAssetVersionParam(status.AssetVersion));

    auto isClosed = std::make_shared<bool>(false);
    auto close = [isClosed] { *isClosed = true; };
    for (auto& maintenance : status.Statuses) {
        if (maintenance.Target() != 1) continue; // 1: the whole service
        const int64_t now = Timer::ServerClock::CurrentUTS();
        if (now < maintenance.StartAt() || now >= maintenance.EndPlanAt()) break;
        Title::MaintenanceWindow::create(dialogRoot_, close, maintenance.StartAt(), maintenance.EndPlanAt(),
                                         maintenance.Message().value_or(""));
        while (!*isClosed) co_await engine::nextFrame();
        co_return;
    }

    switch (static_cast<VersionupStatus>(int32_t(status.VersionupStatus))) {
    case VersionupStatus::Recommend: co_await offerVersionup(isPassed); break;
    case VersionupStatus::Force:
        for (;;) {
            *isClosed = false;
            Title::VersionupWindow::createForce(dialogRoot_, close);
            while (!*isClosed) co_await engine::nextFrame();
            co_await seconds(3);
        }
    default: *isPassed = true;
    }
}

// Once for each version, unless the player goes to the store.
Routine Login::offerVersionup(bool* isPassed) {
    const std::string version = AppInfo::VersionNumber();
    if (AppInfo::loadString(lastVersionupCheck_g) == version) {
        *isPassed = true;
        co_return;
    }
    enum Choice { None, Later, Store };
    auto choice = std::make_shared<Choice>(None);
    Title::VersionupWindow::createRecommend(dialogRoot_, [choice] { *choice = Later; }, [choice] { *choice = Store; });
    while (*choice == None) co_await engine::nextFrame();
    if (*choice == Store) co_return;
    AppInfo::saveString(lastVersionupCheck_g, version);
    *isPassed = true;
}

// --- with an account

Routine Login::printAccountStatus() {
    auto connecting = showLoading(Effect::Connecting);
    auto login = Singleton<Boot::LoginHostSelector>::Instance()->login().run();
    co_await login;
    if (!login.result() || !*login.result()) {
        connecting->end();
        restart();
        for (;;) co_await engine::nextFrame(); // the change of scene ends this
    }
    auto keeper = ServiceLocator<Config::SessionKeeper>::Instance();
    const auto& result = keeper->LoginResult;
    if (result && result.MultiDeviceStatus() == 2) {
        connecting->end();
        for (;;) {
            auto isClosed = std::make_shared<bool>(false);
            Title::VersionupWindow::createMultiDeviceForce(dialogRoot_, [isClosed] { *isClosed = true; });
            while (!*isClosed) co_await engine::nextFrame();
            co_await seconds(3);
        }
    }
    if (keeper->IsValid()) Native::SendIdfaOrAdidWithUid(uint32_t(Configs::UserId()));
    if (keeper->Information) {
        connecting->end();
        co_await showInformation();
    }
    connecting->end();
    auto loading = showLoading(Effect::Loading);
    co_await Singleton<IO::AssetDataBase>::Instance()->setupDefaultAsync().run(); // the installation tries again
}

// The server also sends empty ones.
Routine Login::showInformation() {
    const base::Value information = ServiceLocator<Config::SessionKeeper>::Instance()->Information.CoreJson();
    const base::Value* message = information.isMap() ? information.find("message") : nullptr;
    if (!message || !message->isText()) co_return;
    const base::Value* type = information.find("message_type");
    const int64_t kind = type && type->isInteger() ? type->asInt64() : 0;
    const char* title = kind == 11   ? "INFORMATION_INFO_TITLE"
                        : kind == 12 ? "INFORMATION_WARNING_TITLE"
                                     : "INFORMATION_TITLE";
    auto isClosed = std::make_shared<bool>(false);
    ResourcesSimpleDialog::createOk(
        dialogRoot_, ResourcesSimpleDialog::getMessageStr(title), std::string(message->asText()), false,
        [isClosed](ResourcesSimpleDialog*) { return *isClosed = true; }, nullptr);
    while (!*isClosed) co_await engine::nextFrame();
}
