/*
 * Lists the effects of buffs as scrolling rows, in a panel section and in a window of its own.
 * Both hand a BuffData to a BuffList, which makes a line of each effect for a BuffRow to draw. The
 * section keeps the buffs it was last given, and its button opens the window with them.
 */
#include "screens/frontier/BuffWin.h"
#include "base/Format.h"
#include "engine/RectTransform.h"
#include "screens/frontier/Shared.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

COMPONENT(BuffRow)
COMPONENT(BuffList)
COMPONENT(BuffSection)
COMPONENT(BuffWin)

using Common::PageLayout::BaseHolders::HoldingModeType, Common::PageLayout::BaseHolders::SlidableDirectionType;
using Sub::UI::SimpleWindow::SimpleWindow;

void BuffRow::fields(engine::Fields& f) {
    Elem::fields(f);
    f("text_", text_);
    f("reach_", reach_);
}

void BuffRow::reset(Sub::UI::FastScrollHolder::HolderBase& parent,
                    const Common::PageLayout::BaseHolders::Entry& entry) {
    Elem::reset(parent, entry);
    text_->setText(Info()->name);
    // The text is emptied rather than left alone, so that a row filled anew doesn't keep an
    // earlier reach.
    reach_->setText(Info()->reach > 0
                        ? base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FRONTIER_BUFF_REACH"), Info()->reach)
                        : "");
}

float BuffList::rowHeight() const { return row_->rectTransform()->size().y; }

void BuffList::show(const BuffData& buffs, bool tellsReach) {
    // The list is set up at the first show; later calls only exchange the lines.
    if (!std::exchange(isSetUp_, true))
        setupCore({.elementPrefab = row_,
                   .holdingMode = HoldingModeType::NoChange,
                   .slidableDirection = SlidableDirectionType::BothUpDown});
    removeAll();
    // Effects that were added up have a reach of 0, so their rows tell none even with tellsReach.
    for (const auto& effect : buffs.effects())
        pushBack(std::make_shared<BuffLine>(effect.name(), tellsReach ? effect.reach : 0));
    resetViewPos(0);
}

void BuffSection::fields(engine::Fields& f) {
    f("list_", list_);
    f("detailBtn_", detailBtn_);
    f("defaultHeight_", defaultHeight_);
    f("minHeight_", minHeight_);
    f("maxHeight_", maxHeight_);
}

void BuffSection::started() {
    // buffs_ is read at the tap, so the window shows what the latest show() was given.
    detailBtn_->onClick.add([this] { BuffWin::create(buffs_); });
}

bool BuffSection::show(const std::shared_ptr<const BuffData>& buffs, bool tellsReach) {
    buffs_ = buffs;
    const size_t count = buffs->effects().size();
    // The height and the rows stay as they were, so the caller has to act on the result.
    if (count == 0) return false;
    // With the default heights and rows of 20, one row gives 60, two give 80, and five would need
    // 140 but get 100; the list scrolls the rest.
    rectTransform()->setHeight(std::clamp(float(count) * list_->rowHeight() + defaultHeight_, minHeight_, maxHeight_));
    list_->show(*buffs, tellsReach);
    return true;
}

void BuffWin::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("closeBtn_", closeBtn_);
}

void BuffWin::create(std::shared_ptr<const BuffData> buffs) {
    SimpleWindow::create<BuffWin>(FramePageController::WindowRoot(), "BuffDetailWindow",
                                  {.size = engine::Vector2(640, 540),
                                   .backButtonCallback = SimpleWindow::closing(),
                                   .showCloseButton = false,
                                   .showBodyFrame = false},
                                  [buffs = std::move(buffs)](BuffWin* window) {
                                      // The callback shares ownership of the buffs, so they are
                                      // alive whenever it runs. The lines copy what they need.
                                      window->holder_->show(*buffs, false);
                                      window->closeBtn_->onClick.add([window] { window->close(nullptr, false); });
                                  });
}

}
