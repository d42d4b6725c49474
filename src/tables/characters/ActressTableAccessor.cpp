/*
 * Builds the hash of an actress's default form from her key: the key "abc" gives the hash of
 * "exabc".
 */
#include "tables/characters/ActressTableAccessor.h"
#include "core/Diagnostics.h"

base::Hash ActressTableAccessor::getDefaultExId(std::string_view actressId) const {
    // Comes before the warning, so an unknown actress yields the empty hash silently.
    if (!containsKey(actressId)) return {};
    Diagnostics::Error::warn("getDefaultExIdが使用されました。actressIdでの指定は避けてください。");
    return base::hashName("ex" + std::string(actressId));
}

base::Hash ActressTableAccessor::getDefaultExId(base::Hash actressHash) const {
    const std::string* key = keyOf(actressHash);
    // The prefix needs the text, so the hash is first turned back into its key.
    return key ? getDefaultExId(*key) : base::Hash();
}
