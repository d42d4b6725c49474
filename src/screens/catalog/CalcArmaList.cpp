/*
 * Lists the pieces a character could put on in one place, each with a status that tells whether
 * she may. calcArma picks weapons or equipment by category; calcWeapon and calcEquip gather the
 * worn piece, the default one and the player's own for that place, and calcArmaCore judges them by
 * owner, cost and other wearers. Nothing is put on here: the caller gets a Result and acts on it.
 */
#include "screens/catalog/CalcArmaList.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::SelectCatWin {

using base::Hash;
using Gear::ArmaPtr;
using UserData::Chara;

CalcArmaList::Result CalcArmaList::calcArma(const Chara& chara, Category category) {
    switch (category) {
    case Category::WeaponS: return calcWeapon(chara, Weapon_BaseTableAccessor::Category::Short);
    case Category::WeaponL: return calcWeapon(chara, Weapon_BaseTableAccessor::Category::Long);
    case Category::EquipA: return calcEquip(chara, Equipment_BaseTableAccessor::Category::Arm);
    case Category::EquipL: return calcEquip(chara, Equipment_BaseTableAccessor::Category::Leg);
    // Should stop come back, the caller gets an empty Result: no entries, null pieces and a
    // preCost of 0.
    default: Diagnostics::Error::stop("invalid category : " + std::to_string(int(category))); return {};
    }
}

// Of her own series, whatever she wears at the moment.
static Armament_SeriesTableAccessor::Series seriesOf(const Chara& chara) {
    return Armament_SeriesTableAccessor::getSeries(
        Hash(Singleton<Chara_BaseTableAccessor>::Instance()->getArmaSeriesId(chara.Id())));
}

// The player's pieces for one place.
template <class Table, class List>
static std::vector<ArmaPtr> candidates(const List& owned, typename Table::Category category) {
    const auto table = Singleton<Table>::Instance();
    std::vector<ArmaPtr> found;
    // Pieces whose id has no line in this table are left out before the category is read.
    for (const auto& piece : owned.findAll([&](const auto& each) {
             const auto* line = table->get(each.second->Id());
             return line && line->category == category;
         }))
        found.push_back(piece);
    return found;
}

CalcArmaList::Result CalcArmaList::calcWeapon(const Chara& chara, Weapon_BaseTableAccessor::Category category) {
    const auto& owned = UserStatus::Instance()->weaponList;
    const bool isLong = category == Weapon_BaseTableAccessor::Category::Long;
    return calcArmaCore(chara, isLong ? chara.WepLong() : chara.WepShort(),
                        owned.getDefault(seriesOf(chara), int(category), chara.Id(), true),
                        candidates<Weapon_BaseTableAccessor>(owned, category));
}

CalcArmaList::Result CalcArmaList::calcEquip(const Chara& chara, Equipment_BaseTableAccessor::Category category) {
    const auto& owned = UserStatus::Instance()->equipmentList;
    const bool isLeg = category == Equipment_BaseTableAccessor::Category::Leg;
    return calcArmaCore(chara, isLeg ? chara.LegEquip() : chara.ArmEquip(),
                        owned.getDefault(seriesOf(chara), int(category), chara.Id(), true),
                        candidates<Equipment_BaseTableAccessor>(owned, category));
}

CalcArmaList::Result CalcArmaList::calcArmaCore(const Chara& chara, ArmaPtr srcAS, ArmaPtr defAS,
                                                const std::vector<ArmaPtr>& list) {
    // What stays on costs this much once the worn piece is off, so a candidate's cost can be added
    // in its stead. With a total of 50 and a worn piece of 12 it is 38; under a capacity of 60 a
    // piece of 22 just fits and one of 23 is too dear.
    Result result{{}, srcAS, defAS, Gear::totalCostOf(&chara) - Gear::costOf(srcAS.get())};
    // The place is read from the default piece, or from the worn one if there is no default. With
    // neither it can't be told, and the list stays empty whatever candidates came in.
    const ArmaPtr& known = defAS ? defAS : srcAS;
    if (!known) return result;
    const Category slot = CatalogTableAccessor::categoryOf(known->Id());
    const int capacity = Gear::capacityOf(&chara);
    const auto isTooDear = [&](const ArmaPtr& piece) { return Gear::costOf(piece.get()) + result.preCost > capacity; };
    const auto weapons = Singleton<Weapon_BaseTableAccessor>::Instance();
    const auto equipments = Singleton<Equipment_BaseTableAccessor>::Instance();
    const Gear::InUse inUse;

    for (const ArmaPtr& piece : list) {
        const Hash owner(Gear::isWeapon(slot) ? weapons->getActressId(piece->Id())
                                              : equipments->getActressId(piece->Id()));
        // A piece tied to another actress is dropped without a status; one with an empty owner is
        // open to everybody.
        if (owner != Hash() && owner != chara.ActressId()) continue;
        // Cost comes before wearers, so a piece that is too dear can't be chosen even when others
        // wear it too.
        if (isTooDear(piece)) {
            result.list.emplace_back(piece, CatStatus::ArmaCostOver::inst_g);
            continue;
        }
        CatStatus::ArmaAlreadyUsing::Charas others;
        // She herself doesn't count, or the piece she has on would raise the question of taking it
        // from her.
        for (const auto& wearer : inUse.wearersOf(slot, piece->UniqueId()))
            if (wearer->Id() != chara.Id()) others.push_back(wearer);
        result.list.emplace_back(piece, others.empty() ? CatStatus::Valid::inst_g
                                                       : std::make_shared<CatStatus::ArmaAlreadyUsing>(others));
    }
    // The default piece skips the owner and wearer checks; only its cost can rule it out.
    if (defAS)
        result.list.emplace_back(defAS, isTooDear(defAS) ? CatStatus::ArmaCostOver::inst_g : CatStatus::Valid::inst_g);
    return result;
}

}
