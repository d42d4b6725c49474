/*
 * Finds the bonus of a pattern for a number of grade-ups. The first request for a pattern reads
 * its table into innerTables_, and later ones search only there. The references handed out stay
 * valid while the accessor lives, because a std::map doesn't move its entries when others are
 * added.
 */
#include "tables/characters/Chara_Gradeup_BonusTableAccessor.h"
#include "core/Diagnostics.h"
#include "tables/characters/Chara_Gradeup_Bonus_PatternTableAccessor.h"

const Chara_Gradeup_BonusTableAccessor::BonusInfo& Chara_Gradeup_BonusTableAccessor::get(const std::string& patternName,
                                                                                         int upgCnt) {
    if (upgCnt == 0 || patternName.empty()) return emptyBonusInfo_; // a character whom the table lacks has no pattern

    auto pattern = innerTables_.find(patternName);
    if (pattern == innerTables_.end()) {
        Chara_Gradeup_Bonus_PatternTableAccessor table(patternName, false);
        // Entered before the rows are read, so even a pattern without usable rows is remembered
        // and its table isn't loaded again.
        pattern = innerTables_.try_emplace(patternName).first;
        for (base::Hash key : table.HashKeys()) {
            int count = table.getGradeupCount(key);
            if (count < 1) {
                Diagnostics::Error::warn(patternName + ": no number of grade-ups: " + std::to_string(count));
                continue;
            }
            // The table holds increases and BonusInfo whole percentages: 20 becomes 120, and 0
            // becomes 100, the value of the empty bonus.
            pattern->second[count] = {table.getCostCapacityBonus(key), table.getSpPointMaxBonusPercent(key) + 100,
                                      table.getSpStockBonusPercent(key) + 100};
        }
    }
    auto bonus = pattern->second.find(upgCnt);
    if (bonus != pattern->second.end()) return bonus->second;
    Diagnostics::Error::warn(patternName + ": no bonus for " + std::to_string(upgCnt) + " grade-ups");
    return emptyBonusInfo_;
}
