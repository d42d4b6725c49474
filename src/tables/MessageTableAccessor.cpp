#include "tables/MessageTableAccessor.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"

std::string MessageTableAccessor::MessageTable::getMessage(std::string_view key) const {
    return getCell<std::string>(key, Configs::Language());
}

std::string PackagedMessages::getMessage(std::string_view key) const {
    return getCell<std::string>(key, Configs::Language());
}

std::string MessageTableAccessor::getMessage(std::string_view key) {
    if (MessageTable* table = getTable(key)) return table->getMessage(key);
    Diagnostics::Error::warn("key not found: '" + std::string(key) + "'");
    return "";
}

MessageTableAccessor::MessageTable* MessageTableAccessor::getTable(std::string_view key) {
    for (const Route& route : tableFileNames()) {
        if (!key.starts_with(route.prefix)) continue;
        auto table = tableCollection_.find(route.prefix);
        if (table != tableCollection_.end()) return table->second.get();
        open(route);
        return tableCollection_[route.prefix].get();
    }
    Diagnostics::Error::warn("invalid message key: '" + std::string(key) + "'");
    return nullptr;
}

void MessageTableAccessor::open(const Route& route) {
    tableCollection_[route.prefix] = std::make_unique<MessageTable>(route.tableName);
}
