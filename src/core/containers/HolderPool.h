#pragma once
#include "core/containers/StructPool.h"
#include <memory>

namespace Container {

// A slot pool whose slots hold their objects from the start.
template <class T>
class HolderPool : public StructPool<std::unique_ptr<T>> {
public:
    explicit HolderPool(int count) : StructPool<std::unique_ptr<T>>(count) {
        for (auto& holder : this->holders_) holder.element = std::make_unique<T>();
    }
};

}
