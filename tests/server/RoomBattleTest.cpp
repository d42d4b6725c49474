/*
 * Plays battles for several players against a LocalServer and checks who may begin, report and end
 * them, and what each one gets. The fixture has the host open a lobby, lets two others join and
 * prepares a game for the host and the second of them; a fourth player stays outside. A battle
 * then runs in a fixed order: the players start the game, the host tells how it went, and each
 * player ends it for herself. The game id from the preparation ties these calls together, so a
 * test that plays more than one battle has to prepare a new game from the same lobby after each.
 */
#include "base/File.h"
#include "base/Json.h"
#include "tests/server/Battles.h"
#include "tests/server/Device.h"
#include <map>
#include <set>

using base::Value;

namespace {

// A device that has its account and a party as soon as it is constructed. Most helpers hand back
// the raw result or code and check nothing, so that tests can also ask for what must be refused.
struct Player : Device {
    Player(LocalServer& server, const char* name, const char* leader) : Device(server) {
        // Must be set before create(): the server knows a new account by its device's name, and
        // four players of one name could end up as one.
        device = name;
        create();
        const Value slots = Value::list({Value::map({{"unit_id", leader}})});
        call("api/v2/party/modify", Value::map({{"party_type", "normal"}, {"party_number", 0}, {"slots", slots}}));
    }
    Reply ask(const char* name, Value::Map request) {
        return call(std::string("api/v2/") + name, Value(std::move(request)));
    }
    Value createRoom() {
        return ask("matching/create_lobby", {{"quest_type", 230},
                                             {"section_id", "section_multi_001"},
                                             {"level_range", 0},
                                             {"multi_level_range", 0}})
            .result["lobby"];
    }
    // The users are sent in the order given here. A refusal shows as a result without "detail",
    // which is what the tests look for.
    Value prepare(const Value& lobby, std::initializer_list<const Player*> players) {
        std::vector<Value> users;
        for (const Player* player : players) users.push_back(Value::map({{"user_id", player->user}}));
        return ask("multiquest/prepare_start_stage", {{"lobby_id", lobby["lobby_id"]}, {"entry_users", users}}).result;
    }
    Value start(const Value& game) { return ask("multiquest/start_stage", {{"game_id", game}}).result; }
    // Sends an empty list of defeats whatever the outcome, and hands back the code alone, 0 if the
    // server has taken the report.
    int tell(const Value& game, bool isWin, const Value& logs = Value::map()) {
        return ask("multiquest/prepare_end_stage",
                   {{"game_id", game}, {"is_win", isWin}, {"defeats", Value::list({})}, {"logs", logs}})
            .code;
    }
    Reply end(const Value& game) { return ask("multiquest/end_stage", {{"game_id", game}}); }
    // The number on the badge of category 44. Without such a badge it is -1, so that a missing one
    // isn't mistaken for a count of zero.
    int64_t newRooms() {
        for (const Value& badge : ask("home/top", {}).result["badges"].asList())
            if (badge["category"].asInt64() == 44) return badge["value"].asInt64();
        return -1;
    }
};

struct RoomBattle : testing::Test {
    // Members are made in the order of their declaration: the server before the players that call
    // it, and the host before the lobby that she creates.
    LocalServer server = LocalServer::beside();
    Player host{server, "host", "cbase_006_01"}, gone{server, "gone", "cbase_005_01"},
        guest{server, "guest", "cbase_007_01"}, stranger{server, "stranger", "cbase_004_01"};
    Value lobby = host.createRoom(), game;

    void SetUp() override {
        // The order of joining gives the places: the host has 0, the one who goes has 1 and the
        // guest 2.
        for (Player* one : {&gone, &guest}) one->ask("matching/join_lobby", {{"lobby_id", lobby["lobby_id"]}});
        game = host.prepare(lobby, {&host, &guest})["detail"]["game_id"]; // the one between them has left
    }
};

}

TEST_F(RoomBattle, EverybodyFightsInHerPlaceAsWhomSheChose) {
    std::map<int, std::string> party;
    const Value detail = guest.start(game)["detail"];
    for (const Value& member : detail["party"].asList())
        party[member["slot"].asInt()] = member["user"]["unit"]["unit_id"].asText();
    // Compares the whole map, so somebody left over in place 1 would fail it as surely as a
    // missing guest. The places don't close up: the guest keeps 2.
    EXPECT_EQ(party, (std::map<int, std::string>{{0, "cbase_006_01"}, {2, "cbase_007_01"}}));
    EXPECT_EQ(detail["self_slot"].asInt(), 2);
    EXPECT_EQ(host.start(game)["detail"]["self_slot"].asInt(), 0);
}

TEST_F(RoomBattle, AVictoryCountsOnceForTheQuestAndForWhoFought) {
    ASSERT_GT(guest.newRooms(), 0);
    const int64_t before = guest.newRooms();
    // The second pass wins the same quest again with the game prepared at the end of the first.
    for (bool isFirst : {true, false}) {
        for (Player* one : {&host, &guest}) one->start(game);
        EXPECT_EQ(host.tell(game, true), 0);
        const Value won = guest.end(game).result["detail"];
        EXPECT_EQ(won["clear_rewards"].size(), isFirst ? 2u : 0u);
        // The same number in both passes: the first victory takes one off the badge, the second
        // takes off no more.
        EXPECT_EQ(guest.newRooms(), before - 1);
        // Of all her units only the one she fought with may have risen above level 1.
        for (const Value& unit : won["after"]["units"].asList())
            if (isFirst)
                EXPECT_EQ(unit["level"].asInt() > 1, unit["unit_id"].asText() == "cbase_007_01")
                    << unit["unit_id"].asText();
        game = host.prepare(lobby, {&host, &guest})["detail"]["game_id"];
    }
}

TEST_F(RoomBattle, TheHostsWordHoldsForAll) {
    for (Player* one : {&host, &guest}) one->start(game);
    EXPECT_NE(guest.end(game).code, 0) << "nobody has told how it went";
    EXPECT_NE(stranger.tell(game, true), 0);
    // Her report is answered with 0 but has no effect: the host still can't end the battle after
    // it, and the host's own report of a defeat is what both get to see.
    EXPECT_EQ(guest.tell(game, true), 0); // she has lost the room
    EXPECT_NE(host.end(game).code, 0) << "she tells it for herself";
    EXPECT_EQ(host.tell(game, false), 0);
    for (Player* one : {&host, &guest}) {
        const Value detail = one->end(game).result["detail"];
        EXPECT_FALSE(detail["is_win"].asBool());
        // A lost battle still counts as taken part in, even with empty logs.
        EXPECT_TRUE(detail["is_contribute"].asBool());
    }
    // Having a told result doesn't open the game to somebody who wasn't in it.
    EXPECT_NE(stranger.end(game).code, 0);
}

// Whether the guest is paid depends on what the logs say of her place. Each case gives her a
// single deed; the host is busy in all of them.
TEST_F(RoomBattle, WhoOnlyLooksOnIsntPaid) {
    const struct {
        const char* deed; // what the guest has done once
        bool isWin, isPaid;
    } cases[] = {{"attack_count", true, true},
                 {"active_skill_count", true, true},
                 {"sp_skill_count", true, true},
                 {"down_count", true, false},  // she has fallen without lifting a finger
                 {"down_count", false, true}}; // there is nothing to be refused
    for (const auto& [deed, isWin, isPaid] : cases) {
        for (Player* one : {&host, &guest}) one->start(game);
        // Places again: 0 is the host with nine deeds, 2 is the guest with one.
        const Value busy = Value::map({{"slot", 0}, {"value", 9}}), once = Value::map({{"slot", 2}, {"value", 1}});
        Value logs = logsOf({100, 100, 100}).with("attack_count", Value::list({busy, once.with("value", 0)}));
        // Replaces the log named by the deed. For "attack_count" this turns the guest's 0 into 1;
        // for "down_count" her attacks stay at 0 and only her fall is noted.
        logs = logs.with(deed, Value::list({busy, once}));
        EXPECT_EQ(host.tell(game, isWin, logs), 0);
        const Value detail = guest.end(game).result["detail"];
        EXPECT_EQ(detail["is_contribute"].asBool(), isPaid) << deed;
        // Gold needs both: in the last case she counts as having taken part, but the battle is
        // lost and there is none.
        EXPECT_EQ(detail["basic_rewards"]["gold"].asInt64() > 0, isWin && isPaid) << deed;
        EXPECT_TRUE(host.end(game).result["detail"]["is_contribute"].asBool());
        game = host.prepare(lobby, {&host, &guest})["detail"]["game_id"];
    }
}

// The room is gone then, so each tells it for herself; the host has done so before.
TEST_F(RoomBattle, AVictoryOutlivesTheServersRestart) {
    for (Player* one : {&host, &guest}) one->start(game);
    EXPECT_EQ(host.tell(game, true), 0);
    // The victory is told but not yet ended by anybody, so both ends have to find it after the
    // restart.
    server.down();
    server.up();
    for (Player* one : {&host, &guest}) EXPECT_TRUE(one->end(game).result["detail"]["is_win"].asBool());
}

TEST_F(RoomBattle, ItIsPaidAsItBeganAlsoWhereItsSectionIsGone) {
    for (Player* one : {&host, &guest}) one->start(game);
    // Takes the section out of the table while the battle runs, after both have started and before
    // the host tells. The guest must still get the exact gold of the section, 2500.
    const Value all = base::readJson(base::readFile(LocalServer::world() / "tables/update_quest_section.json").value());
    server.replace("tables/update_quest_section.json", base::writeJson(all.without("section_multi_001")));
    EXPECT_EQ(host.tell(game, true), 0);
    EXPECT_EQ(guest.end(game).result["detail"]["basic_rewards"]["gold"].asInt64(), 2500);
}

// Devices ask for the game's state every few minutes, whatever they do.
TEST_F(RoomBattle, WhoFightsWhenTheGameClosesEndsHerBattle) {
    host.start(game);
    server.command("closes 1");
    // This call comes between closing and the report, and must not cost the host her battle. Only
    // after its end does home/top answer 10.
    EXPECT_EQ(host.ask("server/maintenance_status", {}).code, 0);
    EXPECT_EQ(host.tell(game, true), 0);
    EXPECT_TRUE(host.end(game).result["detail"]["is_win"].asBool());
    EXPECT_EQ(host.ask("home/top", {}).code, 10);
}

TEST_F(RoomBattle, WhoHasHadHerEndGetsNoSecondOne) {
    for (Player* one : {&host, &guest}) one->start(game);
    EXPECT_EQ(host.tell(game, true), 0);
    EXPECT_EQ(host.end(game).code, 0);
    // Neither starting again nor ending again works for the host, yet her end uses up nothing of
    // the guest's.
    EXPECT_FALSE(host.start(game).contains("detail"));
    EXPECT_NE(host.end(game).code, 0);
    EXPECT_TRUE(guest.end(game).result["detail"]["is_win"].asBool()) << "she still waits for hers";
}

TEST_F(RoomBattle, WhatFallsInItIsWhatItBrings) {
    // Multisets, since the same treasure may fall more than once and the number of each has to
    // agree as well.
    std::multiset<std::string> falls, brought;
    const Value plan = guest.start(game)["detail"]["drop_plan"];
    const auto add = [](std::multiset<std::string>& all, const Value& treasures) {
        for (const Value& one : treasures.asList()) all.emplace(one["catalog_id"].asText());
    };
    // Treasures stand in two places of the plan: with a group for wiping it out, and with its
    // single members.
    for (const Value& group : plan.asList()) {
        add(falls, group["wipeout_treasures"]);
        for (const Value& member : group["defeats"].asList()) add(falls, member["treasures"]);
    }
    // The report names no defeats, and still everything planned is expected to arrive.
    host.tell(game, true);
    add(brought, guest.end(game).result["detail"]["treasures"]);
    // Two empty sets would be equal too and prove nothing.
    EXPECT_FALSE(falls.empty());
    EXPECT_EQ(falls, brought);
}

TEST_F(RoomBattle, NobodyBeginsWhatIsntHers) {
    EXPECT_FALSE(stranger.start(game).contains("detail"));
    // Two different refusals: the stranger isn't in this lobby at all, while the guest is in it
    // but isn't its host.
    EXPECT_FALSE(stranger.prepare(lobby, {&stranger}).contains("detail"));
    EXPECT_FALSE(guest.prepare(lobby, {&guest}).contains("detail"));
}
