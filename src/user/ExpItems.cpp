#include "user/ExpItems.h"
#include "core/Diagnostics.h"
#include "core/time/ServerClock.h"
#include "tables/items/CatalogTableAccessor.h"
#include <algorithm>

namespace UserData {

ExpItems::Elem::Elem(int64_t uid, base::Hash cid, int64_t expireAt) : uid(uid), cid(cid), expireAt(expireAt) {
    using Category = CatalogTableAccessor::Category;
    Category category = CatalogTableAccessor::categoryOf(cid);
    if (category != Category::ExpPresent && category != Category::ExpTicket && category != Category::PromoTicket)
        Diagnostics::Error::warn("invalid item id: id=" + std::to_string(uid));
}

void ExpItems::add(const Elem& elem) { elems_[elem.cid].push_back(elem); }

void ExpItems::tryRemove(int64_t uid) {
    for (auto& [id, list] : elems_) {
        auto found = std::ranges::find(list, uid, &Elem::uid);
        if (found == list.end()) continue;
        list.erase(found);
        return;
    }
}

int64_t ExpItems::getAmount(base::Hash catalogId) {
    removeExpired();
    auto list = elems_.find(catalogId);
    return list ? static_cast<int64_t>(list->size()) : 0;
}

void ExpItems::removeExpired() {
    int64_t now = Timer::ServerClock::CurrentUTS();
    if (now == lastCheckUTS_) return;
    lastCheckUTS_ = now;
    for (auto& [id, list] : elems_) std::erase_if(list, [now](const Elem& elem) { return elem.expireAt <= now; });
}

}
