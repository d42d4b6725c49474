#pragma once
#include "base/Value.h"
#include "tables/ParameterTable.h"
#include "tables/TableHashMap.h"

// Binds a table that is a JSON text: those that the client needs before it has the table bundle. Rows are found as in
// table files. What is missing or null reads as 0, false, "", no array; but a row without the column throws, as does a
// cell of another type than asked for.
class JsonTableAccessorBase : public TableHashMap {
public:
    JsonTableAccessorBase() = default;
    JsonTableAccessorBase(const std::string& tableName, bool isResources); // binds the file TABLE.json
    ~JsonTableAccessorBase() override;

    // False, and reported, where the file or its table is missing; then no key has a row.
    bool reset(const std::string& fileName, const std::string& rootKey, bool isResources);
    virtual void release();

    const std::vector<std::string>& Keys() const { return hashedKeys(); } // in the order of the file
    int Count() const { return static_cast<int>(table_.size()); }
    bool containsKey(std::string_view key) const { return !key.empty() && table_.find(key); }
    bool containsKeyHash(base::Hash keyHash) const;

    const base::Value* get(std::string_view key) const; // the row, or null
    const base::Value* get(base::Hash keyHash) const;
    const base::Value* getData(std::string_view key, std::string_view column) const { return cell(get(key), column); }
    const base::Value* getData(base::Hash keyHash, std::string_view column) const { return cell(get(keyHash), column); }

    template <class T>
    T getCell(const auto& key, std::string_view column) const {
        const base::Value* value = member(get(key), column);
        return value ? convert<T>(*value) : T();
    }
    template <class T>
    ParameterTable::IArray<T> getArray(const auto& key, std::string_view column) const {
        const base::Value* value = member(get(key), column);
        return value ? convertAll<T>(*value) : nullptr;
    }

private:
    static const base::Value* cell(const base::Value* row, std::string_view column);
    static const base::Value* member(const base::Value* row, std::string_view column);
    template <class T>
    static T convert(const base::Value& value);
    template <class T>
    static ParameterTable::IArray<T> convertAll(const base::Value& value);

    base::Value tableRoot_; // null unless a file is held
    base::Value table_ = base::Value::map();
    std::string fileName_;
};
