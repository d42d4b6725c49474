/*
 * Adds the skills of a character and her gear to a list, as entries that the list draws. Active
 * skills come from the arm and leg pieces. For passive ones, addPassiveSkills first gathers an
 * Owner for the character and for each piece, then counts what is opened or inserted, and only
 * then adds entries. The count has to come first: it decides whether there is a block at all, and
 * running it down shows which entry closes the frame.
 */
#include "screens/catalog/detail/PassiveBlock.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "screens/catalog/Gear.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "user/Chara.h"

namespace Common::DetailWin {

using base::Hash;
using ScrollHolder::Type;
using UserData::Arma;

MasterSkills masterSkillsOf(const ParameterTable::IArray<std::string>& keys,
                            const ParameterTable::IArray<uint16_t>& openLevels) {
    MasterSkills skills;
    // Keys and levels are paired by position. A skill without a level gets 0, which no owner's
    // level is below, so it never counts as locked.
    for (int i = 0; keys && i < keys.Count(); i++)
        skills.push_back({StrId::cnv(keys[i]), openLevels && i < openLevels.Count() ? openLevels[i] : 0});
    return skills;
}

MasterSkills masterSkillsOf(const Arma& piece) {
    const auto of = [&](const auto& table) {
        return masterSkillsOf(table->getPassiveSkills(piece.Id()), table->getPassiveSkillsOpenLevel(piece.Id()));
    };
    // The two tables are separate types, hence the generic lambda. Whatever isn't a weapon is
    // looked up among the equipment.
    return dynamic_cast<const UserData::Wep*>(&piece) ? of(Singleton<Weapon_BaseTableAccessor>::Instance())
                                                      : of(Singleton<Equipment_BaseTableAccessor>::Instance());
}

// A piece of another category has no header, and its skills are then listed without one.
static std::optional<Type> headerOf(const Arma& piece) {
    switch (CatalogTableAccessor::categoryOf(piece.Id())) {
    case Gear::Category::WeaponL: return Type::LongWeaponMiniSkillHeader;
    case Gear::Category::WeaponS: return Type::ShortWeaponMiniSkillHeader;
    case Gear::Category::EquipA: return Type::ArmEquipMiniSkillHeader;
    case Gear::Category::EquipL: return Type::LegEquipMiniSkillHeader;
    default: return {};
    }
}

void addActiveSkills(ScrollHolder::ScrollHolder& list, const std::shared_ptr<UserData::Chara>& chara) {
    const std::array<Gear::ArmaPtr, 2> pieces{chara->ArmEquip(), chara->LegEquip()};
    for (const Gear::ArmaPtr& piece : pieces) {
        if (!piece) continue;
        if (const auto header = headerOf(*piece)) list.add({.type = *header});
        list.add({.type = Type::ActiveSkill, .isLast = piece == pieces.back(), .data = piece, .subData = chara});
    }
}

namespace {

// Empty places hold id 0. They must go before the count in addPassiveSkills, or they would be
// taken for entries.
std::vector<Hash> withoutNone(std::span<const Hash> ids) {
    std::vector<Hash> some;
    std::ranges::copy_if(ids, std::back_inserter(some), [](Hash id) { return id != Hash(); });
    return some;
}

// What one owner of skills has: herself, or one of her pieces.
struct Owner {
    const Arma* piece = nullptr; // none: the character
    int level = 0;
    std::vector<Hash> opened, cards;
    MasterSkills masters;

    MasterSkills locked() const {
        MasterSkills still;
        // A skill opens on reaching its level: at level 10 one with openLv 10 is open, and one
        // with openLv 11 is still locked.
        std::ranges::copy_if(masters, std::back_inserter(still),
                             [this](const MasterSkill& each) { return each.id != Hash() && level < each.openLv; });
        return still;
    }
    bool hasAnything() const {
        // Skills that can be had count as well, so an owner with nothing opened yet still gets her
        // locked ones listed.
        const bool canHave = std::ranges::any_of(masters, [](const MasterSkill& each) { return each.id != Hash(); });
        return canHave || !opened.empty() || !cards.empty();
    }
};

}

void addPassiveSkills(ScrollHolder::ScrollHolder& list, const UserData::Chara& chara, const MasterSkills& masters) {
    // The character stands first, so her skills come before those of her gear.
    std::vector<Owner> owners{{nullptr, chara.LvData().Lv(), withoutNone(chara.LvData().PsvSkills()), {}, masters}};
    for (const Gear::ArmaPtr& piece : Gear::allPieces(chara)) {
        if (!piece) continue;
        std::vector<Hash> cards;
        for (int slot = 0; slot < piece->MemocaSlotNum(); slot++) cards.push_back(piece->getMemoca(slot));
        owners.push_back({piece.get(), piece->LvData().Lv(), withoutNone(piece->LvData().PsvSkills()),
                          withoutNone(cards), masterSkillsOf(*piece)});
    }
    size_t left = 0; // opened skills and cards that are still to come
    // Locked skills aren't counted. With two opened skills and one card, left starts at 3 and
    // reaches 0 at the card, which becomes the last entry.
    for (const Owner& owner : owners) left += owner.opened.size() + owner.cards.size();
    if (left == 0) return;

    list.add({.type = Type::Blank, .isLast = true});
    bool hasHeading = false;
    for (const Owner& owner : owners) {
        if (!owner.hasAnything()) continue;
        // The heading and the top of the frame are added once, before the first owner who has
        // something to list.
        if (!std::exchange(hasHeading, true)) {
            list.add({.type = Type::PassiveLabel});
            list.add({.type = Type::Blank, .isLast = true});
            list.add({.type = Type::SkillTopFrame});
        }
        const std::optional<Type> header = owner.piece ? headerOf(*owner.piece) : std::nullopt;
        const MasterSkills locked = owner.locked();
        for (size_t i = 0; i < owner.opened.size(); i++) {
            if (i == 0 && header) list.add({.type = *header});
            left--;
            // Locked skills of the same owner follow the opened ones, so while there are some, the
            // end mark is left to them.
            list.add({.type = Type::PassiveSkill, .isLast = left == 0 && locked.empty(), .uid = owner.opened[i]});
        }
        // True for the owner whose opened skills used up the count. Without the second condition,
        // a later owner with nothing but locked skills would set the end mark a second time.
        const bool endsHere = left == 0 && !owner.opened.empty();
        for (size_t i = 0; i < locked.size(); i++)
            list.add({.type = Type::LockPassiveSkill,
                      .isLast = endsHere && i + 1 == locked.size(),
                      .skillOpenLv = locked[i].openLv});
        for (size_t i = 0; i < owner.cards.size(); i++) {
            // An owner with opened skills already has the header from the loop above, so it is
            // added here only when there were none.
            if (i == 0 && owner.opened.empty() && header) list.add({.type = *header});
            left--;
            list.add({.type = Type::CustomInfoMini, .isLast = left == 0, .uid = owner.cards[i]});
        }
    }
    list.add({.type = Type::Blank, .isLast = true});
}

}
