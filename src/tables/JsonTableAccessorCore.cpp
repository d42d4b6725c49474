/*
 * Loads a JSON table through the shared table cache and hands out its rows; a value under a key
 * that is not a map reads as a missing row.
 */
#include "tables/JsonTableAccessorCore.h"
#include "core/Singleton.h"
#include "tables/TableAccessor.h"

bool JsonTableAccessorCore::reset(const std::string& filename, const std::string& rootKey, bool isResources) {
    return reset(Singleton<TableAccessor>::Instance()->load(filename, isResources), rootKey);
}

const base::Value* JsonTableAccessorCore::get(std::string_view key) const {
    const base::Value* row = table_.find(key);
    return row && row->isMap() ? row : nullptr;
}
