#pragma once
#include "base/NullReference.h"
#include <cstdint>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace engine {

using base::NullReference;
class Target;
struct Owned;

// What references really name. It outlives its target, so that they can read as null.
struct Anchor {
    Target* target = nullptr; // null from the moment it is destroyed
    Target* memory = nullptr; // null when that is freed
    int id = 0;               // never 0, never used again
    int refs = 0;
    int pins = 1;           // its own existence, and every routine that can still run in its memory
    Owned* owned = nullptr; // what ends with it

    // Counts up whenever a target is destroyed: who keeps many references looks at them only then.
    static inline uint32_t deaths = 0;

    void addRef() { ++refs; }
    void release() {
        if (--refs <= 0) [[unlikely]]
            lastRefGone();
    }
    void pin() { ++pins; }
    void unpin();

private:
    void lastRefGone();
};

// Scene objects, components and assets: all that a Ref can name. They belong to the main thread.
class Target {
public:
    Target(const Target&) = delete;
    Target& operator=(const Target&) = delete;

    int instanceId() const { return anchor_->id; }
    bool isDestroyed() const { return !anchor_->target; }
    Anchor* anchor() const { return anchor_; }

protected:
    Target();
    virtual ~Target();
    friend struct Anchor;
    friend class World;
    virtual void unreferenced() {} // the last Ref is gone

private:
    Anchor* anchor_;
};

namespace detail {
[[noreturn]] void throwNull(const std::type_info& type);

template <class T>
Anchor* anchorOf(T* target) {
    if constexpr (std::is_base_of_v<Target, T>) {
        return target ? target->anchor() : nullptr;
    } else {
        auto* t = dynamic_cast<const Target*>(target);
        return t ? t->anchor() : nullptr;
    }
}
}

// Names a scene object, a component, an asset, or an interface that one of them implements. Reads as null as soon as
// that is destroyed; using a null one throws NullReference. `T` may be incomplete until the reference is used.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
        requires std::is_convertible_v<U*, T*>
    Ref(U* target) : anchor_(detail::anchorOf(target)), target_(anchor_ ? target : nullptr) {
        if (anchor_) anchor_->addRef();
    }
    Ref(const Ref& other) : anchor_(other.anchor_), target_(other.target_) {
        if (anchor_) anchor_->addRef();
    }
    Ref(Ref&& other) noexcept : anchor_(std::exchange(other.anchor_, nullptr)), target_(other.target_) {}
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    Ref(const Ref<U>& other) : Ref(other.get()) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(anchor_, other.anchor_);
        std::swap(target_, other.target_);
        return *this;
    }
    ~Ref() {
        if (anchor_) anchor_->release();
    }

    T* get() const { return anchor_ && anchor_->target ? target_ : nullptr; }
    operator T*() const { return get(); }
    T* operator->() const {
        T* target = get();
        if (!target) [[unlikely]]
            detail::throwNull(typeid(Ref));
        return target;
    }
    template <class U = T>
    U& operator*() const {
        return *operator->();
    }

    // The same thing, even after it is destroyed: for keys and for finding an entry to remove.
    int instanceId() const { return anchor_ ? anchor_->id : 0; }

private:
    Anchor* anchor_ = nullptr;
    T* target_ = nullptr;
};

// For what calls back later, perhaps when its owner has gone: then it does nothing.
//     window->onClosed(whileAlive(*this, [this] { refresh(); }));
// Who has to answer something, or goes on without the owner, keeps a Ref and asks.
template <class Owner, class F>
auto whileAlive(Owner& owner, F callback) {
    return [owner = Ref<Owner>(&owner), callback = std::move(callback)]<class... A>(A&&... arguments)
        requires std::is_invocable_r_v<void, const F&, A...>
    {
        static_assert(std::is_void_v<std::invoke_result_t<const F&, A...>>, "a missing owner can't answer");
        if (owner) callback(std::forward<A>(arguments)...);
    };
}

}
