/*
 * Opens sessions in three ways, by a new account, a login or a debug login, and keeps what the
 * answers tell about the player. Each answer first goes to the caller's responder together with
 * the asset versions, and then takeProgress() derives the flags from the tutorial progress.
 * agreeTerms() and finishMigratable() change a flag here and report it to the server. Separately,
 * the maintenance status is requested and passed on to those who listen.
 */
#include "app/SessionKeeper.h"
#include "app/Revision.h"
#include "core/ServiceLocator.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/Debug.h"
#include "net/webapi/records/User.h"
#include "platform/Native.h"

using namespace WebApi::Decoder;

namespace Config {

COMPONENT(SessionKeeper)

static constexpr int64_t mainStepIntro_g = 1000;
static constexpr int64_t frontierStep_g = 1000;
static constexpr int64_t migratableId_g = 300;
static constexpr int64_t termsId_g = 401;

SessionKeeper::Versions SessionKeeper::createAssetVersionParam(const CommonAssetVersionType& version) {
    // For the interface assets a 0 counts as missing, as does no value at all, and both give
    // Revision::NUMBER. The two external versions fall back only when they are absent; a 0 among
    // them is passed on. Table and script versions have no fallback.
    const int64_t ui = version.Ui().value_or(0);
    return {{"TableVersion", version.Sheet()},
            {"ScriptVersion", version.Script()},
            {"InternalAssetVersion", ui > 0 ? ui : Revision::NUMBER},
            {"ExternalAssetVersion", version.Common().value_or(Revision::NUMBER)},
            {"InGameAssetVersion", version.Battle().value_or(Revision::NUMBER)}};
}

// --- opening a session

template <class Answer>
void SessionKeeper::open(const Answer& answer, const createAccountResponder& responder) {
    // Shared by the new account and the debug login, whose answers have the same members. An
    // absent token or hash reaches the responder as empty text.
    auto result = answer.Result();
    responder(answer, int(result.UserId()), result.Token().value_or(""), result.Uh().value_or(""),
              createAssetVersionParam(result.AssetVersion()), answer.ServerTime());
    // Comes after the responder, which therefore still sees the flags from before this answer.
    takeProgress(result.TutorialProgress());
}

void SessionKeeper::createAccount(WebApi::Client& client, const std::optional<std::string>& deviceId,
                                  createAccountResponder responder) {
    // The client receives a pointer into this local, or null if there is no referrer. It is good
    // only until this method returns.
    auto attribution = Native::GetInstallReferrer();
    client.createAccount(deviceId, attribution ? &*attribution : nullptr,
                         engine::whileAlive(*this, [this, responder = std::move(responder)](const base::Value& answer) {
                             open(*answer.asObject<Api::Account::Create>(), responder);
                         }));
}

void SessionKeeper::login(WebApi::Client& client, const std::string& playerToken, const std::string& userHash,
                          std::function<void(const Versions&)> responder) {
    client.login(playerToken, userHash,
                 engine::whileAlive(*this, [this, responder = std::move(responder)](const base::Value& answer) {
                     // Both are stored before the responder is called, so it can already read
                     // them. The progress flags follow after it.
                     LoginResult = answer.asObject<Api::Account::Login>()->Result();
                     Information = LoginResult.Information();
                     responder(createAssetVersionParam(LoginResult.AssetVersion()));
                     takeProgress(LoginResult.TutorialProgress());
                 }));
}

void SessionKeeper::debugLogin(WebApi::Client& client, const std::string& name, debugLoginResponder responder) {
    client.debugLogin(name,
                      engine::whileAlive(*this, [this, responder = std::move(responder)](const base::Value& answer) {
                          open(*answer.asObject<Apidebug::Account::LoginByName>(), responder);
                      }));
}

// --- what the player has done already

void SessionKeeper::takeProgress(const CommonTutorialProgressType& progress) {
    setupMigrateable(progress.MainStep(), progress.Flags(), progress.FrontierStep());
}

void SessionKeeper::setupMigrateable(int64_t mainStep, const std::optional<std::vector<int64_t>>& tutorialFlags,
                                     int64_t frontierStep) {
    // Without a list of flags the player counts as migratable, and the other three values stay as
    // they were.
    IsMigratable = true;
    if (!tutorialFlags) return;
    auto has = [&](int64_t flag) {
        return std::find(tutorialFlags->begin(), tutorialFlags->end(), flag) != tutorialFlags->end();
    };
    // Both limits include their own value: a main step of 1000 is still the first event, and a
    // frontier step of 1000 already counts as playing. With the flags {401} the terms are agreed
    // to and migration is still open.
    IsFirstEvent = mainStep <= mainStepIntro_g;
    IsMigratable = !has(migratableId_g);
    IsAgreeTerms = has(termsId_g);
    IsFrontierPlaying = frontierStep >= frontierStep_g;
}

static void sendFlag(int64_t flag) {
    // The answer is ignored. The callers set their own value first and do not wait, so the game
    // goes on at once.
    WebApi::Caller::api_user_set_tutorial_flag({{"flag", flag}}, [](const Api::User::SetTutorialFlag&) {});
}

void SessionKeeper::agreeTerms() {
    IsAgreeTerms = true;
    sendFlag(termsId_g);
}

void SessionKeeper::finishMigratable() {
    IsMigratable = false;
    sendFlag(migratableId_g);
}

// --- keeping it alive

void SessionKeeper::refreshKeepAliveContainer() {
    auto status = engine::Stream<MaintenanceStatus>::create([](engine::Observer<MaintenanceStatus> observer) {
        // The request is queued when somebody subscribes, and the client's answer goes straight to
        // the copied observer. The empty subscription returned below has no hold on the queued
        // entry.
        ServiceLocator<RpcQueue>::Instance()->reliable(
            [observer](WebApi::Client& client) { client.getMentenansStatus().subscribe(observer); });
        return engine::Subscription();
    });
    // Only values and errors are forwarded. The end of a single request is not, so keepAlive_
    // stays open for the next refresh.
    keepAliveRequest_ = status.subscribe([this](const MaintenanceStatus& s) { keepAlive_.next(s); },
                                         [this](std::exception_ptr error) { keepAlive_.fail(error); });
}

void SessionKeeper::destroyed() {
    // The request is let go before the subject, so that a late answer does not reach a subject
    // already disposed.
    keepAliveRequest_.dispose();
    keepAlive_.dispose();
}

}
