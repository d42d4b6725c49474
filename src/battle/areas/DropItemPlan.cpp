/*
 * Copies the server's drop records into a lookup by area and then by wave id as text, and hands
 * the drops out as enemies fall. Until setDropPlan has run, or for an area or group it did not
 * bring, getDropItems returns an empty list. Handing a drop out marks it in the stored plan, so
 * asking again for the same defeat brings nothing.
 */
#include "battle/areas/DropItemPlan.h"
#include "net/webapi/records/CommonStage.h"

using WebApi::Records, WebApi::Decoder::CommonDropElementType, WebApi::Decoder::CommonTreasureType;

static std::vector<DropItemPlan::Drop> dropsOf(const Records<CommonTreasureType>& treasures) {
    std::vector<DropItemPlan::Drop> drops;
    for (CommonTreasureType treasure : treasures)
        drops.push_back({int(treasure.TreasureType()), treasure.CatalogId().value_or(""), int(treasure.Amount())});
    return drops;
}

void DropItemPlan::setDropPlan(const Records<CommonDropElementType>& plans) {
    reset();
    for (CommonDropElementType plan : plans) {
        Group group;
        for (auto defeat : plan.Defeats())
            group.defeats.emplace_back(int(defeat.Target()), dropsOf(defeat.Treasures()));
        group.wipeouts = dropsOf(plan.WipeoutTreasures());
        areas_[int(plan.Area())].set(std::to_string(plan.WaveId()), std::move(group));
    }
}

std::vector<DropItemPlan::Drop> DropItemPlan::getDropItems(int area, const std::string& groupId, int inGroupIndex,
                                                           bool isAllDestroy) {
    std::vector<Drop> now;
    // The flag is set before the copy is made, so the drops that are returned carry isDroped as
    // true.
    const auto take = [&](std::vector<Drop>& drops) {
        for (Drop& drop : drops)
            if (!std::exchange(drop.isDroped, true)) now.push_back(drop);
    };
    auto* groups = areas_.find(area);
    Group* group = groups ? groups->find(groupId) : nullptr;
    if (!group) return now;
    // Goes on after a match, since a member may have several entries.
    for (auto& [member, drops] : group->defeats)
        if (member == inGroupIndex) take(drops);
    if (isAllDestroy) take(group->wipeouts);
    return now;
}
