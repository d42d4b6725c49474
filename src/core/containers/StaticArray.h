#pragma once
#include <algorithm>
#include <vector>

// A list that never grows by itself.
template <class T>
class StaticArray {
public:
    StaticArray() = default; // has room for nothing until `resize`
    explicit StaticArray(int capacity) { resize(capacity); }

    void resize(int size) { // what still fits stays
        array_.resize(size_t(size));
        Count = std::min(Count, size);
    }
    T operator[](int i) const { return i < Count ? array_[size_t(i)] : T(); }
    bool add(T value) { // false where it is full
        if (Count == int(array_.size())) return false;
        array_[size_t(Count++)] = std::move(value);
        return true;
    }
    void remove() { Count = std::max(0, Count - 1); } // the last one
    void clear() { Count = 0; }
    std::vector<T>& toArray() { return array_; } // all of the room, also what isn't used

    auto begin() const { return array_.begin(); }
    auto end() const { return array_.begin() + Count; }

    int Count = 0;

private:
    std::vector<T> array_;
};
