/*
 * Plays a story or a small game between two server calls and deals with what comes of it.
 * playSection opens the play with the start call, whose answer brings the id that the end call and
 * a quiz need, and passes the end answer to the caller's onEnd. There takeEnd can bring the
 * player's state up to date and merge can put changed sections into a list; showRewardsOf follows
 * when the scene is over. toEnd wraps a whole routine, so that its failure goes to reportPlay and
 * its stream still gives a value.
 */
#include "screens/quest/lists/SectionPlay.h"
#include "battle/BattleResult.h"
#include "engine/Report.h"
#include "net/webapi/caller/Stage.h"
#include "screens/minigames/quiz/QuizParam.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "ui/windows/TimeG.h"
#include "user/UserStatus.h"

namespace Pages::Frame::QuestTop::SubPages {

using StartScenario = WebApi::Decoder::Api::Singlequest::StartScenario;

engine::Stream<EndScenario> playSection(BootupPage& page, const SectionList::ElemInfo& info,
                                        std::function<void(const EndScenario&)> onEnd) {
    const QuestType* type = info.questType;
    const auto sections = type->SecTbl();
    const std::string id = sections->getKeyFromHash(info.id).value_or("");
    // Shared, because the callbacks below hold copies and run after this function has returned:
    // the start call fills it, the end call and the quiz read it later.
    const auto game = std::make_shared<std::string>(); // by which the server knows this play
    return page.playScenarioStream(
        {.scriptName = type->LvTbl()->getQuestId(info.scenarioId),
         .isClear = info.IsGotClearReward(),
         .tipsId = sections->getTips(info.id),
         .beginAPIStream =
             [=] {
                 return WebApi::Caller::api_singlequest_start_scenario(
                            {{"quest_type", type->Index()}, {"section_id", id}})
                     .map([game](const StartScenario& answer) {
                         const auto detail = answer.Result().Detail();
                         // Thrown inside map, so the stream fails before an id is stored or the
                         // scene begins, and reportPlay can tell this case from other errors.
                         if (answer.Result().Status() == 1 || !detail || detail.CoreJson().isNull())
                             throw SectionClosed();
                         *game = detail.GameId().value_or("");
                         return detail.HasTrailer().value_or(false);
                     });
             },
         .endAPIStream =
             [=] {
                 return WebApi::Caller::api_singlequest_end_scenario(
                            {{"quest_type", type->Index()}, {"section_id", id}, {"game_id", *game}})
                     .doOnValue(onEnd);
             },
         .getOptionParam = [game, section = info.rawData]() -> std::shared_ptr<Scenario::OptionParam> {
             const auto quiz = section.Quiz();
             if (!quiz) return nullptr;
             return std::make_shared<Scenario::MiniGame::Quiz::QuizParam>(*game, quiz.QuestQuizRecipeId().value_or(""));
         }});
}

engine::Stream<engine::Unit> showRewardsOf(BootupPage& page, const EndScenario& answer, bool showReview) {
    if (!answer) return engine::Stream<engine::Unit>::value({}); // she has left a small game
    const auto detail = answer.Result().Detail();
    BootupPage::Rewards rewards{.rewards = detail.ClearRewards(), .showGPWin = true, .showReview = showReview};
    rewards.otherRwd = detail.OtherRewards();
    return page.showRewards(rewards);
}

void reportPlay(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const SectionClosed&) {
        Common::TimeG::ExpireChecker::openEndedDiag(nullptr);
    } catch (...) {
        engine::report(std::current_exception(), "playing a section");
    }
}

static engine::Routine runToEnd(engine::Observer<engine::Unit> observer, std::function<engine::Routine()> start) {
    try {
        co_await start();
    } catch (...) {
        reportPlay(std::current_exception());
    }
    // Outside the try, so that who waits for the stream goes on after a failure too.
    observer.yield({});
}

engine::Stream<engine::Unit> toEnd(std::function<engine::Routine()> start) {
    return engine::Stream<engine::Unit>::fromRoutine(
        [start](engine::Observer<engine::Unit> observer, engine::CancelFlag) { return runToEnd(observer, start); });
}

void takeEnd(const EndScenario& answer) {
    const auto detail = answer.Result().Detail();
    const auto status = UserStatus::Instance();
    status->updateUserParams(detail.Inventory(), detail.Resource(), {});
    if (status->btlResult) status->btlResult->endBattle = nullptr;
}

size_t merge(Sections& all, const Section& section) {
    const auto known =
        std::ranges::find_if(all, [&](const Section& each) { return each.SectionId() == section.SectionId(); });
    // Taken before push_back, which may invalidate the iterator. For an unknown id it is the old
    // size: with three sections the new one gets place 3.
    const size_t place = size_t(known - all.begin());
    if (known == all.end())
        all.push_back(section);
    else
        *known = section;
    return place;
}

}
