#pragma once
#include "base/Value.h"
#include <memory>
#include <string>

namespace server {

// The relay of multiplayer rooms: players connect to it, meet in rooms and send each other packets, by TCP and by
// datagrams. src/net/realtime/relay/ is the other end. It has a thread of its own.
//
// Tests let it go wrong, each until "relay clear":
//     relay loses 20      percent of the datagrams; also doubles 20, mixes 20
//     relay without udp   no datagram arrives
//     relay silent        it takes connections, and answers nothing
//     relay offline       it tells everybody that it is about to close
class Relay {
public:
    static Relay& Instance() { return *instance_g; }

    Relay();
    ~Relay();
    // TCP and UDP. The port is the wanted one where it is free; gives the one that it got.
    int open(int port);
    void close();

    base::Value login(int64_t user); // a new session, with its keys. Her older one ends
    void setFault(const std::string& words);

private:
    struct State;
    std::unique_ptr<State> state_;
    static inline Relay* instance_g = nullptr;
};

}
