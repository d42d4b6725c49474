/*
 * Runs a page whose content is a set of sub pages under one root. `MainPage` sets up
 * `SubPageRoot`, which opens the top menu and passes it the actions for its buttons. The menu thus
 * knows little of where they lead: that is decided in `showTopMenu`, apart from the official site,
 * which the menu opens itself.
 */
#include "screens/options/ConfigPage.h"
#include "app/Game.h"
#include "core/CriticalSection.h"
#include "core/Singleton.h"
#include "platform/LinkOpener.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/Toast.h"
#include "ui/windows/WebViewManager.h"

namespace Pages::Frame::Config {

COMPONENT(MainPage)
COMPONENT(SubPageRoot)

using Common::Toast::Mode;
using Common::UniversalFader::TransitionFade;

void MainPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

void MainPage::setup() {
    // Needs its name: the section is held by this variable until `setup` returns, and a bare call
    // would drop it before the sub pages are set up.
    auto section = Restart::CriticalSection::enter();
    subPageRoot_->setup(*this, Game::TexManager());
}

// --- the sub pages

void SubPageRoot::setup(PageBase& parentPage, TexManager* texManager) {
    // The base has to know the page and the texture manager before the first sub page is shown.
    setupCore(parentPage, texManager);
    showTopMenu(true);
}

std::function<void()> SubPageRoot::BackFirstPageProcess() {
    return [] { FramePageController::transHomePage(false); };
}
// Going back to the menu passes false, since the page is open by then and the menu has to bring
// its own fade.
SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    return {{typeid(SubPages::TopMenu::Main), [this] { showTopMenu(false); }}};
}

// Keeps the pointer, not a copy of the text, so it must be given something that lasts, like a
// literal. The same holds for `page`.
static std::function<void()> toast(Mode mode, const char* text) {
    return [=] { Common::Toast::Root::show(mode, text, true); };
}
static std::function<void()> page(const char* id) {
    return [id] { WebView::Manager::create(id, nullptr); };
}

void SubPageRoot::showTopMenu(bool isFirstPage) {
    const auto setup = [this](SubPages::TopMenu::Main& menu) {
        menu.setup({.onNoticeListBtn = page("news"),
                    .onCheckLogboBtn = toast(Mode::Normal, "*ログボ一覧が出る予定"),
                    .onConfigBtn = [this] { showConfig(); },
                    .onHelpBtn = page("help"),
                    .onAchvBtn = toast(Mode::Gorgeous, "*実績一覧が表示される予定"),
                    .onBackTitleBtn = toast(Mode::Important, "*タイトルへ戻る予定")});
    };
    // The two fades exclude each other. On the first showing the menu comes without a fade of its
    // own and opens the universal one when loaded; later it fades itself and `onLoaded` is empty.
    SubPages::TopMenu::Main::showPage(
        *this, {.onSetup = setup,
                .onLoaded = isFirstPage ? &TransitionFade::openUnivFade : std::function<void()>(),
                .withFade = !isFirstPage});
}
void SubPageRoot::showConfig() { SubPages::Config::Main::showPage(*this, {}); }
void SubPageRoot::showHelp() { SubPages::Help::Main::showPage(*this, {}); }

// --- the menu

namespace SubPages {

COMPONENT(TopMenu::Main)
COMPONENT(Config::Main)
COMPONENT(Help::Main)

void TopMenu::Main::fields(engine::Fields& f) {
    f("noticeListBtn_", noticeListBtn_);
    f("checkLogboBtn_", checkLogboBtn_);
    f("configBtn_", configBtn_);
    f("helpBtn_", helpBtn_);
    f("officialSiteBtn_", officialSiteBtn_);
    f("achvBtn_", achvBtn_);
    f("backTitleBtn_", backTitleBtn_);
}

// Handlers are added to those already there, so a second call on the same menu would run each
// action twice per press.
void TopMenu::Main::setup(const Actions& actions) {
    noticeListBtn_->onClick.add(actions.onNoticeListBtn);
    checkLogboBtn_->onClick.add(actions.onCheckLogboBtn);
    configBtn_->onClick.add(actions.onConfigBtn);
    helpBtn_->onClick.add(actions.onHelpBtn);
    achvBtn_->onClick.add(actions.onAchvBtn);
    backTitleBtn_->onClick.add(actions.onBackTitleBtn);
    // The address is read from the table when the button is pressed, not while the menu is set up.
    officialSiteBtn_->onClick.add(
        [] { LinkOpener::openFromPage(Singleton<DefinesTableAccessor>::Instance()->officialSiteURL); });
}

}

}
