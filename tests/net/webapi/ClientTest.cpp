/*
 * Drives the web API client against a local HTTPS server and checks what it sends, how it reads
 * answers, when it repeats a post and what it reports. The server's handler opens a request with
 * the shared key, records it as a Call under the mutex and lets the test's current answer function
 * reply. Meanwhile the test's own thread steps the World, in which callbacks and error notices
 * arrive, and copies the clock into `now` for the handler. SetUp has to start the server before it
 * can write the port file, and that folder has to be complete before Request::setup is given it;
 * start() then fetches a client and can be called again after a restart.
 */
#include "net/webapi/Client.h"
#include "app/Configs.h"
#include "base/Codec.h"
#include "base/Deployment.h"
#include "base/MsgPack.h"
#include "core/CriticalSection.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/time/ServerClock.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "net/webapi/Request.h"
#include "net/webapi/RpcQueue.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/records/Home.h"
#include "net/webapi/records/Unit.h"
#include "net/webapi/wire/Schema.h"
#include "net/webapi/wire/Wire.h"
#include "tests/Errors.h"
#include "tests/engine/TestServer.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using base::Value;
using engine::Time;
using engine::World;
using WebApi::Client;

namespace {

const std::string Path = "api/v2/unit/enhance", Other = "api/v2/unit/present";
// 32 characters, as long as the wrong key used further down. A key of another length, such as
// "short", makes a call end in an error.
const std::string Hash = "0123456789abcdefghijklmnopqrstuv";

// The client on a virtual clock, with a player, before a server whose every byte the test decides.
struct WebApiClient : testing::Test {
    // One request as the server saw it: path without its leading slash, so that it compares with
    // Path, and map with the opened parameters. The request keeps the body still sealed, for
    // comparing repeats byte by byte.
    struct Call {
        std::string path;
        Value map;
        TestServer::Request request;
        double time; // of the game
    };

    // Both sides have to hold the same key: the handler opens requests with it, sealed() closes
    // answers with it, and start() hands the same Hash and iv to the client.
    WebApi::Wire::Key key{Hash, base::Deployment::get().iv128};
    // Decides the reply to a request. The Call it gets is already in `calls`, so an answer that
    // counts them counts the present one too.
    std::function<TestServer::Answer(const Call&)> answer = [this](const Call&) { return good(); };
    // Written by the test's loop and read by the server's handler, hence atomic.
    std::atomic<double> now = 0;
    std::mutex mutex;
    std::vector<Call> calls;
    std::unique_ptr<TestServer> server;
    std::optional<World> world;
    engine::Ref<Client> client;
    std::vector<std::string> notified; // "path error status", the error cut after its first word

    static const std::vector<Identity>& identities() {
        static const Identity root = Identity::make({.name = "root"});
        static const std::vector<Identity> all{
            Identity::make({.name = "server", .host = base::Deployment::get().api.substr(8)}, &root), root};
        return all;
    }

    void SetUp() override {
        Time::setVirtual(true);
        useTestParameters();
        testWebApiTimeOut = 30;
        Configs::IsUseMessagePack(true);
        Configs::IsCmpressedWebApiResponse(true);
        Configs::setup(base::Deployment::get().api, "", "pub", "", "", std::nullopt);
        server = std::make_unique<TestServer>(std::vector{identities()[0]}, [this](const TestServer::Request& request) {
            Call call{request.path.substr(1), Value(), request, now};
            // A view into call's own copy of the request, which therefore has to stay in place
            // until openRequest is done.
            base::ByteView body = base::bytesOf(call.request.body);
            call.map = WebApi::Wire::openRequest(body, key);
            std::unique_lock lock(mutex);
            calls.push_back(call);
            // The function is copied under the lock but called without it, so an answer that
            // stalls or sleeps keeps neither seen() nor other requests waiting.
            auto give = answer;
            lock.unlock();
            return give(call);
        });
        std::string folder = engine::Files::temporaryPath() + "/webapi";
        const base::Deployment& deployment = base::Deployment::get();
        // The server's certificate goes under the name of the first pin and the root's under the
        // name of the root, so that the client finds the test's own identities where it looks for
        // the real ones. The ports file leads https to the port the server was given.
        engine::Files::write(folder + "/" + deployment.pins.at(0), identities()[0].pem());
        engine::Files::write(folder + "/" + deployment.root.value(), identities()[1].pem());
        engine::Files::write(folder + "/ports", "https " + std::to_string(server->port()));
        WebApi::Request::setup(folder);
        start();
    }
    // Also used after a restart: the World is kept, while the client is fetched anew and gets its
    // token, key, notifier and filter again, since a new one has none of them from the test.
    void start() {
        if (!world) world.emplace();
        client = ServiceLocator<Client>::Instance();
        client->PlayerToken("token");
        client->RSAKey(Hash);
        client->RSAIV(key.iv);
        client->addErrorNotifer([this](const std::string& api, const std::string& error, int status) {
            // An error text that begins with "Reason" and a status of 404 give "path Reason 404".
            // An empty text leaves two spaces: "path  -1". A text without a space is taken whole.
            notified.push_back(api + " " + error.substr(0, error.find(' ')) + " " + std::to_string(status));
        });
        // True means refused. Something other than a map is refused, and so is a code other than
        // 0; a map without result_code passes here and can still fail when a typed caller reads
        // it.
        client->setErrorFillter([](const Value& result) {
            if (!result.isMap()) return true;
            const Value* code = result.find("result_code");
            return code && code->asInt64() != 0;
        });
        ServiceLocator<RpcQueue>::create();
    }
    void TearDown() override {
        if (world) {
            ServiceLocator<ServiceLocatorRoot>::clear();
            world->frame(); // only now its services are let go
        }
        // The services are gone by now, so this is the fixture's own hold on the client. It is
        // given up before the World, and the server goes last, so that nothing in the World
        // outlives the server it posts to.
        client = {};
        world.reset();
        server.reset();
        // The scale is global and a test may leave it at 0, which would hold up the repeats of the
        // next one.
        Time::setTimeScale(1);
        Time::setVirtual(false);
        Timer::ServerClock::reset();
    }

    // The smallest answer that passes: result_code 0 satisfies the filter, and typed records need
    // server_time.
    Value envelope(Value result = Value::map()) const {
        return Value::map({{"result_code", 0}, {"server_time", 1700000000}, {"result", result}});
    }
    TestServer::Answer good() const { return sealed(envelope()); }
    // The header tells the client that the body is ciphered; an answer without it is read as
    // unciphered.
    TestServer::Answer sealed(const Value& value) const {
        return TestServer::answer(200, WebApi::Wire::sealAnswer(MsgPack::JsonTablePacker::Pack(value), key),
                                  "x-compress-encrypt: cipher\r\n");
    }

    // False when it hasn't come about within so many seconds of game time.
    bool runUntil(const std::function<bool()>& come, double seconds = 60) {
        // Unscaled time, so the limit is reached even while the time scale is 0. The condition is
        // asked before a frame, so one that already holds costs none.
        double end = Time::unscaledTime() + seconds;
        while (!come()) {
            if (Time::unscaledTime() > end) return false;
            world->frame();
            now = Time::unscaledTime();
        }
        return true;
    }
    // The condition never holds, so the False of runUntil is the normal end here. Even run(0)
    // steps a frame, because the loop stops only when the time is past the end.
    void run(double seconds) {
        runUntil([] { return false; }, seconds);
    }
    // A copy made under the lock, so a test can walk through it while further requests come in.
    std::vector<Call> seen() {
        std::lock_guard lock(mutex);
        return calls;
    }
};

}

TEST_F(WebApiClient, SendsWhatEveryRequestCarries) {
    answer = [this](const Call&) { return sealed(envelope().with("session_id", "session-2")); };
    int answers = 0;
    Client::Map map{{"energy", 5}, {"d", "forged"}};
    for (int i = 0; i < 2; ++i) {
        client->httpCall(Path, map, [&](const Value&) { ++answers; });
        // The second call has to wait for the first answer, as the session id it carries comes
        // from there: the first request has an empty one, the second "session-2".
        ASSERT_TRUE(runUntil([&] { return answers > i; }));
    }
    auto all = seen();
    ASSERT_EQ(all.size(), 2u);
    EXPECT_EQ(all[0].request.method, "POST");
    // The client's own value wins over the "forged" one in the caller's map.
    EXPECT_EQ(all[0].map["d"].asText(), "test"); // the device's
    EXPECT_EQ(all[0].map["energy"].asInt(), 5);
    EXPECT_EQ(all[1].map["req_id"].asInt64() - all[0].map["req_id"].asInt64(), 1);
    // The client adds its fields to a copy; the caller's map stays as it was and can be used for
    // the second call.
    EXPECT_FALSE(map.contains("req_id"));
    auto& headers = all[0].request.headers;
    EXPECT_EQ(headers.at("x-trevok-app-set-pt"), "token");
    EXPECT_EQ(headers.at("x-trevok-app-set-sid"), "");
    EXPECT_EQ(all[1].request.headers.at("x-trevok-app-set-sid"), "session-2");
    EXPECT_EQ(headers.at("x-trevok-app-set-sheetv"), "0");
    EXPECT_EQ(headers.at("accept-encoding"), "gzip");
    EXPECT_EQ(headers.at("content-type"), "application/octet-stream");
    EXPECT_EQ(headers.at("user-agent"), "test");
    EXPECT_FALSE(client->IsRunning());
}

TEST_F(WebApiClient, ReadsEveryFormOfAnAnswer) {
    Value result = Value::map({{"text", std::string(3000, 'x')}});
    for (bool ciphered : {true, false}) {
        // "plain" isn't gzipped, "encoded" is and says so in a header, "bare" is gzipped without a
        // word, so the client has to tell it from the bytes themselves. With and without cipher
        // that makes six forms.
        for (const char* form : {"plain", "encoded", "bare"}) {
            std::string body =
                WebApi::Wire::sealAnswer(MsgPack::JsonTablePacker::Pack(envelope(result)), key, ciphered);
            // Written with capitals here and in small letters in sealed(): the client has to find
            // the header either way.
            std::string headers = ciphered ? "X-Compress-Encrypt: cipher\r\n" : "";
            if (std::string(form) != "plain") body = base::textOf(base::gzip(base::bytesOf(body)));
            if (std::string(form) == "encoded") headers += "Content-Encoding: gzip\r\n";
            answer = [=](const Call&) { return TestServer::answer(200, body, headers); };
            Value record;
            client->httpCall(Path, {}, [&](const Value& r) { record = r; });
            ASSERT_TRUE(runUntil([&] { return !record.isNull(); })) << form << ciphered;
            auto enhance = record.asObject<WebApi::Decoder::Api::Unit::Enhance>();
            EXPECT_EQ(enhance->CoreJson()["result"], result) << form << ciphered;
        }
    }
    EXPECT_TRUE(notified.empty());
}

TEST_F(WebApiClient, TriesAgainWhereThatCanHelp) {
    // The pause between repeats is measured in unscaled seconds, so a game slowed to a
    // ten-thousandth must show the same gaps.
    for (float scale : {1.0f, 0.0001f}) {
        Time::setTimeScale(scale);
        calls.clear();
        // The present request is already counted: sizes 1, 2 and 3 get a 503, and the fourth post
        // is answered.
        answer = [this](const Call&) { return calls.size() < 4 ? TestServer::answer(503, "") : good(); };
        int answers = 0;
        client->httpCall(Path, {}, [&](const Value&) { ++answers; });
        ASSERT_TRUE(runUntil([&] { return answers > 0; })) << scale;
        // Long enough for three more pauses, so a repeat sent after the good answer would show up
        // as a fifth call.
        run(10);
        auto all = seen();
        ASSERT_EQ(all.size(), 4u);
        EXPECT_EQ(answers, 1);
        for (size_t i = 1; i < 4; ++i) {
            // The whole map is the same, req_id included: a repeat is the same request and not a
            // new one.
            EXPECT_EQ(all[i].map, all[0].map);
            const double between = all[i].time - all[i - 1].time; // 3 s, and what the answer takes on its way
            EXPECT_TRUE(between > 2.5 && between < 6) << i << ": " << between;
        }
    }
    // Under an error dialog time stands, and nothing leaves.
    answer = [](const Call&) { return TestServer::answer(503, ""); };
    client->httpCall(Path, {}, [](const Value&) {});
    // Four calls are left from the second round, so the fifth is the first post of this one.
    ASSERT_TRUE(runUntil([&] { return seen().size() == 5; }));
    // Lets the 503 arrive before time is stopped, so that it is the waiting repeat that is held
    // back.
    run(0.5);
    Time::setTimeScale(0);
    run(60);
    EXPECT_EQ(seen().size(), 5u);
}

TEST_F(WebApiClient, GivesUpThirtySecondsAfterTheFirstPost) {
    answer = [this](const Call& call) { return call.path == Path ? TestServer::answer(503, "") : good(); };
    int first = 0, second = 0;
    // The second call is queued behind the first and may start only when that has ended, even if
    // it ended by giving up.
    ServiceLocator<RpcQueue>::Instance()->sequential(
        [&](Client& c) { c.httpCall(Path, {}, [&](const Value&) { ++first; }); });
    ServiceLocator<RpcQueue>::Instance()->sequential(
        [&](Client& c) { c.httpCall(Other, {}, [&](const Value&) { ++second; }); });
    run(29);
    EXPECT_TRUE(notified.empty());
    EXPECT_EQ(second, 0);
    ASSERT_TRUE(runUntil([&] { return second > 0; }));
    run(60);
    // Giving up is told once, with an empty error text and the status -1 rather than the server's
    // 503.
    EXPECT_EQ(notified, std::vector{Path + "  -1"});
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    // The last call went to Other, so the one before it is the last post to Path. It still left at
    // or after 30 s: the limit is applied when an attempt has failed, not before one is sent.
    EXPECT_GE(seen()[seen().size() - 2].time, 30);
}

TEST_F(WebApiClient, RepeatsTheVeryBytesAfterATimeOut) {
    testWebApiTimeOut = 1;
    std::atomic<int> stalled = 0;
    // The server's pointer is captured by value, so a handler that is still stalling doesn't reach
    // through the fixture for it.
    answer = [&, line = server.get()](const Call&) { // which may still run while the test ends
        if (stalled++ < 2) line->stall();
        return good();
    };
    int notices = 0, answers = 0;
    // The outer lambda is called on the spot and gives back the real notifier, which holds the
    // pointer to the counter by value. A disconnect would add 100, so a total of 1 means a single
    // notice that wasn't one.
    client->setDisconnectNotifer([](int* count) {
        return [count](bool isDisconnect, std::optional<std::string>) {
            *count += isDisconnect ? 100 : 1;
            return engine::Routine();
        };
    }(&notices));
    client->httpCall(Path, {}, [&](const Value&) { ++answers; });
    client->httpCall(Other, {}, [&](const Value&) { ++answers; });
    ASSERT_TRUE(runUntil([&] { return answers == 2; }, 600));
    EXPECT_EQ(notices, 1); // one for both
    // Bodies are compared as they were sealed. Four posts with one body for each path mean that
    // the repeat sends the stored bytes; sealing it anew with another req_id would give a second
    // body.
    std::map<std::string, std::set<std::string>> bodies;
    for (const Call& call : seen()) bodies[call.path].insert(call.request.body);
    EXPECT_EQ(seen().size(), 4u);
    EXPECT_EQ(bodies[Path].size(), 1u);
    EXPECT_EQ(bodies[Other].size(), 1u);
    EXPECT_TRUE(notified.empty());
    testWebApiTimeOut = 30;
}

TEST_F(WebApiClient, ReportsAnUnusableAnswerOnce) {
    base::Bytes whole = MsgPack::JsonTablePacker::Pack(envelope());
    auto packed = [&](const base::Bytes& bytes) {
        return TestServer::answer(200, WebApi::Wire::sealAnswer(bytes, key), "x-compress-encrypt: cipher\r\n");
    };
    // In MessagePack 0x91 opens a list of one element, so this is 100,000 lists inside one another
    // with nothing in the innermost. A reader that follows them without a limit on depth could run
    // out of stack.
    base::Bytes nested(100'000, 0x91);
    WebApi::Wire::Key wrong{std::string(32, 'w'), key.iv};
    std::vector<std::pair<std::string, TestServer::Answer>> cases{
        {"refused", sealed(Value::map({{"result_code", 12}}))},
        {"nothing", TestServer::answer(200, "")},
        {"a text of 4 GB", packed({0x81, 0xA1, 'a', 0xDB, 0xFF, 0xFF, 0xFF, 0xFF, 'x'})},
        {"nested", packed(nested)},
        {"a list", sealed(Value::list({1}))},
        {"code as text", sealed(Value::map({{"result_code", "0"}}))},
        {"wrong key",
         TestServer::answer(200, WebApi::Wire::sealAnswer(whole, wrong), "x-compress-encrypt: cipher\r\n")},
        {"no Base64", TestServer::answer(200, "?!")},
        {"broken gzip", TestServer::answer(200, "\x1F\x8Bno gzip")},
    };
    // Adds each beginning of a good answer, from no bytes up to one short of the whole. They are
    // sealed properly, so it is the unpacking that has to notice the missing end.
    for (size_t size = 0; size < whole.size(); ++size)
        cases.emplace_back("cut to " + std::to_string(size), packed({whole.begin(), whole.begin() + long(size)}));
    for (auto& [name, sent] : cases) {
        notified.clear();
        // The function keeps its own copy of the answer, since the server calls it outside this
        // thread.
        answer = [sent = sent](const Call&) { return sent; };
        client->httpCall(Path, {}, [&, name = name](const Value&) { ADD_FAILURE() << name; });
        ASSERT_TRUE(runUntil([&] { return !client->IsRunning(); })) << name;
        // Gives a second notice or a repeat time to show, so that the count below means exactly
        // one.
        run(1);
        ASSERT_EQ(notified.size(), 1u) << name;
        // HTTP said 200 in these cases; an answer that came but can't be used is told with status
        // 0.
        EXPECT_TRUE(notified[0].ends_with(" 0")) << notified[0];
    }
    notified.clear();
    answer = [](const Call&) { return TestServer::answer(404, ""); };
    // With errors ignored the call still ends, but neither the responder nor the notifier hears of
    // it.
    client->httpCall(Path, {}, {.isIgnoreErrors = true}, [](const Value&) { ADD_FAILURE(); });
    ASSERT_TRUE(runUntil([&] { return !client->IsRunning(); }));
    EXPECT_TRUE(notified.empty());
    client->httpCall(Path, {}, [](const Value&) { ADD_FAILURE(); });
    ASSERT_TRUE(runUntil([&] { return !client->IsRunning(); }));
    // A 404 is told with its own status, unlike a 503, which is repeated until the client gives up
    // with -1.
    EXPECT_EQ(notified, std::vector{Path + " Reason 404"});

    // The set-up of a page goes on without its answer.
    auto section = Restart::CriticalSection::enter();
    int empty = 0;
    // Inside the section the responder is called with a null value instead of being left out. The
    // error is told all the same, hence the second entry in `notified`.
    client->httpCall(Path, {}, [&](const Value& r) { empty += r.isNull(); });
    ASSERT_TRUE(runUntil([&] { return empty > 0; }));
    EXPECT_EQ(notified.size(), 2u);
}

TEST_F(WebApiClient, ReportsARequestThatCantBeSealed) {
    client->RSAKey("short");
    client->httpCall(Path, {}, [](const Value&) { ADD_FAILURE(); });
    // The failure has to end the call as well: IsRunning goes back to false, and the client isn't
    // left waiting for an answer.
    ASSERT_TRUE(runUntil([&] { return !client->IsRunning(); }));
    EXPECT_EQ(notified, std::vector{Path + " exception 0"});
}

TEST_F(WebApiClient, StartsCallsByTheirKind) {
    auto& queue = *ServiceLocator<RpcQueue>::Instance();
    std::vector<std::string> order;
    std::vector<int64_t> frames;
    auto call = [&](const std::string& path) {
        // The path is captured by value because the job runs after call() has returned. Only
        // starts go into `frames`, while `order` also gets the ends.
        return [&, path](Client& c) {
            order.push_back(path);
            frames.push_back(Time::frame());
            c.httpCall(path, {}, [&, path](const Value&) { order.push_back("end " + path); });
        };
    };
    for (int i = 0; i < 150; ++i) {
        queue.reliable([&](Client&) {
            order.push_back("reliable");
            frames.push_back(Time::frame());
        });
    }
    queue.sequential(call("one"));
    queue.sequential(call("two"));
    queue.predicable(call("alone"));
    // 150 reliable jobs, three calls started and three ended: 150 + 3 + 3 = 156.
    ASSERT_TRUE(runUntil([&] { return order.size() == 156; }));
    // Queued last, the predicable call still goes first and has its frame to itself; the others
    // wait until it has ended.
    EXPECT_EQ(order[0], "alone");
    EXPECT_EQ(order[1], "end alone");
    EXPECT_EQ(order[2], "one");
    auto inFrame = [&](int64_t frame) { return std::ranges::count(frames, frame); };
    EXPECT_EQ(inFrame(frames[0]), 1);
    // A frame starts at most 100 jobs here, the sequential one among them, which leaves 150 - 99 =
    // 51 reliable ones for later frames.
    EXPECT_EQ(inFrame(frames[1]), 100); // one and 99 reliable ones
    auto at = [&](const char* what) { return std::ranges::find(order, what) - order.begin(); };
    EXPECT_LT(at("end one"), at("two"));

    // No frame runs in between, so nothing is taken out: 101 jobs find room and the next is
    // refused.
    for (int i = 0; i < 101; ++i) EXPECT_TRUE(queue.unreliable([](Client&) {}));
    EXPECT_FALSE(queue.unreliable([](Client&) {}));
}

TEST_F(WebApiClient, TypedCallsGiveTheRecordAndSetTheClock) {
    using WebApi::Decoder::Api::Unit::Enhance;
    int answers = 0;
    auto enhance = WebApi::Caller::api_unit_enhance({{"unit_id", "x"}, {"energy", 1}});
    run(0.5);
    EXPECT_TRUE(seen().empty()); // nobody has subscribed
    // A subscription sends a request of its own. This one adds 1 only if the server clock already
    // shows the answer's time, so the clock has to be set before the callback runs.
    enhance.subscribe([&](const Enhance& e) { answers += Timer::ServerClock::CurrentUTS() == e.ServerTime(); });
    enhance.subscribe([&](const Enhance&) { ++answers; });
    // Given up before a frame has run, so it neither posts nor counts. That leaves two
    // subscriptions and the direct call: three posts, three answers.
    enhance.subscribe([&](const Enhance&) { ++answers; }).dispose();
    WebApi::Caller::api_unit_enhance({}, [&](const Enhance&) { ++answers; });
    ASSERT_TRUE(runUntil([&] { return answers == 3; }));
    run(1);
    EXPECT_EQ(answers, 3);
    EXPECT_EQ(seen().size(), 3u);

    // A page that breaks over an answer isn't left half filled: that counts as a failed call.
    for (const bool isStream : {true, false}) {
        expectError("half a page");
        auto breaks = [](const Enhance&) { throw std::runtime_error("half a page"); };
        // The casts to void give both branches one type, as subscribe returns something that can
        // be disposed of.
        isStream ? void(enhance.subscribe(breaks)) : void(WebApi::Caller::api_unit_enhance({}, breaks));
        ASSERT_TRUE(runUntil([&] { return !notified.empty(); }));
        EXPECT_TRUE(notified[0].ends_with(" 0")) << notified[0];
        notified.clear();
    }

    // What the caller can't read counts as an unusable answer.
    expectError("server_time");
    answer = [this](const Call&) { return sealed(Value::map({{"result_code", 0}})); };
    // The answer passes the filter with its result_code of 0 but has no server_time, so reading
    // the record fails before the callback and `answers` stays at 3.
    enhance.subscribe([&](const Enhance&) { ++answers; });
    ASSERT_TRUE(runUntil([&] { return !notified.empty(); }));
    EXPECT_TRUE(notified[0].ends_with(" 0")) << notified[0];
    EXPECT_EQ(answers, 3);
}

TEST_F(WebApiClient, StageCallsSendWhatTheServerExpects) {
    int answers = 0, heard = 0;
    Client::Responder responder = [&](const Value& record) { answers += !record.isNull(); };
    // Static, so it outlasts the client. It refers to the local `heard` and has to be taken back
    // before the test ends.
    Client::setStageCallback([&](const Value&) { ++heard; });
    Value defeats = Value::list(
        {Value::map({{"area", 1}, {"wave_id", "w"}, {"targets", Value::list({0, 2})}, {"is_wipeout", false}})});
    Value::Map statistics;
    for (const char* name :
         {"remained_hp", "stage_score", "area_clear_time", "taken_damage", "hit_number", "taken_bad_condition",
          "broke_part", "sp_skill_count", "active_skill_count", "attack_count", "hit_count", "defeat_count",
          "sp_skill_finish", "active_skill_finish", "defeat_enemy", "down_count", "use_active_skill_from_gear"}) {
        statistics.set(name, 0);
    }
    Value logs(statistics);
    client->singleQuestStartStage(1, "s", 2, 3, 77, responder);
    client->singleQuestStartStage(1, "s", 2, 3, std::nullopt, responder);
    client->singleQuestContinueStage(1, "s", 2, 3, 77, "g", responder);
    client->singleQuestRetryStage("g", 1, responder);
    client->singleQuestEndStage(1, "s", 2, "g", 500, true, defeats, logs, responder);
    client->tutorialStartStage(1, "s", 2, 3, 77, responder);
    client->tutorialEndStage(1, "s", 2, "g", true, defeats, logs, responder);
    client->frontierStartStage("f", 5, 3, 77, responder);
    client->frontierContinueStage(1, "f", 5, 3, 77, "g", responder);
    client->frontierRetryStage("g", 1, responder);
    client->frontierEndStage("g", true, defeats, logs, responder);
    client->multiquestPrepareStartStage(9, {1, 2}, responder);
    client->multiquestStartStage("g", responder);
    client->multiquestPrePareEndStage("g", true, defeats, logs, responder);
    client->multiquestEndStage("g", responder);
    client->questGetSections("p", "c", responder);
    client->setTutorialStep(4, responder);
    ASSERT_TRUE(runUntil([&] { return answers == 17; }));
    EXPECT_EQ(heard, 17);
    Client::setStageCallback(nullptr);
    int supporters = 0;
    for (const Call& call : seen()) {
        // The list holds what the schema objects to in a request; an empty one means that path and
        // fields fit.
        EXPECT_EQ(WebApi::Schema::checkRequest(call.path, call.map), std::vector<std::string>()) << call.path;
        supporters += call.map.contains("supporter_user_id");
        if (call.path.ends_with("frontier/continue_stage")) {
            // The section and level given to frontierContinueStage have to arrive under these
            // names.
            EXPECT_EQ(call.map["section_id"].asText(), "f");
            EXPECT_EQ(call.map["level"].asInt(), 5);
        }
    }
    // Five calls are given 77 and one nullopt, yet four requests carry the field: nullopt leaves
    // it out, and one of the five doesn't send it under this name.
    EXPECT_EQ(supporters, 4);
}

// Stays open for a second, longer than most of the runs below, so a restart can come while a
// notice is still showing.
static engine::Routine showNotice() { co_await engine::realSeconds(1); }

TEST_F(WebApiClient, LeavesNothingBehindAtARestart) {
    testWebApiTimeOut = 0.2f;
    // Six calls in a row have each remainder twice: a 503 that asks for a repeat, an answer that
    // can't be read, and one that comes after 300 ms, later than the time-out of 0.2 s.
    answer = [&](const Call& call) {
        int64_t id = call.map["req_id"].asInt64();
        if (id % 3 == 0) return TestServer::answer(503, "");
        if (id % 3 == 1) return TestServer::answer(200, "unusable");
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return TestServer::answer(200, "late");
    };
    for (int i = 0; i < 100; ++i) {
        ServiceLocator<ServiceLocatorRoot>::clear();
        world->frame();
        start();
        client->setDisconnectNotifer([](bool, std::optional<std::string>) { return showNotice(); });
        for (int n = 0; n < 6; ++n) client->httpCall(Path, {}, [](const Value&) {});
        // The restart falls on different stages of a call: i = 3 runs for 0.15 s, i = 5 for a
        // single frame, and every tenth round for a full second, in which time-outs and notices
        // can come up.
        run(i % 10 ? 0.05 * (i % 5) : 1);
    }
    ServiceLocator<ServiceLocatorRoot>::clear();
    run(1);
    // No client has been started since the last clear, so after the sweep neither a routine nor an
    // HTTP request may be left over.
    engine::Dispatcher::sweep();
    EXPECT_EQ(engine::Dispatcher::running(), 0u);
    EXPECT_EQ(engine::Http::Instance().running(), 0u);
    std::this_thread::sleep_for(std::chrono::milliseconds(300)); // for what is still on the line
    size_t posts = seen().size();
    EXPECT_GT(posts, 0u); // how many get through in their short time depends on the machine
    // Far longer than the pause before a repeat: a post that turned up now would come from a
    // client already dropped.
    run(60);
    EXPECT_EQ(seen().size(), posts);
    testWebApiTimeOut = 30;
}
