/*
 * Keeps one set of entries and shows it in one of three views: plain holders, holders with
 * folders, or skill rows. setup has to run once before show, which takes the entries, picks the
 * view from the category, creates that category's sort and filter settings and hands over to fill.
 * fill serves both show and refresh: it empties the views, filters the entries and pushes the rest
 * into the active view. refresh works on the entries and settings that show left, so a show must
 * come first.
 */
#include "screens/catalog/strip/HolderArea.h"
#include "core/Diagnostics.h"
#include "screens/catalog/ScrollHolders.h"

namespace Common::UI::BtmCatHolder {

COMPONENT(HolderArea)

void HolderArea::fields(engine::Fields& f) {
    f("holderNml_", holderNml_);
    f("holderFld_", holderFld_);
    f("holderSkl_", holderSkl_);
    f("emptyLabel_", emptyLabel_);
}

void HolderArea::setup(TexManager* texMngr, std::function<void(const Info&)> onSelected) {
    if (isInitialized_) return Diagnostics::Error::stop("初期化処理が2回呼ばれました");
    isInitialized_ = true;
    resetFilterSetting();
    // The plain and folder lists report the base entry type. The cast down holds because fill only
    // gives them entries from elemInfos_, which are all Holder::ElemInfo.
    const auto told = [onSelected](const auto& info) { onSelected(std::static_pointer_cast<Holder::ElemInfo>(info)); };
    holderNml_->setup(texMngr, told, false);
    holderFld_->setup(texMngr, told, true);
    holderSkl_->setup(texMngr, onSelected);
    hide(true, true);
}

// --- what is kept

struct Kept {
    HolderArea::Category category;
    const char *name, *scene;
};

std::unique_ptr<SortFilterWin::SaveData> HolderArea::createSortSaveData(Category category) const {
    static constexpr Kept all[] = {{Category::Character, "SelectChara", "SORT_SELECT_CHARA"},
                                   {Category::WeaponS, "SelectSWeapon", "SORT_SELECT_SWEAPON"},
                                   {Category::WeaponL, "SelectLWeapon", "SORT_SELECT_LWEAPON"},
                                   {Category::EquipA, "SelectEquipA", "SORT_SELECT_EQUIPA"},
                                   {Category::EquipL, "SelectEquipL", "SORT_SELECT_EQUIPL"},
                                   {Category::Costume, "SelectCostume", "SORT_SELECT_COSTUME"},
                                   {Category::Accessory, "SelectAccessory", "SORT_SELECT_ACCESSORY"},
                                   {Category::Present, "SelectPresent", "SORT_SELECT_PRESENT"},
                                   {Category::SpSkill, "SelectSpSkill", "SORT_SELECT_SPSKILL"}};
    // Category::WeaponL, for example, gives save data named "SelectLWeapon" with the filter and
    // sort settings of "SORT_SELECT_LWEAPON".
    const Kept* kept = std::ranges::find(all, category, &Kept::category);
    if (kept == std::end(all)) {
        Diagnostics::Error::stop("category is invalid : " + std::to_string(int(category)));
        return nullptr;
    }
    return std::make_unique<SortFilterWin::SaveData>(kept->name, sortList_.createFilterSetting(kept->scene),
                                                     sortList_.createSortSetting(kept->scene));
}

// Clears and saves the filter selection of these five categories; costumes, accessories, presents
// and skills keep theirs. Each category listed here needs a row in the table above, as the result
// is used at once.
void HolderArea::resetFilterSetting() {
    for (const Category category :
         {Category::Character, Category::WeaponL, Category::WeaponS, Category::EquipA, Category::EquipL}) {
        const auto saved = createSortSaveData(category);
        if (saved->filterSetting) saved->filterSetting->resetSelection();
        saved->save();
    }
}

std::string HolderArea::getOrderLabel() const {
    return sortSaveData_ ? sortList_.getOrderLabel(sortSaveData_->sortSetting->currentOrder) : "";
}

// --- what is shown

CatalogHolder::ScrollHoldersRootHandler* HolderArea::current() const {
    // Null in Skill mode, because the skill list is of another type.
    return curMode_ == Mode::Normal ? holderNml_.get() : curMode_ == Mode::WithFolder ? holderFld_.get() : nullptr;
}

void HolderArea::show(bool isImmediate, bool fadeDirSign, std::vector<Info> elemInfos, Category category,
                      std::optional<Division> division) {
    if (!isInitialized_) return Diagnostics::Error::stop("未初期化です");
    curMode_ = category == Category::SpSkill     ? Mode::Skill
               : category == Category::Character ? Mode::WithFolder
                                                 : Mode::Normal;
    elemInfos_ = std::move(elemInfos);
    // Has to come before fill, which reads the sort setting from it.
    sortSaveData_ = createSortSaveData(category);
    fill(sortSaveData_->filterSetting.get());
    if (division)
        for (const auto& list : {holderNml_, holderFld_}) {
            list->setValidHolder(division->holderIdx);
            list->setScale(division->scale);
        }
    showCore(isImmediate, fadeDirSign, 0);
}

void HolderArea::refresh(const std::shared_ptr<SortFilterWin::SortSetting>& newSort,
                         const std::shared_ptr<SortFilterWin::FilterSetting>& newFilter) {
    // Swapped in before fill, so that the entries are already sorted by the new order.
    sortSaveData_->sortSetting = newSort;
    fill(newFilter.get());
    sortSaveData_->save();
}

void HolderArea::fill(const SortFilterWin::FilterSetting* filter) {
    holderNml_->object()->setActive(curMode_ == Mode::Normal);
    holderFld_->object()->setActive(curMode_ == Mode::WithFolder);
    holderSkl_->object()->setActive(curMode_ == Mode::Skill);
    holderNml_->removeAll();
    holderFld_->removeAll();
    holderSkl_->removeAll();
    // elemInfos_ itself stays unfiltered. If 2 of 5 entries pass, the view gets 2, and a later
    // refresh with a wider filter can still bring back the other 3.
    std::vector<std::shared_ptr<CatalogHolder::ElemInfo>> shown;
    for (const Info& info : elemInfos_)
        if (!filter || filter->filterCore(*info)) shown.push_back(info);
    emptyLabel_->setActive(shown.empty());
    // Skills keep the order in which they were handed in; the sort setting is not applied to them.
    if (curMode_ == Mode::Skill) {
        for (const auto& info : shown) holderSkl_->push(std::static_pointer_cast<Holder::ElemInfo>(info));
        return holderSkl_->resetViewPos(0);
    }
    const SortFilterWin::SortSetting& sort = *sortSaveData_->sortSetting;
    sortList_.sort(shown, sort);
    // current() can't be null here, since Skill mode has returned above.
    current()->pushAll(shown, sort.currentIsAsc, sortList_.getSortFldFunc(sort.currentOrder));
    current()->resetViewPos(0);
}

// In Skill mode this gives the defaults, index 1 and scale 1.
HolderArea::Division HolderArea::ScaleIdx() const {
    const auto* list = current();
    return list ? Division{list->ValidHolderIdx(), list->Scale()} : Division();
}

}
