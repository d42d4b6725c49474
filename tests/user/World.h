#pragma once
#include "base/Value.h"
#include "tests/tables/TableBundle.h"
#include "user/UserStatus.h"

// A handful of characters, pieces and items, as tables; and a player who owns some of them. @name stands for the name's
// id.
class World {
public:
    World();
    ~World(); // lets go of everything that has read the tables

    void add(const std::string& table, const std::string& rows);

    // Records as the server sends them.
    static base::Value weapon(int64_t number, const std::string& id, int level = 1);
    static base::Value equipment(int64_t number, const std::string& id, int level = 1);
    static base::Value unit(const std::string& id, int64_t wepShort = 0, int64_t wepLong = 0, int64_t arm = 0,
                            int64_t leg = 0);
    static base::Value property(); // of the player: ako and umi, pieces 1 to 6, items, parties

    // Takes in the player, or only these parts of what they have.
    static void load(const base::Value& property);

private:
    TableBundle tables_;
};
