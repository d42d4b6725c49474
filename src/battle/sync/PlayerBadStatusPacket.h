#pragma once
#include "engine/Math.h"
#include "net/realtime/ObjId.h"
#include <tuple>

namespace Common::Network {

// A bad status that a hit put on a character.
struct PlayerBadStatusPacket {
    ObjId uid;
    std::string statusId;
    float blowForce = 0, blowTime = 0;
    engine::Vector3 blowVector;

    static auto fields(auto& p) { return std::tie(p.uid, p.statusId, p.blowForce, p.blowTime, p.blowVector); }
};

}
