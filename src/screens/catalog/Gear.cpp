/*
 * Reads and changes what a character wears, adds up its cost, reports it to the server and finds
 * out who uses which piece. The functions for single slots and for all four share the order of
 * `Slots`, which callers with arrays depend on. Changing a piece and reporting it are separate
 * steps: wear() and wearAll() touch the character alone, and sendModified() then sends her state
 * as it is at that moment. InUse reads the player's records once and doesn't follow later changes.
 */
#include "screens/catalog/Gear.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/Unit.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Common::Gear {

using UserData::Chara;
using UserData::Equip;
using UserData::Wep;

ArmaPtr pieceIn(const Chara& chara, Category slot) {
    switch (slot) {
    case Category::WeaponL: return chara.WepLong();
    case Category::WeaponS: return chara.WepShort();
    case Category::EquipA: return chara.ArmEquip();
    case Category::EquipL: return chara.LegEquip();
    default: return nullptr;
    }
}

// A piece of the wrong kind becomes null in the cast, so a weapon given for an equipment slot has
// the same effect as null, which takes the piece off. A category that isn't a slot changes
// nothing.
void wear(Chara& chara, Category slot, const ArmaPtr& piece, bool showSeriesChangedSB) {
    auto weapon = std::dynamic_pointer_cast<Wep>(piece);
    auto equip = std::dynamic_pointer_cast<Equip>(piece);
    switch (slot) {
    case Category::WeaponL: return chara.setWepLong(weapon, showSeriesChangedSB);
    case Category::WeaponS: return chara.setWepShort(weapon, showSeriesChangedSB);
    case Category::EquipA: return chara.setArmEquip(equip, showSeriesChangedSB);
    case Category::EquipL: return chara.setLegEquip(equip, showSeriesChangedSB);
    default: return;
    }
}

// Sets the four in one call, so the character never passes through a mixture of old and new as
// with four calls of wear().
void wearAll(Chara& chara, const std::array<ArmaPtr, 4>& pieces, bool showSeriesChangedSB) {
    chara.setArma(std::dynamic_pointer_cast<Wep>(pieces[0]), std::dynamic_pointer_cast<Wep>(pieces[1]),
                  std::dynamic_pointer_cast<Equip>(pieces[2]), std::dynamic_pointer_cast<Equip>(pieces[3]),
                  showSeriesChangedSB);
}

std::array<ArmaPtr, 4> allPieces(const Chara& chara) {
    return {chara.WepLong(), chara.WepShort(), chara.ArmEquip(), chara.LegEquip()};
}

// A piece without level data counts as 0, since its cost is read from there.
int costOf(const UserData::Arma* piece) { return piece && piece->HasLvData() ? piece->LvData().Cost() : 0; }

int totalCostOf(const Chara* chara) {
    int total = 0;
    if (chara)
        for (const ArmaPtr& piece : allPieces(*chara)) total += costOf(piece.get());
    return total;
}

// The limit for totalCostOf(). Without level data it is 0, and then no piece that costs anything
// fits.
int capacityOf(const Chara* chara) { return chara && chara->HasLvData() ? chara->LvData().Cost() : 0; }

// What the catalog doesn't know is taken off: it must not keep the rest from being told.
static std::string keyOf(base::Hash id) {
    return Singleton<CatalogTableAccessor>::Instance()->TableHashMap::getKeyFromHash(id).value_or("");
}

// The lesson in dressing ends with this, and the next one can begin with a gift.
static void takeGift(const WebApi::Decoder::Api::Unit::Modify& answer) {
    // Kept in a variable so that what `inventory` points to is there until the update is done.
    const auto result = answer.Result();
    if (const base::Value* inventory = result.find("inventory"))
        UserStatus::Instance()->updateUserParams(WebApi::Decoder::CommonInventoryType(*inventory), {}, {});
}

// Sends the whole outfit with costume, accessories and skill, whatever has changed. Pieces go by
// their unique number, as a player can have several of a kind; the rest goes by the key of its
// table.
void sendModified(const Chara& chara) {
    std::vector<base::Value> accessories;
    for (const base::Hash id : chara.AcsSlots()) accessories.push_back(keyOf(id));
    // 0 tells the server that the slot is empty.
    const auto numberOf = [](const auto& piece) { return piece ? int64_t(piece->UniqueId()) : int64_t(0); };
    const std::string skill =
        Singleton<SkillactiveTableAccessor>::Instance()->getKeyFromHash(chara.SpSklId()).value_or("");
    WebApi::Caller::api_unit_modify({{"unit_id", keyOf(chara.Id())},
                                     {"combat_weapon_number", numberOf(chara.WepShort())},
                                     {"shooting_weapon_number", numberOf(chara.WepLong())},
                                     {"arm_number", numberOf(chara.ArmEquip())},
                                     {"leg_number", numberOf(chara.LegEquip())},
                                     {"costume_id", keyOf(chara.CostumeId())},
                                     {"accessory_ids", accessories},
                                     {"sp_skill_id", skill}},
                                    takeGift);
}

// Goes through the characters once, so that each later question is a lookup and not another pass
// over them.
InUse::InUse() {
    const auto status = UserStatus::Instance();
    for (const auto& [id, chara] : status->characterList)
        for (const Category slot : Slots)
            if (const ArmaPtr piece = pieceIn(*chara, slot); piece && piece->UniqueId() != 0)
                wearers_[{slot, piece->UniqueId()}].push_back(chara);
    const auto* parties = status->partySetting.parties.find(UserData::PlayerParty::Mode::Normal);
    // Without normal parties inParty_ stays empty, and nobody counts as being in one.
    if (!parties) return;
    for (const auto& [number, party] : *parties)
        for (const auto& [slot, unit] : party->Units())
            if (unit && unit->Character()) inParty_.insert(unit->Character().get());
}

const std::vector<CharaPtr>& InUse::wearersOf(Category slot, int64_t uniqueId) const {
    // Something to refer to when nobody wears the piece. Otherwise the reference points into this
    // object and is good for as long as it lives.
    static const std::vector<CharaPtr> nobody;
    const auto found = wearers_.find({slot, uniqueId});
    return found == wearers_.end() ? nobody : found->second;
}

// Compares addresses and not ids: it has to be the very object that the party holds, a copy isn't
// found.
bool InUse::isInParty(const Chara& chara) const { return inParty_.contains(&chara); }

}
