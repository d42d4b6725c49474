/*
 * Runs the mission window, with the day's missions in tab 0 and the achievements in tab 1. The
 * day's missions load before the body is set up, while the achievements are asked for in setup()
 * and arrive later. Taking everything is a chain of requests: the day's rewards first, then rounds
 * of achievements until no id is left or a round brings nothing. Each of these answers goes into
 * the user status first and then, if the window still exists, into the tabs.
 */
#include "screens/missions/MissionWin.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "net/webapi/caller/Mission.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/Mission.h"
#include "screens/missions/AchieveTab.h"
#include "screens/shop/GachaPtWin.h"
#include "sound/Player.h"
#include "ui/controls/TabButton.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/motion/CrossFadeObj.h"
#include "ui/pages/Way.h"
#include "user/UserStatus.h"

namespace Common::MissionWin {

COMPONENT(Body)

using namespace WebApi::Decoder::Api;

static const Pages::Way way{"Missions", [] { Body::show(Game::TexManager(), nullptr); }};

void Body::fields(engine::Fields& f) {
    f("tabBtn_", tabBtn_);
    f("tabObject_", tabObject_, 2);
    f("tabFade_", tabFade_, 2);
    f("getAllBtn_", getAllBtn_);
}

FullscreenWindow::RootFrame* Body::show(TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny) {
    return showCore(
        "MissionFullWindow", Configs::getMessageStr("MSN_MSG_TITLE"), toLazyLoading(MissionTab::load(), 1),
        [=](Body* body, const Missions& missions) { body->setup(missions, texMngr, onTakeAny); }, nullptr, true);
}

// Callers use the result unchecked, so the second tab must be an AchieveTab; with another type the
// cast gives null.
AchieveTab* Body::achievements() const { return dynamic_cast<AchieveTab*>(tabObject_[1].get()); }

void Body::setup(const Missions& missions, TexClusterForImage::ManagerRoot* texMngr, OnTakeAny onTakeAny) {
    onTakeAny_ = std::move(onTakeAny);
    for (const auto& tab : tabObject_) tab->setup(texMngr);
    for (const auto& group : tabFade_) group->fade(false, true);
    tabObject_[0]->setData(missions);
    tabFade_[0]->fade(true, true);
    // The handler keeps a bare this, so the subscription is bound to the body.
    WebApi::Caller::api_achievement_get_missions().bindTo(*this).subscribe(
        [this](const Achievement::GetMissions& answer) {
            achievements()->setData(achievementsOf(answer.Result().Missions()));
        });
    tabBtn_->onChanged = [this](int oldIndex, int newIndex) { onTabChanged(oldIndex, newIndex); };
    getAllBtn_->onClick.add([this] { recieveAll(); });
}

void Body::onTabChanged(int oldIndex, int newIndex) {
    if (newIndex == 1) achievements()->setTabNormal();
    // The button's indices pick the fade groups directly, so buttons, tabObject_ and tabFade_ must
    // share one order.
    tabFade_[size_t(oldIndex)]->fade(false, false);
    tabFade_[size_t(newIndex)]->fade(true, false);
}

int Body::TotalAmount() const {
    return int(tabObject_[0]->getAllAchieveMissions().size() + achievements()->getAllAchieveMissions().size());
}

// --- all at once

template <class Answer>
static void apply(const Answer& result) {
    // Serves both kinds of result, as each has Inventory() and After(). Callers run it before
    // testing self, because the user status must take in the rewards even when the window has
    // gone.
    UserStatus::Instance()->updateUserParams(result.Inventory(), result.After().Resource(),
                                             result.After().MaxResource());
}

void Body::recieveAll() {
    auto mark = showLoading(LoadingEffect::Type::Connecting);
    const std::vector<int> numbers = tabObject_[0]->getAllAchieveMissionsWithoutOverResource();
    WebApi::Caller::api_dailymission_end_missions(
        {{"mission_numbers", std::vector<base::Value>(numbers.begin(), numbers.end())}},
        [=, self = engine::Ref<Body>(this)](const Dailymission::EndMissions& answer) {
            apply(answer.Result());
            if (!self) return mark->end();
            self->tabObject_[0]->removeMissions(numbers);
            self->tabObject_[0]->checkMissions();
            // A failed reward is taken as a sign that the day has changed. If 3 and 4 were asked
            // for and 4 failed, both are removed, the mark ends and beginDay() runs before the
            // achievements get their turn.
            if (answer.Result().FailedRewards().empty())
                return self->recieveAchievements(mark, !answer.Result().ReceivedRewards().empty());
            mark->end();
            self->tabObject_[0]->beginDay([self] {
                // Tested first because an empty round with hasSome false would report that nothing
                // was received.
                if (self && !self->achievements()->getAllAchieveMissionsWithoutOverResource().empty())
                    self->recieveAchievements(showLoading(LoadingEffect::Type::Connecting), false);
            });
        });
}

static void tellResult(bool hasAny) {
    if (!hasAny) return tellInFrame(Configs::getMessageStr("MSN_MSG_NO_RECIEVED"));
    ::Sound::Player::playSE("mission_win_get_reward");
    tellInFrame(Configs::getMessageStr("MSN_MSG_ALL_RECIEVED"),
                [] { Singleton<GachaPtWin::Manager>::Instance()->tryOpenWindow(nullptr); });
}

// Asked for only now: the rewards of the day have filled the purse already. Of each kind there is one at a time, so
// what is received may have brought the next one.
void Body::recieveAchievements(const LoadingMarkPtr& mark, bool hasSome) {
    // With two ids granted in round one, the call repeats with hasSome true; if round two finds no
    // ids, tellResult(true) reports success.
    const std::vector<std::string> ids = achievements()->getAllAchieveMissionsWithoutOverResource();
    if (ids.empty()) {
        mark->end();
        return tellResult(hasSome);
    }
    WebApi::Caller::api_achievement_end_missions(
        {{"mission_ids", std::vector<base::Value>(ids.begin(), ids.end())}},
        [mark, hasSome, self = engine::Ref<Body>(this)](const Achievement::EndMissions& answer) {
            const auto result = answer.Result();
            apply(result);
            if (!self) return mark->end();
            AchieveTab& tab = *self->achievements();
            for (const auto reward : result.Rewards())
                tab.missionDone(tab.getChallengeElemInfo(reward.MissionId().value_or("")));
            tab.checkMissions(achievementsOf(result.Missions()));
            // An answer without rewards ends the rounds, or the same ids could be asked for again
            // and again.
            if (!result.Rewards().empty()) return self->recieveAchievements(mark, true);
            mark->end();
            tellResult(hasSome);
        });
}

void Body::onCloseBtn() {
    Game::gcCollect();
    if (onTakeAny_) onTakeAny_(this);
    // The base close runs in the callback of tryOpenWindow(), and whileAlive covers the case that
    // the body is gone by then.
    Singleton<GachaPtWin::Manager>::Instance()->tryOpenWindow(
        engine::whileAlive(*this, [this](bool) { BodyBaseT::onCloseBtn(); }));
}

}
