/*
 * Joins the grade-up items with the character, weapon and equipment tables that say what each item
 * is for. The constructor builds two indexes: one owns the lines by item id, the other points into
 * it by item type and rarity. Both lookups read these indexes alone, since the four source tables
 * are local to the constructor.
 */
#include "tables/gear/Gradeup_ItemTableAccessor.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/characters/Chara_Gradeup_ItemTableAccessor.h"

using Diagnostics::Error;

Gradeup_ItemTableAccessor::Gradeup_ItemTableAccessor() {
    // The highest rarity comes from the defines table, so that singleton has to be usable before
    // this object is built.
    size_t rarities = Singleton<DefinesTableAccessor>::Instance()->charaArmaMaxRarity;
    MsgPackTable::Gradeup_ItemTableAccessorBase items("gradeup_item", false);
    MsgPackTable::Chara_Gradeup_ItemTableAccessorBase charas("chara_gradeup_item", false);
    MsgPackTable::Weapon_Gradeup_ItemTableAccessorBase weapons("weapon_gradeup_item", false);
    MsgPackTable::Equipment_Gradeup_ItemTableAccessorBase equipments("equipment_gradeup_item", false);

    for (base::Hash id : items.HashKeys()) {
        uint32_t type;
        uint8_t rarity;
        // The order decides for an id found in several tables: characters come before weapons, and
        // weapons before equipment.
        if (charas.containsKeyHash(id)) {
            type = charas.getTargetUnitId(id);
            rarity = charas.getTargetRarity(id);
        } else if (weapons.containsKeyHash(id)) {
            type = weapons.getTargetWeaponId(id);
            rarity = weapons.getTargetRarity(id);
        } else if (equipments.containsKeyHash(id)) {
            type = equipments.getTargetPartsId(id);
            rarity = equipments.getTargetRarity(id);
        } else {
            // An item that none of the three tables names is left out of both indexes, so get
            // reports its id as invalid.
            Error::warn("invalid data:id=" + std::to_string(id.value));
            continue;
        }
        // Elements of an unordered_map keep their address when it rehashes, so pointers to this
        // line stay valid while more items are added. Erasing a line would leave a dangling
        // pointer in itemTypeMap_.
        const Line& line = lines_[id] = {
            id, type, rarity, items.getName(id), items.getDesc(id), items.getShortDesc(id), items.getActressId(id)};
        std::vector<const Line*>& slots = itemTypeMap_[type];
        // The first item of a type creates empty slots; for later ones the size is unchanged and
        // filled slots are kept.
        slots.resize(rarities);
        bool hasSlot = rarity >= 1 && rarity <= rarities;
        // `hasSlot` is tested first, so a rarity of 0 or above the maximum never becomes an index.
        // Such an item can still be found by id, and its type counts as known.
        if (!hasSlot || slots[rarity - 1]) Error::warn("invalid data:id=" + std::to_string(id.value));
        if (hasSlot) slots[rarity - 1] = &line; // of two the later one counts
    }
}

const Gradeup_ItemTableAccessor::Line* Gradeup_ItemTableAccessor::get(base::Hash id) const {
    auto line = lines_.find(id);
    if (line != lines_.end()) return &line->second;
    Error::stop("invalid id:" + std::to_string(id.value));
    return nullptr;
}

const Gradeup_ItemTableAccessor::Line* Gradeup_ItemTableAccessor::getByItemType(uint32_t itemType, int rarity) const {
    auto slots = itemTypeMap_.find(itemType);
    if (slots == itemTypeMap_.end()) {
        Error::stop("invalid itemType:" + std::to_string(itemType));
        return nullptr;
    }
    if (rarity < 1 || rarity > static_cast<int>(slots->second.size())) {
        Error::stop("invalid rarity:" + std::to_string(rarity));
        return nullptr;
    }
    // Rarity 1 is in slot 0. An unfilled slot gives null without a report.
    return slots->second[rarity - 1];
}
