#pragma once
#include "engine/Random.h"
#include "tables/gacha/Gacha3_MachineTableAccessor.h"
#include "tables/gacha/Gacha3_PrizeTableAccessor.h"

namespace Pages::Frame::GachaTop {

// Draws on the device, for gachas whose result the player may throw away.
class Simulator {
public:
    template <class T>
    class Core {
    public:
        struct Info {
            T key;
            uint32_t weight;
        };
        explicit Core(const std::vector<Info>& infos) {
            uint64_t total = 0;
            for (const Info& info : infos) ttlWeights_.emplace_back(info, total += info.weight);
        }
        T lot() const { // not of an empty one
            const float drawn = engine::Random::range(0.f, float(ttlWeights_.back().second));
            for (const auto& [info, total] : ttlWeights_)
                if (float(total) >= drawn) return info.key;
            return ttlWeights_.back().first.key;
        }

    private:
        std::vector<std::pair<Info, uint64_t>> ttlWeights_;
    };

    // The rows of the prizes; none from an empty table. A machine that says how many there are of each rarity gives the
    // rarest first, and with `dontDup` each prize once. What it finds no prize for is 0.
    static std::vector<base::Hash> simulatePureGacha(const Gacha3_PrizeTableAccessor& prizes,
                                                     const Gacha3_MachineTableAccessor& machines, int rank, int lotCnt,
                                                     bool dontDup);
};

}
