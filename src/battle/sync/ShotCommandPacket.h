#pragma once
#include "engine/Math.h"
#include "net/realtime/ObjId.h"
#include <tuple>

namespace Common::Network {

// What a character has just done: a shot, a stroke, a skill.
struct ShotCommandPacket {
    static constexpr uint8_t TYPE_SHOT = 0, TYPE_ATTACK = 1, TYPE_SKILL = 2, TYPE_SP_DERIVED = 3, TYPE_SP_BRANCH = 4;

    ObjId uid;
    uint8_t type = TYPE_SHOT;
    uint8_t cmd = 1; // the shot, stroke, skill button, derived skill or branch
    engine::Vector3 dir;
    uint32_t seed = 0; // of its random numbers
    uint16_t flag = 0; // of a stroke

    static auto fields(auto& p) { return std::tie(p.uid, p.type, p.cmd, p.dir, p.seed, p.flag); }
};

}
