/*
 * Talks to the server as a device does and checks accounts and sessions, refusals, limits, files
 * and the end of single battles. Each test has a server of its own and one or more devices that
 * hold the token, hash and session for their calls. Tests change these fields by hand to play a
 * device that has lost an answer, moved or made something up. An answer is judged on two levels:
 * status is that of HTTP, and code is what the game's own answer says. Several tests take the
 * server down and up again in between, to see what it has kept.
 */
#include "tests/net/webapi/Samples.h"
#include "tests/server/Device.h"
#include <fstream>
#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

using base::Value;

namespace {

const Value Nothing = Value::map();
// Asks for every block that the schema names for this call. Built from the schema because a
// missing key is refused as much as a surplus one.
const Value AllProperty = [] {
    Value::Map needs;
    for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(block, true);
    return Value(needs);
}();
const Value Flag = Value::map({{"flag", 401}});

TEST(Server, AnAccountOutlivesCrashesAndHasOneSession) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    EXPECT_EQ(phone.call("api/v2/user/set_tutorial_flag", Flag).code, 0);
    // The flag has been acknowledged just before, so it has to be found again after the restart.
    server.down();
    server.up();

    // The device logs in with what it has stored.
    Device::Reply login = phone.call("api/v2/account/login", Device::loginArguments().with("login_id", phone.user));
    ASSERT_EQ(login.code, 0);
    EXPECT_EQ(login.result["tutorial_progress"]["flags"].asList().back(), Value(int64_t(401)));
    // The login has made a new session, but the device goes on using its old one until the next
    // line stores the new. Swapping the two would test nothing.
    EXPECT_EQ(phone.call("api/v2/user/set_tutorial_flag", Flag).code, 202) << "the old session";
    phone.session = login.result["session_id"].asText();
    Device::Reply property = phone.call("api/v2/user/get_property", AllProperty);
    ASSERT_EQ(property.code, 0);
    EXPECT_EQ(property.result["units"][0]["unit_id"].asText(), "cbase_005_01");
    EXPECT_EQ(property.result["profile"]["user_id"].asInt(), phone.user);
    // A minute of tolerance, as the test and the server read the clock at different moments.
    EXPECT_NEAR(double(property.result["profile"]["last_login_at"].asInt64()), double(time(nullptr)), 60);
    EXPECT_TRUE(server.errors().empty());
}

TEST(Server, LeavesAPortToTheServerThatHasIt) {
    LocalServer first = LocalServer::beside(), second = LocalServer::beside();
    second.down();
    // Gives the second server the first one's note of its ports while it is down. When it comes
    // up, those are taken and it has to find others.
    std::filesystem::copy_file(first.folder() + "/ports", second.folder() + "/ports",
                               std::filesystem::copy_options::overwrite_existing);
    second.up();
    EXPECT_NE(second.port("https"), first.port("https"));
    EXPECT_NE(second.port("http"), first.port("http"));
    int port = second.port("https");
    // Now the second has ports of its own, and after another restart it must come back on the same
    // one.
    second.down();
    second.up();
    EXPECT_EQ(second.port("https"), port) << "its own is free again";
}

TEST(Server, RequestsThatComeAgainAreCarriedOutOnce) {
    LocalServer server = LocalServer::beside();
    Device phone(server), other(server);
    phone.create();
    int first = phone.user;
    // Without token and session the device is as it was before the answer. The server has to know
    // it by its name and give it the same account.
    phone.token = phone.session = "";
    phone.create(); // the answer was lost
    EXPECT_EQ(phone.user, first);
    other.device = "device-2";
    other.create();
    EXPECT_NE(other.user, first);

    Device::Reply login = phone.call("api/v2/account/login", Device::loginArguments().with("login_id", 0));
    // The login goes under the deployment's key and not the device's own, so these settings are
    // needed to send it again.
    base::Deployment settings = base::Deployment::read(LocalServer::world() / "deployment.json");
    server.down();
    server.up();
    // Posts the very bytes of the login once more, after a restart. The same session has to come
    // back, so the server must have kept what it answered.
    Device::Reply again =
        phone.post("api/v2/account/login", base::Bytes(phone.last), {settings.networkHash, settings.iv128});
    EXPECT_EQ(again.result["session_id"], login.result["session_id"]);

    phone.token = phone.session = "";
    phone.create(); // it has played, so this is a new player
    EXPECT_NE(phone.user, first);
}

TEST(Server, AnAccountGoesToAnotherDevice) {
    LocalServer server = LocalServer::beside();
    Device old(server), phone(server);
    phone.device = "device-2";
    old.create();
    phone.create();
    // Hands back the whole result, of which most checks need only the status: 0 for a number made,
    // a negative one for each kind of refusal.
    auto number = [&](const Value& password, const Value& again) {
        return old
            .call("api/v2/account/create_migration_number",
                  Value::map({{"password", password}, {"confirm_password", again}}))
            .result;
    };
    // There is no number yet.
    EXPECT_EQ(old.call("api/v2/account/get_migration_number", Nothing).result["status"].asInt(), -100);
    // The refusals in turn: -2 if the two passwords differ, -3 if they are too short or empty, -5
    // if one is long enough but a single letter over and over.
    EXPECT_EQ(number("sky-over-7", "sky-over-8")["status"].asInt(), -2);
    EXPECT_EQ(number("short", "short")["status"].asInt(), -3);
    EXPECT_EQ(number({}, {})["status"].asInt(), -3);
    EXPECT_EQ(number("aaaaaaaaaa", "aaaaaaaaaa")["status"].asInt(), -5);
    Value made = number("sky-over-7", "sky-over-7");
    ASSERT_EQ(made["status"].asInt(), 0);
    EXPECT_EQ(number("sky-over-7", "sky-over-7")["status"].asInt(), -10) << "too soon";

    auto migrate = [&](const char* password) {
        return phone
            .call("api/v2/account/migrate",
                  Value::map({{"migration_number", made["migration_number"]}, {"password", password}}))
            .result;
    };
    // Ten wrong passwords use up the tries, after which even the right one is refused.
    for (int i = 0; i < 10; ++i) EXPECT_NE(migrate("guessed it")["status"].asInt(), 0);
    EXPECT_NE(migrate("sky-over-7")["status"].asInt(), 0) << "ten wrong ones";
    // The clock's steps add up. After 59 minutes the right password still fails; 61 more make it
    // over an hour since the last wrong guess and also since this refused try.
    server.command("clock +59m");
    EXPECT_NE(migrate("sky-over-7")["status"].asInt(), 0);
    server.command("clock +61m");
    // One wrong guess after the pause must not shut her out again: the right password is still
    // taken further down.
    EXPECT_NE(migrate("guessed it")["status"].asInt(), 0) << "she has ten more, not one";
    const auto known = [&] {
        return old.call("api/v2/account/get_migration_number", Nothing).result["status"].asInt();
    };
    EXPECT_EQ(known(), 0);
    server.command("clock +1d");
    EXPECT_EQ(known(), -100) << "she can make another one; until then this one counts";
    Value taken = migrate("sky-over-7");
    ASSERT_EQ(taken["status"].asInt(), 0);
    EXPECT_EQ(taken["user_id"].asInt(), old.user);
    // The account has left the old device, whose token counts for nothing now.
    EXPECT_EQ(old.call("api/v2/home/top", Nothing).code, 204);
    // The device has to take over the token and hash of the account that it was given. It would
    // otherwise go on as the player it created at the beginning.
    phone.token = taken["token"].asText();
    phone.hash = taken["uh"].asText();
    EXPECT_EQ(phone.call("api/v2/account/login", Device::loginArguments().with("login_id", 0)).code, 0);
}

TEST(Server, RefusesWhatItDoesNotKnow) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    EXPECT_EQ(phone.call("api/v2/user/set_tutorial_flag", Nothing).status, 400) << "a key is missing";
    EXPECT_EQ(phone.call("api/v2/user/set_tutorial_flag", Flag.with("gold", 5)).status, 400) << "one too many";
    EXPECT_EQ(phone.call("api/v2/user/set_tutorial_flag", Value::map({{"flag", "x"}})).status, 400);
    // Sealed by hand, these go without what call() adds. The first is the same Flag that is
    // accepted through call(); the others have "d" or "req_id" of the wrong type, or are a list
    // where a map belongs.
    for (const Value& request : {Flag, Flag.with("d", 1), Flag.with("d", "x").with("req_id", "x"), Value::list({})})
        EXPECT_EQ(phone
                      .post("api/v2/user/set_tutorial_flag", WebApi::Wire::sealRequest(request, phone.ownKey()),
                            phone.ownKey())
                      .status,
                  400)
            << request.describe();
    EXPECT_EQ(phone.call("api/v2/user/no_such_thing", Nothing).status, 404);
    EXPECT_EQ(phone.call("api/v2/server/ping", Nothing).status, 501) << "nobody has built it";
    // Bytes that were never sealed: creating an account with them is a bad request, while home/top
    // gives the same 204 as an unknown token.
    EXPECT_EQ(phone.post("api/v2/account/create", base::Bytes(32, 7), phone.ownKey()).status, 400);
    EXPECT_EQ(phone.post("api/v2/home/top", base::Bytes(31, 7), phone.ownKey()).code, 204);
    // Each exchange keeps the true value, which is put back before the next check so that only one
    // thing is wrong at a time.
    std::string sheet = std::exchange(phone.sheet, "77");
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).code, 12);
    phone.sheet = sheet;
    std::string token = std::exchange(phone.token, "nobody's");
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).code, 204);
    phone.token = token;
    // All is put back, and the account works: none of the refusals has cost it its session.
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).code, 0);

    // Token, hash and session must not appear in the server's list of requests. All three have to
    // be set here, since an empty text would be found in any line.
    for (const std::string& line : server.requests())
        for (const std::string& secret : {phone.token, phone.hash, phone.session})
            EXPECT_EQ(line.find(secret), std::string::npos) << line;
}

TEST(Server, KeepsItsSecretsToItsOwner) {
    namespace fs = std::filesystem;
    LocalServer server = LocalServer::beside();
    // An account has to exist before the folder is searched, or there might be no file of accounts
    // to look at.
    Device(server).create();
    int secret = 0;
    for (const auto& file : fs::directory_iterator(server.folder())) {
        std::string name = file.path().filename();
        if (!name.starts_with("accounts") && !name.ends_with(".key")) continue;
        // Neither the group nor others may have any right on these files, be it reading, writing
        // or executing.
        EXPECT_EQ(file.status().permissions() & (fs::perms::group_all | fs::perms::others_all), fs::perms::none)
            << name;
        secret++;
    }
    // Guards against a loop that passes because no name has matched.
    EXPECT_GE(secret, 2);
}

TEST(Server, TakesEveryCallAsTheListsSay) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    int built = 0;
    // Sends each sample once as it is, where 501 is fine for what isn't built, and once with a key
    // too many.
    for (auto& [path, map] : sampleCalls()) {
        int status = phone.call(path, map).status;
        EXPECT_TRUE(status == 200 || status == 501) << path << ": " << status;
        built += status == 200;
        if (!map.empty()) {
            // This is 400 also for calls that aren't built, so the arguments are checked first.
            EXPECT_EQ(phone.call(path, map.with("surplus", 1)).status, 400) << path;
            // The refusal must name the key in the last line noted, or nobody could tell what was
            // wrong.
            EXPECT_NE(server.requests().back().find("surplus: unknown"), std::string::npos);
        }
    }
    // Without this the test would pass on a server that answers 501 to everything.
    EXPECT_GT(built, 10);
}

// Goes down through lists and maps and leaves keys, texts and flags as they are. With -1,
// {"level": 3, "slots": [1, "x"]} becomes {"level": -1, "slots": [-1, "x"]}.
Value withNumber(const Value& value, int64_t number) { // in place of each that is there
    if (value.isNumber()) return number;
    if (value.isList()) {
        std::vector<Value> list;
        for (const Value& one : value.asList()) list.push_back(withNumber(one, number));
        return list;
    }
    if (!value.isMap()) return value;
    Value::Map map;
    for (auto [key, one] : value.asMap()) map.set(key.string(), withNumber(one, number));
    return map;
}

// One question of a changed device would end it with all rooms and battles on it.
TEST(Server, OutlivesEveryNumber) {
    LocalServer server = LocalServer::beside();
    constexpr int64_t most = std::numeric_limits<int64_t>::max();
    // Numbers at which arithmetic breaks: adding one to the greatest overflows, doubling 2^62 does
    // so too, and the least has no positive counterpart. The -1 is for indices and amounts.
    for (const int64_t number : {most, most / 2 + 1, -most - 1, int64_t(-1)}) {
        Device phone(server);
        phone.create();
        for (const auto& [path, map] : sampleCalls()) {
            const Device::Reply reply = phone.call(path, withNumber(map, number));
            // A status of 0 means that no whole answer came. Any refusal is fine here as long as
            // there is one; ASSERT stops at the first call that ends the server, since those after
            // it would all fail.
            ASSERT_NE(reply.status, 0) << path << " with " << number;
            if (reply.code != 0) phone.create(); // it may have ended her session
        }
    }
}

// Neither a few kilobytes that unfold to gigabytes nor heads that never end take it from everybody else.
TEST(Server, HasLimits) {
    LocalServer server = LocalServer::beside();
    // A bare socket, since the test has to send a greeting byte by byte, which no client would do.
    const int slow = socket(AF_INET, SOCK_STREAM, 0);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(uint16_t(server.port("https")))};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    ASSERT_EQ(connect(slow, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    // The length is given because the last byte is zero, at which a plain C string would end.
    const std::string hello("\x16\x03\x01\x02\x00", 5); // the beginning of a long first message

    Device phone(server);
    phone.create();
    phone.isZipped = true;
    // 20 MiB of zeros, which gzip makes tiny. The refusal has to come from the unfolded size, not
    // from what was sent.
    EXPECT_EQ(phone.post("api/v2/home/top", base::gzip(base::Bytes(20 << 20)), phone.ownKey()).status, 413);
    phone.isZipped = false;

    bool isClosed = false;
    // One byte about every second, so the connection is never quiet for long. A limit on silence
    // alone wouldn't end it; the server has 15 rounds to give up on it.
    for (int second = 0; second < 15 && !isClosed; second++) {
        const char next = second < int(hello.size()) ? hello[size_t(second)] : 0;
        // MSG_NOSIGNAL turns writing to a closed connection into an error; the signal would
        // otherwise end the whole test program.
        isClosed = send(slow, &next, 1, MSG_NOSIGNAL) != 1;
        pollfd end{slow, POLLIN, 0};
        // Waits up to a second and so also sets the pace. The server has said nothing before, so
        // anything to read or a hang-up counts as the end.
        isClosed |= poll(&end, 1, 1000) > 0;
    }
    EXPECT_TRUE(isClosed);
    close(slow);
    // Others are still served after both attempts.
    EXPECT_EQ(phone.call("api/v2/user/set_tutorial_flag", Flag).code, 0);
}

// All that comes back for these very bytes until the server closes the connection; "open": it doesn't.
std::string answersTo(const std::string& address, const std::string& bytes) {
    std::unique_ptr<CURL, decltype(&curl_easy_cleanup)> curl(curl_easy_init(), curl_easy_cleanup);
    curl_easy_setopt(curl.get(), CURLOPT_URL, address.c_str());
    // Makes curl only connect, TLS included. What follows is sent and received as raw bytes, so a
    // request can be as wrong as the test needs.
    curl_easy_setopt(curl.get(), CURLOPT_CONNECT_ONLY, 1L);
    curl_easy_setopt(curl.get(), CURLOPT_SSL_VERIFYPEER, 0L);
    curl_easy_setopt(curl.get(), CURLOPT_SSL_VERIFYHOST, 0L);
    EXPECT_EQ(curl_easy_perform(curl.get()), CURLE_OK);
    // curl doesn't wait on such a connection; the socket is needed to poll for more.
    curl_socket_t socket = -1;
    curl_easy_getinfo(curl.get(), CURLINFO_ACTIVESOCKET, &socket);
    size_t sent = 0;
    EXPECT_EQ(curl_easy_send(curl.get(), bytes.data(), bytes.size(), &sent), CURLE_OK);
    EXPECT_EQ(sent, bytes.size());
    for (std::string answers;;) {
        char some[4096];
        size_t size = 0;
        const CURLcode code = curl_easy_recv(curl.get(), some, sizeof some, &size);
        // CURLE_AGAIN only means that nothing has come yet. Any other error is taken for the end
        // of the connection, as are zero bytes without an error.
        if (code != CURLE_OK && code != CURLE_AGAIN) return answers;
        if (code == CURLE_OK && size == 0) return answers;
        answers.append(some, size);
        pollfd more{socket, POLLIN, 0};
        // Three seconds of silence count as staying open. The word in front keeps the answer from
        // beginning with a status line, which is how the caller notices.
        if (code == CURLE_AGAIN && poll(&more, 1, 3000) == 0) return "open: " + answers;
    }
}

// The rest of its body would be taken for the next request.
TEST(Server, ClosesTheConnectionOfABodyThatItRefuses) {
    LocalServer server = LocalServer::beside();
    const base::Bytes zipped = base::gzip(base::Bytes(20 << 20));
    // The body is sent whole and its length is true, so the refusal is for what it unfolds to or
    // for the method. The head begins with a space because the method is put before it.
    const std::string body(zipped.begin(), zipped.end()),
        head = " /api/v2/home/top HTTP/1.1\r\nHost: a\r\nContent-Encoding: gzip\r\nContent-Length: " +
               std::to_string(body.size()) + "\r\n\r\n";
    const std::string game = "https://127.0.0.1:" + std::to_string(server.port("https")),
                      pages = "http://127.0.0.1:" + std::to_string(server.port("http"));
    for (const auto& [address, method, status] :
         {std::tuple(game, "POST", "413"), {game, "PUT", "405"}, {pages, "POST", "405"}}) {
        const std::string answers = answersTo(address, method + head + body);
        // Found at 0 means that the answer begins with this status; "open: " in front would fail
        // here.
        EXPECT_EQ(answers.find(std::string("HTTP/1.1 ") + status), 0u) << address << " " << method << ": " << answers;
        // Looks from 1 on, past the first answer. A second status line would be the reply to the
        // remains of the body.
        EXPECT_EQ(answers.find("HTTP/1.1 ", 1), answers.npos) << answers;
    }
}

TEST(Server, DoesWrongWhatATestAsksFor) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    // Several wishes for the same path wait side by side. The status comes first, though it was
    // asked for last, then the code 10 twice, then the changed answer, and the fifth call is as
    // usual again.
    server.command("answer 10 on home 2 times");
    server.command("with {\"web_version\": 7, \"badges\": []} on home/top");
    server.command("form unciphered on home");
    server.command("form gzip on home");
    server.command("status 503 on home/top");
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).status, 503);
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).code, 10);
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).code, 10);
    // The answer is read like any other, in whatever form the wishes above have given it.
    Device::Reply changed = phone.call("api/v2/home/top", Nothing);
    EXPECT_EQ(changed.result["web_version"].asInt(), 7);
    EXPECT_TRUE(changed.result["badges"].empty());
    EXPECT_EQ(phone.call("api/v2/home/top", Nothing).result["web_version"].asInt(), 1);
    // A command that isn't known and one that lacks its arguments both have to be reported to the
    // test and not passed over.
    EXPECT_THROW(server.command("explode"), std::runtime_error);
    EXPECT_THROW(server.command("status"), std::runtime_error);
}

TEST(Server, GivesFilesWholeAndOnlyItsOwn) {
    LocalServer server = LocalServer::beside();
    // Lies in the world's folder and not in the server's own, so the test has to remove it at the
    // end.
    std::filesystem::path file = LocalServer::world() / "assets/tests/file.bin";
    std::filesystem::create_directories(file.parent_path());
    std::string content(300'000, 'x');
    std::ofstream(file) << content;
    Device phone(server);

    // What follows the question mark doesn't matter for finding the file.
    Device::Reply whole = phone.get("/tests/file.bin?h=1");
    EXPECT_EQ(whole.body, content);
    EXPECT_EQ(whole.announced, content.size());
    // A missing file, a folder, and two ways out of the folder of assets, one of them with its
    // slashes encoded. deployment.json does exist, so only a check of the path can make it 404.
    for (const char* path : {"/tests/none", "/tests", "/../deployment.json", "/tests/..%2f..%2fdeployment.json"})
        EXPECT_EQ(phone.get(path).status, 404) << path;

    server.command("cut on tests/file");
    // Two times, because the cut answer uses up one of them. The second is for the next answer,
    // and the third is whole.
    server.command("damage on tests/file 2 times");
    Device::Reply cut = phone.get("/tests/file.bin");
    EXPECT_EQ(cut.status, 0);
    // The full length is announced though less arrives; that is how a device can tell that the
    // file was cut.
    EXPECT_EQ(cut.announced, content.size());
    Device::Reply damaged = phone.get("/tests/file.bin");
    // Damage keeps the size, so only comparing the content shows it.
    EXPECT_EQ(damaged.body.size(), content.size());
    EXPECT_NE(damaged.body, content);
    EXPECT_EQ(phone.get("/tests/file.bin").body, content);
    std::filesystem::remove_all(file.parent_path());
}

}

TEST(Server, TakesTheEndOfAStageFromWhoPlaysIt) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    auto calls = sampleCalls();
    auto& [startPath, begin] = *calls.find("api/v2/singlequest/start_stage");
    const Value game = phone.call(startPath, begin).result["detail"]["game_id"];
    // Without a game all the calls below would be refused, and the checks for refusals would pass
    // for the wrong reason.
    ASSERT_FALSE(game.asText().empty());

    const std::string endPath = "api/v2/singlequest/end_stage";
    const Value none = Value::list({});
    const Value group =
        Value::map({{"area", 1}, {"wave_id", "1"}, {"targets", Value::list({0, 2})}}).with("is_wipeout", true);
    // All the names are needed, though each list is empty: logs with "hit_count" alone are among
    // the wrong ones below.
    Value::Map logs;
    for (const char* name : {"remained_hp", "stage_score", "taken_damage", "hit_number", "sp_skill_count",
                             "active_skill_count", "attack_count", "hit_count", "defeat_count", "down_count",
                             "broke_part", "sp_skill_finish", "active_skill_finish", "taken_bad_condition",
                             "use_active_skill_from_gear", "area_clear_time", "defeat_enemy"})
        logs.set(name, none);
    const Value end = calls[endPath].with("game_id", game).with("defeats", Value::list({group})).with("logs", logs);

    EXPECT_NE(phone.call(endPath, end.with("game_id", "another")).code, 0);
    // The shape of a count, but with a text for its number.
    const Value wrongCount = Value::list({Value::map({{"slot", 0}, {"value", "many"}})});
    // One thing is wrong in each: targets that aren't a list, a group that isn't a map, a count
    // that isn't a number, logs that lack most names.
    for (const Value& wrong :
         {end.with("defeats", Value::list({group.with("targets", "all")})), end.with("defeats", Value::list({7})),
          end.with("logs", Value(logs).with("hit_count", wrongCount)),
          end.with("logs", Value::map({{"hit_count", none}}))})
        EXPECT_NE(phone.call(endPath, wrong).code, 0) << wrong.describe();
    // The same game can still be ended, so none of the refused reports has used it up.
    EXPECT_EQ(phone.call(endPath, end).code, 0);
}

TEST(Server, RewardsAWonStageOnce) {
    LocalServer server = LocalServer::beside();
    Device phone(server);
    phone.create();
    auto calls = sampleCalls();
    const std::string startPath = "api/v2/singlequest/start_stage", endPath = "api/v2/singlequest/end_stage";
    // Plays one battle and reports its end as often as asked; only the answer to the last report
    // is handed back.
    const auto play = [&](bool isWin, int ends) {
        const Value begin = calls[startPath].with("party_number", 0);
        const Value game = phone.call(startPath, begin).result["detail"]["game_id"];
        // Completely empty logs are accepted, unlike those with a single name in the test above.
        const Value end = calls[endPath]
                              .with("game_id", game)
                              .with("is_win", isWin)
                              .with("defeats", Value::list({}))
                              .with("logs", Nothing);
        Value detail;
        for (int i = 0; i < ends; i++) detail = phone.call(endPath, end).result["detail"];
        return detail;
    };
    const Value won = play(true, 1);
    // Looks at the first unit, the same one before and after.
    const auto levelOf = [](const Value& side) { return side["units"][0]["level"].asInt64(); };
    EXPECT_EQ(levelOf(won["before"]), 1);
    EXPECT_EQ(levelOf(won["after"]), 3);
    EXPECT_EQ(won["after"]["units"][0]["exp"].asInt64(), 0) << "50 and 80 points are two levels";
    EXPECT_EQ(won["after"]["profile"]["level"].asInt64(), 2);
    EXPECT_GT(won["user_level_fluctuation"]["additional"]["gold"].asInt64(), 0);
    EXPECT_GT(won["after"]["resource"]["gold"].asInt64(), won["before"]["resource"]["gold"].asInt64());
    EXPECT_FALSE(won["treasures"].empty());
    // Of the battle told twice this sees only the second answer. The first one has paid, so
    // "before" already holds what it brought and "after" must not differ from it.
    for (const Value& nothing : {play(false, 1), play(true, 2)}) { // lost; told again
        EXPECT_TRUE(nothing["treasures"].empty());
        EXPECT_EQ(nothing["basic_rewards"]["unit_exp"].asInt64(), 0);
        EXPECT_TRUE(Value::alike(nothing["after"]["units"], nothing["before"]["units"]));
    }
}
