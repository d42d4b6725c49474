/*
 * Declares a page with a long list and a horizontal pager, together with the sheet data and the
 * element that shows a sheet's title. The list type is borrowed from PiecesPage.h, while the pager
 * belongs to this page.
 */
#pragma once
#include "debug/PiecesPage.h"
#include "ui/lists/PagingScrollHolder.h"

namespace Debug {

struct ListsSheet : Sub::UI::PagingScrollHolder::ElementInfoBase {
    explicit ListsSheet(std::string title) : title(std::move(title)) {}
    std::string title;
    std::string SpriteName() const override { return ""; }
};

class ListsSheetElem : public Sub::UI::PagingScrollHolder::ElementBase<ListsSheet> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& info) override;

private:
    engine::Ref<::UI::UITextEx> title_;
};

class ListsPager : public Sub::UI::PagingScrollHolder::HolderBase<ListsSheet> {
public:
    // Public because ListsPage::started passes it to setupCore as the prefab of the sheets.
    engine::Ref<ListsSheetElem> sheet_;
    ScrollDirectionType ScrollDirection() const override { return ScrollDirectionType::Horizontal; }
    void fields(engine::Fields& f) override;
};

// A very long list, and pages with their dots.
class ListsPage : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> report_;
    engine::Ref<PiecesList> list_;
    engine::Ref<ListsPager> pager_;
    // Title of the last tapped row; the dash shows until the first tap.
    std::string tapped_ = "-";
};

}
