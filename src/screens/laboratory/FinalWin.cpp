/*
 * Builds a confirmation window that shows the pieces as icons, spells out those of at least a
 * given rarity and hands itself to the caller's callback when submit is tapped. create passes the
 * options on to setup, which fills icons and names first because the window's height is measured
 * from them. Once the caller has called setBusy, submit, close and back do nothing, and isBusy_ is
 * not set back here.
 */
#include "screens/laboratory/FinalWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/CatalogIcon.h"
#include "tables/gear/Auto_Lock_ArmamentsTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::Laboratory::SubPages {

COMPONENT(FinalWin)

using Sub::UI::SimpleWindow::SimpleWindow;

void FinalWin::fields(engine::Fields& f) {
    f("window_", window_);
    f("iconRoot_", iconRoot_);
    f("icons_", icons_, GivingPage::SELECT_MAX);
    f("names_", names_);
    f("message_", message_);
    f("submitButton_", submitButton_);
    f("closeButton_", closeButton_);
    f("eventToggle_", eventToggle_);
    f("eventCheckMark_", eventCheckMark_);
    f("height_", height_);
}

void FinalWin::create(Options options) {
    // The back button belongs to the outer window, so it has to ask the body for isBusy_. Without
    // a FinalWin as body it simply closes.
    const auto goBack = [](SimpleWindow* window) {
        const auto* body = dynamic_cast<FinalWin*>(window->Body());
        if (!body || !body->isBusy_) window->close();
    };
    SimpleWindow::create<FinalWin>(FramePageController::WindowRoot(), "LaboratoryFinalWindow",
                                   {.size = engine::Vector2{661, 600},
                                    .backButtonCallback = goBack,
                                    .showCloseButton = false,
                                    .showBodyFrame = false},
                                   [options = std::move(options)](FinalWin* body) { body->setup(options); });
}

// Stable, so pieces of one rarity keep the order in which they came. Icons and names both go
// through it and so agree.
static void rarestFirst(std::vector<ElemPtr>& pieces) {
    std::ranges::stable_sort(pieces, std::greater(), [](const ElemPtr& piece) { return int(piece->rarity); });
}

// Takes a copy because it sorts. A group is closed when the next piece has another rarity or there
// is none: rarities 4, 4, 3, 2 with leastRarity 3 give one block for the two 4s and one for the 3,
// and the loop ends at the 2.
std::string FinalWin::namesOf(std::vector<ElemPtr> pieces, int leastRarity) {
    rarestFirst(pieces);
    std::string all, group;
    for (size_t i = 0; i < pieces.size() && pieces[i]->rarity >= leastRarity; i++) {
        group += pieces[i]->name + "\n";
        if (i + 1 < pieces.size() && pieces[i + 1]->rarity == pieces[i]->rarity) continue;
        const std::string rarity = Configs::getMessageStr("P_LAB_MSG_RARITY" + std::to_string(pieces[i]->rarity));
        all += base::format(Configs::getMessageStr("P_LAB_MSG_GEAR_FORMAT"), rarity, group);
        group.clear();
    }
    return all;
}

void FinalWin::showIcons(const Options& options) {
    constexpr size_t InRow = 5;
    const engine::Vector2 cell(112, 112);
    std::vector<ElemPtr> pieces = options.pieces;
    rarestFirst(pieces);
    // Pieces beyond the number of icon places get no icon, though namesOf still goes through them.
    const size_t shown = std::min(pieces.size(), icons_.size());
    for (size_t i = 0; i < icons_.size(); i++) {
        icons_[i]->object()->setActive(i < shown);
        if (i >= shown) continue;
        icons_[i]->setup(options.texManager);
        icons_[i]->load(pieces[i]->data.get());
    }
    // Rounds up: 7 pieces give (7 + 4) / 5 = 2 rows, 560 wide and 224 high; 3 pieces give 336 by
    // 112.
    const size_t rows = (shown + InRow - 1) / InRow;
    iconRoot_->setSizeDelta({cell.x * float(std::min(shown, InRow)), cell.y * float(rows)});
}

void FinalWin::setup(const Options& options) {
    showIcons(options);
    names_->setText(namesOf(options.pieces, options.leastRarity));
    message_->setText(options.message);
    // Needs the icon root's size and the names' text from above. Without names their height counts
    // as 0.
    window_->setHeight(height_ + iconRoot_->size().y + (names_->text().empty() ? 0 : names_->calcPreferredSize().y));
    const auto locked = Singleton<Auto_Lock_ArmamentsTableAccessor>::Instance();
    // One match is enough to ask for the tick; without the table no piece counts as one of an
    // event.
    const bool isEvent = std::ranges::any_of(
        options.pieces, [&](const ElemPtr& piece) { return locked && locked->containsKeyHash(piece->id); });
    eventToggle_->object()->setActive(isEvent);
    eventCheckMark_->setActive(false);
    submitButton_->setInteractable(!isEvent);
    // The tick keeps no state of its own: each tap flips the submit button, and the mark follows
    // that.
    eventToggle_->onClick.add([this] {
        submitButton_->setInteractable(!submitButton_->isInteractable());
        eventCheckMark_->setActive(submitButton_->isInteractable());
    });
    submitButton_->onClick.add([this, told = options.onSubmit] {
        if (!isBusy_) told(this);
    });
    closeButton_->onClick.add([this] {
        if (!isBusy_) close(nullptr, false);
    });
}

}
