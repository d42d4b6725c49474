/*
 * Reads the remodelling recipes, descriptions and phases of armaments. The category of an id
 * decides between the weapon tables and the equipment tables, and an id of neither kind gets an
 * empty list or a phase of -1. Recipes are copied out of the tables, so that descriptionOf and the
 * windows can work on them without another search.
 */
#include "screens/catalog/detail/Recipes.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "screens/catalog/Gear.h"
#include "tables/gear/Equipment_Evo_PhaseTableAccessor.h"
#include "tables/gear/Equipment_RecipeTableAccessor.h"
#include "tables/gear/Evo_CompareTableAccessor.h"
#include "tables/gear/Weapon_Evo_PhaseTableAccessor.h"
#include "tables/gear/Weapon_RecipeTableAccessor.h"
#include "ui/windows/TimeG.h"

namespace Common::DetailWin {

using base::Hash;

template <class Table>
static std::vector<Recipe> recipesIn(Hash armament) {
    const auto table = Singleton<Table>::Instance();
    std::vector<Recipe> found;
    for (const Hash row : table->HashKeys()) {
        // The table is keyed by recipe and not by armament, so all rows are searched, and several
        // may match. Recipes whose start is still to come are left out.
        if (Hash(table->getCatalogId(row)) != armament || !TimeG::StartChecker::isStart(table->getStartAt(row)))
            continue;
        Recipe recipe{table->getId(row), armament, Hash(table->getRemodelId(row)), table->getEvoDesc(row), {}};
        const auto ids = table->getMaterialIds(row);
        const auto amounts = table->getMaterialAmounts(row);
        // Ids and amounts are paired by position up to the shorter list: 3 ids with 2 amounts give
        // 2 materials. If either list is missing, there are none.
        for (int i = 0; ids && amounts && i < std::min(ids.Count(), amounts.Count()); i++)
            recipe.materials.emplace_back(Hash(ids[i]), int(amounts[i]));
        found.push_back(std::move(recipe));
    }
    return found;
}

std::vector<Recipe> recipesOf(Hash armament) {
    const auto category = CatalogTableAccessor::categoryOf(armament);
    return Gear::isWeapon(category)  ? recipesIn<Weapon_RecipeTableAccessor>(armament)
           : Gear::isEquip(category) ? recipesIn<Equipment_RecipeTableAccessor>(armament)
                                     : std::vector<Recipe>();
}

std::string descriptionOf(const Recipe& recipe) {
    const auto compares = Singleton<Evo_CompareTableAccessor>::Instance();
    std::string key = recipe.evoDesc;
    // The recipe's own text goes first; the one kept for the result stands in where it has none.
    if (key.empty() && compares->containsKeyHash(recipe.remodelId)) key = compares->getEvoDesc(recipe.remodelId);
    return key.empty() ? "" : Configs::getMessageStr(key);
}

int evoPhaseOf(Hash armament) {
    const auto in = [&](const auto& table) {
        // -1 stands for no phase, since 0 can be a phase of its own; showEvoPhase relies on this.
        return table->containsKeyHash(armament) ? int(table->getPhase(armament)) : -1;
    };
    const auto category = CatalogTableAccessor::categoryOf(armament);
    return Gear::isWeapon(category)  ? in(Singleton<Weapon_Evo_PhaseTableAccessor>::Instance())
           : Gear::isEquip(category) ? in(Singleton<Equipment_Evo_PhaseTableAccessor>::Instance())
                                     : -1;
}

}
