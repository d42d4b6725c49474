/*
 * Lends a fixed set of slots by handle: `issue` moves an index from the free list to the active
 * one, `getIndex` checks a handle and finds its slot again, and `release` moves the index back. An
 * index lies in one list at a time, and its holder's handle is -1 just while it is free.
 */
#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

namespace Container {

// A fixed number of slots behind integer handles. A handle carries a generation, so a stale one fails.
template <class T>
class StructPool {
public:
    struct Holder {
        int handle = -1; // -1 while the slot is free
        T element{};     // the caller's; the pool never clears it
    };

    explicit StructPool(int count) : holders_(count) {
        freeList_.reserve(count);
        activeList_.reserve(count);
        for (int i = count; i-- > 0;) freeList_.push_back(i);
    }

    int issue() {
        if (freeList_.empty()) return -1;
        int index = freeList_.back();
        freeList_.pop_back();
        activeList_.push_back(index);
        int handle;
        // The index fills the low 16 bits and the count of issues goes above it: a new pool gives
        // 0 | 1 << 16 = 65536, then 1 | 2 << 16 = 131073. A result of -1 would mark the slot as
        // free, so the next count is tried.
        do handle = int(uint32_t(index) | uint32_t(++counter_) << 16);
        while (handle == -1);
        return holders_[index].handle = handle;
    }

    bool release(int handle) {
        int index = getIndex(handle);
        if (index < 0) return false;
        // `getIndex` has shown that the slot is active, so the search finds it. Erasing keeps the
        // order of issue, at linear cost.
        activeList_.erase(std::find(activeList_.begin(), activeList_.end(), index));
        holders_[index].handle = -1;
        freeList_.push_back(index);
        return true;
    }

    Holder* getByHandle(int handle) {
        int index = getIndex(handle);
        return index < 0 ? nullptr : &holders_[index];
    }

    int getIndex(int handle) const {
        int index = handle & 0xFFFF;
        return handle != -1 && index < Length() && holders_[index].handle == handle ? index : -1;
    }

    void clear() {
        freeList_.clear();
        activeList_.clear();
        for (int i = 0; i < Length(); i++) {
            holders_[i].handle = -1;
            // After this the highest index goes out first, unlike in a new pool.
            freeList_.push_back(i);
        }
    }

    int Length() const { return int(holders_.size()); }
    const std::vector<int>& ActiveList() const { return activeList_; } // in the order of issue

protected:
    int counter_ = 0;
    std::vector<Holder> holders_;
    std::vector<int> freeList_;
    std::vector<int> activeList_;
};

}
