#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <typeindex>
#include <typeinfo>
#include <vector>

namespace engine {

class Target;
class Component;

enum Hook : uint32_t {
    EachFixedUpdate = 1,
    EachUpdate = 2,
    EachLateUpdate = 4,
    ImmediateGui = 8,
    ParentChanged = 16,
    ChildrenChanged = 32,
};

// A class of components or assets as templates, scripts and messages know it: by its full name with dots
// ("Pages.Frame.HomeTop") or its simple one ("HomeTop").
struct ClassInfo {
    std::string name, simpleName;
    const std::type_info* type = nullptr;
    Target* (*make)() = nullptr;               // null: abstract
    uint32_t hooks = 0;                        // which it brings
    int order = 0;                             // of its updates; the lower come first
    int number = 0;                            // its place among `all()`
    bool scripted = true;                      // one of the game's, a widget or the event system, not the engine's own
    std::vector<const ClassInfo* (*)()> needs; // what an object gets with it

    bool isA(const std::type_info& other) const;      // is it, derives from it or implements it
    std::vector<const std::type_info*> bases() const; // nearest first

    static const ClassInfo* find(std::string_view name); // full or simple
    static const ClassInfo* find(const std::type_info& type);
    static const std::vector<const ClassInfo*>& all();
    static std::string nameOf(std::type_index type); // with dots, without a trailing "_"

    // Made when it is first asked for. COMPONENT(Type) in the class's .cpp asks at the start of the program, so that
    // templates find the class although no code names it.
    template <class T>
    static const ClassInfo& of();

private:
    static const ClassInfo& enter(ClassInfo info);
};

template <class... T>
struct Needs {
    static std::vector<const ClassInfo* (*)()> list() {
        return {[] { return &ClassInfo::of<T>(); }...};
    }
};

namespace detail {
template <class T>
struct Root {
    using Type = Component; // complete only where T is
};
// Whether T, or a class between it and Component, brings the hook. One that isn't public counts as brought.
#define ENGINE_BRINGS(T, hook)                                                                                         \
    [] {                                                                                                               \
        if constexpr (requires { &T::hook; })                                                                          \
            return !std::is_same_v<decltype(&T::hook), decltype(&detail::Root<T>::Type::hook)>;                        \
        else                                                                                                           \
            return true;                                                                                               \
    }()
}

template <class T>
const ClassInfo& ClassInfo::of() {
    static const ClassInfo& info = []() -> const ClassInfo& {
        ClassInfo made;
        made.type = &typeid(T);
        if constexpr (!std::is_abstract_v<T> && std::is_default_constructible_v<T>)
            made.make = []() -> Target* { return new T(); };
        if constexpr (std::is_base_of_v<Component, T>) {
            made.hooks = (ENGINE_BRINGS(T, eachFixedUpdate) ? EachFixedUpdate : 0) |
                         (ENGINE_BRINGS(T, eachUpdate) ? EachUpdate : 0) |
                         (ENGINE_BRINGS(T, eachLateUpdate) ? EachLateUpdate : 0) |
                         (ENGINE_BRINGS(T, immediateGui) ? ImmediateGui : 0) |
                         (ENGINE_BRINGS(T, parentChanged) ? ParentChanged : 0) |
                         (ENGINE_BRINGS(T, childrenChanged) ? ChildrenChanged : 0);
        }
        if constexpr (requires { T::UpdateOrder; }) made.order = T::UpdateOrder;
        if constexpr (requires { T::Scripted; }) made.scripted = T::Scripted;
        if constexpr (requires { typename T::Requires; }) made.needs = T::Requires::list();
        return enter(std::move(made));
    }();
    return info;
}

}

#define ENGINE_JOIN2(a, b) a##b
#define ENGINE_JOIN(a, b) ENGINE_JOIN2(a, b)
#define COMPONENT(...)                                                                                                 \
    [[maybe_unused]] static const ::engine::ClassInfo& ENGINE_JOIN(class_, __COUNTER__) =                              \
        ::engine::ClassInfo::of<__VA_ARGS__>();
#define DATA_ASSET(...) COMPONENT(__VA_ARGS__)
