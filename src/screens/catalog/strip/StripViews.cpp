#include "screens/catalog/strip/StripViews.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/Gear.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/avatar/Accessory_BaseTableAccessor.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"

namespace Common::UI::BtmCatHolder {

COMPONENT(CostView)
COMPONENT(AcsCostView)
COMPONENT(AcsListView)
COMPONENT(WarningArea)

using base::Hash;

// --- pieces

void CostView::fields(engine::Fields& f) {
    f("animRoot_", animRoot_);
    f("curLbl_", curLbl_);
    f("maxLbl_", maxLbl_);
    f("invalidCol_", invalidCol_);
    f("validCol_", validCol_);
}

void CostView::setTarget(const CharaPtr& chara) {
    if (chara == tgt_) return;
    tgt_ = chara;
    if (chara) refresh(true);
    animRoot_->setActive(chara != nullptr);
}

void CostView::refresh(bool isImmediate) {
    const int total = Gear::totalCostOf(tgt_.get()), limit = Gear::capacityOf(tgt_.get());
    curLbl_->setColour(limit < total ? invalidCol_ : validCol_);
    curLbl_->setValue(total, isImmediate);
    maxLbl_->setValue(limit, isImmediate);
}

// --- accessories

void StripFade::fields(engine::Fields& f) {
    f("animRoot_", animRoot_);
    f("fadePLen_", fadePLen_);
    f("fadeTLen_", fadeTLen_);
}

void AcsCostView::fields(engine::Fields& f) {
    StripFade::fields(f);
    f("curLbl_", curLbl_);
    f("maxLbl_", maxLbl_);
}

void AcsCostView::setTarget(const CharaPtr& chara) {
    if (chara == tgt_) return;
    tgt_ = chara;
    if (!chara) return hideCore(false, true, 0);
    refresh(true);
    showCore(false, false, 0);
}

void AcsCostView::refresh(bool isImmediate) {
    const auto table = Singleton<Accessory_BaseTableAccessor>::Instance();
    int64_t total = 0;
    for (const Hash id : tgt_->AcsSlots())
        if (id != Hash()) total += table->getCost(id);
    curLbl_->setTargetValue(total, isImmediate);
    if (isImmediate) maxLbl_->setValue(Singleton<DefinesTableAccessor>::Instance()->accessoryCostLimit, true);
}

void AcsCostView::eachUpdate() {
    StripFade::eachUpdate();
    if (tgt_) refresh(false);
}

void AcsListView::fields(engine::Fields& f) {
    StripFade::fields(f);
    f("holder_", holder_);
    f("elemTmpl_", elemTmpl_);
    f("scrollbar_", scrollbar_);
    f("ptrInChkr_", ptrInChkr_);
    f("elemScale_", elemScale_);
}

void AcsListView::setup(TexManager* texMngr) {
    using List = CatalogHolder::Holder;
    hideCore(true, true, 0);
    holder_->setup(
        {.texMngr = texMngr,
         .scrollbar = scrollbar_,
         .ptrInChkr = ptrInChkr_,
         .scrollDirection = List::ScrollDirectionType::Horizontal,
         .pivot = List::PivotType::Bottom},
        {elemTmpl_, elemScale_, 1, 1, 1},
        [this](const auto& info) {
            if (!tgt_) return;
            tgt_->removeAccessory(info->id);
            refresh();
            if (const auto told = onChanged) told();
        },
        [texMngr](const auto& info) { CatalogHolder::ScrollHoldersRoot::showElemDetailWin(texMngr, info); });
}

void AcsListView::setTarget(const CharaPtr& chara) {
    if (chara == tgt_) return;
    tgt_ = chara;
    if (!chara) return hideCore(false, true, 0);
    refresh();
    showCore(false, false, 0);
}

// Empty places hold 0.
void AcsListView::refresh() {
    const std::vector<Hash>& worn = tgt_->AcsSlots();
    std::erase_if(elemInfos_, [&](const auto& info) {
        if (std::ranges::find(worn, info->id) != worn.end()) return false;
        holder_->remove(info);
        return true;
    });
    for (const Hash id : worn) {
        const auto isIt = [id](const auto& info) { return info->id == id; };
        if (id == Hash() || std::ranges::any_of(elemInfos_, isIt)) continue;
        elemInfos_.push_back(std::make_shared<CatalogHolder::ElemInfo>(id));
        holder_->push(elemInfos_.back());
    }
}

void AcsListView::eachUpdate() {
    StripFade::eachUpdate();
    if (tgt_) refresh();
}

// --- the warning

void WarningArea::fields(engine::Fields& f) {
    StripFade::fields(f);
    f("label_", label_);
}

void WarningArea::show(const Status& status) {
    const std::string warning = status ? status->Warning() : "";
    if (warning.empty()) return hideCore(false, true, 0);
    label_->setText(warning);
    showCore(false, true, 0);
}

}
