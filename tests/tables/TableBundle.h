#pragma once
#include "core/Singleton.h"
#include "core/SingletonClassCollection.h"
#include "tables/TableAccessor.h"
#include "tables/TableResources.h"
#include <map>

// A table bundle in memory, open while this stands. Files may be changed and added at any time.
struct TableBundle {
    TableBundle() {
        TableResources::setTableAssets([this](const std::string& name) { return read(name); });
    }
    ~TableBundle() {
        TableResources::clear();
        SingletonClassCollection::release();
    }
    void add(const std::string& table, const std::string& rows) {
        files[table + ".json"] = TableResources::convertJsonToMessagePack("{\"" + table + "\": " + rows + "}");
    }
    std::optional<base::Bytes> read(const std::string& name) {
        ++reads[name];
        auto file = files.find(name);
        return file == files.end() ? std::nullopt : std::optional(file->second);
    }

    std::map<std::string, base::Bytes> files;
    std::map<std::string, int> reads;
};
