// An episode from the list: its story, what it brings, and what it opens.
#include "app/Configs.h"
#include "app/Game.h"
#include "base/Format.h"
#include "core/Diagnostics.h"
#include "core/RxEx.h"
#include "core/StrId.h"
#include "engine/Report.h"
#include "engine/widgets/Canvas.h"
#include "net/webapi/Client.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "scenario/Episode.h"
#include "screens/catalog/ScrollHolder_Old.h"
#include "screens/party/characters/ScenarioList.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/shop/RewardWin.h"
#include "screens/tutorial/TutorialMask.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/scenario/Actress_ScenarioTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "user/Chara.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::ArmamentTop::SubPages::ScenarioList {

using engine::Routine;
using Sub::UI::SimpleWindow::SimpleDialog;
using Scenarios = Singleton<Actress_ScenarioTableAccessor>;

// A new episode begins at once, one already seen asks first. The question holds its own share of
// `info`, so a rebuilt list doesn't take it away.
void Main::playScenario(const Info& info) {
    if (info->IsNew()) return beginRun(info);
    SimpleDialog::onYes(*this,
                        {.text = base::format(Configs::getMessageStr("P_ARMATOP_MSG_SCENALIST_REPLAY"), info->title),
                         .isOkCancel = true},
                        [this, info] { beginRun(info); });
}

void Main::beginRun(const Info& info) {
    if (playScenarioHandle_) Diagnostics::Error::warn("");
    // Stays so until the run yields, which calls the function given to track() below.
    scenarioCanvasGroup_->setTakesHits(false);
    // Shuts the panel without closeSelecter(), so no choice is taken over and no closing animation
    // is started. The flag has to be cleared by hand, or back would still press the cancel button.
    charaSelecter_->setActive(false);
    isSelecterOpen_ = false;
    const Run run{charaId_, info->id, info->scenarioScriptName, info->isActressScenario,
                  info->status == Status::RewardDone};
    // A scene makes room for itself, which would end the page's own routines.
    const engine::Ref<Main> self(this);
    const auto running = engine::Stream<engine::Unit>::fromRoutine(
        [self, run](engine::Observer<engine::Unit> observer, engine::CancelFlag isCancelled) {
            return play(observer, isCancelled, self, run);
        });
    engine::track<engine::Unit>(playScenarioHandle_, running, [self](engine::Unit) {
        // The page can be gone when the run ends, so the Ref is tested before use.
        if (self) self->scenarioCanvasGroup_->setTakesHits(true);
    });
}

// Whatever goes wrong, the screen doesn't stay covered.
Routine Main::play(engine::Observer<engine::Unit> observer, engine::CancelFlag isCancelled, engine::Ref<Main> page,
                   Run run) {
    // Kept beyond the handler, so that uncovering the screen below is the same step for success,
    // failure and cancellation.
    std::exception_ptr error;
    try {
        co_await playSteps(isCancelled, page, run);
    } catch (...) {
        error = std::current_exception();
    }
    Foreground::Instance()->UniversalFader()->play(0, 0.25f, nullptr, true, true);
    // After the uncovering, because a cancelled run has covered the screen too. It neither reports
    // an error nor notifies the observer.
    if (isCancelled) co_return;
    if (error) Diagnostics::Error::stop(engine::textOf(error));
    // Makes the list take taps again, through the function in beginRun().
    observer.yield({});
    // In ordinary play the run ends here. During the lessons it goes on to the home page, after
    // moving the tutorial one step on if this was its first episode.
    if (!Lessons::isLearning()) co_return;
    if (Lessons::isAt("main_1stCommu"))
        if (auto* mask = Common::TutorialMask::Root::Instance()) co_await mask->advanceMainTutoStep();
    FramePageController::transHomePage(false);
}

Routine Main::playSteps(engine::CancelFlag isCancelled, engine::Ref<Main> page, Run run) {
    // Start and end send the same request, so it is built once, before the first wait. `type` is 1
    // for an episode of the main list and 0 for the others.
    const WebApi::Client::Map request{
        {"unit_id", Singleton<Chara_BaseTableAccessor>::Instance()->getKeyFromHash(run.chara).value_or("")},
        {"type", int(run.isActress)},
        {"scenario_id", Scenarios::Instance()->getId(run.scenario)}};
    // Waited for, so that the screen is covered before the story is prepared behind it.
    co_await Foreground::Instance()->UniversalFader()->play(1, 0.25f, nullptr, true, true);
    if (isCancelled) co_return;
    const auto started = co_await WebApi::Caller::api_scenario_start_scenario(request);
    // Each wait can see the run cancelled or the page closed, so both are checked before the page
    // is used.
    if (isCancelled || !page) co_return;
    page->merge(started.Result().ModifiedScenarios().Actress());
    co_await Game::gcCollectAsObservable();

    co_await Scenario::playEpisode(run.script, Scenarios::Instance()->getTips(run.scenario), run.isClear);
    // The page isn't needed for the rewards and the closing request, so here a cancelled run alone
    // ends the routine.
    if (isCancelled) co_return;
    // The rewards shown come from the answer to the start, which is why `started` is kept through
    // the story.
    const auto rewards = started.Result().Rewards();
    if (rewards && !rewards.empty())
        co_await Common::RewardWin::withoutTapsBefore(RxEx::makeFromCB([=](std::function<void()> done) {
            Common::RewardWin::Body::createForScenario(Game::TexManager(), rewards, std::move(done));
        }));

    const auto connecting = Common::showLoading(Common::LoadingEffect::Type::Connecting);
    const auto ended = co_await WebApi::Caller::api_scenario_end_scenario(request);
    connecting->end();
    const auto status = UserStatus::Instance();
    // The user's data is brought up to date before the check for the page: what was earned counts
    // even if the page has been closed.
    if (const auto profile = ended.Result().Profile()) status->userData.updateParams(profile);
    status->updateUserParams(ended.Result().Inventory(), ended.Result().Resource(), {});
    if (isCancelled || !page) co_return;
    // Merging comes before clearMarks(), which judges by episodes_. The rows themselves follow at
    // the very end with refreshList().
    page->merge(ended.Result().ModifiedScenarios().Actress());
    page->clearMarks();
    co_await Game::gcCollectAsObservable();
    co_await engine::nextFrame();
    // Waits until the window manager calls back, whatever the bool says.
    co_await RxEx::makeFromCB([](std::function<void()> done) {
        Singleton<Common::GachaPtWin::Manager>::Instance()->tryOpenWindow([done](bool) { done(); });
    });
    // Several waits lie between this and the last check, so the page is tested once more.
    if (page) page->refreshList();
}

// What the server has changed takes the place of what was known.
void Main::merge(const Modified& modified) {
    for (const auto record : modified) {
        const ComuScenario scenario(record);
        auto& all = episodes_.allScenario;
        // Matched by scenarioUId: a known episode is replaced in its place, an unknown one is
        // appended. An answer with one changed and one newly opened episode makes the list longer
        // by one.
        const auto known = std::ranges::find(all, scenario.scenarioUId, &ComuScenario::scenarioUId);
        if (known == all.end())
            all.push_back(scenario);
        else
            *known = scenario;
    }
}

// A mark goes with the last new episode, once that has ended: its end can open another one. None comes while the page
// is open.
void Main::clearMarks() {
    // Changes the flag on the entries already in the panel instead of refilling it, so their order
    // and the selection stay. openSelecter() refreshes the panel when it is next shown.
    for (const auto& elem : charaHolder_->Elements()) {
        auto* info = dynamic_cast<CharaSelect::ElemInfo*>(elem.get());
        if (info && std::ranges::none_of(episodes_.allScenario, [&](const ComuScenario& scenario) {
                return scenario.status == Status::New &&
                       Scenarios::Instance()->getTarget(scenario.scenarioUId) == info->ActressId;
            }))
            info->HasNewScenario = false;
    }
}

// --- a newcomer's first episode

Routine Main::guide() {
    auto* mask = Common::TutorialMask::Root::Instance();
    // Looks the row up afresh at each use instead of keeping a pointer, since the list can change
    // during the waits. Null means that the episode isn't among the active rows of the main list
    // or isn't open.
    const auto target = [this]() -> Holder::Elem* {
        for (auto* elem : mainScenarioHolder_->List()->AllActiveElemObj()) {
            auto* row = dynamic_cast<Holder::Elem*>(elem);
            if (row && row->Info() && row->Info()->id == StrId::cnv("com_scenario_005_000_01") && row->Info()->IsOpen())
                return row;
        }
        return nullptr;
    };
    if (!mask) co_return;
    const Common::TutorialMask::Explanation explanation;
    co_await mask->blockWaitSt(1.0)({});
    co_await mask->showHitokoe_OLD("cbase_005_01", "MAIN_KOE_300_20_1");
    co_await mask->blockWaitSt(1.0)({});
    if (!target()) co_return; // then she finds her way alone
    co_await mask->showArrow(target(), std::string("SCENARIO_SELECT_UNREAD"), true,
                             Common::TutorialMask::Root::Mode::BlockAndNotTellTgt);
    if (!target()) co_return;
    ::Sound::Player::playSE("button_positive");
    // Does by hand what onTapped() does for an open episode, with the sound before it.
    playScenario(target()->Info());
}

}
