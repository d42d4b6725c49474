#include "tests/server/Device.h"

using base::Value;

namespace {

struct Player : Device {
    explicit Player(LocalServer& server, const char* name, int born) : Device(server) {
        device = name;
        create();
        call("api/v2/user/set_birthday", Value::map({{"year", born}, {"month", 1}, {"day", 1}}));
        call("api/v2/user/set_name", Value::map({{"new_name", name}}));
    }
    Value ask(const char* path, Value request) { return call(std::string("api/v2/user/") + path, request).result; }
    int64_t about(const char* path, const Player& other) {
        return ask(path, Value::map({{"target_user_id", other.user}}))["status"].asInt64();
    }
    int64_t write(const Player& to, const char* text) { return answer(to, text)["status"].asInt64(); }
    Value answer(const Player& to, const char* text) {
        return ask("send_private_message",
                   Value::map({{"target_user_id", to.user}, {"after_at", 0.f}, {"message", text}}));
    }
    Value read(const Player& from) {
        return ask("get_private_message", Value::map({{"target_user_id", from.user}, {"after_at", 0.f}}))["messages"];
    }
    int64_t unread() { // the mark at home
        for (const Value& badge : call("api/v2/home/top", Value::map()).result["badges"].asList())
            if (badge["category"].asInt64() == 14) return badge["value"].asInt64();
        return -1;
    }
    Value followers() {
        return ask("get_follower",
                   Value::map({{"page", 0}, {"per_page", 30}, {"sort_type", 0}, {"sort_order", 1}}))["followers"];
    }
};

}

TEST(Social, OnlyWhoFollowEachOtherWrite) {
    LocalServer server = LocalServer::beside();
    Player ami(server, "Ami", 1990), ken(server, "Ken", 1991), kid(server, "Kid", 2024);
    enum { Sent = 0, Forbidden = 1, NotFollowing = 2, TooYoung = 3 };
    const int64_t done = 1;
    EXPECT_NE(ami.about("follow", ami), done) << "herself";
    EXPECT_EQ(ami.about("follow", ken), done);
    EXPECT_EQ(ami.write(ken, "Hello"), NotFollowing);
    EXPECT_EQ(ken.followers()[0]["profile"]["follow_status"].asInt64(), 2);
    EXPECT_EQ(ken.about("follow", ami), done);
    EXPECT_EQ(ami.write(ken, "Hello"), Sent);
    EXPECT_EQ(ami.write(ken, "ばかやろう"), Forbidden);
    EXPECT_TRUE(ken.followers()[0]["has_unread"].asBool());
    EXPECT_EQ(ken.read(ami).size(), 1u);
    EXPECT_FALSE(ken.followers()[0]["has_unread"].asBool());
    EXPECT_EQ(ami.write(ken, "Still there?"), Sent);
    EXPECT_EQ(ken.unread(), 1);
    EXPECT_EQ(ken.about("remove_follower", ami), done);
    EXPECT_EQ(ken.unread(), 0) << "what he can't open any more";
    EXPECT_NE(ken.about("remove_follower", ami), done) << "again";
    EXPECT_EQ(ken.write(ami, "Bye"), NotFollowing);

    kid.about("follow", ami);
    ami.about("follow", kid);
    EXPECT_EQ(kid.write(ami, "Hi"), TooYoung);
    EXPECT_EQ(kid.read(ken).size(), 0u) << "others' messages";
}

// By a part of her name, or by the ID that she copies for her friends. Residents have no ID.
TEST(Social, WhoIsLookedForIsFound) {
    LocalServer server = LocalServer::beside();
    Player ami(server, "Ami", 1990), ken(server, "Ken２", 1991);
    const auto found = [&](const std::string& words) {
        std::vector<std::string> names;
        for (const Value& user : ami.ask("find_by_name", Value::map({{"name", words}}))["other_users"].asList())
            names.emplace_back(user["profile"]["name"].asText());
        return names;
    };
    const std::vector<std::string> nobody, only{"Ken２"};
    Value::Map needs;
    for (const std::string& block : WebApi::Schema::argumentsOf("api/v2/user/get_property")) needs.set(block, true);
    const std::string id = std::to_string(ken.ask("get_property", needs)["profile"]["user_code"].asInt64());
    EXPECT_EQ(id.size(), 10u);
    std::string wide;
    for (const char digit : id) wide += std::string("\xEF\xBC") + char(digit - '0' + 0x90);
    EXPECT_EQ(found("Ken"), only);
    EXPECT_EQ(found("２"), only);
    EXPECT_EQ(found(id), only);
    EXPECT_EQ(found(wide), only);
    EXPECT_EQ(found(id.substr(1)), nobody);
    EXPECT_EQ(found("0"), nobody);
    EXPECT_EQ(found(""), nobody);
}

TEST(Social, AListHasAnEnd) {
    LocalServer server = LocalServer::beside();
    Player ami(server, "Ami", 1990), ken(server, "Ken", 1991);
    server.command("players 65"); // Ken's; his level allows 20
    const int64_t ownListFull = 2;
    EXPECT_EQ(ken.about("follow", ami), ownListFull);
    EXPECT_EQ(ami.about("follow", ken), 3) << "his list of followers is full";
}
