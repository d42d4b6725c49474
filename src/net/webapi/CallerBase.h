#pragma once
#include "base/Value.h"
#include "engine/Stream.h"

namespace WebApi {

// What stands behind the typed calls.
class CallerBase {
public:
    using Map = base::Value::Map;

    // Without `res`: each subscription sends the request anew when its turn comes, and gives the answer's record. With
    // `res`: it is queued at once, and the stream is empty.
    template <class T>
    static engine::Stream<T> callerCore(std::string_view api, Map param, std::function<void(const T&)> res) {
        if (res) {
            call(api, std::move(param), [res = std::move(res)](const base::Value& r) { res(*r.asObject<T>()); });
            return engine::Stream<T>::empty();
        }
        return engine::Stream<T>::fromRoutine(
            [api, param = std::move(param)](engine::Observer<T> o, engine::CancelFlag cancel) {
                return callerCroutine(api, param, [o](const base::Value& r) { deliver(o, *r.asObject<T>()); }, cancel);
            });
    }

private:
    using Deliver = std::function<void(const base::Value& record)>;
    static void call(std::string_view api, Map param, Deliver deliver, engine::CancelFlag cancel = {});
    static engine::Routine callerCroutine(std::string_view api, Map param, Deliver deliver, engine::CancelFlag cancel);

    template <class T>
    static void deliver(const engine::Observer<T>& observer, const T& record) {
        try {
            observer.next(record);
        } catch (...) {
            observer.fail(std::current_exception());
            throw;
        }
        observer.complete();
    }
};

}
