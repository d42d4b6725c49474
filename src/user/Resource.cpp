#include "user/Resource.h"
#include "net/webapi/records/CommonReward.h"

namespace UserData {

void Resource::update(const WebApi::Decoder::CommonResourceType& resource,
                      const WebApi::Decoder::CommonMaxResourceType& max) {
    if (resource) {
        gold_ = resource.Gold();
        energy_ = resource.Energy();
        gem_ = resource.Gem();
        gachaPt_ = static_cast<int32_t>(resource.GachaPoint());
    }
    if (max) {
        goldMax_ = max.Gold();
        energyMax_ = max.Energy();
    }
}

void Resource::update(std::optional<int64_t> gold, std::optional<int64_t> energy, std::optional<int64_t> gem,
                      std::optional<int64_t> goldMax, std::optional<int64_t> energyMax,
                      std::optional<int32_t> gachaPt) {
    gold_ = gold.value_or(gold_);
    energy_ = energy.value_or(energy_);
    gem_ = gem.value_or(gem_);
    goldMax_ = goldMax.value_or(goldMax_);
    energyMax_ = energyMax.value_or(energyMax_);
    gachaPt_ = gachaPt.value_or(gachaPt_);
}

void Resource::updateFromPurchase(int64_t gem) {
    if (gem > 0) gem_ = gem;
}

}
