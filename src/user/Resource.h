/*
 * Holds a player's balances and ceilings as plain numbers: the getters return copies, and changes
 * come in through the update calls.
 */
#pragma once
#include <cstdint>
#include <optional>

namespace WebApi::Decoder {
class CommonResourceType;
class CommonMaxResourceType;
}

namespace UserData {

// The player's wallet.
class Resource {
public:
    int64_t Gold() const { return gold_; }
    int64_t Energy() const { return energy_; }
    int64_t Gem() const { return gem_; }
    int64_t GoldMax() const { return goldMax_; }
    int64_t EnergyMax() const { return energyMax_; }
    int32_t GachaPt() const { return gachaPt_; }

    // What isn't there stays as it is.
    void update(const WebApi::Decoder::CommonResourceType& resource, const WebApi::Decoder::CommonMaxResourceType& max);
    void update(std::optional<int64_t> gold, std::optional<int64_t> energy, std::optional<int64_t> gem,
                std::optional<int64_t> goldMax, std::optional<int64_t> energyMax, std::optional<int32_t> gachaPt);
    void updateFromPurchase(int64_t gem); // 0 and less: nothing was bought

private:
    // All zero until the first update, so a maximum of 0 can also mean that nothing has been told
    // yet.
    int64_t gold_ = 0, energy_ = 0, gem_ = 0, goldMax_ = 0, energyMax_ = 0;
    int32_t gachaPt_ = 0;
};

}
