/*
 * A plain menu page that names the page asked for at boot and offers buttons to open the others.
 * On creation it uncovers the screen, then ties buttons, found by name, to the Game methods that
 * create pages, to battles with fixed stages, to a server request and to the news view. Battles
 * get their settings through UserStatus.
 */
#include "screens/PageRoot.h"
#include "app/Game.h"
#include "assets/SceneResources.h"
#include "battle/BattleStartSetting.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "engine/Transform.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/Home.h"
#include "platform/WebViewManager.h"
#include "tables/Stage_Data_TableAccessor.h"
#include "ui/Foreground.h"
#include "ui/UniversalFader.h"
#include "user/UserStatus.h"

namespace Pages {

COMPONENT(PageRoot)

void PageRoot::fields(engine::Fields& f) {
    f("page_", page_);
    f("ways_", ways_);
}

// Throws if the template can't be loaded, so a caller needs no check for that.
engine::Ref<PageRoot> PageRoot::create(engine::Transform* parent) {
    auto page = SceneResources::load<engine::Object>("Pages_PageRoot");
    if (!page) throw std::runtime_error("there is no template Pages_PageRoot");
    return engine::instantiate(page.get(), parent)->get<PageRoot>();
}

// createBattle takes no arguments, so the setting has to be in UserStatus before it is called.
static void play(const std::string& stageCode, const BattleStartSetting::QuestInfo& quest) {
    auto setting = std::make_shared<BattleStartSetting>();
    setting->stageCode = stageCode;
    setting->stageTable = std::make_shared<Stage_Data_StoryTableAccessor>();
    setting->questInfo = quest;
    UserStatus::Instance()->battleSetting = setting;
    Game::Instance()->createBattle();
}

void PageRoot::created() {
    // Indexed by the value of the start page, so the order must match that enum, and a new page
    // there needs a name here.
    static constexpr const char* names[] = {"Tutorial", "Home",  "Quest", "BattleStarting", "Party",
                                            "Actress",  "Gacha", "Multi", "Result",         "ResultMulti"};
    page_->setText(std::string("Page ") + names[int(Frame::BootupPage::startPage_g)]);
    // Reset only after the name is read; the request holds for one creation, and the next one
    // starts from Home.
    Frame::BootupPage::startPage_g = Frame::BootupPage::Page::Home;
    if (auto* foreground = Foreground::Instance()) {
        foreground->setConcealActive(false);
        foreground->UniversalFader()->play(false, nullptr, true);
    }
    using Common::UniversalFader::Tips, Common::UniversalFader::UniversalFader;
    // Closes the tips only if their fader has a target at present.
    if (auto* tips = Tips::Instance().Fader(); tips && tips->CurrentTarget())
        Tips::Instance().close(nullptr, UniversalFader::FADE_SEC, nullptr, false);

    // The names are paths below ways_, so renaming a button in the template breaks its link here.
    static constexpr std::pair<const char*, void (Game::*)()> ways[] = {
        {"Tutorial", &Game::createForceTutorial},
        {"Home", &Game::createHomeTopPage},
        {"Quest", &Game::createForceTopQuestTopPage},
        {"Update", &Game::createForceTopUpdatePage},
        {"BattleStarting", &Game::createForceTopBattleStartingPage},
        {"Multi", &Game::createForceTopMultiTopPage},
        {"ResultTutorial", &Game::createForceTutorialStageResultPage},
        {"Result", &Game::createForceTopSingleStageResultPage},
        {"ResultMulti", &Game::createForceTopMultiStageResultPage},
    };
    // A name without a button is skipped silently, so a template may leave some out.
    auto on = [this](const char* name, std::function<void()> act) {
        if (engine::Object* button = ways_->findPath(name)) button->get<engine::Button>()->onClick.add(std::move(act));
    };
    // Captures the method pointer by value, as the click comes long after the loop has ended.
    // Game::Instance() is looked up only at the click.
    for (auto& [name, open] : ways) on(name, [open] { ((*Game::Instance()).*open)(); });
    on("Battle", [] { play("stage_001", BattleStartSetting::QuestNmlInfo{"section_001", 1}); });
    on("Tour", [] { play("stage_tour_001", BattleStartSetting::QuestNmlInfo{"section_001", 1}); });
    on("MiniGame", [] { play("stage_game_001", BattleStartSetting::QuestNmlInfo{"section_001", 1}); });
    // Subscribes without a handler: the request is sent, but nothing here uses the answer.
    on("AskServer", [] { WebApi::Caller::api_home_top({}).subscribe(); });
    on("News", [] { WebView::Manager::create("news", nullptr); });
}

}
