/*
 * Carries typed packets between the shared web socket and the room's members. open subscribes to
 * what comes in, and r finds the receiver by type and the sender by user id. Until the room has an
 * own member, the send calls drop what they are given.
 */
#include "net/realtime/rtc/Socket.h"
#include "core/Singleton.h"
#include "net/realtime/ZrqWebSocket3.h"

namespace RTC {

using Facade = Trevok::ZrqWebSocket::ZrqWebSocket3;

std::unique_ptr<Socket> Socket::create(std::shared_ptr<ClientContext> context) {
    auto socket = std::make_unique<Socket>();
    socket->setup(std::move(context));
    return socket;
}

void Socket::open(int port) {
    if (port < 1 || port > 65535 || !context_) return;
    received_.add(Singleton<Facade>::Instance()->OnReceiveAsObservable().subscribe(
        [this](const Facade::ReceiveData& data) { r(data.type, data.data, data.sender); }, [](std::exception_ptr) {}));
}

void Socket::send(const Member* target, int32_t type, base::ByteView bytes) {
    Member* self = context_ ? context_->RoomData().SelfMember() : nullptr;
    if (!self) return;
    if (target) self->send();
    Singleton<Facade>::Instance()->send(target ? target->UserId : "", type, bytes);
}

void Socket::sendReliable(int32_t type, base::Bytes bytes) {
    if (!context_ || !context_->RoomData().SelfMember()) return;
    // Errors end in the empty handler, so the caller doesn't learn of a failed send.
    Singleton<Facade>::Instance()->sendReliable("", type, std::move(bytes)).subscribe({}, [](std::exception_ptr) {});
}

void Socket::r(int32_t type, const base::Bytes& bytes, const std::string& sender) {
    const auto found = receivers_.find(type);
    if (found == receivers_.end() || !context_) return;
    const Receiver receiver = found->second; // it may take its leave
    Member* from = nullptr;
    // Online members other than the sender are marked as having received before the receiver runs.
    // TimeSyncProtocol::hearHost reads its own member's LastRecvTime as the moment of arrival.
    for (Member* member : context_->RoomData().Members())
        if (member->UserId == sender)
            from = member;
        else
            member->receive();
    receiver(from, std::make_shared<base::Bytes>(bytes));
}

}
