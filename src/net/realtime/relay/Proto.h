#pragma once
#include "base/Bytes.h"
#include <optional>

namespace Vell::Library {

struct ParsedPush {
    bool Error = false;
    uint32_t Status = 0;
    bool Heartbeat = false, Response = false;
    uint32_t Command = 0;
    bool Success = false;
    base::Bytes Message;
    std::string RoomId;
    bool Online = true, Disconnected = false;
};
struct ParsedId {
    std::string Id;
    base::Bytes Remain;
};
struct ParsedMassMessage {
    int Type = 0;
    std::string Message;
};
struct UdpAgent {
    std::string Address;
    int Port = 0;
};

// What frames carry. Ids have at most 255 bytes.
struct Proto {
    static base::Bytes PackId(std::string_view id);
    static base::Bytes AddId(std::string_view id, base::ByteView payload);
    static ParsedId ParseId(base::ByteView buf);

    static base::Bytes PackArea(std::string_view uid, float x, float y, float z, base::ByteView metadata);
    static base::Bytes PackUidAndRoomId(std::string_view uid, std::string_view roomId, base::ByteView extra = {});
    static base::Bytes PackCreateRoom(std::string_view uid, bool exclusive, int maxMembers);
    static base::Bytes PackRegister(std::string_view id, std::string_view pairAddress, int pairPort,
                                    std::string_view udpLocalAddr, int udpLocalPort);

    // What is cut off reads as far as it goes.
    static ParsedPush ParseServerPush(uint32_t status, base::ByteView buf);
    static bool IsMassMessage(base::ByteView buf);
    static ParsedMassMessage ParseMassMessage(base::ByteView buf);
    static bool IsFallbackPacket(base::ByteView buf);
    static std::optional<UdpAgent> ParseUdpSwap(base::ByteView buf);
    static UdpAgent ParseAgent(base::ByteView buf); // port, then address to the end

    static base::Bytes PackArray(const std::vector<base::Bytes>& list);
    static std::vector<base::Bytes> ParseArray(base::ByteView buf);
};

}
