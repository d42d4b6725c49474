/*
 * Prepares the quest page and gives its callers two streams. playScenarioStream covers the screen,
 * tells the server that a story begins, plays it, reports its end, and uncovers the screen before
 * the subscriber hears the answer or the error. showRewards first collects a step for each kind of
 * reward that is there and then chains them, so that a window opens only after the one before it
 * has closed. Both run long after the call that made them, so whatever they need is copied into
 * lambdas or coroutine frames.
 */
#include "screens/quest/BootupPage.h"
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "battle/BattleResult.h"
#include "core/CriticalSection.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/Stage.h"
#include "net/webapi/wire/QuestKind.h"
#include "scenario/ScenarioPlayers.h"
#include "screens/home/SocialServiceUpdater.h"
#include "screens/quest/SubPageRoot.h"
#include "screens/shop/GachaPtWin.h"
#include "screens/shop/MissionRewardWin.h"
#include "screens/shop/RewardWin.h"
#include "tables/quest/ReviewTableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/LoadingMark.h"
#include "ui/covers/UniversalFader.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop {

COMPONENT(BootupPage)

using engine::Routine;
using engine::Stream;
using engine::Unit;

void BootupPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

void BootupPage::setup() {
    subPageRoot_->object()->setActive(false);
    auto section = Restart::CriticalSection::enter(); // the page gets ready even if a call fails
    subPageRoot_->object()->setActive(true);
    // Stands in when the page was opened without a parameter, so that the root is handed a usable
    // one either way.
    const BootupPageOpenParam none;
    const BootupPageOpenParam* told = OpenParam<BootupPageOpenParam>();
    subPageRoot_->setup(*this, told ? *told : none, Game::TexManager());
}

// --- a section that is a story

static Stream<Unit> playScript(const BootupPage::ScenarioPlay& play, bool hasTrailer) {
    // The player may start after the caller's references are gone, so both values are captured by
    // copy.
    return RxEx::makeFromCB([play, hasTrailer](std::function<void()> done) {
        auto player = Scenario::ScenarioPlayerQuest::Instance();
        // Without a player the story counts as finished at once. Otherwise the stream would never
        // end and the screen would stay covered; runScenario then goes on to the call for the end.
        if (!player) return done();
        player->request(
            {.scriptId = play.scriptName,
             .onFinish = std::move(done),
             .isFade = true,
             .noFadeOut = true,
             .texManager = Game::TexManager(),
             .constValue = {{"Scenario_Clear_Flag", int64_t(play.isClear)}, {"Play_Trailer_Flag", int64_t(hasTrailer)}},
             .isComeback = true,
             .tipsId = play.tipsId,
             .withForce9x16 = Singleton<Config::OptionParameters>::Instance()->IsForce9x16Mode.value() == 2,
             .optionParam = play.getOptionParam ? play.getOptionParam() : nullptr});
    });
}

// Between the beginning and the end at the server.
static Routine runScenario(BootupPage::ScenarioPlay play, std::shared_ptr<BootupPage::EndScenario> answer) {
    auto* fader = Foreground::Instance()->UniversalFader();
    // The request is started before the fade and awaited after it, so the server's answer and the
    // covering of the screen overlap. Without a begin call the result is false: no trailer.
    const auto begin = (play.beginAPIStream ? play.beginAPIStream() : Stream<bool>::value(false)).run();
    co_await fader->playAsStream(true, true);
    co_await begin;
    // An error at the beginning leaves the routine here, so neither the script nor the call for
    // the end runs.
    if (begin.error()) std::rethrow_exception(begin.error());
    co_await Game::gcCollectAsObservable();
    // A missing result counts as no trailer.
    co_await playScript(play, begin.result() && *begin.result());
    if (const auto player = Scenario::ScenarioPlayerQuest::Instance(); player && player->HasLeftGame())
        co_return; // a game that nobody has played is still new, and brings nothing
    // Again the request runs while memory is collected, and both must be through before the answer
    // is read.
    const auto end = (play.endAPIStream ? play.endAPIStream() : Stream<BootupPage::EndScenario>::value({})).run();
    co_await Game::gcCollectAsObservable();
    co_await end;
    if (end.error()) std::rethrow_exception(end.error());
    // Without a result the answer keeps its default value, just as when the player has left the
    // game above.
    if (end.result()) *answer = *end.result();
}

// Whatever goes wrong, the screen doesn't stay covered.
static Routine coverScenario(engine::Observer<BootupPage::EndScenario> observer, BootupPage::ScenarioPlay play) {
    // Shared with runScenario, which fills it in only at its very end; until then it is a default
    // EndScenario.
    const auto answer = std::make_shared<BootupPage::EndScenario>();
    std::exception_ptr error;
    try {
        co_await runScenario(play, answer);
    } catch (...) {
        // C++ allows no co_await inside a catch block, so the exception is kept here and the fade
        // follows after the block.
        error = std::current_exception();
    }
    // The fade ends before the observer is told, so whoever listens can open windows on a screen
    // that is already visible.
    co_await Foreground::Instance()->UniversalFader()->playAsStream(false, true);
    if (error)
        observer.fail(error);
    else
        observer.yield(*answer);
}

Stream<BootupPage::EndScenario> BootupPage::playScenarioStream(ScenarioPlay play) {
    return Stream<EndScenario>::fromRoutine(
        [play = std::move(play)](engine::Observer<EndScenario> observer, engine::CancelFlag) {
            // This lambda is no coroutine itself: it copies the captured play into the frame of
            // coverScenario, which then no longer depends on the lambda.
            return coverScenario(observer, play);
        });
}

// --- what the player has received

using Common::RewardWin::Body;
using Open = std::function<void(std::function<void()> onClose)>;

static Stream<Unit> untilUncovered() {
    // Deferred, so that the loading mark appears when this step runs and not when showRewards
    // builds its list. The mark is taken away in finally, so a failure removes it too.
    return Stream<Unit>::defer([] {
        const auto mark = Common::showLoading(Common::LoadingEffect::Type::Clear);
        return engine::untilTrue([] {
                   auto* fader = Common::UniversalFader::TransitionFade::Instance().Fader();
                   return !fader || !fader->CurrentTarget();
               })
            .finally([mark] { mark->end(); });
    });
}

// The row of the table whose quest the last battle was; 0: she isn't asked.
static bool asksForReview() {
    // A normal quest is looked up by its section, a frontier quest by its map. Frontier stories
    // and the remaining kinds of quest leave the key at its default, and the answer is no.
    const auto& result = UserStatus::Instance()->btlResult;
    if (!result) return false;
    base::Hash key;
    if (const auto* quest = std::get_if<BattleStartSetting::QuestNmlInfo>(&result->questInfo))
        key = StrId::cnv(quest->secId);
    else if (const auto* hex = std::get_if<BattleStartSetting::QuestFroInfo>(&result->questInfo);
             hex && result->questType != WebApi::QuestKind::FrontierStory)
        key = StrId::cnv(hex->mapId);
    // Must come before the search: a default key would match any row whose target is the default
    // hash as well.
    if (key == base::Hash()) return false;
    const auto& reviews = *Singleton<ReviewTableAccessor>::Instance();
    return std::ranges::any_of(reviews.HashKeys(),
                               [&](base::Hash row) { return reviews.getTargetIdAndroid(row) == key; });
}

Stream<Unit> BootupPage::showRewards(const Rewards& what) {
    auto* textures = Game::TexManager();
    // The first step is there even when nothing was won, so the list is never empty and the
    // windows wait for the transition to end.
    std::vector<Stream<Unit>> steps{untilUncovered()};
    // The order of the calls to add is the order of the windows. With missions and gacha points
    // only, the steps are: wait, mission window, gacha point window. Each window is told to call
    // onClose, which ends its step and lets the next one begin.
    const auto add = [&](bool isThere, Open open) {
        if (isThere) steps.push_back(Common::RewardWin::withoutTapsBefore(RxEx::makeFromCB(std::move(open))));
    };
    const auto has = [](const auto& records) { return records && !records.empty(); };
    add(what.hasMissions, [=](auto onClose) {
        Common::RewardWin::MissionBody::create("P_QUESTTOP_MSG_STAGE_MISSION_REWARD_WIN_LBL", textures, onClose);
    });
    // The records are copied into the lambda, because the window may open when the caller's
    // Rewards no longer exists. The same holds for the two other lists below.
    add(has(what.treasuresRwd),
        [=, all = what.treasuresRwd](auto onClose) { Body::createForDropRwd(textures, all, onClose); });
    // With a title the general reward window is used, without one the layout for a cleared stage.
    add(has(what.rewards), [=, all = what.rewards, title = what.rewardWinTtl](auto onClose) {
        if (title)
            Body::create(*title, textures, Common::RewardWin::Rwd(all), {.onClose = onClose});
        else
            Body::createForStageClear(textures, all, onClose);
    });
    add(has(what.otherRwd),
        [=, all = what.otherRwd](auto onClose) { Body::createForOtherReward(textures, all, onClose); });
    // The flag that tryOpenWindow hands back is ignored: the chain goes on whichever value it has.
    add(what.showGPWin, [](auto onClose) {
        Singleton<Common::GachaPtWin::Manager>::Instance()->tryOpenWindow([onClose](bool) { onClose(); });
    });
    // Whether to ask is decided now, from the battle result as it stands at this call, not when
    // the last window closes.
    if (what.showReview && asksForReview()) steps.push_back(Common::SocialServiceUpdater::launchReview(true));

    Stream<Unit> all = steps.front();
    // Three steps a, b and c become a.then(b).then(c). Each lambda holds its own copy of the next
    // stream, since steps ends with this function.
    for (size_t i = 1; i < steps.size(); i++) all = all.then([next = steps[i]] { return next; });
    // Whatever the steps yield, the caller gets one Unit at the end.
    return all.then([] { return Stream<Unit>::value({}); });
}

}
