/*
 * Leads the player through the results and out of them. The page for a battle alone or together
 * comes first and passes on to the rewards, whose way on ends in leave(); the time limit of an
 * online battle calls the same. One routine then closes the present sub page, fades, plays the
 * quest's closing scene if there is one, and opens the next page. What to close is known only by
 * onExit_, which each sub page sets anew.
 */
#include "screens/result/SubPageRoot.h"
#include "app/OptionParameters.h"
#include "battle/BattleResult.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "core/Singleton.h"
#include "core/time/TimerStatics.h"
#include "scenario/ScenarioPlayer.h"
#include "screens/quest/QuestType.h"
#include "screens/result/Multi.h"
#include "screens/result/PlayedQuest.h"
#include "screens/result/Reward.h"
#include "screens/result/Single.h"
#include "sound/Player.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/VexilHeader.h"
#include "ui/text/NumericText.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::StageResult {

COMPONENT(SubPageRoot)

constexpr const char* UsualMusic = "bgm_result_page";

void SubPageRoot::fields(engine::Fields& f) {
    SubPageRootBase::fields(f);
    f("timeLimitBase_", timeLimitBase_);
    f("timeLimit_", timeLimit_);
}

void SubPageRoot::setup(PageBase& parentPage, FirstPageType firstSubPageType, TexManager* texManager) {
    setupCore(parentPage, texManager);
    FooterVis(false); // there is one way on: home would drop the last scene, and leave a room behind
    switch (firstSubPageType) {
    case FirstPageType::RewardResult: showReward(); break;
    case FirstPageType::MultiResult: showMulti(); break;
    default: showSingle();
    }

    const auto& setting = UserStatus::Instance()->battleSetting;
    const bool isOnline = setting && setting->isOnlineMode;
    timeLimitBase_->setActive(isOnline);
    // Runs beside the sub pages and isn't started again when one follows another, so the limit
    // covers them all together.
    if (isOnline) start(timeLimit(Singleton<DefinesTableAccessor>::Instance()->multiResultTimeLimit));
    // A battle without settings, or a stage that names no music, gets the usual piece.
    const std::string music = setting ? setting->StageTable().getResultBgm(setting->stageCode) : "";
    ::Sound::Player::playBGM(music.empty() ? UsualMusic : music);
}

// --- the sub pages

void SubPageRoot::showSingle() {
    SubPages::Single::Main::showPage(*this, {.onSetup = [this](SubPages::Single::Main& page) {
        page.setup([this] { showReward(); });
        // This page has nothing to close, and the call of an earlier page must not stay behind.
        onExit_ = nullptr;
    }});
}

void SubPageRoot::showMulti() {
    SubPages::Multi::Main::showPage(*this, {.onSetup = [this](SubPages::Multi::Main& page) {
        // The page can be gone by the time the player leaves, so the reference is tested before
        // the call.
        onExit_ = [page = engine::Ref<SubPages::Multi::Main>(&page)] {
            if (page) page->onExit();
        };
        page.setup([this] { showReward(); });
    }});
}

void SubPageRoot::showReward() {
    SubPages::Reward::Main::showPage(*this, {.onSetup = [this](SubPages::Reward::Main& page) {
        onExit_ = [page = engine::Ref<SubPages::Reward::Main>(&page)] {
            if (page) page->onExit();
        };
        page.setup([this] { leave(); });
    }});
}

// Going back runs the same functions as going on, so onExit_ is set again as well.
SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    return {{typeid(SubPages::Single::Main), [this] { showSingle(); }},
            {typeid(SubPages::Multi::Main), [this] { showMulti(); }},
            {typeid(SubPages::Reward::Main), [this] { showReward(); }}};
}

// --- the way on

engine::Routine SubPageRoot::timeLimit(float sec) {
    float elapsed = 0;
    timeLimit_->setValue(sec, true);
    // With a limit of 30, 29.5 seconds gone show 0.5; at 30.2 the display is held at 0 and the
    // loop ends. A limit of zero or less skips the loop and leaves at once.
    while (sec > 0) {
        elapsed += Timer::Statics::fixedDeltaT(2, false);
        timeLimit_->setValue(std::max(sec - elapsed, 0.f), true);
        if (elapsed / sec >= 1) break;
        co_await engine::nextFrame();
    }
    leave();
}

// The player's way and the time limit can meet here.
void SubPageRoot::leave() {
    // The first caller finds false and starts the exit; a later one finds true and does nothing.
    // Nothing sets the flag back, so an exit is final.
    if (!std::exchange(isLeaving_, true)) start(exit());
}

engine::Routine SubPageRoot::fading() {
    auto* fader = Foreground::Instance()->UniversalFader();
    fader->play(1, 0.25f, nullptr, true, true);
    while (fader->IsRunning()) co_await engine::nextFrame();
}

engine::Routine SubPageRoot::exit() {
    if (onExit_) onExit_();
    co_await fading();
    const auto& result = UserStatus::Instance()->btlResult;
    const auto& setting = UserStatus::Instance()->battleSetting;
    // A battle that wasn't cleared, or whose scene is to be skipped, goes straight on. The lines
    // below need both the result and the settings.
    if (!result || !setting || !result->isCleared || result->isScenarioSkip) {
        trans();
        co_return;
    }
    const PlayedQuest quest(result->questType, setting->questInfo);
    if (quest.afterScriptId.empty()) {
        trans();
        co_return;
    }
    // From here trans() waits for the end of the scene, and is dropped if this object is gone by
    // then. The clear flag is 1, since battles not cleared have returned above.
    ServiceLocator<Scenario::ScenarioPlayer>::Instance()->request(
        {.scriptId = quest.afterScriptId,
         .onFinish = engine::whileAlive(*this, [this] { trans(); }),
         .isFade = true,
         .noFadeOut = true,
         .texManager = texManager_,
         .constValue = {{"Scenario_Clear_Flag", int64_t(result->isCleared)}},
         .isComeback = true,
         .tipsId = quest.tips,
         .withForce9x16 = Singleton<Config::OptionParameters>::Instance()->IsForce9x16Mode.value() == 2});
}

// --- where the player came from

static std::shared_ptr<QuestTop::BootupPageOpenParam> questPageFor(int questType) {
    auto param = std::make_shared<QuestTop::BootupPageOpenParam>();
    param->recycleHistory = param->fromBtl = true;
    using enum QuestTop::QuestType::IdxT;
    switch (QuestTop::QuestType::IdxT(questType)) {
    case SingleQuest:
        param->firstPage = QuestTop::FirstPageType::StorySecList;
        param->isViewReward = true;
        break;
    case SingleEvent:
        param->firstPage = QuestTop::FirstPageType::EventSecList;
        param->isViewReward = true;
        break;
    case FrontierQuest:
    case FrontierEvent:
    case FrontierStory: param->firstPage = QuestTop::FirstPageType::FrontierMap; break;
    // An unknown type still leads somewhere: to the story's top, without the mark of coming from a
    // battle.
    default:
        Diagnostics::Error::warn("invalid quest type:" + std::to_string(questType));
        param->firstPage = QuestTop::FirstPageType::StoryTop;
        param->fromBtl = false;
    }
    return param;
}

void SubPageRoot::trans() {
    const auto status = UserStatus::Instance();
    // The tutorial goes before everything else, even before the way back to an online room.
    if (Lessons::isUntil("main_endScenario")) {
        if (auto header = Common::VexilHeader::Root::Instance()) header->setTitle("");
        return FramePageController::transTutorialPage();
    }
    const auto& setting = status->battleSetting;
    if (setting && setting->isOnlineMode) {
        ParentPage()->transOrRestart(PageType::BattleRoom_MainPage, nullptr);
        return;
    }
    ParentPage()->transOrRestart(PageType::QuestTopPage, questPageFor(setting ? setting->questType : 0));
}

}
