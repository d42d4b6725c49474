#include "base/File.h"
#include "base/Json.h"
#include "tests/server/Device.h"

using base::Value;

namespace {

// The page of news opens when the time that home tells has changed. An author may write no time, one, or several.
TEST(News, ComeHoweverTheirTimesAreWritten) {
    const Value home = base::readJson(base::readFile(LocalServer::world() / "home.json").value());
    const struct {
        Value times;
        int64_t day; // of the last one that has come
    } cases[] = {{Value(), 0}, {"+1d", 1}, {Value::list({"+1d", "+2d", "+9d"}), 2}};
    for (const auto& [times, day] : cases) {
        LocalServer server =
            LocalServer::beside({{"home.json", base::writeJson(times.isNull() ? home.without("news_updated_at")
                                                                              : home.with("news_updated_at", times))}});
        Device player(server);
        player.create();
        const auto newsAt = [&] {
            const Device::Reply reply = player.call("api/v2/home/top", Value::map());
            EXPECT_EQ(reply.code, 0) << times.describe();
            return reply.result["news_updated_at"].asInt64();
        };
        EXPECT_EQ(newsAt(), 0) << "on her first day";
        server.command("clock +3d");
        const int64_t age = newsAt() - time(nullptr); // the server's first day began today
        if (day == 0)
            EXPECT_EQ(newsAt(), 0);
        else
            EXPECT_NEAR(double(age), double(day) * 86400, 86400) << times.describe();
    }
}

}
