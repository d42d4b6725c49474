/*
 * Turns the recipe tables round into a lookup from a piece's catalog id to the row that uses it.
 * The constructor fills the map once from both tables; the two questions find the row there and go
 * back to the table it came from, chosen by isWeapon, for the product, the materials and the
 * amounts.
 */
#include "screens/catalog/EvolRecipes.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_RecipeTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/gear/Weapon_RecipeTableAccessor.h"
#include "user/UserStatus.h"

namespace Common::SortFilterWin {

using base::Hash;
using Weapons = Singleton<Weapon_RecipeTableAccessor>;
using Equipments = Singleton<Equipment_RecipeTableAccessor>;

EvolRecipes::EvolRecipes() {
    // try_emplace leaves an id that is already known alone, so the order of the two calls below
    // counts: a weapon's row would win over an equipment's.
    const auto add = [this](const auto& table, bool isWeapon) {
        for (const Hash row : table.HashKeys()) recipes_.try_emplace(table.getCatalogId(row), Recipe{isWeapon, row});
    };
    add(*Weapons::Instance(), true);
    add(*Equipments::Instance(), false);
}

bool EvolRecipes::isThere(Hash catalogId) const {
    const auto found = recipes_.find(catalogId);
    if (found == recipes_.end()) return false;
    const auto& [isWeapon, row] = found->second;
    // A row may name no product; an empty id counts as no recipe.
    return !(isWeapon ? Weapons::Instance()->getId(row) : Equipments::Instance()->getId(row)).empty();
}

static bool hasAll(const auto& table, Hash row) {
    const auto ids = table.getMaterialIds(row);
    const auto amounts = table.getMaterialAmounts(row);
    const auto status = UserStatus::Instance();
    // Materials and amounts are paired by index up to the end of the shorter list. Without a pair
    // nothing is lacking, and the answer is true.
    for (int i = 0; i < std::min(ids.Count(), amounts.Count()); ++i)
        if (status->itemList.getAmount(ids[i]) < base::toInteger<int>(amounts[i])) return false;
    return true;
}

bool EvolRecipes::canBeMade(Hash catalogId, int lv) const {
    const auto found = recipes_.find(catalogId);
    if (found == recipes_.end()) return false;
    const auto& [isWeapon, row] = found->second;
    const int maxLv = isWeapon ? Singleton<Weapon_BaseTableAccessor>::Instance()->getMaxLv(catalogId)
                               : Singleton<Equipment_BaseTableAccessor>::Instance()->getMaxLv(catalogId);
    return lv >= maxLv && (isWeapon ? hasAll(*Weapons::Instance(), row) : hasAll(*Equipments::Instance(), row));
}

}
