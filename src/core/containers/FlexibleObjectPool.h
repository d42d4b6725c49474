/*
 * Lets `alloc` enlarge the pool just before it would run dry, with the factory and the limit that
 * `setup` has kept.
 */
#pragma once
#include "core/containers/ObjectPool.h"
#include <climits>

namespace Container {

// An object pool that doubles when it is exhausted, up to a limit.
template <class T>
class FlexibleObjectPool : public ObjectPool<T> {
public:
    using typename ObjectPool<T>::Factory;

    FlexibleObjectPool() = default;
    FlexibleObjectPool(int capacity, T* defaultItem, const Factory& factory) {
        // Named with its class, as a virtual call in a constructor doesn't reach a derived class
        // anyway.
        FlexibleObjectPool::setup(capacity, defaultItem, factory);
    }

    void setup(int capacity, T* defaultItem, const Factory& factory) override {
        setup(capacity, INT_MAX, defaultItem, factory);
    }
    void setup(int capacity, int capacityMax, T* defaultItem, const Factory& factory) {
        ObjectPool<T>::setup(capacity, defaultItem, factory);
        newFunc_ = factory;
        capacityMax_ = capacityMax;
    }

    T* alloc() override {
        // With 8 objects and a limit of 10 it adds min(2, 8) = 2; an empty pool begins with 1.
        if (this->Frees().empty())
            this->addCapacity(std::min(capacityMax_ - this->Capacity, std::max(this->Capacity, 1)), newFunc_);
        return ObjectPool<T>::alloc();
    }

private:
    Factory newFunc_;
    int capacityMax_ = 0;
};

}
