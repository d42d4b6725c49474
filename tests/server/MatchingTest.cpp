/*
 * Lets several players on one server open rooms, look for them, invite each other and join, and
 * checks who finds which room and who gets in. Who follows whom, and in what order, decides much
 * of this, so the follow calls stand before or between the checks on purpose of each case.
 * Requests are answered with a state, where 0 means joined, and ask hands back the result without
 * looking at the reply's code. The test of the way back also needs the realtime connection, which
 * a Peer brings along.
 */
#include "tests/net/realtime/Peer.h"
#include "tests/server/Packing.h"

using base::Value;

namespace {

struct Player : Device {
    // The name is set before the account is created, so that each player counts as a device of her
    // own.
    explicit Player(LocalServer& server, const char* name) : Device(server) {
        device = name;
        create();
    }
    Value ask(const std::string& path, Value::Map request) { return call("api/v2/" + path, Value(request)).result; }
    // Goes one way; for two players to know each other, both have to call it.
    void follow(const Player& other) { ask("user/follow", {{"target_user_id", other.user}}); }
    // Rooms made here carry rank 1 and round 0, which is what the search in rooms is matched
    // against.
    Value createRoom(int access, int levels = 0) {
        return ask("matching/create_lobby", {{"quest_type", 230},
                                             {"section_id", "section_multi_001"},
                                             {"level_range", levels},
                                             {"multi_level_range", 0},
                                             {"access_level", access},
                                             {"party_number", 0},
                                             {"comment", ""},
                                             {"tags", Value::map({{"rank", 1}, {"round", 0}})}})["lobby"];
    }
    // Rank 0 finds rooms of whatever rank. A room of rank 1 is counted for 0 and 1, but not for 2.
    size_t rooms(int rank = 0) {
        return ask("matching/list_lobby", {{"quest_type", 230},
                                           {"section_id", "section_multi_001"},
                                           {"tags", Value::map({{"rank", rank}, {"round", 0}})}})["lobbies"]
            .size();
    }
    // The key is "lobby_id" for a room taken from a list, or "room_id" for the number that players
    // tell each other. The state is returned.
    int64_t join(const char* key, const Value& which) {
        return ask("matching/join_lobby", {{key, which}, {"party_number", 0}})["state"].asInt64();
    }
};

// Sent as plain numbers from 0 to 2 in access_level, so their order matters.
enum Access { Everybody, Friends, Invited };
constexpr int64_t joined = 0, notFitting = 3;

}

TEST(Matching, ARoomIsOpenToWhomItsHostWants) {
    LocalServer server = LocalServer::beside();
    Player host(server, "host"), friendOfHost(server, "friend"), stranger(server, "stranger");
    host.follow(friendOfHost);
    EXPECT_EQ(friendOfHost.rooms(), 0u);
    const Value room = host.createRoom(Friends);
    // The host follows her, but a room for friends needs both directions.
    EXPECT_EQ(friendOfHost.rooms(), 0u) << "she doesn't follow the host yet";
    friendOfHost.follow(host);
    EXPECT_EQ(friendOfHost.rooms(), 1u);
    EXPECT_EQ(friendOfHost.rooms(1), 1u);
    EXPECT_EQ(friendOfHost.rooms(2), 0u) << "another tag";
    EXPECT_EQ(stranger.rooms(), 0u);
    // The same stranger with the same room: its lobby id is refused, its room number is enough.
    EXPECT_EQ(stranger.join("lobby_id", room["lobby_id"]), notFitting);
    EXPECT_EQ(stranger.join("room_id", room["room_id"]), joined) << "whoever has heard the number may come";
    EXPECT_EQ(friendOfHost.join("lobby_id", room["lobby_id"]), joined);
}

// Also where strangers have opened theirs before.
TEST(Matching, AFriendsRoomComesFirst) {
    LocalServer server = LocalServer::beside();
    Player stranger(server, "stranger"), host(server, "host"), guest(server, "guest"), invited(server, "invited");
    // This room is open to everybody and older, so a search that took the first one it finds would
    // recommend it to the guest.
    stranger.createRoom(Everybody);
    const Value room = host.createRoom(Friends);
    const auto listed = [](Player& player) {
        return player.ask("matching/list_mutual_follow_lobby", {})["lobbies"].size();
    };
    const auto recommended = [](Player& player) {
        return player.ask("matching/recommended_join_lobby", {{"party_number", 0}})["lobby"]["lobby_id"];
    };
    host.follow(guest);
    guest.follow(host);
    // One direction alone, so it takes the invitation further down to put the room on her list.
    host.follow(invited);
    EXPECT_EQ(listed(guest), 1u);
    EXPECT_EQ(listed(invited), 0u) << "she doesn't follow the host";
    host.ask("matching/invite",
             {{"lobby_id", room["lobby_id"]}, {"invitee_user_ids", Value::list({Value(invited.user)})}});
    EXPECT_EQ(listed(invited), 1u);
    EXPECT_EQ(recommended(guest), room["lobby_id"]);
    EXPECT_EQ(recommended(invited), room["lobby_id"]);
}

TEST(Matching, BeginnersSeeNoRoomOfHigherLevels) {
    LocalServer server = LocalServer::beside();
    Player host(server, "host"), beginner(server, "beginner");
    // The 1 is the level range; with 0, as in the other tests, the room would ask for no level.
    host.createRoom(Everybody, 1);
    EXPECT_EQ(beginner.rooms(), 0u);
    // The command names no player. The beginner was created last, and it is her level that it
    // changes.
    server.command(R"(owns {"profile": {"level": 10}})"); // the beginner's
    EXPECT_EQ(beginner.rooms(), 1u);
}

TEST(Matching, AnEventsRoomIsFoundFromItsChapter) {
    LocalServer server = LocalServer::beside();
    // The room is opened with its section alone and never names a chapter. The server has to find
    // that in this table, so the row must be there before the search.
    repack(server, "tables/update_ev_mlt_quest_section.json", [](const Value& rows) {
        return rows.with("section_together", Value::map({{"chapterId", "chapter_together"}}));
    });
    Player host(server, "host"), guest(server, "guest");
    const auto recommended = [&](const char* chapter) {
        return guest.ask("matching/chapter_recommended_join_lobby",
                         {{"quest_type", 220}, {"part_id", "event_001"}, {"chapter_id", chapter}, {"party_number", 0}});
    };
    const Value room = host.ask("matching/create_lobby", {{"quest_type", 220},
                                                          {"section_id", "section_together"},
                                                          {"level_range", 0},
                                                          {"multi_level_range", 0},
                                                          {"access_level", int(Everybody)},
                                                          {"party_number", 0},
                                                          {"comment", ""},
                                                          {"tags", Value::map({{"rank", 1}, {"round", 0}})}})["lobby"];
    // Another chapter of the same event must not lead to the room.
    EXPECT_NE(recommended("chapter_other")["state"].asInt64(), joined);
    const Value found = recommended("chapter_together");
    EXPECT_EQ(found["state"].asInt64(), joined);
    EXPECT_EQ(found["lobby"]["lobby_id"], room["lobby_id"]);
}

TEST(Matching, WhomAHostCanInviteIsNamedInTheOrderOfFollowing) {
    LocalServer server = LocalServer::beside();
    Player host(server, "host"), third(server, "third"), first(server, "first"), second(server, "second");
    // The host follows first at minute 0, second follows the host at minute 1, and the host
    // follows third and second at minute 3.
    host.follow(first);
    server.command("clock +1m");
    second.follow(host);
    server.command("clock +2m");
    host.follow(third);
    host.follow(second); // they have known each other before
    const Value room = host.createRoom(Invited);
    std::vector<int> invitees;
    for (const Value& one : host.ask("matching/list_invitee", {{"lobby_id", room["lobby_id"]}})["invitees"].asList())
        invitees.push_back(int(one["profile"]["user_id"].asInt64()));
    // What counts is the earlier of the two directions: 0 for first, 1 for second, 3 for third. By
    // the host's own follows alone, second would come last.
    EXPECT_EQ(invitees, (std::vector{first.user, second.user, third.user}));
}

TEST(Matching, OnlyTheHostInvites) {
    LocalServer server = LocalServer::beside();
    Player host(server, "host"), guest(server, "guest"), stranger(server, "stranger");
    host.follow(guest);
    stranger.follow(guest);
    const Value room = host.createRoom(Invited);
    // Returns how many invitations went through, 0 or 1 here; one that is refused is no error.
    const auto invite = [&](Player& by, const Player& whom) {
        return by
            .ask("matching/invite",
                 {{"lobby_id", room["lobby_id"]}, {"invitee_user_ids", Value::list({Value(whom.user)})}})["successes"]
            .size();
    };
    const auto invitations = [](Player& player) {
        return player.ask("matching/list_invitation", {})["lobbies"].size();
    };
    // She follows the guest and knows the room's id, but the room isn't hers.
    EXPECT_EQ(invite(stranger, guest), 0u);
    EXPECT_EQ(invite(host, stranger), 0u) << "they have nothing to do with each other";
    // The refused attempt of the stranger has left nothing in the guest's list.
    EXPECT_EQ(invitations(guest), 0u);
    EXPECT_EQ(invite(host, guest), 1u);
    EXPECT_EQ(invitations(guest), 1u);
    EXPECT_EQ(invitations(stranger), 0u);
    const auto accept = [&](Player& player) {
        return player.ask("matching/accept_invitation", {{"lobby_id", room["lobby_id"]}, {"party_number", 0}})["state"]
            .asInt64();
    };
    // The id of the room doesn't help without an invitation.
    EXPECT_NE(accept(stranger), joined);
    EXPECT_EQ(accept(guest), joined);
}

// Whose line breaks in a room is told once that it is still open, and only while it has a place for her. Then the rooms
// are hers again.
TEST(Matching, TheWayBackIsOfferedOnce) {
    LocalServer server = LocalServer::beside();
    Peer host(server, "host"), guest(server, "guest");
    const Value lobby = host.api("matching/create_lobby", Value::map({{"quest_type", 230},
                                                                      {"section_id", "section_multi_001"},
                                                                      {"level_range", 0},
                                                                      {"multi_level_range", 0}}))["lobby"];
    const std::string room(lobby["room_id"].asText());
    // The flag is cleared first, or the wait would end at once on what an earlier connection had
    // set.
    const auto connect = [](Peer& peer) {
        peer.isConnected = false;
        peer.connect();
        // A failed ASSERT in a lambda leaves the lambda and not the test, which goes on with the
        // next line.
        ASSERT_TRUE(Peer::until([&] { return peer.isConnected; }));
    };
    // Takes the place twice, first through the API and then in the realtime room, since a line can
    // break only where one was open.
    const auto joinAndLose = [&] {
        EXPECT_EQ(guest.api("matching/join_lobby", Value::map({{"room_id", room}}))["state"].asInt(), joined);
        connect(guest);
        guest.ask<Vell::Protocol::JoinRoom>(301, [&](auto& r) { r.CallerId = 1, r.RoomId = room, r.SlotNumber = 2; });
        ASSERT_TRUE(guest.answer().success);
        guest.login(); // a new session ends the old one, as if its line had broken
    };
    // The inquiry is sent only when the home screen says there is something to return to. Asking
    // uses the offer up, so a second call gives false.
    const auto isOffered = [&] {
        return guest.api("home/top")["has_rejoinable_lobby"].asBool() &&
               guest.api("matching/inquiry_rejoinable_lobby")["state"].asInt() == 0;
    };
    const auto rejoin = [&] {
        return guest.api("matching/rejoin_lobby", Value::map({{"party_number", 0}}))["state"].asInt();
    };
    connect(host);
    // Opens the realtime room under the number the API has given out, with four places.
    host.ask<Vell::Protocol::CreateRoom>(300, [&](auto& r) { r.CallerId = 1, r.RoomId = room, r.MaxMembers = 4; });
    ASSERT_TRUE(host.answer().success);

    joinAndLose();
    EXPECT_TRUE(isOffered());
    EXPECT_FALSE(isOffered()) << "she has heard it";
    EXPECT_EQ(rejoin(), joined) << "and may still come";

    joinAndLose();
    // Holds pointers, so a player stays where she was built when the vector grows.
    std::vector<std::unique_ptr<Player>> others;
    // With the host these three fill the four places, and none is left for the guest.
    for (const char* name : {"b", "c", "d"}) {
        others.push_back(std::make_unique<Player>(server, name));
        EXPECT_EQ(others.back()->join("room_id", room), joined);
    }
    EXPECT_FALSE(isOffered()) << "it is full";
    // Unlike the rejoin above, which had a place to come back to, this one is answered with state
    // 13.
    EXPECT_EQ(rejoin(), 13);
}

// The room of a device that stood still has closed when it says what it wants of it.
TEST(Matching, AClosedRoomIsNoError) {
    LocalServer server = LocalServer::beside();
    Player host(server, "host");
    // No room was opened in this test, so the id belongs to none. All three wishes must still be
    // answered with code 0.
    for (const char* wish : {"accept_lobby", "refuse_lobby", "modify_lobby_condition"})
        EXPECT_EQ(host.call(std::string("api/v2/matching/") + wish, Value::map({{"lobby_id", 4711}})).code, 0) << wish;
    // These tests have no fixture that checks the errors at the end, so it is done here.
    EXPECT_EQ(server.errors(), std::vector<std::string>());
}
