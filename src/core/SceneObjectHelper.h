/*
 * Looks up components in three strengths: take what is there, add what isn't, or throw. The
 * required variants don't return null, so their callers can use the pointer untested.
 */
#pragma once
#include "engine/Object.h"

namespace Core {

// Components that have to be there, or are made so.
class SceneObjectHelper {
public:
    template <typename T>
    static T* getComponentForInterface(const engine::Object& object) {
        return object.get<T>();
    }
    template <typename T>
    static T* getOrAddComponent(engine::Object& object) {
        return object.getOrAdd<T>();
    }
    // These throw and say what is missing where.
    template <typename T>
    static T* getRequiredComponent(const engine::Object& object, std::string_view addMessage = {}) {
        if (T* found = object.get<T>()) return found;
        refuse(typeid(T), object, "", addMessage);
    }
    template <typename T>
    static T* getRequiredComponentWithChild(const engine::Object& object, std::string_view errorMessage = {}) {
        if (T* found = object.get<T>()) return found;
        // Comes second, so the object's own component wins over a child's.
        if (T* found = object.getInChildren<T>(true)) return found;
        refuse(typeid(T), object, " + child", errorMessage);
    }

private:
    // Has to leave by an exception: the templates above end with this call and have no return
    // after it.
    [[noreturn]] static void refuse(const std::type_info& type, const engine::Object& object, std::string_view where,
                                    std::string_view message);
};

// The same look-up from a component, by way of the object that it sits on.
class ComponentHelper {
public:
    template <typename T>
    static T* getComponentForInterface(const engine::Component& component) {
        return component.object()->get<T>();
    }
};

}
