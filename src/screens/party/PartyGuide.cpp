// What explains the party page to newcomers.
#include "app/Suppression.h"
#include "core/StrId.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/catalog/select/InfoView.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/party/ElemMember.h"
#include "screens/party/PartyPage.h"
#include "screens/tutorial/TutorialMask.h"
#include "ui/UIFlipButton.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/PageFooter.h"
#include "user/UserStatus.h"

namespace Pages::Frame::PartyTop::SubPages::Top {

using Common::FullscreenWindow::RootFrame;
using Common::TutorialMask::Target;
using engine::Routine;
using Mask = Common::TutorialMask::Root;
using PartyHolder::ElemMember;
using SelectWindow = Common::SelectCatWin::Body;
using LvUpWin = Common::LvUpUpgWindow::LvUpWin;
using InfoView = Common::SelectCatWin::InfoView;
using Words = Mask::Texts;

static Target partOfMember(int slot, const char* name) {
    return Target::find<ElemMember>(
               [slot](const ElemMember& member) { return member.PartyIdx() == 0 && member.SlotIdx() == slot; })
        .get(name);
}

// Each waits for what it points at, and goes on when the player has tapped it.
static Routine point(double wait, std::function<Target()> target, std::string words, bool hFlip) {
    Mask* mask = Mask::Instance();
    co_await mask->blockWaitSt(wait)({});
    while (!target().GameObj()) co_await engine::nextFrame();
    co_await mask->showArrow(target(), words, hFlip, Mask::Mode::Block);
}
template <class T>
static Routine pointIn(std::string name, std::string words, bool hFlip) {
    Mask* mask = Mask::Instance();
    co_await mask->blockWaitSt<T>()({});
    co_await point(0, [name] { return Target::find<T>().get(name); }, words, hFlip);
}
// Below the window's body are others of that name.
static Target closeButton() {
    return Target::find<RootFrame>().get([](const engine::Object& object) {
        const engine::Transform* frame = object.transform()->parent();
        return object.name() == "Close" && frame->parent() && frame->parent()->object()->get<RootFrame>();
    });
}
static Routine pause(double seconds) { co_await Mask::Instance()->blockWaitSt(seconds)({}); }
static Routine say(Words words) {
    co_await pause(0.5);
    co_await Mask::Instance()->showHitokoe_OLD("cbase_004_01", words);
    co_await pause(0.5);
}
static int windows() { return RootFrame::FrameRoot() ? int(RootFrame::FrameRoot()->childCount()) : 0; }
static Routine untilOneWindow() {
    co_await pause(0.1);
    while (windows() > 1) co_await engine::nextFrame();
}
static Routine pointAtClose(std::string words) { // unless she has closed it already
    while (windows() > 0 && !closeButton().GameObj()) co_await engine::nextFrame();
    if (windows() > 0) co_await point(0, &closeButton, words, true);
}

static Routine showGear() {
    co_await point(1, [] { return partOfMember(0, "ViewButton"); }, "MAIN_GOTO_HANGER", true);
}

static Routine addMember() {
    using Common::CatalogHolder::ElemSmpl;
    using Common::CatalogHolder::ScrollHoldersRoot;
    co_await point(1, [] { return partOfMember(1, "CharaBase"); }, "MAIN_PARTY_2ND_MEMBER", false);
    co_await pause(2);
    co_await Mask::Instance()->blockWaitSt<SelectWindow>()({});
    co_await Mask::Instance()->blockWaitSt<ScrollHoldersRoot>()({});
    Target::find<ScrollHoldersRoot>().Comp()->setValidHolder(1);
    const auto second = [] {
        return Target(Target::find<ElemSmpl>(
            [](const ElemSmpl& e) { return e.Info() && e.Info()->id == base::hashName("cbase_004_01"); }));
    };
    co_await point(0.5, second, "MAIN_PARTY_SELECT_SECOND", true);
    co_await pause(0.1);
    co_await pointIn<SelectWindow>("DecideButton", "MAIN_PARTY_DECIDE", true);
    co_await pause(1);
    co_await pointIn<Common::PageLayout::PageFooter>("Home", "MAIN_PARTY_BACK_TO_HOME", true);
    co_await Mask::Instance()->advanceMainTutoStep();
    FramePageController::transTutorialPage();
}

static Routine raiseWeapon() {
    co_await point(1, [] { return partOfMember(0, "RangeButton"); }, "MAIN_GOTO_PARTY_STRENGTHEN", true);
    co_await pause(1.5);
    co_await Mask::Instance()->blockWaitSt<SelectWindow>()({});
    co_await point(
        0, [] { return Target::find<InfoView>("Before").get("LvUpBtn"); }, "MAIN_PARTY_PUSH_STRENGTHEN", false);
    co_await pause(1.5);
    co_await pointIn<LvUpWin>("submitBtn", "MAIN_PARTY_PUSH_BEGINPOWUP", true);
    co_await untilOneWindow();
    co_await say({"MAIN_KOE_500_20_1", "MAIN_KOE_500_20_2", "MAIN_KOE_500_20_3"});
    co_await pointAtClose("MAIN_PARTY_PUSH_CLOSE");
}

static Routine raiseCharacter() {
    co_await point(1, [] { return partOfMember(0, "CharaBase"); }, "MAIN_PARTY_SELECT_FIRST", false);
    co_await pause(1.5);
    co_await Mask::Instance()->blockWaitSt<SelectWindow>()({});
    co_await point(0, [] { return Target::find<InfoView>("Before").get("LvUpBtn"); }, "MAIN_ARW_500_20_4", false);
    co_await pause(1.5);
    co_await pointIn<LvUpWin>("submitBtn", "MAIN_ARW_500_20_5", true);
    co_await untilOneWindow();
    co_await pause(0.5);
    co_await pointAtClose("MAIN_ARW_500_20_6");
    co_await say({"MAIN_KOE_500_30_1", "MAIN_KOE_500_30_2", "MAIN_KOE_500_30_3"});
    co_await Mask::Instance()->advanceMainTutoStep();
    co_await pointIn<Common::PageLayout::PageFooter>("Home", "MAIN_ARW_500_30_4", true);
}

static Routine raiseBoth() {
    co_await raiseWeapon();
    co_await Mask::Instance()->advanceMainTutoStep();
    co_await raiseCharacter();
}

static Routine welcomeToLab() {
    co_await point(1, [] { return Target(Target::find<::UI::UIFlipButton>("ToLab")); }, "MAINTENANCE_ARW_40_1", false);
    UserStatus::Instance()->tutorialData.finishFlag("labo_top_welcome");
}

void Main::guide() {
    if (!Mask::Instance()) return;
    const auto& progress = UserStatus::Instance()->tutorialData;
    const auto* step = progress.CurMainProg();
    const auto isAt = [&](const char* name) { return step && step->Id() == base::hashName(name); };
    if (isAt("main_armaChg"))
        start(showGear());
    else if (isAt("main_1stPartyEdit"))
        start(addMember());
    else if (isAt("main_armamentEnhance"))
        start(raiseBoth());
    else if (isAt("main_unitEnhance"))
        start(raiseCharacter());
    else if (progress.isFinishedFlag("labo_top_unlock") && !progress.isFinishedFlag("labo_top_welcome") &&
             Common::Suppression::Instance()->isEnable(Common::Suppression::Mode::Laboratory))
        start(welcomeToLab());
}

}
