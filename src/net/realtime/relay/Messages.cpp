/*
 * Gives records their text for logs and finds the record that a payload holds. `ToString` walks a
 * record's `Names` and `fields` side by side, and `Unpack` compares the type in front with each
 * alternative of `AnyRecord`. Both rest on the lists in the header, so neither names a field or
 * record of its own but `CallerId`.
 */
#include "net/realtime/relay/Messages.h"
#include "base/Codec.h"
#include "base/Convert.h"

namespace Vell::Protocol {

static std::string shown(const std::string& text) { return text; }
// Takes `uint8_t` too, so a slot of 3 is shown as "3" and not as a control character.
static std::string shown(std::integral auto number) { return base::toText(int64_t(number)); }
static std::string shown(const base::Bytes& bytes) { return base::toHex(bytes); }
static std::string shown(const std::vector<std::string>& list) {
    std::string text;
    for (const std::string& one : list) text += (text.empty() ? "" : ",") + one;
    return text;
}

template <class R, uint16_t type>
std::string Record<R, type>::ToString() const {
    std::string text;
    std::string_view names = R::Names;
    std::apply(
        [&](const auto&... parts) {
            const auto line = [&](const auto& part) {
                const std::string_view name = names.substr(0, names.find(' '));
                // Cuts off the name and the blank behind it: "Uid RoomId" becomes "RoomId". The
                // last name has no blank, hence the `min`.
                names.remove_prefix(std::min(names.size(), name.size() + 1));
                if (name != "CallerId") text += std::string(name) + ": " + shown(part) + "\n";
            };
            (line(parts), ...);
        },
        R::fields(self()));
    return text;
}

uint16_t Processor::GetType(base::ByteView payload) {
    if (payload.size() < 2) throw std::out_of_range("a record without a type");
    // High byte first: 0x07 0xD1 gives 2001, a `CreateRoom`.
    return uint16_t(payload[0] << 8 | payload[1]);
}

// The pointer is never followed; it only lets the compiler deduce the list of records from
// `AnyRecord`.
template <class... R>
static AnyRecord unpackAs(base::ByteView payload, const std::variant<std::monostate, R...>*) {
    AnyRecord record;
    const uint16_t type = Processor::GetType(payload);
    // `||` stops at the first type that fits. If none does, the record stays `std::monostate`.
    static_cast<void>(((type == R::Type_ && (record = R::unpack(payload), true)) || ...));
    return record;
}

AnyRecord Processor::Unpack(base::ByteView payload) { return unpackAs(payload, static_cast<AnyRecord*>(nullptr)); }

// `ToString` is defined only in this file, so a record needs its line here for others to link
// against it.
template struct Record<RelayPacket, RelayPacket::Type_>;
template struct Record<CreateRoom, CreateRoom::Type_>;
template struct Record<JoinRoom, JoinRoom::Type_>;
template struct Record<LeaveRoom, LeaveRoom::Type_>;
template struct Record<SendChat, SendChat::Type_>;
template struct Record<KickUser, KickUser::Type_>;
template struct Record<SendSymbolchat, SendSymbolchat::Type_>;
template struct Record<RoomPing, RoomPing::Type_>;
template struct Record<PacketDataRes, PacketDataRes::Type_>;
template struct Record<CreateRoomRes, CreateRoomRes::Type_>;
template struct Record<JoinRoomRes, JoinRoomRes::Type_>;
template struct Record<LeaveRoomRes, LeaveRoomRes::Type_>;
template struct Record<SendChatRes, SendChatRes::Type_>;
template struct Record<KickUserRes, KickUserRes::Type_>;
template struct Record<SendSymbolchatRes, SendSymbolchatRes::Type_>;
template struct Record<RoomPingRes, RoomPingRes::Type_>;
template struct Record<PacketData, PacketData::Type_>;
template struct Record<JoinRoomSync, JoinRoomSync::Type_>;
template struct Record<LeaveRoomSync, LeaveRoomSync::Type_>;
template struct Record<ChatSync, ChatSync::Type_>;
template struct Record<SymbolchatSync, SymbolchatSync::Type_>;

}
