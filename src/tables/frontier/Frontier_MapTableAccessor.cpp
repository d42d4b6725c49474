/*
 * Reads a numbered column by joining prefix and index, so "itemImg" with 3 reads itemImg3, while
 * an index outside 0 to 5 is reported as an error.
 */
#include "tables/frontier/Frontier_MapTableAccessor.h"
#include "core/Diagnostics.h"

std::string Frontier_MapTableAccessor::getItem(base::Hash hashId, const char* column, int keyIndex) const {
    if (keyIndex >= 0 && keyIndex <= 5) return getCell<std::string>(hashId, column + std::to_string(keyIndex));
    Diagnostics::Error::stop("invalid keyIndex");
    return "";
}
