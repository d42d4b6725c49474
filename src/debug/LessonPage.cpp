/*
 * Fills a list with twenty rows and ties the buttons to the tutorial guide and the tips window.
 * started() builds the rows and handlers; a press then starts an arrow, a hint or a window, and
 * its end comes back through a subscription bound to the page or through a callback. These results
 * go to tell(), which keeps the last three lines in the report.
 */
#include "debug/LessonPage.h"
#include "app/Game.h"
#include "screens/tutorial/TipsWin.h"
#include "screens/tutorial/TutorialMask.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/text/UITextEx.h"

namespace Debug {

COMPONENT(LessonPage)
COMPONENT(LessonRow)
COMPONENT(LessonList)
COMPONENT(LessonWindow)

using engine::Unit;
using Guide = Common::TutorialMask::Root;

void LessonRow::fields(engine::Fields& f) {
    Elem::fields(f);
    f("button_", button_);
}

void LessonRow::reset(Sub::UI::FastScrollHolder::HolderBase& parent,
                      const Common::PageLayout::BaseHolders::Entry& info) {
    Elem::reset(parent, info);
    object()->setName(Info()->title);
    button_->setLabel(Info()->title);
    // If reset runs again on the same row, the handler of the former entry must go first, or one
    // press would run both.
    button_->onClick.removeAll();
    button_->onClick.add(Info()->onPressed);
}

void LessonList::fields(engine::Fields& f) {
    ScrollHolderSingle::fields(f);
    f("row_", row_);
}

void LessonPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("list_", list_);
    f("windowPrefab_", windowPrefab_);
    f("arrow_", arrow_);
    f("blocked_", blocked_);
    f("window_", window_);
    f("hint_", hint_);
    f("chain_", chain_);
    f("closed_", closed_);
    f("tips_", tips_);
}

void LessonPage::tell(const std::string& what) {
    lines_.push_back(what);
    // A fourth line pushes out the oldest, so the report shows at most three, oldest first.
    if (lines_.size() > 3) lines_.erase(lines_.begin());
    std::string all;
    for (const std::string& line : lines_) all += line + "\n";
    report_->setText(all);
}

void LessonPage::pointAtRow(bool isBlocking) {
    // Element 4 is the fifth row, "行 5", so the list must hold at least five entries. The row may
    // have no object at the moment, which the null check below turns into a message.
    auto* row = static_cast<LessonRow*>(list_->getElemObj(list_->Elements()[4]));
    if (!row) return tell("the row can't be seen");
    Guide::Instance()
        ->showArrow(row->Button(), "SAMPLE_ROW", false, isBlocking ? Guide::Mode::Block : Guide::Mode::OnlyArrow)
        .bindTo(*this)
        .subscribe([this](Unit) { tell("arrow over"); });
}

void LessonPage::pointInWindow() {
    using Sub::UI::SimpleWindow::SimpleWindow;
    SimpleWindow::create<LessonWindow>(
        rectTransform(), engine::Stream<engine::Ref<LessonWindow>>::value(windowPrefab_),
        {.size = engine::Vector2(620, 460),
         .backButtonCallback = SimpleWindow::closing([this] { tell("window back"); })},
        [this](LessonWindow* window) {
            window->Button()->onClick.add([this, window] {
                tell("pressed in the window");
                window->close();
            });
            // The arrow comes only after the wait. The button is held as a Ref and not as a bare
            // pointer, because the window may be closed before then.
            Guide::Instance()
                ->blockWaitSt(1)({})
                .flatMap([button = engine::Ref<UI::UIFlipButton>(window->Button())](Unit) {
                    return Guide::Instance()->showArrow(button.get(), "SAMPLE_WINDOW", true, Guide::Mode::Block);
                })
                .bindTo(*this)
                .subscribe([this](Unit) { tell("window arrow over"); });
        });
}

void LessonPage::started() {
    list_->setup();
    for (int i = 1; i <= 20; ++i) {
        auto entry = std::make_shared<LessonEntry>();
        entry->title = "行 " + std::to_string(i);
        entry->onPressed = [this, title = entry->title] { tell("pressed " + title); };
        list_->pushBack(entry);
    }
    // Makes a subscriber that reports a fixed text. The handlers below copy this lambda with [=],
    // as they run after started() has returned and its locals are gone.
    const auto over = [this](const char* what) { return [=, this](Unit) { tell(what); }; };
    arrow_->onClick.add([this] { pointAtRow(false); });
    blocked_->onClick.add([this] { pointAtRow(true); });
    window_->onClick.add([this] { pointInWindow(); });
    hint_->onClick.add([=, this] {
        Guide::Instance()
            ->showHitokoe_OLD("cbase_005_01", Guide::Texts{"SAMPLE_HINT_1", "SAMPLE_HINT_2"})
            .bindTo(*this)
            .subscribe(over("hint over"));
    });
    chain_->onClick.add(
        [=, this] { Guide::Instance()->showHitokoe("sample_1").bindTo(*this).subscribe(over("chain over")); });
    closed_->setInteractable(false);
    Guide::Instance()->setDisblBtnHitokoe(closed_, "icon_mio", "TUTO_MSG_SAMPLE_CLOSED");
    tips_->onClick.add([=, this] {
        Common::TutorialTipsWin::Handler::tryOpen("tutorial_tips_sample", [this] { tell("tips over"); });
    });
    tell("lessons ready");
}

}
