#pragma once
#include "base/OrderedMap.h"
#include <memory>

namespace UserData {

class Chara;
class Unit;

// Up to four characters who fight together.
class Party {
public:
    static constexpr int SLOT_MAX = 4, FREE_SLOT_NUM = 3;
    using Slots = base::OrderedMap<int, std::shared_ptr<Unit>>;

    Slots& Units() { return players_; }
    const Slots& Units() const { return players_; }
    std::shared_ptr<Unit> getPlayerSetting(int slot) const; // null: nobody
    // False for a slot that no party has.
    bool setPlayerSetting(int slot, std::shared_ptr<Unit> unit);
    bool setPlayerSetting(int slot, std::shared_ptr<Chara> chara); // keeps the unit that is there
    std::shared_ptr<Party> copy() const;                           // of the same characters

private:
    Slots players_;
};

// All parties of the player.
class PlayerParty {
public:
    enum class Mode { Normal = 0, Multi = 1, Favorite = 2, Rental = 3 };
    using Parties = base::OrderedMap<Mode, base::OrderedMap<int, std::shared_ptr<Party>>>;

    void clear() { parties.clear(); }
    int getPartyCount(Mode mode) const;
    std::shared_ptr<Party> getParty(Mode mode, int index) const; // null where there is none
    void addParty(Mode mode, int index, std::shared_ptr<Party> party);

    Parties parties;
};

}
