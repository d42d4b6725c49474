#pragma once
#include <algorithm>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <span>
#include <type_traits>

namespace UserData {

// A short list of plain values that lies in its owner while it has no more than N of them. A player can own twenty
// thousand pieces with half a dozen lists each.
template <class T, uint32_t N>
class SmallList {
    static_assert(std::is_trivially_copyable_v<T> && sizeof(T) * N >= sizeof(T*));

public:
    SmallList() = default;
    explicit SmallList(uint32_t size) { // of zeros
        if (size <= N) {
            size_ = size;
            std::memset(here_, 0, sizeof here_);
        } else {
            std::fill_n(room(size), size, T{});
        }
    }
    SmallList(std::initializer_list<T> values) : SmallList(std::span<const T>(values)) {}
    explicit SmallList(std::span<const T> values) {
        if (values.size() == N) { // the usual length: copied without a loop
            size_ = N;
            std::memcpy(here_, values.data(), sizeof here_);
        } else {
            std::ranges::copy(values, room(static_cast<uint32_t>(values.size())));
        }
    }
    SmallList(const SmallList& other) : size_(other.size_) {
        if (size_ <= N)
            std::memcpy(here_, other.here_, sizeof here_);
        else
            std::ranges::copy(other, room(size_));
    }
    SmallList(SmallList&& other) noexcept : size_(other.size_) {
        std::memcpy(here_, other.here_, sizeof here_);
        other.size_ = 0;
    }
    SmallList& operator=(SmallList other) noexcept {
        std::swap(size_, other.size_);
        std::swap(here_, other.here_);
        return *this;
    }
    ~SmallList() {
        if (size_ > N) delete[] data();
    }

    uint32_t size() const { return size_; }
    T* data() { return const_cast<T*>(static_cast<const SmallList*>(this)->data()); }
    const T* data() const {
        if (size_ <= N) return reinterpret_cast<const T*>(here_);
        T* elsewhere;
        std::memcpy(&elsewhere, here_, sizeof elsewhere);
        return elsewhere;
    }
    T& operator[](uint32_t at) { return data()[at]; }
    const T& operator[](uint32_t at) const { return data()[at]; }
    std::span<const T> all() const { return {data(), size_}; }
    operator std::span<const T>() const { return all(); }
    const T* begin() const { return data(); }
    const T* end() const { return data() + size_; }
    friend bool operator==(const SmallList& a, const SmallList& b) { return std::ranges::equal(a, b); }

private:
    T* room(uint32_t size) { // of an empty list
        size_ = size;
        if (size <= N) return reinterpret_cast<T*>(here_);
        T* elsewhere = new T[size];
        std::memcpy(here_, &elsewhere, sizeof elsewhere);
        return elsewhere;
    }

    uint32_t size_ = 0;
    alignas(T*) unsigned char here_[sizeof(T) * N] = {}; // the values, or where they are, as a pointer lies
};

}
