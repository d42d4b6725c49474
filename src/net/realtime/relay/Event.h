#pragma once
#include <functional>
#include <memory>
#include <mutex>
#include <vector>

namespace Vell::Library {

// Whoever wants to hear of something. Any thread may add, remove and raise; handlers run on the thread that raises, and
// each hears an event that began before it was removed.
template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;
    using Id = uint64_t;

    Id add(Handler handler) {
        std::lock_guard lock(mutex_);
        auto next = handlers_ ? std::make_shared<Handlers>(*handlers_) : std::make_shared<Handlers>();
        next->emplace_back(++lastId_, std::move(handler));
        handlers_ = std::move(next);
        return lastId_;
    }
    void remove(Id id) {
        std::lock_guard lock(mutex_);
        if (!handlers_) return;
        auto next = std::make_shared<Handlers>(*handlers_);
        std::erase_if(*next, [id](const auto& one) { return one.first == id; });
        handlers_ = next->empty() ? nullptr : std::move(next);
    }
    void clear() {
        std::shared_ptr<const Handlers> gone; // let go of them outside of the lock
        std::lock_guard lock(mutex_);
        gone.swap(handlers_);
    }
    bool empty() const {
        std::lock_guard lock(mutex_);
        return !handlers_;
    }
    void operator()(Args... args) const {
        std::shared_ptr<const Handlers> handlers;
        {
            std::lock_guard lock(mutex_);
            handlers = handlers_;
        }
        if (!handlers) return;
        for (const auto& [id, handler] : *handlers) handler(args...);
    }

private:
    using Handlers = std::vector<std::pair<Id, Handler>>;
    mutable std::mutex mutex_;
    std::shared_ptr<const Handlers> handlers_;
    Id lastId_ = 0;
};

}
