#pragma once
#include "core/SingletonClassCollection.h"
#include <exception>
#include <type_traits>

// One instance of a plain class for the whole process, made when it is first asked for. A restart lets go of them all.
template <class T>
class Singleton {
public:
    // Reads like a pointer. Using it without an instance throws, as with any other null reference.
    class Pointer {
    public:
        explicit Pointer(T* instance) : instance_(instance) {}
        T* operator->() const { return get(); }
        T& operator*() const { return *get(); }
        explicit operator bool() const { return instance_; }
        bool operator==(std::nullptr_t) const { return !instance_; }

    private:
        T* get() const {
            if (!instance_) [[unlikely]]
                detail::throwNullSingleton();
            return instance_;
        }
        T* instance_;
    };

    // Null after a failed creation, which isn't tried again until `clear`.
    static Pointer Instance() {
        T* instance = instance_g;
        if (!instance) [[unlikely]]
            instance = makeOnce();
        return Pointer(instance);
    }
    static Pointer create() { return Instance(); }

    static T* InstanceOrNull() { return instance_g; }
    static bool Valid() { return instance_g; }

    // For those who keep the instance beyond a restart or another `clear`.
    static std::shared_ptr<T> share() {
        Instance();
        return implementation_g;
    }

    static void set(std::shared_ptr<T> instance = nullptr) {
        if (!instance) instance = make();
        if (implementation_g) detail::releaseAtEndOfFrame(std::move(implementation_g));
        implementation_g = std::move(instance);
        instance_g = implementation_g.get();
        isSet_g = true;
        SingletonClassCollection::regist(type_g);
    }

    // The instance itself lives until the end of the frame: it may have asked for this itself.
    static void clear() {
        isSet_g = false;
        instance_g = nullptr;
        if (!implementation_g) return;
        SingletonClassCollection::unregist(type_g);
        detail::releaseAtEndOfFrame(std::move(implementation_g));
        implementation_g = nullptr;
    }

private:
    static const void* erased() { return instance_g; }
    static void throwInstance() { throw instance_g; }

public:
    static constexpr SingletonClassCollection::Type type_g{clear, erased, throwInstance};

private:
    static T* makeOnce() {
        if (!isSet_g) set();
        return instance_g;
    }

    static std::shared_ptr<T> make() {
        if constexpr (std::is_default_constructible_v<T>) {
            try {
                return std::make_shared<T>();
            } catch (const std::exception& e) {
                detail::reportFailedSingleton(e.what());
            }
        }
        return nullptr;
    }

    static inline T* instance_g = nullptr; // lies on the way to every table cell: one load, one test
    static inline std::shared_ptr<T> implementation_g;
    static inline bool isSet_g = false;
};
