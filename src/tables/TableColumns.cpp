/*
 * Reads cells through column objects and joins several files into one table. A column called with
 * a row key gets the row from its table, then the cell, and remembers where it found its column,
 * so that further rows with the same set of columns need no search. That memory is written during
 * const calls, so a column object is for one thread at a time.
 */
#include "tables/TableColumns.h"
#include "tables/TableExType.h"
#include <set>
#include <stdexcept>

TableColumns::TableColumns(const std::string& tableName, bool isResources) {
    if (!tableName.empty()) reset(tableName + ".json", tableName, isResources);
}

// Appends the column to its table's list: the first one becomes first_, a later one the next of
// the one before. The table's base part is constructed before the members, so both pointers are
// ready by then.
TableColumns::Column::Column(TableColumns* table, Key key, Type type, bool isArray, Names names)
    : Key(key), type(type), isArray(isArray), names(names), table_(table) {
    (table->last_ ? table->last_->next : table->first_) = this;
    table->last_ = this;
}

// Searches the row's set of columns for this one's hash and keeps the result together with the set
// it holds for. A place of 0 means that the set lacks the column.
[[gnu::noinline]] void TableColumns::Column::locate(const Row& row) const {
    auto [table, cell] = row.map.Ptr();
    columns_ = row.columns;
    place_ = table->find(table->columnsOf(cell), hash);
}

inline ParameterTable::Value TableColumns::Column::cellIn(const Row* row) const {
    if (!row) return {};
    // The place is good only for the set of columns it was found in, so a row with another set
    // needs a new search.
    if (row->columns != columns_) [[unlikely]]
        locate(*row);
    return place_ ? ParameterTable::Value({row->map.Ptr().table, row->cells[place_]}) : ParameterTable::Value();
}

// Nearly always the last row is asked again, and has the columns of the one before.
inline const MsgPackTableAccessorBase::Row* TableColumns::Column::lastRow(base::Hash rowKeyHash) const {
    const Row* row = table_->lastRow(rowKeyHash);
    if (!row || row->columns != columns_) return nullptr;
    // This path goes around table_->row(), so the access is counted here.
    ++table_->AccessCount;
    return row;
}

template <class T>
inline T TableColumns::Cell<T>::read(const Row* row) const {
    // A missing row and a missing column both arrive here as an empty value.
    ParameterTable::Value cell = cellIn(row);
    if constexpr (std::is_same_v<T, ParameterTable::Value>)
        return cell;
    else if constexpr (std::is_same_v<T, base::DateTime>)
        return TableExType::stringToDateTime(cell.template cell<std::string>());
    else if constexpr (std::is_same_v<T, std::string>)
        return std::string(prmTblStr(cell.Ptr()));
    else
        return cell.template cell<T>();
}
template <class T>
T TableColumns::Cell<T>::operator()(std::string_view rowKey) const {
    return read(table_->row(rowKey));
}
template <class T>
T TableColumns::Cell<T>::operator()(base::Hash rowKeyHash) const {
    // The quick path needs both the same row as last time and a known place for the column.
    // Otherwise find() asks the table for the row.
    if (const Row* row = lastRow(rowKeyHash)) [[likely]]
        return read(row);
    return find(rowKeyHash);
}
template <class T>
[[gnu::noinline]] T TableColumns::Cell<T>::find(base::Hash rowKeyHash) const {
    return read(table_->row(rowKeyHash));
}

template <class T>
inline ParameterTable::IArray<T> TableColumns::Cells<T>::read(const Row* row) const {
    // A row that isn't there gives a null array, so a caller has to allow for that.
    return row ? ParameterTable::IArray<T>(ParameterTable::Array(cellIn(row).Ptr())) : nullptr;
}
template <class T>
ParameterTable::IArray<T> TableColumns::Cells<T>::operator()(std::string_view rowKey) const {
    return read(table_->row(rowKey));
}
template <class T>
ParameterTable::IArray<T> TableColumns::Cells<T>::operator()(base::Hash rowKeyHash) const {
    if (const Row* row = lastRow(rowKeyHash)) [[likely]]
        return read(row);
    return find(rowKeyHash);
}
template <class T>
[[gnu::noinline]] ParameterTable::IArray<T> TableColumns::Cells<T>::find(base::Hash rowKeyHash) const {
    return read(table_->row(rowKeyHash));
}

// The bodies of the templates are in this file, so each type that a column can have must be
// instantiated here, to match the extern declarations in the header.
#define CELL(T)                                                                                                        \
    template class TableColumns::Cell<T>;                                                                              \
    template class TableColumns::Cells<T>;
CELL(std::string)
CELL(bool)
CELL(int8_t)
CELL(uint8_t)
CELL(int16_t)
CELL(uint16_t)
CELL(int32_t)
CELL(uint32_t)
CELL(int64_t)
CELL(float)
CELL(base::Hash)
template class TableColumns::Cell<base::DateTime>;
template class TableColumns::Cell<ParameterTable::Value>;

MergedFiles::MergedFiles(std::initializer_list<const char*> tableNames) {
    for (const char* name : tableNames) {
        for (auto& [letter, file] : files_) {
            // getTable goes by the first letter alone, so files named "alpha" and "arrow" couldn't
            // be told apart.
            if (letter == name[0]) throw std::invalid_argument(std::string("two files begin alike: ") + name);
        }
        files_.emplace_back(name[0], std::make_unique<MsgPackTableAccessorBase>(name, false));
    }
}

const MsgPackTableAccessorBase* MergedFiles::getTable(std::string_view key) const {
    for (auto& [letter, file] : files_) {
        // With files "alpha" and "beta", the key "b01" goes to "beta", while "x01" and an empty
        // key go on to the fallback, "alpha".
        if (!key.empty() && key[0] == letter) return file.get();
    }
    return files_.empty() ? nullptr : files_[0].second.get();
}

bool MergedFiles::containsKey(std::string_view key) const {
    return std::any_of(files_.begin(), files_.end(), [&](auto& file) { return file.second->containsKey(key); });
}

int MergedFiles::Count() const {
    int count = 0;
    for (auto& [letter, file] : files_) count += file->Count();
    return count;
}

std::shared_ptr<const RowKeys> MergedFiles::mergeKeys() const {
    std::vector<std::string> keys;
    // The views point at the keys inside the files, not at the strings in `keys`, which move when
    // that vector grows.
    std::set<std::string_view> known;
    for (auto& [letter, file] : files_) {
        for (const std::string& key : file->Keys()) {
            if (known.insert(key).second) keys.push_back(key);
        }
    }
    return std::make_shared<RowKeys>(std::move(keys));
}
