/*
 * Reads one column of four rarity files into vectors when constructed, so later reads touch no
 * table. The constants table must be available by then, as it sets the number of levels.
 */
#include "tables/LevelCurves.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"

LevelCurves::LevelCurves(const std::string& prefix, std::string_view column) {
    // With a highest level of 100, the rows "1" to "99" are read.
    int levels = Singleton<DefinesTableAccessor>::Instance()->charaArmaMaxLevel - 1;
    for (int rarity = 1; rarity <= 4; ++rarity) {
        MsgPackTableAccessorBase table(prefix + std::to_string(rarity), false);
        for (int level = 1; level <= levels; ++level) {
            // Level 1 lands at index 0. A missing row adds a 0, which keeps the later levels in
            // their places.
            curves_[rarity - 1].push_back(table.getCell<int32_t>(std::to_string(level), column));
        }
    }
}

bool LevelCurves::check(int rarity, int level, int maxLevel) const {
    if (level < 1 || level > maxLevel) {
        Diagnostics::Error::stop("invalid level:" + std::to_string(level));
    } else if (rarity < 1 || rarity > 4) {
        Diagnostics::Error::stop("invalid rarity:" + std::to_string(rarity));
    } else {
        return true;
    }
    return false;
}
