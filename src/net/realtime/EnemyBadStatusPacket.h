#pragma once
#include "net/realtime/ObjId.h"

namespace Common::Network {

struct EnemyBadStatusPacket {
    base::Hash sheetId; // row of the table of bad status
    ObjId target;
};

}
