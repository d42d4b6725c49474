/*
 * Posts a form through HttpManager to a local TLS server that sends the body back, and checks the
 * encoding, that a second form starts empty, and that a host nobody serves ends in OnError.
 */
#include "net/realtime/HttpManager.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include "tests/engine/TestServer.h"
#include <gmock/gmock.h>

using Vell::Library::HttpManager;

namespace {

TEST(HttpManager, SendsAFormAndTellsWhatCameBack) {
    engine::World world;
    engine::Http& http = engine::Http::Instance();
    const Identity root = Identity::make({.name = "root of forms"});
    const std::string file = engine::Files::temporaryPath() + "/forms.pem";
    engine::Files::write(file, root.pem());
    http.trust(file);
    TestServer server({Identity::make({.name = "server", .host = "game.test"}, &root)},
                      [](const TestServer::Request& request) { return TestServer::answer(200, request.body); });
    server.serve(http, "game.test");

    std::vector<std::string> heard;
    HttpManager manager;
    const auto send = [&](const std::string& url) {
        // The handlers are added anew for each send; had the earlier ones stayed, the second
        // answer would be heard twice and the list below would be too long.
        manager.OnResponse.add([&](const std::string& text) { heard.push_back(text); });
        manager.OnError.add([&](const std::string&) { heard.push_back("error"); });
        manager.Post();
        manager.Url(url);
        manager.Add("name", "a b&c");
        manager.Add("n", "1");
        manager.Send();
        // Counted after Send, as the answer comes while the frames run. Five seconds without one
        // leave heard short, and the comparison fails.
        const size_t before = heard.size();
        for (const double end = engine::Time::realtime() + 5; heard.size() == before && engine::Time::realtime() < end;)
            world.frame();
    };
    send("https://game.test/form");
    send("https://game.test/form"); // the first form is forgotten
    send("https://other.test/");
    EXPECT_THAT(heard, testing::ElementsAre("name=a%20b%26c&n=1", "name=a%20b%26c&n=1", "error"));
}

}
