/*
 * Loads a JSON file through the shared TableAccessor, binds one object in it as the table and
 * finds rows by key or by hash. A hash is first resolved to its key, the key to a row and the row
 * to a cell, which the conversion templates then turn into the wanted type. Each successful load
 * is paired with an unload in release(), which reset() also calls before it binds another file.
 */
#include "tables/JsonTableAccessorBase.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "math/NumericalConvert.h"
#include "tables/TableAccessor.h"
#include "tables/TableExType.h"

JsonTableAccessorBase::JsonTableAccessorBase(const std::string& tableName, bool isResources) {
    reset(tableName + ".json", tableName, isResources);
}

// Virtual calls in a destructor don't reach derived classes, and the qualified name makes that
// plain. A class that overrides release() has to clean up its own part.
JsonTableAccessorBase::~JsonTableAccessorBase() { JsonTableAccessorBase::release(); }

bool JsonTableAccessorBase::reset(const std::string& fileName, const std::string& rootKey, bool isResources) {
    // Has to come first: release() needs the old file name to unload the old file. It also leaves
    // an empty table in case the new one fails to bind.
    release();
    tableRoot_ = Singleton<TableAccessor>::Instance()->load(fileName, isResources);
    fileName_ = fileName;
    const base::Value* table = tableRoot_.isMap() ? tableRoot_.find(rootKey) : nullptr;
    // A file that loaded but lacks the table stays held here until the next release() gives it
    // back.
    if (!table || !table->isMap()) {
        Diagnostics::Error::stop("table reset is failed: " + fileName);
        return false;
    }
    table_ = *table;
    std::vector<std::string> keys;
    for (auto [key, row] : table_.asMap()) keys.push_back(key.string());
    resetHash2KeyMap(std::make_shared<RowKeys>(std::move(keys)));
    return true;
}

void JsonTableAccessorBase::release() {
    table_ = base::Value::map();
    resetHash2KeyMap();
    // Nothing is held, so there is nothing to unload. This makes repeated calls harmless, such as
    // one by the owner and one by the destructor.
    if (tableRoot_.isNull()) return;
    // The cache may be gone already when a table outlives it, so it is asked for without being
    // created.
    if (TableAccessor* cache = Singleton<TableAccessor>::InstanceOrNull()) cache->unload(fileName_);
    tableRoot_ = {};
    fileName_.clear();
}

bool JsonTableAccessorBase::containsKeyHash(base::Hash keyHash) const {
    const std::string* key = keyOf(keyHash);
    return key && containsKey(*key);
}

// A row has to be an object. For a key whose value is the number 5, containsKey() is true but this
// gives null.
const base::Value* JsonTableAccessorBase::get(std::string_view key) const {
    const base::Value* row = table_.find(key);
    return row && row->isMap() ? row : nullptr;
}

const base::Value* JsonTableAccessorBase::get(base::Hash keyHash) const {
    const std::string* key = keyOf(keyHash);
    return key ? get(*key) : nullptr;
}

const base::Value* JsonTableAccessorBase::cell(const base::Value* row, std::string_view column) {
    const base::Value* value = row ? row->find(column) : nullptr;
    return value && !value->isNull() ? value : nullptr;
}

// Tells three cases apart: no row gives null, a row with a null cell gives null too, but a row
// without the column throws. A misspelt column name thus shows up as soon as a row exists.
const base::Value* JsonTableAccessorBase::member(const base::Value* row, std::string_view column) {
    if (row && !row->find(column)) throw base::KeyNotFound("a row has no \"" + std::string(column) + "\"");
    return cell(row, column);
}

template <class T>
T JsonTableAccessorBase::convert(const base::Value& value) {
    using PMath::NumericalConvert;
    // One line applies for each T. A new type needs a line here as well as an instantiation below.
    if constexpr (std::is_same_v<T, std::string>) return std::string(value.asText());
    if constexpr (std::is_same_v<T, base::DateTime>) return TableExType::stringToDateTime(value.asText());
    if constexpr (std::is_same_v<T, bool>) return value.asBool();
    if constexpr (std::is_same_v<T, int8_t>) return NumericalConvert::ToSByte(value);
    if constexpr (std::is_same_v<T, uint8_t>) return NumericalConvert::ToByte(value);
    if constexpr (std::is_same_v<T, int16_t>) return NumericalConvert::ToInt16(value);
    if constexpr (std::is_same_v<T, uint16_t>) return NumericalConvert::ToUInt16(value);
    if constexpr (std::is_same_v<T, int32_t>) return NumericalConvert::ToInt32(value);
    if constexpr (std::is_same_v<T, uint32_t>) return NumericalConvert::ToUInt32(value);
    if constexpr (std::is_same_v<T, int64_t>) return NumericalConvert::ToInt64(value);
    if constexpr (std::is_same_v<T, uint64_t>) return NumericalConvert::ToUInt64(value);
    if constexpr (std::is_same_v<T, float>) return NumericalConvert::ToSingle(value);
    if constexpr (std::is_same_v<T, double>) return NumericalConvert::ToDouble(value);
}

template <class T>
ParameterTable::IArray<T> JsonTableAccessorBase::convertAll(const base::Value& value) {
    std::vector<T> elements;
    // A null element keeps its place as a default value, so the indexes don't shift: [1, null, 3]
    // becomes 1, 0, 3.
    for (const base::Value& element : value.asList()) elements.push_back(element.isNull() ? T() : convert<T>(element));
    return ParameterTable::IArray<T>(elements);
}

// The getters in the header call these templates from other files, while the bodies are here, so
// each type has to be instantiated. Dates get only the single conversion, not the one for arrays.
#define ELEMENT(T)                                                                                                     \
    template T JsonTableAccessorBase::convert(const base::Value&);                                                     \
    template ParameterTable::IArray<T> JsonTableAccessorBase::convertAll(const base::Value&);
ELEMENT(std::string)
ELEMENT(bool)
ELEMENT(int8_t)
ELEMENT(uint8_t)
ELEMENT(int16_t)
ELEMENT(uint16_t)
ELEMENT(int32_t)
ELEMENT(uint32_t)
ELEMENT(int64_t)
ELEMENT(uint64_t)
ELEMENT(float)
ELEMENT(double)
template base::DateTime JsonTableAccessorBase::convert(const base::Value&);
