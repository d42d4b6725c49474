/*
 * Copies user_multi_level into a vector where level n sits at index n - 1, which get relies on;
 * rows may come in any order.
 */
#include "tables/home/User_Multi_LevelTableAccessor.h"
#include "base/Convert.h"
#include "core/Diagnostics.h"

User_Multi_LevelTableAccessor::User_Multi_LevelTableAccessor() {
    MsgPackTable::User_Multi_LevelTableAccessorBase table("user_multi_level", false);
    datas_.resize(table.Count());
    // Numbers the slots beforehand, so one that no row fills still has its level.
    for (size_t i = 0; i < datas_.size(); ++i) datas_[i].lv = static_cast<int>(i) + 1;
    for (const std::string& key : table.Keys()) {
        int lv = base::tryParse<int32_t>(key).value_or(0);
        if (lv < 1 || lv > table.Count()) {
            Diagnostics::Error::stop("user_multi_level: no level: " + key);
            continue;
        }
        datas_[lv - 1] = {base::hashName(key), lv, table.getExp(key)};
    }
}

const User_Multi_LevelTableAccessor::Line* User_Multi_LevelTableAccessor::get(int lv) const {
    // Being in range is not enough: a slot whose id value is zero is refused too.
    if (lv >= 1 && lv <= static_cast<int>(datas_.size()) && datas_[lv - 1].id.value) return &datas_[lv - 1];
    Diagnostics::Error::stop("invalid id:" + std::to_string(lv));
    return nullptr;
}
