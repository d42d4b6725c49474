#pragma once
#include "engine/Math.h"
#include "net/realtime/ObjId.h"
#include <array>
#include <tuple>

namespace Common::Network {

// Where a player's character is and what she is doing.
struct TransformSceneObjectPacket {
    ObjId uid;
    float time = 0; // the sender's play time
    engine::Vector3 pos;
    engine::Quaternion rot;
    bool isAlive = true;
    float hitPoint = 10;
    std::string lockTargetId; // "": none
    float moveForce = 0;
    engine::Vector3 moveDir;
    bool isDash = false, isStep = false;
    uint8_t chargeState = 0;

    static auto fields(auto& p) {
        return std::tie(p.uid, p.time, p.pos, p.rot, p.isAlive, p.hitPoint, p.lockTargetId, p.moveForce, p.moveDir,
                        p.isDash, p.isStep, p.chargeState);
    }
};

struct UnitStatusPacket {
    ObjId uid;
    float timer = 0;
    std::array<int32_t, 4> arg{};

    static auto fields(auto& p) { return std::tie(p.uid, p.timer, p.arg); }
};

struct AddSceneObjectPacket {
    ObjId uid;
    std::string param; // the unit's code
    engine::Vector3 pos;
    engine::Quaternion rot;

    static auto fields(auto& p) { return std::tie(p.uid, p.param, p.pos, p.rot); }
};

struct DeleteSceneObjectPacket {
    ObjId uid;
    int32_t param = 0; // of an enemy: why it ends

    static auto fields(auto& p) { return std::tie(p.uid, p.param); }
};

}
