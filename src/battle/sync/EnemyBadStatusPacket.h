#pragma once
#include "net/realtime/ObjId.h"
#include <tuple>

namespace Common::Network {

struct EnemyBadStatusPacket {
    base::Hash sheetId; // row of the table of bad status
    ObjId target;

    static auto fields(auto& p) { return std::tie(p.sheetId, p.target); }
};

}
