#pragma once
#include "screens/catalog/CatStatus.h"
#include "screens/catalog/Gear.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"

namespace Common::SelectCatWin {

// What a character could wear in one place, and whether she may.
class CalcArmaList {
public:
    using Category = CatalogTableAccessor::Category;
    struct Result {
        std::vector<std::pair<Gear::ArmaPtr, CatStatus::Ptr>> list; // in the player's order, the default piece last
        Gear::ArmaPtr srcAS, defAS;                                 // what she wears now, and her default piece
        int preCost = 0;                                            // of the other three
    };

    static Result calcArma(const UserData::Chara& chara, Category category);
    static Result calcWeapon(const UserData::Chara& chara, Weapon_BaseTableAccessor::Category category);
    static Result calcEquip(const UserData::Chara& chara, Equipment_BaseTableAccessor::Category category);
    static Result calcArmaCore(const UserData::Chara& charaData, Gear::ArmaPtr srcAS, Gear::ArmaPtr defAS,
                               const std::vector<Gear::ArmaPtr>& list);
    static int calcTotalCost(const UserData::Chara* chara) { return Gear::totalCostOf(chara); }
};

}
