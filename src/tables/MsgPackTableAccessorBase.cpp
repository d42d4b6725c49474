/*
 * Binds a table from a cached file and finds its rows, remembering the last one so that reading
 * several columns takes one search. reset gives back the old file before it takes the new one, and
 * both find methods fill the remembered row through remember. Const reads change that row and the
 * access count, so one accessor must not be read by several threads at once.
 */
#include "tables/MsgPackTableAccessorBase.h"
#include "core/Singleton.h"
#include "tables/TableAccessor.h"
#include <stdexcept>

MsgPackTableAccessorBase::MsgPackTableAccessorBase(const std::string& tableName, bool isResources)
    : MsgPackTableAccessorBase() { // so that a failed binding gives the file back
    reset(tableName + ".json", tableName, isResources);
}

MsgPackTableAccessorBase::~MsgPackTableAccessorBase() { MsgPackTableAccessorBase::release(); }

bool MsgPackTableAccessorBase::reset(const std::string& fileName, const std::string& rootKey, bool isResources) {
    // The old file goes first, so a throw below leaves the accessor without its former table.
    release();
    auto cache = Singleton<TableAccessor>::Instance();
    auto file = isResources ? cache->getResources2(fileName) : cache->get2(fileName);
    if (!file) throw std::runtime_error("no table file: " + fileName);

    // Set before bind, which can throw when it already holds the file; release then needs the name
    // to give it back.
    fileName_ = fileName;
    bind(std::move(file), rootKey);
    return true;
}

void MsgPackTableAccessorBase::bind(std::shared_ptr<const ParameterTable::Handle> file, std::string_view rootKey) {
    tableRoot_ = std::move(file);
    table_ = tableRoot_->getTable(rootKey);
    resetHash2KeyMap(tableRoot_->Keys());
}

void MsgPackTableAccessorBase::release() {
    // The remembered row points into the file's cells, so it must not outlast the file.
    forgetRow();
    table_ = {};
    if (!tableRoot_) return;
    // An accessor can outlive the cache; then there is nothing to tell it, and only the handle is
    // dropped.
    if (TableAccessor* cache = Singleton<TableAccessor>::InstanceOrNull()) cache->unload(fileName_);
    tableRoot_ = nullptr;
    fileName_.clear();
}

bool MsgPackTableAccessorBase::containsKey(std::string_view key) const {
    return !key.empty() && table_.ContainsKey(base::hashName(key));
}

bool MsgPackTableAccessorBase::containsKeyHash(base::Hash keyHash) const {
    // Goes by way of the key's text, so that an override of containsKey counts here too.
    const std::string* key = keyOf(keyHash);
    return key && containsKey(*key);
}

bool MsgPackTableAccessorBase::find(std::string_view key) const {
    if (!remember(ParameterTable::Map(tableOf(key)[base::hashName(key)].Ptr()))) return false;
    lastKey_ = key;
    hasLastKey_ = true;
    // Both kinds of key share one remembered row, so each find clears the other's mark. Otherwise
    // an earlier hash would still match and give this newer row.
    lastKeyHash_ = {};
    return true;
}

bool MsgPackTableAccessorBase::find(base::Hash keyHash) const {
    if (!remember(ParameterTable::Map(tableOf(keyHash)[keyHash].Ptr()))) return false;
    lastKeyHash_ = keyHash;
    hasLastKey_ = false;
    return true;
}

bool MsgPackTableAccessorBase::remember(ParameterTable::Map row) const {
    if (!row.isMap()) return false;
    auto [table, cell] = row.Ptr();
    const uint64_t* cells = &table->cells[Hvc::AppPlugin::PrmTbl::place(cell)];
    // The file's serial goes above the row's first cell: serial 3 and cell 7 give 0x300000007, and
    // the same cell in file 4 gives 0x400000007.
    cache_ = {row, cells, uint64_t{table->serial} << 32 | cells[0]};
    return true;
}

void MsgPackTableAccessorBase::forgetRow() {
    cache_ = {};
    hasLastKey_ = false;
    lastKeyHash_ = {};
}
