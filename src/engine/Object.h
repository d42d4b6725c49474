#pragma once
#include "engine/Component.h"
#include <string>
#include <vector>

namespace engine {

class Transform;
class RectTransform;

struct LayerMask {
    int32_t bits = 0;
    constexpr bool has(int layer) const { return layer >= 0 && layer < 32 && (bits >> layer & 1); }
    constexpr bool operator==(const LayerMask&) const = default;
};

struct Layers {
    static int named(std::string_view name); // -1: unknown; that sets nothing and adds nothing to a mask
    static LayerMask mask(std::initializer_list<std::string_view> names);
};

// A thing in a scene, or an object template. Holds a transform and other components; children hang on the transform.
class Object final : public Target {
public:
    // An active one in the active scene, or below `parent`.
    static Object* create(std::string name, Transform* parent = nullptr);
    static Object* createRect(std::string name, Transform* parent = nullptr); // with a rectangle transform

    const std::string& name() const { return name_; }
    void setName(std::string name);
    int layer() const { return layer_; }
    void setLayer(int layer); // -1 changes nothing
    void setLayerOfBranch(int layer);

    bool isActive() const { return active_; } // its own flag
    bool isActiveInHierarchy() const { return activeHere_; }
    uint32_t timesInactive() const { return inactive_; } // counts up each time it stops being active there
    void setActive(bool active);                         // runs the hooks inside the call
    bool isDying() const; // goes at the end of this frame, or an ancestor does: not laid out, drawn or hit
    bool isTemplate() const { return template_; }

    Transform* transform() const { return transform_; }
    RectTransform* rect() const; // null when the transform is no rectangle
    Object* parent() const;

    // Components. `T` may be a class, a base or an interface. Only the first call of `add` for T needs its definition.
    template <class T>
    T* add() {
        return static_cast<T*>(addComponent(ClassInfo::of<T>()));
    }
    Component* addComponent(const ClassInfo& type); // with the companions that the class needs
    template <class T>
    T* get() const {
        if constexpr (std::is_same_v<T, Transform>) {
            return transform_;
        } else if constexpr (std::is_same_v<T, RectTransform>) {
            return rect();
        } else {
            for (Component* c : components_) {
                if (T* found = as<T>(c)) return found;
            }
            return nullptr;
        }
    }
    template <class T>
    std::vector<T*> getAll() const {
        std::vector<T*> all;
        for (Component* c : components_) {
            if (T* found = as<T>(c)) all.push_back(found);
        }
        return all;
    }
    template <class T>
    T* getOrAdd() {
        T* found = get<T>();
        return found ? found : add<T>();
    }
    Component* get(const std::type_info& type) const;
    Component* get(std::string_view className) const;
    const std::vector<Component*>& components() const { return components_; } // in order of addition, transform first

    // Descendants: self first, an object before its children, siblings in order. Ancestors: self first.
    template <class T>
    T* getInChildren(bool inactiveToo = false) const {
        T* found = nullptr;
        visit(inactiveToo, [&](Object& o) { return (found = o.get<T>()) != nullptr; });
        return found;
    }
    template <class T>
    std::vector<T*> getAllInChildren(bool inactiveToo = false) const {
        std::vector<T*> all;
        visit(inactiveToo, [&](Object& o) {
            for (T* c : o.getAll<T>()) all.push_back(c);
            return false;
        });
        return all;
    }
    template <class T>
    T* getInParent(bool inactiveToo = false) const {
        for (const Object* o = this; o; o = o->parent()) {
            if (!inactiveToo && !o->activeHere_ && !o->template_) continue;
            if (T* found = o->get<T>()) return found;
        }
        return nullptr;
    }
    // Ends when `seen` answers true.
    template <class F>
    void visit(bool inactiveToo, F&& seen) const {
        visitBranch(
            inactiveToo, [](void* f, Object& o) -> bool { return (*static_cast<std::remove_reference_t<F>*>(f))(o); },
            const_cast<void*>(static_cast<const void*>(&seen)));
    }

    // By name, without this object itself; also inactive ones.
    Object* findDeep(std::string_view name) const;  // depth first
    Object* findBroad(std::string_view name) const; // breadth first
    Object* findPath(std::string_view path) const;  // "a/b/c"

    // In the loaded scenes, persistent objects included.
    static Object* find(std::string_view name); // active ones only
    template <class T>
    static T* findFirst() {
        return dynamic_cast<T*>(findComponent(typeid(T)));
    }
    template <class T>
    static std::vector<T*> findAll() {
        std::vector<T*> all;
        for (Component* c : findComponents(typeid(T))) all.push_back(dynamic_cast<T*>(c));
        return all;
    }
    static std::vector<Component*> findComponents(const std::type_info& type); // on active objects
    static Component* findComponent(const std::type_info& type);               // the first of them
    bool isBefore(const Object& other) const;                                  // in that order

    void keepOverScenes(); // marks the root of this object

private:
    friend class World;
    friend class Transform;
    friend class Component;
    friend void destroyNow(Target*);
    friend void destroy(Target*);
    friend Object* instantiate(const Object*, Transform*, bool);
    friend struct Copier;

    Object(std::string name, bool isTemplate);
    ~Object() override;

    template <class T>
    static T* as(Component* c) {
        if constexpr (std::is_same_v<T, Component>)
            return c;
        else if constexpr (std::is_same_v<T, RectTransform>)
            return asRect(c);
        else if constexpr (std::is_final_v<T>)
            return typeid(*c) == typeid(T) ? static_cast<T*>(c) : nullptr;
        else
            return dynamic_cast<T*>(c);
    }
    static RectTransform* asRect(Component* c);
    bool visitBranch(bool inactiveToo, bool (*seen)(void*, Object&), void* context) const;
    Component* place(const ClassInfo& type); // without hooks
    void attach(Component& component, const ClassInfo& type);
    void tell(Hook which, void (Component::*hook)());
    void setActiveHere(bool here);
    void enter();
    void refreshActive(bool parentActive, std::vector<Object*>& changed);
    bool parentIsActive() const;
    void makeRect();
    void collect(std::vector<Object*>& branch);

    std::string name_;
    Transform* transform_ = nullptr;
    std::vector<Component*> components_;
    int layer_ = 0;
    uint32_t inactive_ = 0;
    int nameSlot_ = -1;     // among the active ones of its name
    void* named_ = nullptr; // those
    bool active_ = true, activeHere_ = false, template_ = false, dying_ = false, persistent_ = false;
    bool gone_ = false;   // its hooks run, or have run
    bool closed_ = false; // nothing can be put below it any more
};

// At the end of the frame. Until then the object is found, is not null, and its hooks go on.
void destroy(Target* target);
// Inside the call: hooks run, then every reference reads null. The memory stays as long as something can run in it, so
// an object may destroy itself.
void destroyNow(Target* target);

// Copies a template or a live object with all below it: names, layers, flags and everything in `fields()`. References
// inside the branch point into the copy. The parent is set before any hook runs.
Object* instantiate(const Object* original, Transform* parent = nullptr, bool keepWorldPlace = false);
Component* instantiateOf(const Component* original, Transform* parent, bool keepWorldPlace);
template <class T>
T* instantiate(const T* original, Transform* parent = nullptr, bool keepWorldPlace = false) {
    if constexpr (std::is_base_of_v<Component, T>)
        return static_cast<T*>(instantiateOf(original, parent, keepWorldPlace));
    else
        return dynamic_cast<T*>(instantiateOf(dynamic_cast<const Component*>(original), parent, keepWorldPlace));
}
template <class T>
T* instantiate(const Ref<T>& original, Transform* parent = nullptr, bool keepWorldPlace = false) {
    return instantiate(original.operator->(), parent, keepWorldPlace);
}

template <class T>
T* Component::get() const {
    return object_->get<T>();
}
template <class T>
T* Component::getInChildren(bool inactiveToo) const {
    return object_->getInChildren<T>(inactiveToo);
}
template <class T>
T* Component::getInParent(bool inactiveToo) const {
    return object_->getInParent<T>(inactiveToo);
}

}
