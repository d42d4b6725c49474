/*
 * Logs the player in through the RpcQueue and then keeps the session alive. Both logins mark the
 * session invalid, queue one predicable request and wait frame by frame until its responder calls
 * open, which sets isValid_. From then on eachUpdate adds up real time and asks for a keep-alive
 * whenever the interval is full. Account data and versions go to Configs, where the next login
 * finds the token.
 */
#include "net/webapi/SessionKeeperBase.h"
#include "app/Configs.h"
#include "core/CrashlyticsReporter.h"
#include "core/ServiceLocator.h"
#include "core/time/ServerClock.h"
#include "engine/Routine.h"
#include "engine/Time.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/wire/Record.h"

using engine::Time;
using JsonSchemaBakedClassGenerator::BakedBase;

void SessionKeeperBase::created() { lastUpdate_ = Time::realtime(); }

void SessionKeeperBase::started() {
    lastUpdate_ = Time::realtime();
    // Counts as a full interval, so that the first update after the session opens sends a
    // keep-alive without waiting.
    refreshKeepAliveElapsedTime_ = refreshKeepAliveIntervalTime_;
}

void SessionKeeperBase::eachUpdate() {
    if (!isValid_ || isBackGround_) return;
    double now = Time::realtime(); // what went by in the background, or before the login, counts at once
    // With 100 counted before the background and 150 spent in it, the first update afterwards
    // reaches 250, which is over 240, and sends one.
    refreshKeepAliveElapsedTime_ += static_cast<float>(now - lastUpdate_);
    lastUpdate_ = now;
    if (!isRefreshKeepAlive_ || refreshKeepAliveElapsedTime_ < refreshKeepAliveIntervalTime_) return;
    refreshKeepAliveContainer();
    // Set to 0 instead of lowered by the interval, so that a long gap leads to one keep-alive and
    // not to a burst.
    refreshKeepAliveElapsedTime_ = 0;
}

// Stops the queue along with the keep-alive, so that waiting actions don't start in the
// background. They stay queued and go on after the return.
void SessionKeeperBase::appPause(bool isBackGround) {
    isBackGround_ = isBackGround;
    RpcQueue* queue = ServiceLocator<RpcQueue>::InstanceOrNull();
    if (!queue) return;
    if (isBackGround)
        queue->stop();
    else
        queue->play();
}

void SessionKeeperBase::login(Callback callback) {
    isValid_ = false;
    // Assumed until loginRoutine finds no stored token; updateSession later derives IsFirstTime
    // from it.
    isExistingPlayer_ = true;
    debugLoginId_.reset();
    start(loginRoutine(Configs::PlayerToken(), std::move(callback)));
}

void SessionKeeperBase::debugLogin(const std::string& debugLoginId, Callback callback) {
    isValid_ = false;
    isExistingPlayer_ = true;
    debugLoginId_ = debugLoginId;
    start(debugLoginRoutine(debugLoginId, std::move(callback)));
}

// The versions are stored before isValid_ is set, so whoever waits for a valid session finds them
// in place.
void SessionKeeperBase::open(const Versions& versions) {
    setVerisons(versions);
    isValid_ = true;
    isRefreshKeepAlive_ = true;
}

// A boot drops its keeper and makes another one. What was asked for the old one then finds nobody.
engine::Routine SessionKeeperBase::loginRoutine(std::string playerToken, Callback callback) {
    engine::Ref<SessionKeeperBase> self = this;
    RpcQueue& queue = *ServiceLocator<RpcQueue>::Instance();
    if (playerToken.empty()) {
        isExistingPlayer_ = false;
        // The new account goes into Configs before the check for self. Even if the keeper is gone
        // by then, the account that the server made isn't lost and the next login can use it.
        auto responder = [self](const BakedBase& result, int userId, const std::string& token, const std::string& uh,
                                const Versions& versions, int64_t serverTime) {
            Configs::setUserId(userId, false);
            Configs::setPlayerToken(token, false);
            Configs::setUserHashCode(uh, false);
            CrashlyticsReporter::SetUserInfo(userId, "");
            Timer::ServerClock::update(serverTime);
            if (!self) return;
            self->open(versions);
            self->updateSession(result);
        };
        queue.predicable([self, responder](WebApi::Client& client) {
            if (self) self->createAccount(client, std::nullopt, responder);
        });
    } else {
        CrashlyticsReporter::SetUserInfo(Configs::UserId(), "");
        // Token and hash are read from Configs when the action runs, not when it is queued. The
        // playerToken parameter only decides between the two branches.
        queue.predicable([self](WebApi::Client& client) {
            if (!self) return;
            self->login(client, Configs::PlayerToken(), Configs::UserHashCode(), [self](const Versions& versions) {
                if (self) self->open(versions);
            });
        });
    }
    co_await waitUntilValid(std::move(callback));
}

// Works like the creation of an account in loginRoutine, but asks by name whatever token is
// stored, and passes true to the setters of Configs where that one passes false.
engine::Routine SessionKeeperBase::debugLoginRoutine(std::string name, Callback callback) {
    engine::Ref<SessionKeeperBase> self = this;
    auto responder = [self](const BakedBase& result, int userId, const std::string& token, const std::string& uh,
                            const Versions& versions, int64_t serverTime) {
        Configs::setPlayerToken(token, true);
        Configs::setUserId(userId, true);
        Configs::setUserHashCode(uh, true);
        Timer::ServerClock::update(serverTime);
        if (!self) return;
        self->open(versions);
        self->updateSession(result);
    };
    ServiceLocator<RpcQueue>::Instance()->predicable([self, name, responder](WebApi::Client& client) {
        if (self) self->debugLogin(client, name, responder);
    });
    co_await waitUntilValid(std::move(callback));
}

// Looks at the flag once a frame and has no time limit of its own. Setting IsValid(true) from
// outside ends the wait just as open does.
engine::Routine SessionKeeperBase::waitUntilValid(Callback callback) {
    while (!isValid_) co_await engine::nextFrame();
    if (callback) callback(true);
}

void SessionKeeperBase::setVerisons(const Versions& versions) {
    // All five names are looked up, so the map has to hold each of them, with values that fit an
    // int.
    auto version = [&](const char* name) { return static_cast<int>(versions.at(name)); };
    Configs::TableVersion(version("TableVersion"));
    Configs::ScriptVersion(version("ScriptVersion"));
    Configs::InternalAssetVersion(version("InternalAssetVersion"));
    Configs::ExternalAssetVersion(version("ExternalAssetVersion"));
    Configs::InGameAssetVersion(version("InGameAssetVersion"));
    CrashlyticsReporter::SetVersion(Configs::TableVersion(), Configs::ScriptVersion(), Configs::InternalAssetVersion(),
                                    Configs::ExternalAssetVersion(), Configs::InGameAssetVersion());
}

// After the creation of an account isExistingPlayer_ is false, so IsFirstTime becomes true. That
// is stored whatever the record holds, while the keep-alive is only hurried when it is a map. A
// record that isn't there throws in CoreJson.
void SessionKeeperBase::updateSession(const BakedBase& param) {
    Configs::IsFirstTime(!isExistingPlayer_);
    if (!param.CoreJson().isMap()) return;
    refreshKeepAliveElapsedTime_ = refreshKeepAliveIntervalTime_; // the next frame sends one
    refreshKeepAliveIntervalTime_ = REFRESH_KEEP_ALIVE_INTERVAL_TIME;
}
