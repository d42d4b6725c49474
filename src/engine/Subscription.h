#pragma once
#include "engine/Ref.h"
#include <atomic>
#include <functional>
#include <memory>
#include <vector>

namespace engine {

class Disposable {
public:
    virtual ~Disposable() = default;
    virtual void dispose() = 0; // more than once does nothing
    virtual bool isDisposed() const = 0;
};

// What a subscription gives to end it. Dropping it ends nothing: a stream lives without anyone keeping this.
class Subscription {
public:
    Subscription() = default; // none
    explicit Subscription(std::shared_ptr<Disposable> it) : it_(std::move(it)) {}
    static Subscription onDispose(std::function<void()> action); // exactly once

    void dispose() const {
        if (auto it = it_) it->dispose();
    }
    bool isDisposed() const { return !it_ || it_->isDisposed(); }
    explicit operator bool() const { return it_ != nullptr; }
    bool operator==(const Subscription&) const = default;

private:
    std::shared_ptr<Disposable> it_;
};

// Something that ends with a scene object, a component or an asset.
struct Owned {
    virtual void release() = 0;
    void join(Anchor* anchor);
    void leave();

protected:
    ~Owned() { leave(); }

private:
    friend struct Anchor;
    Anchor* anchor_ = nullptr;
    Owned *next_ = nullptr, *before_ = nullptr;
};
void releaseOwned(Anchor& anchor);

// Holders. Those that are members of a component are emptied when it is destroyed, because its memory may stay.
class Holder : public Owned {
public:
    Holder();
    Holder(const Holder&) = delete;
    Holder& operator=(const Holder&) = delete;
    virtual ~Holder() = default;
    virtual void dispose() = 0;
    void release() override { dispose(); }
};

// Set once. What is set after it was disposed is disposed at once.
class Single : public Holder {
public:
    ~Single() override { dispose(); }
    void set(Subscription content); // throws std::logic_error when there is one already
    Single& operator=(Subscription content) { return set(std::move(content)), *this; }
    void dispose() override;

private:
    Subscription content_;
    bool set_ = false, disposed_ = false;
};

// Assigning disposes the old content; assigning none empties it. May be emptied from within its content's own callback.
class Serial : public Holder {
public:
    ~Serial() override { dispose(); }
    void set(Subscription content);
    Serial& operator=(Subscription content) { return set(std::move(content)), *this; }
    Serial& operator=(std::nullptr_t) { return set({}), *this; }
    bool empty() const { return !content_; }
    explicit operator bool() const { return !empty(); }
    const Subscription& content() const { return content_; }
    void dispose() override { set({}); }
    void forget(const Subscription& content); // lets go of it if it is still the content, without disposing

private:
    Subscription content_;
};

// Any number. What is added after it was disposed is disposed at once; `clear` disposes all and goes on.
class Composite : public Holder {
public:
    ~Composite() override { dispose(); }
    void add(Subscription content);
    void clear();
    void dispose() override;

private:
    std::vector<Subscription> contents_;
    bool disposed_ = false;
};

// Tells a routine that nobody waits for it any more. Copies are one flag; any thread may ask.
class CancelFlag {
public:
    CancelFlag() : state_(std::make_shared<State>()) {}
    void cancel() const { state_->set = true; }
    void reset() const { state_->set = false; } // to be used again
    bool isCancelled() const {
        for (const State* s = state_.get(); s; s = s->outer.get()) {
            if (s->set) return true;
        }
        return false;
    }
    explicit operator bool() const { return isCancelled(); }
    CancelFlag inner() const { // one of its own that is set with this one as well
        CancelFlag flag;
        flag.state_->outer = state_;
        return flag;
    }

private:
    struct State {
        std::atomic<bool> set = false;
        std::shared_ptr<const State> outer;
    };
    std::shared_ptr<State> state_;
};

}
