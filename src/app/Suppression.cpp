/*
 * Keeps the server's maintenance windows and says whether a feature is open now. update() replaces
 * the whole set, and the status calls look a mode up in it and compare its window with the server
 * clock. A mode without a record is open.
 */
#include "app/Suppression.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "net/webapi/records/Server.h"
#include "tables/DefinesTableAccessor.h"

namespace Common {

COMPONENT(Suppression)

Suppression::Suppression() = default;
Suppression::~Suppression() = default;

bool Suppression::update(const WebApi::Decoder::Api::Server::MaintenanceStatus& status) {
    if (!status) return false;
    statuses_.clear();
    for (const Record& record : status.Result().Statuses()) statuses_[int(record.Target())] = record;
    return true;
}

// The pointer goes into the map, so don't keep it past the next update().
const Suppression::Record* Suppression::getParam(Mode mode) const {
    auto found = statuses_.find(int(mode));
    return found == statuses_.end() ? nullptr : &found->second;
}

// The start counts and the planned end doesn't: with 100 to 200 the mode is closed at 100 and 199,
// and open at 200.
Suppression::CodeType Suppression::getStatusServer(Mode mode) const {
    const Record* record = getParam(mode);
    if (!record) return CodeType::Ok;
    const int64_t now = Timer::ServerClock::CurrentUTS();
    return record->StartAt() <= now && now < record->EndPlanAt() ? CodeType::Maintenance : CodeType::Ok;
}

Suppression::CodeType Suppression::getStatus(Mode mode) const { return getStatusServer(mode); }

bool Suppression::isEnableAprilFoolEvent(int64_t nowTime) const {
    auto defines = Singleton<DefinesTableAccessor>::Instance();
    return defines->aprilFoolEventStart <= nowTime && nowTime <= defines->aprilFoolEventEnd &&
           isEnable(Mode::AprilFool);
}

}
