#pragma once
#include "engine/Math.h"
#include "net/realtime/ObjId.h"
#include "net/realtime/relay/Fields.h"
#include <array>
#include <optional>
#include <tuple>

namespace Common::Network {

struct EnemyPlace {
    engine::Vector3 pos;
    engine::Quaternion rot;
    static auto fields(auto& p) { return std::tie(p.pos, p.rot); }
};

// From the host a boss's hit points with those of its parts, from others the damage they have done to them.
struct BossStatusPacket {
    static constexpr uint8_t isHostBit_g = 128;

    ObjId uid;
    bool isHost = false;
    std::vector<float> hps;          // 127 at most
    std::string tgt;                 // whom it has in sight; "": nobody
    int32_t act = -1, inc = -1;      // its action, and how many it has begun
    std::optional<EnemyPlace> place; // where it began that action

    uint8_t opt() const { return uint8_t(hps.size() & 127) | (isHost ? isHostBit_g : 0); }
    int Size() const;
    void pack(RTC::Protocol::Packer& packer) const;
    void unpack(RTC::Protocol::Packer& packer);
};

struct BossStatusSyncPacket {
    ObjId uid;
    static auto fields(auto& p) { return std::tie(p.uid); }
};

struct EnemyAction { // and how many it has begun so far
    int32_t index = 0, increment = 0;
    static auto fields(auto& p) { return std::tie(p.index, p.increment); }
};

// A small enemy, as the host has it.
struct EnemyStatusPacket {
    ObjId uid{"e_0"};
    float hp = 0;
    std::optional<engine::Vector3> pos; // where it began its action
    std::optional<ObjId> targetUid;     // whom it has in sight
    std::optional<EnemyAction> data1;
    bool isImportant = false; // it has begun another action. Isn't sent

    int Size() const { return uid.Size() + 8 + (pos ? 12 : 0) + (targetUid ? targetUid->Size() : 0) + (data1 ? 8 : 0); }
    void pack(RTC::Protocol::Packer& packer) const;
    void unpack(RTC::Protocol::Packer& packer);
};

struct EnemyDamagePacket {
    ObjId uid;
    float damage = 0;
    int32_t message = 0; // has no meaning yet

    static auto fields(auto& p) { return std::tie(p.uid, p.damage, p.message); }
};

// --- read and written many times a second

struct EnemyStatusHead { // how many of what follow it
    uint8_t pos = 0, targetUid = 0, free = 0, data = 0;
    float hp = 0;
    static auto fields(auto& h) { return std::tie(h.pos, h.targetUid, h.free, h.data, h.hp); }
};

inline void EnemyStatusPacket::pack(RTC::Protocol::Packer& packer) const {
    using RTC::Protocol::write;
    uid.pack(packer);
    write(packer, EnemyStatusHead{uint8_t(pos ? 3 : 0), uint8_t(targetUid ? targetUid->Size() : 0), 0,
                                  uint8_t(data1 ? 2 : 0), hp});
    if (pos) write(packer, *pos);
    if (targetUid) targetUid->pack(packer);
    if (data1) write(packer, *data1);
}

inline void EnemyStatusPacket::unpack(RTC::Protocol::Packer& packer) {
    using RTC::Protocol::read;
    const auto readIf = [&](bool isThere, auto& value) {
        if (!isThere) return value.reset();
        if (!value) value.emplace();
        read(packer, *value);
    };
    uid.unpack(packer);
    EnemyStatusHead head;
    read(packer, head);
    hp = head.hp;
    readIf(head.pos, pos);
    readIf(head.targetUid, targetUid);
    if (head.free) packer.readRaw(head.free * 4u);
    readIf(head.data >= 2, data1);
    const unsigned others = data1 ? head.data - 2u : head.data;
    if (others) packer.readRaw(others * 4);
}

}
