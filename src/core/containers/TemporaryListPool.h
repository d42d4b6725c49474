/*
 * Keeps one pool of emptied vectors per element type and lends them out in a `Container`, whose
 * end brings the vector back. The `void` version is the entrance: it finds or creates the pool of
 * a type through `Singleton` and notes how to drop it, so that `clear` can drop them all. Each
 * pool has a mutex for its vectors, and a shared one guards the list of disposers.
 */
#pragma once
#include "core/Singleton.h"
#include <mutex>
#include <utility>
#include <vector>

namespace Container {

// Scratch lists for the length of one call. They keep their grown storage for the next caller:
//     auto hits = Container::TemporaryListPool<>::alloc<UnitBase*>();
//     hits.List.push_back(unit);
template <class T = void>
class TemporaryListPool : public std::enable_shared_from_this<TemporaryListPool<T>> {
public:
    class Container {
    public:
        explicit Container(std::vector<T> list, std::shared_ptr<TemporaryListPool> owner)
            : List(std::move(list)), owner_(std::move(owner)) {}
        // Moving empties the other's `owner_`, so its destructor gives nothing back and the list
        // returns once.
        Container(Container&&) = default;
        Container& operator=(Container&& other) {
            // The list held so far has to go back to its own pool before `List` and `owner_` are
            // overwritten.
            Dispose();
            List = std::move(other.List);
            owner_ = std::move(other.owner_);
            return *this;
        }
        ~Container() { Dispose(); }

        void Dispose() {
            // Taking the owner out first makes a second call do nothing, such as the destructor's
            // after an explicit `Dispose`.
            if (auto owner = std::exchange(owner_, nullptr)) owner->free(*this);
        }

        std::vector<T> List;

    private:
        std::shared_ptr<TemporaryListPool> owner_; // a pool that was dropped lives until its last list is back
    };

    Container alloc() {
        std::vector<T> list;
        {
            std::lock_guard lock(mutex_);
            if (!pool_.empty()) {
                list = std::move(pool_.back());
                pool_.pop_back();
            }
        }
        // `shared_from_this` needs a pool that a `shared_ptr` already owns; one on the stack would
        // throw here.
        return Container(std::move(list), this->shared_from_this());
    }

private:
    void free(Container& container) {
        // Clearing destroys the elements but keeps the capacity. It comes before the lock, so that
        // destructors of elements don't run while the mutex is held.
        container.List.clear();
        std::lock_guard lock(mutex_);
        pool_.push_back(std::move(container.List));
    }

    std::mutex mutex_;
    std::vector<std::vector<T>> pool_;
};

template <>
class TemporaryListPool<void> {
public:
    template <class T>
    static typename TemporaryListPool<T>::Container alloc() {
        return getInstance<T>()->alloc();
    }

    template <class T>
    static typename Singleton<TemporaryListPool<T>>::Pointer getInstance() {
        if (!Singleton<TemporaryListPool<T>>::InstanceOrNull()) return createInstance<T>();
        return Singleton<TemporaryListPool<T>>::Instance();
    }

    template <class T>
    static typename Singleton<TemporaryListPool<T>>::Pointer createInstance() {
        std::lock_guard lock(mutex_g);
        auto instance = Singleton<TemporaryListPool<T>>::Instance();
        // Registered so that `clear` can drop this pool without knowing its type.
        disposerList_g_.push_back(Singleton<TemporaryListPool<T>>::clear);
        return instance;
    }

    // Gives the memory of all scratch lists back, between two phases of the game.
    static void clear() {
        std::lock_guard lock(mutex_g);
        while (!disposerList_g_.empty()) {
            disposerList_g_.back()();
            disposerList_g_.pop_back();
        }
    }

private:
    static inline std::mutex mutex_g;
    static inline std::vector<void (*)()> disposerList_g_;
};

}
