#include "user/Party.h"
#include "user/Unit.h"

namespace UserData {

static bool isSlot(int slot) { return slot >= 0 && slot < Party::SLOT_MAX; }

std::shared_ptr<Unit> Party::getPlayerSetting(int slot) const {
    auto unit = players_.find(slot);
    return unit ? *unit : nullptr;
}

bool Party::setPlayerSetting(int slot, std::shared_ptr<Unit> unit) {
    if (!isSlot(slot)) return false;
    players_.set(slot, std::move(unit));
    return true;
}

bool Party::setPlayerSetting(int slot, std::shared_ptr<Chara> chara) {
    if (!isSlot(slot)) return false;
    if (auto unit = getPlayerSetting(slot))
        unit->reset(std::move(chara), false);
    else
        players_.set(slot, std::make_shared<Unit>(std::move(chara), false));
    return true;
}

std::shared_ptr<Party> Party::copy() const {
    auto party = std::make_shared<Party>();
    for (auto& [slot, unit] : players_) party->players_.set(slot, std::make_shared<Unit>(*unit));
    return party;
}

int PlayerParty::getPartyCount(Mode mode) const {
    auto of = parties.find(mode);
    return of ? static_cast<int>(of->size()) : 0;
}

std::shared_ptr<Party> PlayerParty::getParty(Mode mode, int index) const {
    auto of = parties.find(mode);
    auto party = of ? of->find(index) : nullptr;
    return party ? *party : nullptr;
}

void PlayerParty::addParty(Mode mode, int index, std::shared_ptr<Party> party) {
    parties[mode].set(index, std::move(party));
}

}
