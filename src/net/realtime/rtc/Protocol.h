#pragma once
#include "net/realtime/rtc/Socket.h"

namespace Common::Network {

// Small agreements between the members of a room, over a socket of the room layer. On one socket each kind runs once.
class Protocol {
public:
    explicit Protocol(RTC::Socket& socket) : Socket(socket) {}
    virtual ~Protocol() = default;
    Protocol(const Protocol&) = delete;

protected:
    RTC::Room& room() const { return Socket.Context()->RoomData(); }
    RTC::Socket& Socket;
};

}
