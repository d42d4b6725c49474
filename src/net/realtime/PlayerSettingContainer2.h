#pragma once
#include <array>

namespace Common::Network {

// What the players of the room have chosen, by slot.
class PlayerSettingContainer2 {
public:
    const std::array<bool, 4>& IsAssistances() const { return isAssistances_; }
    const std::array<bool, 4>& IsCompleteAssistance() const { return isCompleteAssistances_; }

private:
    std::array<bool, 4> isAssistances_{}, isCompleteAssistances_{};
};

}
