#pragma once
#include "tables/ParameterTable.h"
#include "tables/TableHashMap.h"
#include <cstring>

// Binds one table of a table file, which all its accessors share, and finds rows by their key or by the key's hash.
// What a key that no row has, and a column that a row lacks, read as: 0, false, "", no array.
class MsgPackTableAccessorBase : public TableHashMap {
public:
    MsgPackTableAccessorBase() = default;
    MsgPackTableAccessorBase(const std::string& tableName, bool isResources); // binds the file TABLE.json
    ~MsgPackTableAccessorBase() override;

    // Throws where the file is missing or broken, or has no readable keys.
    bool reset(const std::string& fileName, const std::string& rootKey, bool isResources);
    virtual void release();

    const std::vector<std::string>& Keys() const { return hashedKeys(); } // in the order of the file
    virtual int Count() const { return table_.Count(); }
    virtual bool containsKey(std::string_view key) const;
    bool containsKeyHash(base::Hash keyHash) const;

    const ParameterTable::Map& table() const { return table_; }

    // The row, or none. The last row found is remembered, since callers read column after column.
    ParameterTable::Map get(std::string_view key) const { return mapOf(row(key)); }
    ParameterTable::Map get(base::Hash keyHash) const { return mapOf(row(keyHash)); }
    ParameterTable::Map get(std::nullptr_t) const = delete; // a literal 0 is no key
    mutable int AccessCount = 0;

    // Cells by the name of their column, for tables whose columns are known at run time only. The key is a text or a
    // hash.
    template <class Key>
    ParameterTable::Value getData(const Key& key, std::string_view column) const {
        return get(key)[column];
    }
    template <class T, class Key>
    T getCell(const Key& key, std::string_view column) const {
        return getData(key, column).template cell<T>();
    }
    template <class T, class Key>
    ParameterTable::IArray<T> getArray(const Key& key, std::string_view column) const { // none also without the cell
        ParameterTable::Value value = getData(key, column);
        return value.IsNull() ? nullptr : ParameterTable::IArray<T>(ParameterTable::Array(value.Ptr()));
    }
    ParameterTable::IArray<std::string> getStringArray(base::Hash keyHash, std::string_view column) const {
        return getArray<std::string>(keyHash, column);
    }

protected:
    // A row as its columns read it.
    struct Row {
        ParameterTable::Map map;
        const uint64_t* cells = nullptr; // a column's cell stands at its place
        uint64_t columns = 0;            // nearly all rows of a file have the same
    };
    // The remembered row, or null where no row has the key.
    const Row* row(std::string_view key) const {
        ++AccessCount;
        return (hasLastKey_ && isLast(key)) || find(key) ? &cache_ : nullptr;
    }
    const Row* row(base::Hash keyHash) const {
        ++AccessCount;
        return lastRow(keyHash) || find(keyHash) ? &cache_ : nullptr;
    }
    // Only if it is the remembered one, and not counted.
    const Row* lastRow(base::Hash keyHash) const {
        return keyHash == lastKeyHash_ && keyHash.value ? &cache_ : nullptr;
    }

    void bind(std::shared_ptr<const ParameterTable::Handle> file, std::string_view rootKey);

    // Where a table lies in several files, the key chooses one.
    virtual ParameterTable::Map tableOf(std::string_view) const { return table_; }
    virtual ParameterTable::Map tableOf(base::Hash) const { return table_; }

private:
    // Most keys have 8 to 16 bytes, which two comparisons of 8 cover.
    bool isLast(std::string_view key) const {
        size_t size = key.size();
        if (size != lastKey_.size()) return false;
        if (size < 8 || size > 16) return key == lastKey_;
        auto eight = [](const char* p) {
            uint64_t n;
            std::memcpy(&n, p, 8);
            return n;
        };
        const char *a = key.data(), *b = lastKey_.data();
        return eight(a) == eight(b) && eight(a + size - 8) == eight(b + size - 8);
    }
    static ParameterTable::Map mapOf(const Row* row) { return row ? row->map : ParameterTable::Map(); }
    bool find(std::string_view key) const; // false: the remembered row stays
    bool find(base::Hash keyHash) const;
    bool remember(ParameterTable::Map row) const;
    void forgetRow();

    std::shared_ptr<const ParameterTable::Handle> tableRoot_;
    ParameterTable::Map table_;
    std::string fileName_; // as the table cache counts it; empty while nothing is bound

    mutable Row cache_;
    mutable std::string lastKey_;
    mutable base::Hash lastKeyHash_;
    mutable bool hasLastKey_ = false;
};
