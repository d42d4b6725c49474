/*
 * Maps the two armament series to their hashed row ids and back by plain comparison. An unknown
 * value on either side goes to the error handler first and then to a fixed fallback.
 */
#include "tables/gear/Armament_SeriesTableAccessor.h"
#include "core/Diagnostics.h"

Armament_SeriesTableAccessor::Series Armament_SeriesTableAccessor::getSeries(base::Hash id) {
    if (id == idWitch_g) return Series::Witch;
    // Mirel's own id passes this test without a report and shares the return below with unknown
    // ids.
    if (id != idMirel_g) Diagnostics::Error::stop("invalid id : " + std::to_string(id.value));
    return Series::Mirel;
}

base::Hash Armament_SeriesTableAccessor::getId(Series series) {
    if (series == Series::Mirel) return idMirel_g;
    if (series == Series::Witch) return idWitch_g;
    Diagnostics::Error::stop("invalid series : " + std::to_string(static_cast<int>(series)));
    return {};
}
