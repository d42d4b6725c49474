#pragma once
#include "engine/Stream.h"

// Turns work that calls back into streams, and ties an action to the end of one.
class RxEx {
public:
    // Each subscription calls `func` anew. `onDispose` runs once, at the end or when nobody waits any more.
    template <class T>
    static engine::Stream<T> makeFromCB(std::function<void(std::function<void(T)>)> func,
                                        std::function<void()> onDispose = nullptr) {
        return engine::Stream<T>::create([func = std::move(func), onDispose](engine::Observer<T> observer) {
            auto holder = std::make_shared<std::optional<engine::Observer<T>>>(observer);
            func([holder](T value) {
                if (*holder) engine::Observer<T>(**holder).yield(value);
            });
            // Only who may still call back holds the observer: with him gone, nobody waits.
            return engine::Subscription::onDispose([holder = std::weak_ptr(holder), onDispose] {
                if (auto observer = holder.lock()) observer->reset();
                if (onDispose) onDispose();
            });
        });
    }
    static engine::Stream<engine::Unit> makeFromCB(std::function<void(std::function<void()>)> func,
                                                   std::function<void()> onDispose = nullptr) {
        return makeFromCB<engine::Unit>(
            [func = std::move(func)](std::function<void(engine::Unit)> done) { func([done] { done({}); }); },
            std::move(onDispose));
    }

    // The first value of `src`. The action runs when the subscription ends, however it does, and at an error of `src`,
    // which isn't passed on: it goes to the global hook.
    template <class T>
    static engine::Stream<T> fookStopStream(engine::Stream<T> src, std::function<void()> onErrorOrDispose) {
        return engine::Stream<T>::create([src = std::move(src), onErrorOrDispose](engine::Observer<T> observer) {
            struct Source {
                engine::Subscription subscription;
                bool isOver = false;
                engine::Observer<T> waiting; // gets nothing any more, but its end still counts
            };
            auto source = std::make_shared<Source>();
            auto subscription = src.subscribe(
                [observer, source](const T& value) {
                    if (std::exchange(source->isOver, true)) return;
                    source->subscription = {};
                    observer.yield(value);
                },
                [observer, source, onErrorOrDispose](std::exception_ptr error) {
                    source->waiting = observer;
                    onErrorOrDispose();
                    std::rethrow_exception(error);
                },
                [observer, source] {
                    if (!source->isOver) source->waiting = observer;
                });
            if (!source->isOver) source->subscription = subscription;
            return engine::Subscription::onDispose([source, onErrorOrDispose] {
                source->subscription.dispose();
                source->waiting = {};
                onErrorOrDispose();
            });
        });
    }
};
