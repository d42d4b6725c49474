/*
 * Turns the first fatal error into a message, stops the game's traffic and leads to the scene
 * "restart". Reports come in through onWWWError, which picks an ErrorType by the status, by the
 * server code that isWebAPIError kept in lastErrorCode_, or by phrases in the text; notifyForce
 * needs no such choice. Both end in notify, which sets isError_, calls stopAll and asks for the
 * dialog. A press then passes through the state machine to wait and transitionRestart. isError_ is
 * never cleared, so one restarter handles one error.
 */
#include "app/GameRestarter.h"
#include "app/AccountHolder.h"
#include "app/Configs.h"
#include "app/GameRestarterDialog.h"
#include "app/LoginHostSelector.h"
#include "app/RegularGarbageCollector.h"
#include "app/SceneChanger.h"
#include "assets/Loader.h"
#include "base/Format.h"
#include "base/Log.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "engine/Report.h"
#include "engine/Scheduler.h"
#include "engine/World.h"
#include "engine/machine/Device.h"
#include "net/realtime/ZrqWebSocket3.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"
#include "sound/Player.h"
#include "tables/ErrorMessageTableAccessor.h"
#include "tables/TableResources.h"
#include "ui/CapturerFrameBuffer.h"

using StateMachineBase::FSMBase;
using ErrorType = GameRestarter::ErrorType;

COMPONENT(GameRestarter)

static constexpr const char* errorMsgIds_g[] = {"",
                                                "ERROR_MSG_ERRORREASON",
                                                "ERROR_MSG_ERRORSTATUS",
                                                "ERROR_MSG_EXCEPTION",
                                                "ERROR_MSG_MAINTENANCE",
                                                "ERROR_MSG_TIMEOUT",
                                                "ERROR_MSG_CONTENT_BROKEN",
                                                "ERROR_MSG_FILE_EXCEPTION",
                                                "ERROR_MSG_DESTINATION_SERVER_NOT_FOUND",
                                                "ERROR_MSG_EXCEPTION",
                                                "ERROR_MSG_SSLHANDSHAKE",
                                                "ERROR_MSG_INVALID_ACCOUNT",
                                                "ERROR_MSG_INVALID_SESSION",
                                                "ERROR_MSG_INVALID_SHEET_VER",
                                                "ERROR_MSG_LACK_OF_DISKSPACE",
                                                "ERROR_MSG_SERVER_CLOCK_DIFF_LARGE",
                                                "ERROR_MSG_INVALID_DEVICE_CLOCK"};

// A piece of an error text and the type it leads to. It is found anywhere in the text, with upper
// and lower case told apart.
struct Phrase {
    std::string_view text;
    ErrorType type;
};
// Read by onWWWError when the server's code has not settled the type.
static constexpr Phrase unknownHostErrorMessages_g[] = {
    {"Couldn't resolve host", ErrorType::ErrorTimeout},
    {"A server with the specified hostname could not be found", ErrorType::ErrorTimeout},
    {"java.net.UnknownHostException", ErrorType::ErrorTimeout},
    {"java.net.UnknownServiceException", ErrorType::ErrorTimeout},
    {"java.net.ProtocolException", ErrorType::ContentBroken},
    {IO::Loader::OUTDATED_LIST, ErrorType::ContentBroken},
    {"javax.net.ssl.SSLHandshakeException", ErrorType::SSL},
    {"javax.net.ssl.SSLProtocolException", ErrorType::SSL},
};
// The loader's filter in started() only asks whether the type is None; which message is shown is
// decided in onWWWError by the other table.
static constexpr Phrase assetBrokenErrorMessages_g[] = {
    {"CRC Mismatch.", ErrorType::ErrorTimeout},
    {"java.io.FileNotFoundException", ErrorType::ContentBroken},
    {"javax.net.ssl.SSLHandshakeException", ErrorType::SSL},
    {"javax.net.ssl.SSLProtocolException", ErrorType::SSL},
};
static std::vector<std::function<void()>> staticResetProcesses_g;

static ErrorType findPhrase(const auto& phrases, std::string_view error) {
    // The first hit wins, so the order of a table matters when a text contains two of its phrases.
    // None means that nothing matched.
    for (auto& phrase : phrases)
        if (error.find(phrase.text) != std::string_view::npos) return phrase.type;
    return ErrorType::None;
}

ErrorType GameRestarter::getEmpiricalRuleError(std::string_view error) {
    return findPhrase(unknownHostErrorMessages_g, error);
}
ErrorType GameRestarter::getAssetBrokenError(std::string_view error) {
    return findPhrase(assetBrokenErrorMessages_g, error);
}
std::string GameRestarter::getErrorMessage(ErrorType type) {
    // The type's number is the index, so errorMsgIds_g must keep the order of the enum:
    // ErrorTimeout is 5 and finds "ERROR_MSG_TIMEOUT". A new type needs its entry at the same
    // place.
    return Singleton<ErrorMessageTableAccessor>::Instance()->getMessage(errorMsgIds_g[int(type)]);
}

void GameRestarter::addStaticResetProcess(std::function<void()> action) {
    staticResetProcesses_g.push_back(std::move(action));
}

// --- who reports errors

static void tellRestarter(const std::string& url, const std::string& error) {
    // Looked up anew for each report, so it reaches the restarter of the moment; with none there,
    // the report is dropped. Status 0 leaves the choice of the type to the last code and the text.
    if (auto restarter = ServiceLocator<GameRestarter>::InstanceOrNull()) restarter->onWWWError(url, error, 0);
}

// Before there are pages, nobody goes on for a routine that an error has ended: the player would sit there for ever.
static void endWayIn() {
    const std::string& scene = engine::World::sceneName();
    auto restarter = ServiceLocator<GameRestarter>::InstanceOrNull();
    if (restarter && (scene == "login" || scene == "title" || scene == "install")) restarter->notifyForce("");
}

void GameRestarter::started() {
    state_ = std::make_unique<FSMBase>();
    auto client = ServiceLocator<WebApi::Client>::Instance();
    // The filter stores the server's code in lastErrorCode_, and onWWWError, called by the
    // notifier below, reads it from there.
    client->setErrorFillter([this](const base::Value& result) { return isWebAPIError(result); });
    client->addErrorNotifer(
        [this](const std::string& api, const std::string& error, int status) { onWWWError(api, error, status); });
    auto loader = ServiceLocator<IO::Loader>::Instance();
    loader->setErrorFillter([](const std::string& error) { return getAssetBrokenError(error) != ErrorType::None; });
    loader->addErrorNotifer([this](const std::string& url, const std::string& error, int status) {
        // notify drops whatever comes while the scene changes, so a report made then is put off
        // instead of being passed on.
        if (!SceneChanger::IsRunning()) return onWWWError(url, error, status);
        // Nobody hears of errors then, but this load stands still until the game begins anew.
        engine::untilTrue([] { return !SceneChanger::IsRunning(); }).bindTo(this).subscribe([=, this](engine::Unit) {
            if (engine::World::sceneName() != "restart") onWWWError(url, error, status); // there all loads have ended
        });
    });
    lastErrorCode_ = 0;
    engine::Scheduler::setFailureHook(endWayIn);

    // The static's initializer runs a single time in the process. These sources get tellRestarter
    // and no lambda with this, since the component that registered may be gone when they report.
    static const bool isTold = [] { // those who outlive a restart are told once
        TableResources::addErrorNotifer(tellRestarter);
        Timer::ServerClock::addErrorNotifer([](const std::string& error) { tellRestarter("", error); });
        return true;
    }();
    (void)isTold;
    Singleton<Boot::LoginHostSelector>::Instance()->setErrorNotifer(tellRestarter);
}

// An answer that is no map is an error but leaves lastErrorCode_ as it was. A map without
// "result_code", or with 0 in it, is none; 202 is one, and is kept for onWWWError.
bool GameRestarter::isWebAPIError(const base::Value& result) {
    if (!result.isMap()) return true;
    const base::Value* code = result.find("result_code");
    if (!code) return false;
    // A code that is no integer becomes -1: not 0, so it is an error, and below 1, so onWWWError
    // does not take it for a reason given by the server.
    const int value = code->isInteger() ? int(code->asInt64()) : -1;
    if (value == 0) return false;
    lastErrorCode_ = value;
    return true;
}

void GameRestarter::onWWWError(const std::string& url, const std::string& inError, int status) {
    if (isError_) return;
    ErrorType type;
    if (status < 0) {
        // InvalidSession is among the types whose message gets the code filled in by notify, so a
        // number is set here as well.
        lastErrorCode_ = 999;
        type = ErrorType::InvalidSession;
    } else if (status >= 400) {
        lastErrorCode_ = status;
        type = ErrorType::ErrorStatus;
    } else {
        // A status from 0 to 399 says nothing by itself, so the server's last code decides: 202
        // gives InvalidSession, 10 gives ServerMaintenance.
        switch (lastErrorCode_) {
        case INVALID_USER_ID_OR_PASSCORD:
        case INVALID_USER_ID:
        case INVALID_USER_TOKEN:
            type = ErrorType::InvalidAccount;
            Config::AccountHolder::refuse();
            break;
        case INVALID_SESSION: type = ErrorType::InvalidSession; break;
        case INVALID_SHEET_VERSION:
        case NEED_VERSION_UP: type = ErrorType::InvalidSheetVer; break;
        case MAINTENANCE: type = ErrorType::ServerMaintenance; break;
        case INVALID_DEVICE_CLOCK: type = ErrorType::InvalidDeviceClock; break;
        default:
            type = getEmpiricalRuleError(inError);
            // With no phrase found, code 300 becomes ErrorReason, and 0 or -1 becomes Exception.
            // With code 0, "Couldn't resolve host" has already become ErrorTimeout above.
            if (type == ErrorType::None) type = lastErrorCode_ < 1 ? ErrorType::Exception : ErrorType::ErrorReason;
        }
    }
    std::string msg = getErrorMessage(type);
    // Only the text is exchanged here; the type stays as chosen above, and notify goes by it. The
    // message for a sheet takes the address as its argument.
    if (status >= 0 && status < 400) {
        if (inError.starts_with("sheet exception")) msg = base::format(getErrorMessage(ErrorType::SheetException), url);
        if (inError.starts_with("booting exception")) msg = getErrorMessage(ErrorType::BootingException);
    }
    notify(std::move(msg), inError, type);
}

void GameRestarter::notifyForce(const std::string& msg) {
    if (isError_) return;
    notify(msg.empty() ? getErrorMessage(ErrorType::Force) : msg, "", ErrorType::Force);
}

// --- the end of everything

void GameRestarter::notify(std::string msg, const std::string& error, ErrorType errorType) {
    if (isError_ || SceneChanger::IsRunning()) return;
    // Set before stopAll: errors reported by requests that are broken off there meet isError_ in
    // onWWWError and go no further.
    isError_ = true;
    errorType_ = errorType;
    base::logWarning("the game begins anew: error type " + std::to_string(int(errorType)) + ", code " +
                     std::to_string(lastErrorCode_)); // the text can be an answer of the server
    engine::guarded("stopping the game after an error", [&] { stopAll(); });
    setEnabled(true); // a retry dialog may have switched it off
    if (errorType == ErrorType::ErrorReason || errorType == ErrorType::ErrorStatus ||
        errorType == ErrorType::InvalidSession) {
        // These three messages have a place for the code: status 503 was kept as lastErrorCode_
        // and appears as "503". With code 0 the error text takes that place.
        msg = base::format(msg, lastErrorCode_ != 0 ? std::to_string(lastErrorCode_) : error);
        lastErrorCode_ = 0;
    }
    createErrorDialog(std::move(msg));
}

// An error can come before all services are there, so each is used only if it exists.
void GameRestarter::stopAll() {
    RegularGarbageCollector::setAutoExec(false);
    if (auto queue = ServiceLocator<RpcQueue>::InstanceOrNull()) queue->dropAllRequests();
    if (auto client = ServiceLocator<WebApi::Client>::InstanceOrNull()) client->clear();
    if (auto loader = ServiceLocator<IO::Loader>::InstanceOrNull()) loader->cancelAllRequest();
    using RoomConnection = Singleton<Trevok::ZrqWebSocket::ZrqWebSocket3>;
    if (RoomConnection::Valid()) RoomConnection::Instance()->Dispose();
    // The list is emptied before the first action runs. An action may therefore register a new one
    // without disturbing this loop, and none runs twice.
    for (auto& action : std::exchange(staticResetProcesses_g, {})) action();
    if (Sound::Player::IsValid()) Sound::Player::stopBGM(0);
}

void GameRestarter::createErrorDialog(std::string msg) {
    if (GameRestarterDialog::IsValid) { // a retry or a message stands there: after it comes ours
        // It calls itself again rather than going straight on, because another dialog may have
        // taken the place by then; the check above is then made anew.
        engine::untilTrue([] { return !GameRestarterDialog::IsValid; })
            .bindTo(this)
            .subscribe([this, msg = std::move(msg)](engine::Unit) { createErrorDialog(msg); });
        return;
    }
    // Before the dialog exists, so that a press finds wait as the current state.
    state_->transition(FSMBase::state<&GameRestarter::wait>(this));
    // Claimed already now, since the picture arrives later: GameRestarterDialog::create gives way
    // while this is true, so no other message slips in between.
    GameRestarterDialog::IsValid = true;
    Fx::CapturerFrameBuffer::capturer().subscribe(
        [this, self = engine::Ref<GameRestarter>(this), msg](const GameRestarterDialog::Picture& picture) {
            if (!self) { // a restart has come in between: the next dialog must find the place free
                GameRestarterDialog::IsValid = false;
                return;
            }
            ServiceLocator<ServiceLocatorRoot>::Instance()->pause();
            dialog_ = GameRestarterDialog::make();
            dialog_->show(msg, picture, engine::whileAlive(*this, [this] { onClick(); }));
        });
}

void GameRestarter::destroyed() {
    // The dialog is kept over scene changes, so it would not go with the scene of this component.
    if (dialog_) engine::destroy(dialog_->object());
}

void GameRestarter::onClick() {
    state_->call(int(errorType_)); // the dialog stays until the restart
}

int GameRestarter::wait(int signal) {
    // onClick sends the number of the error type, which is 0 or more, so each press counts
    // whatever the type. A negative signal leaves the state waiting.
    if (signal >= 0) {
        transitionRestart();
        state_->exit();
    }
    return 0;
}

void GameRestarter::transitionRestart() {
    // A frame later, because the press still runs inside the dialog's own close(), and the dialog
    // is destroyed here. Those who listen to onRestart_ are told while the old scene still stands.
    engine::oneFrame().bindTo(this).subscribe([this](engine::Unit) {
        onRestart_.next({});
        if (dialog_) engine::destroy(dialog_->object());
        engine::World::loadScene("restart");
    });
}

std::string GameRestarter::formatRecordData(const std::string& src) {
    const std::pair<const char*, std::string> pairs[] = {
        {"date", Timer::ServerClock::CurrentJP().text("yyyy-MM-dd HH:mm:ss")},
        {"revisionNo", std::to_string(Configs::RevisionNo())},
        {"deviceModel", engine::device().model},
        {"userId", std::to_string(Configs::UserId())},
        {"debugLoginId", Configs::DebugLoginId()},
        {"recordData", src}};
    std::string record;
    // Each pair becomes name, colon, value, then a space, a tab and a space, also after the last
    // one: "userId:5 \t recordData:x \t ".
    for (auto& [name, value] : pairs) record += std::string(name) + ":" + value + " \t ";
    return record;
}

// Text that is no number gives an empty optional, so it can be told from "0".
std::optional<double> GameRestarter::isNumeric(const std::string& text) { return base::tryParse<double>(text); }
