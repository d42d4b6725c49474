/*
 * Carries one player's choices for a room slot as plain values with read-only getters, plus a pack
 * and unpack pair to move them through a Packer. The unit is held by shared pointer, so a copied
 * packet still refers to the same unit object.
 */
#pragma once
#include "base/Hash.h"
#include <memory>

namespace UserData {
// A forward declaration is enough here, as a shared_ptr member does not need the complete type.
class Unit;
}

namespace RTC::Protocol {
class Packer;
}

namespace Common::Network {

// Who sits in a slot of the room, and with which character.
struct PlayerSettingPacket {
    uint32_t uniqueId = 0; // goes up with each change
    int64_t userId = 0;
    std::string playerName;
    int16_t playerLv = 0, playerMultiLv = 0;
    base::Hash title;
    bool isAssistance = false, isCompleteAssistance = false;
    std::shared_ptr<UserData::Unit> unit;

    int64_t UserId() const { return userId; }
    const std::string& PlayerName() const { return playerName; }
    int16_t PlayerLv() const { return playerLv; }
    int16_t PlayerMultiLv() const { return playerMultiLv; }
    base::Hash Title() const { return title; }
    bool IsAssistance() const { return isAssistance; }
    bool IsCompleteAssistance() const { return isCompleteAssistance; }
    const std::shared_ptr<UserData::Unit>& Unit() const { return unit; }

    int Size() const;
    void pack(RTC::Protocol::Packer& packer) const;
    void unpack(RTC::Protocol::Packer& packer);
};

}
