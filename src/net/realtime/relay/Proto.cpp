#include "net/realtime/relay/Proto.h"
#include "base/Text.h"
#include "net/realtime/relay/Packer.h"
#include <algorithm>

namespace Vell::Library {

using RTC::Protocol::Packer;

namespace {

constexpr uint8_t heartbeat_g[] = {0xDE, 0xAD, 0xBE, 0xEF}, disconnected_g[] = {0xDE, 0xAD, 0xBE, 0xEF, 0xFF};
constexpr uint8_t swap_g[] = {0xFE, 0xED, 0xDE, 0xAD}, fallback_g[] = {0xFE, 0xED, 0xBE, 0xEF},
                  mass_g[] = {0xAB, 0xCD, 0xEF};

bool beginsWith(base::ByteView buf, base::ByteView start) {
    return buf.size() >= start.size() && std::ranges::equal(buf.first(start.size()), start);
}

std::string toText(base::ByteView bytes) { return base::toUtf8(base::toUtf16(base::textOf(bytes))); }

base::Bytes toBytes(base::ByteView bytes) { return {bytes.begin(), bytes.end()}; }

// Goes through a message; where it ends before a field, that field and all others stay away.
class Reader {
public:
    explicit Reader(base::ByteView bytes) : left_(bytes) {}
    bool has(size_t size) { return isWhole_ = isWhole_ && left_.size() >= size; }
    uint32_t number(size_t width) {
        uint32_t value = 0;
        for (const uint8_t byte : take(width)) value = value << 8 | byte;
        return value;
    }
    base::ByteView take(size_t size) {
        if (!has(size)) return {};
        const base::ByteView bytes = left_.first(size);
        left_ = left_.subspan(size);
        return bytes;
    }
    base::ByteView rest() const { return isWhole_ ? left_ : base::ByteView(); }

private:
    base::ByteView left_;
    bool isWhole_ = true;
};

class Writer {
public:
    Writer& id(std::string_view id) { return byte(int(id.size())).raw(base::bytesOf(id)); }
    Writer& byte(int value) { return out_.push_back(uint8_t(value)), *this; }
    Writer& port(int value) { return byte(value >> 8).byte(value); }
    Writer& raw(base::ByteView bytes) { return out_.insert(out_.end(), bytes.begin(), bytes.end()), *this; }
    operator base::Bytes() { return std::move(out_); }

private:
    base::Bytes out_;
};

}

base::Bytes Proto::PackId(std::string_view id) { return Writer().id(id); }
base::Bytes Proto::AddId(std::string_view id, base::ByteView payload) { return Writer().id(id).raw(payload); }

ParsedId Proto::ParseId(base::ByteView buf) {
    Reader reader(buf);
    const std::string id = toText(reader.take(reader.number(1)));
    return {id, toBytes(reader.rest())};
}

base::Bytes Proto::PackArea(std::string_view uid, float x, float y, float z, base::ByteView metadata) {
    Packer place(12);
    for (const float value : {x, y, z}) place.write(value);
    return Writer().id(uid).raw(*place.Buffer()).raw(metadata);
}

base::Bytes Proto::PackUidAndRoomId(std::string_view uid, std::string_view roomId, base::ByteView extra) {
    return Writer().id(uid).id(roomId).raw(extra);
}

base::Bytes Proto::PackCreateRoom(std::string_view uid, bool exclusive, int maxMembers) {
    return Writer().id(uid).byte(exclusive).byte(maxMembers);
}

base::Bytes Proto::PackRegister(std::string_view id, std::string_view pairAddress, int pairPort,
                                std::string_view udpLocalAddr, int udpLocalPort) {
    return Writer().id(id).id(pairAddress).port(pairPort).id(udpLocalAddr).port(udpLocalPort);
}

ParsedPush Proto::ParseServerPush(uint32_t status, base::ByteView buf) {
    ParsedPush push;
    if (status >= 2) {
        push.Error = push.Response = true;
        push.Status = status;
        push.Message = toBytes(buf);
        return push;
    }
    if (buf.size() == 5 && beginsWith(buf, heartbeat_g) && (buf[4] <= 1 || buf[4] == 0xFF)) {
        push.Heartbeat = true;
        push.Online = buf[4] != 0;
        push.Disconnected = buf[4] == 0xFF;
        return push;
    }
    Reader reader(buf);
    push.Response = reader.number(1) == 1;
    push.Command = reader.number(2);
    if (push.Response) push.Success = reader.number(1) == 1;
    push.Message = toBytes(reader.take(reader.number(2)));
    if (push.Response) return push;
    push.Disconnected = std::ranges::equal(push.Message, disconnected_g);
    push.RoomId = ParseId(reader.rest()).Id;
    return push;
}

bool Proto::IsMassMessage(base::ByteView buf) { return beginsWith(buf, mass_g); }

ParsedMassMessage Proto::ParseMassMessage(base::ByteView buf) {
    Reader reader(buf);
    reader.take(sizeof mass_g);
    const int type = int(reader.number(1));
    return {type, toText(reader.rest())};
}

bool Proto::IsFallbackPacket(base::ByteView buf) { return beginsWith(buf, fallback_g); }

std::optional<UdpAgent> Proto::ParseUdpSwap(base::ByteView buf) {
    if (!beginsWith(buf, swap_g) || buf.size() < 6) return std::nullopt;
    return ParseAgent(buf.subspan(sizeof swap_g));
}

UdpAgent Proto::ParseAgent(base::ByteView buf) {
    Reader reader(buf);
    const int port = int(reader.number(2));
    return {toText(reader.rest()), port};
}

base::Bytes Proto::PackArray(const std::vector<base::Bytes>& list) {
    Writer writer;
    writer.byte(int(list.size()));
    for (const base::Bytes& one : list) writer.port(int(one.size())).raw(one);
    return writer;
}

std::vector<base::Bytes> Proto::ParseArray(base::ByteView buf) {
    Reader reader(buf);
    std::vector<base::Bytes> list;
    for (uint32_t count = reader.number(1); count > 0; --count) {
        const size_t size = reader.number(2);
        if (!reader.has(size)) break;
        list.push_back(toBytes(reader.take(size)));
    }
    return list;
}

}
