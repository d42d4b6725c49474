/*
 * Looks up map texts through a cache of one table: a repeated map id reuses the open table, and a
 * different id replaces it.
 */
#include "tables/frontier/FroMessageTableAccessor.h"
#include "core/Singleton.h"
#include "tables/MessageTableAccessor.h"
#include "tables/frontier/Frontier_MapTableAccessor.h"

struct FroMessageTableAccessor::Body : MessageTableAccessor::MessageTable {
    using MessageTable::MessageTable;
};

FroMessageTableAccessor::FroMessageTableAccessor() = default;
// Defined here because destroying the unique_ptr needs the complete Body, which the header only
// declares.
FroMessageTableAccessor::~FroMessageTableAccessor() = default;

std::string FroMessageTableAccessor::getMessage(std::string_view key, base::Hash mapId) {
    if (mapId != bodyMapId_) {
        release();
        std::string tableName = Singleton<Frontier_MapTableAccessor>::Instance()->getMsgTableName(mapId);
        // A map with an empty table name leaves body_ null, so its lookups return an empty string.
        if (!tableName.empty()) body_ = std::make_unique<Body>(tableName);
        // Stored even when no table was opened, so the next lookup for that map does not ask the
        // map table again.
        bodyMapId_ = mapId;
    }
    return body_ ? body_->getMessage(key) : "";
}

void FroMessageTableAccessor::release() {
    body_ = nullptr;
    bodyMapId_ = {};
}
