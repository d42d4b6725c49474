#pragma once

namespace Trevok::ZrqWebSocket {

// The connection to the relay of multiplayer rooms. Nobody opens one yet.
class ZrqWebSocket3 {
public:
    bool IsConnected() const { return false; }
    void Dispose() {}
};

}
