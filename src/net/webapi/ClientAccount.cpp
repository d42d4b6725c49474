/*
 * Opens the player's session and asks the server about itself. Creating an account, logging in and
 * logging in by name each post under the shared bootstrap key, fill the client's credentials and
 * table version, set the server's clock from the answer, and run the responder last. The other
 * calls are streams made by one template, which turns an answer into its typed record and yields
 * it. createAccount also stores the login id in the preferences, where login finds it in a later
 * run.
 */
#include "app/Configs.h"
#include "base/Deployment.h"
#include "core/time/ServerClock.h"
#include "engine/files/Preferences.h"
#include "net/webapi/Client.h"
#include "net/webapi/records/Account.h"
#include "net/webapi/records/Debug.h"
#include "net/webapi/records/Server.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/URL.h"
#include "platform/Native.h"
#include "platform/TrevokFoxPlugin.h"

namespace WebApi {

using base::Value;

namespace {

// Written by createAccount and read by login: under another name, installed games would no longer
// find their stored id.
constexpr const char* loginIdKey_g = "loginIdKey";

// Before there is a session, requests are enciphered with what client and server share.
Client::Manner bootstrap() {
    const base::Deployment& deployment = base::Deployment::get();
    return {.rsaKey = deployment.networkHash, .rsaIV = deployment.iv128};
}

// Each subscription starts a request at once, and the answer sets the server's clock first.
template <class Answer>
engine::Stream<Answer> request(Client& client, std::function<void(Client&, Client::Responder)> call) {
    return engine::Stream<Answer>::create(
        [client = engine::Ref<Client>(&client), call = std::move(call)](engine::Observer<Answer> observer) {
            call(*client, [observer](const Value& result) {
                auto answer = result.asObject<Answer>();
                Timer::ServerClock::update(answer->ServerTime());
                observer.yield(*answer);
            });
            // Nothing ties the request to this subscription, so giving it up does not stop a call
            // already posted.
            return engine::Subscription();
        });
}

}

// For the two calls whose answer brings a whole account. The key comes from the answer, but the IV
// is still the deployment's, as in login.
void Client::takeAccount(const std::string& token, const std::string& uh, const std::string& sessionId, int64_t sheet) {
    playerToken_ = token;
    rsaKey_ = uh;
    rsaIV_ = base::Deployment::get().iv128;
    sessionId_ = sessionId;
    tableVersion_ = static_cast<int>(sheet);
}

void Client::createAccount(const std::optional<std::string>&, const UserFromAttributeData* userFromAttribute,
                           Responder responder) {
    Map param{{"login_args", loginArgs_}};
    // Without attribute data the three keys are left out; with it all three go, a missing one as
    // empty text. With only fromCode = "x", the map gets c = "x", a = "" and p = "".
    if (userFromAttribute) {
        param.set("c", userFromAttribute->fromCode.value_or(""));
        param.set("a", userFromAttribute->fromAffiliate.value_or(""));
        param.set("p", userFromAttribute->fromParam.value_or(""));
    }
    httpCall(std::string(URL::API_ACCOUNT_CREATE), std::move(param), bootstrap(),
             [this, responder = std::move(responder)](const Value& record) {
                 auto answer = record.asObject<Decoder::Api::Account::Create>();
                 auto result = answer->Result();
                 // The answer must have the token and the key, as value() throws without them; a
                 // missing session id becomes empty text.
                 takeAccount(result.Token().value(), result.Uh().value(), result.SessionId().value_or(""),
                             result.AssetVersion().Sheet());
                 loginId_ = static_cast<int>(result.LoginId());
                 Timer::ServerClock::update(answer->ServerTime());
                 engine::Preferences::setInt(loginIdKey_g, loginId_);
                 Native::SendIdfaOrAdidWithUid(static_cast<uint32_t>(loginId_));
                 TrevokFox::TrevokFoxPlugin::SendEventUserCreate(std::to_string(loginId_));
                 // Last, so that a call the responder makes at once finds the new credentials and
                 // clock in place.
                 responder(record);
             });
}

// The caller brings the token and key of an existing account. They are set before the post and
// stay set if it fails, since the handler then does not run. This request itself still goes under
// the bootstrap key.
void Client::login(const std::string& playerToken, const std::string& userHash, Responder responder) {
    playerToken_ = playerToken;
    rsaKey_ = userHash;
    rsaIV_ = base::Deployment::get().iv128;
    loginId_ = engine::Preferences::getInt(loginIdKey_g);
    httpCall(std::string(URL::API_ACCOUNT_LOGIN), {{"login_id", loginId_}, {"login_args", loginArgs_}}, bootstrap(),
             [this, responder = std::move(responder)](const Value& record) {
                 auto answer = record.asObject<Decoder::Api::Account::Login>();
                 auto result = answer->Result();
                 sessionId_ = result.SessionId().value_or("");
                 tableVersion_ = static_cast<int>(result.AssetVersion().Sheet());
                 Timer::ServerClock::update(answer->ServerTime());
                 responder(record);
             });
}

// Fills the credentials as createAccount does, but leaves loginId_ and its preference as they
// were.
void Client::debugLogin(const std::string& name, Responder responder) {
    httpCall(std::string(URL::APIDEBUG_ACCOUNT_LOGIN_BY_NAME),
             {{"name", name}, {"is_skip_tutorial", true}, {"login_args", loginArgs_}}, bootstrap(),
             [this, responder = std::move(responder)](const Value& record) {
                 auto answer = record.asObject<Decoder::Apidebug::Account::LoginByName>();
                 auto result = answer->Result();
                 takeAccount(result.Token().value(), result.Uh().value(), result.SessionId().value_or(""),
                             result.AssetVersion().Sheet());
                 Timer::ServerClock::update(answer->ServerTime());
                 responder(record);
             });
}

engine::Stream<Decoder::Api::Account::Migrate> Client::migrate(Map param) {
    // The map is copied for each post, not moved, because the stream may be subscribed to more
    // than once.
    return request<Decoder::Api::Account::Migrate>(*this, [param = std::move(param)](Client& client, Responder r) {
        client.httpCall(std::string(URL::API_ACCOUNT_MIGRATE), param, bootstrap(), std::move(r));
    });
}

engine::Stream<Decoder::Api::Server::Status> Client::getServerStatus(bool ignoreError) {
    return request<Decoder::Api::Server::Status>(*this, [ignoreError](Client& client, Responder r) {
        // Starts from the bootstrap key, so the status can be asked before any login.
        Manner manner = bootstrap();
        manner.isIgnoreErrors = ignoreError;
        manner.isSSLPinning = false; // it also tells players whose client is too old to know our certificates
        client.httpCall(std::string(URL::API_SERVER_STATUS), {}, std::move(manner), std::move(r));
    });
}

engine::Stream<Decoder::Api::Server::MaintenanceStatus> Client::getMentenansStatus() {
    // Key and IV stay empty here, so the session's are used, unlike in getServerStatus.
    return request<Decoder::Api::Server::MaintenanceStatus>(*this, [](Client& client, Responder r) {
        client.httpCall(std::string(URL::API_SERVER_MAINTENANCE_STATUS), {}, {.isIgnoreErrors = true}, std::move(r));
    });
}

engine::Stream<Decoder::Api::User::RegisterDeviceToken> Client::registerDeviceToken(const std::string& id) {
    return request<Decoder::Api::User::RegisterDeviceToken>(*this, [id](Client& client, Responder r) {
        client.httpCall(std::string(URL::API_USER_REGISTER_DEVICE_TOKEN), {{"device_token", id}},
                        {.isIgnoreErrors = true}, std::move(r));
    });
}

}
