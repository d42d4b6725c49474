#pragma once
#include "base/Value.h"
#include "engine/Stream.h"

namespace WebApi {

// What stands behind the typed calls.
class CallerBase {
public:
    using Map = base::Value::Map;

    template <class T>
    static engine::Stream<T> callerCore(std::string_view api, Map param, std::function<void(const T&)> res) {
        if (res) {
            call(api, std::move(param), serverTime<T>,
                 [res = std::move(res)](const base::Value& r) { res(*r.asObject<T>()); }, {});
            return engine::Stream<T>::empty();
        }
        return engine::Stream<T>::create([api, param = std::move(param)](engine::Observer<T> observer) {
            engine::CancelFlag cancel;
            call(
                api, param, serverTime<T>, [observer](const base::Value& r) { deliver(observer, *r.asObject<T>()); },
                cancel);
            return engine::Subscription::onDispose([cancel] { cancel.cancel(); });
        });
    }

private:
    template <class T>
    static int64_t serverTime(const base::Value& record) {
        return record.asObject<T>()->ServerTime();
    }
    template <class T>
    static void deliver(const engine::Observer<T>& observer, const T& record) {
        if (auto error = engine::raw::errorOfHandlers([&] { observer.next(record); })) {
            observer.fail(std::exception_ptr()); // ends it in silence
            std::rethrow_exception(error);       // the client counts it as a failed answer
        }
        observer.complete();
    }
    // Queues the request; its answer sets the server's clock before anybody sees it.
    static void call(std::string_view api, Map param, int64_t (*serverTime)(const base::Value& record),
                     std::function<void(const base::Value& record)> deliver, engine::CancelFlag cancel);
};

}
