#pragma once
#include <functional>
#include <stdexcept>
#include <utility>

namespace Container {

// Counts who uses an object and runs the dispose action when the last one lets go. T is any kind of reference that can
// be null. The creator's own hold isn't counted: with nothing taken, the first `Dispose` disposes.
template <class T>
class RefCountDisposable {
public:
    RefCountDisposable(T disposable, std::function<void(T)> disposeAction)
        : disposeAction_(std::move(disposeAction)), disposable_(std::move(disposable)) {
        if (!disposable_) throw std::invalid_argument("disposable");
    }
    RefCountDisposable(const RefCountDisposable&) = delete;
    RefCountDisposable& operator=(const RefCountDisposable&) = delete;

    bool IsDisposed() const { return !disposable_; }
    int RefCount() const { return count_; }

    T getDisposable() {
        if (disposable_) count_++;
        return disposable_;
    }
    explicit operator T() { return getDisposable(); }
    T getDisposableWeakReference() const { return disposable_; }
    RefCountDisposable& addRef() {
        count_++;
        return *this;
    }

    void Dispose(bool force = false) {
        if (!disposable_ || isDisposed_) return;
        count_ = force || count_ < 1 ? 0 : count_ - 1;
        if (count_ > 0) return;
        isDisposed_ = true;
        T object = disposable_;
        if (auto action = std::exchange(disposeAction_, nullptr)) action(std::move(object));
        disposable_ = T{};
    }

private:
    std::function<void(T)> disposeAction_;
    T disposable_;
    bool isDisposed_ = false;
    int count_ = 0;
};

}
