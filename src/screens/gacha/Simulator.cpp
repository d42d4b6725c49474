/*
 * Draws prize keys by weight, on the device. rowOf() picks the machine row for the player's rank,
 * the weights of that row are put on the prizes, and Core draws from their running totals. If the
 * machine fixes the counts, each place in the result is first given a rarity and then drawn for
 * until a fitting prize comes up.
 */
#include "screens/gacha/Simulator.h"
#include "core/Diagnostics.h"
#include <algorithm>

namespace Pages::Frame::GachaTop {

using base::Hash;

namespace {

constexpr int MostLots = 2000; // for one prize

struct Weights {
    uint32_t of2 = 0, of3 = 0, of4 = 0, ofPickup = 0;
    uint32_t of(int rarity) const {
        switch (rarity) {
        case 2: return of2;
        case 3: return of3;
        case 4: return of4;
        case 10: return ofPickup;
        default: return 0;
        }
    }
    // The low rarities come first, each with its share of the draws.
    int rarityAt(float place, int count) const {
        // With weights 70, 20 and 10 and ten draws the bounds are 7, 9 and 10: seven of rarity 2,
        // two of 3, one of 4. The 64-bit sum keeps large weights from wrapping.
        const float ratio = float(count) / float(uint64_t(of2) + of3 + of4 + ofPickup);
        if (place < float(of2) * ratio) return 2;
        if (place < float(uint64_t(of2) + of3) * ratio) return 3;
        if (place < float(uint64_t(of2) + of3 + of4) * ratio) return 4;
        return 10;
    }
};

// The row of the player's rank; of the highest that there is, and of the lowest where hers is missing.
Hash rowOf(const Gacha3_MachineTableAccessor& machines, int rank) {
    Hash found, lowest;
    int highest = 0, least = 256;
    for (Hash key : machines.HashKeys()) highest = std::max<int>(highest, machines.getRank(key));
    for (Hash key : machines.HashKeys()) {
        const int own = machines.getRank(key);
        // With rows for ranks 1, 2 and 5, rank 9 takes row 5, while rank 3 finds none and falls
        // back to row 1.
        if (own == std::min(highest, rank) && found == Hash()) found = key;
        if (own < least) {
            least = own;
            lowest = key;
        }
    }
    return found == Hash() ? lowest : found;
}

}

std::vector<Hash> Simulator::simulatePureGacha(const Gacha3_PrizeTableAccessor& prizes,
                                               const Gacha3_MachineTableAccessor& machines, int rank, int lotCnt,
                                               bool dontDup) {
    // lot() reads the last running total, so it must not meet an empty table.
    if (prizes.HashKeys().empty()) return {};
    const Hash machine = rowOf(machines, rank);
    const Weights weights{machines.getRarity2Weight(machine), machines.getRarity3Weight(machine),
                          machines.getRarity4Weight(machine), machines.getPickupWeight(machine)};
    std::vector<Core<Hash>::Info> infos;
    // Each prize carries the full weight of its rarity, so a rarity with more prizes comes up more
    // often.
    for (Hash key : prizes.HashKeys()) infos.push_back({key, weights.of(prizes.getRarity(key))});
    const Core<Hash> lots(infos);

    std::vector<Hash> drawn;
    if (!machines.getIsSpecifyCount(machine)) {
        for (int i = 0; i < lotCnt; i++) drawn.push_back(lots.lot());
        return drawn;
    }
    for (Hash key : prizes.HashKeys())
        if (const int rarity = prizes.getRarity(key); rarity < 2 || rarity > 4) Diagnostics::Error::stop("");
    for (int i = 0; i < lotCnt; i++) {
        const int rarity = weights.rarityAt(float(i) + 0.5f, lotCnt);
        Hash prize;
        for (int lot = 0; lot < MostLots && prize == Hash(); lot++) {
            const Hash key = lots.lot();
            if (prizes.getRarity(key) == rarity && !(dontDup && std::ranges::count(drawn, key))) prize = key;
        }
        if (prize == Hash()) Diagnostics::Error::stop("gacha sim UDGS loop cnt is too large");
        drawn.push_back(prize);
    }
    std::ranges::reverse(drawn);
    return drawn;
}

}
