/*
 * Takes the game from its first scene to the next one, in one long routine that waits for the
 * server and the player in turn. started prepares the device and the account and lets the host
 * selector choose a server; its answer starts transition, which recovers an account, queues
 * players without one, repeats the login check until it passes, logs in and changes the scene.
 * Queue and check share a server status that is cached for a while, so repeated questions don't
 * each reach the server. The queue is drawn by limitUi_, whose lock and tap action are set from
 * here.
 */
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
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "net/webapi/Client.h"
#include "platform/Native.h"
#include "platform/TrevokFoxPlugin.h"
#include "tables/PregameDefinesTableAccessor.h"
#include "ui/covers/Fader.h"
#include "ui/covers/LoadingMark.h"
#include <array>
#include <dlfcn.h>
#include <sys/stat.h>

using Common::showLoading;
using engine::Routine;
using engine::RoutineOf;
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
    // This scene starts again with each restart, while the static flag lives as long as the
    // process, so the default resolution is set up just once.
    static bool isDefaultResolutionInitialize_g = false;
    if (!std::exchange(isDefaultResolutionInitialize_g, true)) ResolutionAdjuster::DefaultResolution::initialize();
    Native::SetupLocalNotification();
    Common::AnalyzeLocalNotification::clearAll();
    CrashlyticsReporter::EnableReport();
    Singleton<Config::AccountHolder>::Instance()->load();

    std::vector effects{showLoading(Effect::Loading), showLoading(Effect::SetupBattle)};
    // The selector may answer after the scene has gone, so the component is held by a reference
    // that is tested before use. The effects end in either case.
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
    // Comes first because a recovered account has a user id, and only players without one have to
    // queue.
    co_await recoverAccount();
    if (!Configs::UserId()) co_await waitInQueue();
    while (!co_await checkLoginStatus()) co_await seconds(2);
    TrevokFox::TrevokFoxPlugin::Init();
    TrevokFox::TrevokFoxPlugin::TrackInstall();
    Native::CheckReferrerSendToAppBrowser();
    // The login waits for a passed check, so maintenance and forced updates hold up known accounts
    // too.
    if (Configs::UserId() && !Config::AccountHolder::IsRefused()) co_await printAccountStatus();
    SceneChanger::reset(); // this scene's own fade has broken off one that led here
    for (const char* known : {"login", "title", "install", "game", "game2"})
        if (sceneName == known) SceneChanger::process(sceneName, 0);
}

Routine Login::recoverAccount() {
    auto account = Singleton<Config::AccountHolder>::Instance();
    // Recovery needs a saved account hash and a missing user id. If it brings no id, the player
    // goes on without one and sees no dialog.
    if (Configs::UserId() || !account->HashAccount) co_return;
    account->recovery();
    if (!Configs::UserId()) co_return;
    co_await GameRestarterDialog::create(base::format(Configs::getErrorMessageStr("ERROR_MSG_ACCOUNT_RECOVERY")),
                                         nullptr);
}

// --- what the server says before anybody logs in

engine::Stream<Login::Status> Login::getServerStatus(bool ignoreError, bool useCache) {
    // An answer from second 100 serves until just before second 130, and with useCache at any age.
    // Checks and taps repeated within that time therefore see the same answer.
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

// An empty one when the server can't be asked: whoever hears of that shows a notice and tries again, or restarts.
RoutineOf<Login::Status> Login::askStatus() {
    co_return (co_await getServerStatus(false, false).run()).value_or(Status());
}

static std::optional<std::pair<int64_t, int64_t>> exceededLimit(const Login::Status& status) {
    auto online = status.Result().OnlineCount(), limit = status.Result().LimitCount();
    // A missing count or limit means no queue. Reaching the limit is enough: 500 of 500 queues
    // with a difference of 0, and 520 of 500 with 20.
    if (!online || !limit || *online < *limit) return std::nullopt;
    return std::pair(*online, *limit);
}

Routine Login::waitInQueue() {
    auto limit = exceededLimit(co_await askStatus());
    if (!limit) co_return;
    limitUi_->WaitCount(limit->first - limit->second);
    limitUi_->setStatusCount(limit->first, limit->second);
    limitUi_->IsScreenLock(true);
    co_await limitUi_->show();
    const float tapWait = float(PregameDefinesTableAccessor().getDouble("login_limit_tap_wait"));
    do {
        auto connecting = showLoading(Effect::Connecting);
        // The connecting mark is up during this wait and would hold the back key, so the key is
        // read past it and the player can still quit.
        limitUi_->TakesKeyAlways(true);
        co_await seconds(tapWait);
        limitUi_->TakesKeyAlways(false);
        connecting->end();
        limitUi_->IsScreenLock(false);
        // Suspends until a tap. The lock goes back on right after, so further taps are ignored
        // while the server is asked.
        co_await RxEx::makeFromCB([this](std::function<void()> tapped) { limitUi_->setTapAction(tapped); });
        limitUi_->IsScreenLock(true);
    } while (!co_await checkOnlineLimit());
}

RoutineOf<bool> Login::checkOnlineLimit() {
    // Still full: the new numbers are shown and the caller goes round again. Otherwise the panel
    // fades out before true is returned, so the next step starts without it.
    if (auto limit = exceededLimit(co_await askStatus())) {
        limitUi_->WaitCount(limit->first - limit->second);
        limitUi_->setStatusCount(limit->first, limit->second);
        co_return false;
    }
    co_await limitUi_->hide();
    co_return true;
}

Login::LoginMaintenanceStatus::LoginMaintenanceStatus(const Status& status)
    : VersionupStatus(status.Result().VersionupStatus()), AssetVersion(status.Result().AssetVersion()) {
    for (auto one : status.Result().Statuses()) Statuses.push_back(one);
}

// The file of this very code, while there is one: each build makes another.
static std::optional<std::array<int64_t, 4>> ownFile() {
    // dladdr names the binary that holds this function, and stat gives its device, inode and
    // modification time, by which a replaced file is told from the old one. If either call fails
    // the result is empty.
    Dl_info code;
    struct stat file;
    if (!dladdr(reinterpret_cast<const void*>(&ownFile), &code) || stat(code.dli_fname, &file) != 0) return {};
    return {{int64_t(file.st_dev), int64_t(file.st_ino), file.st_mtim.tv_sec, file.st_mtim.tv_nsec}};
}
static const auto fileAtStart_g = ownFile();

RoutineOf<bool> Login::checkLoginStatus() {
    const LoginMaintenanceStatus status(co_await askStatus());
    // Comes before the maintenance test, so the asset version is taken over even when the player
    // can't go on yet.
    if (status.AssetVersion)
        SessionKeeperBase::setVerisons(Config::SessionKeeper::createAssetVersionParam(status.AssetVersion));

    for (auto& maintenance : status.Statuses) {
        if (maintenance.Target() != 1) continue; // 1: the whole service
        const int64_t now = Timer::ServerClock::CurrentUTS();
        // The end is exclusive: with a period from 1000 to 2000, 1999 is maintenance and 2000 is
        // not. The first entry for the whole service decides, as the loop doesn't go past it.
        if (now < maintenance.StartAt() || now >= maintenance.EndPlanAt()) break;
        co_await RxEx::makeFromCB([this, maintenance](std::function<void()> close) {
            Title::MaintenanceWindow::create(dialogRoot_, close, maintenance.StartAt(), maintenance.EndPlanAt(),
                                             maintenance.Message().value_or(""));
        });
        // Makes transition ask again after two seconds. While the cached status is fresh, the
        // window comes back with the same times unless the period has ended.
        co_return false;
    }

    // Whoever builds a newer game in the folder of this one gets its data with the next restart, which may need it.
    const bool isReplaced = ownFile() != fileAtStart_g;
    // A replaced file outranks what the server says. Invalid, None and numbers unknown to the enum
    // let the player pass.
    switch (isReplaced ? VersionupStatus::Force : static_cast<VersionupStatus>(int32_t(status.VersionupStatus))) {
    case VersionupStatus::Recommend: co_return co_await offerVersionup();
    case VersionupStatus::Force: co_await insistOnStore(&Title::VersionupWindow::createForce); co_return false;
    default: co_return true;
    }
}

// The window comes again after each way to the store.
Routine Login::insistOnStore(void (*open)(engine::RectTransform*, std::function<void()> toStoreCallback)) {
    // Has no way out, so a caller doesn't get past it. Without the pause the window would be back
    // in the same moment as the store is opened.
    for (;;) {
        co_await RxEx::makeFromCB([=, this](std::function<void()> toStore) { open(dialogRoot_, toStore); });
        co_await seconds(3);
    }
}

// Once for each version, unless the player goes to the store.
RoutineOf<bool> Login::offerVersionup() {
    const std::string version = AppInfo::VersionNumber();
    // Only putting it off is saved. Going to the store returns false, so transition repeats the
    // check and offers the update again. Once the game has another version number, the saved one
    // no longer matches and a new offer is shown.
    if (AppInfo::loadString(lastVersionupCheck_g) == version) co_return true;
    const bool isLater = co_await RxEx::makeFromCB<bool>([this](std::function<void(bool)> choose) {
        Title::VersionupWindow::createRecommend(dialogRoot_, [=] { choose(true); }, [=] { choose(false); });
    });
    if (isLater) AppInfo::saveString(lastVersionupCheck_g, version);
    co_return isLater;
}

// --- with an account

Routine Login::printAccountStatus() {
    auto connecting = showLoading(Effect::Connecting);
    if (!(co_await Singleton<Boot::LoginHostSelector>::Instance()->login().run()).value_or(false)) {
        connecting->end();
        restart();
        for (;;) co_await engine::nextFrame(); // the change of scene ends this
    }
    auto keeper = ServiceLocator<Config::SessionKeeper>::Instance();
    const auto& result = keeper->LoginResult;
    if (result && result.MultiDeviceStatus() == 2) {
        // Ended before a window opens, since a loading mark holds the back key.
        connecting->end();
        co_await insistOnStore(&Title::VersionupWindow::createMultiDeviceForce);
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
    // A type that is missing or not an integer becomes 0 and gets the general title, while 11 and
    // 12 have their own.
    const int64_t kind = type && type->isInteger() ? type->asInt64() : 0;
    const char* title = kind == 11   ? "INFORMATION_INFO_TITLE"
                        : kind == 12 ? "INFORMATION_WARNING_TITLE"
                                     : "INFORMATION_TITLE";
    co_await ResourcesSimpleDialog::tell(dialogRoot_, ResourcesSimpleDialog::getMessageStr(title),
                                         std::string(message->asText()), false);
}
