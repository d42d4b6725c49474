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
        std::function<void(const void*)> take;
        if (res) take = [res = std::move(res)](const void* record) { res(*static_cast<const T*>(record)); };
        return engine::Stream<T>(start(api, std::move(param), kind<T>, std::move(take)));
    }

private:
    // All that differs between the answers: so there is one body for some hundred and fifty calls.
    struct Kind {
        std::shared_ptr<const void> (*record)(const base::Value& answer);
        int64_t (*serverTime)(const void* record);
    };
    template <class T>
    static constexpr Kind kind{
        [](const base::Value& answer) -> std::shared_ptr<const void> { return answer.asObject<T>(); },
        [](const void* record) { return static_cast<const T*>(record)->ServerTime(); }};

    // With `take` the call is queued at once, else with each subscription.
    static engine::raw::SourcePtr start(std::string_view api, Map param, const Kind& kind,
                                        std::function<void(const void* record)> take);
    // Queues the request; its answer sets the server's clock before anybody sees it.
    static void call(std::string_view api, Map param, const Kind& kind, std::function<void(const void* record)> take,
                     engine::CancelFlag cancel);
};

}
