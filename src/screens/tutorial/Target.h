#pragma once
#include "core/ComponentEx.h"

namespace Common::TutorialMask {

template <class T>
class TargetComp;

// A thing on the screen that a lesson points at or waits for. Where nothing was found it holds nothing.
class Target {
public:
    template <class T>
    using Test = std::function<bool(const T&)>;

    Target() = default;
    explicit Target(engine::Object* object) : obj_(object) {}
    explicit Target(engine::Transform* transform);
    explicit Target(engine::Component* component) : obj_(component ? component->object() : nullptr), comp_(component) {}

    static Target create(); // the top of all objects of the game
    static Target create(engine::Object* object) { return Target(object); }
    static Target create(engine::Transform* transform) { return Target(transform); }
    template <class T>
    static TargetComp<T> create(T* comp) {
        return TargetComp<T>(comp);
    }

    engine::Object* GameObj() const { return obj_; }
    template <class T>
    T* comp() const { // on the object itself
        return obj_ ? obj_->template get<T>() : nullptr;
    }

    // The first one of the object and of its active descendants.
    template <class T>
    TargetComp<T> get(const Test<T>& test = nullptr) const;
    template <class T>
    TargetComp<T> get(const std::string& name) const {
        return get<T>([&](const T& c) { return nameOf(c) == name; });
    }
    Target get(const std::string& name) const;
    Target get(const Test<engine::Object>& test) const;

    // The same for all objects of the game. Lessons ask each frame, so this looks only at objects that have a T.
    template <class T>
    static TargetComp<T> find(const Test<T>& test = nullptr);
    template <class T>
    static TargetComp<T> find(const std::string& name) {
        return find<T>([&](const T& c) { return nameOf(c) == name; });
    }
    static Target find(const std::string& name) { return create().get(name); }
    static Target find(const Test<engine::Object>& test) { return create().get(test); }

private:
    static const std::string& nameOf(const engine::Component& c) { return c.object()->name(); }
    static bool isBelow(const engine::Component& component, const Target& top);

    engine::Ref<engine::Object> obj_;
    engine::Ref<engine::Transform> trans_;
    engine::Ref<engine::Component> comp_;
};

template <class T>
class TargetComp : public Target {
public:
    TargetComp() = default;
    explicit TargetComp(T* comp) : Target(static_cast<engine::Component*>(comp)), compIpr_(comp) {}
    T* Comp() const { return compIpr_; }

private:
    engine::Ref<T> compIpr_;
};

template <class T>
TargetComp<T> Target::get(const Test<T>& test) const {
    T* found = nullptr;
    if (obj_)
        obj_->visit(false, [&](engine::Object& object) {
            for (T* each : object.getAll<T>())
                if (!found && (!test || test(*each))) found = each;
            return found != nullptr;
        });
    return TargetComp<T>(found);
}

template <class T>
TargetComp<T> Target::find(const Test<T>& test) {
    const Target top = create();
    for (T* each : engine::Object::findAll<T>())
        if (isBelow(*each, top) && (!test || test(*each))) return TargetComp<T>(each);
    return {};
}

}
