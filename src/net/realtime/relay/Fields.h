/*
 * Turns values into bytes and back, with the way for each type chosen at compile time. `packed`
 * asks `sizeOf` for the length, makes a `Packer` of it and has `write` fill it; `read` takes the
 * same fields in the same order. A change to how a type travels therefore has to be made in all
 * three, and in `store` and `load` if its size is fixed. Those two handle a whole value in one
 * claimed stretch; where `claim` gives none, it goes part by part.
 */
#pragma once
#include "base/Hash.h"
#include "net/realtime/relay/Packer.h"
#include <cmath>
#include <stdexcept>
#include <tuple>

// A record that travels names its fields once, in their order, and has its size, its writer and its reader by that:
//     static auto fields(auto& r) { return std::tie(r.uid, r.damage); }
namespace RTC::Protocol {

template <class T>
int sizeOf(const T& value);
template <class T>
void write(Packer& packer, const T& value);
// What stops early, or holds a number that isn't finite, throws.
template <class T>
void read(Packer& packer, T& value);

namespace detail {

template <class T>
concept Plain = std::is_arithmetic_v<T>;
template <class T>
concept Record = requires(T& r) { T::fields(r); };
// Asked before `Record` everywhere, so a type with its own `pack` isn't split into fields. `read`
// needs an `unpack` too, which isn't asked for here.
template <class T>
concept PacksItself = requires(const T& r, Packer& p) {
    r.pack(p);
    r.Size();
};
template <class T>
concept Hashed = std::is_same_v<T, base::Hash>;
// True of `std::vector`, not of `std::array`. `std::string` fits as well, so its own branch has to
// stand before the one for lists.
template <class T>
concept Grows = requires(T& list) { list.push_back(list[0]); };
template <class T>
concept Vector = requires(T& v) { v.x, v.y, v.z; };

// A fourth part counts where there is one: three floats take 12 bytes, four take 16.
auto partsOf(Vector auto& v) {
    if constexpr (requires { v.w; })
        return std::tie(v.x, v.y, v.z, v.w);
    else
        return std::tie(v.x, v.y, v.z);
}
// `T` is const when writing and not when reading; without the const removed, one overload serves
// both, and `fields` ties references of the matching kind.
template <class T>
auto partsOf(T& r)
    requires Record<std::remove_const_t<T>>
{
    return std::remove_const_t<T>::fields(r);
}

// Of what always takes as many bytes; 0 for anything else.
template <class T>
constexpr int fixedSize() {
    if constexpr (Plain<T> || Hashed<T>)
        return sizeof(T);
    else if constexpr (PacksItself<T>)
        return 0;
    else if constexpr (Record<T> || Vector<T>)
        return []<class... P>(std::type_identity<std::tuple<P&...>>) {
            // One part without a fixed size makes the whole 0, so a record with a string goes part
            // by part. A `uint16_t` and three floats give 2 + 12 = 14, whatever padding the struct
            // has in memory.
            return ((fixedSize<P>() > 0) && ...) ? (0 + ... + fixedSize<P>()) : 0;
        }(std::type_identity<decltype(partsOf(std::declval<T&>()))>());
    else
        return 0;
}
// `at` is a reference, so that the position carries over from one part to the next, also through
// nested records.
template <class T>
void store(uint8_t*& at, const T& value) {
    if constexpr (Plain<T>)
        Packer::store(at, value);
    else if constexpr (Hashed<T>)
        Packer::store(at, value.value);
    else
        std::apply([&](const auto&... parts) { (store(at, parts), ...); }, partsOf(value));
}
template <class T>
void load(const uint8_t*& at, T& value) {
    if constexpr (Plain<T>) {
        value = Packer::load<T>(at);
        // The same check as in `read`, which a value of fixed size leaves before it gets there.
        if constexpr (std::is_floating_point_v<T>)
            if (!std::isfinite(value)) throw std::out_of_range("a number isn't finite");
    } else if constexpr (Hashed<T>) {
        value.value = Packer::load<uint32_t>(at);
    } else {
        std::apply([&](auto&... parts) { (load(at, parts), ...); }, partsOf(value));
    }
}
template <class T>
concept Fixed = !Plain<T> && !Hashed<T> && fixedSize<T>() > 0;

inline uint16_t counted(size_t count) { // no field may be longer than its count can tell
    if (count > 0xFFFF) throw std::length_error("a field is too long to be packed");
    return uint16_t(count);
}

}

template <class T>
int sizeOf(const T& value) {
    using namespace detail;
    if constexpr (Plain<T> || Hashed<T>) {
        return sizeof(T);
    } else if constexpr (std::is_same_v<T, std::string> || std::is_same_v<T, base::Bytes>) {
        // "abc" takes 2 + 3 = 5. A field above 65535 bytes already throws here, before `packed`
        // has written anything.
        return 2 + counted(value.size());
    } else if constexpr (PacksItself<T>) {
        return value.Size();
    } else if constexpr (Record<T> || Vector<T>) {
        return std::apply([](const auto&... parts) { return (0 + ... + sizeOf(parts)); }, partsOf(value));
    } else { // a list: a count before it, unless its length never changes
        // A vector of "a" and "bc" takes 2 + 3 + 4 = 9; a `std::array` of them takes 7, as both
        // sides know its length.
        int size = Grows<T> ? 2 : 0;
        for (const auto& one : value) size += sizeOf(one);
        return size;
    }
}

template <class T>
void write(Packer& packer, const T& value) {
    using namespace detail;
    if constexpr (Fixed<T>)
        if (uint8_t* at = packer.claim(fixedSize<T>())) return store(at, value);
    if constexpr (Plain<T>) {
        packer.write(value);
    } else if constexpr (Hashed<T>) {
        packer.write(value.value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        // Called for its throw alone; the count it returns isn't needed here.
        counted(value.size());
        packer.write(value);
    } else if constexpr (std::is_same_v<T, base::Bytes>) {
        packer.write(counted(value.size()));
        packer.writeRaw(value);
    } else if constexpr (PacksItself<T>) {
        value.pack(packer);
    } else if constexpr (Record<T> || Vector<T>) {
        std::apply([&](const auto&... parts) { (write(packer, parts), ...); }, partsOf(value));
    } else {
        if constexpr (Grows<T>) packer.write(counted(value.size()));
        for (const auto& one : value) write(packer, one);
    }
}

template <class T>
void read(Packer& packer, T& value) {
    using namespace detail;
    if constexpr (Fixed<T>)
        if (const uint8_t* at = packer.claim(fixedSize<T>())) return load(at, value);
    if constexpr (Plain<T>) {
        packer.read(value);
        if constexpr (std::is_floating_point_v<T>)
            if (!std::isfinite(value)) throw std::out_of_range("a number isn't finite");
    } else if constexpr (Hashed<T>) {
        packer.read(value.value);
    } else if constexpr (std::is_same_v<T, std::string>) {
        packer.read(value);
    } else if constexpr (std::is_same_v<T, base::Bytes>) {
        const base::ByteView bytes = packer.readRaw(packer.read_ushort());
        // Copied out of the view, so the value doesn't depend on the packer's buffer.
        value.assign(bytes.begin(), bytes.end());
    } else if constexpr (PacksItself<T>) {
        value.unpack(packer);
    } else if constexpr (Record<T> || Vector<T>) {
        std::apply([&](auto&... parts) { (read(packer, parts), ...); }, partsOf(value));
    } else if constexpr (Grows<T>) {
        // Without this a value used again would keep its old entries in front. If an entry throws,
        // those read so far stay in the list.
        value.clear();
        for (int count = packer.read_ushort(); count > 0; --count) read(packer, value.emplace_back());
    } else {
        // No count to read: it takes as many entries as the list already has.
        for (auto& one : value) read(packer, one);
    }
}

template <class T>
ByteArray packed(const T& value) {
    Packer packer(sizeOf(value));
    write(packer, value);
    return packer.Buffer();
}

}
