/*
 * Builds the entries of catalog lists: items from an id, from a player's record or from given
 * texts, and folders for an actress. The constructors that take an id or a record first delegate
 * to the one for a catalog row, then add what the row can't tell. A missing row leaves the entry
 * marked as unknown, and isAccepted reports that when a list asks.
 */
#include "screens/catalog/ElemInfo.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "screens/catalog/Gear.h"
#include "tables/characters/ActressTableAccessor.h"
#include "user/Chara.h"

namespace Common::CatalogHolder {

using base::Hash;
using UserData::BaseWithLvData;

static const CatalogTableAccessor::Line* rowOf(Hash id) {
    return id == Hash() ? nullptr : CatalogTableAccessor::lineOf(id);
}

ElemInfoBase::ElemInfoBase(const CatalogTableAccessor::Line* line) {
    if (!line) return;
    id = line->id;
    sortPriority = line->sortPriority;
    name = Configs::getMessageStr(line->getName());
    category = line->category;
}

// --- an item

ElemInfo::ElemInfo(const CatalogTableAccessor::Line* line) : ElemInfoBase(line), isKnown_(line) {
    if (!line) return;
    rarity = line->rarity;
}

ElemInfo::ElemInfo(Hash id, int64_t amount, int64_t uniId) : ElemInfo(rowOf(id)) {
    // Set again because a missing row leaves the id at 0, and the warning in isAccepted needs the
    // number.
    this->id = id;
    this->amount = amount;
    uniId_ = uniId;
    // Id 0 has no row on purpose, so it must not be refused as unknown.
    if (id == Hash()) isKnown_ = true;
}

ElemInfo::ElemInfo(std::shared_ptr<BaseWithLvData> data) : ElemInfo(std::move(data), Gear::InUse()) {}

ElemInfo::ElemInfo(std::shared_ptr<BaseWithLvData> owned, const Gear::InUse& inUse) : ElemInfo(rowOf(owned->Id())) {
    // Must come before the move below, which empties `owned`.
    id = owned->Id();
    data = std::move(owned);
    charaData = std::dynamic_pointer_cast<UserData::Chara>(data);
    wepData = std::dynamic_pointer_cast<UserData::Wep>(data);
    equipData = std::dynamic_pointer_cast<UserData::Equip>(data);
    if (charaData) {
        IsInParty = inUse.isInParty(*charaData);
    } else if (wepData || equipData) {
        // UniId() reads wepData and equipData, so both must be set by now. With several wearers
        // the first one counts.
        const auto& wearers = inUse.wearersOf(category, UniId());
        if (!wearers.empty()) EquippedCharaId = wearers.front()->Id();
    } else {
        const BaseWithLvData& other = *data;
        Diagnostics::Error::stop(std::string("invalid type:") + typeid(other).name());
    }
}

bool ElemInfo::isAccepted() const {
    if (!isKnown_) Diagnostics::Error::warn("not in the catalog: " + std::to_string(id.value));
    return isKnown_;
}

// isKnown_ keeps its default of true, so lists accept such an entry even if the catalog lacks its
// id.
ElemInfo::ElemInfo(const Told& told) : desc(told.desc) {
    id = told.id;
    sortPriority = told.sortPriority;
    name = told.name;
    category = told.category;
    amount = told.amount;
}

ElemInfo::~ElemInfo() = default;

// The number comes from the record where there is a weapon or equipment; a character gives -1, as
// its constructor sets no uniId_.
int64_t ElemInfo::UniId() const { return wepData ? wepData->UniqueId() : equipData ? equipData->UniqueId() : uniId_; }

// --- a folder

ElemInfoFld::ElemInfoFld(Hash id, float sortPriority, std::string iconName, std::string name, Category category)
    : spriteName_(std::move(iconName)) {
    this->id = id;
    this->sortPriority = sortPriority;
    this->name = std::move(name);
    this->category = category;
}

std::shared_ptr<ElemInfoFld> ElemInfoFld::createForActress(Hash actressId) {
    // Id 0 stands for no actress, so the tables aren't asked; priority 0 and empty texts are used
    // instead.
    if (actressId == Hash()) return std::make_shared<ElemInfoFld>(actressId, 0.f, "", "", Category::Character);
    const auto table = Singleton<ActressTableAccessor>::Instance();
    return std::make_shared<ElemInfoFld>(actressId, table->getSortPriority(actressId), table->getMiniIcon(actressId),
                                         Configs::getMessageStr(table->getName(actressId)), Category::Character);
}

}
