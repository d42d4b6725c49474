// Whether a list shows an entry.
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "screens/catalog/CatalogSortSetting.h"
#include "screens/catalog/ElemInfo.h"
#include "screens/catalog/EvolRecipes.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"
#include <algorithm>

namespace Common::SortFilterWin {

using CatalogHolder::ElemInfo;
using Category = CatalogTableAccessor::Category;
using Helper::CalcCharacterParameter;

static constexpr int FirstElement = 4; // where Common::Attribute::Second begins

static bool isWeapon(Category category) { return category == Category::WeaponS || category == Category::WeaponL; }
static bool isEquip(Category category) { return category == Category::EquipA || category == Category::EquipL; }

// A category's place in its enumeration, or -1 for one of another kind.
static int placeOf(CategoryParam param, CategoryParam first, CategoryParam last) {
    // Counts from first, so the result is right only while the enumerators between first and last
    // stand together in order.
    return param < first || param > last ? -1 : int(param) - int(first);
}

// --- buttons that hide what they stand for

static bool isOfRarity(uint8_t rarity, CategoryParam param) {
    // Rare1 has place 0 and stands for rarity 1, Rare4 has place 3 and stands for rarity 4. A
    // button of another kind warns and matches nothing.
    const int place = placeOf(param, CategoryParam::Rare1, CategoryParam::Rare4);
    if (place < 0) Diagnostics::Error::warn("レアフィルター種類おかしい");
    return place >= 0 && rarity == place + 1;
}

static bool isOfMeans(const ElemInfo& elem, CategoryParam param) {
    const int place = placeOf(param, CategoryParam::Quest, CategoryParam::Mission);
    if (place < 0) Diagnostics::Error::warn("称号フィルター種類おかしい");
    // Relies on TitleMean listing its values from Quest on in the same order as the buttons.
    return place >= 0 &&
           uint8_t(Singleton<Title_BaseTableAccessor>::Instance()->getMeans(elem.id)) == int(TitleMean::Quest) + place;
}

// Entries that are neither characters, weapons nor equipment match no button here, so an AttrType
// setting hides them.
static bool isOfElement(const ElemInfo& elem, Category category, CategoryParam param) {
    const bool isKnown = category == Category::Character || isWeapon(category) || isEquip(category);
    if (!isKnown) return false;
    const int place = placeOf(param, CategoryParam::AtrNothing, CategoryParam::AtrTheory);
    if (place < 0) {
        Diagnostics::Error::warn("属性フィルター種類おかしい");
        return false;
    }
    // The first button means no element; the others count on from FirstElement, so place 3 gives 4
    // + 3 = 7.
    const int element = place == 0 ? int(Attribute::Nothing) : FirstElement + place;
    if (category == Category::Character)
        return Singleton<Chara_BaseTableAccessor>::Instance()->getGoodAttr(elem.id) == element;
    if (isEquip(category))
        return Singleton<Equipment_BaseTableAccessor>::Instance()->getAttribute2nd(elem.id) == element;
    if (!elem.wepData) return false;
    const bool isShort = category == Category::WeaponS;
    // A weapon's element is worked out as if it were the only thing worn, in its own hand.
    const CalcCharacterParameter alone(nullptr, nullptr, nullptr, isShort ? elem.wepData : nullptr,
                                       isShort ? nullptr : elem.wepData);
    const auto strongest = isShort ? alone.Attr().infoS : alone.Attr().infoL;
    // The weapon's index counts without FirstElement, so it is added before comparing: index 3
    // matches element 7 at place 3. A strongest value of 0 matches no button, not even the first.
    return strongest.value > 0 && strongest.index + (place == 0 ? 0 : FirstElement) == element;
}

// --- and those that ask for something

static bool fits(const ElemInfo& elem, Category category, const CategorySetting::Param& offered) {
    const bool isArmament = isWeapon(category) || isEquip(category);
    // Takes whatever is no weapon for equipment, so isArmament has to be checked before it is
    // called.
    const auto isOfFirstSeries = [&] {
        return (isWeapon(category) ? Singleton<Weapon_BaseTableAccessor>::Instance()->getArmaSeriesId(elem.id)
                                   : Singleton<Equipment_BaseTableAccessor>::Instance()->getArmaSeriesId(elem.id)) ==
               FilterSetting::mirelGear_g;
    };
    switch (offered.param) {
    case CategoryParam::Fav:
        // Selected, it keeps only pieces that have the player's data and aren't marked as
        // favourites.
        return !offered.isSelected || (isWeapon(category) && elem.wepData && !elem.wepData->IsFav()) ||
               (isEquip(category) && elem.equipData && !elem.equipData->IsFav());
    case CategoryParam::Evol:
        return !offered.isSelected || (isArmament && Singleton<EvolRecipes>::Instance()->isThere(elem.id));
    case CategoryParam::MirelGear: return !offered.isSelected || !isArmament || !isOfFirstSeries();
    case CategoryParam::OtherGear: return !offered.isSelected || !isArmament || isOfFirstSeries();
    // An unknown button here warns and hides nothing, while in the other categories it matches
    // nothing.
    default: Diagnostics::Error::warn("otherフィルター種類おかしい"); return true;
    }
}

static bool passes(const ElemInfo& elem, const CatalogTableAccessor::Line& line, const CategorySetting& setting) {
    using Param = CategorySetting::Param;
    if (setting.Category == TypeCategory::Other) {
        // Without its first button the whole category hides everything.
        return std::ranges::any_of(setting.categoryParams,
                                   [](const Param& p) { return p.isOffered && p.param == CategoryParam::Fav; }) &&
               std::ranges::all_of(setting.categoryParams,
                                   [&](const Param& p) { return !p.isOffered || fits(elem, line.category, p); });
    }
    // Selected means hidden here: an entry passes if some offered button that is not selected
    // stands for it. With only Rare3 selected, an entry of rarity 3 is held against 1, 2 and 4 and
    // drops out; with all selected nothing passes.
    return std::ranges::any_of(setting.categoryParams, [&](const Param& p) {
        if (!p.isOffered || p.isSelected) return false;
        switch (setting.Category) {
        case TypeCategory::Rarity: return isOfRarity(line.rarity, p.param);
        case TypeCategory::AttrType: return isOfElement(elem, line.category, p.param);
        case TypeCategory::Title: return isOfMeans(elem, p.param);
        default: return false;
        }
    });
}

// Every category has to let the entry through, and with no categories all known entries pass. One
// without a catalog line is hidden before passes would read its category and rarity.
bool FilterSetting::filterCore(const ElemInfo& elem) const {
    if (!elem.IsKnown()) return false;
    const auto* line = CatalogTableAccessor::lineOf(elem.id);
    return line && std::ranges::all_of(categorySetting,
                                       [&](const CategorySetting& setting) { return passes(elem, *line, setting); });
}

}
