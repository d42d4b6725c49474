/*
 * Shows the points of a festa and how far the next reward is, and collects that reward as soon as
 * it is due. refreshPtAndRwdView fills the view from the page's shared data and, when nothing is
 * left to wait for, starts receive. That routine writes the server's answer back into the same
 * data, shows what was won, and refreshes again if the next threshold has changed, so several
 * rewards can follow one another.
 */
#include "screens/festa/PointsBody.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/StrId.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "net/webapi/caller/Festa.h"
#include "screens/festa/RewardPop.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies::Normal {

COMPONENT(Root)

using engine::Stream, engine::Unit;

void Root::fields(engine::Fields& f) {
    Base::fields(f);
    f("totalPtLbl_", totalPtLbl_);
    f("nextPtLbl_", nextPtLbl_);
    f("nextPtRoot_", nextPtRoot_);
    f("nextDtLbl_", nextDtLbl_);
    f("nextDtRoot_", nextDtRoot_);
    f("rwdPop_", rwdPop_);
    f("gachaBtn_", gachaBtn_);
}

Stream<Unit> Root::setup(const Place& place) {
    const Stream<Unit> ready = Base::setup(place);
    rwdPop_->setup(place.texManager);
    for (size_t i = 0; i < gachaBtn_.size(); ++i) {
        // Buttons and ids pair up by index. With three buttons and two ids the third button is
        // hidden; ids beyond the last button get none.
        const bool isThere = i < data().gachaIds.size();
        gachaBtn_[i]->object()->setActive(isThere);
        if (isThere)
            gachaBtn_[i]->onClick.add([id = data().gachaIds[i]] {
                FramePageController::transGachaPage(id, false, GachaTop::FirstPageBackType::FestaTop);
            });
    }
    return ready;
}

void Root::refreshPtAndRwdView() {
    const auto next = data().userFesData.NextReward();
    const int64_t points = data().userFesData.Point();
    // A threshold of -1 counts as no next reward, just as a missing one does.
    const bool hasNext = data().IsOpen() && next && next.Point() != -1;
    totalPtLbl_->setValue(double(points));
    rwdPop_->object()->setActive(hasNext);
    // Two empty values blank the number and leave the points part showing instead of the date.
    if (!hasNext) return refreshPtDt({}, {});

    // Points may exceed the threshold: 1350 of 1200 gives 0, not -150.
    const int64_t remaining = std::max<int64_t>(0, next.Point() - points);
    refreshPtDt(remaining, next.ReleaseAt());
    rwdPop_->refresh(next);
    // Both conditions must hold before the request goes out: enough points, and a release time
    // that has come. A missing release time counts as 0, which is long past.
    if (remaining > 0 || next.ReleaseAt().value_or(0) > Timer::ServerClock::CurrentUTS()) return;
    Stream<Unit>::fromRoutine(
        [self = engine::Ref<Root>(this)](engine::Observer<Unit>, engine::CancelFlag) { return receive(self); })
        .bindTo(*this)
        .subscribe();
}

void Root::refreshPtDt(std::optional<int64_t> nextPt, std::optional<int64_t> nextDate) {
    std::string date;
    // Only a date still to come is shown, and it then takes the place of the missing points. Once
    // it has passed, the text stays empty and the points part returns.
    if (nextDate && Timer::ServerClock::CurrentUTS() < *nextDate) {
        const base::DateTime at = Timer::Statics::uts2JPTime(*nextDate);
        date = base::format(Configs::getMessageStr("P_QUESTTOP_MSG_FESTOP_NEXT_REWARD_AT"), at.month(), at.day(),
                            at.hour(), at.minute());
    }
    nextPtLbl_->setValue(nextPt ? std::optional<double>(*nextPt) : std::nullopt);
    nextDtLbl_->setText(date);
    nextPtRoot_->setActive(date.empty());
    nextDtRoot_->setActive(!date.empty());
}

engine::Routine Root::receive(engine::Ref<Root> self) {
    // This shared pointer keeps the data alive across the waits below, while the body may go
    // during any of them. Hence self is tested again after each wait.
    const DataPtr data = self->page().data();
    // Taken before the answer replaces userFesData, to tell later whether the festa has moved on.
    const int64_t before = data->userFesData.NextReward().Point();
    const auto connecting = Common::showLoading(Common::LoadingEffect::Type::Connecting);
    const auto answer = co_await WebApi::Caller::api_festa_receive_rewards({{"festa_id", data->id()}});
    connecting->end();
    const auto received = answer.Result();
    // Stored without testing self: the rewards are already granted, and the data serves the page
    // when it is opened again.
    data->fesData = received.Festa();
    data->userFesData = received.UserFesta();
    data->fesScenarios = received.FestaScenarios();
    data->unreadSenaCnt = int(received.UnreadCount());
    UserStatus::Instance()->updateUserParams(received.Inventory(), received.Resource(), {});

    for (const auto reward : received.RewardArray())
        if (self) co_await showRewards(reward.Rewards());
    if (self) co_await showGachaPoints();
    if (self) co_await self->offerEpisode(StrId::cnv(received.NewUnreadScenarioId()));
    // An answer that brings nothing new would lead to the same request for ever.
    if (!self) co_return;
    // With 500 before and 1000 now, the refresh may find 1000 reached as well and send the next
    // request.
    if (data->userFesData.NextReward().Point() != before) self->refreshPtAndRwdView();
    self->page().tellScenario(Main::EventId::GetReward);
}

}
