#pragma once
#include "server/GameApi.h"

namespace server {

// What a call takes from the player and gives to her, by catalog id, and the records that tell the device of it:
//
//     Goods goods(call);
//     if (!goods.take("gem", 5)) return Value::map({{"status", 1}});
//     Value rewards = goods.give({{"cbase_007_04"}, {"gold", 300}});
//     return Value::map({{"status", 0}, {"rewards", rewards}, {"inventory", goods.inventory()}, …});
//
// It acts at once on the account's blocks, within the call's transaction. One for each call: its records hold all that
// went through it.
class Goods {
public:
    explicit Goods(const Call& call) : call_(call) {}

    struct Good {
        std::string id;
        int64_t amount = 1;
        int64_t level = 0; // of characters, weapons and equipment; 0: as the tables have it
    };
    // What a row's lists name: of each thing one, where there is no count.
    static std::vector<Good> in(const base::Value& row, std::string_view ids, std::string_view counts);

    static bool isForFestas(const std::string& id); // points and materials: they end with a festa, all else stays
    static int64_t lasting(std::string_view id);    // seconds until one ends that is given now, such as a ticket

    int64_t owned(const std::string& id) const;
    // False, and nothing has changed, where there isn't as much. Weapons and equipment go by their numbers: `remove`.
    bool take(const std::string& id, int64_t amount);
    // What it became, as a CommonRewardType. What exceeds a maximum is kept. Who comes twice gets better; what can't be
    // owned twice, or get better, turns into what it sells for.
    base::Value give(const Good& good);
    base::Value give(const std::vector<Good>& goods);

    static base::Value newUnit(const std::string& id, int64_t level, int64_t createdAt); // a character without gear
    static base::Value newPiece(const std::string& id, bool isWeapon, int64_t number, int64_t level);
    // As Call::part. What is undone isn't told either.
    base::Value part(const std::string& name, const std::function<base::Value()>& make);
    // Any other record of a block that the call has changed or made, such as a character who learned something: it
    // takes the place of the one with the same id, and stands in the inventory.
    void put(const std::string& block, const base::Value& record);
    // The dress that a character comes in, or she could never change back to it.
    void putDress(const std::string& unit);
    // A piece that is gone. The device doesn't hear of it from the inventory.
    void remove(const std::string& block, const base::Value& id);
    // Why gacha points came: a row of gacha_pt_factor, and what its text tells of.
    void addFactor(int64_t factor, int64_t points);

    base::Value inventory() const; // with all lists that the device expects
    base::Value resource() const { return call_.block("resource"); }
    base::Value maxResource() const { return call_.block("max_resource"); }

private:
    base::Value rowOf(const std::string& id) const;
    int64_t count(const char* block, const std::string& id, int64_t more);
    int64_t nextNumber(const char* block, const char* key) const;
    base::Value giveCharacter(const Good& good, base::Value reward);
    base::Value givePieces(const Good& good, bool isWeapon, base::Value reward);
    base::Value giveOnce(const Good& good, const char* block, base::Value reward);
    base::Value convert(const std::string& id, base::Value reward);

    const Call& call_;
    base::Value::Map changed_; // lists by the names of their blocks
};

}
