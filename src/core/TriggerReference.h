#pragma once
#include <functional>

// Holds a value and notifies on every write that passes the test, also when the value stays the same.
template <class T>
class TriggerReference {
public:
    virtual ~TriggerReference() = default;

    virtual void setup(T value, std::function<bool(const T&)> cmp, std::function<void()> notify) {
        compare_ = std::move(cmp);
        reference_ = std::move(value);
        notify_ = std::move(notify);
    }

    const T& Reference() const { return reference_; }
    void Reference(T value) {
        reference_ = std::move(value);
        if (!compare_ || !compare_(reference_) || !notify_) return;
        auto notify = notify_; // it may set this up anew
        notify();
    }

private:
    std::function<bool(const T&)> compare_;
    T reference_{};
    std::function<void()> notify_;
};
