#include "net/webapi/CallerBase.h"
#include "core/ServerClock.h"
#include "core/ServiceLocator.h"
#include "net/webapi/Client.h"
#include "net/webapi/RpcQueue.h"

namespace WebApi {

void CallerBase::call(std::string_view api, Map param, int64_t (*serverTime)(const base::Value& record),
                      std::function<void(const base::Value& record)> deliver, engine::CancelFlag cancel) {
    auto answer = [=](const base::Value& record) {
        if (record.isNull()) return;
        Timer::ServerClock::update(serverTime(record));
        if (!cancel) deliver(record);
    };
    ServiceLocator<RpcQueue>::Instance()->sequential([=](Client& client) {
        if (!cancel) client.httpCall(std::string(api), param, answer); // else nobody waits for it any more
    });
}

}
