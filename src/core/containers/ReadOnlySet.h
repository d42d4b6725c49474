/*
 * Gives read access and set comparisons over a set owned elsewhere, by pointer, so it must not
 * outlive that set. The comparisons take anything that can be iterated and rest on two questions:
 * how many of the set's values occur in the other, and whether the other holds a value that the
 * set lacks.
 */
#pragma once
#include <set>

namespace Container {

// What an owner hands out over a set that it goes on writing itself; see ReadOnlyDictionary.
template <class T, class Set = std::set<T>>
class ReadOnlySet {
public:
    ReadOnlySet(const Set& set) : _set(&set) {}
    ReadOnlySet(const Set&&) = delete;

    int Count() const { return int(_set->size()); }
    bool Contains(const T& value) const { return _set->contains(value); }
    // An empty set is a subset of everything, since 0 == 0.
    bool IsSubsetOf(const auto& other) const { return countIn(other) == _set->size(); }
    bool IsSupersetOf(const auto& other) const {
        for (auto& value : other)
            if (!_set->contains(value)) return false;
        return true;
    }
    bool Overlaps(const auto& other) const { return countIn(other) > 0; }
    bool SetEquals(const auto& other) const { return IsSubsetOf(other) && IsSupersetOf(other); }
    bool IsProperSubsetOf(const auto& other) const { return IsSubsetOf(other) && !IsSupersetOf(other); }
    bool IsProperSupersetOf(const auto& other) const { return IsSupersetOf(other) && !IsSubsetOf(other); }
    auto begin() const { return _set->begin(); }
    auto end() const { return _set->end(); }

private:
    size_t countIn(const auto& other) const {
        // Collects into a set so that duplicates count once: for {1, 2} against the list 1, 1, 3
        // the answer is 1.
        std::set<T> found;
        for (auto& value : other)
            if (_set->contains(value)) found.insert(value);
        return found.size();
    }

    const Set* _set;
};

}
