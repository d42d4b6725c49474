#pragma once
#include "base/Value.h"
#include <optional>

namespace server {

class Database;

// A battle of a room, from its start until everybody who was in it has had her end. It is kept with the accounts: who
// has won is rewarded, also when the server has been started anew in between.
struct RoomGame {
    struct Member {
        int64_t user = 0;
        int place = 0;               // in the room, from 0
        std::optional<bool> isWin{}; // as she told it for herself
        bool isIdle = false;         // by the host's word, she has only looked on
    };

    std::string id;
    int64_t host = 0;
    std::vector<Member> members; // who hasn't had her end yet; the host first
    base::Value quest;           // as requests name one
    std::optional<bool> isWin{}; // as the host told it for all
    std::string stage{};         // as it was when it began

    Member* find(int64_t user);

    static std::optional<RoomGame> load(Database& database, const std::string& id);
    void save(Database& database) const; // without members it is over, and goes
};

}
