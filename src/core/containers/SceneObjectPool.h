#pragma once
#include "engine/Object.h"
#include "engine/Stream.h"
#include <list>
#include <unordered_map>

namespace Container {

// What the pools of scene objects do, whatever component they are asked for. Copies of one template lie below a root
// object, switched off; the one that came back last goes out first.
class SceneObjectPool : public std::enable_shared_from_this<SceneObjectPool> {
public:
    using Component = engine::Component;
    using Initializer = std::function<void(Component&)>;
    enum class Kind {
        Plain,    // never grows by itself
        Flexible, // makes one more when none is free, up to a maximum
        Fake      // and destroys what comes back
    };
    // The component of a pooled object that the pool is about.
    struct Type {
        const engine::ClassInfo& (*info)();
        Component* (*find)(engine::Object& object);
    };
    using List = std::list<engine::Ref<Component>>;

    SceneObjectPool(Kind kind, Type type) : kind_(kind), type_(type) {}
    ~SceneObjectPool() { clear(); }

    void setup(int count, const engine::Object* src, engine::Transform* parent, Initializer initializer);
    // All of them after some frames, at once; then one unit.
    engine::Stream<engine::Unit> setupAsync(int count, const engine::Object* src, engine::Transform* parent,
                                            Initializer initializer);
    void setupFlexible(int capacityMax, const engine::Object* src, engine::Transform* parent, Initializer initializer);
    void addCapacity(int size, const engine::Object* src, const Initializer& initializer);
    engine::Stream<engine::Unit> addCapacityAsync(int size, const engine::Object* src, Initializer initializer);
    void addCapacity(int addCount);
    Component* alloc(bool isActivityChange);
    void free(Component* val, bool isActivityChange);
    void freeActiveFirst(const Component* except);
    void freeAll(bool isActivityChange);
    void clear();

    int Capacity() const { return kind_ == Kind::Plain ? allocationSize_ : capacityMax_; }
    void Capacity(int capacity) { (kind_ == Kind::Plain ? allocationSize_ : capacityMax_) = capacity; }
    const List& Array() const { return activeList_; } // in the order in which they were handed out
    const List& FreeArray() const { return freeList_; }
    engine::Transform* Transform() const { return root_; }

private:
    void setupSetting(engine::Transform* parent);
    void make(const engine::Object* src, const Initializer& initializer);

    struct Place {
        List::iterator node;
        bool isActive;
    };

    const Kind kind_;
    const Type type_;
    List activeList_, freeList_;            // nodes move between the two
    std::unordered_map<int, Place> places_; // by the component's id: giving back must not search
    engine::Ref<engine::Transform> root_;
    engine::Ref<const engine::Object> src_;
    Initializer initializer_;
    int allocationSize_ = 0; // also numbers the objects
    int capacityMax_ = 0;
    int reserved_ = 0; // free places that were ever asked for
};

// An object of its own for a pool's elements, as large as the rectangle that it lies in.
engine::Transform* makePoolRoot(const std::string& name, engine::Transform* parent);

}
