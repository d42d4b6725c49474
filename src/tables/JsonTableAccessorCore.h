#pragma once
#include "base/Value.h"
#include <concepts>
#include <string>

// A JSON table without the hashes of its keys. It keeps what it reads, so a file once read stays in the table cache.
class JsonTableAccessorCore {
public:
    virtual ~JsonTableAccessorCore() = default;

    // False, and nothing changes, where there is no such table.
    bool reset(const std::string& filename, const std::string& rootKey, bool isResources = false);
    bool reset(const std::same_as<base::Value> auto& table, const std::string& rootKey) {
        const base::Value* root = table.isMap() ? table.find(rootKey) : nullptr;
        return root && reset(*root);
    }
    bool reset(const std::same_as<base::Value> auto& rootTable) {
        if (rootTable.isMap()) table_ = rootTable;
        return rootTable.isMap();
    }

    virtual const base::Value* get(std::string_view key) const; // the row, or null
    const base::Value& Table() const { return table_; }

private:
    base::Value table_ = base::Value::map();
};
