// The tables of ailments, read once for each row.
#include "battle/skills/UnitBadStatusCtrl.h"
#include "core/Singleton.h"
#include "tables/skills/BadstatusTableAccessor.h"
#include "tables/skills/BadstatusresistTableAccessor.h"

// Keyed by the status id as asked for, not by the id of the row, so two status ids that convert to
// one row have an entry each.
static std::unordered_map<std::string, std::shared_ptr<const BadStatusParam>> params_g;
// getResistKeyValueList hands out references into this map. They survive later inserts, since an
// unordered_map does not move its elements, but not clearCache.
static std::unordered_map<std::string, UnitBadStatusCtrl::Resists> resists_g;

// Params already handed out live on through their shared_ptr; references to resist lists end here
// and must not be kept across this call.
void UnitBadStatusCtrl::clearCache() {
    params_g.clear();
    resists_g.clear();
}

// Gives nullptr when the converted id has no row. Such a miss is not remembered, so the next call
// looks the row up again.
std::shared_ptr<const BadStatusParam> UnitBadStatusCtrl::getBadStatusParam(const std::string& statusId) {
    if (const auto found = params_g.find(statusId); found != params_g.end()) return found->second;
    const BadstatusTableAccessor& rows = *Singleton<BadstatusTableAccessor>::Instance();
    const std::string id = convertStatusIDToBadstatusId(statusId);
    if (!rows.containsKey(id)) return nullptr;
    return params_g[statusId] =
               std::make_shared<BadStatusParam>(BadStatusParam{.id = id,
                                                               .statusId = statusId,
                                                               .category = rows.getCategory(id),
                                                               .type = rows.getType(id),
                                                               .priority = rows.getPriority(id),
                                                               .time = rows.getTime(id),
                                                               .decRatio = rows.getDecRatio(id),
                                                               .addThresholdRatio = rows.getAddThresholdRatio(id),
                                                               .tapRecover = rows.getTapRecover(id) != 0,
                                                               .recoverTime = rows.getRecoverTime(id),
                                                               .blowOut = rows.getBlowOut(id) != 0,
                                                               .damage = rows.getDamage(id),
                                                               .damageRatio = rows.getDamageRatio(id),
                                                               .damageInterval = rows.getDamageInterval(id),
                                                               .skillId = rows.getSkillId(id),
                                                               .effectId = rows.getEffectId(id),
                                                               .motionId = rows.getMotionId(id),
                                                               .iconIds = rows.getIconIds(id).toArray(),
                                                               .seId = rows.getSeId(id)});
}

// Packs both into one int: category 3 and type 12 make 30012. The type must stay below 10000, or
// it runs over into the category: 3 and 10000 would read back as 4 and 0.
int UnitBadStatusCtrl::combineBadstatusCategoryType(int category, int type) {
    return category < 0 || type < 0 ? INVALID_CATEGORY_TYPE : category * 10000 + type;
}
// Undoes the packing: 30012 gives 3 and 12. A negative value gives -1 for both, which combines to
// the invalid value again.
std::pair<int, int> UnitBadStatusCtrl::divideBadstatusCategoryType(int categoryType) {
    if (categoryType < 0) return {-1, -1};
    return {categoryType / 10000, categoryType % 10000};
}
// Callers must tell two cases apart: an empty id gives INVALID_CATEGORY_TYPE, while an id without
// a row gives 0, the same number as category 0 with type 0.
int UnitBadStatusCtrl::getCategoryTypeValueFromStatusId(const std::string& statusId) {
    if (statusId.empty()) return INVALID_CATEGORY_TYPE;
    const auto param = getBadStatusParam(statusId);
    return param ? combineBadstatusCategoryType(param->category, param->type) : 0;
}

const UnitBadStatusCtrl::Resists& UnitBadStatusCtrl::getResistKeyValueList(const std::string& resistId) {
    // One shared empty list, so that a reference can be returned for an unknown id without adding
    // an entry to the cache.
    static const Resists none;
    if (const auto found = resists_g.find(resistId); found != resists_g.end()) return found->second;
    const BadstatusresistTableAccessor& rows = *Singleton<BadstatusresistTableAccessor>::Instance();
    if (!rows.containsKey(resistId)) return none;
    const auto types = rows.getTargetTypes(resistId);
    const auto values = rows.getValues(resistId);
    Resists& list = resists_g[resistId];
    // Keeps the order of the row and any type that it names twice. A type without a value of its
    // own gets 0, unlike in getResistList.
    for (int i = 0; i < types.Count(); ++i) list.emplace_back(types[i], i < values.Count() ? values[i] : 0);
    return list;
}

// Here the last value also stands for those that the row lacks.
std::unordered_map<int, float> UnitBadStatusCtrl::getResistList(const std::string& resistId) {
    // Built anew on each call, without the cache.
    std::unordered_map<int, float> list;
    const BadstatusresistTableAccessor& rows = *Singleton<BadstatusresistTableAccessor>::Instance();
    const auto types = rows.getTargetTypes(resistId);
    const auto values = rows.getValues(resistId);
    float value = 0;
    for (int i = 0; i < types.Count(); ++i) {
        // Types 1, 2, 3 with values 0.2, 0.5 give 0.2, 0.5, 0.5. If the row has no values, each
        // type gets 0.
        if (i < values.Count()) value = values[i];
        const auto [entry, isNew] = list.emplace(types[i], value);
        // A type named twice keeps its larger value, whichever came first.
        if (!isNew) entry->second = std::max(entry->second, value);
    }
    return list;
}
