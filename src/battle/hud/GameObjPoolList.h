#pragma once
#include "core/containers/GameObjPool.h"
#include <map>

namespace BattleUI {

// Several pools, one for each template, made while nobody waits. They are asked by the names of their templates.
template <class T>
class GameObjPoolList {
public:
    using Pool = Container::GameObjPool<T>;
    using Initializer = std::function<void(std::weak_ptr<Pool>, T&)>; // objects outlive their pool by a frame

    void setup(engine::Transform* root) {
        rootTransform_ = root;
        pools_.clear();
        waiting_ = std::make_shared<int>(0);
    }
    void request(const engine::Object* source, int size, Initializer initializer) {
        if (!source || pools_.contains(source->name())) return;
        const auto pool = pools_[source->name()] = std::make_shared<Pool>();
        ++*waiting_;
        pool->setupAsync(size, source, rootTransform_,
                         [pool = std::weak_ptr(pool), initializer = std::move(initializer)](T& made) {
                             initializer(pool, made);
                         })
            .subscribe([waiting = waiting_](const auto&) { --*waiting; });
    }
    bool isLoadRequestComplete() const { return !waiting_ || *waiting_ == 0; }

    T* alloc(const engine::Object* source, bool activate) { // null: none is free
        const auto found = source ? pools_.find(source->name()) : pools_.end();
        return found == pools_.end() ? nullptr : found->second->alloc(activate);
    }
    std::vector<engine::Ref<T>> getActiveList(const engine::Object* source) const { // in the order they were taken
        const auto found = source ? pools_.find(source->name()) : pools_.end();
        return found == pools_.end() ? std::vector<engine::Ref<T>>() : found->second->Array();
    }
    void clear() {
        for (auto& [name, pool] : pools_) pool->clear();
        gone_ = std::exchange(pools_, {}); // their objects run on until the frame ends, and come back to them
    }

private:
    engine::Ref<engine::Transform> rootTransform_;
    std::map<std::string, std::shared_ptr<Pool>> pools_, gone_;
    std::shared_ptr<int> waiting_;
};

}
