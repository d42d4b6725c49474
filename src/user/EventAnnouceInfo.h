#pragma once
#include <cstdint>

namespace WebApi::Decoder {
class CommonEventAnnounceType;
}

namespace UserData {

// Says that there is something new behind a button.
struct EventAnnouceInfo {
    enum class Target : uint8_t {
        None = 0,
        Story = 1,
        Multi = 2,
        Party = 3,
        Scout = 4,
        Menu = 5,
        Frontier = 100,
        Event = 101,
        Part = 102,
        Chapter = 103,
        Section = 104,
        Festa = 150,
        MenuShop = 200,
        GearTrader = 201,
        Invalid = 255
    };

    explicit EventAnnouceInfo(const WebApi::Decoder::CommonEventAnnounceType& data);

    int64_t id;
    int32_t messageId; // 0: none
    Target targetId;
};

}
