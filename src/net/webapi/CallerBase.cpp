#include "net/webapi/CallerBase.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "core/time/ServerClock.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"

namespace WebApi {

// After a time that the clock has refused the game begins anew. Whoever got such an answer would ask the clock, too.
static bool isTimeKnown() {
    try {
        Timer::ServerClock::CurrentUTS();
        return true;
    } catch (const Diagnostics::SystemError&) {
        return false;
    }
}

static void deliver(const engine::raw::SinkPtr& to, const void* record) {
    if (auto error = engine::raw::errorOfHandlers([&] { to->next(record); })) {
        to->fail(std::exception_ptr()); // ends it in silence
        std::rethrow_exception(error);  // the client counts it as a failed answer
    }
    to->complete();
}

engine::raw::SourcePtr CallerBase::start(std::string_view api, Map param, const Kind& kind,
                                         std::function<void(const void* record)> take) {
    if (take) {
        call(api, std::move(param), kind, std::move(take), {});
        return engine::raw::empty();
    }
    return engine::raw::create([api, param = std::move(param), &kind](engine::raw::SinkPtr to) {
        engine::CancelFlag cancel;
        call(api, param, kind, [to](const void* record) { deliver(to, record); }, cancel);
        return engine::Subscription::onDispose([cancel] { cancel.cancel(); });
    });
}

void CallerBase::call(std::string_view api, Map param, const Kind& kind, std::function<void(const void* record)> take,
                      engine::CancelFlag cancel) {
    auto answer = [=, &kind](const base::Value& value) {
        if (value.isNull()) return;
        const auto record = kind.record(value);
        Timer::ServerClock::update(kind.serverTime(record.get()));
        if (!cancel && isTimeKnown()) take(record.get());
    };
    ServiceLocator<RpcQueue>::Instance()->sequential([=](Client& client) {
        if (!cancel) client.httpCall(std::string(api), param, answer); // else nobody waits for it any more
    });
}

}
