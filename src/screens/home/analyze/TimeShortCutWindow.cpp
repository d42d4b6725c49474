#include "screens/home/analyze/TimeShortCutWindow.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Pages::Frame::HomeTop::AnalyzeWin::TimeShortCutWindow {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
using Timer::ServerClock;

void Body::fields(engine::Fields& f) {
    f("remain_", remain_);
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("ticketBtn_", ticketBtn_);
    f("ticketIcon_", ticketIcon_);
}

void Body::create(Times remainBulk, int64_t ticketAmount, Answer answer) {
    SimpleWindow::create<Body>(FramePageController::WindowRoot(), "AnalyzeTimeShortCutWin",
                               {.size = engine::Vector2(678, 466),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(remainBulk, ticketAmount, answer); });
}

void Body::setup(Times remainBulk, int64_t ticketAmount, const Answer& answer) {
    remainBulk_ = std::move(remainBulk);
    ticketAmount_ = ticketAmount;
    ticketIcon_->reset(StrId::cnv("ticket_010_01"));
    closeBtn_->onClick.add([this] { close(); });
    submitBtn_->onClick.add([this, answer] { payWithGems(answer); });
    ticketBtn_->onClick.add([this, answer] {
        const int cost = calcTicketCost();
        close();
        answer(cost, false);
    });
}

// --- prices

static int64_t minutesUntil(int64_t time, int64_t now) { return time > now ? (time - now + 59) / 60 : 0; }

int Body::cost(const Times& remainBulk, int64_t now, int minutesPerUnit) {
    int64_t total = 0;
    for (const int64_t time : remainBulk)
        if (minutesPerUnit > 0) total += (minutesUntil(time, now) + minutesPerUnit - 1) / minutesPerUnit;
    return int(total);
}

int Body::totalMinutes(const Times& remainBulk, int64_t now) {
    int64_t total = 0;
    for (const int64_t time : remainBulk) total += minutesUntil(time, now);
    return int(total);
}

int Body::calcGemCost() const {
    return cost(remainBulk_, ServerClock::CurrentUTS(),
                Singleton<DefinesTableAccessor>::Instance()->analyzeMinutePerPrice);
}
int Body::calcTicketCost() const {
    return cost(remainBulk_, ServerClock::CurrentUTS(),
                Singleton<DefinesTableAccessor>::Instance()->analyzeMinutePerTicket);
}

void Body::eachUpdate() {
    if (!Parent()) return;
    const int gems = calcGemCost(), tickets = calcTicketCost();
    const int64_t owned = UserStatus::Instance()->resource.Gem();
    const auto colour = [](bool isShort) { return isShort ? "#e24856" : "#eef4ff"; }; // what she can pay isn't red
    remain_->setText(base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_TIME_SHORTCUT"),
                                  totalMinutes(remainBulk_, ServerClock::CurrentUTS()), gems, colour(gems > owned),
                                  tickets, colour(tickets > ticketAmount_), owned, ticketAmount_));
    const bool isOver = gems <= 0 && tickets <= 0;
    const auto defines = Singleton<DefinesTableAccessor>::Instance();
    if (isOver || tickets > ticketAmount_ || defines->analyzeMinutePerTicket <= 0) ticketBtn_->setInteractable(false);
    if (isOver || defines->analyzeMinutePerPrice <= 0) submitBtn_->setInteractable(false);
}

void Body::payWithGems(const Answer& answer) {
    const int price = calcGemCost();
    const int64_t owned = UserStatus::Instance()->resource.Gem();
    if (owned < price) return answer(price, true); // which says that they are short
    SimpleDialog::onYes(*this,
                        {.text = base::format(Configs::getMessageStr("P_RECYCLE_MSG_ANALYZE_TIME_SHORTCUT_CONFIRM"),
                                              price, owned, owned - price),
                         .parent = Parent()->transform()->parent()->object()->rect(),
                         .isFinal = true},
                        [this, price, answer] {
                            close();
                            answer(price, true);
                        });
}

}
