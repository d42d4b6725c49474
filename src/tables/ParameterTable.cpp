#include "tables/ParameterTable.h"
#include "base/Codec.h"
#include "base/Convert.h"
#include "base/Json.h"
#include <cmath>
#include <stdexcept>

namespace ParameterTable {

namespace AppPlugin = Hvc::AppPlugin;

template <class T>
T Value::get() const {
    if constexpr (std::is_same_v<T, std::string>)
        return std::string(prmTblStr(value_));
    else if constexpr (std::is_same_v<T, bool>)
        return prmTblBoolean(value_);
    else if constexpr (std::is_same_v<T, base::Hash>)
        return {get<uint32_t>()};
    else if constexpr (std::is_floating_point_v<T>)
        return static_cast<T>(prmTblNumber(value_));
    else if constexpr (sizeof(T) < 4)
        return base::lowBits<T>(base::toInteger<int32_t>(prmTblNumber(value_)));
    else
        return base::toInteger<T>(prmTblNumber(value_));
}

template <class T>
T Value::cell() const {
    if constexpr (std::is_same_v<T, base::Hash>)
        return {cell<uint32_t>()};
    else if constexpr (std::is_same_v<T, uint32_t> || std::is_same_v<T, uint64_t>)
        return base::lowBits<T>(base::toInteger<int64_t>(prmTblNumber(value_)));
    else
        return get<T>();
}

Handle::Handle(base::Bytes bytes) : ptr_(AppPlugin::prmTblSetup(std::move(bytes))) {
    if (!ptr_) throw std::runtime_error("no table file");
    keys_ = std::make_shared<std::vector<std::string>>(Decompresser::getKeys(prmTblKeys(ptr_)));
}

std::vector<std::string> Decompresser::getKeys(std::string_view buffer) {
    constexpr size_t limit = 64 << 20;
    std::vector<std::string> keys;
    base::Value list = base::readJson(std::string(base::textOf(base::unzlib(base::bytesOf(buffer), limit))));
    for (const base::Value& key : list.asList()) keys.emplace_back(key.asText());
    return keys;
}

template <class T>
IArray<T>::IArray(const std::vector<T>& elements) : count_(static_cast<int>(elements.size())), source_(Elements) {
    auto copy = std::make_shared<T[]>(elements.size());
    std::copy(elements.begin(), elements.end(), copy.get());
    first_ = copy.get();
    owner_ = std::move(copy);
}

template <class T>
IArray<T>::IArray(Array array) : count_(array.Count()), source_(Cells) {
    if (count_ == 0) return;
    AppPlugin::PrmTblValue value = array.Ptr();
    owner_ = value.table->shared_from_this();
    first_ = &value.table->cells[AppPlugin::PrmTbl::place(value.cell) + 1];
}

template <class T>
T IArray<T>::Item(int index) const {
    if (index < 0 || index >= count_) {
        if (source_ == Cells) return T();
        throw std::out_of_range("array index " + std::to_string(index) + " of " + std::to_string(count_));
    }
    if (source_ == Elements) return static_cast<const T*>(first_)[index];
    return Value({static_cast<const AppPlugin::PrmTbl*>(owner_.get()), static_cast<const uint64_t*>(first_)[index]})
        .template get<T>();
}

template <class T>
bool IArray<T>::contains(const T& key) const {
    for (const T& element : *this) {
        if (element == key) return true;
        if constexpr (std::is_floating_point_v<T>) {
            if (std::isnan(element) && std::isnan(key)) return true;
        }
    }
    return false;
}

template <class T>
std::vector<T> IArray<T>::toArray() const {
    return std::vector<T>(begin(), end());
}

#define ELEMENT(T)                                                                                                     \
    template class IArray<T>;                                                                                          \
    template T Value::get() const;                                                                                     \
    template T Value::cell() const;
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
ELEMENT(std::string)
ELEMENT(base::Hash)

}
