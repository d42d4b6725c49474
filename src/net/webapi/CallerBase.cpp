#include "net/webapi/CallerBase.h"
#include "core/Diagnostics.h"
#include "core/ServerClock.h"
#include "core/ServiceLocator.h"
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

void CallerBase::call(std::string_view api, Map param, int64_t (*serverTime)(const base::Value& record),
                      std::function<void(const base::Value& record)> deliver, engine::CancelFlag cancel) {
    auto answer = [=](const base::Value& record) {
        if (record.isNull()) return;
        Timer::ServerClock::update(serverTime(record));
        if (!cancel && isTimeKnown()) deliver(record);
    };
    ServiceLocator<RpcQueue>::Instance()->sequential([=](Client& client) {
        if (!cancel) client.httpCall(std::string(api), param, answer); // else nobody waits for it any more
    });
}

}
