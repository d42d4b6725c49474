/*
 * Declares a random choice among targets, weighted by a function that can be exchanged, and the
 * summary which that function works from.
 */
#pragma once
#include "battle/units/BattleLockonTargetInfo.h"
#include <functional>
#include <limits>

struct BattleLockonOwnerInfo;
namespace PMath {
class Xorshift;
}

// What a weighted choice knows of all who can be chosen.
struct BattleLockonSummary {
    // Both are references, so the owner and the list must outlive the summary.
    const BattleLockonOwnerInfo& ownerInfo;
    const std::vector<BattleLockonTargetInfo>& targetInfoList;
    // Maxima start at the lowest float and minima at the highest, so the first candidate replaces
    // all four.
    float hpRatioMax = std::numeric_limits<float>::lowest(), hpRatioMin = std::numeric_limits<float>::max();
    float sqrDistanceMin = std::numeric_limits<float>::max(), sqrDistanceMax = std::numeric_limits<float>::lowest();
};

// Chooses among targets by chance. What the searcher likes weighs more.
struct BattleTargetFindHelper {
    static constexpr int BASE_WEIGHT = 100;

    using WeightFunc = int (*)(const BattleLockonTargetInfo&, const BattleLockonSummary&);
    // weightFunc is a plain function pointer, so a lambda with captures won't fit.
    static BattleLockonTargetInfo findTarget(const BattleLockonOwnerInfo& ownerInfo,
                                             std::vector<BattleLockonTargetInfo>& candidates, PMath::Xorshift& rand,
                                             WeightFunc weightFunc = calcWeight);
    static int calcWeight(const BattleLockonTargetInfo& target, const BattleLockonSummary& summary);
    // Widens what the summary holds already and resets nothing, so it needs a fresh one.
    static void setSummary(BattleLockonSummary& summary);
    static int lot(const std::vector<BattleLockonTargetInfo>& candidates, PMath::Xorshift& rand); // -1: nobody
};
