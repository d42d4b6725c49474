/*
 * Reads the default ids once at construction and groups them by row and series, so later lookups
 * only return pointers into lines_.
 */
#include "tables/gear/Armament_DefaultTableAccessor.h"
#include "core/Diagnostics.h"

Armament_DefaultTableAccessor::Armament_DefaultTableAccessor() {
    for (base::Hash key : HashKeys()) {
        // Mirel comes before Witch because get uses the numeric value of the series as the index.
        lines_.push_back({Pack{getCombatMirel(key), getShootingMirel(key), getArmMirel(key), getLegMirel(key)},
                          Pack{getCombatWitch(key), getShootingWitch(key), getArmWitch(key), getLegWitch(key)}});
    }
}

const Armament_DefaultTableAccessor::Pack* Armament_DefaultTableAccessor::get(base::Hash id, Series series) const {
    int place = placeOf(id);
    // Both checks come before the indexing, since a negative place or another series would reach
    // outside the stored packs.
    if (place >= 0 && (series == Series::Mirel || series == Series::Witch)) {
        return &lines_[place][static_cast<int>(series)];
    }
    Diagnostics::Error::stop("invalid id:" + std::to_string(id.value));
    return nullptr;
}
