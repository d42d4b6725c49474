/*
 * Changes the player's parties in memory and decides when the server is told. open() records who
 * is in each party; every setter first calls setLastMode(), which sends the party edited before if
 * the new one is another. refresh() sends the party edited last, and close() does that and drops
 * the record. A party is sent through partyModify() only if it differs from the record, so without
 * open() nothing goes out that way.
 */
#include "screens/party/PartyEditManager.h"
#include "core/Diagnostics.h"
#include "net/webapi/caller/Unit.h"
#include "net/webapi/records/Unit.h"
#include "screens/home/scene/HomeStageManager.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/covers/LoadingMark.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::PartyTop {

using base::Hash;
using base::Value;
using UserData::Party;

// A missing unit and a unit without a character both give the zero hash, so the comparisons below
// treat them alike as an empty slot.
static Hash idIn(const PartyEditManager::UnitPtr& unit) {
    return unit && unit->Character() ? unit->Character()->Id() : Hash();
}

// --- who was there before

void PartyEditManager::PrePartySetting::updatePrePartySetting(const UserData::PlayerParty& setting) {
    clear();
    for (const auto& [mode, parties] : setting.parties)
        for (const auto& [index, party] : parties) {
            // If an empty party had no entry, getId() would return null and isChange() would miss
            // the first member who joins it.
            Slots& slots = playerSetting_[mode][index]; // also for a party without any
            for (const auto& [slot, unit] : party->Units()) slots.set(slot, idIn(unit));
        }
}

const PartyEditManager::PrePartySetting::Slots* PartyEditManager::PrePartySetting::getId(Mode type, int index) const {
    const auto* parties = playerSetting_.find(type);
    return parties ? parties->find(index) : nullptr;
}

// Compares the number of taken slots first, then who stands in each. Taking someone out shows in
// the count: from A, B to A it is 2 against 1. Swapping A and B leaves the count at 2, but slot 0
// now holds B where A was recorded. A party without a record counts as unchanged.
bool PartyEditManager::PrePartySetting::isChange(Mode type, int index, const UserData::PlayerParty& setting) const {
    const Slots* before = getId(type, index);
    const auto party = setting.getParty(type, index);
    if (!before || !party) return false;
    const auto isTaken = [](const auto& slot) { return slot.second != Hash(); };
    const auto isTakenNow = [](const auto& slot) { return idIn(slot.second) != Hash(); };
    if (std::ranges::count_if(*before, isTaken) != std::ranges::count_if(party->Units(), isTakenNow)) return true;
    return std::ranges::any_of(party->Units(), [&](const auto& slot) {
        const Hash* id = before->find(slot.first);
        return id && isTakenNow(slot) && idIn(slot.second) != *id;
    });
}

// --- when the server hears of it

void PartyEditManager::open() { prePartySetting_.updatePrePartySetting(PartySetting()); }

void PartyEditManager::close() {
    const auto home = Scenario::Home::HomeStageManager::InstanceOrNull();
    if (home && home->HomePlayer()) home->HomePlayer()->resetNodeCache();
    // The record must still be there for this comparison, so it is cleared afterwards.
    refresh();
    prePartySetting_.clear();
}

void PartyEditManager::refresh() {
    if (lastModInfo_) partyModify(lastModInfo_->partyType, lastModInfo_->partyIdx);
    lastModInfo_.reset();
}

// Call it before changing a party, not after. Further changes to the same party are gathered;
// moving on to another one sends the first.
void PartyEditManager::setLastMode(Mode partyType, int partyIdx) {
    const ModInfo info{partyType, partyIdx};
    if (lastModInfo_ == info) return;
    refresh();
    lastModInfo_ = info;
}

void PartyEditManager::partyModify(Mode partyType, int partyIdx) {
    if (!prePartySetting_.isChange(partyType, partyIdx, PartySetting())) return;
    partyModifyApi(partyType, partyIdx);
    // This renews the record of all parties, not just the one sent. A change to another party that
    // is still waiting would be taken for the old state, which is why setLastMode() sends one
    // party before the next is touched.
    prePartySetting_.updatePrePartySetting(PartySetting());
}

void PartyEditManager::partyModifyApi(Mode partyType, int partyIdx) {
    static constexpr const char* names[] = {"normal", "multi", "favorite", "rental"};
    // The mode serves as index into names, so a value outside this range would read past the list.
    // The list has to keep the order of Mode.
    if (partyType < Mode::Normal || partyType > Mode::Rental)
        return Diagnostics::Error::stop("invalid party mode : " + std::to_string(int(partyType)));
    const auto party = getParty(partyType, partyIdx);
    if (!party) return;
    std::vector<Value::Entry> slots;
    for (const auto& [slot, unit] : party->Units()) {
        const Hash id = idIn(unit);
        const std::string name =
            id == Hash() ? "none" : Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(id);
        slots.push_back({Hash{uint32_t(slot)}, Value::map({{"unit_id", name}})});
    }
    WebApi::Caller::api_party_modify(
        {{"party_type", names[int(partyType)]}, {"party_number", partyIdx}, {"slots", Value::map(slots)}})
        .subscribe(Common::connecting([](const auto& answer) {
            UserStatus::Instance()->updateUserParams(answer.Result().Inventory(), {}, {}); // what a lesson brings
        }));
}

// --- who is in a party

std::shared_ptr<Party> PartyEditManager::getParty(Mode partyType, int partyIdx) const {
    return PartySetting().getParty(partyType, partyIdx);
}

PartyEditManager::UnitPtr PartyEditManager::getPartySlot(Mode partyType, int partyIdx, int slotIdx) const {
    const auto party = getParty(partyType, partyIdx);
    return party ? party->getPlayerSetting(slotIdx) : nullptr;
}

void PartyEditManager::setPartySlot(Mode partyType, int partyIdx, int slotIdx, UnitPtr setting) {
    setLastMode(partyType, partyIdx);
    if (const auto party = getParty(partyType, partyIdx)) party->setPlayerSetting(slotIdx, std::move(setting));
}

// Fills the party from the front. If slot 0 is taken and slots 1 and 2 hold units without a
// character, a choice for slot 2 lands in slot 1. For id 0 the slot is emptied first and then
// closed by setEmptyPlayerSetting().
void PartyEditManager::setSlotCharacter(Mode partyType, int partyIdx, int slotIdx, Hash charaId) {
    setLastMode(partyType, partyIdx);
    const auto party = getParty(partyType, partyType == Mode::Normal ? partyIdx : 0);
    if (!party) return;
    const auto* owned = UserStatus::Instance()->characterList.find(charaId);
    const std::shared_ptr<UserData::Chara> chara = owned ? *owned : nullptr;
    int to = 0; // the first empty slot, if one comes before
    for (; to < slotIdx; ++to) {
        const UnitPtr unit = party->getPlayerSetting(to);
        if (unit && !unit->Character()) break;
    }
    party->setPlayerSetting(to, chara);
    if (charaId == Hash()) setEmptyPlayerSetting(partyType, partyIdx, slotIdx);
}

// Closes the gap at slotIdx, which must be empty already; if someone stands there, nothing moves.
// With A, empty, C, D and slotIdx 1, C moves to slot 1, then D to slot 2, and slot 3 ends up
// empty. It stops at the first empty slot behind the gap.
void PartyEditManager::setEmptyPlayerSetting(Mode partyType, int partyIdx, int slotIdx) {
    setLastMode(partyType, partyIdx);
    const auto party = getParty(partyType, partyIdx);
    if (!party) return;
    for (int next = slotIdx + 1; next < Party::FREE_SLOT_NUM; ++next) {
        const UnitPtr here = party->getPlayerSetting(next - 1), there = party->getPlayerSetting(next);
        if ((here && here->Character()) || !there || !there->Character()) return;
        party->setPlayerSetting(next - 1, std::make_shared<UserData::Unit>(there->Character(), false));
        party->setPlayerSetting(next, std::shared_ptr<UserData::Chara>());
    }
}

int PartyEditManager::getOverlapPartySlot(Mode partyType, int partyIdx, int slotIdx, Hash actressId) const {
    const auto party = getParty(partyType, partyIdx);
    if (!party) return EMPTY_INDEX;
    // Goes by actress and not by card, so two different cards of one actress count as an overlap.
    // The slot itself is left out, which lets a card be replaced by another of the same actress.
    for (const auto& [slot, unit] : party->Units())
        if (slot != slotIdx && unit && unit->Character() && unit->Character()->ActressId() == actressId) return slot;
    return EMPTY_INDEX;
}

}
