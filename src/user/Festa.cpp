#include "user/Festa.h"
#include "core/Singleton.h"
#include "core/time/ServerClock.h"
#include "net/webapi/records/CommonEvent.h"
#include "tables/festa/FestaTableAccessor.h"

namespace UserData {

using WebApi::Decoder::CommonFestaType;

void Festa::update(const CommonFestaType& festa) {
    rawData_ = festa ? std::optional(festa.CoreJson()) : std::nullopt;
    id_ = festa ? base::hashName(festa.FestaId().value_or("")) : base::Hash{};
}

CommonFestaType Festa::RawData() const { return rawData_ ? CommonFestaType(*rawData_) : CommonFestaType(); }

bool Festa::IsOpening() const {
    if (!id_.value) return false;
    int64_t now = Timer::ServerClock::CurrentUTS();
    CommonFestaType festa = RawData();
    return now >= festa.StartAt() && festa.DistributionEndAt() && now < *festa.DistributionEndAt();
}

bool Festa::IsShopOnlyTime() const {
    if (!id_.value) return false;
    int64_t now = Timer::ServerClock::CurrentUTS();
    CommonFestaType festa = RawData();
    return festa.DistributionEndAt() && now >= *festa.DistributionEndAt() && now < festa.EndAt();
}

bool Festa::needShowAdvCharaNow() const {
    return IsOpening() && Singleton<FestaTableAccessor>::Instance()->getEnableFestaReward(id_);
}

}
