#pragma once
#include "tables/items/CatalogTableAccessor.h"
#include <array>
#include <map>
#include <memory>
#include <unordered_set>
#include <vector>

namespace UserData {
class Arma;
class Chara;
}

// The four pieces that a character wears.
namespace Common::Gear {

using Category = CatalogTableAccessor::Category;
using CharaPtr = std::shared_ptr<UserData::Chara>;
using ArmaPtr = std::shared_ptr<UserData::Arma>;

inline constexpr std::array<Category, 4> Slots{Category::WeaponL, Category::WeaponS, Category::EquipA,
                                               Category::EquipL};

constexpr bool isWeapon(Category category) { return category == Category::WeaponL || category == Category::WeaponS; }
constexpr bool isEquip(Category category) { return category == Category::EquipA || category == Category::EquipL; }

ArmaPtr pieceIn(const UserData::Chara& chara, Category slot); // null: none
void wear(UserData::Chara& chara, Category slot, const ArmaPtr& piece, bool showSeriesChangedSB);
void wearAll(UserData::Chara& chara, const std::array<ArmaPtr, 4>& pieces, bool showSeriesChangedSB); // as in `Slots`
std::array<ArmaPtr, 4> allPieces(const UserData::Chara& chara);
int costOf(const UserData::Arma* piece);       // 0 for none
int totalCostOf(const UserData::Chara* chara); // of her pieces
int capacityOf(const UserData::Chara* chara);

// Tells the server what she wears. It isn't waited for: the player's own records have changed already.
void sendModified(const UserData::Chara& chara);

// Who wears what and who stands in a party, as it is now. One for each filling of a list: a player can own thousands.
class InUse {
public:
    InUse();
    const std::vector<CharaPtr>& wearersOf(Category slot, int64_t uniqueId) const; // in the player's order
    bool isInParty(const UserData::Chara& chara) const;                            // a normal one

private:
    std::map<std::pair<Category, int64_t>, std::vector<CharaPtr>> wearers_;
    std::unordered_set<const UserData::Chara*> inParty_;
};

}
