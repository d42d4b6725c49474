#pragma once

namespace Pages::Frame::BattleRoom {

// Leads the room in which players meet before a battle. Nobody has built it yet.
struct BattleRoomController {
    static void reset() {}
};

}
