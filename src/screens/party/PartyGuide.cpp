// What explains the party page to newcomers.
#include "app/Suppression.h"
#include "screens/catalog/ScrollHolders.h"
#include "screens/catalog/levelup/LvUpWin.h"
#include "screens/catalog/select/InfoView.h"
#include "screens/catalog/select/SelectCatWin.h"
#include "screens/party/ElemMember.h"
#include "screens/party/PartyPage.h"
#include "screens/tutorial/Lesson.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/PageFooter.h"
#include "user/Lessons.h"
#include "user/UserStatus.h"

namespace Pages::Frame::PartyTop::SubPages::Top {

using Common::FullscreenWindow::RootFrame;
using Common::TutorialMask::pause;
using Common::TutorialMask::point;
using Common::TutorialMask::pointIn;
using Common::TutorialMask::say;
using Common::TutorialMask::Target;
using engine::Routine;
using Mask = Common::TutorialMask::Root;
using PartyHolder::ElemMember;
using SelectWindow = Common::SelectCatWin::Body;
using LvUpWin = Common::LvUpUpgWindow::LvUpWin;
using InfoView = Common::SelectCatWin::InfoView;

// Finds a member of the first party by slot, then the part of that name within it. The steps below
// wrap this in a lambda, so the search runs when point() asks for the target and not when the step
// is written down.
static Target partOfMember(int slot, const char* name) {
    return Target::find<ElemMember>(
               [slot](const ElemMember& member) { return member.PartyIdx() == 0 && member.SlotIdx() == slot; })
        .get(name);
}

// Below the window's body are others of that name.
static Target closeButton() {
    // Takes a Close object only if its grandparent carries the RootFrame. The name is tested
    // first, so parents are looked at just for objects called Close.
    return Target::find<RootFrame>().get([](const engine::Object& object) {
        const engine::Transform* frame = object.transform()->parent();
        return object.name() == "Close" && frame->parent() && frame->parent()->object()->get<RootFrame>();
    });
}
// Without a frame root there are no windows, so the waiting loops below end instead of hanging.
static int windows() { return RootFrame::FrameRoot() ? int(RootFrame::FrameRoot()->childCount()) : 0; }
// Waits until the level-up window has gone from above the selection window. It also ends at zero,
// in case both were closed.
static Routine untilOneWindow() {
    co_await pause(0.1);
    while (windows() > 1) co_await engine::nextFrame();
}
// The text is taken by value, so the coroutine keeps its own copy while it is suspended. The loop
// waits for a window whose button can't be found yet, and gives up once no window is left.
static Routine pointAtClose(std::string words) { // unless she has closed it already
    while (windows() > 0 && !closeButton().GameObj()) co_await engine::nextFrame();
    // Asked again because the loop also ends when the last window has been closed, and then there
    // is nothing to point at.
    if (windows() > 0) co_await point(&closeButton, words, true);
}

static Routine showGear() {
    co_await pause(1);
    co_await point([] { return partOfMember(0, "ViewButton"); }, "MAIN_GOTO_HANGER", true);
}

static Routine addMember() {
    using Common::CatalogHolder::ElemSmpl;
    using Common::CatalogHolder::ScrollHoldersRoot;
    co_await pause(1);
    co_await point([] { return partOfMember(1, "CharaBase"); }, "MAIN_PARTY_2ND_MEMBER", false);
    // Keeps taps away from here until the list is ready and block.end() is reached.
    Common::LoadingMark block(
        Common::LoadingEffect::Type::Clear); // whom she chose between two pauses she would be asked for again
    co_await pause(2);
    // The selection window comes first, then the list inside it; only after both waits can the
    // holder be found and switched.
    co_await Mask::Instance()->blockWaitSt<SelectWindow>()({});
    co_await Mask::Instance()->blockWaitSt<ScrollHoldersRoot>()({});
    Target::find<ScrollHoldersRoot>().Comp()->setValidHolder(1);
    // Elements without Info are passed over before their id is read. The search is repeated at
    // each call, so it doesn't hold on to an element.
    const auto second = [] {
        return Target(Target::find<ElemSmpl>(
            [](const ElemSmpl& e) { return e.Info() && e.Info()->id == base::hashName("cbase_004_01"); }));
    };
    co_await pause(0.5);
    // Has to end before the next hint, which asks her to tap an element of the list.
    block.end();
    co_await point(second, "MAIN_PARTY_SELECT_SECOND", true);
    co_await pause(0.1);
    co_await pointIn<SelectWindow>("DecideButton", "MAIN_PARTY_DECIDE", true);
    co_await pause(1);
    co_await pointIn<Common::PageLayout::PageFooter>("Home", "MAIN_PARTY_BACK_TO_HOME", true);
    // The step is advanced, and awaited, before the page changes, so the next page begins with the
    // new step.
    co_await Mask::Instance()->advanceMainTutoStep();
    FramePageController::transTutorialPage();
}

// Leads from the first member's range weapon through the level-up window and back. It doesn't
// advance the lesson itself; raiseBoth() does that after it.
static Routine raiseWeapon() {
    co_await pause(1);
    co_await point([] { return partOfMember(0, "RangeButton"); }, "MAIN_GOTO_PARTY_STRENGTHEN", true);
    co_await pause(1.5);
    co_await Mask::Instance()->blockWaitSt<SelectWindow>()({});
    co_await point([] { return Target::find<InfoView>("Before").get("LvUpBtn"); }, "MAIN_PARTY_PUSH_STRENGTHEN", false);
    co_await pause(1.5);
    co_await pointIn<LvUpWin>("submitBtn", "MAIN_PARTY_PUSH_BEGINPOWUP", true);
    // The level-up window lies over the selection window, so the speech waits until just one is
    // left.
    co_await untilOneWindow();
    co_await say("cbase_004_01", {"MAIN_KOE_500_20_1", "MAIN_KOE_500_20_2", "MAIN_KOE_500_20_3"});
    co_await pointAtClose("MAIN_PARTY_PUSH_CLOSE");
}

static Routine raiseCharacter() {
    co_await pause(1);
    co_await point([] { return partOfMember(0, "CharaBase"); }, "MAIN_PARTY_SELECT_FIRST", false);
    co_await pause(1.5);
    co_await Mask::Instance()->blockWaitSt<SelectWindow>()({});
    co_await point([] { return Target::find<InfoView>("Before").get("LvUpBtn"); }, "MAIN_ARW_500_20_4", false);
    co_await pause(1.5);
    co_await pointIn<LvUpWin>("submitBtn", "MAIN_ARW_500_20_5", true);
    co_await untilOneWindow();
    co_await pause(0.5);
    co_await pointAtClose("MAIN_ARW_500_20_6");
    co_await say("cbase_004_01", {"MAIN_KOE_500_30_1", "MAIN_KOE_500_30_2", "MAIN_KOE_500_30_3"});
    // Done before the hint at Home, so that she doesn't leave the page with the step still open.
    co_await Mask::Instance()->advanceMainTutoStep();
    co_await pointIn<Common::PageLayout::PageFooter>("Home", "MAIN_ARW_500_30_4", true);
}

static Routine raiseBoth() {
    co_await raiseWeapon();
    // The step is advanced between the halves. guide() can also start raiseCharacter() alone, so
    // the second half must not rely on anything the first one leaves behind.
    co_await Mask::Instance()->advanceMainTutoStep();
    co_await raiseCharacter();
}

static Routine welcomeToLab() {
    co_await pause(1);
    co_await point([] { return Target(Target::find<::UI::UIFlipButton>("ToLab")); }, "MAINTENANCE_ARW_40_1", false);
    // Set only after the hint has been followed. guide() checks this flag, so the welcome isn't
    // started again afterwards, but it is if she left before.
    UserStatus::Instance()->tutorialData.finishFlag("labo_top_welcome");
}

// Starts at most one routine, chosen by the lesson she is at, and none without a mask to show it
// on. The main lessons are tested first; the laboratory's welcome comes only when none of them
// applies, the laboratory is unlocked and enabled, and she hasn't seen the welcome yet.
void Main::guide() {
    if (!Mask::Instance()) return;
    if (Lessons::isAt("main_armaChg"))
        start(showGear());
    else if (Lessons::isAt("main_1stPartyEdit"))
        start(addMember());
    else if (Lessons::isAt("main_armamentEnhance"))
        start(raiseBoth());
    else if (Lessons::isAt("main_unitEnhance"))
        start(raiseCharacter());
    else if (Lessons::hasLearned("labo_top_unlock") && !Lessons::hasLearned("labo_top_welcome") &&
             Common::Suppression::Instance()->isEnable(Common::Suppression::Mode::Laboratory))
        start(welcomeToLab());
}

}
