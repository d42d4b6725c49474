#pragma once
#include "engine/Stream.h"
#include "net/webapi/SessionKeeperBase.h"
#include "net/webapi/records/Account.h"
#include "net/webapi/records/Server.h"

namespace Config {

// How this game creates accounts and logs in, and what it learns by it: how far the player is with tutorial, terms and
// migration. Asks for the maintenance status as long as the session lives.
class SessionKeeper : public SessionKeeperBase {
public:
    using LoginResultType = WebApi::Decoder::Api::Account::Login::ResultType;
    using InformationType = LoginResultType::InformationType;
    using MaintenanceStatus = WebApi::Decoder::Api::Server::MaintenanceStatus;

    bool IsMigratable = true;       // has not yet been asked to migrate
    bool IsAgreeTerms = false;      // with the terms of use
    bool IsFirstEvent = false;      // stands at the beginning of the main tutorial
    bool IsFrontierPlaying = false; // is past the frontier's
    LoginResultType LoginResult;    // of the last login, if there was one
    InformationType Information;    // that came with it, if one did

    void agreeTerms();
    void finishMigratable();
    void setupMigrateable(int64_t mainStep, const std::optional<std::vector<int64_t>>& tutorialFlags,
                          int64_t frontierStep);
    static Versions createAssetVersionParam(const WebApi::Decoder::CommonAssetVersionType& version);

    // Newcomers get the last status, none before the first answer.
    engine::Stream<MaintenanceStatus> OnRefreshKeepAliveContainer() { return keepAlive_.stream(); }

    void destroyed() override;

protected:
    void refreshKeepAliveContainer() override;
    void createAccount(WebApi::Client& client, const std::optional<std::string>& deviceId,
                       createAccountResponder responder) override;
    void login(WebApi::Client& client, const std::string& playerToken, const std::string& userHash,
               std::function<void(const Versions&)> responder) override;
    void debugLogin(WebApi::Client& client, const std::string& name, debugLoginResponder responder) override;

private:
    template <class Answer>
    void open(const Answer& answer, const createAccountResponder& responder);
    void takeProgress(const WebApi::Decoder::CommonTutorialProgressType& progress);

    engine::Serial keepAliveRequest_;
    engine::BehaviourSubject<MaintenanceStatus> keepAlive_;
};

}
