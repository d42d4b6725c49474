/*
 * Passes calls on to one MsgPackTableAccessorBase, which reset binds to a file, and adds a release
 * of all singletons of this type and a search by cell text.
 */
#include "tables/TableAccessorCore.h"
#include "core/SingletonClassCollection.h"
#include <stdexcept>

bool TableAccessorCore::reset(const std::string& filename, const std::string& rootKey) {
    return table_.reset(filename, rootKey, false);
}

void TableAccessorCore::releaseAll() {
    SingletonClassCollection::each<TableAccessorCore>([](TableAccessorCore& table) { table.release(); });
}

std::string TableAccessorCore::getKeyFromHash(base::Hash keyHash) const {
    if (auto key = table_.getKeyFromHash(keyHash)) return *key;
    throw std::out_of_range("no row has the hash " + std::to_string(keyHash.value));
}

std::optional<std::string> TableAccessorCore::lookupKey(std::string_view valueKey, std::string_view valueValue) const {
    // Walks the rows in the order of Keys(), so a search costs up to one cell read per row.
    for (const std::string& key : Keys()) {
        const ParameterTable::Value value = get(key)[valueKey];
        if (!value.IsNull() && value.get<std::string>() == valueValue) return key;
    }
    return std::nullopt;
}
