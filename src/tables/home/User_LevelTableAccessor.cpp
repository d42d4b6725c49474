/*
 * Reads user_level once into a vector indexed by level, so that later lookups need no table. The
 * row's key, not its position, decides the slot.
 */
#include "tables/home/User_LevelTableAccessor.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"

User_LevelTableAccessor::User_LevelTableAccessor() {
    MsgPackTable::User_LevelTableAccessorBase table("user_level", false);
    datas_.resize(table.Count());
    for (size_t i = 0; i < datas_.size(); ++i) datas_[i].lv = static_cast<int>(i) + 1;
    for (const std::string& key : table.Keys()) {
        int lv = base::tryParse<int32_t>(key).value_or(0);
        // With 3 rows the keys 1 to 3 fit; a key of 5, or one that is no number and so becomes 0,
        // is reported and skipped.
        if (lv < 1 || lv > table.Count()) {
            Diagnostics::Error::stop("user_level: no level: " + key);
            continue;
        }
        datas_[lv - 1] = {base::hashName(key), lv, table.getExp(key), table.getFollow(key), table.getFollower(key)};
    }
}

const User_LevelTableAccessor::Line* User_LevelTableAccessor::get(int lv) const {
    if (lv >= 1 && lv <= static_cast<int>(datas_.size()) && datas_[lv - 1].id.value) return &datas_[lv - 1];
    Diagnostics::Error::stop("invalid id:" + std::to_string(lv));
    return nullptr;
}
