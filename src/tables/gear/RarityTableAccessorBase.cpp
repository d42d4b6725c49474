/*
 * Copies a rarity table into a list in which rarity 1 is at index 0, and looks lines up by that
 * position. Each line holds the amounts for four item rarities.
 */
#include "tables/gear/RarityTableAccessorBase.h"
#include "core/Diagnostics.h"

RarityTableAccessorBase::RarityTableAccessorBase(const std::string& tableName) {
    MsgPackTable::RarityColumns table(tableName, false);
    // Rows are fetched by the keys "1", "2" and so on up to the row count, so the keys must run
    // without gaps.
    for (int rarity = 1; rarity <= table.Count(); ++rarity) {
        std::string key = std::to_string(rarity);
        lines_.push_back({static_cast<uint8_t>(rarity),
                          {table.getRarity1Amount(key), table.getRarity2Amount(key), table.getRarity3Amount(key),
                           table.getRarity4Amount(key)}});
    }
}

const RarityTableAccessorBase::Line* RarityTableAccessorBase::get(int rarity) const {
    if (rarity >= 1 && rarity <= static_cast<int>(lines_.size())) return &lines_[rarity - 1];
    Diagnostics::Error::stop("invalid rarity:" + std::to_string(rarity));
    return nullptr;
}

int RarityTableAccessorBase::Line::getGradeupItemAmount(int rarity) const {
    // This is the rarity of the item, not of the line: 2 reads index 1, filled from rarity2Amount.
    return rarity >= 1 && rarity <= 4 ? gradeupItemRarityAmount_[rarity - 1] : 0;
}
