/*
 * Fills a list with ten thousand rows and a pager with four sheets, then rewrites the report at
 * every update from the last tapped title and the current page.
 */
#include "debug/ListsPage.h"
#include "ui/text/UITextEx.h"

namespace Debug {

COMPONENT(ListsSheetElem)
COMPONENT(ListsPager)
COMPONENT(ListsPage)

void ListsSheetElem::fields(engine::Fields& f) {
    ElementBase::fields(f);
    f("title_", title_);
}

void ListsSheetElem::reset(Sub::UI::FastScrollHolder::HolderBase& parent,
                           const Sub::UI::FastScrollHolder::Entry& info) {
    ElementBase::reset(parent, info);
    title_->setText(Info()->title);
}

void ListsPager::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("sheet_", sheet_);
}

void ListsPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("list_", list_);
    f("pager_", pager_);
}

void ListsPage::started() {
    // A tap only stores the title; eachUpdate brings it to the report.
    list_->setupCore({.elementPrefab = list_->row_,
                      .onShortTapped = [this](const std::shared_ptr<PiecesInfo>& row) { tapped_ = row->title; }});
    // Runs from 10001 to 20000, so each title has five digits.
    for (int i = 10'001; i <= 20'000; ++i) list_->pushBack(std::make_shared<PiecesInfo>(std::to_string(i)));
    pager_->setupCore(nullptr, pager_->sheet_);
    for (const char* name : {"一枚目", "二枚目", "三枚目", "四枚目"})
        pager_->pushBack(std::make_shared<ListsSheet>(name));
}

void ListsPage::eachUpdate() {
    // The page index counts from zero, so the first sheet reads as 1.
    report_->setText("行 " + tapped_ + " / 頁 " + std::to_string(pager_->CurrentPageIndex() + 1));
}

}
