#pragma once
#include <functional>
#include <stdexcept>
#include <typeindex>
#include <unordered_map>
#include <vector>

// Brings an event to every registered object whose class handles its very type. A class lists its handlers by the types
// of their events:
//
//     struct Panel {
//         using Handles = EventBus::Events<Opened, Closed>;
//         void on(const Opened&);
//         void on(const Closed&);
//     };
class EventBus {
public:
    template <class... E>
    struct Events {};

    template <class T>
    void register_(T* inst) {
        if (!inst) throw std::invalid_argument("instance is null");
        instances_.push_back({inst, &handlersOf<T>(typename T::Handles())});
    }
    void unregister(const void* inst); // one registration

    // The latest registered hears it first.
    template <class E>
    void post(const E* param) {
        postAs(typeid(E), param);
    }

private:
    using Handlers = std::unordered_map<std::type_index, std::function<void(void* inst, const void* event)>>;
    struct Entry {
        void* inst;
        const Handlers* handlers;
    };

    template <class T, class... E>
    static const Handlers& handlersOf(Events<E...>) {
        static const Handlers handlers{{std::type_index(typeid(E)), [](void* inst, const void* event) {
                                            static_cast<T*>(inst)->on(*static_cast<const E*>(event));
                                        }}...};
        return handlers;
    }
    void postAs(const std::type_info& type, const void* param);

    std::vector<Entry> instances_;
};
