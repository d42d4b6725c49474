#pragma once
#include "battle/areas/EnemyGroupFlagStatus.h"
#include <array>
#include <memory>
#include <tuple>

namespace RTC::Protocol {
class Packer;
}

namespace Common::Network {

struct AreaCtrlPacket {
    float branch = 0;
    std::array<uint8_t, 4> stageStatus{}, areaStatus{}; // nobody fills these yet

    static auto fields(auto& p) { return std::tie(p.branch, p.stageStatus, p.areaStatus); }
};

// How the area stands. The host tells it.
struct AreaStatusPacket {
    int16_t area = 0;
    bool isGameClear = false;
    uint8_t gameOverStatus = 0; // AreaFinishCondition::GameOverState
    float scoreTime = 0, additionalTime = 0;
    // Shared with the wave manager, whose groups these are: what is sent is what they are at that moment.
    std::shared_ptr<EnemyGroupFlagStatus> flag = std::make_shared<EnemyGroupFlagStatus>();
    AreaCtrlPacket ctrl;

    static constexpr int Size = 88;
    void pack(RTC::Protocol::Packer& packer) const;
    void unpack(RTC::Protocol::Packer& packer); // into the flags that it shares

    void clear() { // also the shared flags
        auto flags = flag;
        flags->clear();
        *this = {};
        flag = std::move(flags);
    }
};

}
