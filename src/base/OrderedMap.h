#pragma once
#include <algorithm>
#include <cstdint>
#include <functional>
#include <initializer_list>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace base {

// Where `==` and a hash let a map with text keys be asked with any kind of text.
template <class K>
struct KeyTraits {
    using Asked = K;
};
template <>
struct KeyTraits<std::string> {
    using Asked = std::string_view;
};

// A map that is walked in the order in which its keys came. Entries lie side by side; adding one may move the others.
// Setting a key anew keeps its place. Don't write to a key that is in the map.
template <class K, class V>
class OrderedMap {
public:
    using Asked = typename KeyTraits<K>::Asked;
    using value_type = std::pair<K, V>;
    using iterator = typename std::vector<value_type>::iterator;
    using const_iterator = typename std::vector<value_type>::const_iterator;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const value_type& entry : entries) set(entry.first, entry.second);
    }

    bool empty() const { return entries_.empty(); }
    size_t size() const { return entries_.size(); }
    iterator begin() { return entries_.begin(); }
    iterator end() { return entries_.end(); }
    const_iterator begin() const { return entries_.begin(); }
    const_iterator end() const { return entries_.end(); }
    value_type& front() { return entries_.front(); }

    bool contains(const Asked& key) const { return indexOf(key) != none; }
    // Null where the key isn't there.
    V* find(const Asked& key) {
        size_t at = indexOf(key);
        return at == none ? nullptr : &entries_[at].second;
    }
    const V* find(const Asked& key) const { return const_cast<OrderedMap*>(this)->find(key); }
    V& at(const Asked& key) {
        if (V* value = find(key)) return *value;
        throw std::out_of_range("key not found");
    }
    const V& at(const Asked& key) const { return const_cast<OrderedMap*>(this)->at(key); }
    V& operator[](const Asked& key) {
        if (V* value = find(key)) return *value;
        return append(K(key), V());
    }

    // Adds the key or gives it a new value.
    V& set(const Asked& key, V value) {
        if (V* old = find(key)) return *old = std::move(value);
        return append(K(key), std::move(value));
    }
    // Adds the key only where it isn't there yet; answers whether it did.
    bool add(const Asked& key, V value) {
        if (contains(key)) return false;
        append(K(key), std::move(value));
        return true;
    }
    bool erase(const Asked& key) {
        size_t at = indexOf(key);
        if (at == none) return false;
        entries_.erase(entries_.begin() + static_cast<std::ptrdiff_t>(at));
        index();
        return true;
    }
    template <class Test>
    size_t eraseIf(Test test) {
        size_t gone = std::erase_if(entries_, test);
        if (gone) index();
        return gone;
    }
    void clear() {
        entries_.clear();
        slots_.clear();
    }
    void reserve(size_t count) {
        entries_.reserve(count);
        if (count > few && count * 2 > slots_.size()) index(count * 2);
    }

    // Equal when the same keys have the same values in the same order.
    friend bool operator==(const OrderedMap& a, const OrderedMap& b) { return a.entries_ == b.entries_; }

private:
    static constexpr size_t none = ~size_t{0};
    static constexpr size_t few = 8; // so many are found faster by looking at each

    size_t firstSlot(const Asked& key) const {
        return (std::hash<Asked>()(key) * 0x9E3779B97F4A7C15u >> 20) & (slots_.size() - 1);
    }
    size_t indexOf(const Asked& key) const {
        if (slots_.empty()) {
            for (size_t i = 0; i < entries_.size(); ++i) {
                if (entries_[i].first == key) return i;
            }
            return none;
        }
        for (size_t slot = firstSlot(key); slots_[slot]; slot = (slot + 1) & (slots_.size() - 1)) {
            if (entries_[slots_[slot] - 1].first == key) return slots_[slot] - 1;
        }
        return none;
    }
    V& append(K key, V value) {
        entries_.emplace_back(std::move(key), std::move(value));
        if (entries_.size() > few || !slots_.empty()) {
            if (entries_.size() * 2 > slots_.size()) {
                index();
            } else {
                enter(entries_.size() - 1);
            }
        }
        return entries_.back().second;
    }
    void enter(size_t at) {
        size_t slot = firstSlot(entries_[at].first);
        while (slots_[slot]) slot = (slot + 1) & (slots_.size() - 1);
        slots_[slot] = static_cast<uint32_t>(at + 1);
    }
    void index(size_t atLeast = 0) {
        slots_.clear();
        if (entries_.size() <= few && !atLeast) return;
        size_t room = 32;
        while (room < std::max(entries_.size() * 4, atLeast)) room *= 2;
        slots_.resize(room);
        for (size_t i = 0; i < entries_.size(); ++i) enter(i);
    }

    std::vector<value_type> entries_;
    std::vector<uint32_t> slots_; // place in entries_ plus one; 0 = free
};

}
