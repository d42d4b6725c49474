/*
 * Splits a widget pool in two: `UIObjectPool` does the work on plain components, and
 * `GameObjPoolUI` gives it the type T by casting what goes in and out. `setupCore` empties the
 * pool and makes its root, so it comes before any objects are added. After that, widgets circulate
 * through `alloc` and `free`, and the standby capacity decides how many of the returned ones stay
 * switched on.
 */
#pragma once
#include "core/containers/SceneObjectPool.h"
#include "engine/Math.h"

namespace Container {

// For widgets that come and go while a list scrolls. What comes back stays switched on, far out of sight, because
// switching on is what costs; only beyond the standby capacity it is switched off.
class UIObjectPool : public std::enable_shared_from_this<UIObjectPool> {
public:
    using Component = engine::Component;
    using Type = SceneObjectPool::Type;
    using Initializer = SceneObjectPool::Initializer;
    using List = SceneObjectPool::List;

    explicit UIObjectPool(Type type) : type_(type) {}
    void setupCore(int standby, engine::Transform* parent);
    void addCapacity(int addSize, const engine::Object* src, const Initializer& initializer);
    engine::Stream<engine::Unit> addCapacityAsync(int addSize, const engine::Object* src, Initializer initializer);
    Component* alloc(bool isChangeActive);
    void free(Component* val);
    void modifyStanby();
    void clear();

    // A new value counts for later moves only; widgets already parked stay where they are.
    engine::Vector3 invisiblePos{-10000, -10000, -10000};
    int standbyCapacity = 0;
    int capacity = 0; // also numbers the objects of one call
    engine::Ref<engine::Transform> root;
    // Together they hold every object of the pool, each in one list at a time. Objects change
    // lists by `splice`, which moves the entry itself.
    List actives, standbys, frees;

private:
    void make(const engine::Object* src, const Initializer& initializer);
    const Type type_;
};

template <class T>
class GameObjPoolUI {
public:
    using Initializer = std::function<void(T&)>;
    using Template = const engine::Object*;

    void setup(int count, int initStandby, Template src, engine::Transform* parent, Initializer initializer = nullptr) {
        pool_->setupCore(initStandby, parent);
        // All of them begin on standby, even beyond `initStandby`. With 20 objects and a standby
        // capacity of 5, the first `alloc` leaves 19 on; the `free` after it makes 20 and switches
        // 15 off.
        pool_->addCapacity(count, src, erase(std::move(initializer)));
    }
    engine::Stream<GameObjPoolUI*> setupAsync(int count, int initStandby, Template src, engine::Transform* parent,
                                              Initializer initializer = nullptr) {
        pool_->setupCore(initStandby, parent);
        // The root exists at once, but the objects are begun only when somebody subscribes. The
        // captured `pool` keeps the pool alive until then; the `this` below isn't kept alive, so
        // this object has to outlast the stream.
        return engine::Stream<engine::Unit>::defer([pool = pool_, count,
                                                    source = engine::Ref<const engine::Object>(src),
                                                    initializer = erase(std::move(initializer))] {
                   return pool->addCapacityAsync(count, source, initializer).delayFrames(2);
               })
            .map([this](engine::Unit) { return this; });
    }
    void addCapacity(int addSize, Template src, Initializer initializer = nullptr) {
        pool_->addCapacity(addSize, src, erase(std::move(initializer)));
    }

    T* alloc(bool isChangeActive = true) { return static_cast<T*>(pool_->alloc(isChangeActive)); }
    T* forceAlloc(Template src, bool isChangeActive = true, Initializer initializer = nullptr) { // grows by one
        // `src` and `initializer` are used only if nothing could be handed out; the new widget
        // lands on standby, where the second `alloc` finds it.
        if (T* free = alloc(isChangeActive)) return free;
        addCapacity(1, src, std::move(initializer));
        return alloc(isChangeActive);
    }
    void free(T* val) { pool_->free(val); }
    void freeAll() {
        // Walks over the copy that `Actives` returns, since each `free` takes an entry out of the
        // real list.
        for (auto& element : Actives()) free(element);
    }
    void modifyStanby() { pool_->modifyStanby(); }
    void clear() { pool_->clear(); }

    engine::Transform* Transform() const { return pool_->root; }
    std::vector<engine::Ref<T>> Actives() const {
        std::vector<engine::Ref<T>> out;
        // A widget destroyed from outside still has its entry here, as an empty reference.
        for (auto& element : pool_->actives) out.push_back(static_cast<T*>(element.get()));
        return out;
    }
    int Capacity() const { return pool_->capacity; }
    int StandbyCapacity() const { return pool_->standbyCapacity; }
    // Moves nothing by itself; the next `free` or `modifyStanby` applies it.
    void StandbyCapacity(int capacity) { pool_->standbyCapacity = capacity; }
    engine::Vector3 InvisblePos() const { return pool_->invisiblePos; }
    void InvisblePos(engine::Vector3 position) { pool_->invisiblePos = position; }

private:
    static SceneObjectPool::Initializer erase(Initializer initializer) {
        // An empty function has to stay empty: wrapped, it would pass the test in `make` and throw
        // when called.
        if (!initializer) return nullptr;
        return [initializer = std::move(initializer)](engine::Component& c) { initializer(static_cast<T&>(c)); };
    }
    // Shared, because `addCapacityAsync` takes a weak reference to the pool, which needs a shared
    // owner.
    std::shared_ptr<UIObjectPool> pool_ =
        std::make_shared<UIObjectPool>(UIObjectPool::Type{engine::ClassInfo::of<T>, [](engine::Object& object) {
                                                              return static_cast<engine::Component*>(object.get<T>());
                                                          }});
};

}
