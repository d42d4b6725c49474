// The ways into lobbies beside their numbers: lists, chance, friends and invitations.
#include "server/Matching.h"
#include "server/Tables.h"
#include "server/rules/Social.h"
#include <set>

namespace server {

using base::Value;

namespace {

// The values of access_level in a lobby's quest. One without a level is open to everybody, because
// number() gives 0 for it.
enum Access { Everybody = 0, Friends = 1, Invited = 2 };
enum State { Joined = 0, Closed = 1, Full = 2, NotFitting = 3, Gone = 4, NotInvited = 5 };

// Filled by invite() alone and held in memory, so invitations are gone after a restart.
std::map<int64_t, std::set<int64_t>> invited_g; // by lobby. One request at a time

// Gives 0 for what is missing or no integer and for a map that is none, so callers can't tell
// these from a real 0.
int64_t number(const Value& map, const char* name) {
    const Value* value = map.isMap() ? map.find(name) : nullptr;
    return value && value->isInteger() ? value->asInt64() : 0;
}

// Uses find() and not [], which would add an empty entry for each lobby that is asked about.
bool isInvited(const Call& call, const Lobby& lobby) {
    const auto guests = invited_g.find(lobby.id);
    return guests != invited_g.end() && guests->second.contains(call.account->id);
}

// A tag that isn't asked for may be any.
bool hasTags(const Lobby& lobby, const Value* asked) {
    if (!asked || !asked->isMap()) return true;
    const Value* tags = lobby.quest.find("tags");
    // A wanted 0 means any. Rank 3 and round 0 compare the rank alone. A lobby without tags
    // matches only if neither is wanted.
    for (const char* tag : {"rank", "round"})
        if (const int64_t wanted = number(*asked, tag); wanted && (!tags || number(*tags, tag) != wanted)) return false;
    return true;
}

// Quest type and section must both agree. A lobby that has no section as text is never found this
// way.
bool isOfSection(const Lobby& lobby, const Value& request) {
    const Value* section = lobby.quest.find("section_id");
    return number(lobby.quest, "quest_type") == number(request, "quest_type") && section && section->isText() &&
           section->asText() == request["section_id"].asText();
}

// What all the lists have in common: open lobbies that she isn't in yet and that pass the caller's
// test. Those that show() gives null for are left out.
Value lobbies(const Call& call, const std::function<bool(const Lobby&)>& isWanted) {
    std::vector<Value> found;
    for (const Lobby& lobby : Lobbies::all())
        if (lobby.isOpen && !lobby.slotOf(call.account->id) && isWanted(lobby))
            if (Value shown = Lobbies::show(call, lobby); !shown.isNull()) found.push_back(std::move(shown));
    return Value::map({{"lobbies", found}});
}

Value listLobby(Call& call) {
    return lobbies(call, [&](const Lobby& lobby) {
        return isOfSection(lobby, call.request) && hasTags(lobby, call.request.find("tags")) &&
               Matching::fits(call, lobby);
    });
}
// Doesn't ask Matching::fits, so an invitation is listed even if her level is too low for the
// lobby.
Value listInvitation(Call& call) {
    return lobbies(call, [&](const Lobby& lobby) { return isInvited(call, lobby); });
}
// Also has the lobbies she is invited to, since isFriends() counts an invitation as friendship.
Value listMutualFollowLobby(Call& call) {
    return lobbies(call,
                   [&](const Lobby& lobby) { return Matching::isFriends(call, lobby) && Matching::fits(call, lobby); });
}

// Joins without testing level, access or invitation, so callers must have done what they need of
// it.
Value enter(const Call& call, int64_t id) {
    const auto state = [&](State state) { return Value::map({{"state", int(state)}}); };
    switch (Lobbies::join(id, call.account->id)) {
    // Looked up after joining, so that the answer has her in it.
    case Lobbies::Joined::Yes: return state(Joined).with("lobby", Lobbies::show(call, Lobbies::find(id).value()));
    case Lobbies::Joined::Closed: return state(Closed);
    case Lobbies::Joined::Full: return state(Full);
    default: return state(Gone);
    }
}

Value acceptInvitation(Call& call) {
    const auto lobby = Lobbies::find(call.request["lobby_id"].asInt64());
    // A lobby that is gone can't be tested for an invitation, so enter() gets 0, which asked() in
    // Lobby.cpp takes for no lobby too. NotInvited is thus kept for lobbies that do exist.
    if (!lobby || isInvited(call, *lobby)) return enter(call, lobby ? lobby->id : 0);
    return Value::map({{"state", int(NotInvited)}});
}

Value randomJoin(Call& call) {
    // Takes the first that suits, in the order of Lobbies::all(). If it can't be entered after
    // all, the search goes on with the next.
    for (const Lobby& lobby : Lobbies::all()) {
        if (!lobby.isOpen || lobby.slotOf(call.account->id) || !isOfSection(lobby, call.request) ||
            !hasTags(lobby, call.request.find("tags")) || !Matching::fits(call, lobby))
            continue;
        if (Value answer = enter(call, lobby.id); answer["state"].asInt64() == Joined) return answer;
    }
    return Value::map({{"state", 1}}); // none
}

Value inquireRejoinable(Call& call) {
    const auto lobby = Matching::rejoinable(call);
    // Noted with the lobby, and rejoinable() leaves out what has been offered. So the same lobby
    // is offered once, and the next inquiry gets 11.
    if (lobby) Lobbies::setOffered(lobby->id, call.account->id); // else she would never get to the other rooms
    const Value state = Value::map({{"state", lobby ? 0 : 11}});
    return lobby ? state.with("lobby", Lobbies::show(call, *lobby)) : state;
}

Value rejoin(Call& call) {
    // Asks lost() and not rejoinable(): the inquiry before has marked the lobby as offered, and
    // rejoinable() would find none.
    const auto lobby = Matching::lost(call);
    const Value answer = lobby ? enter(call, lobby->id) : Value::map({{"state", int(Gone)}});
    const int64_t state = answer["state"].asInt64();
    // Full becomes 13, and whatever else goes wrong, closed or gone, becomes 12.
    return state == Joined ? answer : Value::map({{"state", state == Full ? 13 : 12}});
}

// --- for a lobby's owner

Value listInvitee(Call& call) {
    const auto lobby = Lobbies::find(call.request["lobby_id"].asInt64());
    std::vector<Value> users;
    // Related players who already have a place in the lobby are left out. If the lobby is gone,
    // all of them are listed.
    for (int64_t id : Social::related(call))
        if (!lobby || !lobby->slotOf(id))
            if (Value user = Social::otherUser(call, id); !user.isNull()) users.push_back(std::move(user));
    return Value::map({{"invitees", users}});
}

Value invite(Call& call) {
    const auto lobby = Lobbies::find(call.request["lobby_id"].asInt64());
    const bool isOwner = lobby && lobby->owner() == call.account->id;
    const std::vector<int64_t> related = Social::related(call);
    std::vector<Value> successes, fails;
    for (const Value& id : call.request["invitee_user_ids"].asList()) {
        // Only the owner can invite, and only players related to her. For anybody else all the ids
        // end up in fails. Inviting somebody twice succeeds twice but is noted once, as the guests
        // are a set.
        const bool may = isOwner && std::ranges::count(related, id.asInt64());
        if (may) invited_g[lobby->id].insert(id.asInt64());
        (may ? successes : fails).push_back(id);
    }
    return Value::map({{"successes", successes}, {"fails", fails}});
}

Value modifyCondition(Call& call) {
    enum { Changed = 0, ForbiddenWord = 1 };
    const auto lobby = Lobbies::find(call.request["lobby_id"].asInt64());
    if (!lobby) return Value::map(); // its room has closed meanwhile
    const Value* comment = call.request.find("comment");
    const bool isAllowed = !comment || !Social::isForbidden(std::string(comment->asText()));
    // With a forbidden word in the comment nothing is changed, not even the other conditions that
    // came with it.
    if (isAllowed) {
        Value changed = Value::map();
        // Takes over these fields and no others of the request. One that isn't sent keeps its old
        // value.
        for (const char* name :
             {"quest_type", "section_id", "level_range", "multi_level_range", "access_level", "comment", "tags"})
            if (const Value* value = call.request.find(name)) changed = changed.with(name, *value);
        Lobbies::set(lobby->id, call.account->id, changed); // its owner's alone
    }
    // Looked up again, so the answer has the conditions as they are after the change.
    return Value::map({{"status", isAllowed ? int(Changed) : int(ForbiddenWord)},
                       {"lobby", Lobbies::show(call, Lobbies::find(lobby->id).value())}});
}

const Endpoints endpoints{{"api/v2/matching/list_lobby", listLobby},
                          {"api/v2/matching/list_invitation", listInvitation},
                          {"api/v2/matching/list_mutual_follow_lobby", listMutualFollowLobby},
                          {"api/v2/matching/accept_invitation", acceptInvitation},
                          {"api/v2/matching/random_join_lobby", randomJoin},
                          {"api/v2/matching/inquiry_rejoinable_lobby", inquireRejoinable},
                          {"api/v2/matching/rejoin_lobby", rejoin},
                          {"api/v2/matching/list_invitee", listInvitee},
                          {"api/v2/matching/invite", invite},
                          {"api/v2/matching/modify_lobby_condition", modifyCondition}};

}

// An invitation counts like friendship with the owner, which puts such lobbies first in
// recommend().
bool Matching::isFriends(const Call& call, const Lobby& lobby) {
    return isInvited(call, lobby) || Social::areFriends(call, lobby.owner());
}

// The levels hold for everybody, also for guests; a player without one counts as level 1. After
// that an invitation opens any lobby, while friendship opens only those for friends: at access
// level 2 a friend without an invitation stays out.
bool Matching::fits(const Call& call, const Lobby& lobby) {
    const Value profile = call.block("profile");
    if (Tables::number(profile, "level", 1) < lobby.lowestLevel() ||
        Tables::number(profile, "multi_level", 1) < lobby.lowestMultiLevel())
        return false;
    const int64_t access = number(lobby.quest, "access_level");
    return access == Everybody || isInvited(call, lobby) ||
           (access == Friends && Social::areFriends(call, lobby.owner()));
}

// The first open lobby that notes her among its lost players.
std::optional<Lobby> Matching::lost(const Call& call) {
    for (const Lobby& lobby : Lobbies::all())
        if (lobby.isOpen && lobby.lost.contains(call.account->id)) return lobby;
    return {};
}

std::optional<Lobby> Matching::rejoinable(const Call& call) {
    const auto lobby = lost(call);
    // The value beside her id tells whether the lobby has been offered to her. at() finds it,
    // since lost() has just tested for the id.
    const bool isOffered = lobby && lobby->lost.at(call.account->id);
    // None if it was offered before or if all its seats are taken, as she couldn't get in then.
    return isOffered || (lobby && lobby->count() == int(lobby->seats.size())) ? std::nullopt : lobby;
}

// Counts by the same test that listInvitation() goes by, so a change to one belongs in the other
// too.
int64_t Matching::invitations(const Call& call) {
    return std::ranges::count_if(Lobbies::all(), [&](const Lobby& lobby) {
        return lobby.isOpen && !lobby.slotOf(call.account->id) && isInvited(call, lobby);
    });
}

}
