/*
 * Remembers for each character what she wore last in each series, and puts it on again when a
 * change of one piece moves her to the other series. The numbers of the pieces are kept in the
 * preferences; the constructor stores the current outfit and reads the others, so an object has to
 * be made before the change it is for.
 */
#include "screens/catalog/Outfits.h"
#include "app/Configs.h"
#include "engine/files/Preferences.h"
#include "user/Chara.h"
#include "user/UserStatus.h"
#include <sstream>

namespace Common::Gear {

using Series = Armament_SeriesTableAccessor::Series;
using UserData::Chara;

// The user is part of the key, so that two accounts on one device don't mix.
static std::string keyOf(const Chara& chara, Series series) {
    return "WORN_" + std::to_string(Configs::UserId()) + "_" + std::to_string(chara.Id().value) + "_" +
           std::to_string(int(series));
}

void Outfits::keep(const Chara& chara) {
    std::string numbers;
    // Four numbers in the order of `Slots`, 0 for an empty one, as in "12 0 7 31 "; kept() reads
    // them back by position.
    for (const ArmaPtr& piece : allPieces(chara)) numbers += std::to_string(piece ? piece->UniqueId() : 0) + " ";
    const std::string key = keyOf(chara, chara.ArmaSeries());
    // Saves only what differs, as each new object comes through here.
    if (engine::Preferences::getText(key) == numbers) return;
    engine::Preferences::setText(key, numbers);
    engine::Preferences::save();
}

// Without what she no longer has, and what somebody else wears by now.
static std::array<ArmaPtr, 4> kept(const Chara& chara, Series series, const InUse& inUse) {
    std::array<ArmaPtr, 4> pieces;
    std::istringstream numbers(engine::Preferences::getText(keyOf(chara, series)));
    const auto status = UserStatus::Instance();
    for (size_t i = 0; i < pieces.size(); i++) {
        // Stays 0 if nothing has been stored.
        int64_t number = 0;
        numbers >> number;
        if (!inUse.wearersOf(Slots[i], number).empty()) continue;
        if (isWeapon(Slots[i]))
            pieces[i] = status->weaponList.getUnique(number, false);
        else
            pieces[i] = status->equipmentList.getUnique(number, false);
    }
    return pieces;
}

Outfits::Outfits(const Chara& chara) {
    keep(chara);
    // Built once for both series, because it goes through all characters.
    const InUse inUse;
    for (const Series series : {Series::Mirel, Series::Witch})
        if (series != chara.ArmaSeries()) worn_[series] = kept(chara, series, inUse);
}

void Outfits::put(Chara& chara, Category slot, const ArmaPtr& piece) {
    const Series before = chara.ArmaSeries();
    // Noted before wear(), which can change the series; afterwards the old outfit would be
    // incomplete.
    worn_[before] = allPieces(chara);
    wear(chara, slot, piece, true);
    // The slot just filled is left out, or the remembered piece would replace the one chosen.
    if (chara.ArmaSeries() != before) wearKnown(chara, slot);
}

void Outfits::wearKnown(Chara& chara, std::optional<Category> except) {
    // Looked up once before the loop, so it stays the same outfit whatever is put on meanwhile.
    const auto& known = worn_[chara.ArmaSeries()];
    for (size_t i = 0; i < known.size(); i++) {
        if (Slots[i] == except || !known[i]) continue;
        // The cost is added up anew for each slot, as the pieces before have changed it. With a
        // capacity of 100, a total of 90 and 20 in this slot the others cost 70: a piece of 25
        // fits, one of 35 is left out and the slot stays as it is.
        const int others = totalCostOf(&chara) - costOf(pieceIn(chara, Slots[i]).get());
        if (others + costOf(known[i].get()) <= capacityOf(&chara)) wear(chara, Slots[i], known[i], false);
    }
}

// The server takes the piece off by itself, and nothing else.
void Outfits::takeOff(Chara& chara, Category slot, bool showSeriesChangedSB) {
    // Has to come before wear(), while the outfit is still complete.
    Outfits outfits(chara);
    const Series before = chara.ArmaSeries();
    wear(chara, slot, nullptr, showSeriesChangedSB);
    if (chara.ArmaSeries() == before) return;
    outfits.wearKnown(chara);
    // Needed here because the remembered pieces were put on just in the player's own records.
    sendModified(chara);
}

}
