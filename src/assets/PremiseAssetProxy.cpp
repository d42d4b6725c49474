/*
 * Looks up the premise of an id in the table and loads its bundle at most once at a time. The
 * first caller for a premise creates the entry in `premiseLoadInfoes_` and starts the load; later
 * callers share its subject, or get true at once when it has ended well. A failure removes the
 * entry, so that the next call starts afresh.
 */
#include "assets/PremiseAssetProxy.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "core/Singleton.h"
#include "tables/Premise_AssetTableAccessor.h"

namespace Sub {

using engine::Stream;
using Table = Singleton<Premise_AssetTableAccessor>;

PremiseAssetProxy::~PremiseAssetProxy() { release(); }

bool PremiseAssetProxy::needPremiseEffect(base::Hash idHash) const {
    return !Table::Instance()->getEffectPremise(idHash).empty();
}
bool PremiseAssetProxy::needPremiseSpParts(base::Hash idHash) const {
    return !Table::Instance()->getSpPartsPremise(idHash).empty();
}
Stream<bool> PremiseAssetProxy::loadAsyncEffect(base::Hash idHash) {
    return loadAsyncCore(Table::Instance()->getEffectPremise(idHash));
}
Stream<bool> PremiseAssetProxy::loadAsyncSpParts(base::Hash idHash) {
    return loadAsyncCore(Table::Instance()->getSpPartsPremise(idHash));
}

Stream<bool> PremiseAssetProxy::loadAsyncCore(const std::string& premiseAssetId) {
    if (premiseAssetId.empty()) return Stream<bool>::value(false);
    auto [entry, isNew] = premiseLoadInfoes_.try_emplace(premiseAssetId);
    if (entry->second.isLoaded) return Stream<bool>::value(true);
    // The copy shares its listeners with the entry and stays usable when the entry is erased
    // during the load.
    engine::Subject<bool> waiters = entry->second.resObs;
    if (!isNew) return waiters;

    std::string path = Configs::AssetPathConverter()->convertAssetBundlePath(premiseAssetId);
    auto load = loadBundle(path).subscribe(
        {},
        [this, waiters, premiseAssetId, path](std::exception_ptr error) {
            // The entry is gone before the waiters hear of the failure, so one that asks again at
            // once begins a new load instead of joining the dead one.
            asset_.unload(path);
            premiseLoadInfoes_.erase(premiseAssetId);
            waiters.fail(error);
        },
        [this, waiters, premiseAssetId] {
            // Set before the waiters are told, so a call from inside their handlers gets true
            // directly.
            premiseLoadInfoes_[premiseAssetId].isLoaded = true;
            waiters.next(true);
            waiters.complete();
        });
    // It may have ended inside the call.
    auto now = premiseLoadInfoes_.find(premiseAssetId);
    // Failed already: the entry is erased, and `waiters` carries the error.
    if (now == premiseLoadInfoes_.end()) return waiters;
    // The subject has already completed and would give a new listener no value, hence a fresh
    // stream.
    if (now->second.isLoaded) return Stream<bool>::value(true);
    // Kept so that `release` can end a load under way, whose handlers use `this`.
    now->second.loadObs = load;
    return waiters;
}

void PremiseAssetProxy::release() {
    asset_.Dispose();
    for (auto& [id, info] : premiseLoadInfoes_) info.loadObs.dispose();
    premiseLoadInfoes_.clear();
}

void PremiseAssetProxy::Dispose() {
    // Comes before the singleton is cleared, since the proxy may not outlive that call.
    release();
    Singleton<PremiseAssetProxy>::clear();
}

}
