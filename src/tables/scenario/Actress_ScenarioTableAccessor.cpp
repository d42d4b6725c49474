/*
 * Groups the scenarios by target actress once, at construction, so that a later lookup is one
 * search in a map and not a pass over the table.
 */
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "core/Diagnostics.h"
#include "core/Statics.h"

Actress_ScenarioTableAccessor::Actress_ScenarioTableAccessor() {
    for (base::Hash key : HashKeys()) {
        act2IdMap_[getTarget(key)].push_back({key, getRequiredPoint(key), getRequiredLovePoint(key)});
    }
    for (auto& [actress, lines] : act2IdMap_) {
        // A stable sort leaves scenarios of equal index in the order in which HashKeys() gave
        // them.
        std::stable_sort(lines.begin(), lines.end(),
                         [this](const Line& a, const Line& b) { return getIndex(a.id) < getIndex(b.id); });
    }
}

const std::vector<Actress_ScenarioTableAccessor::Line>&
Actress_ScenarioTableAccessor::getIdFromActId(base::Hash actId) const {
    auto lines = act2IdMap_.find(actId);
    if (lines != act2IdMap_.end()) return lines->second;
    Diagnostics::Error::stop("invalid actress id:" + std::to_string(actId.value));
    // The result is a reference, so the empty list has to outlive this call; a local vector would
    // dangle.
    return Container::Statics::empAry<Line>();
}
