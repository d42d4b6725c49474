#include "net/realtime/relay/Packet.h"
#include "net/realtime/relay/Crypto.h"
#include "net/realtime/relay/Packer.h"
#include <algorithm>

namespace Vell::Library {

using RTC::Protocol::Packer;

static uint32_t wordAt(base::ByteView bytes, size_t at) {
    uint32_t word = 0;
    for (size_t i = at; i < at + 4; ++i) word = word << 8 | (i < bytes.size() ? bytes[i] : 0);
    return word;
}

static constexpr uint8_t pingReply_g[] = {0xDE, 0xAD, 0xBE, 0xEF}, fallbackNotice_g[] = {0xFE, 0xED, 0xBE, 0xEF};

base::Bytes Packet::Create(int16_t commandId, int16_t sequence, base::ByteView payload) {
    Packer packer(int(payload.size()) + HEADER_SIZE + STOP_SIZE);
    packer.write(uint32_t(payload.size()) & 0xFFFFFF); // the version is 0
    packer.write(commandId);
    packer.write(sequence);
    packer.writeRaw(payload);
    packer.write(STOP);
    return std::move(*packer.Buffer());
}

base::Bytes Packet::CreateBatch(std::span<const BatchCommand> list, Crypto* crypto) {
    std::vector<base::Bytes> hidden;
    if (crypto)
        for (const BatchCommand& one : list) hidden.push_back(crypto->Encrypt(one.payload));
    const auto payloadOf = [&](size_t i) -> const base::Bytes& { return crypto ? hidden[i] : list[i].payload; };
    size_t length = 0;
    for (size_t i = 0; i < list.size(); ++i) length += BATCH_P_HEADER_SIZE + payloadOf(i).size();

    Packer packer(int(length) + BATCH_HEADER_STOP_SIZE);
    packer.write((uint32_t(length) & 0xFFFFFF) | uint32_t(VER2) << 24);
    packer.write(uint8_t(list.size()));
    for (size_t i = 0; i < list.size(); ++i) {
        packer.write(uint32_t(payloadOf(i).size()));
        packer.write(list[i].command);
        packer.write(list[i].seq);
        packer.writeRaw(payloadOf(i));
    }
    packer.write(STOP);
    return std::move(*packer.Buffer());
}

ParsedPacketData Packet::Parse(base::ByteView packet) {
    ParsedPacketData data;
    data.Invalid = true;
    if (packet.size() < HEADER_SIZE) return data;
    data.Version = packet[OFFSET_VER];
    data.PayloadSize = wordAt(packet, OFFSET_PLEN);
    if (data.Version != VER0 || packet.size() - HEADER_SIZE < data.PayloadSize) return data;
    data.IsReply = packet[OFFSET_RFLAG] == 1;
    data.Status = packet[OFFSET_STATUS];
    data.Seq = uint32_t(packet[OFFSET_SEQ] << 8 | packet[OFFSET_SEQ + 1]);
    const base::ByteView payload = packet.subspan(OFFSET_PAYLOAD, data.PayloadSize);
    data.Payload.assign(payload.begin(), payload.end());
    data.IsPing = std::ranges::equal(payload, pingReply_g);
    data.IsFallbackNotification = std::ranges::equal(payload, fallbackNotice_g);
    if (data.IsPing || data.IsFallbackNotification) {
        data.IsReply = true;
        data.Invalid = false;
        return data;
    }
    const size_t stop = HEADER_SIZE + data.PayloadSize;
    if (packet.size() < stop + STOP_SIZE || wordAt(packet, stop) != STOP) return data;
    data.Invalid = false;
    data.ConsumedLength = int(stop) + STOP_SIZE;
    return data;
}

int Packet::GetPayloadSizeFromHeader(base::ByteView header) { return int(wordAt(header, OFFSET_PLEN)); }

bool Packet::HasStop(base::ByteView chunk) {
    if (chunk.size() <= 11) return false;
    for (size_t at = 0; at + STOP_SIZE <= chunk.size(); at += STOP_SIZE)
        if (wordAt(chunk, at) == STOP) return true;
    return false;
}

}
