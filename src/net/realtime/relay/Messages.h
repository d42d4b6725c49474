/*
 * Each record lists its fields once, and its base `Record` makes packing, unpacking and text from
 * that list. `Pack` puts the type in front and the fields behind it; on the way back `Processor`
 * reads the type and picks the record from `AnyRecord`. The order in `fields` is the order on the
 * wire, so changing it changes the format, and `Names` has to follow it word for word. A new
 * record also goes into `AnyRecord` and among the instantiations in Messages.cpp.
 */
#pragma once
#include "net/realtime/relay/Fields.h"
#include <variant>

// The records of rooms: what a client asks (2000 on), what the relay answers (3000 on), and what it tells the members
// of a room (4000 on).
namespace Vell::Protocol {

// `R` is the struct that derives from it, which `self` relies on for its cast: a record must name
// itself here. `Pack` and `GetByteLength` aren't the `pack` and `Size` that `PacksItself` looks
// for, so Fields.h goes by `fields` and leaves the type to this struct.
template <class R, uint16_t type>
struct Record {
    static constexpr uint16_t Type_ = type; // comes first in each

    // The 2 is for the type. A `LeaveRoomSync` with "ab" and "xyz" takes 2 + 4 + 5 = 11.
    int GetByteLength() const { return 2 + RTC::Protocol::sizeOf(self()); }
    base::Bytes Pack() const {
        RTC::Protocol::Packer packer(GetByteLength());
        packer.write(Type_);
        RTC::Protocol::write(packer, self());
        return std::move(*packer.Buffer());
    }
    // Of any payload with these fields, whatever type it names. One that is cut off throws std::out_of_range.
    static R unpack(base::ByteView payload) {
        // The packer gets a copy of its own, so the payload may go once this returns.
        RTC::Protocol::Packer packer(std::make_shared<base::Bytes>(payload.begin(), payload.end()));
        packer.read_ushort();
        R record;
        // Bytes behind the last field are left unread and raise no error.
        RTC::Protocol::read(packer, record);
        return record;
    }
    std::string ToString() const; // for logs: a field a line

private:
    const R& self() const { return static_cast<const R&>(*this); }
};

// What relays a packet to one member, or to all others.
struct RelayPacket : Record<RelayPacket, 2000> {
    // Bytes 2 and 3 of every request and answer; the records from 4000 on have none. `ToString`
    // leaves it out.
    uint16_t CallerId = 0;
    std::string Uid, RoomKey;
    // A field like the others, of four bytes; not to be confused with `Type_`, the two bytes in
    // front that tell which record it is.
    uint32_t Type = 0;
    std::string TargetUid;
    // Its count has 16 bits, so `Pack` throws std::length_error above 65535 bytes.
    base::Bytes Data;
    static constexpr const char* Names = "CallerId Uid RoomKey Type TargetUid Data";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomKey, r.Type, r.TargetUid, r.Data); }
};
struct CreateRoom : Record<CreateRoom, 2001> {
    uint16_t CallerId = 0;
    std::string Uid, RoomId;
    // One byte, so 255 is the most it can ask for.
    uint8_t MaxMembers = 0;
    static constexpr const char* Names = "CallerId Uid RoomId MaxMembers";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomId, r.MaxMembers); }
};
struct JoinRoom : Record<JoinRoom, 2002> {
    uint16_t CallerId = 0;
    std::string Uid;
    // Travels between the two strings, so its place depends on the first: with "ab" as `Uid` it is
    // byte 2 + 2 + 4 = 8. In `JoinRoomRes` it comes behind the key instead.
    uint8_t SlotNumber = 0;
    std::string RoomId;
    static constexpr const char* Names = "CallerId Uid SlotNumber RoomId";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.SlotNumber, r.RoomId); }
};
// Laid out just like `JoinRoom`; only the type tells them apart, and `unpack` of either would take
// the other's bytes.
struct LeaveRoom : Record<LeaveRoom, 2003> {
    uint16_t CallerId = 0;
    std::string Uid;
    uint8_t SlotNumber = 0;
    std::string RoomId;
    static constexpr const char* Names = "CallerId Uid SlotNumber RoomId";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.SlotNumber, r.RoomId); }
};
struct SendChat : Record<SendChat, 2004> {
    uint16_t CallerId = 0;
    // Each string has its own count, and the limit of 65535 is in bytes, not characters.
    std::string Uid, RoomId, Message;
    static constexpr const char* Names = "CallerId Uid RoomId Message";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomId, r.Message); }
};
struct KickUser : Record<KickUser, 2005> {
    uint16_t CallerId = 0;
    std::string Uid, TargetUid, RoomId;
    static constexpr const char* Names = "CallerId Uid TargetUid RoomId";
    // Three strings in a row: if two were swapped here, it would still compile, but the other side
    // would take one for the other.
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.TargetUid, r.RoomId); }
};
struct SendSymbolchat : Record<SendSymbolchat, 2006> {
    uint16_t CallerId = 0;
    std::string Uid, RoomId;
    // A plain number, so `ToString` shows it in decimal.
    uint32_t MessageHash = 0;
    static constexpr const char* Names = "CallerId Uid RoomId MessageHash";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomId, r.MessageHash); }
};
struct RoomPing : Record<RoomPing, 2007> {
    uint16_t CallerId = 0;
    std::string Uid, RoomId; // the room's key
    static constexpr const char* Names = "CallerId Uid RoomId";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomId); }
};

// The same fields in the same order as `RelayPacket`, so a change to one probably concerns the
// other.
struct PacketDataRes : Record<PacketDataRes, 3000> {
    uint16_t CallerId = 0;
    std::string Uid, RoomKey;
    uint32_t Type = 0;
    std::string TargetUid;
    base::Bytes Data;
    static constexpr const char* Names = "CallerId Uid RoomKey Type TargetUid Data";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomKey, r.Type, r.TargetUid, r.Data); }
};
// Has no `Uid`: the room follows at once, with its count in bytes 4 and 5.
struct CreateRoomRes : Record<CreateRoomRes, 3001> {
    uint16_t CallerId = 0;
    std::string RoomId, RoomKey;
    static constexpr const char* Names = "CallerId RoomId RoomKey";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.RoomId, r.RoomKey); }
};
struct JoinRoomRes : Record<JoinRoomRes, 3002> {
    uint16_t CallerId = 0;
    std::string Uid, RoomId, RoomKey;
    uint8_t SlotNumber = 0;
    std::vector<std::string> Members;
    // One byte for each member. The list and these bytes travel with counts of their own, so
    // compare their sizes before pairing them by index. Two members "a" and "bc" take 9 bytes,
    // their slots 2 + 2 = 4.
    base::Bytes Slots; // of the members, in their order
    static constexpr const char* Names = "CallerId Uid RoomId RoomKey SlotNumber Members Slots";
    static auto fields(auto& r) {
        return std::tie(r.CallerId, r.Uid, r.RoomId, r.RoomKey, r.SlotNumber, r.Members, r.Slots);
    }
};
// Unlike the request, it names no slot.
struct LeaveRoomRes : Record<LeaveRoomRes, 3003> {
    uint16_t CallerId = 0;
    std::string Uid, RoomId;
    static constexpr const char* Names = "CallerId Uid RoomId";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomId); }
};
// Always five bytes: type, `CallerId` and `Status`. With no string in it, its fields can go
// through one claimed stretch of three.
struct SendChatRes : Record<SendChatRes, 3004> {
    uint16_t CallerId = 0;
    uint8_t Status = 0;
    static constexpr const char* Names = "CallerId Status";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Status); }
};
struct KickUserRes : Record<KickUserRes, 3005> {
    uint16_t CallerId = 0;
    std::string Uid, TargetUid, RoomId;
    static constexpr const char* Names = "CallerId Uid TargetUid RoomId";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.TargetUid, r.RoomId); }
};
// Differs from `SendChatRes` in its type alone.
struct SendSymbolchatRes : Record<SendSymbolchatRes, 3006> {
    uint16_t CallerId = 0;
    uint8_t Status = 0;
    static constexpr const char* Names = "CallerId Status";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Status); }
};
struct RoomPingRes : Record<RoomPingRes, 3007> {
    uint16_t CallerId = 0;
    std::string Uid, RoomId;
    // Comes last, behind two strings, so it has no fixed place.
    uint8_t Status = 0;
    static constexpr const char* Names = "CallerId Uid RoomId Status";
    static auto fields(auto& r) { return std::tie(r.CallerId, r.Uid, r.RoomId, r.Status); }
};

// `RelayPacket` without `CallerId`, and so two bytes shorter for the same contents; `Uid` starts
// right behind the type.
struct PacketData : Record<PacketData, 4000> {
    std::string Uid, RoomKey;
    uint32_t Type = 0;
    std::string TargetUid;
    base::Bytes Data;
    static constexpr const char* Names = "Uid RoomKey Type TargetUid Data";
    static auto fields(auto& r) { return std::tie(r.Uid, r.RoomKey, r.Type, r.TargetUid, r.Data); }
};
// Tells of one member with his slot, where `JoinRoomRes` lists them all.
struct JoinRoomSync : Record<JoinRoomSync, 4001> {
    std::string Uid, RoomId, RoomKey;
    uint8_t SlotNumber = 0;
    static constexpr const char* Names = "Uid RoomId RoomKey SlotNumber";
    static auto fields(auto& r) { return std::tie(r.Uid, r.RoomId, r.RoomKey, r.SlotNumber); }
};
struct LeaveRoomSync : Record<LeaveRoomSync, 4002> {
    std::string Uid, RoomId;
    static constexpr const char* Names = "Uid RoomId";
    static auto fields(auto& r) { return std::tie(r.Uid, r.RoomId); }
};
struct ChatSync : Record<ChatSync, 4003> {
    std::string Uid, RoomId, Message;
    static constexpr const char* Names = "Uid RoomId Message";
    static auto fields(auto& r) { return std::tie(r.Uid, r.RoomId, r.Message); }
};
struct SymbolchatSync : Record<SymbolchatSync, 4004> {
    std::string Uid, RoomId;
    // The last four bytes of the record, whatever the strings before it take.
    uint32_t MessageHash = 0;
    static constexpr const char* Names = "Uid RoomId MessageHash";
    static auto fields(auto& r) { return std::tie(r.Uid, r.RoomId, r.MessageHash); }
};

using AnyRecord =
    std::variant<std::monostate, RelayPacket, CreateRoom, JoinRoom, LeaveRoom, SendChat, KickUser, SendSymbolchat,
                 RoomPing, PacketDataRes, CreateRoomRes, JoinRoomRes, LeaveRoomRes, SendChatRes, KickUserRes,
                 SendSymbolchatRes, RoomPingRes, PacketData, JoinRoomSync, LeaveRoomSync, ChatSync, SymbolchatSync>;

struct Processor {
    static uint16_t GetType(base::ByteView payload); // throws std::out_of_range below two bytes
    // A caller has two cases to handle: std::monostate for an unknown type, and std::out_of_range
    // for a known one that is cut off.
    static AnyRecord Unpack(base::ByteView payload); // none for a type that nobody knows
};

}
