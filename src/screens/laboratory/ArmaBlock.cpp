/*
 * Fills a scrolling list with the player's weapons or equipment for the tab its Owner reports,
 * filtered and sorted by settings saved per place. refill asks collect for the entries, and
 * collect has the Owner prepare each piece and decide whether it is listed before the saved filter
 * and order apply. Taps go back to the Owner through the callback given in setup. setup has to run
 * before the list is filled or its settings are read, as even their names come from the Owner.
 */
#include "screens/laboratory/ArmaBlock.h"
#include "core/Diagnostics.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/ScrollHolder_Old.h"
#include "user/Arma.h"
#include "user/UserStatus.h"

namespace Pages::Frame::ArmamentTop::SubPages::ArmamentList {

COMPONENT(ArmaBlock)

using Common::SortFilterWin::SaveData;
namespace Gear = Common::Gear;

std::shared_ptr<UserData::Arma> ElemInfo::Piece() const { return std::dynamic_pointer_cast<UserData::Arma>(data); }

// Ids are compared within one kind: weapon 7 and equipment 7 are different pieces, while two
// entries made for weapon 7 match.
bool ElemInfo::isSame(const ElemInfo& other) const {
    return Gear::isWeapon(category) == Gear::isWeapon(other.category) && UniId() == other.UniId();
}

void ArmaBlock::fields(engine::Fields& f) {
    f("catHolder_", catHolder_);
    f("nothing_", nothing_);
}

void ArmaBlock::setup(Common::PageLayout::BaseHolders::TexManager* texManager, Owner& owner) {
    owner_ = &owner;
    catHolder_->setup(texManager,
                      [this](const auto& info) { owner_->onTapped(std::static_pointer_cast<ElemInfo>(info)); });
}

// --- what is kept

std::unique_ptr<SaveData> ArmaBlock::settingsOf(Category place) const {
    const bool isWeapon = Gear::isWeapon(place);
    // A place has two spellings. For WeaponL, "LabSale" becomes "LabSaleLWeapon" as the save name,
    // and "SORT_LAB_SALE_" becomes "SORT_LAB_SALE_LWEAPON" as the id.
    const char* name = place == Category::WeaponL   ? "LWeapon"
                       : place == Category::WeaponS ? "SWeapon"
                       : place == Category::EquipA  ? "EquipA"
                                                    : "EquipL";
    const std::string id = owner_->sortId() + (place == Category::WeaponL   ? "LWEAPON"
                                               : place == Category::WeaponS ? "SWEAPON"
                                               : place == Category::EquipA  ? "EQUIPA"
                                                                            : "EQUIPL");
    // Without this stop, a place that is neither weapon nor equipment would get EquipL's settings,
    // the last choice in both chains above.
    if (!isWeapon && !Gear::isEquip(place)) Diagnostics::Error::stop("タブおかしい");
    return std::make_unique<SaveData>(owner_->saveName() + name, sortList_.createFilterSetting(id),
                                      sortList_.createSortSetting(id));
}

std::unique_ptr<SaveData> ArmaBlock::getActiveSortSetting() const { return settingsOf(owner_->CurTab()); }

std::string ArmaBlock::getOrderLabel() const {
    return sortList_.getOrderLabel(getActiveSortSetting()->sortSetting->currentOrder);
}

void ArmaBlock::resetFilterSetting() {
    for (const Category place : Gear::Slots) {
        const auto saved = settingsOf(place);
        if (saved->filterSetting) saved->filterSetting->resetSelection();
        saved->save();
    }
}

// --- the list

void ArmaBlock::show(bool isImmediate, bool fadeDirSign, bool isFiltered) {
    refill(isFiltered);
    // refill keeps the old position, so the jump to the top has to come after it.
    catHolder_->resetViewPos(0);
    showCore(isImmediate, fadeDirSign, 0);
}

std::vector<ElemPtr> ArmaBlock::collect(Category place, bool isFiltered) const {
    const auto status = UserStatus::Instance();
    const auto saved = settingsOf(place);
    const Gear::InUse inUse;
    std::vector<std::shared_ptr<Common::CatalogHolder::ElemInfo>> shown;
    const auto add = [&](const auto& owned) {
        for (const auto& piece : owned.findAll(
                 [&](const auto& each) { return CatalogTableAccessor::categoryOf(each.second->Id()) == place; })) {
            const auto elem = std::make_shared<ElemInfo>(piece, inUse);
            // prepare sets the entry's flags first, so that isListed and the filter can already
            // look at them.
            owner_->prepare(*elem);
            if (!owner_->isListed(*elem)) continue;
            if (!isFiltered || !saved->filterSetting || saved->filterSetting->filterCore(*elem)) shown.push_back(elem);
        }
    };
    if (Gear::isWeapon(place))
        add(status->weaponList);
    else
        add(status->equipmentList);
    sortList_.sort(shown, *saved->sortSetting);
    std::vector<ElemPtr> pieces;
    // Each entry was made as an ElemInfo above, so the static cast back from the base type holds.
    for (const auto& each : shown) pieces.push_back(std::static_pointer_cast<ElemInfo>(each));
    return pieces;
}

void ArmaBlock::refill(bool isFiltered) {
    const std::vector<ElemPtr> shown = collect(owner_->CurTab(), isFiltered);
    // Read before removeAll empties the list; a list that was empty starts from 0.
    const float viewPos = GetItemNum() ? catHolder_->ViewPos() : 0;
    catHolder_->removeAll();
    catHolder_->pushAll({shown.begin(), shown.end()});
    catHolder_->resetViewPos(viewPos);
    nothing_->setActive(shown.empty());
}

// Runs prepare again on the entries already in the list, so marks change without collecting or
// sorting anew. Which pieces are listed stays as it was.
void ArmaBlock::refreshMarks() {
    for (auto* each = catHolder_->firstElemData(); each; each = each->NextElem())
        owner_->prepare(static_cast<ElemInfo&>(*catHolder_->infoOf(each)));
}

int ArmaBlock::GetItemNum() const { return catHolder_->ElemNum(); }

}
