#pragma once
#include "base/Value.h"
#include "core/StrId.h"
#include "tests/tables/TableBundle.h"
#include "user/UserStatus.h"

inline base::Hash id(const char* name) { return StrId::cnv(name); }
inline base::Value list(std::initializer_list<base::Value> values) { return base::Value::list(values); }
inline base::Value item(const char* key, const char* name, int64_t amount) { // or whatever else is counted
    return base::Value::map({{key, name}, {"amount", amount}});
}
std::shared_ptr<UserData::Chara> inSlot(UserData::PlayerParty::Mode mode, int party, int slot);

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
