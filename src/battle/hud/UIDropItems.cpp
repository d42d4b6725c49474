#include "battle/hud/UIDropItems.h"
#include "core/Singleton.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::UIDropItems)

namespace BattleUI {

static constexpr int cube = int(CatalogTableAccessor::Category::Cube);

void UIDropItems::Item::fields(engine::Fields& f) {
    f("obj", obj);
    f("text", text);
}
void UIDropItems::fields(engine::Fields& f) { f("items_", items_); }

void UIDropItems::Item::add(int amount) {
    count += amount;
    if (obj) obj->setActive(true);
    if (text) text->setText(std::to_string(count));
}
void UIDropItems::Item::clear() {
    count = 0;
    if (obj) obj->setActive(false);
    if (text) text->setText("0");
}

UIDropItems::Info UIDropItems::addItem(int treasureType, const std::string& catalogId, int amount) {
    if (treasureType < 0 || size_t(treasureType) >= items_.size()) return {};
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    Info drop;
    drop.catId = base::hashName(catalogId);
    drop.tresureType = treasureType;
    if (const auto* line = catalog->get(drop.catId)) drop.category = int(line->category);
    drop.isMask = treasureType != int(TreasureType::NoneMask);
    drop.amount = amount;
    if (drop.isMask) {
        tresureList_.push_back(drop);
        items_[size_t(treasureType)].add(1);
        return drop;
    }
    if (drop.category == cube) items_[size_t(treasureType)].add(amount);
    const auto known = std::ranges::find(noneMaskList_, drop.catId, &Info::catId);
    if (known != noneMaskList_.end() && known->category == cube) {
        known->amount += amount;
        return *known;
    }
    noneMaskList_.push_back(drop);
    return drop;
}

void UIDropItems::reset() {
    onRemove();
    for (Item& item : items_) item.clear();
}
void UIDropItems::onRemove() {
    noneMaskList_.clear();
    tresureList_.clear();
}

UIDropItems::Infos UIDropItems::CubeList() const {
    Infos cubes;
    std::ranges::copy_if(noneMaskList_, std::back_inserter(cubes),
                         [](const Info& drop) { return drop.category == cube; });
    return cubes;
}
UIDropItems::Infos UIDropItems::NoneMaskList() const {
    Infos others;
    std::ranges::copy_if(noneMaskList_, std::back_inserter(others),
                         [](const Info& drop) { return drop.category != cube; });
    return others;
}

}
