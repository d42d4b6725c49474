#pragma once
#include "battle/sync/EnemyPackets.h"
#include "engine/Component.h"

class UnitBase;

// On a small enemy: the host tells the others where it is and whom it has in sight, and they tell of their hits.
class SynchronizedZako : public engine::Component {
public:
    ObjId uid;

    void setup(const ObjId& objId, UnitBase* unitBase);
    void updateStatus();

    void eachUpdate() override;

private:
    engine::Ref<UnitBase> unitBase_;
    bool isSetup_ = false;
    std::optional<std::string> targetId_; // that the others know
    Common::Network::EnemyStatusPacket enemyStatus_;
};
