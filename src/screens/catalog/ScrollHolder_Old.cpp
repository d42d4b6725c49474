/*
 * Keeps one grid of catalog entries whose rows turn from icons into panels when few stand in a
 * line. setup() passes the tuning read in fields() to the base list, and the push methods then
 * fill it. Each frame eachUpdate() derives the look from the line count, and a completed hold
 * opens the details and redraws the row if its seen mark changed.
 */
#include "screens/catalog/ScrollHolder_Old.h"
#include "engine/RectTransform.h"
#include "screens/catalog/ScrollHolders.h"

namespace Common::CatalogHolder {

COMPONENT(ScrollHolder_Old)

void ScrollHolder_Old::fields(engine::Fields& f) {
    Base::fields(f);
    f("elementTmpl_", elementTmpl_);
    f("showNewMark_", showNewMark_);
    f("elemAtc_", elemAtc_);
    f("defaultScale_", defaultScale_);
    f("defaultLC_", defaultLC_);
    f("maxLC_", maxLC_);
    f("detailModeMaxLC_", detailModeMaxLC_);
    f("fadeEdge_", fadeEdge_);
    f("scrollbar_", scrollbar_);
    f("isToggleVisScrollbarHandleOnly_", isToggleVisScrollbarHandleOnly_);
    f("saveName_", saveName_);
}

void ScrollHolder_Old::setup(TexManager* texMngr, std::function<void(const Info&)> onTapped) {
    using PageLayout::BaseHolders::HoldingModeType;
    texMngr_ = texMngr;
    curShowMode_ = ShowMode::Simple;
    // With the defaults a pinch runs from 2 to 7 in a line, so the lower end always lies in the
    // panel look.
    setupCore({.texMngr = texMngr,
               .elementPrefab = elementTmpl_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .defaultElemLocalScale = defaultScale_,
               .defaultElementWidth = 0,
               .defaultLineCount = defaultLC_,
               .maxLineCount = float(maxLC_),
               .minLineCount = float(detailModeMaxLC_),
               .holdingMode = IsEnableToPush() ? HoldingModeType::Select : HoldingModeType::NoChange,
               .slidableDirection = SlidableDirectionType::BothUpDown,
               .onShortTapped = std::move(onTapped)});
}

// --- entries

void ScrollHolder_Old::push(const Info& info) {
    push(info, true,
         [](const ElemInfo& a, const ElemInfo& b, bool) { return a.sortPriority < b.sortPriority ? 1 : 0; });
}

void ScrollHolder_Old::push(const Info& info, bool isAsc, const SortFunc& sort) {
    if (!info->isAccepted()) return;
    // Without a sort function next stays null and the entry goes to the end.
    auto* next = sort ? firstElemData() : nullptr;
    while (next && sort(*info, *infoOf(next), isAsc) <= 0) next = next->NextElem();
    pushAfter(next ? next->PrevElem() : lastElemData(), info);
}

void ScrollHolder_Old::pushAll(const std::vector<Info>& infos) {
    for (const Info& info : infos)
        if (info->isAccepted()) Base::pushBack(info);
}

void ScrollHolder_Old::refreshParam() {
    for (auto* each = firstElemData(); each; each = each->NextElem())
        if (each->IsVisible() && each->ElemObj()) static_cast<Elem*>(each->ElemObj())->refreshParam();
}

// --- icons or panels

void ScrollHolder_Old::eachUpdate() {
    // The base update may end this list, so self is tested before a member is touched again.
    const engine::Ref<ScrollHolder_Old> self(this);
    Base::eachUpdate();
    if (!self) return;
    // The count can be a fraction: with a limit of 2, 2.9 in a line still means panels and 3.0
    // means icons.
    const ShowMode mode = LineCount() < float(detailModeMaxLC_ + 1) ? ShowMode::Detail : ShowMode::Simple;
    if (mode == curShowMode_) return;
    // Has to change before the range is recalculated, since the width of an entry follows from it:
    // 132 for icons, 68 for panels.
    curShowMode_ = mode;
    recalcRangeMovableRange(true);
    refreshShowElem();
    for (auto* row : AllActiveElemObj()) static_cast<Elem*>(row)->refreshShowModeCore(false, false);
}

// --- details

void ScrollHolder_Old::onHolding(const InputSystem::FingerInput::DraggedParam& param,
                                 PageLayout::BaseHolders::InnerElemData* elem) {
    if (!elem || !param.isCompHoldFirst) return Base::onHolding(param, elem);
    haltControl();
    showElemDetailWin(elem);
}

void ScrollHolder_Old::showElemDetailWin(PageLayout::BaseHolders::InnerElemData* elem) {
    const Info info = infoOf(elem);
    const engine::Ref<Elem> row(static_cast<Elem*>(elem->ElemObj()));
    if (info->id == base::Hash() || (info->category == CatalogTableAccessor::Category::Character && !info->charaData))
        return;
    ScrollHoldersRoot::showElemDetailWin(texMngr_, info);
    // markSeen() runs even if the row is gone; only the redraw needs the row.
    if (markSeen(this, *info) && row) row->refreshParam();
}

}
