/*
 * Keeps the lobbies in static maps behind one mutex. Public functions take the lock and then use
 * tidy(), found() and foundRoom(), which expect it to be held; a public function called from
 * inside would deadlock. Nothing runs on a timer: places that were reserved and not entered in
 * time are freed whenever somebody looks. Lookups hand out copies, so callers can read them
 * without the lock. The relay reports who enters and leaves, which turns a reservation into a
 * presence and back into a free place.
 */
#include "server/Lobbies.h"
#include <algorithm>
#include <random>

namespace server {

using SteadyClock = std::chrono::steady_clock;

int Lobby::slotOf(int64_t user) const {
    // User 0 has to be excluded, since it would match the first free seat. Slots count from 1:
    // seats[2] is slot 3.
    const auto seat = std::ranges::find(seats, user, &Seat::user);
    return user == 0 || seat == seats.end() ? 0 : int(seat - seats.begin()) + 1;
}

int Lobby::count() const {
    return int(std::ranges::count_if(seats, [](const Seat& seat) { return seat.user != 0; }));
}

static int64_t lowest(const base::Value& quest, const char* range, const std::array<int64_t, 4>& levels) {
    const base::Value* index = quest.isMap() ? quest.find(range) : nullptr;
    // The index is clamped to the table: with the levels 1, 10, 30 and 50, 2 gives 30 and 7 gives
    // 50. A missing index gives 1.
    return index && index->isInteger() ? levels[size_t(std::clamp<int64_t>(index->asInt64(), 0, 3))] : 1;
}
int64_t Lobby::lowestLevel() const { return lowest(quest, "level_range", {1, 10, 30, 50}); }
int64_t Lobby::lowestMultiLevel() const { return lowest(quest, "multi_level_range", {1, 5, 10, 20}); }

// --- under the lock

void Lobbies::tidy() {
    const auto now = SteadyClock::now();
    // Seats go first, so a lobby whose owner didn't come in time disappears in the same pass.
    for (auto& [id, lobby] : lobbies_g)
        for (Lobby::Seat& seat : lobby.seats)
            if (seat.user && !seat.isInRoom && now - seat.since > TimeToEnter) seat = {};
    std::erase_if(lobbies_g, [](const auto& entry) { return entry.second.owner() == 0; });
}

// The pointer holds only under the lock and until the next tidy() or erase.
Lobby* Lobbies::found(int64_t id) {
    tidy();
    const auto lobby = lobbies_g.find(id);
    return lobby == lobbies_g.end() ? nullptr : &lobby->second;
}

Lobby* Lobbies::foundRoom(const std::string& roomId) {
    tidy();
    for (auto& [id, lobby] : lobbies_g)
        if (lobby.roomId == roomId) return &lobby;
    return nullptr;
}

static std::optional<Lobby> copyOf(const Lobby* lobby) { return lobby ? std::optional(*lobby) : std::nullopt; }

// --- for players

Lobby Lobbies::create(int64_t owner, base::Value quest) {
    std::lock_guard lock(mutex_g);
    std::erase_if(lobbies_g, [owner](const auto& entry) { // the one that she hasn't entered
        return entry.second.owner() == owner && !entry.second.seats[0].isInRoom;
    });
    static std::mt19937 random{std::random_device()()};
    Lobby lobby;
    lobby.id = ++last_g;
    // The test's number serves once. If it is empty or in use, numbers of six or seven digits are
    // drawn until one is free.
    lobby.roomId = std::exchange(nextRoom_g, "");
    while (lobby.roomId.empty() || foundRoom(lobby.roomId))
        lobby.roomId = std::to_string(std::uniform_int_distribution(100'000, 9'999'999)(random));
    lobby.seats[0] = {owner, false, SteadyClock::now()};
    lobby.quest = std::move(quest);
    return lobbies_g[lobby.id] = lobby;
}

void Lobbies::setNextRoom(const std::string& roomId) {
    std::lock_guard lock(mutex_g);
    nextRoom_g = roomId;
}

std::optional<Lobby> Lobbies::find(int64_t id) {
    std::lock_guard lock(mutex_g);
    return copyOf(found(id));
}

std::optional<Lobby> Lobbies::findRoom(const std::string& roomId) {
    std::lock_guard lock(mutex_g);
    return copyOf(foundRoom(roomId));
}

std::vector<Lobby> Lobbies::all() {
    std::lock_guard lock(mutex_g);
    tidy();
    std::vector<Lobby> list;
    for (const auto& [id, lobby] : lobbies_g) list.push_back(lobby);
    return list;
}

Lobbies::Joined Lobbies::join(int64_t id, int64_t user) {
    std::lock_guard lock(mutex_g);
    Lobby* lobby = found(id);
    if (!lobby) return Joined::Gone;
    // Comes before the checks for closed and full, so that someone with a place keeps it, with a
    // new 30 seconds to enter.
    if (const int slot = lobby->slotOf(user)) { // she asks again
        lobby->seats[size_t(slot) - 1].since = SteadyClock::now();
        return Joined::Yes;
    }
    if (!lobby->isOpen) return Joined::Closed;
    const auto seat = std::ranges::find(lobby->seats, 0, &Lobby::Seat::user);
    if (seat == lobby->seats.end()) return Joined::Full;
    *seat = {user, false, SteadyClock::now()};
    return Joined::Yes;
}

bool Lobbies::set(int64_t id, int64_t owner, bool isOpen) {
    std::lock_guard lock(mutex_g);
    Lobby* lobby = found(id);
    if (!lobby || lobby->owner() != owner) return false;
    lobby->isOpen = isOpen;
    return true;
}

bool Lobbies::set(int64_t id, int64_t owner, const base::Value& newQuest) {
    std::lock_guard lock(mutex_g);
    Lobby* lobby = found(id);
    if (!lobby || lobby->owner() != owner) return false;
    // Members with the same name are replaced, the others stay.
    for (auto [name, member] : newQuest.asMap()) lobby->quest = lobby->quest.with(name, member);
    return true;
}

// --- for the relay

bool Lobbies::enter(const std::string& roomId, int64_t user, int slot) {
    std::lock_guard lock(mutex_g);
    Lobby* lobby = foundRoom(roomId);
    // A stranger's slot is 0, so without the lower limit she would get in by asking for slot 0.
    if (!lobby || slot < 1 || lobby->slotOf(user) != slot) return false;
    lobby->seats[size_t(slot) - 1].isInRoom = true;
    lobby->lost.erase(user);
    return true;
}

void Lobbies::leave(const std::string& roomId, int64_t user, bool isLost) {
    std::lock_guard lock(mutex_g);
    Lobby* lobby = foundRoom(roomId);
    const int slot = lobby ? lobby->slotOf(user) : 0;
    if (!slot) return;
    lobby->seats[size_t(slot) - 1] = {};
    if (!isLost) return;
    // Keeps a user in the lost list of one lobby at most; false means that she hasn't been told
    // yet.
    for (auto& [id, other] : lobbies_g) other.lost.erase(user); // the last room counts
    lobby->lost[user] = false;
}

void Lobbies::setOffered(int64_t id, int64_t user) {
    std::lock_guard lock(mutex_g);
    Lobby* lobby = found(id);
    // Without contains(), operator[] would add somebody who lost nothing.
    if (lobby && lobby->lost.contains(user)) lobby->lost[user] = true;
}

void Lobbies::end(const std::string& roomId) {
    std::lock_guard lock(mutex_g);
    if (const Lobby* lobby = foundRoom(roomId)) lobbies_g.erase(lobby->id);
}

}
