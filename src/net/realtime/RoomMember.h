#pragma once
#include <string>

namespace Trevok::ZrqWebSocket {

struct RoomMember {
    static constexpr int HOST_SLOT_ID = 1;

    bool IsOwner = false;
    std::string Id; // the user's, as a text
    int Slot = 0;   // 1 to 4; the first is the host's. -1: an empty place
    bool IsValid() const { return Slot > 0; }
    bool operator==(const RoomMember&) const = default;
};

}
