/*
 * Sells extra room for armaments in whole steps, paid for with gems. setup() works out how many
 * steps are still possible, the two count buttons move step_ within that range, and eachUpdate()
 * derives the shown numbers and the state of the submit button from it. Submitting goes through
 * ask() for a confirmation and then extend() for the request; the user's gems and capacity change
 * only when the answer is there.
 */
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Armament.h"
#include "net/webapi/records/Armament.h"
#include "screens/laboratory/MainPage.h"
#include "screens/shop/GemShopWin.h"
#include "tables/gear/List_CapacityTableAccessor.h"
#include "ui/controls/CountUpButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Pages::Frame::ArmamentTop::SubPages::ArmamentList::OverCapacity {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleDialog;
using Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("desc_", desc_);
    f("possible_", possible_);
    f("capaUBtn_", capaUBtn_);
    f("capaDBtn_", capaDBtn_);
    f("capaNum_", capaNum_);
    f("needNum_", needNum_);
    f("haveNum_", haveNum_);
    f("addGemBtn_", addGemBtn_);
    f("cancelBtn_", cancelBtn_);
    f("submitBtn_", submitBtn_);
}

void Body::create(Callback callback) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "OverCapacityWindow",
                               {.size = engine::Vector2{678, 650},
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(callback); });
}

// Counts whole steps only: from 930 to a limit of 1000 with steps of 20, 70 / 20 gives 3, and the
// last 10 stay unused. An amount already over the limit gives 0, and so does a step size of 0,
// which would otherwise be a division by zero.
int Body::stepsTo(int64_t limit, int64_t now, int stepSize) {
    return stepSize > 0 ? int(std::max<int64_t>(0, (limit - now) / stepSize)) : 0;
}

void Body::setup(const Callback& callback) {
    const auto status = UserStatus::Instance();
    const auto table = Singleton<List_CapacityTableAccessor>::Instance();
    const base::Hash row = base::hashName("armament_list");
    // Two ceilings apply, one from the table and one from the user's status; the lower one counts.
    const int64_t limit = std::min(int64_t(table->getMax(row)), status->MaxTotalArmamentLimit());
    stepSize_ = int(table->getExtensionSize(row));
    price_ = int(table->getPrice(row));
    maxStep_ = stepsTo(limit, status->MaxTotalArmamentAmount(), stepSize_);
    // Starts at one step so that the window opens with something to buy, or at 0 where no step is
    // left.
    step_ = std::min(1, maxStep_);
    desc_->setText(base::format(Configs::getMessageStr("P_ARMATOP_MSG_CAPACITY_GAIN_DESC"),
                                Configs::getMessageStr("SYSTEM_MSG_GEM_NAME"), stepSize_, price_));
    possible_->setText(base::format(Configs::getMessageStr("P_ARMATOP_MSG_CAPACITY_LIMIT"), limit));
    // The handlers only move step_, and the updateIntera conditions keep it between 0 and
    // maxStep_. eachUpdate() brings the numbers up to date.
    capaDBtn_->onProcess = [this] { step_--; };
    capaDBtn_->updateIntera = [this] { return step_ > 0; };
    capaUBtn_->onProcess = [this] { step_++; };
    capaUBtn_->updateIntera = [this] { return step_ < maxStep_; };
    refreshGems();
    // Gems may be bought while this window is open, so the amount shown is read again afterwards,
    // if the window still exists.
    addGemBtn_->onClick.add([self = engine::Ref<Body>(this)] {
        Common::GemShopWin::Body::create(Game::TexManager(), [self] {
            if (self) self->refreshGems();
        });
    });
    cancelBtn_->onClick.add([this] { close(); });
    submitBtn_->onClick.add([this, callback] { ask(callback); });
}

void Body::refreshGems() { haveNum_->setValue(double(UserStatus::Instance()->resource.Gem())); }

void Body::eachUpdate() {
    capaNum_->setValue(step_ * stepSize_);
    needNum_->setValue(step_ * price_);
    // Both conditions are tested anew at each update, so the button comes on by itself after gems
    // are bought. Three steps at a price of 50 need 150 gems.
    submitBtn_->setInteractable(step_ > 0 && UserStatus::Instance()->resource.Gem() >= int64_t(step_) * price_);
}

void Body::ask(const Callback& callback) {
    if (step_ == 0) return;
    // Read when the question is asked, so the text can name the gain, the room before and after,
    // and the price.
    const int64_t before = UserStatus::Instance()->MaxTotalArmamentAmount();
    SimpleDialog::onYes(*this,
                        {.text = base::format(Configs::getMessageStr("P_ARMATOP_MSG_CAPACITY_CONFIRM_DESC"),
                                              step_ * stepSize_, before, before + step_ * stepSize_, step_ * price_,
                                              Configs::getMessageStr("SYSTEM_MSG_GEM_NAME")),
                         .title = Configs::getMessageStr("P_ARMATOP_MSG_CAPACITY_CONFIRM_TITLE"),
                         .isFinal = true},
                        [this, callback] { extend(callback); });
}

void Body::extend(const Callback& callback) {
    // Fixed before the request goes out: the answer must be applied with the count that was sent,
    // whatever step_ is by then.
    const int steps = step_, gain = step_ * stepSize_;
    const auto waiting = Common::showLoading(Common::LoadingEffect::Type::Clear);
    const engine::Ref<Body> self(this);
    WebApi::Caller::api_armament_extend_capacity(
        {{"count", steps}}, [=](const WebApi::Decoder::Api::Armament::ExtendCapacity& answer) {
            waiting->end();
            const auto status = UserStatus::Instance();
            // Read again when the answer arrives, not taken from the time of the question, so the
            // gain is added to the amount valid now. With 200 and a gain of 20 it becomes 220.
            const int64_t before = status->MaxTotalArmamentAmount();
            // The gems come from the answer, while the new capacity is worked out here from the
            // gain.
            status->resource.update(answer.Result().After().Resource(), {});
            status->setMaxTotalArmorAmount(before + gain);
            // Called as soon as the user's status is up to date and before the message, so the
            // caller can redraw behind it. The window itself closes only after the message.
            if (callback) callback(steps);
            SimpleDialog::tell(
                {base::format(Configs::getMessageStr("P_ARMATOP_MSG_CAPACITY_DONE_DESC"), before, before + gain),
                 Configs::getMessageStr("P_ARMATOP_MSG_CAPACITY_DONE_TITLE")},
                [self] {
                    if (self) self->close();
                });
        });
}

}
