/*
 * Wires a set of widgets so that what they report ends up in one line of text. started() sets up
 * the plain widgets, then the two lists, then the hold and drag pieces, and last the tabs; from
 * there on it runs on callbacks, which call say(). Those callbacks hold this page's pointer, so
 * the page has to outlive their calls.
 */
#include "debug/PiecesPage.h"
#include "ui/GaugeBar.h"
#include "ui/controls/DragMove.h"
#include "ui/controls/HoldUnlockBtn.h"
#include "ui/controls/ItemNumSlider.h"
#include "ui/controls/SliderEx.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/TwoStateBtn.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/Attributes.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"

namespace Debug {

COMPONENT(PiecesPage)
COMPONENT(PiecesRow)
COMPONENT(PiecesList)
COMPONENT(PiecesGrid)

void PiecesPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("tabs_", tabs_);
    f("pages_", pages_);
    f("buttons_", buttons_);
    f("closed_", closed_);
    f("switch_", switch_);
    f("slider_", slider_);
    f("count_", count_);
    f("number_", number_);
    f("gauge_", gauge_);
    f("weapons_", weapons_);
    f("list_", list_);
    f("grid_", grid_);
    f("hold_", hold_);
    f("slots_", slots_);
}

void PiecesRow::fields(engine::Fields& f) {
    Elem::fields(f);
    f("title_", title_);
    f("note_", note_);
}

void PiecesRow::reset(Sub::UI::FastScrollHolder::HolderBase& parent,
                      const Common::PageLayout::BaseHolders::Entry& info) {
    // The base takes the entry first, and Info() is read after that. A row's template has to set
    // title_, but may leave note_ out.
    Elem::reset(parent, info);
    title_->setText(Info()->title);
    if (note_) note_->setText("長押しで詳細を表示");
}

void PiecesGrid::fields(engine::Fields& f) {
    PiecesHolder::fields(f);
    f("scrollbar_", scrollbar_);
}

void PiecesPage::say(const std::string& what) { report_->setText(what); }

void PiecesPage::started() {
    setupWidgets();
    setupLists();
    setupShapes();
    const auto show = [this](int page) {
        for (int i = 0; i < int(pages_.size()); ++i) pages_[size_t(i)]->setActive(i == page);
    };
    // show is a local, so the callback carries a copy of it along with this. The tab's index is
    // the page's index: a change from 0 to 2 shows pages_[2] and hides the rest.
    tabs_->onChanged = [=, this](int from, int to) {
        show(to);
        say("tab " + std::to_string(from) + " to " + std::to_string(to));
    };
    // Brings the pages to a known state before a tab is touched. "ready" comes last and so
    // replaces what a widget may have said during its setup.
    show(0);
    say("ready");
}

void PiecesPage::setupWidgets() {
    for (const auto& button : buttons_) button->onClick.add([=, this] { say("pressed " + button->name()); });
    closed_->setInteractable(false);
    closed_->OnClickDisabled.add([this] { say("closed"); });
    switch_->setup(true, [this](bool isOn) { say(isOn ? "on" : "off"); });
    slider_->onChanged.add([this](float value) { say("volume " + std::to_string(int(value))); });
    count_->setup(3, 0, 20, [this](int64_t value) { say("count " + std::to_string(value)); });
    number_->setValue(1234567);
    gauge_->setValue(0.7f);
    // at() throws when fewer than two are set, so both entries are required.
    weapons_.at(0)->setIcon(0, -1);
    weapons_.at(1)->setIcon(-1, 3);
}

void PiecesPage::setupLists() {
    const auto told = [this](const std::shared_ptr<PiecesInfo>& info) { say("tapped " + info->title); };
    list_->setupCore({.elementPrefab = list_->row_, .onShortTapped = told});
    for (int i = 1; i <= 30; ++i) list_->pushBack(std::make_shared<PiecesInfo>("装備 " + std::to_string(i)));
    // The grid starts at its upper limit of 4 lines and may go down to 2.
    grid_->setupCore({.elementPrefab = grid_->row_,
                      .defaultElementWidth = 156,
                      .defaultLineCount = 4,
                      .maxLineCount = 4,
                      .minLineCount = 2,
                      .onShortTapped = told});
    for (int i = 1; i <= 200; ++i) grid_->pushBack(std::make_shared<PiecesInfo>("素材" + std::to_string(i)));
}

void PiecesPage::setupShapes() {
    hold_->setup([this] { say("unlocked"); });
    slots_->setup(nullptr);
    slots_->DragBeginCallback = [this](Common::UI::DragMove::ElemBase* elem) { say("took " + elem->name()); };
    slots_->DragEndCallback = [this](Common::UI::DragMove::ElemBase* elem) { say("dropped " + elem->name()); };
}

}
