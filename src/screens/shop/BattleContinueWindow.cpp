/*
 * Offers to go on with a battle for gems and reports the outcome through one callback: true after
 * a paid continue, false after leaving. setup() wires the buttons, refresh() picks one of three
 * layouts from balance and price, and toBuy() and toContinue() lead to the gem shop or to the
 * payment request. Both of these paths start under the lock isClicked_, which act() sets and which
 * they release when the window is to be used again.
 */
#include "screens/shop/BattleContinueWindow.h"
#include "app/Configs.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/StageCalls.h"
#include "battle/hud/BattleUICtrl.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/shop/GemShopWin.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Common::BattleWindow {

COMPONENT(BattleContinueWindow)

using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

int64_t BattleContinueWindow::TotalGem() { return UserStatus::Instance()->resource.Gem(); }

int64_t BattleContinueWindow::CostGem() {
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    return Battle::Instance()->IsOnlineMode() ? defines->battleContinueCostMulti : defines->battleContinueCostSingle;
}

void BattleContinueWindow::fields(engine::Fields& f) {
    f("cancelBtn_", cancelBtn_);
    f("decideBtn_", decideBtn_);
    f("okBtn_", okBtn_);
    f("cancelBuyBtn_", cancelBuyBtn_);
    f("buyBtn_", buyBtn_);
    f("totalAmount_", totalAmount_);
    f("costAmount_", costAmount_);
    f("detail_", detail_);
    f("enoughRoot_", enoughRoot_);
    f("notEnoughRoot_", notEnoughRoot_);
    f("notEnoughBuyGemRoot_", notEnoughBuyGemRoot_);
    f("notEnoughtColor_", notEnoughtColor_);
}

void BattleContinueWindow::create(engine::RectTransform* parent, CloseCallback closeCallback) {
    SimpleWindow::create<BattleContinueWindow>(
        parent, "BattleContinueWindow",
        {.size = engine::Vector2{694, 578}, .showCloseButton = false, .showBodyFrame = false},
        [closeCallback](BattleContinueWindow* body) { body->setup(closeCallback); });
}

void BattleContinueWindow::setup(const CloseCallback& closeCallback) {
    // Taken before the first refresh(), which may paint the amount in notEnoughtColor_; later the
    // warning colour would be kept as the normal one.
    origColor_ = totalAmount_->colour();
    const auto leave = [this, closeCallback] { close([closeCallback] { closeCallback(false); }); };
    cancelBtn_->onClick.add(leave);
    act(okBtn_, leave);
    act(cancelBuyBtn_, leave);
    act(decideBtn_, [this, closeCallback] { toContinue(closeCallback); });
    act(buyBtn_, [this] { toBuy(); });
    refresh();
}

// The exchange returns the old flag, so the first tap runs its action and further taps on buttons
// bound here are dropped until toBuy() or toContinue() clears the flag.
void BattleContinueWindow::act(const engine::Ref<::UI::UIButtonEx>& button, std::function<void()> action) {
    button->onClick.add([this, action = std::move(action)] {
        if (!std::exchange(isClicked_, true)) action();
    });
}

void BattleContinueWindow::refresh() {
    const int64_t total = TotalGem(), cost = CostGem();
    // Having exactly the price is enough: 50 gems at a cost of 50 show enoughRoot_. With 30 gems
    // the option decides between the root that sells gems and the one that doesn't, so one of the
    // three roots is active at a time.
    const bool isEnough = total >= cost;
    const bool maybeBuy = Singleton<Config::OptionParameters>::Instance()->IsBattleEnableBuyGemAtContinue;
    totalAmount_->setText(std::to_string(total));
    totalAmount_->setColour(isEnough ? origColor_ : notEnoughtColor_);
    costAmount_->setText(std::to_string(cost));
    detail_->setText(
        Configs::getMessageStr(isEnough ? "BATTLE_MSG_CONT_WIN_NOTE_SINGLE" : "BATTLE_MSG_CONT_WIN_NOTE_SINGLE_DIS"));
    enoughRoot_->setActive(isEnough);
    notEnoughBuyGemRoot_->setActive(!isEnough && maybeBuy);
    notEnoughRoot_->setActive(!isEnough && !maybeBuy);
}

void BattleContinueWindow::toBuy() {
    const engine::Ref<BattleContinueWindow> self(this);
    const auto update = [self] {
        // The shop holds this callback and may outlast the window, so the reference is tested
        // before use.
        if (self) self->refresh();
    };
    GemShopWin::Body::create(Battle::Instance()->TexClusterManager(), update,
                             BattleUI::BattleUICtrl::Instance()->getImportantMessageRoot(),
                             [self, update](SimpleWindow*) {
                                 // The lock holds while the shop is open. Without this release,
                                 // the buttons bound through act() would stay dead after coming
                                 // back.
                                 if (self) self->isClicked_ = false;
                                 update();
                             });
}

void BattleContinueWindow::toContinue(const CloseCallback& closeCallback) {
    const auto goOn = [closeCallback] { closeCallback(true); };
    // From the tap on nobody can turn back, also while the request still waits for others.
    StageCalls::proceed(*Battle::Instance()->Setting(), UserStatus::Instance()->btlResult)
        .subscribe(connecting([self = engine::Ref<BattleContinueWindow>(this), goOn](bool isPaid) {
            if (!self) return;
            // The lock stays set here, so no second payment can start from the decide button while
            // the window closes.
            if (isPaid) return self->close(goOn);
            self->isClicked_ = false;
            // The balance is read again after a failure, so the layout fits what the player has
            // now.
            self->refresh();
            SimpleDialog::tell(
                {Configs::getMessageStr("SYSTEM_MSG_COMMON_ERROR"), "", self->Parent()->rectTransform()});
        }));
}

}
