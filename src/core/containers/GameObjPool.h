#pragma once
#include "core/containers/SceneObjectPool.h"

namespace Container {

// Scene objects that come and go in numbers: made in advance from one template, handed out and taken back. T is the
// component that the caller wants of each.
template <class T>
class GameObjPool {
public:
    using Initializer = std::function<void(T&)>;
    using Template = const engine::Object*; // none: bare objects with a T

    GameObjPool() : GameObjPool(SceneObjectPool::Kind::Plain) {}
    GameObjPool(const GameObjPool&) = delete;
    GameObjPool& operator=(const GameObjPool&) = delete;

    void setup(int count, Template src, engine::Transform* parent = nullptr, Initializer initializer = nullptr) {
        pool_->setup(count, src, parent, erase(std::move(initializer)));
    }
    // The root is there at once; the stream gives the pool when its objects are.
    engine::Stream<GameObjPool*> setupAsync(int count, Template src, engine::Transform* parent = nullptr,
                                            Initializer initializer = nullptr) {
        return pool_->setupAsync(count, src, parent, erase(std::move(initializer))).map([this](engine::Unit) {
            return this;
        });
    }
    void addCapacity(int addCount) { pool_->addCapacity(addCount); }
    void addCapacity(int size, Template src, Initializer initializer = nullptr) {
        pool_->addCapacity(size, src, erase(std::move(initializer)));
    }

    T* alloc(bool isActivityChange = true) { return static_cast<T*>(pool_->alloc(isActivityChange)); } // may be null
    void free(T* val, bool isActivityChange = true) { pool_->free(val, isActivityChange); }
    void freeAll(bool isActivityChange = true) { pool_->freeAll(isActivityChange); }
    void freeActiveFirst(const T* except = nullptr) { pool_->freeActiveFirst(except); } // the one that is out longest
    void clear() { pool_->clear(); }
    void Dispose() { clear(); }

    int Capacity() const { return pool_->Capacity(); }
    void Capacity(int capacity) { pool_->Capacity(capacity); }
    int Count() const { return int(pool_->Array().size()); }
    std::vector<engine::Ref<T>> Array() const { // those that are out now, the oldest first
        std::vector<engine::Ref<T>> out;
        for (auto& element : pool_->Array()) out.push_back(static_cast<T*>(element.get()));
        return out;
    }
    const SceneObjectPool::List& List() const { return pool_->Array(); } // the same, as it lies there
    int FreeCount() const { return int(pool_->FreeArray().size()); }
    engine::Transform* Transform() const { return pool_->Transform(); }

protected:
    explicit GameObjPool(SceneObjectPool::Kind kind)
        : pool_(std::make_shared<SceneObjectPool>(
              kind, SceneObjectPool::Type{engine::ClassInfo::of<T>, [](engine::Object& object) {
                                              return static_cast<engine::Component*>(object.get<T>());
                                          }})) {}

    static SceneObjectPool::Initializer erase(Initializer initializer) {
        if (!initializer) return nullptr;
        return [initializer = std::move(initializer)](engine::Component& c) { initializer(static_cast<T&>(c)); };
    }

    std::shared_ptr<SceneObjectPool> pool_;
};

// Makes one more object when none is free, up to its capacity.
template <class T>
class FlexibleGameObjPool : public GameObjPool<T> {
public:
    FlexibleGameObjPool() : GameObjPool<T>(SceneObjectPool::Kind::Flexible) {}
    using GameObjPool<T>::setup;
    void setup(int, int capacityMax, typename GameObjPool<T>::Template src, engine::Transform* parent = nullptr,
               typename GameObjPool<T>::Initializer initializer = nullptr) {
        this->pool_->setupFlexible(capacityMax, src, parent, this->erase(std::move(initializer)));
    }

protected:
    using GameObjPool<T>::GameObjPool;
};

// For devices with little memory: the same to its users, but what comes back is destroyed.
template <class T>
class FakeGameObjPool : public FlexibleGameObjPool<T> {
public:
    FakeGameObjPool() : FlexibleGameObjPool<T>(SceneObjectPool::Kind::Fake) {}
};

}
