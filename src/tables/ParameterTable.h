#pragma once
#include "base/Convert.h"
#include "platform/PrmTbl.h"
#include <memory>

class RowKeys;

// Views into one parsed table file.
namespace ParameterTable {

// One value, or none: a key that is missing. Asked for another kind than it has, it is 0, false or "".
class Value {
public:
    using Type = Hvc::AppPlugin::PrmTblType;

    Value() = default;
    explicit Value(Hvc::AppPlugin::PrmTblValue value) : value_(value) {}

    bool IsNull() const { return !value_; }
    Type GetType() const { return prmTblType(value_); }
    // As an element of an array is read: whole numbers are cut towards zero, and those of 32 and 64 bits stop at their
    // bounds, so that -1 as an unsigned one is 0; the smaller ones keep the low bits.
    template <class T>
    T get() const;
    // As a cell is read: -1 as an unsigned number of 32 bits is 4294967295.
    template <class T>
    T cell() const;

    Hvc::AppPlugin::PrmTblValue Ptr() const { return value_; }

protected:
    Hvc::AppPlugin::PrmTblValue value_;
};

// A row, or any other map. A missing one has nothing in it.
class Map : public Value {
public:
    using Value::Value;
    explicit operator bool() const { return !IsNull(); }
    bool isMap() const { return value_ && Hvc::AppPlugin::PrmTbl::is(value_.cell, Hvc::AppPlugin::PrmTbl::Map); }
    int Count() const { return prmTblMapSize(value_); }
    bool ContainsKey(base::Hash key) const { return prmTblIsMapKeyExist(value_, key); }
    Value operator[](base::Hash key) const { return Value(prmTblMap(value_, key)); }
    Value operator[](std::string_view key) const { return (*this)[base::hashName(key)]; }
};

class Array : public Value {
public:
    using Value::Value;
    int Count() const { return prmTblArraySize(value_); }
    Value at(int index) const { return Value(prmTblArray(value_, index)); }
};

// A parsed file. The table cache, the accessors and the arrays that they gave out share it.
class Handle {
public:
    explicit Handle(base::Bytes bytes); // throws for a file that can't be read, or without good row keys

    const Hvc::AppPlugin::PrmTblHandle& Ptr() const { return ptr_; }
    Map getTable(std::string_view name) const { return Map(prmTblTable(ptr_, base::hashName(name))); }
    const std::shared_ptr<const RowKeys>& Keys() const { return keys_; }

private:
    Hvc::AppPlugin::PrmTblHandle ptr_;
    std::shared_ptr<const RowKeys> keys_;
};

// The names in a compressed list. Throws where it is none.
struct Decompresser {
    static std::vector<std::string> getKeys(std::string_view buffer);
};

// What an array column gives. It is "none" where its row is missing, which is not the same as an empty one:
//
//     if (auto ratios = table.getRatios(key)) …
//     for (float ratio : table.getRatios(key)) …
//
// It keeps what it shows, and converts an element when that is read.
template <class T>
class IArray {
public:
    IArray() = default;
    IArray(std::nullptr_t) {}
    explicit IArray(const std::vector<T>& elements);
    explicit IArray(Array array);

    explicit operator bool() const { return source_ != None; }
    bool operator==(std::nullptr_t) const { return source_ == None; }

    int Count() const { return count_; }
    T Item(int index) const; // beyond the end: of a table's array 0, false or "", else std::out_of_range
    T operator[](int index) const { return Item(index); }
    bool contains(const T& key) const; // a NaN is in an array that holds one
    std::vector<T> toArray() const;

    class Iterator {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;
        T operator*() const { return array_->Item(index_); }
        Iterator& operator++() {
            ++index_;
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++index_;
            return old;
        }
        bool operator==(const Iterator& other) const { return index_ == other.index_; }

    private:
        friend class IArray;
        const IArray* array_ = nullptr;
        int index_ = 0;
    };
    Iterator begin() const { return at(0); }
    Iterator end() const { return at(count_); }

private:
    Iterator at(int index) const {
        Iterator it;
        it.array_ = this;
        it.index_ = index;
        return it;
    }

    Hvc::AppPlugin::PrmTblRef<Hvc::AppPlugin::PrmTblShared> owner_;
    const void* first_ = nullptr; // finished elements, or the cells of a table file
    int count_ = 0;
    enum : uint8_t { None, Elements, Cells } source_ = None;
};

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

template <class T>
IArray<T>::IArray(Array array) : count_(array.Count()), source_(Cells) {
    if (count_ == 0) return;
    Hvc::AppPlugin::PrmTblValue value = array.Ptr();
    owner_ = value.table;
    first_ = &value.table->cells[Hvc::AppPlugin::PrmTbl::place(value.cell) + 1];
}

}
