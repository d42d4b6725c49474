#pragma once
#include <algorithm>
#include <functional>
#include <memory>
#include <vector>

namespace Container {

namespace detail {
void reportForeignPoolItem();
}

// Keeps objects that are made up front, hands them out and takes them back. The pool owns them for its whole life.
template <class T>
class ObjectPool {
public:
    using Factory = std::function<std::unique_ptr<T>(int serialNumber)>;

    ObjectPool() = default; // setup must run before use
    ObjectPool(int capacity, T* defaultItem, const Factory& factory) {
        ObjectPool::setup(capacity, defaultItem, factory);
    }
    virtual ~ObjectPool() = default;
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;

    virtual void setup(int capacity, T* defaultItem, const Factory& factory) {
        DefaultItem = defaultItem;
        if (actives_.empty()) items_.clear(); // what is still in use somewhere stays alive
        frees_.clear();
        actives_.clear();
        Capacity = 0;
        addCapacity(capacity, factory);
    }

    void addCapacity(int size, const Factory& factory) {
        if (size <= 0) return;
        frees_.reserve(Capacity + size);
        actives_.reserve(Capacity + size);
        for (; size > 0; size--) {
            items_.push_back(factory(Capacity));
            frees_.push_back(items_.back().get());
            Capacity++;
        }
    }

    // The item that came back last, or `DefaultItem` when all are in use.
    virtual T* alloc() {
        if (frees_.empty()) return DefaultItem;
        T* item = frees_.back();
        frees_.pop_back();
        actives_.push_back(item);
        return item;
    }

    void free(T* item) {
        if (!item) return;
        auto found = std::find(actives_.rbegin(), actives_.rend(), item); // most come back soon
        if (found == actives_.rend()) return detail::reportForeignPoolItem();
        actives_.erase(std::next(found).base());
        frees_.push_back(item);
    }

    void freeAll(const std::function<void(T&)>& callback = nullptr) {
        for (size_t i = actives_.size(); i-- > 0;) {
            if (callback) callback(*actives_[i]);
            frees_.push_back(actives_[i]);
        }
        actives_.clear();
    }

    const std::vector<T*>& Actives() const { return actives_; } // in the order in which they were handed out
    const std::vector<T*>& Frees() const { return frees_; }

    T* DefaultItem = nullptr;
    int Capacity = 0;

private:
    std::vector<std::unique_ptr<T>> items_;
    std::vector<T*> frees_;
    std::vector<T*> actives_;
};

}
