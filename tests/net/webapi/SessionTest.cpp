/*
 * Runs the real client against a local server process, with virtual time so that minutes of
 * waiting pass quickly. The fixture prepares settings, preferences and world, and its end() and
 * start() together stand for closing and reopening the program. Tests move time forward with
 * runUntil and judge by the callbacks and by the server's own log of requests. The server outlives
 * such a restart, and so does its log.
 */
#include "app/Configs.h"
#include "app/SessionKeeper.h"
#include "base/Deployment.h"
#include "core/ServiceLocator.h"
#include "core/ServiceLocatorRoot.h"
#include "core/time/ServerClock.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Preferences.h"
#include "launcher/LocalServer.h"
#include "net/webapi/Client.h"
#include "net/webapi/Request.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/Debug.h"
#include "net/webapi/records/User.h"
#include "tests/net/webapi/Samples.h"
#include "tests/tools/TestParameters.h"
#include <gtest/gtest.h>

using engine::Time;
using engine::World;

namespace {

// The device with its data, before the real server.
struct Session : testing::Test {
    LocalServer server = LocalServer::beside();
    std::optional<World> world;

    void SetUp() override {
        Time::setVirtual(true);
        useTestParameters();
        base::Deployment::load(LocalServer::world() / "deployment.json");
        WebApi::Request::setup(server.folder());
        Configs::IsUseMessagePack(true);
        Configs::IsCmpressedWebApiResponse(true);
        // The account is remembered in the preferences. One left over from an earlier run would
        // make login() use it instead of creating a new one.
        engine::Preferences::eraseAll();
        world.emplace();
        start();
    }
    void start() { Configs::setup(base::Deployment::get().api, "", "pub", "", "", std::nullopt); }
    // Drops the services while the world still exists, because a frame follows. The server clock
    // is reset separately, as it isn't among the services that were cleared.
    void end() {
        ServiceLocator<ServiceLocatorRoot>::clear();
        world->frame();
        Timer::ServerClock::reset();
    }
    void TearDown() override {
        // This needs the world for its frame and so has to come before the world is destroyed.
        end();
        world.reset();
        engine::Preferences::eraseAll();
        Configs::setup("", "", "", "", "", std::nullopt);
        Time::setVirtual(false);
    }
    // Steps frames until `come` holds, or gives false once the seconds have passed on the virtual
    // clock. The condition is asked before the first frame, so one that already holds costs no
    // time. With a condition that is never true it simply lets time pass.
    bool runUntil(const std::function<bool()>& come, double seconds = 60) {
        for (double end = Time::unscaledTime() + seconds; !come();) {
            if (Time::unscaledTime() > end) return false;
            world->frame();
        }
        return true;
    }
    int count(const std::string& path) const {
        int count = 0;
        // The blank behind the path keeps longer paths out of the count: "account/login" must not
        // count "account/login_by_name".
        for (const std::string& line : server.requests()) count += line.starts_with("POST /api/v2/" + path + " ");
        return count;
    }
    void login() {
        bool valid = false;
        // The qualified name calls the base class's login directly, even if the derived class has
        // its own. The flag is set whatever the callback is told, so this waits for the end of the
        // login and not for its success.
        ServiceLocator<Config::SessionKeeper>::Instance()->SessionKeeperBase::login([&](bool) { valid = true; });
        ASSERT_TRUE(runUntil([&] { return valid; }));
    }
};

}

TEST_F(Session, OpensWithANewAccountAndLaterWithThatOne) {
    login();
    auto requests = server.requests();
    ASSERT_FALSE(requests.empty());
    EXPECT_TRUE(requests[0].starts_with("POST /api/v2/account/create ")) << requests[0];
    // The first request comes before there is an account and carries no req_id. The login after
    // the restart has to carry one.
    EXPECT_EQ(requests[0].find("req_id"), std::string::npos);
    EXPECT_TRUE(Configs::IsFirstTime());
    int64_t frame = Time::frame();
    ASSERT_TRUE(runUntil([&] { return count("server/maintenance_status") == 1; }, 5)); // under the new hash
    EXPECT_LT(Time::frame() - frame, 60);
    int user = Configs::UserId();
    EXPECT_NE(user, 0);
    EXPECT_GT(Configs::TableVersion(), 0);

    // The status is asked again about four minutes after the first time: not within 239 seconds,
    // but within the 5 that follow.
    runUntil([] { return false; }, 239);
    EXPECT_EQ(count("server/maintenance_status"), 1);
    EXPECT_TRUE(runUntil([&] { return count("server/maintenance_status") == 2; }, 5));
    world->tellPause(true); // in the background it keeps still
    // The pause lasts longer than that interval, so a request would be due. It must not be sent
    // until the pause ends, and then within a second.
    runUntil([] { return false; }, 300);
    EXPECT_EQ(count("server/maintenance_status"), 2);
    world->tellPause(false);
    EXPECT_TRUE(runUntil([&] { return count("server/maintenance_status") == 3; }, 1));

    // The next start of the program.
    end();
    // Saving and reading back makes sure that the second start knows only what was really stored.
    engine::Preferences::save();
    engine::Preferences::reload();
    start();
    login();
    EXPECT_EQ(count("account/create"), 1);
    EXPECT_EQ(count("account/login"), 1);
    for (const std::string& line : server.requests()) {
        if (line.find("account/login") != std::string::npos) EXPECT_NE(line.find("req_id"), std::string::npos);
    }
    EXPECT_EQ(Configs::UserId(), user);
    EXPECT_TRUE(server.errors().empty());
}

// Only a server that was started for developers takes plain requests and opens accounts by name.
TEST_F(Session, DevelopersNeedNeitherKeysNorCredentials) {
    using namespace WebApi::Decoder;
    engine::Ref<WebApi::Client> client;
    std::vector<int> refusals;
    // Holds the variable and not the client in it, so it goes on working after open() has put a
    // new client there.
    auto ended = [&] { return !client->IsRunning(); };
    WebApi::Client::Map everything;
    const base::Value needs = sampleCalls().at("api/v2/user/get_property");
    for (auto [need, value] : needs.asMap()) everything.set(need.string(), value);
    auto open = [&](const std::string& name) { // on a device that knows no account; the account's id, or 0
        end();
        // With the services cleared this is a new client, so the notifier and the filter have to
        // be set again each time.
        client = ServiceLocator<WebApi::Client>::Instance();
        client->addErrorNotifer([&](auto&, auto&, int status) { refusals.push_back(status); });
        client->setErrorFillter([](const base::Value& answer) { return answer["result_code"].asInt() != 0; });
        // Stays 0 unless the callback for a successful login runs, which is how a refused name is
        // recognised.
        int64_t user = 0;
        client->debugLogin(name, [&](const base::Value& answer) {
            user = answer.asObject<Apidebug::Account::LoginByName>()->Result().UserId();
        });
        EXPECT_TRUE(runUntil(ended));
        return user;
    };
    for (bool isEnciphered : {true, false}) {
        Configs::IsUseMessagePack(isEnciphered);
        EXPECT_EQ(open("Ako"), 0);
        client->createAccount({}, nullptr, [&](const base::Value&) { EXPECT_TRUE(isEnciphered); });
        EXPECT_TRUE(runUntil(ended));
    }
    // Opening by name is refused with 501 in both rounds. Creating an account works in the
    // enciphered round and is refused with 400 in the plain one, which makes three refusals in
    // this order.
    EXPECT_EQ(refusals, (std::vector{501, 501, 400}));

    server.down();
    server.up({"--developers"});
    // Opened once before the loop, so that both rounds can be checked to reach the same account by
    // its name.
    int64_t ako = open("Ako");
    for (bool isEnciphered : {true, false}) {
        refusals.clear();
        Configs::IsUseMessagePack(isEnciphered);
        // The name has characters with a meaning of their own in forms, and some outside ASCII. If
        // they were lost on the way, the request could fail or reach another account.
        int64_t other = open("100 % & +1 ベル");
        EXPECT_NE(other, 0);
        EXPECT_NE(other, ako);
        EXPECT_EQ(open("Ako"), ako);

        // It can be played. The form is longer than 8 KB here, and the answer compressed.
        if (!isEnciphered) client->SessionId("another"), client->RSAKey("unknown"); // the token is enough
        int answers = 0;
        client->httpCall("api/v2/user/set_older",
                         {{"catalog_ids", std::vector<base::Value>(1000, base::Value("weapon_100"))}},
                         [&](const base::Value&) { ++answers; });
        EXPECT_TRUE(runUntil(ended));
        client->httpCall("api/v2/user/get_property", everything, [&](const base::Value& answer) {
            auto property = answer.asObject<Api::User::GetProperty>()->Result();
            EXPECT_EQ(property.Profile().Name(), "Ako");
            EXPECT_EQ(property.Units().size(), 7u);
            ++answers;
        });
        EXPECT_TRUE(runUntil(ended));
        EXPECT_EQ(answers, 2);
        EXPECT_TRUE(refusals.empty());

        client->PlayerToken("nobody's");
        client->httpCall("api/v2/home/top", {}, [&](const base::Value&) { ADD_FAILURE(); });
        EXPECT_TRUE(runUntil(ended));
        EXPECT_EQ(open(""), 0);
        // One refusal is for the unknown token and one for the empty name. Both are notified with
        // status 0, unlike the 501 and 400 of the ordinary server.
        EXPECT_EQ(refusals, (std::vector{0, 0}));
    }
    EXPECT_TRUE(server.errors().empty());
}

TEST_F(Session, ASilentServerActsOnce) {
    login();
    // A short limit makes the client give up on the silent request soon. The variable is global,
    // so it is set back once the answer has come.
    testWebApiTimeOut = 1;
    server.command("silence on user/set_tutorial_flag");
    int answers = 0;
    WebApi::Caller::api_user_set_tutorial_flag({{"flag", 401}},
                                               [&](const WebApi::Decoder::Api::User::SetTutorialFlag&) { ++answers; });
    ASSERT_TRUE(runUntil([&] { return answers > 0; }, 600));
    testWebApiTimeOut = 30;
    // The call was sent a second time because the first got no answer, yet the caller hears of it
    // once. The further minute gives a late second answer the time to show itself.
    EXPECT_EQ(count("user/set_tutorial_flag"), 2);
    runUntil([] { return false; }, 60);
    EXPECT_EQ(answers, 1);
    EXPECT_TRUE(server.errors().empty());
}
