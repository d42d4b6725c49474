#include "screens/catalog/detail/Recipes.h"
#include "core/Singleton.h"
#include "screens/catalog/Gear.h"
#include "tables/Equipment_Evo_PhaseTableAccessor.h"
#include "tables/Equipment_RecipeTableAccessor.h"
#include "tables/Weapon_Evo_PhaseTableAccessor.h"
#include "tables/Weapon_RecipeTableAccessor.h"
#include "ui/TimeG.h"

namespace Common::DetailWin {

using base::Hash;

template <class Table>
static std::vector<Recipe> recipesIn(Hash armament) {
    const auto table = Singleton<Table>::Instance();
    std::vector<Recipe> found;
    for (const Hash row : table->HashKeys())
        if (Hash(table->getCatalogId(row)) == armament && TimeG::StartChecker::isStart(table->getStartAt(row)))
            found.push_back({row, armament, Hash(table->getRemodelId(row)), table->getEvoDesc(row)});
    return found;
}

std::vector<Recipe> recipesOf(Hash armament) {
    const auto category = Gear::categoryOf(armament);
    return Gear::isWeapon(category)  ? recipesIn<Weapon_RecipeTableAccessor>(armament)
           : Gear::isEquip(category) ? recipesIn<Equipment_RecipeTableAccessor>(armament)
                                     : std::vector<Recipe>();
}

int evoPhaseOf(Hash armament) {
    const auto in = [&](const auto& table) {
        return table->containsKeyHash(armament) ? int(table->getPhase(armament)) : -1;
    };
    const auto category = Gear::categoryOf(armament);
    return Gear::isWeapon(category)  ? in(Singleton<Weapon_Evo_PhaseTableAccessor>::Instance())
           : Gear::isEquip(category) ? in(Singleton<Equipment_Evo_PhaseTableAccessor>::Instance())
                                     : -1;
}

}
