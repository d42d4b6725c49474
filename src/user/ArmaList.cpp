/*
 * Keeps owned pieces by their unique number and default pieces by their catalog id, and counts
 * owned pieces by exchange group. Server records come in through addAll, which builds the pieces
 * in one block and hands each to add. Default pieces come from the tables when clear runs, so
 * getDefault finds none before that. The template code is shared; WepList and EquipList supply
 * only their table and the meaning of the two categories.
 */
#include "user/ArmaList.h"
#include "base/LargePages.h"
#include "base/Value.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "net/webapi/records/CommonUnit.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"

namespace UserData {

static std::string keyOf(base::Hash charaId) { return Singleton<Chara_BaseTableAccessor>::Instance()->getId(charaId); }

template <class T>
void ArmaList<T>::clear() {
    uniqueDic_.clear();
    defaultDic_.clear();
    // Virtual, so clear has to be called on a finished list and not from a constructor of this
    // base.
    addAllDefault();
}

template <class T>
void ArmaList<T>::add(std::shared_ptr<T> piece) {
    // Number and group are read first because the piece is moved away below. The pointer must not
    // be null.
    int64_t uniqueId = piece->UniqueId();
    base::Hash group = piece->ExgLmtGrpId();
    if (uniqueId == 0) return Diagnostics::Error::warn("");
    // Thrown before the group is counted, so a refused duplicate leaves the count alone.
    if (!uniqueDic_.add(uniqueId, std::move(piece))) throw base::DuplicateKey("two pieces have one number");
    if (group.value) ++exgLmtGrpCnt_[group];
}

// A player can own twenty thousand. They lie side by side in one block, which lives as long as any of them.
template <class T>
template <class Data>
void ArmaList<T>::addAll(const WebApi::Records<Data>& pieces) {
    auto block = std::make_shared<std::vector<T>>();
    // Room for all of them at once is essential: the shared pointers below point into the vector,
    // and a reallocation would leave them dangling.
    block->reserve(pieces.size());
    base::useLargePages(block->data(), pieces.size() * sizeof(T));
    uniqueDic_.reserve(uniqueDic_.size() + pieces.size());
    for (Data data : pieces) {
        // Built in place first, as the number is known only then. A piece without one is popped
        // before any pointer to it exists, and its room serves the next.
        block->emplace_back(data);
        if (block->back().UniqueId() != 0)
            add(std::shared_ptr<T>(block, &block->back()));
        else
            block->pop_back();
    }
}

template <class T>
void ArmaList<T>::remove(int64_t uniqueId) {
    if (uniqueId == 0) return Diagnostics::Error::warn("");
    // The group is read before the erase, which may let go of the last pointer to the piece.
    if (base::Hash group = uniqueDic_.at(uniqueId)->ExgLmtGrpId(); group.value) --exgLmtGrpCnt_[group];
    uniqueDic_.erase(uniqueId);
}

template <class T>
std::shared_ptr<T> ArmaList<T>::getUnique(int64_t uniqueId, bool withError) const {
    if (auto found = uniqueDic_.find(uniqueId)) return *found;
    if (withError) Diagnostics::Error::stop(std::to_string(uniqueId) + " is not fonded in ArmamentSettingList");
    return nullptr;
}

template <class T>
std::shared_ptr<T> ArmaList<T>::getUnique(int64_t uniqueId, int, base::Hash charaId, bool withError) const {
    // Number 0 means that nothing is chosen, so it gives null without an error even if withError
    // is set.
    if (uniqueId == 0) return nullptr;
    // Asks without errors so that the message below can also name the character.
    std::shared_ptr<T> piece = getUnique(uniqueId, false);
    if (!piece && withError) {
        Diagnostics::Error::stop(std::to_string(uniqueId) +
                                 " is not fonded in ArmamentSettingList /CharaBaseId = " + keyOf(charaId));
    }
    return piece;
}

template <class T>
std::shared_ptr<T> ArmaList<T>::getDefault(Series series, int category, base::Hash charaId, bool withError) const {
    const char* seriesName = series == Series::Witch ? "Witch" : "Mirel";
    // Checked up front, since defaultOf takes every category but DEFAULT0 for the second one. This
    // error is raised even without withError.
    if (category != DEFAULT0 && category != DEFAULT1) {
        Diagnostics::Error::stop(
            "this category is not founded in ArmamentSettingList / category: " + std::to_string(category) +
            " / charaBaseId: " + std::to_string(charaId.value) + " / series: " + seriesName);
        return nullptr;
    }
    // The way leads from the character to her default id, from there with the series to a pack,
    // and from the pack with the category to the id of a piece. A gap at the pack or at the piece
    // ends in null.
    base::Hash defaultId = Singleton<Chara_BaseTableAccessor>::Instance()->getArmaDefaultId(charaId);
    const Armament_DefaultTableAccessor::Pack* pack =
        Singleton<Armament_DefaultTableAccessor>::Instance()->get(defaultId, series);
    const std::shared_ptr<T>* found = pack ? defaultDic_.find(defaultOf(*pack, category)) : nullptr;
    if (!found && withError) {
        Diagnostics::Error::stop(std::string("default of ") + seriesName +
                                 " is not fonded in ArmamentSettingList /CharaBaseId = " + keyOf(charaId));
    }
    return found ? *found : nullptr;
}

template <class T>
int ArmaList<T>::getExgLmtGrpCnt(base::Hash groupId) const {
    // Looks without inserting, so asking for a group that was never counted gives 0 and adds no
    // entry.
    const int* count = exgLmtGrpCnt_.find(groupId);
    return count ? *count : 0;
}

template <class T>
void ArmaList<T>::addDefault(std::shared_ptr<T> piece) {
    // Taken out beforehand, because the order in which arguments are evaluated is not fixed and
    // the move could come first. The key is the id, as default pieces all have number 0.
    base::Hash id = piece->Id();
    defaultDic_.add(id, std::move(piece));
}

// The templates are defined in this source file, so other files can link only what is instantiated
// here. addAll is a template of its own and needs its own line for each record type.
template class ArmaList<Wep>;
template class ArmaList<Equip>;
template void ArmaList<Wep>::addAll(const WebApi::Records<WebApi::Decoder::CommonWeaponV2Type>&);
template void ArmaList<Equip>::addAll(const WebApi::Records<WebApi::Decoder::CommonEquipmentV2Type>&);

void WepList::addAllDefault() {
    auto table = Singleton<Weapon_BaseTableAccessor>::Instance();
    for (base::Hash id : table->HashKeys()) {
        // Level 1, no grade-ups or experience, no skills, quality 0, no memoca slots. The number 0
        // marks it as not owned.
        if (table->getIsDefault(id)) addDefault(std::make_shared<Wep>(id, 1, 0, 0, IdList(), 0, IdList(), 0, false));
    }
}

base::Hash WepList::defaultOf(const Armament_DefaultTableAccessor::Pack& pack, int category) const {
    return category == DEFAULT0 ? pack.wepShort : pack.wepLong;
}

void EquipList::addAllDefault() {
    auto table = Singleton<Equipment_BaseTableAccessor>::Instance();
    for (base::Hash id : table->HashKeys()) {
        if (table->getIsDefault(id)) addDefault(std::make_shared<Equip>(id, 1, 0, 0, IdList(), 0, IdList(), 0, false));
    }
}

base::Hash EquipList::defaultOf(const Armament_DefaultTableAccessor::Pack& pack, int category) const {
    // Arms for DEFAULT0, legs otherwise; getDefault has already turned other categories away.
    return category == DEFAULT0 ? pack.armEquip : pack.legEquip;
}

}
