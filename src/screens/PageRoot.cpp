#include "screens/PageRoot.h"
#include "app/Game.h"
#include "engine/Object.h"
#include "engine/Screen.h"
#include "net/webapi/caller/Home.h"
#include "net/webapi/records/Home.h"
#include "platform/WebViewManager.h"
#include "ui/Foreground.h"

namespace Pages {

COMPONENT(PageRoot)

engine::Ref<PageRoot> PageRoot::create(engine::Transform* parent) {
    return engine::Object::create("PageRoot", parent)->add<PageRoot>();
}

void PageRoot::created() {
    static constexpr const char* names[] = {"Tutorial", "Home",  "Quest", "BattleStarting", "Party",
                                            "Actress",  "Gacha", "Multi", "Result",         "ResultMulti"};
    page_ = std::string("Page ") + names[int(Frame::BootupPage::startPage_g)];
    Frame::BootupPage::startPage_g = Frame::BootupPage::Page::Home;
    if (auto* foreground = Foreground::Instance()) foreground->setConcealActive(false);
}

void PageRoot::immediateGui() {
    static constexpr std::pair<const char*, void (Game::*)()> ways[] = {
        {"Tutorial", &Game::createForceTutorial},
        {"Home", &Game::createHomeTopPage},
        {"Quest", &Game::createForceTopQuestTopPage},
        {"Update", &Game::createForceTopUpdatePage},
        {"Battle starting", &Game::createForceTopBattleStartingPage},
        {"Multi", &Game::createForceTopMultiTopPage},
        {"Tutorial result", &Game::createForceTutorialStageResultPage},
        {"Result", &Game::createForceTopSingleStageResultPage},
        {"Multi result", &Game::createForceTopMultiStageResultPage},
    };
    if (!Common::FullscreenWindow::RootFrame::AllRoots().empty()) return; // they lie below the immediate GUI
    using engine::Gui;
    const float width = float(engine::Screen::width());
    Gui::label({20, 20, width - 40, 60}, page_);
    float y = 100;
    for (auto& [name, open] : ways) {
        if (Gui::button({20, y, width - 40, 60}, name)) ((*Game::Instance()).*open)();
        y += 80;
    }
    if (Gui::button({20, y, width - 40, 60}, "Ask the server")) WebApi::Caller::api_home_top({}).subscribe();
    if (Gui::button({20, y + 80, width - 40, 60}, "News")) WebView::Manager::create("news", nullptr);
}

}
