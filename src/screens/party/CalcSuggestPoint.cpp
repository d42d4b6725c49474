/*
 * Scores the player's gear for one character and picks the best piece for a slot. `find` filters
 * the owned weapons or equipment down to what she may use, builds a CalcSuggestPoint for each
 * remaining piece and keeps the one that compCore puts first. The points come from level, quality
 * and how well the piece suits her, with weights read from the Defines table. Both the filter and
 * the scoring look up wearers in the same InUse object.
 */
#include "screens/party/CalcSuggestPoint.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Equipment_SkillsTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/Attack_AttributeTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <cmath>

namespace Pages::Frame::PartyTop::PartyHolder {

using base::Hash;
using Common::Attribute;
using Common::Gear::isWeapon;
using Category = Common::Gear::Category;
using Weapons = Singleton<Weapon_BaseTableAccessor>;
using Equipments = Singleton<Equipment_BaseTableAccessor>;
using Charas = Singleton<Chara_BaseTableAccessor>;
using Defines = Singleton<DefinesTableAccessor>;

static Hash ownerOf(Category slot, Hash id) {
    return isWeapon(slot) ? Weapons::Instance()->getActressId(id) : Equipments::Instance()->getActressId(id);
}

// What her equipment protects her from; `Nothing` where it doesn't.
static int elementOfEquipment(Hash id) {
    constexpr int ResistAttackAttribute = 1201;
    const auto lists = Equipments::Instance()->getPassiveSkills(id);
    // A piece without passive skills leaves `skills` empty as well, so the one test below covers
    // both cases.
    const auto skills =
        lists.Count() == 0 ? nullptr : Singleton<Equipment_SkillsTableAccessor>::Instance()->getCatalogIds(lists[0]);
    if (skills.Count() == 0) return Attribute::Nothing;
    const auto table = Singleton<SkilldetailTableAccessor>::Instance();
    // Only the first skill of the first list is searched, and its first matching detail decides.
    for (const Hash detail : Singleton<SkillpassiveTableAccessor>::Instance()->getDetailList(skills[0]))
        if (table->getType(detail) == ResistAttackAttribute)
            return Singleton<Attack_AttributeTableAccessor>::Instance()->getArrayIndex(table->getValueStr(detail));
    return Attribute::Nothing;
}

// Elements that belong together count more; normal ones, and those that nobody knows, never do.
static int weightOf(int goodAttr, int element) {
    const auto defines = Defines::Instance();
    constexpr std::pair<int, int> pairs[] = {{Attribute::Thunder, Attribute::Gravity},
                                             {Attribute::Fire, Attribute::Ice},
                                             {Attribute::Collapse, Attribute::Theory}};
    // A pair counts in both directions: Fire for a character good with Ice scores the same as Ice
    // for one good with Fire.
    for (const auto& [a, b] : pairs)
        if ((goodAttr == a && element == b) || (goodAttr == b && element == a))
            return defines->suggestReverseEquipmentAttr;
    // Normal on both sides fails `element > Attribute::Normal`, so it gets the weight for other
    // elements although the two are equal.
    const bool isSame = goodAttr == element && element > Attribute::Normal && element <= Attribute::Theory;
    return isSame ? defines->suggestSameEquipmentAttr : defines->suggestOtherEquipmentAttr;
}

// Empty slots and cards without a catalog line add nothing: rarities 3 and 4 beside an empty slot
// make 7.
static int rarityOfCards(const UserData::Arma& piece) {
    int sum = 0;
    for (int slot = 0; slot < piece.MemocaSlotNum(); ++slot)
        if (const Hash card = piece.getMemoca(slot); card != Hash())
            if (const auto* line = CatalogTableAccessor::lineOf(card)) sum += line->rarity;
    return sum;
}

// `arma` is moved away first, so the other initialisers read from `piece`. That works because
// members are initialised in the order of their declaration, and `piece` is declared before the
// rest; keep it first in the struct.
CalcSuggestPoint::CalcSuggestPoint(ArmaPtr arma, Category slot, const UserData::Chara& chara,
                                   const Common::Gear::InUse& inUse)
    : piece(std::move(arma)),
      uid(piece->UniqueId()),
      kitRarity(rarityOfCards(*piece)),
      actressId(ownerOf(slot, piece->Id())) {
    const auto defines = Defines::Instance();
    const auto charas = Charas::Instance();
    const Hash id = piece->Id();
    if (const auto* line = CatalogTableAccessor::lineOf(id)) rarity = line->rarity;
    // With several wearers only the first is kept. `cid` stays 0 when nobody wears it, which
    // compCore reads as free.
    if (const auto& wearers = inUse.wearersOf(slot, uid); !wearers.empty()) cid = wearers.front()->Id();

    const int goodAttr = charas->getGoodAttr(chara.Id());
    float own = float(piece->LvData().Lv());
    if (isWeapon(slot)) {
        const int goodType =
            slot == Category::WeaponL ? charas->getGoodLWeapon(chara.Id()) : charas->getGoodSWeapon(chara.Id());
        // A good type of 0 never earns the bonus, even for a weapon whose type is 0 too.
        if (goodType != 0 && goodType == Weapons::Instance()->getType(id)) own += float(defines->suggestGoodWeaponGear);
        if (goodAttr == Weapons::Instance()->getAttribute2nd(id)) own += float(defines->suggestGoodWeaponAttr);
    } else {
        own += float(weightOf(goodAttr, elementOfEquipment(id)));
    }
    // Her own piece has its whole sum multiplied, not just its level. With level 40, a bonus of
    // 10, quality 5 at a ratio of 2 and a private ratio of 1.5, that is floor(1.5 * (40 + 10 +
    // 10)) = 90.
    const float factor = actressId == chara.ActressId() ? defines->suggestPrivateRatio : 1;
    pts = base::toInteger<int>(
        std::floor(factor * (own + defines->suggestQualityRatio * float(piece->LvData().Quality()))));
}

int CalcSuggestPoint::compCore(const CalcSuggestPoint& x, const CalcSuggestPoint& y) {
    const bool isWornX = x.cid != Hash(), isWornY = y.cid != Hash();
    // The first difference that isn't 0 decides. Points and both rarities are `y` minus `x`, so
    // the higher value wins; the last two are turned round, so a free piece beats a worn one and
    // the lower uid comes first. If all else is equal and only `x` is worn, 1 - 0 = 1 makes `y`
    // the better one.
    for (const int c : {y.pts - x.pts, base::lowBits<int>(y.actressId.value - x.actressId.value), y.rarity - x.rarity,
                        y.kitRarity - x.kitRarity, int(isWornX) - int(isWornY), base::lowBits<int>(x.uid - y.uid)})
        if (c != 0) return c;
    return 0;
}

CalcSuggestPoint::ArmaPtr CalcSuggestPoint::find(const UserData::Chara& chara, const Wish& wish) {
    const Hash series = Charas::Instance()->getArmaSeriesId(chara.Id());
    const Common::Gear::InUse inUse;
    const auto best = [&](const auto& list, const auto& table) -> ArmaPtr {
        const int category = wish.slot == Category::WeaponL || wish.slot == Category::EquipL ? 1 : 0;
        const auto pieces = list.findAll([&](const auto& owned) {
            const auto& [number, piece] = owned;
            const Hash id = piece->Id();
            // Must come first: the lines below read the table's entry for this id, and the
            // constructor reads the level data.
            if (!table->containsKeyHash(id) || !piece->HasLvData()) return false;
            const Hash owner = table->getActressId(id);
            return int(table->get(id)->category) == category && table->getArmaSeriesId(id) == series &&
                   (owner == Hash() || owner == chara.ActressId()) && table->getCost(id) <= wish.maxCost &&
                   std::ranges::find(wish.except, piece) == wish.except.end() &&
                   (wish.takesWorn || inUse.wearersOf(wish.slot, number).empty());
        });
        std::optional<CalcSuggestPoint> first;
        // Only a strictly better piece replaces the current one, so the result doesn't change on a
        // tie.
        for (const auto& piece : pieces)
            if (CalcSuggestPoint point(piece, wish.slot, chara, inUse); !first || compCore(point, *first) < 0)
                first = std::move(point);
        return first ? first->piece : nullptr;
    };
    const auto status = UserStatus::Instance();
    return isWeapon(wish.slot) ? best(status->weaponList, Weapons::Instance())
                               : best(status->equipmentList, Equipments::Instance());
}

}
