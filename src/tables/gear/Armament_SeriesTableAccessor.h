/*
 * Declares the columns of the armament_series table and adds a fixed mapping between two of its
 * row ids and an enumeration. The mapping is static and compares constants, so it works without a
 * table object.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Series of armaments.
class Armament_SeriesTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getName{this, "name"};
    Text getDesc{this, "desc"};
    Float getSortPriority{this, "sortPriority"};
};

}

class Armament_SeriesTableAccessor
    : public TableFile<MsgPackTable::Armament_SeriesTableAccessorBase, "armament_series"> {
public:
    enum class Series : int32_t { Mirel, Witch };
    // These are hashes of row ids, so renaming such a row means changing the string here too.
    static constexpr base::Hash idMirel_g = base::hashName("arma_series_000");
    static constexpr base::Hash idWitch_g = base::hashName("arma_series_010");

    // What neither series is is reported, and reads as `Mirel` and 0.
    static Series getSeries(base::Hash id);
    static base::Hash getId(Series series);

    // The static getId(Series) hides the inherited column member of the same name; these two
    // overloads forward to it, so lookups by row key still work.
    std::string getId(std::string_view key) const { return Layout::getId(key); }
    std::string getId(base::Hash keyHash) const { return Layout::getId(keyHash); }
};
