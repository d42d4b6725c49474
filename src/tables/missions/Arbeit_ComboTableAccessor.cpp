/*
 * Copies the combos into comboSets_ once, then tests a group of actresses against each set in row
 * order.
 */
#include "tables/missions/Arbeit_ComboTableAccessor.h"

Arbeit_ComboTableAccessor::Arbeit_ComboTableAccessor() {
    for (base::Hash key : HashKeys()) {
        comboSets_.push_back({key, getActressIds(key).toArray(), getHandLowerLimit(key)});
    }
}

std::vector<base::Hash> Arbeit_ComboTableAccessor::solveMatchComboList(const std::vector<base::Hash>& ids) const {
    std::vector<base::Hash> combos;
    for (const OneSet& set : comboSets_) {
        if (set.isMuch(ids)) combos.push_back(set.id);
    }
    return combos;
}

bool Arbeit_ComboTableAccessor::OneSet::isContains(base::Hash id) const {
    return std::find(actressIds.begin(), actressIds.end(), id) != actressIds.end();
}

bool Arbeit_ComboTableAccessor::OneSet::isMuch(const std::vector<base::Hash>& ids) const {
    int count = 0;
    for (base::Hash id : ids) {
        // With needNum 2, the first listed actress makes 1 and the second ends the search. The
        // limit is checked only after a match, so even needNum 0 takes one.
        if (isContains(id) && ++count >= needNum) return true;
    }
    return false;
}
