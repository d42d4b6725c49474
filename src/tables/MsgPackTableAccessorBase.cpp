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
    release();
    auto cache = Singleton<TableAccessor>::Instance();
    auto file = isResources ? cache->getResources2(fileName) : cache->get2(fileName);
    if (!file) throw std::runtime_error("no table file: " + fileName);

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
    forgetRow();
    table_ = {};
    if (!tableRoot_) return;
    if (TableAccessor* cache = Singleton<TableAccessor>::InstanceOrNull()) cache->unload(fileName_);
    tableRoot_ = nullptr;
    fileName_.clear();
}

bool MsgPackTableAccessorBase::containsKey(std::string_view key) const {
    return !key.empty() && table_.ContainsKey(base::hashName(key));
}

bool MsgPackTableAccessorBase::containsKeyHash(base::Hash keyHash) const {
    const std::string* key = keyOf(keyHash);
    return key && containsKey(*key);
}

ParameterTable::Map MsgPackTableAccessorBase::find(std::string_view key) const {
    ParameterTable::Map row(tableOf(key)[base::hashName(key)].Ptr());
    if (!row.isMap()) return {}; // the remembered row stays
    lastKey_ = key;
    hasLastKey_ = true;
    lastKeyHash_ = {};
    return cache_ = row;
}

ParameterTable::Map MsgPackTableAccessorBase::find(base::Hash keyHash) const {
    ParameterTable::Map row(tableOf(keyHash)[keyHash].Ptr());
    if (!row.isMap()) return {};
    lastKeyHash_ = keyHash;
    hasLastKey_ = false;
    return cache_ = row;
}

void MsgPackTableAccessorBase::forgetRow() {
    cache_ = {};
    hasLastKey_ = false;
    lastKeyHash_ = {};
}
