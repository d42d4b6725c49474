/*
 * Reads experience from the curve of a rarity, and answers 1 when the check fails or the curve is
 * empty.
 */
#include "tables/characters/Chara_ExpTableAccessor.h"
#include "core/Diagnostics.h"

int Chara_ExpTableAccessor::getExp(int rarity, int level) const {
    if (!exp_.check(rarity, level, INT32_MAX)) return 1;
    const std::vector<int>& curve = exp_[rarity];
    if (curve.empty()) {
        Diagnostics::Error::stop("invalid level:" + std::to_string(level));
        return 1;
    }
    // Level 1 reads index 0; in a curve of 3 entries level 5 reads index 2. A level of 0 would
    // wrap around, so it mustn't get this far.
    return curve[std::min<size_t>(level, curve.size()) - 1];
}
