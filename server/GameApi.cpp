/*
 * Answers the game's calls. The token finds the account, whose hash opens the body (a few paths
 * use the bootstrap key), and the endpoint registered for the path gives the result. Refusals
 * travel as result codes in an ordinary envelope, while requests that can't be understood get a
 * bare HTTP status. The accounts' lock is held from the search for the account until the answer is
 * packed; sealing and compression follow without it. Faults set by a test are taken at the step
 * they concern.
 */
#include "server/GameApi.h"
#include "base/Codec.h"
#include "base/File.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "net/webapi/wire/Schema.h"
#include "server/Clock.h"
#include "server/Faults.h"
#include "server/Log.h"
#include "server/Service.h"
#include "server/Tables.h"
#include <thread>

namespace server {

using base::Value;
using MsgPack::JsonTablePacker;
namespace Wire = WebApi::Wire;

namespace {

// An answer of exactly 1024 bytes still goes out as it is; one of 1025 is compressed, unless a
// fault says otherwise.
constexpr size_t CompressedFrom = 1024;

// Built on first use, because static Endpoints objects elsewhere register themselves in an order
// that can't be relied on.
std::map<std::string, Endpoint>& endpoints() {
    static std::map<std::string, Endpoint> all;
    return all;
}

// These are sent before the device knows its account's hash, or in spite of it.
bool isBootstrap(const std::string& path) {
    // For these paths answer() uses the bootstrap key, needs no account, and skips the checks of
    // session, sheet version and closing.
    static const std::vector<std::string> paths{"api/v2/account/create", "api/v2/account/login",
                                                "api/v2/account/migrate", "api/v2/server/status",
                                                "apidebug/v2/account/login_by_name"};
    return std::find(paths.begin(), paths.end(), path) != paths.end();
}

// Who fights, reads, learns or is being asked when the game closes or changes has her reward first, also if she falls
// before and stands up again. Devices ask for its state every few minutes, also in battle: a refusal would end that.
bool endsWhatHasBegun(std::string_view path) {
    // The leading slash counts: "/end_stage" doesn't match a path that ends in
    // "/prepare_end_stage", so both are listed. The session is still checked for these paths.
    return path.ends_with("/end_stage") || path.ends_with("/prepare_end_stage") || path.ends_with("/continue_stage") ||
           path.ends_with("/retry_stage") || path.ends_with("/end_scenario") || path.ends_with("/end_quiz") ||
           path.ends_with("/fix_retry_lot") || path.ends_with("/gacha_lot") || path.ends_with("/set_name") ||
           path.ends_with("/set_tutorial_step") || path.ends_with("/set_tutorial_flag") ||
           path.ends_with("/maintenance_status");
}

// Accounts and purchases must not be lost with the power.
bool isLasting(std::string_view path) {
    return path.find("/account/") != path.npos || path.find("/payment/") != path.npos ||
           path.find("purchase") != path.npos;
}

// "debug=dontEncrypt&params=…": the map as JSON. A request without a map has no body.
Value openForm(std::string_view form) {
    constexpr std::string_view name = "params=";
    std::string json;
    size_t at = form.find(name);
    if (at == form.npos) return {};
    // An "&" ends the value, so one inside the JSON has to come as "%26".
    for (at += name.size(); at < form.size() && form[at] != '&'; ++at) {
        if (form[at] == '%') {
            // Two hex digits make one byte: "%7B" becomes "{". Without any digit stoi throws, and
            // answer() gives status 400.
            json += static_cast<char>(std::stoi(std::string(form.substr(at + 1, 2)), nullptr, 16));
            at += 2;
        } else
            json += form[at] == '+' ? ' ' : form[at];
    }
    return base::readJson(json);
}

bool isSecret(std::string_view key) {
    return key == "password" || key == "confirm_password" || key == "token" || key == "uh" || key == "session_id" ||
           key == "device_token" || key == "message"; // what players write to each other
}

// What is wrong with a request: what every call carries comes first, then its own keys.
std::vector<std::string> faultsOf(const std::string& path, const Value& request) {
    // "d" is required, "req_id" may be missing. If it is there it must be an integer, since
    // carryOut() reads it as one.
    if (!request.isMap()) return {"all: no map"};
    const Value *device = request.find("d"), *number = request.find("req_id");
    if (!device || !device->isText()) return {"d: no text"};
    if (number && !number->isInteger()) return {"req_id: no integer"};
    return WebApi::Schema::checkRequest(path, request);
}

// A whole answer.
Value envelope(int code, const Value& result, const Value& request) {
    Value answer = Value::map({{"result_code", code}, {"result", result}, {"server_time", Clock::now()}});
    // The request is null when its body couldn't be opened; the answer then has no "req_id".
    const Value* number = request.isMap() ? request.find("req_id") : nullptr;
    return number ? answer.with("req_id", *number) : answer;
}

Value masked(const Value& map) {
    // Nested maps are masked as well; any other value comes back unchanged, which ends the
    // recursion.
    if (!map.isMap()) return map;
    Value::Map result;
    for (auto [key, value] : map.asMap())
        result.set(key.string(), isSecret(key.string()) ? Value("***") : masked(value));
    return result;
}

}

Endpoints::Endpoints(std::initializer_list<std::pair<std::string, Endpoint>> list) {
    // insert() keeps an entry that exists, so the first registration of a path wins.
    endpoints().insert(list.begin(), list.end());
}

// Accounts and faults are held by reference and must outlive this object.
GameApi::GameApi(Accounts& accounts, Faults& faults, Wire::Key bootstrap, std::string revisionsFile, bool forDevelopers)
    : accounts_(accounts),
      faults_(faults),
      bootstrap_(std::move(bootstrap)),
      revisionsFile_(std::move(revisionsFile)),
      forDevelopers_(forDevelopers) {}

GameApi::Answer GameApi::answer(const Post& post) {
    const std::string& path = post.path;
    auto plain = [&](int status, const std::string& why) {
        logRequest("POST /" + path + " " + std::to_string(status) + " " + why);
        return Answer{.status = status};
    };
    // Waits before the accounts' lock is taken, so that a delayed answer doesn't hold up other
    // players.
    if (auto delay = faults_.take("delay", path))
        std::this_thread::sleep_for(std::chrono::duration<double>(std::stod(*delay)));
    if (auto status = faults_.take("status", path)) return plain(std::stoi(*status), "as the test asked");
    if (!WebApi::Schema::isCall(path)) return plain(404, "is no call");

    // Who asks, and what.
    auto lock = accounts_.lock();
    Tables::beginRequest();
    // The revisions are read anew for each request, so a changed file counts without a restart.
    Call call{accounts_, {}, {}, base::readJson(base::readFile(revisionsFile_).value())};
    if (!post.token.empty()) call.account = accounts_.byToken(post.token);
    bool isOffered = forDevelopers_ || !path.starts_with("apidebug/"), isForm = forDevelopers_ && post.isForm;
    bool bootstrap = isOffered && isBootstrap(path);
    Wire::Key key = bootstrap_;
    if (!bootstrap && call.account) key.key = call.account->hash;
    int code = 0;
    try {
        if (!bootstrap && !call.account) throw std::runtime_error("nobody's token");
        call.request = isForm ? openForm(post.body) : Wire::openRequest(base::bytesOf(post.body), key);
        if (call.request.isNull()) call.request = Value::map();
    } catch (const std::exception& error) {
        // Otherwise an unknown token, or a body that the account's hash doesn't open, becomes the
        // code Token.
        if (bootstrap || (isForm && call.account)) return plain(400, "can't be opened");
        code = Token;
    }
    // Noted now, since later checks set the code too: a body that wasn't opened gets an answer
    // that isn't enciphered.
    bool opened = !code;
    logRequest("POST /" + path + " " + base::writeJson(masked(call.request)));
    if (!code)
        if (auto faults = faultsOf(path, call.request); !faults.empty()) return plain(400, faults.front());
    auto endpoint = endpoints().find(path);
    if (endpoint == endpoints().end() || !isOffered) return plain(501, "isn't built yet");
    bool isSession = !bootstrap && !isForm;
    // The first code found stays: Session before SheetVersion before Maintenance. A code of 0
    // outside the bootstrap paths also means that there is an account to look at.
    if (!code && isSession && post.session != call.account->session) code = Session;
    if (!code && isSession && !endsWhatHasBegun(path) &&
        post.sheetVersion != std::to_string(call.assetVersion["sheet"].asInt64()))
        code = SheetVersion;
    if (!code && !bootstrap && !endsWhatHasBegun(path) && Service::isClosed()) code = Maintenance;
    if (auto asked = faults_.take("answer", path)) code = std::stoi(*asked);

    // Carried out once, however often it comes, and kept before anybody is told.
    base::Bytes packed;
    if (!code) try {
            packed = carryOut(path, endpoint->second, call, post.body);
        } catch (const Refusal& refusal) {
            code = refusal.code;
        } catch (const std::exception& error) {
            logError(path + ": " + error.what());
            return {.status = 500};
        }
    if (code) packed = JsonTablePacker::Pack(envelope(code, Value::map(), call.request));
    lock.unlock();

    std::string form = faults_.take("form", path).value_or("");
    bool ciphered = opened && !isForm && form != "unciphered";
    Answer answer{.body = isForm ? base::writeJson(JsonTablePacker::UnpackHashtable(std::move(packed)))
                                 : Wire::sealAnswer(packed, key, ciphered)};
    if (ciphered) answer.headers.emplace_back(Wire::cipherHeader, "cipher");
    // Flips the lowest bit of the middle byte after sealing but before compression, so a
    // compressed body still unpacks.
    if (faults_.take("damage", path)) answer.body[answer.body.size() / 2] ^= 1;
    if (form == "gzip" || (form != "plain" && answer.body.size() > CompressedFrom)) {
        answer.body = base::textOf(base::gzip(base::bytesOf(answer.body)));
        if (form != "gzip") answer.headers.emplace_back("Content-Encoding", "gzip");
    }
    answer.silent = bool(faults_.take("silence", path));
    return answer;
}

base::Bytes GameApi::carryOut(const std::string& path, Endpoint endpoint, Call& call, const std::string& body) {
    Transaction transaction(accounts_.database(), isLasting(path));
    const Value* number = call.request.find("req_id");
    // Taken from the body as it arrived. If the number and digest are known already, the packed
    // answer is returned and the endpoint doesn't run again.
    std::string digest = base::toHex(base::sha256(base::bytesOf(body)));
    if (call.account && number)
        if (auto packed = accounts_.repeated(*call.account, number->asInt64(), digest)) return *packed;

    // Noted before the endpoint runs, which can set the account itself. Such an account isn't
    // marked as used, but its answer is remembered.
    bool known = bool(call.account);
    Value result = endpoint(call);
    if (auto members = faults_.take("with", path))
        for (auto [name, member] : base::readJson(*members).asMap()) result = result.with(name, member);
    Value answer = envelope(0, result, call.request);
    // A mismatch with the schema is only logged; the answer still goes out.
    for (const std::string& fault : WebApi::Schema::check(path, answer)) logError(path + ": " + fault);
    base::Bytes packed = JsonTablePacker::Pack(answer);
    if (known) accounts_.setUsed(*call.account);
    if (call.account && number) accounts_.remember(*call.account, number->asInt64(), digest, packed);
    transaction.commit();
    return packed;
}

}
