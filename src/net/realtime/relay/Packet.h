#pragma once
#include "base/Bytes.h"

namespace Vell::Library {

class Crypto;

struct ParsedPacketData {
    bool IsPing = false, Invalid = false, IsFallbackNotification = false;
    uint32_t Version = 0, PayloadSize = 0;
    bool IsReply = false;
    uint32_t Status = 0, Seq = 0;
    base::Bytes Payload;
    int ConsumedLength = 0; // of a frame that is whole
};

// A request on its way into a frame.
struct BatchCommand {
    int16_t command = 0, seq = 0;
    base::Bytes payload;
};

// The frames that go over both channels.
struct Packet {
    static constexpr int VER0 = 0, VER2 = 99;
    static constexpr int OFFSET_VER = 0, OFFSET_PLEN = 0, OFFSET_CMD = 4, OFFSET_RFLAG = 4, OFFSET_STATUS = 5,
                         OFFSET_SEQ = 6, OFFSET_PAYLOAD = 8, HEADER_SIZE = 8, STOP_SIZE = 4;
    static constexpr uint32_t STOP = 1550994542;
    static constexpr int BATCH_OFFSET_VER = 0, BATCH_OFFSET_PLEN = 0, BATCH_OFFSET_COUNT = 4, BATCH_OFFSET_PAYLOAD = 5,
                         BATCH_HEADER_SIZE = 5, BATCH_HEADER_STOP_SIZE = 9;
    static constexpr int BATCH_P_OFFSET_SIZE = 0, BATCH_P_OFFSET_CMD = 4, BATCH_P_OFFSET_SEQ = 6,
                         BATCH_P_OFFSET_PAYLOAD = 8, BATCH_P_HEADER_SIZE = 8;
    static constexpr int UINT8_SIZE = 1, UINT16_SIZE = 2, UINT32_SIZE = 4;
    static constexpr size_t MostInBatch = 255; // its count is a byte

    // What a client sends.
    static base::Bytes Create(int16_t commandId, int16_t sequence, base::ByteView payload);
    static base::Bytes CreateBatch(std::span<const BatchCommand> list, Crypto* crypto);

    // What a client gets.
    static ParsedPacketData Parse(base::ByteView packet);
    static int GetPayloadSizeFromHeader(base::ByteView header);
    static bool HasStop(base::ByteView chunk);
};

}
