#pragma once
#include "screens/catalog/Gear.h"

namespace Pages::Frame::PartyTop::PartyHolder {

// How good a piece is for a character.
struct CalcSuggestPoint {
    using Category = Common::Gear::Category;
    using ArmaPtr = Common::Gear::ArmaPtr;

    CalcSuggestPoint(ArmaPtr piece, Category slot, const UserData::Chara& chara, const Common::Gear::InUse& inUse);

    ArmaPtr piece;
    int pts = 0;
    int64_t uid = 0;
    base::Hash cid;    // who wears it; 0: nobody
    int kitRarity = 0; // of its memory cards together
    int rarity = 0;
    base::Hash actressId; // whose own piece it is; 0: anybody's

    // Below 0: `x` is the better one.
    static int compCore(const CalcSuggestPoint& x, const CalcSuggestPoint& y);

    // The best piece that the player owns for that place; null where there is none.
    struct Wish {
        Category slot;
        int maxCost;
        const std::vector<ArmaPtr>& except; // others get these
        bool takesWorn;                     // also what somebody wears
    };
    static ArmaPtr find(const UserData::Chara& chara, const Wish& wish);
};

}
