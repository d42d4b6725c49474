/*
 * Answers the calls by which players open, find, enter and close lobbies, and the login to the
 * relay. The lobbies themselves are kept by Lobbies, and Matching decides who fits in; the
 * functions here read the request, ask those two and turn the result into a state number with the
 * lobby beside it. Lobbies::show builds the description of a lobby for the player who asks, and
 * Matching.cpp uses it too. A lobby in hand is a copy, so after joining it is fetched again to
 * show the new member. Two console commands at the end set the next room's number and the relay's
 * faults.
 */
#include "server/Clock.h"
#include "server/Command.h"
#include "server/GameApi.h"
#include "server/Lobbies.h"
#include "server/Matching.h"
#include "server/Relay.h"
#include "server/Tables.h"
#include "server/rules/Quests.h"
#include "server/rules/Social.h"

namespace server {

using base::Value;

// Null when the owner can't be found, so whoever makes a list has to leave such a lobby out. The
// answer is for one player: slot_number is the caller's own place, not the owner's.
Value Lobbies::show(const Call& call, const Lobby& lobby) {
    const Value owner = Social::otherUser(call, lobby.owner());
    if (owner.isNull()) return {};
    // A field that is there but null counts as missing and gets the default as well.
    const auto take = [&](const char* name, Value otherwise) {
        const Value* value = lobby.quest.find(name);
        return value && !value->isNull() ? *value : otherwise;
    };
    Value shown = Value::map({{"comment", take("comment", "")},
                              {"lobby_id", lobby.id},
                              {"lowest_level", lobby.lowestLevel()},
                              {"lowest_multi_level", lobby.lowestMultiLevel()},
                              {"member_count", lobby.count()},
                              {"owner", Value::map({{"profile", owner["profile"]}, {"unit", owner["unit"]}})},
                              {"quest_type", take("quest_type", 0)},
                              {"room_id", lobby.roomId},
                              {"room_key", ""},
                              {"section_id", take("section_id", "")},
                              {"slot_number", lobby.slotOf(call.account->id)},
                              {"tags", take("tags", Value::map({{"rank", 0}, {"round", 0}}))}});
    // A quest without an end gets no section_expire_at at all, rather than an empty one.
    const auto end = Quests::end(lobby.quest);
    return end ? shown.with("section_expire_at", *end) : shown;
}

namespace {

// What a state means depends on the call: 1 is a closed lobby for join(), but none found for
// recommend() and describe(). Without a lobby the field is left out.
Value withState(const Call& call, const std::optional<Lobby>& lobby, int state) {
    Value answer = Value::map({{"state", state}});
    return lobby ? answer.with("lobby", Lobbies::show(call, *lobby)) : answer;
}

// --- the calls

Value create(Call& call) {
    // The comment is tested before the lobby is made, so a forbidden word leaves none behind.
    const Value* comment = call.request.find("comment");
    if (comment && comment->isText() && Social::isForbidden(std::string(comment->asText())))
        return Value::map({{"status", 1}});
    return Value::map({{"status", 0}, {"lobby", Lobbies::show(call, Lobbies::create(call.account->id, call.request))}});
}

// By its number, or by that of the room, which players tell each other.
std::optional<Lobby> asked(const Call& call) {
    // A lobby_id of 0 counts as not given, and then room_id is tried. If both are there, lobby_id
    // wins.
    const Value *id = call.request.find("lobby_id"), *room = call.request.find("room_id");
    if (id && id->isInteger() && id->asInt64() != 0) return Lobbies::find(id->asInt64());
    return room && room->isText() ? Lobbies::findRoom(std::string(room->asText())) : std::nullopt;
}

Value join(Call& call) {
    const auto lobby = asked(call);
    // Who names a room has its number from another player, so level and access aren't tested then.
    // With a lobby_id alone they are.
    if (lobby && !call.request.find("room_id") && !Matching::fits(call, *lobby)) return withState(call, {}, 3);
    const Lobbies::Joined joined = lobby ? Lobbies::join(lobby->id, call.account->id) : Lobbies::Joined::Gone;
    switch (joined) {
    // Fetched again, because the copy from above doesn't have the new member yet.
    case Lobbies::Joined::Yes: return withState(call, Lobbies::find(lobby->id), 0);
    case Lobbies::Joined::Closed: return withState(call, {}, 1);
    case Lobbies::Joined::Full: return withState(call, {}, 2);
    default: return withState(call, {}, 4);
    }
}

// The first one that has a place for her, of friends before others. A request from a chapter's list means that
// chapter's alone.
Value recommend(Call& call) {
    const Value *type = call.request.find("quest_type"), *chapter = call.request.find("chapter_id");
    const auto fits = [&](const Lobby& lobby) {
        // Leaves out those she is already in, as slotOf() is 0 only for players without a place.
        if (!lobby.isOpen || lobby.slotOf(call.account->id) || !Matching::fits(call, lobby)) return false;
        if (!chapter) return true;
        // For a chapter, both the quest type and the section's chapter must agree. If either can't
        // be told, the lobby is passed over.
        const Value *its = lobby.quest.find("quest_type"), *section = Quests::sectionOf(lobby.quest);
        return type && its && Value::alike(*type, *its) && section &&
               Tables::text(*section, "chapterId") == chapter->asText();
    };
    std::vector<Lobby> lobbies = Lobbies::all();
    // Stable, so the order within both groups stays: of A, B, C and D with friends in B and D, it
    // makes B, D, A, C.
    std::ranges::stable_partition(lobbies, [&](const Lobby& lobby) { return Matching::isFriends(call, lobby); });
    // Joining can still fail, for example when the lobby is full; then the next one is tried.
    for (const Lobby& lobby : lobbies)
        if (fits(lobby) && Lobbies::join(lobby.id, call.account->id) == Lobbies::Joined::Yes)
            return withState(call, Lobbies::find(lobby.id), 0);
    return withState(call, {}, 1);
}

Value describe(Call& call) {
    const auto lobby = asked(call);
    return withState(call, lobby, lobby ? 0 : 1);
}

Value setOpen(Call& call, bool isOpen) {
    const auto lobby = asked(call);
    if (!lobby) return Value::map(); // its room has closed meanwhile; her device hears so from the relay
    // The copy from before this change is good enough for the answer, since show() doesn't tell
    // whether a lobby is open.
    Lobbies::set(lobby->id, call.account->id, isOpen); // its owner's alone
    return Value::map({{"lobby", Lobbies::show(call, *lobby)}});
}
Value accept(Call& call) { return setOpen(call, true); } // others may join
Value refuse(Call& call) { return setOpen(call, false); }

Value login(Call& call) { return Relay::Instance().login(call.account->id); }

// Both recommended paths lead to one function; a chapter_id in the request makes the difference.
const Endpoints endpoints{{"api/v2/matching/recommended_join_lobby", recommend},
                          {"api/v2/matching/chapter_recommended_join_lobby", recommend},
                          {"api/v2/matching/create_lobby", create},
                          {"api/v2/matching/join_lobby", join},
                          {"api/v2/matching/describe_lobby", describe},
                          {"api/v2/matching/accept_lobby", accept},
                          {"api/v2/matching/refuse_lobby", refuse},
                          {"api/v2/relay/login", login}};

// room 1234567: the next lobby's room has this number
const Command room{"room", [](Accounts&, const std::string& rest) { Lobbies::setNextRoom(rest); }};

// relay loses 20, relay without udp …: see Relay.h
const Command relay{"relay", [](Accounts&, const std::string& rest) { Relay::Instance().setFault(rest); }};

}
}
