/*
 * Carries Web API calls from parameters to decoded records, each in a routine of its own.
 * `httpCall` packs all that a call needs into a shared `Parameter`; `httpCallRoutine` repeats
 * `sendHttpCall` as long as an attempt leaves `isResend` set. An attempt encodes, posts, opens the
 * answer on the pool and gives it to `take`, which filters it, updates session and ticket and
 * calls the responder. Errors go to the notifers instead. The count of calls under way is shared
 * with each request's `Flight`, which lowers it however the request ends. After a wait the
 * routines look at `gone_` before they go on.
 */
#include "net/webapi/Client.h"
#include "app/AppInfo.h"
#include "app/Configs.h"
#include "base/Codec.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/MsgPack.h"
#include "base/Text.h"
#include "core/CrashlyticsReporter.h"
#include "core/CriticalSection.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "core/TriggerReference.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "engine/machine/Device.h"
#include "net/realtime/BattleConfigs.h"
#include "net/webapi/Generator.h"
#include "net/webapi/Request.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/wire/Wire.h"
#include "platform/Native.h"
#include <random>

COMPONENT(WebApi::Client)

namespace WebApi {

using base::Value;
using engine::Routine;
using engine::Time;

namespace {

constexpr const char* deviceConnectionErrorMessage_g = "the network connection was lost.";
constexpr int httpStatusErrorMessage_g[] = {503, 504, 408};
constexpr double ERROR_WAIT_SEC = 3;      // before a resend
constexpr double DISCONNECT_WAIT_SEC = 6; // after a notice
constexpr double PROCESS_LIMIT_TIME = 30; // after the first post, nothing is resent any more

// Failures that may pass by themselves.
bool isRetransmission(const Request::Result& result) {
    using Status = Request::Result::Status;
    if (result.ErrorStatus == Status::None) return false;
    if (result.ErrorStatus == Status::Timeout || result.ErrorStatus == Status::Unkown) return true;
    if (std::ranges::find(httpStatusErrorMessage_g, result.StatusCode) != std::end(httpStatusErrorMessage_g))
        return true;
    // 0 is no HTTP status: no response came that could be judged.
    if (result.StatusCode == 0) return true;
    // The message is lowered before the search, so the constant has to stay in lower case.
    return base::toLower(result.Message).find(deviceConnectionErrorMessage_g) != std::string::npos;
}

// The limit counts bytes, not digits: 300 bytes with a limit of 255 give 510 hex digits and "..".
std::string bytesToDebugString(base::ByteView bytes, size_t maxLength) {
    std::string text = base::toUpper(base::toHex(bytes.first(std::min(bytes.size(), maxLength))));
    return bytes.size() > maxLength ? text + ".." : text;
}

// What an answer's body was opened to.
struct Opened {
    Value result;      // null: unusable
    std::string error; // for the notifers, in words that the restarter sorts by
    std::string why;   // for the log; holds nothing of the answer
};

Opened openMessagePack(base::ByteView body, const Wire::Key& key, bool ciphered) {
    Opened opened;
    // Stays empty if the opening itself throws; this tells a body that can't be opened from one
    // that opens but can't be unpacked.
    std::optional<base::Bytes> bytes;
    try {
        bytes = Wire::openAnswerBytes(body, key, ciphered);
        // Put together before the next line moves the bytes away. It is built for good answers
        // too, but `take` uses it only when the result is null.
        opened.error = std::to_string(bytes->size()) + " byte, debugBytes: [" + bytesToDebugString(*bytes, 255) + "]";
        // An empty body leaves the result null without a `why`: nothing is logged for it here, yet
        // `take` treats it as an error.
        if (!bytes->empty()) opened.result = MsgPack::JsonTablePacker::UnpackHashtable(std::move(*bytes));
    } catch (const std::exception& error) {
        opened.why = error.what();
    }
    opened.error = "exception message pack unpack error : " + (bytes ? opened.error : "null");
    return opened;
}

// The form of development servers.
Opened openJson(base::ByteView body) {
    Opened opened;
    std::string text;
    try {
        // Compression is recognised by the body itself, not by a header.
        text = base::isGzip(body) ? std::string(base::textOf(base::gunzip(body))) : std::string(base::textOf(body));
        if (!text.empty()) opened.result = base::readJson(text);
    } catch (const std::exception& error) {
        opened.why = error.what();
    }
    opened.error = "exception json decode error : " + (text.empty() ? " null" : text);
    return opened;
}

// What goes to the crash reporter holds nothing of an answer.
void logException(const std::string& api, const std::string& message) {
    CrashlyticsReporter::SetAPIRequest(api);
    CrashlyticsReporter::ReportException(message, "");
}

std::string textOf(const Value& result) {
    try {
        return base::writeJson(result);
    } catch (const std::exception&) {
        // A value that JSON can't express still gets some text, so the error notice isn't lost to
        // a second exception.
        return result.describe();
    }
}

}

// --- counting and checkpoints

// The requests under way, as the client, its requests and the queue count them. It outlives the client.
struct Client::Calls {
    int count = 0;
    // Goes up with each `clear`. A flight from an earlier generation leaves the count alone, or it
    // would lower the count of requests begun since.
    int generation = 0;
};

struct Client::CheckPointCallback : TriggerReference<int> {
    void process(int limit, std::function<void()> callback) {
        // Overwrites what earlier passes left. A request that ended before this took the counter
        // to -1, but it has also left the count from which the limit is worked out.
        counter_ = limit;
        setup(limit, [](int left) { return left == 0; }, std::move(callback));
    }
    // Each request that holds this checkpoint comes here once; the one that brings the counter to
    // 0 meets the condition given to `setup`.
    void passing() { Reference(--counter_); }

private:
    int counter_ = 0;
};

// Ends a request in whatever way it is left: once it passes its checkpoint, and once the count goes down.
class Client::Flight {
public:
    Flight(std::shared_ptr<Calls> calls, std::shared_ptr<CheckPointCallback> checkPoint)
        : calls_(std::move(calls)), generation_(calls_->generation), checkPoint_(std::move(checkPoint)) {
        // Counted from construction, thus before the request's routine takes its first step.
        ++calls_->count;
    }
    // A copy would lower the count and pass the checkpoint a second time.
    Flight(const Flight&) = delete;
    ~Flight() {
        // Passing a checkpoint can run foreign code, and an exception must not leave a destructor.
        engine::guarded("the end of a Web API call", [this] { end(); });
    }
    void lower() {
        // The mark is set whatever the generation, so a second call does nothing.
        if (!std::exchange(lowered_, true) && generation_ == calls_->generation) --calls_->count;
    }
    void pass() {
        // The pointer is taken out before the call, so a callback that leads back here finds
        // nothing left to pass.
        if (auto checkPoint = std::exchange(checkPoint_, nullptr)) checkPoint->passing();
    }
    // May be called after either half was done already; only what remains is done.
    void end() {
        pass();
        lower();
    }

private:
    std::shared_ptr<Calls> calls_;
    int generation_;
    std::shared_ptr<CheckPointCallback> checkPoint_;
    bool lowered_ = false;
};

// Shared by all attempts of one request. The constant members make a resend carry the same
// content, its `req_id` included.
struct Client::Parameter {
    Parameter(std::string api, Value parameter, Manner manner, Responder responder, std::shared_ptr<Calls> calls,
              std::shared_ptr<CheckPointCallback> checkPoint)
        : api(std::move(api)),
          parameter(std::move(parameter)),
          manner(std::move(manner)),
          responder(std::move(responder)),
          flight(std::move(calls), std::move(checkPoint)) {}

    const std::string api;
    const Value parameter;
    const Manner manner;
    // Settled once per request, so that the answer is read in the form in which the question was
    // sent, even if the configuration changes meanwhile.
    const bool isUseMsgPack = IsUseMsgPack();
    const Responder responder;
    Flight flight;
    double startTime = 0;  // of the first post
    bool isResend = false; // what the last attempt ended with
};

void Client::beginCheckPoint() {
    if (checkPointCallback_) endCheckPoint({});
    checkPointCallback_ = std::make_shared<CheckPointCallback>();
    // Requests already under way are the base line; `endCheckPoint` subtracts them.
    startCheckPointHttpCallCount_ = calls_->count;
}

// Returns how many requests the checkpoint still waits for. With 2 under way at the start and 5
// now, that is 3, and the callback waits for three passes. At 0 the callback is not called, so the
// caller has to go on by itself.
int Client::endCheckPoint(std::function<void()> callback) {
    // Requests made from here on no longer get this checkpoint; those that have it keep it alive.
    auto checkPoint = std::exchange(checkPointCallback_, nullptr);
    if (!checkPoint) return 0;
    int limit = std::max(0, calls_->count - startCheckPointHttpCallCount_);
    if (limit > 0) checkPoint->process(limit, std::move(callback));
    return limit;
}

bool Client::IsRunning() const { return calls_->count > 0; }

void Client::clear() {
    // Stopped first; whatever flights are still held afterwards belong to the old generation and
    // can't push the new count below 0.
    stopRoutines();
    calls_->count = 0;
    ++calls_->generation;
    ticketCounter_.clear();
}

// --- the client

Client::Client()
    : loginArgs_{{"multi_version", BattleConfigs::onlineVersion_g}, {"device_model", Native::GetDeviceModel()}},
      errorFilter_([](const Value&) { return false; }),
      retransmissionFilter_([](const Value&) { return false; }),
      ticketCounter_(64, std::random_device()() % 65535),
      calls_(std::make_shared<Calls>()) {}

// Routines may be in the middle of a wait; they see this flag on their next step and leave.
void Client::destroyed() { gone_.cancel(); }

bool Client::IsDisconnect() {
    return Configs::IsForceDisconnectWeb() || engine::device().reachability() == engine::Device::Reachability::None;
}

bool Client::IsUseMsgPack() { return Configs::IsUseMessagePack(); }

void Client::createQueue(std::function<void(Client&)> action, QueueType type) {
    RpcQueue& queue = *ServiceLocator<RpcQueue>::Instance();
    switch (type) {
    case QueueType::sequential: return queue.sequential(std::move(action));
    case QueueType::reliable: return queue.reliable(std::move(action));
    case QueueType::predicable: return queue.predicable(std::move(action));
    }
}

void Client::addErrorNotifer(ErrorNotifer errorNotifer) { errorNotiferFunction_.push_back(std::move(errorNotifer)); }

Client::Map Client::getSendParameter(Map param) {
    // Without a player token no ticket is bought and the request has no `req_id`.
    if (!playerToken_.empty()) param.set("req_id", ticketCounter_.purchase().Identifier());
    param.set("d", Configs::UniqueDeviceId());
    return param;
}

void Client::httpCall(const std::string& api, Map parameter, Responder responder) {
    httpCall(api, std::move(parameter), Manner(), std::move(responder));
}

void Client::httpCall(const std::string& api, Map parameter, Manner manner, Responder responder) {
    // What the caller left empty is filled with the client's own values.
    if (manner.rsaKey.empty()) manner.rsaKey = rsaKey_;
    if (manner.rsaIV.empty()) manner.rsaIV = rsaIV_;
    // The flight inside takes the current checkpoint along, so the call belongs to whichever one
    // is open now.
    auto param = std::make_shared<Parameter>(api, getSendParameter(std::move(parameter)), std::move(manner),
                                             std::move(responder), calls_, checkPointCallback_);
    // On the dispatcher: a request doesn't end with a scene, nor with the pause of an error dialog.
    engine::Stream<engine::Unit>::fromRoutine(
        [this, param](engine::Observer<engine::Unit>, engine::CancelFlag) { return httpCallRoutine(param); })
        .named(api)
        .subscribe();
}

// Waits in unscaled time, because a battle's pause nearly stops the scaled one. Under an error dialog the scale is
// 0; then nothing may be sent, and this stands still.
Routine Client::pause(double seconds) {
    // Comes back early once the client is gone, so a return doesn't mean that the time has passed;
    // callers look at `gone_` again.
    for (double waited = 0; waited < seconds && !gone_;) {
        co_await engine::nextFrame();
        if (Time::timeScale() > 0) waited += Time::unscaledDelta();
    }
}

Routine Client::joinNetwork() {
    // With a network this returns at once; without one the notice is repeated, with 3 seconds
    // between, until the network is back.
    while (IsDisconnect() && !gone_) {
        if (disconnectNotifer_) co_await disconnectNotifer_(true, std::nullopt);
        co_await pause(ERROR_WAIT_SEC);
    }
}

Routine Client::disconnectNotification(bool isDisconnect) {
    if (!disconnectNotifer_) co_return;
    if (isDuringDisconnectNotification_) { // one notice is enough for all
        while (isDuringDisconnectNotification_ && !gone_) co_await engine::nextFrame();
        co_return;
    }
    isDuringDisconnectNotification_ = true;
    try {
        co_await disconnectNotifer_(isDisconnect, std::nullopt);
    } catch (...) {
        // Caught here so that the flag below is lowered in any case; otherwise the requests
        // waiting for it would wait on.
        engine::reportCurrent("the disconnection notice");
    }
    // The flag stays up during this wait, so requests that fail meanwhile join this notice instead
    // of showing the next.
    co_await pause(DISCONNECT_WAIT_SEC);
    isDuringDisconnectNotification_ = false;
}

Routine Client::httpCallRoutine(std::shared_ptr<Parameter> param) {
    while (true) {
        co_await sendHttpCall(param);
        if (gone_ || !param->isResend) break;
        // Looked at only between attempts. If the first post went out at 100, a failure at 129
        // still gets another attempt, one at 131 is reported. A start of 0 means that nothing was
        // posted yet.
        if (param->startTime > 0 && Time::unscaledTime() - param->startTime > PROCESS_LIMIT_TIME) {
            notiferError(*param, "", -1);
            break;
        }
        co_await pause(ERROR_WAIT_SEC);
        if (gone_) break;
    }
    // Does nothing for a request that `notiferError` has already ended. If the routine is dropped
    // in a wait, the flight's destructor does the same work.
    param->flight.end();
}

// One attempt. Nothing in here may touch the client after a wait without having looked whether it is still there.
Routine Client::sendHttpCall(std::shared_ptr<Parameter> param) {
    // The attempt before may have left this set; without the reset a success would be sent again.
    param->isResend = false;
    const Manner& manner = param->manner;
    // A call that ignores errors doesn't wait for the network: it ends unsent and without a
    // notice.
    if (IsDisconnect() && manner.isIgnoreErrors) co_return;

    const bool isUseMsgPack = param->isUseMsgPack;
    // A full address is taken as it stands; anything else is a path on the configured host.
    std::string address = param->api.starts_with("http") ? param->api : Configs::WebApiHostName() + "/" + param->api;
    Wire::Key key{manner.rsaKey, manner.rsaIV};
    base::Bytes body;
    std::string fault;
    try {
        if (isUseMsgPack) {
            body = Wire::sealRequest(param->parameter, key);
        } else {
            std::string form = "debug=dontEncrypt&params=" + base::toUrlPart(base::writeJson(param->parameter));
            body.assign(form.begin(), form.end());
        }
    } catch (const std::exception& error) {
        fault = error.what();
    }
    if (!fault.empty()) {
        base::logWarning(param->api + " can't be sent: " + fault);
        // Status 0 says that no HTTP answer stands behind the error. `isResend` is still false, so
        // the request ends here.
        if (!manner.isIgnoreErrors) notiferError(*param, "exception " + fault, 0);
        co_return;
    }
    Request::Headers headers{
        {"X-TREVOK-APP-SET-APV", AppInfo::VersionNumber()},
        {"X-TREVOK-APP-SET-PT", playerToken_},
        {"X-TREVOK-APP-SET-SID", sessionId_},
        {"X-TREVOK-APP-SET-SHEETV", std::to_string(tableVersion_)},
        {"Accept-Encoding", "gzip"},
        {"Content-Type", isUseMsgPack ? "application/octet-stream" : "application/x-www-form-urlencoded"},
        {"User-Agent", Configs::DefaultUserAgent()},
    };
    if (!isUseMsgPack) headers.emplace_back("debug", "dontEncrypt");

    std::optional<Request::Result> result;
    std::string failure;
    while (true) {
        co_await joinNetwork();
        if (gone_) co_return;
        // Set after the network is there, so time spent offline before the first post doesn't
        // count towards the limit; later posts leave it alone.
        if (param->startTime == 0) param->startTime = Time::unscaledTime();
        auto transfer = Request::post(address, headers, body, Configs::WebApiTimeOut(), manner.isSSLPinning);
        while (!transfer->isDone()) {
            co_await engine::nextFrame();
            if (gone_) co_return; // which aborts the transfer
        }
        result.emplace(*transfer);
        failure = transfer->error().empty() ? "status " + std::to_string(result->StatusCode) : transfer->error();
        // Only a timeout goes round again in here, with address, headers and body unchanged. Any
        // other outcome, or a call that ignores errors, leaves the loop.
        if (result->ErrorStatus != Request::Result::Status::Timeout || manner.isIgnoreErrors) break;
        // The server may have acted. It knows a repeated request by its bytes, so they stay the same.
        co_await disconnectNotification(false);
        co_await pause(ERROR_WAIT_SEC);
        if (gone_) co_return;
    }

    if (result->ErrorStatus != Request::Result::Status::None) {
        if (manner.isIgnoreErrors) co_return;
        if (isRetransmission(*result)) {
            base::logWarning(param->api + " goes out again: " + failure);
            // Only a mark: `httpCallRoutine` does the waiting and starts the next attempt.
            param->isResend = true;
        } else {
            base::logWarning(param->api + " failed with status " + std::to_string(result->StatusCode));
            notiferError(*param, result->Message, result->StatusCode);
        }
        co_return;
    }
    // Nobody wants the content, so it isn't opened; filters, ticket and session are left out with
    // it.
    if (!param->responder) co_return;

    // Shared and constant, because the opening runs on another thread. The lambda holds all it
    // needs and doesn't touch the client.
    auto sent = std::make_shared<const base::Bytes>(std::move(result->Bytes));
    const auto* cipher = result->ResponseHeaders.find(Wire::cipherHeader);
    bool ciphered = cipher && !cipher->empty() && cipher->front() == "cipher";
    const auto open = [sent, key, ciphered, isUseMsgPack] {
        return isUseMsgPack ? openMessagePack(*sent, key, ciphered) : openJson(*sent);
    };
    // Unpacking a large answer would hold up the frame, hence the pool. If no value comes back,
    // the request ends quietly.
    const std::optional<Opened> opened = co_await engine::Stream<Opened>::onPool(open).run();
    if (gone_ || !opened) co_return;
    if (!opened->why.empty()) {
        base::logWarning(param->api + " has an unusable answer: " + opened->why);
        logException(param->api, opened->why);
    }
    take(*param, opened->result, opened->error, address);
}

// An answer has come. All that follows happens in one frame.
void Client::take(Parameter& param, const Value& result, std::string error, const std::string& address) {
    // A null result comes with the error text from the opening; the filters are not asked about
    // it.
    bool isError = result.isNull();
    if (!isError) {
        try {
            if (!errorFilter_(result)) {
                // Asked only about answers the error filter let through. On a hit the responder
                // hears nothing yet and the ticket isn't consumed, since the same request goes out
                // again.
                if (retransmissionFilter_(result)) {
                    param.isResend = true;
                    return;
                }
            } else {
                isError = true;
                error = (param.isUseMsgPack ? "message pack result error : " : "json result error : ") + textOf(result);
            }
        } catch (const std::exception& fault) {
            // A filter that throws makes the answer an error, so a doubtful one doesn't reach the
            // responder.
            isError = true;
            error = std::string("exception ") + fault.what();
        }
    }
    if (isError) {
        if (!param.manner.isIgnoreErrors) notiferError(param, error, 0);
        return;
    }

    if (result.isMap()) {
        const Value* id = result.find("req_id");
        // The server's own `req_id` comes first; if it sends none, the one that went out with the
        // request is used.
        if (!id) id = param.parameter.find("req_id");
        if (id && id->isInteger()) ticketCounter_.consume(TicketCounter::Ticket(static_cast<uint32_t>(id->asInt64())));
        const Value* session = result.find("session_id");
        // An empty or missing session leaves the old one in place. The next request sends it in
        // its headers.
        if (session && session->isText() && !session->empty()) sessionId_ = session->asText();
    }

    Value record;
    // If the decoding throws, the record stays null and the responder is still called with it;
    // responders must be ready for null.
    engine::guarded(param.api, [&] { record = Singleton<Decoder::Generator>::Instance()->process(param.api, result); });
    try {
        param.responder(record);
    } catch (const std::exception& fault) {
        engine::reportCurrent(param.api);
        logException(param.api, fault.what());
        if (param.manner.isIgnoreErrors) return;
        // `notify` and not `notiferError`: the responder has already run, and the latter could
        // call it a second time with null.
        notify(param.api, "exception error, response: " + address + ", exception: " + fault.what(), 0);
    }
}

void Client::notiferError(Parameter& param, const std::string& error, int status) {
    // Lowered before the notice, so that a notifer asking `IsRunning` no longer finds this
    // request; the checkpoint is passed only after the notifers are through.
    param.flight.lower();
    notify(param.api, error, status);
    param.flight.pass();
    // A page in the middle of its set-up goes on without the answer; the restart waits for it.
    if (!Restart::CriticalSection::IsInside() || !param.responder) return;
    engine::guarded(param.api, [&] { param.responder(Value()); });
}

void Client::notify(const std::string& api, const std::string& error, int status) {
    // Goes over a copy, since a notifer may add another one and so move the vector's elements.
    // Each is guarded by itself: one that throws doesn't keep the rest from hearing of the error.
    for (const ErrorNotifer& notifer : std::vector(errorNotiferFunction_)) {
        engine::guarded(api, [&] { notifer(api, error, status); });
    }
}
}
