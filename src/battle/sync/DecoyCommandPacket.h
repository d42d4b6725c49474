/*
 * Holds a decoy's id, status and position; fields() ties them in that fixed order.
 */
#pragma once
#include "engine/Math.h"
#include <cstdint>
#include <tuple>

namespace Common::Network {

struct DecoyCommandPacket {
    uint8_t decoyId = 0, status = 0;
    engine::Vector3 position{1, 1, 1};

    static auto fields(auto& p) { return std::tie(p.decoyId, p.status, p.position); }
};

}
