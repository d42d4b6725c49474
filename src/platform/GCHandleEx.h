#pragma once
#include <memory>
#include <stdexcept>

// Keeps an object alive, at its address, while somebody else works on it. Freed exactly once.
class GCHandleEx {
public:
    static GCHandleEx alloc(std::shared_ptr<void> object) { return GCHandleEx(std::move(object)); }
    GCHandleEx(GCHandleEx&&) = default;
    GCHandleEx& operator=(GCHandleEx&&) = default;

    void free() {
        if (!object_) throw std::logic_error("the handle is free already");
        object_ = nullptr;
    }
    void* addrOfPinnedObject() const { return object_.get(); }
    bool IsAllocated() const { return object_ != nullptr; }

private:
    explicit GCHandleEx(std::shared_ptr<void> object) : object_(std::move(object)) {}
    std::shared_ptr<void> object_;
};
