/*
 * Shows the draw buttons of the current gacha with their prices, and reports taps to the callback
 * given to setup. Each update asks the manager for the current gacha; when it is another object,
 * the buttons are chosen and filled anew and the footer fades in again. Price colours are worked
 * out every frame, while which buttons are visible is decided only at such a change. Setup must
 * come before the first update, since it supplies the manager.
 */
#include "screens/gacha/view/GachaFooter.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Canvas.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

COMPONENT(GachaFooter)

using base::Hash;
using GachaInfo = GachaManager::GachaInfo;
using LotInfo = GachaManager::LotInfo;

void GachaFooter::Button::fields(engine::Fields& f) {
    f("body", body);
    f("amountLbl", amountLbl);
    f("resIcon", resIcon);
    f("root1Day", root1Day);
    f("rootNot1Day", rootNot1Day);
}

void GachaFooter::fields(engine::Fields& f) {
    f("gemPlayBtn1_", gemPlayBtn1_);
    f("gemPlayBtnBulk_", gemPlayBtnBulk_);
    f("tktPlayBtn1_", tktPlayBtn1_);
    f("tktPlayBtnBulk_", tktPlayBtnBulk_);
    f("tktBulkAmtLbl_", tktBulkAmtLbl_);
    f("promoTktPlayBtn_", promoTktPlayBtn_);
    f("promoTktExpireLbl_", promoTktExpireLbl_);
    f("rootCG_", rootCG_);
    f("fInTLen_", fInTLen_);
    f("animRoot_", animRoot_);
    f("fInCrvP_", fInCrvP_);
    f("fInCrvA_", fInCrvA_);
    f("validCol_", validCol_);
    f("invalidCol_", invalidCol_);
    f("remainCntObj_", remainCntObj_, 0);
    f("emptyObj_", emptyObj_);
}

// Adds up the plain items and those that expire, so a caller needn't know in which list a ticket
// is kept.
int64_t GachaFooter::getItemAmount(Hash id) {
    const auto status = UserStatus::Instance();
    return status->itemList.getAmount(id) + status->expItemList.getAmount(id);
}

// --- a button

void GachaFooter::Button::show(bool visible) {
    if (body) body->object()->setActive(visible);
}

// The button must be shown before it is filled, and the two roots are switched before the icons
// are reset: an icon inactive in the hierarchy is skipped and would keep its old picture.
void GachaFooter::Button::fill(const LotInfo& lot, bool isGem, bool isDiscounted) {
    if (!body) return;
    if (root1Day) root1Day->setActive(isDiscounted);
    if (rootNot1Day) rootNot1Day->setActive(!isDiscounted);
    for (const auto& label : amountLbl) label->setText("x" + std::to_string(isGem ? lot.gemCost : lot.tktCost));
    for (const auto& icon : resIcon) {
        if (!icon->object()->isActiveInHierarchy()) continue;
        isGem ? icon->reset(Common::ResourceIcon::Handler::Mode::Gem) : icon->reset(lot.tktId);
    }
}

void GachaFooter::Button::setLblCol(engine::Colour colour) {
    if (!body || !body->object()->isActive()) return;
    for (const auto& label : amountLbl) label->setColour(colour);
}

// --- for one gacha

void GachaFooter::setup(std::shared_ptr<GachaManager> gachaMngr, OnPlayTapped onPlayTapped) {
    gachaMngr_ = std::move(gachaMngr);
    // A tap on a disabled button is reported just like one on an enabled button, so the receiver
    // has to decide what happens. Disabling a button here doesn't stop the callback.
    auto wire = [&](const Button& button, CostType type, bool isBulk) {
        if (!button.body) return;
        auto tap = [onPlayTapped, type, isBulk] { onPlayTapped(type, isBulk); };
        button.body->onClick.add(tap);
        button.body->OnClickDisabled.add(tap);
    };
    wire(gemPlayBtn1_, CostType::Gem, false);
    wire(gemPlayBtnBulk_, CostType::Gem, true);
    wire(tktPlayBtn1_, CostType::Ticket, false);
    wire(tktPlayBtnBulk_, CostType::Ticket, true);
    // The promotion ticket is always reported as a bulk draw.
    if (promoTktPlayBtn_) promoTktPlayBtn_->onClick.add([onPlayTapped] { onPlayTapped(CostType::PromoTicket, true); });
    if (auto gacha = gachaMngr_->CurGacha()) changeView(gacha);
    // Must follow changeView, which sets the counter to 0. With a length of 1 this gives 9999, far
    // past the end, so the footer is opaque and in place.
    animTCnt_ = 9999; // the first one is there at once
}

// Needs a gacha that isn't null. Tickets gained or spent later don't alter which buttons are
// visible until another gacha object becomes current.
void GachaFooter::changeView(std::shared_ptr<GachaInfo> gacha) {
    using Mode = GachaInfo::Mode;
    curGInfo_ = std::move(gacha);
    const GachaInfo& info = *curGInfo_;
    // The discounted first draw takes precedence for gems; tickets below use the ordinary single
    // lot.
    const auto& gemLot = info.sngl1stLI ? info.sngl1stLI : info.snglLI;
    // A gacha without a limit has no count at all, which doesn't equal 0 and so isn't empty.
    const bool isEmpty = info.remainCnt == 0;
    // While the player holds a promotion ticket, its button takes the place of both ordinary
    // ticket buttons.
    const bool withPromo =
        !isEmpty && info.promoTktId != Hash() && UserStatus::Instance()->expItemList.getAmount(info.promoTktId) > 0;
    // A cost of -1 means that this way of paying isn't offered; a cost of 0 still shows the
    // button.
    const bool withGem = !isEmpty && gemLot && gemLot->gemCost != -1,
               withGemBulk = !isEmpty && info.bulkLI && info.bulkLI->gemCost != -1;
    const bool withTicket = !isEmpty && !withPromo && info.snglLI && info.snglLI->tktCost != -1,
               withTicketBulk = !isEmpty && !withPromo && info.bulkLI && info.bulkLI->tktCost != -1;

    gemPlayBtn1_.show(withGem);
    gemPlayBtnBulk_.show(withGemBulk);
    tktPlayBtn1_.show(withTicket);
    tktPlayBtnBulk_.show(withTicketBulk);
    if (promoTktPlayBtn_) promoTktPlayBtn_->object()->setActive(withPromo);
    if (withGem) gemPlayBtn1_.fill(*gemLot, true, info.sngl1stLI.has_value());
    if (withGemBulk) gemPlayBtnBulk_.fill(*info.bulkLI, true, false);
    if (withTicket) tktPlayBtn1_.fill(*info.snglLI, false, false);
    if (withTicketBulk) {
        tktPlayBtnBulk_.fill(*info.bulkLI, false, false);
        const bool asMany = info.mode == Mode::Accessory || info.mode == Mode::Season; // as there are tickets
        // With fewer than two tickets the bulk button is hidden again, as it would offer no more
        // than the single one.
        if (asMany && getItemAmount(info.bulkLI->tktId) < 2)
            tktPlayBtnBulk_.show(false);
        else if (tktBulkAmtLbl_)
            tktBulkAmtLbl_->setValue(double(info.bulkLI->amt));
    }
    if (withPromo) showPromoTicket();
    if (emptyObj_) emptyObj_->setActive(isEmpty);
    // Lights the object for the exact number left: 1 lights index 0, 2 lights index 1. With no
    // limit, none left or more than there are objects, all stay off.
    for (size_t i = 0; i < remainCntObj_.size(); i++)
        remainCntObj_[i]->setActive(info.remainCnt && *info.remainCnt == int64_t(i) + 1);
    animTCnt_ = 0;
}

// Shows the earliest expiry among the stacks of this ticket. Called only when at least one is
// held, so the starting maximum gets replaced before it is converted to a date.
void GachaFooter::showPromoTicket() {
    int64_t first = std::numeric_limits<int64_t>::max();
    for (const auto& pieces : UserStatus::Instance()->expItemList)
        for (const auto& piece : pieces)
            if (piece.cid == curGInfo_->promoTktId) first = std::min(first, piece.expireAt);
    const base::DateTime end = Timer::Statics::uts2JPTime(first);
    if (promoTktExpireLbl_)
        promoTktExpireLbl_->setText(base::format(Configs::getMessageStr("P_GCH_MSG_TOP_CR_PLAY_BTN_PRM_DATE"),
                                                 end.year(), end.month(), end.day(), end.hour(), end.minute()));
}

// Leaves the promotion button as it is.
void GachaFooter::setIsIntaractable(bool interactable) {
    for (const Button* button : {&gemPlayBtn1_, &gemPlayBtnBulk_, &tktPlayBtn1_, &tktPlayBtnBulk_})
        if (button->body) button->body->setInteractable(interactable);
}

// --- each frame

void GachaFooter::colourPrices() {
    // Read afresh each frame, so the colours follow a purchase without a call. Hidden buttons
    // ignore the colour, so a cost of -1, which passes the comparison, has no effect.
    const int64_t gems = UserStatus::Instance()->resource.Gem();
    auto colour = [this](Button& button, bool canPay) { button.setLblCol(canPay ? validCol_ : invalidCol_); };
    if (const auto& lot = curGInfo_->snglLI) {
        colour(gemPlayBtn1_, gems >= lot->gemCost); // the full price, also at a discount
        colour(tktPlayBtn1_, getItemAmount(lot->tktId) >= lot->tktCost);
    }
    if (const auto& lot = curGInfo_->bulkLI) {
        colour(gemPlayBtnBulk_, gems >= lot->gemCost);
        colour(tktPlayBtnBulk_, getItemAmount(lot->tktId) >= lot->tktCost);
    }
}

void GachaFooter::update(float dt) {
    // Compares pointers, not contents. While the manager has no current gacha, the last view
    // stays.
    if (auto gacha = gachaMngr_->CurGacha(); gacha && gacha != curGInfo_) changeView(gacha);
    if (curGInfo_) colourPrices();
    // Share of the fade that has passed, this frame included: 0.25 seconds of a length of 1 read
    // the curves at 0.25. From 1 on, fixed end values replace the curves, so the footer rests
    // opaque at offset 0 whatever they end with.
    const float t = (animTCnt_ += dt) / fInTLen_;
    rootCG_->setAlpha(t < 1 ? fInCrvA_.evaluate(t) : 1);
    animRoot_->setAnchoredPosition({0, t < 1 ? fInCrvP_.evaluate(t) : 0});
}

}
