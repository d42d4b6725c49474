#pragma once
#include "core/ServiceLocatorClassCollection.h"
#include "engine/Ref.h"
#include <functional>

class ServiceLocatorRoot;

namespace detail {
engine::Component* makeService(const engine::ClassInfo& type); // on an object of its own that outlives scenes
void attachToServiceRoot(engine::Component* service);
void destroyServiceObject(engine::Component* service);
}

// One component per class for the whole process. It registers itself, or is made on first use below the service root.
template <class T>
class ServiceLocator {
public:
    // Null when the component was destroyed without `clear`.
    static engine::Ref<T> Instance() {
        if (!isInitialized_g) set(nullptr, true);
        return implementation_g;
    }
    static engine::Ref<T> create() { return Instance(); }

    static engine::Ref<T> InstanceOrNull() { return implementation_g; }
    static bool Valid() { return isInitialized_g; }

    // Without an instance one is made. `onRelease` runs in `clear`.
    static void set(T* instance, bool isAttachRoot = false, std::function<void()> onRelease = nullptr) {
        constexpr bool isRoot = std::is_same_v<T, ServiceLocatorRoot>;
        onRelease_g = std::move(onRelease);
        isAssign_g = instance;
        implementation_g = instance ? instance : static_cast<T*>(detail::makeService(engine::ClassInfo::of<T>()));
        if (isAttachRoot && !isRoot) detail::attachToServiceRoot(implementation_g);
        if (!isRoot) ServiceLocatorClassCollection::regist(type_g);
        isInitialized_g = true;
    }

    // Only an object that was made here is destroyed.
    static void clear() {
        ServiceLocatorClassCollection::unregist(type_g);
        if (auto onRelease = onRelease_g) onRelease();
        if (engine::Ref<T> service = implementation_g) {
            implementation_g = nullptr;
            onRelease_g = nullptr;
            if (!isAssign_g) detail::destroyServiceObject(service);
        }
        isInitialized_g = isAssign_g = false;
    }

private:
    static constexpr ServiceLocatorClassCollection::Type type_g{engine::ClassInfo::of<T>, clear};

    static inline engine::Ref<T> implementation_g;
    static inline bool isInitialized_g = false;
    static inline bool isAssign_g = false; // the owner handed it in
    static inline std::function<void()> onRelease_g;
};
