/*
 * Splits the work on a session between a base that decides when requests are made and a derived
 * class that makes them. A login queues a request, and its responder hands the answer back to the
 * base, which opens the session. From then on the frame updates count real time and call the
 * keep-alive hook. Three flags gate that: the session must be valid, the app in the foreground and
 * the keep-alive switched on.
 */
#pragma once
#include "base/OrderedMap.h"
#include "engine/Component.h"
#include <functional>
#include <optional>
#include <string>

namespace JsonSchemaBakedClassGenerator {
class BakedBase;
}
namespace WebApi {
class Client;
}

// Opens the player's session with the game server, with a new account where none is stored, and keeps it alive. The
// game's own keeper says how each of the four requests is made.
class SessionKeeperBase : public engine::Component {
public:
    static constexpr float REFRESH_KEEP_ALIVE_INTERVAL_TIME = 240;
    static constexpr float SESSION_UPDATE_MARGIN = 30;

    using Callback = std::function<void(bool isSucceeded)>; // never false: a failure leads to a restart
    // "TableVersion", "ScriptVersion", "InternalAssetVersion", "ExternalAssetVersion", "InGameAssetVersion"
    using Versions = base::OrderedMap<std::string, int64_t>;
    using createAccountResponder =
        std::function<void(const JsonSchemaBakedClassGenerator::BakedBase& result, int userId, const std::string& token,
                           const std::string& uh, const Versions& versions, int64_t serverTime)>;
    using debugLoginResponder = createAccountResponder;

    // Only queues the request and returns; the callback runs in a later frame, once the session is
    // valid.
    void login(Callback callback);
    void debugLogin(const std::string& debugLoginId, Callback callback);
    static void setVerisons(const Versions& versions);
    void updateSession(const JsonSchemaBakedClassGenerator::BakedBase& param);

    bool IsValid() const { return isValid_; }
    // False halts the keep-alive until the session opens again. True also releases a login that is
    // still waiting.
    void IsValid(bool valid) { isValid_ = valid; }
    bool IsExistingPlayer() const { return isExistingPlayer_; }
    // Decides what the next updateSession stores as IsFirstTime. Both logins set it back to true.
    void IsExistingPlayer(bool existing) { isExistingPlayer_ = existing; }
    // Holds the name after a debugLogin and is empty again after a plain login.
    const std::optional<std::string>& DebugLoginId() const { return debugLoginId_; }
    float RefreshKeepAliveElapsedTime() const { return refreshKeepAliveElapsedTime_; }
    float RefreshKeepAliveIntervalTime() const { return refreshKeepAliveIntervalTime_; }

    void created() override;
    void started() override;
    void eachUpdate() override;
    void appPause(bool isBackGround) override;

protected:
    // Called from eachUpdate when the interval is full. The count restarts as soon as it returns,
    // without waiting for an answer.
    virtual void refreshKeepAliveContainer() {}
    // The override has to call the responder once the account exists, since the waiting login ends
    // only when the session is opened. The plain login passes no deviceId.
    virtual void createAccount(WebApi::Client& client, const std::optional<std::string>& deviceId,
                               createAccountResponder responder) = 0;
    // The responder takes only the versions and opens the session. Unlike the other two it doesn't
    // call updateSession.
    virtual void login(WebApi::Client& client, const std::string& playerToken, const std::string& userHash,
                       std::function<void(const Versions&)> responder) = 0;
    virtual void debugLogin(WebApi::Client& client, const std::string& name, debugLoginResponder responder) = 0;

private:
    engine::Routine loginRoutine(std::string playerToken, Callback callback);
    engine::Routine debugLoginRoutine(std::string name, Callback callback);
    engine::Routine waitUntilValid(Callback callback);
    void open(const Versions& versions);

    // False from the start of a login until open; waitUntilValid polls it and eachUpdate does
    // nothing without it.
    bool isValid_ = false;
    bool isExistingPlayer_ = false;
    float refreshKeepAliveElapsedTime_ = 0;
    float refreshKeepAliveIntervalTime_ = REFRESH_KEEP_ALIVE_INTERVAL_TIME;
    bool isBackGround_ = false;
    // Set by the first open and not cleared afterwards, so that later only isValid_ and
    // isBackGround_ hold the keep-alive back.
    bool isRefreshKeepAlive_ = false;
    // Stays untouched while the session is invalid or the app is in the background, so the whole
    // gap is added at the next counted update.
    double lastUpdate_ = 0; // real time
    std::optional<std::string> debugLoginId_;
};
