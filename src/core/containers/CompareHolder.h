#pragma once
#include "base/Hash.h"
#include "engine/Ref.h"

namespace Core::Mesh {

// An asset with the hash of its name, by which many are compared at once. SkinMeshUtility's keys are made of these.
template <class T>
struct CompareHolder {
    CompareHolder() = default;
    explicit CompareHolder(T* val) : Value(val), Hash(val ? base::hashName(val->name()) : base::Hash()) {}
    bool operator==(const CompareHolder& other) const { return Hash == other.Hash; }

    engine::Ref<T> Value;
    base::Hash Hash{}; // 0 for none
};

}
