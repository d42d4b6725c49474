/*
 * Gathers the three mission columns of each level into one list when the table is loaded, so that
 * later lookups need only the row's place.
 */
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "core/Diagnostics.h"
#include "core/Statics.h"

Quest_LevelTableAccessor::Quest_LevelTableAccessor(const std::string& tableName)
    : Quest_LevelTableAccessorBase(tableName, false) {
    // Walks the rows in key order, because getStageMission uses placeOf as the index into
    // missions_.
    for (base::Hash key : HashKeys()) {
        missions_.push_back({getStageMission1(key), getStageMission2(key), getStageMission3(key)});
    }
}

const std::vector<base::Hash>& Quest_LevelTableAccessor::getStageMission(base::Hash id) const {
    int place = placeOf(id);
    // Place 0 is a valid first row, so only a negative place means unknown.
    if (place >= 0) return missions_[place];
    Diagnostics::Error::stop("invalid id:" + std::to_string(id.value));
    return Container::Statics::empAry<base::Hash>();
}
