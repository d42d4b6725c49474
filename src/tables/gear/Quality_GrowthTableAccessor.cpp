/*
 * Loads growth tables on demand, one for each growth type, and keeps their rows for later calls.
 * Rows are held through pointers in a cache that is never emptied, so returned references last as
 * long as this object.
 */
#include "tables/gear/Quality_GrowthTableAccessor.h"
#include "core/Diagnostics.h"

const Quality_GrowthTableAccessor::Data& Quality_GrowthTableAccessor::getRow(const std::string& typeName, int quality) {
    static const Data none;
    auto refuse = [&]() -> const Data& {
        Diagnostics::Error::warn("no growth: type=" + typeName + ", quality=" + std::to_string(quality));
        return none;
    };
    // Bad arguments are refused before the cache is touched, so they open no file and add no
    // entry.
    if (typeName.empty() || quality < 0 || quality >= QUALITY_MAX) return refuse();

    auto known = cache_.find(typeName);
    if (known == cache_.end()) {
        MsgPackTable::Quality_GrowthTableAccessorBase table(typeName, false);
        // Starts the type with 100 null pointers. A quality without a row stays null and is
        // refused below on every call, without reading the file again.
        known = cache_.try_emplace(typeName, QUALITY_MAX).first;
        for (int i = 0; i < QUALITY_MAX; ++i) {
            std::string key = std::to_string(i);
            if (!table.containsKey(key)) continue;
            known->second[i] = std::make_unique<Data>(Data{table.getHp(key), table.getSpd(key), table.getDef(key),
                                                           table.getLongAtk(key), table.getLongAttr(key).toArray(),
                                                           table.getShortAtk(key), table.getShortAttr(key).toArray()});
        }
    }
    const auto& row = known->second[quality];
    return row ? *row : refuse();
}
