/*
 * Lists what finished lines of a bingo card bring, one row for each number of lines that has a
 * prize. Body opens the window and puts the rewards into the list, whose rows draw the icons, the
 * check marks and the mark for special prizes. RewardIcon stands apart from the list: it shows a
 * single prize and opens its details on a tap or a long hold. The list needs its card id before
 * rows are pushed, since each row looks it up while filling itself.
 */
#include "screens/home/bingo/RewardListWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/shop/CatalogDetail.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/missions/Bingo_CardTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::HomeTop::BingoWin::RewardListWin {

COMPONENT(Body)
COMPONENT(RewardIcon)

using base::Hash;
using Sub::UI::SimpleWindow::SimpleWindow;
using namespace Common::PageLayout::BaseHolders;

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

void Elem::fields(engine::Fields& f) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("descLbl_", descLbl_);
    f("achieveBgDone_", achieveBgDone_);
    f("icons_", icons_);
    f("checks_", checks_);
    f("lossLeader_", lossLeader_);
}

// The icons get their texture manager once, here, before the first reset loads anything into them.
void Elem::firstInitialize(SlidableDirectionType slidableDirection, TexManager* texMngr) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::firstInitialize(slidableDirection, texMngr);
    for (const auto& icon : icons_) icon->setup(texMngr);
}

// Fills a row. Icons without a prize are hidden, so a row showing two prizes after one with three
// has nothing left over.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Entry& entry) {
    Common::PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
    const ElemInfo& info = *Info();
    descLbl_->setText(base::format(Configs::getMessageStr("BINGO_MSG_REWARD_LINES"), info.line));
    for (size_t i = 0; i < icons_.size(); ++i) {
        const bool isThere = i < info.cId.size();
        icons_[i]->object()->setActive(isThere);
        // There may be fewer check marks than icons, so the index is tested by itself. A mark
        // needs both a prize and a finished line.
        if (i < checks_.size()) checks_[i]->object()->setActive(isThere && info.isDone);
        // A prize without an amount counts as one piece.
        if (isThere) icons_[i]->load(info.cId[i], i < info.amount.size() ? info.amount[i] : 1);
    }
    // The card id is kept by the list and not by the info. With a parent of another type, an empty
    // id is looked up instead.
    const auto* list = dynamic_cast<const ScrollHolder*>(&parent);
    const auto& cards = *Singleton<Bingo_CardTableAccessor>::Instance();
    const auto leaders = cards.getLossLeaders(list ? list->CardId : Hash());
    bool isLeader = false;
    // The table gives line numbers, not indices: with 3 and 8 in it, the rows for three and for
    // eight lines are marked.
    for (int i = 0; i < leaders.Count(); ++i) isLeader |= leaders[i] == info.line;
    lossLeader_->setActive(isLeader);
    achieveBgDone_->setActive(info.isDone);
}

void ScrollHolder::setup(TexManager* texMngr, Hash cardId, int row) {
    setupCore({.texMngr = texMngr, .elementPrefab = row_, .holdingMode = HoldingModeType::NoChange});
    BingoRow = row;
    // Read by the rows in their reset, so it has to be set before the first one is pushed.
    CardId = cardId;
}

}

// --- a prize by itself

void RewardIcon::fields(engine::Fields& f) {
    f("image_", image_);
    f("emptyMark_", emptyMark_);
    f("insideChecker_", insideChecker_);
    f("btn_", btn_);
}

// Shows a prize. The manager and the id are kept because the detail window needs them later, on a
// tap.
void RewardIcon::setup(TexMngr* texMngr, Hash id, int64_t amount, bool isDone) {
    texManager_ = texMngr;
    id_ = id;
    image_->setup(texMngr);
    image_->load(id, amount);
    // There may be no picture inside the image yet, and then there is nothing to mark. A prize
    // already won is drawn as selected and no longer valid.
    if (!image_->Body) return;
    image_->Body->isValid = !isDone;
    image_->Body->isSelected = isDone;
}

// The form for a place without a prize: the mark for empty takes the place of the picture and the
// button.
void RewardIcon::setup() {
    btn_->object()->setActive(false);
    image_->object()->setActive(false);
    emptyMark_->setActive(true);
}

void RewardIcon::eachUpdate() {
    // Fed every frame, also with false while the pointer is outside, so that the input can follow
    // a gesture from start to end. Without a checker the pointer counts as outside.
    fInput_.update(insideChecker_ && insideChecker_->IsPointerInside());
    const bool isTapped = fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap;
    // Two gestures open the details: a short tap, and a drag whose first hold was completed.
    // Anything else waits for the next frame.
    if (!isTapped && !(fInput_.IsLastDragged && fInput_.LastDraggedParam.isCompHoldFirst)) return;
    // Cleared before the window opens, so that the same gesture is not found again in the next
    // frame. The sound belongs to the tap alone.
    fInput_.reset();
    if (isTapped) ::Sound::Player::playSE("button_positive");
    showDetailWin();
}

void RewardIcon::showDetailWin() {
    // An icon that was never given a prize still has the empty id, and there is nothing to show
    // for it.
    if (id_ == Hash()) return;
    const int most = Singleton<Chara_BaseTableAccessor>::Instance()->getMaxLv(id_); // 0 for all but characters
    // A character is shown at its highest level. For other prizes the 0 is raised to 1: a highest
    // level of 80 stays 80, while 0 becomes 1.
    Common::CatalogDetail::show(Common::CatalogDetail::topOfWindows(), texManager_,
                                {.id = id_, .level = std::max(1, most)});
    btn_->object()->setActive(false); // no longer looks pressed
    btn_->object()->setActive(true);
}

// --- the window

void Body::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("closeButton_", closeButton_);
}

// The window may be ready later than this call returns, so the callback holds its own copy of the
// rewards, although they come in by reference.
void Body::create(TexMngr* texMngr, Hash cardId, const Rewards& rewards, int row, int doneLine) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "RewardListWinDow",
                               {.size = engine::Vector2(661, 700),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(texMngr, cardId, rewards, row, doneLine); });
}

void Body::setup(TexMngr* texMngr, Hash cardId, const Rewards& rewards, int row, int doneLine) {
    // Comes before the rows are pushed, as they read the card id from the list.
    holder_->setup(texMngr, cardId, row);
    // Line counts without a prize get no row. The others keep their order, so the list runs from
    // the fewest lines to the most.
    for (const LineReward& reward : rewards)
        if (!reward.catalogId.empty()) holder_->pushBack(std::make_shared<Holder::ElemInfo>(reward, doneLine));
    closeButton_->onClick.add([this] { close(nullptr, false); });
}

}
