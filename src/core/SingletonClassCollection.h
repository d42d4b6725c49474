#pragma once
#include <functional>
#include <memory>

namespace detail {
[[noreturn]] void throwNullSingleton();
void reportFailedSingleton(const char* text);
void releaseAtEndOfFrame(std::shared_ptr<void> instance);
}

// The classes that have a singleton at the moment.
class SingletonClassCollection {
public:
    struct Type {
        void (*clear)();
        const void* (*instance)();
        void (*throwInstance)(); // so that whoever catches finds a base class without knowing the class
    };

    static void regist(const Type& type);
    static void unregist(const Type& type);
    static void registIgnoreType(const Type& type); // it survives every `release`

    static void release();

    // Calls the action with every instance that is a T or derives from it. A failing action doesn't stop the others.
    template <class T>
    static void each(const std::function<void(T&)>& action) {
        if (!action) return;
        eachType([&](const Type& type) {
            try {
                type.throwInstance();
            } catch (T* instance) {
                action(*instance);
            }
        });
    }

    static int Count();

private:
    static void eachType(const std::function<void(const Type&)>& action);
};
