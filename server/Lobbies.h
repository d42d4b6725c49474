#pragma once
#include "base/Value.h"
#include <array>
#include <chrono>
#include <map>
#include <mutex>
#include <optional>

namespace server {

struct Call;

// Where players agree to meet before they enter a room of the relay. Who has a place in the lobby may enter the room at
// the slot of that number. A lobby lives in memory alone, and ends with its room.
struct Lobby {
    struct Seat {
        int64_t user = 0; // 0: free
        bool isInRoom = false;
        std::chrono::steady_clock::time_point since{};
    };

    int64_t id = 0;
    std::string roomId; // short, since players tell it to each other
    std::array<Seat, 4> seats;
    bool isOpen = true;
    std::map<int64_t, bool> lost; // whose connection broke in its room, and whether she has heard that it is still open
    base::Value quest;            // a map: "quest_type", "section_id", and whatever else its creator has set

    int64_t owner() const { return seats[0].user; }
    int slotOf(int64_t user) const; // 0: none
    int count() const;
    int64_t lowestLevel() const; // whom its creator wants
    int64_t lowestMultiLevel() const;
};

class Lobbies {
public:
    static constexpr auto TimeToEnter = std::chrono::seconds(30); // then the place is free again

    static Lobby create(int64_t owner, base::Value quest);
    static void setNextRoom(const std::string& roomId); // for tests, which can't read it
    static std::optional<Lobby> find(int64_t id);
    static std::optional<Lobby> findRoom(const std::string& roomId);
    static std::vector<Lobby> all();
    enum class Joined { Yes, Closed, Full, Gone };
    static Joined join(int64_t id, int64_t user);
    static bool set(int64_t id, int64_t owner, bool isOpen);                 // false: it isn't hers
    static bool set(int64_t id, int64_t owner, const base::Value& newQuest); // its members join the old ones

    // As a CommonLobbyType, for the one who asks; null when its owner has gone.
    static base::Value show(const Call& call, const Lobby& lobby);

    // What the relay tells.
    static bool enter(const std::string& roomId, int64_t user, int slot); // false: the place isn't hers
    static void leave(const std::string& roomId, int64_t user, bool isLost);
    static void end(const std::string& roomId);

    static void setOffered(int64_t id, int64_t user); // a way back into the room

private:
    static void tidy();
    static Lobby* found(int64_t id);
    static Lobby* foundRoom(const std::string& roomId);

    static inline std::mutex mutex_g;
    static inline std::map<int64_t, Lobby> lobbies_g;
    static inline int64_t last_g = 0;
    static inline std::string nextRoom_g;
};

}
