#include "screens/tutorial/MainPage.h"
#include "app/Game.h"
#include "app/RegularGarbageCollector.h"
#include "battle/BattleStartSetting.h"
#include "battle/sync/Synchronizer2.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "net/webapi/wire/QuestKind.h"
#include "scenario/ScenarioPlayer.h"
#include "sound/Player.h"
#include "tables/home/Tutorial_ProgressTableAccessor.h"
#include "tables/quest/Quest_LevelTableAccessor.h"
#include "tables/quest/Quest_SectionTableAccessor.h"
#include "tables/quest/Stage_Data_TableAccessor.h"
#include "ui/covers/TransitionFade.h"
#include "ui/covers/UniversalFader.h"
#include "ui/pages/FramePageController.h"
#include "user/Lessons.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Tutorial {

COMPONENT(MainPage)

using Diagnostics::Error;
using engine::Unit;

constexpr float MusicFade = 0.5f;

static UserData::TutorialData& progress() { return UserStatus::Instance()->tutorialData; }
static const UserData::TutorialData::IProgInfo* current() { return progress().CurMainProg(); }

// The next step can bring something.
static engine::Stream<Unit> saveStep() {
    using Answer = WebApi::Decoder::Api::User::SetTutorialStep;
    return WebApi::Caller::api_user_set_tutorial_step({{"step", current() ? current()->StepIdx() : 0}})
        .map([](const Answer& answer) {
            UserStatus::Instance()->updateUserParams(answer.Result().Inventory(), {}, {});
            return Unit();
        });
}

void MainPage::makePhases() {
    phases_.clear();
    const auto add = [this](const char* step, std::function<void()> process) {
        const auto table = Singleton<Tutorial_ProgressTableAccessor>::Instance();
        const base::Hash row = base::hashName(step);
        phases_.push_back({table->containsKeyHash(row) ? table->getStepIndex(row) : 0, std::move(process)});
    };
    const auto home = [this] { transHome(); };
    const auto story = [this](const char* script) { return [this, script] { showScenario(script); }; };
    const auto battle = [this](const char* section) { return [this, section] { gotoBattle(section); }; };
    add("main_init", [this] {
        progress().advanceMainNext();
        saveStep().subscribe();
        process();
    });
    add("main_intro", story("tutorial_001"));
    add("main_1stBtl", battle("story_tutorial_01_01_01"));
    add("main_opMovie", story("tutorial_002"));
    add("main_dressChg", home);
    add("main_armaChg", home);
    add("main_2ndBtl", battle("story_tutorial_01_01_02"));
    add("main_endScenario", story("tutorial_003"));
    for (const char* step :
         {"main_1stQuest", "main_1stPresent", "main_1stCommu", "main_1stPartyEdit", "main_3rdBtl",
          "main_armamentEnhance", "main_unitEnhance", "main_gachaTicket", "main_viewGacha", "main_finish"})
        add(step, home);
}

void MainPage::setup() {
    makePhases();
    if (current() && current()->Next()) {
        ::Sound::Player::stopBGM(MusicFade);
        return process();
    }
    Error::warn("tutorial is already finished");
    FramePageController::transHomePage(false);
}

void MainPage::process() {
    const int64_t step = current() ? current()->StepIdx() : 0;
    int64_t last = 0;
    for (const Phase& phase : phases_) {
        last = std::max(last, phase.stepIdx);
        if (phase.stepIdx == step) return phase.process();
    }
    if (step > last) return transHome();
    Error::stop("invalid step index:" + std::to_string(step));
}

void MainPage::transHome() {
    engine::oneFrame().bindTo(*this).subscribe([](Unit) { FramePageController::transHomePage(false); });
}

// --- a story

void MainPage::showScenario(const std::string& scriptName) {
    const auto* firstTips = Common::UniversalFader::Tips::Instance().Fader(); // open since the title
    const bool hasTips = Lessons::isAt("main_intro") || (firstTips && firstTips->CurrentTarget());
    const base::Hash tips = hasTips ? Game::FirstTipsId() : base::Hash();
    const auto goOn = [self = engine::Ref<MainPage>(this), isAsked = scriptName == "tutorial_name"] {
        const auto player = ServiceLocator<Scenario::ScenarioPlayer>::InstanceOrNull();
        const bool isOver = isAsked && !(player && player->HasSkipped()); // whether or not it could ask her
        if (!self) return;                                                // the game begins anew, and with this lesson
        if (!isOver && Lessons::isAt("main_endScenario") && !Lessons::hasLearned("name_given"))
            return self->showScenario("tutorial_name"); // what asked for it was skipped
        progress().advanceMainNext();
        saveStep()
            .then([] { return RegularGarbageCollector::unloadResources(); })
            .subscribe([](Unit) {}, {},
                       [self] {
                           if (self) self->process();
                       });
    };
    engine::oneFrame()
        .then([] { return RegularGarbageCollector::unloadResources(); })
        .bindTo(*this)
        .subscribe([](Unit) {}, {},
                   [=] {
                       ServiceLocator<Scenario::ScenarioPlayer>::Instance()->request({.scriptId = scriptName,
                                                                                      .onFinish = goOn,
                                                                                      .isFade = true,
                                                                                      .noFadeOut = true,
                                                                                      .texManager = Game::TexManager(),
                                                                                      .isComeback = true,
                                                                                      .tipsId = tips});
                   });
}

// --- a battle, which advances the step itself

void MainPage::gotoBattle(const std::string& secId) {
    ::Sound::Player::stopBGM(MusicFade);
    auto setting = std::make_shared<BattleStartSetting>();
    const auto party = UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0);
    const auto* room = Synchronizer2::Instance();
    if (party)
        for (const auto& [slot, unit] : party->Units()) {
            if (!unit || !unit->Character() || slot < 0 || slot >= int(setting->playerSettings.size())) continue;
            unit->playerId = room ? room->UserNameId() : 0;
            setting->playerSettings[size_t(slot)] = unit;
        }
    const std::string level = Singleton<Story_Quest_SectionTableAccessor>::Instance()->getNormal(secId);
    setting->questType = WebApi::QuestKind::SingleTutorial;
    setting->questInfo = BattleStartSetting::QuestNmlInfo{secId, 1};
    setting->stageCode = Singleton<Story_Quest_LevelTableAccessor>::Instance()->getQuestId(StrId::cnv(level));
    setting->stageTable = std::make_shared<Stage_Data_StoryTableAccessor>();
    setting->perfectInfo.max = 5;
    UserStatus::Instance()->battleSetting = setting;
    if (const auto game = Game::Instance()) game->createBattle();
}

}
