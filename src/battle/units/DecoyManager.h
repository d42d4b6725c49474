#pragma once
#include "base/OrderedMap.h"
#include "engine/Ref.h"
#include <span>
#include <vector>

class TargetBase;
class UnitBase;
namespace Common::Network {
struct DecoyCommandPacket;
}

// Decoys that player-side units place for enemies to aim at.
class DecoyManager {
public:
    static constexpr int UsableDecoyCount = 3; // of one owner at a time

    int addDecoy(UnitBase* owner, TargetBase* target); // its id; 0: refused
    void removeDecoy(UnitBase* owner, int decoyId, TargetBase* target);
    TargetBase* findDecoy(UnitBase* owner) const; // the oldest one
    TargetBase* getDecoy(int decoyId) const;
    void dumpDecoyTargets(std::vector<engine::Ref<TargetBase>>& outList) const;
    int emitDecoyId(UnitBase* owner); // the slot's next free one; 0: none is
    int getDecoyOwnerHash(int decoyId) const;

    void sendDecoyPacket(); // by the host
    void receiveDecoyPacket(std::span<const Common::Network::DecoyCommandPacket> packets);

private:
    struct DecoySeed {
        int hash = 0, seed = 0;
    };
    base::OrderedMap<int, DecoySeed> decoySeedList_;
    base::OrderedMap<int, engine::Ref<TargetBase>> decoyList_;
    base::OrderedMap<int, std::vector<int>> decoyOwnerInfo_;
};
