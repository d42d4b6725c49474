#include "user/NewMarkData.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "tables/items/CatalogTableAccessor.h"

namespace UserData {

void NewMarkData::reset(const std::vector<std::optional<std::string>>& olders) {
    olderList_.clear();
    for (auto& id : olders) olderList_.insert(StrId::cnv(id));
}

bool NewMarkData::isNew(base::Hash) const { return false; }

bool NewMarkData::setOld(base::Hash catalogId) {
    if (!catalogId.value || !olderList_.insert(catalogId).second) return false;
    base::Value ids = base::Value::list({Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(catalogId)});
    WebApi::Caller::api_user_set_older({{"catalog_ids", ids}}).subscribe();
    return true;
}

}
