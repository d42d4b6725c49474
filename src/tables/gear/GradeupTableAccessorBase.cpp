/*
 * Copies a grade-up table into memory, one map per rarity with the grade-up type as its key, and
 * answers lookups from there. The constructor checks the rows as it files them and then looks for
 * rarities without rows. The column table is local to the constructor, so lookups never touch it.
 */
#include "tables/gear/GradeupTableAccessorBase.h"
#include "core/Diagnostics.h"

GradeupTableAccessorBase::GradeupTableAccessorBase(const std::string& tableName) : tableName_(tableName) {
    MsgPackTable::GradeupColumns table(tableName, false);
    for (base::Hash key : table.HashKeys()) {
        // The values follow the field order of Line: both long-range fields come before the
        // short-range ones.
        Line line{table.getTargetGradeupType(key),
                  table.getTargetRarity(key),
                  table.getGradeupHp(key),
                  table.getGradeupLongAtk(key),
                  table.getGradeupLongAttr(key).toArray(),
                  table.getGradeupShortAtk(key),
                  table.getGradeupShortAttr(key).toArray(),
                  table.getGradeupDef(key),
                  table.getGradeupSpd(key)};
        size_t rarity = static_cast<size_t>(line.rarity);
        // Rows may come in any order. If rarity 3 comes first, three maps are made, and the first
        // two stay empty until their rows arrive.
        if (rarity > lines_.size()) lines_.resize(rarity);
        // Testing for 0 first keeps `rarity - 1` from wrapping around. For a repeated type emplace
        // changes nothing, so the earlier row stays.
        if (rarity == 0 || !lines_[rarity - 1].emplace(line.upgType, line).second) {
            Diagnostics::Error::stop(tableName_ +
                                     " sheet: invalid rarity or repeated type: " + *table.getKeyFromHash(key));
        }
    }
    // An empty map below the highest rarity is a gap; the lowest one is reported. A table without
    // rows has no gap to report.
    for (size_t i = 0; i < lines_.size(); ++i) {
        if (!lines_[i].empty()) continue;
        Diagnostics::Error::stop(tableName_ + " sheet: レアリティ指定が不正です: " + std::to_string(i + 1) + "が無い");
        break;
    }
}

const GradeupTableAccessorBase::Line* GradeupTableAccessorBase::get(uint32_t type, int rarity) const {
    if (rarity >= 1 && rarity <= static_cast<int>(lines_.size())) {
        auto line = lines_[rarity - 1].find(type);
        if (line != lines_[rarity - 1].end()) return &line->second;
    }
    Diagnostics::Error::stop(tableName_ + " sheet: 指定のデータはありません: type=" + std::to_string(type) +
                             ", rarity=" + std::to_string(rarity));
    return nullptr;
}
