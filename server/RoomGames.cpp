/*
 * Keeps battles of rooms as JSON, one row of room_game for each id. load() builds the whole game
 * from its row and save() writes the whole back, so a change made to a loaded game, such as
 * through find(), lasts only once it is saved. Saving a game without members deletes it.
 */
#include "server/RoomGames.h"
#include "base/Json.h"
#include "server/Clock.h"
#include "server/Database.h"
#include <algorithm>

namespace server {

using base::Value;

namespace {

constexpr int64_t LongestGame = 86400; // seconds; whose device died never asks for her end

Value valueOf(const std::optional<bool>& outcome) { return outcome ? Value(*outcome) : Value(); }
// Null means not told yet, and has to stay apart from false, which is a defeat.
std::optional<bool> outcomeIn(const Value& map) {
    const Value& isWin = map["is_win"];
    return isWin.isNull() ? std::nullopt : std::optional(isWin.asBool());
}

}

// Points into members, so it holds only until that vector changes its size.
RoomGame::Member* RoomGame::find(int64_t user) {
    const auto found = std::ranges::find(members, user, &Member::user);
    return found == members.end() ? nullptr : &*found;
}

std::optional<RoomGame> RoomGame::load(Database& database, const std::string& id) {
    const auto rows = database.query("SELECT value FROM room_game WHERE id = ?", {id});
    if (rows.empty()) return {};
    const Value known = base::readJson(std::string(rows[0][0].asText()));
    RoomGame game{id,
                  known["host"].asInt64(),
                  {},
                  known["quest"],
                  outcomeIn(known),
                  known.contains("stage") ? std::string(known["stage"].asText()) : ""};
    // Records without "stage" or "is_idle" load too, with an empty stage and as not idle.
    for (const Value& member : known["members"].asList())
        game.members.push_back({member["user"].asInt64(), member["place"].asInt(), outcomeIn(member),
                                member.contains("is_idle") && member["is_idle"].asBool()});
    return game;
}

void RoomGame::save(Database& database) const {
    // Deleting first lets the insert below replace the old row. It also clears other games last
    // saved over a day ago.
    database.query("DELETE FROM room_game WHERE id = ? OR at < ?", {id, Clock::now() - LongestGame});
    if (members.empty()) return;
    std::vector<Value> all;
    for (const Member& member : members)
        all.push_back(Value::map({{"user", member.user},
                                  {"place", member.place},
                                  {"is_win", valueOf(member.isWin)},
                                  {"is_idle", member.isIdle}}));
    const Value game =
        Value::map({{"host", host}, {"quest", quest}, {"is_win", valueOf(isWin)}, {"stage", stage}, {"members", all}});
    database.query("INSERT INTO room_game VALUES (?, ?, ?)", {id, Clock::now(), base::writeJson(game)});
}

}
