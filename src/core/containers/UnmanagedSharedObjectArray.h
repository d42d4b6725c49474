#pragma once
#include "core/Diagnostics.h"
#include "engine/Report.h"
#include <functional>
#include <memory>
#include <vector>

namespace Container {

class IUnmanagedSharedObjectArray {
public:
    virtual ~IUnmanagedSharedObjectArray() = default;
    virtual int Size() const = 0;
    virtual void resize(int count) = 0;
    virtual void clear() = 0;
    virtual const std::vector<void*>& Ptrs() const = 0; // the address of each object
    virtual void* const* PtrsPtr() const = 0;           // the same for native code; null without objects
};

// Objects that native code works on too. They keep their addresses until `clear`, which their owner calls when nobody
// uses them any more.
template <class T>
class UnmanagedSharedObjectArray final : public IUnmanagedSharedObjectArray {
public:
    UnmanagedSharedObjectArray() = default;
    explicit UnmanagedSharedObjectArray(int size) { resize(size); }
    UnmanagedSharedObjectArray(const UnmanagedSharedObjectArray&) = delete;
    ~UnmanagedSharedObjectArray() override {
        if (objectArray_) Diagnostics::Error::stop("memory leak detection");
    }

    int Size() const override { return int(objectPtrArray_.size()); }
    void resize(int count) override { // with new objects
        clear();
        if (count <= 0) return;
        objectArray_ = std::make_unique<T[]>(size_t(count));
        for (int i = 0; i < count; i++) objectPtrArray_.push_back(&objectArray_[size_t(i)]);
    }
    void clear() override {
        objectArray_.reset();
        objectPtrArray_.clear();
    }
    const std::vector<void*>& Ptrs() const override { return objectPtrArray_; }
    void* const* PtrsPtr() const override { return objectArray_ ? objectPtrArray_.data() : nullptr; }
    T* Objs() const { return objectArray_.get(); }

    // An error ends the call for its object only.
    void each(const std::function<void(T&)>& action) {
        for (int i = 0; action && i < Size(); i++)
            engine::guarded("an object", [&] { action(objectArray_[size_t(i)]); });
    }

private:
    std::unique_ptr<T[]> objectArray_;
    std::vector<void*> objectPtrArray_;
};

}
