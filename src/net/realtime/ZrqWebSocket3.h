#pragma once
#include <string>

namespace Trevok::ZrqWebSocket {

// The connection to the relay of multiplayer rooms. Nobody opens one yet.
class ZrqWebSocket3 {
public:
    struct Member {
        std::string Id; // the user's, as a text
        int Slot = 0;   // 1 to 4; the first is the host's
        bool IsOwner = false;
        bool IsValid() const { return Slot > 0; }
    };

    bool IsConnected() const { return false; }
    bool IsInRoom() const { return false; }
    void Dispose() {}
};

}
