#include "user/NewMarkData.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/wire/URL.h"
#include "tables/CatalogTableAccessor.h"
#include "user/TellServer.h"

namespace UserData {

void NewMarkData::reset(const std::vector<std::optional<std::string>>& olders) {
    olderList_.clear();
    for (auto& id : olders) olderList_.insert(StrId::cnv(id));
}

bool NewMarkData::isNew(base::Hash) const { return false; }

bool NewMarkData::setOld(base::Hash catalogId) {
    if (!catalogId.value || !olderList_.insert(catalogId).second) return false;
    base::Value ids = base::Value::list({Singleton<CatalogTableAccessor>::Instance()->getKeyFromHash(catalogId)});
    tellServer(WebApi::URL::API_USER_SET_OLDER, base::Value::map({{"catalog_ids", ids}}));
    return true;
}

}
