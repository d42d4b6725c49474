/*
 * Keeps the placed decoys under small numeric ids and mirrors them from the host of an online
 * battle to the other machines. addDecoy draws an id, files the decoy under it and under its
 * owner's instance id, and hands it to UnitManager as a target; removeDecoy takes it out of all
 * three. The packets carry this id and the receiver looks its own decoy up by it, so the machines
 * have to number their decoys alike.
 */
#include "battle/units/DecoyManager.h"
#include "battle/Battle.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/sync/DecoyCommandPacket.h"
#include "battle/sync/Synchronizer2.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"

using Common::Network::DecoyCommandPacket;

static UnitType sideOf(const UnitBase& owner) { return owner.isEnemyActress() ? UnitType::Enemy : UnitType::Player; }

// Ids run from slot * 10 + 1 to slot * 10 + 9: slot 2 gives 21 to 29, then 21 again. The seed
// moves on past taken ids too, so a freed id is not handed out again at once.
int DecoyManager::emitDecoyId(UnitBase* owner) {
    if (!owner) return 0;
    constexpr int ids = 9; // of a slot; they travel as bytes
    const int slot = owner->objId.PlayerSlot();
    if (!decoySeedList_.contains(slot)) decoySeedList_.add(slot, {owner->instanceId(), 0});
    int& seed = decoySeedList_.at(slot).seed;
    for (int i = 0; i < ids; i++) {
        const int id = uint8_t(slot * 10 + seed + 1);
        seed = (seed + 1) % ids;
        if (!decoyList_.contains(id)) return id;
    }
    return 0;
}

// The tens are the slot, 23 / 10 = 2. A slot that has not drawn an id yet gives 0.
int DecoyManager::getDecoyOwnerHash(int decoyId) const {
    const DecoySeed* seed = decoySeedList_.find(decoyId / 10);
    return seed ? seed->hash : 0;
}

int DecoyManager::addDecoy(UnitBase* owner, TargetBase* target) {
    if (!owner || !owner->isActress() || !target) return 0;
    std::vector<int>& ids = decoyOwnerInfo_[owner->instanceId()];
    // Tested before an id is drawn, so a refusal here leaves the seed where it was.
    if (ids.size() >= UsableDecoyCount) return 0;
    const int id = emitDecoyId(owner);
    if (id == 0) return 0;
    ids.push_back(id);
    decoyList_.set(id, target);
    target->setDecoyId(id);
    if (auto* units = UnitManager::Instance()) units->addTargetBase(sideOf(*owner), target);
    return id;
}

void DecoyManager::removeDecoy(UnitBase* owner, int decoyId, TargetBase* target) {
    std::vector<int>* ids = owner ? decoyOwnerInfo_.find(owner->instanceId()) : nullptr;
    if (!ids) return;
    std::erase(*ids, decoyId);
    decoyList_.erase(decoyId);
    if (auto* units = UnitManager::Instance()) units->removeTargetBase(sideOf(*owner), target);
}

TargetBase* DecoyManager::findDecoy(UnitBase* owner) const {
    const std::vector<int>* ids = owner ? decoyOwnerInfo_.find(owner->instanceId()) : nullptr;
    // addDecoy appends, so the front is the oldest.
    return ids && !ids->empty() ? getDecoy(ids->front()) : nullptr;
}

TargetBase* DecoyManager::getDecoy(int decoyId) const {
    const engine::Ref<TargetBase>* decoy = decoyList_.find(decoyId);
    return decoy ? decoy->get() : nullptr;
}

void DecoyManager::dumpDecoyTargets(std::vector<engine::Ref<TargetBase>>& outList) const {
    for (const auto& [id, decoy] : decoyList_)
        if (decoy) outList.push_back(decoy);
}

// --- the same decoys for everybody

static FunnelCtrl* funnelOf(const TargetBase* decoy) {
    UnitBase* unit = decoy ? decoy->getUnitBase() : nullptr;
    return unit ? unit->FunnelCtrl() : nullptr;
}

void DecoyManager::sendDecoyPacket() {
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->IsOnlineMode() || !battle->IsHost() || !Common::AppTime::Instance()->IsSendTime()) return;
    std::vector<DecoyCommandPacket> packets;
    // Decoys without a funnel are left out here, and the receiver passes over them as well.
    for (const auto& [id, decoy] : decoyList_)
        if (FunnelCtrl* funnel = funnelOf(decoy))
            packets.push_back({uint8_t(id), uint8_t(funnel->getState()), funnel->getSyncVector()});
    Synchronizer2::Instance()->addPacketList(packets);
}

void DecoyManager::receiveDecoyPacket(std::span<const DecoyCommandPacket> packets) {
    const Battle* battle = Battle::Instance();
    if (!battle || !battle->IsOnlineMode() || battle->IsHost()) return;
    for (const DecoyCommandPacket& packet : packets)
        if (FunnelCtrl* funnel = funnelOf(getDecoy(packet.decoyId)))
            funnel->setSyncParams(FunnelState(packet.status), packet.position);
    std::vector<engine::Ref<TargetBase>> gone; // ending one takes it off the list
    // A decoy's end arrives as its id missing from the packets, so an empty span ends all that
    // have a funnel.
    for (const auto& [id, decoy] : decoyList_)
        if (std::ranges::find(packets, id, &DecoyCommandPacket::decoyId) == packets.end()) gone.push_back(decoy);
    for (const auto& decoy : gone)
        if (FunnelCtrl* funnel = funnelOf(decoy)) funnel->syncExit();
}
