/*
 * Flattens the drop records of a stage into one row per treasure, so that a tool can show them
 * through the engine's fields. set starts a new list, while addPlan and addDrop append to the
 * present one. onDrop then ticks rows off; it changes this list only, not the plan that the battle
 * draws from.
 */
#include "battle/areas/ItemPlanDebug.h"
#include "net/webapi/records/CommonStage.h"
#include "tables/items/CatalogTableAccessor.h"

using WebApi::Records, WebApi::Decoder::CommonDropElementType, WebApi::Decoder::CommonTreasureType;

COMPONENT(ItemPlanDebug)

void ItemPlanDebug::Unit::fields(engine::Fields& f) {
    f("area", area);
    f("waveId", waveId);
    f("dropType", dropType);
    f("index", index);
    f("type", type);
    f("catalogId", catalogId);
    f("category", category);
    f("amount", amount);
    f("isDroped", isDroped);
}

void ItemPlanDebug::fields(engine::Fields& f) { f("list_", list_); }

void ItemPlanDebug::set(const Records<CommonDropElementType>& plans) {
    list_.clear();
    for (CommonDropElementType plan : plans) addPlan(plan);
}

void ItemPlanDebug::addPlan(const CommonDropElementType& plan) {
    // One row serves as the pattern for the whole wave: area and wave id stay, and the member is
    // changed between the drops.
    Unit place{.area = int(plan.Area()), .waveId = std::to_string(plan.WaveId())};
    for (auto defeat : plan.Defeats()) {
        place.index = int(defeat.Target());
        for (CommonTreasureType treasure : defeat.Treasures()) addDrop(place, treasure);
    }
    // From here on the pattern stands for the whole group, so the members' drops have to be added
    // before.
    place.dropType = DropType::All;
    place.index = -1;
    for (CommonTreasureType treasure : plan.WipeoutTreasures()) addDrop(place, treasure);
}

// The pattern comes by value, so a category found for one treasure does not stick to the next.
void ItemPlanDebug::addDrop(Unit place, const CommonTreasureType& treasure) {
    place.type = int(treasure.TreasureType());
    place.catalogId = treasure.CatalogId().value_or("");
    place.amount = int(treasure.Amount());
    const auto* item =
        place.catalogId.empty() ? nullptr : CatalogTableAccessor::lineOf(base::hashName(place.catalogId));
    // The category stays empty if the catalogue has no line for the id or no name has its number.
    for (const base::EnumName& name : base::enumNames<CatalogTableAccessor::Category>())
        if (item && name.value == int(item->category)) place.category = name.name;
    list_.push_back(std::move(place));
}

// Ticks all rows of that member at once; index -1 ticks those of the whole group.
void ItemPlanDebug::onDrop(int area, const std::string& waveId, int index) {
    for (Unit& unit : list_)
        if (unit.area == area && unit.waveId == waveId && unit.index == index) unit.isDroped = true;
}
