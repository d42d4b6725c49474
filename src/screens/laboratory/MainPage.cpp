/*
 * Sets up the laboratory page, moves between its sub-pages and runs the top menu that leads to
 * them. MainPage tells SubPageRoot which page comes first; SubPageRoot starts the background
 * script, if it has one, and calls the matching show method. The show methods give a page its
 * setup callback and uncover the screen once it has loaded, and the menu and the way back lead
 * through them as well. The top page ties the ways it is given to its buttons and shows how much
 * gear the player holds against the maximum.
 */
#include "screens/laboratory/MainPage.h"
#include "app/Configs.h"
#include "app/Game.h"
#include "core/CriticalSection.h"
#include "core/Diagnostics.h"
#include "engine/Time.h"
#include "engine/widgets/Graphic.h"
#include "scenario/ScenarioPlayers.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/laboratory/Inheritance.h"
#include "screens/laboratory/Memoca.h"
#include "screens/laboratory/Sale.h"
#include "screens/laboratory/StrengthenRemodel.h"
#include "screens/tutorial/TutorialMask.h"
#include "ui/controls/UIFlipButton.h"
#include "ui/covers/TransitionFade.h"
#include "ui/pages/FramePageController.h"
#include "ui/pages/WayBack.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/UserStatus.h"

namespace Pages::Frame::Laboratory {

COMPONENT(MainPage)
COMPONENT(SubPageRoot)

void MainPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

void MainPage::setup() {
    auto section = Restart::CriticalSection::enter(); // the page gets ready even if a call fails
    const MainPageOpenParam* told = OpenParam<MainPageOpenParam>();
    // A page opened without parameters starts at the top.
    subPageRoot_->setup(*this, told ? told->firstPage : FirstPageType::Top, Game::TexManager());
}

// --- its pages

void SubPageRoot::fields(engine::Fields& f) {
    SubPageRootBase::fields(f);
    f("blur_", blur_);
    f("mainScriptName_", mainScriptName_);
    f("player_", player_);
    f("layouterRoot_", layouterRoot_);
    f("stageTemplate_", stageTemplate_);
    f("bgTemplate_", bgTemplate_);
}

void SubPageRoot::destroyed() {
    SubPageRootBase::destroyed();
    // playScript makes the stage without a parent, so it is taken down by hand when the root goes.
    destroyStage();
}

void SubPageRoot::setup(PageBase& parentPage, FirstPageType firstSubPageType, TexManager* texManager) {
    setupCore(parentPage, texManager);
    blur_->object()->setActive(false);
    if (!mainScriptName_.empty()) playScript(mainScriptName_);
    switch (firstSubPageType) {
    case FirstPageType::Strengthen: return showStrengthenTop();
    case FirstPageType::Remodel: return showRemodelTop();
    case FirstPageType::Inheritance: return showInheritance();
    case FirstPageType::Memoca: return showMemoca();
    case FirstPageType::Sale: return showSale();
    // Top ends up here, and so does any value not named above.
    default: return showTop();
    }
}

// --- the workshop behind them

void SubPageRoot::destroyStage() {
    // The walls go before the stage they were placed in. Both pointers are set to null afterwards,
    // so a further call, from playScript or destroyed, finds nothing to destroy.
    if (bg_) engine::destroy(bg_.get());
    if (stage_) engine::destroy(stage_->object());
    bg_ = nullptr;
    stage_ = nullptr;
}

void SubPageRoot::playScript(const std::string& scriptName) {
    // Clears the stage of an earlier script, as stage_ and bg_ hold one of each.
    destroyStage();
    stage_ = engine::instantiate(stageTemplate_.get());
    // The player gets the new stage before it is asked for the place named "bg". Without such a
    // place bg_ stays null, a warning is given and the script is requested all the same.
    player_->setup(stage_);
    if (engine::Object* place = player_->findLeaf(base::hashName("bg")))
        bg_ = engine::instantiate(bgTemplate_.get(), place->transform());
    else
        Diagnostics::Error::warn("the laboratory's stage has no place for its walls");
    player_->request({.scriptId = scriptName,
                      .isFrameVisible = true,
                      .texManager = texManager_,
                      .layouterParent = layouterRoot_->object()});
}

// --- the way back

std::function<void()> SubPageRoot::BackFirstPageProcess() {
    return [] { orHome(FramePageController::transPartyTopPage()); };
}

SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    // The way back is found by the page's type. Strengthen and remodel share one type, so
    // isRemodel_, set by the latest showWork, tells which of the two to show again.
    return {{typeid(SubPages::Top::Main), [this] { showTop(); }},
            {typeid(SubPages::StrengthenRemodel::Main), [this] { showWork(isRemodel_); }},
            {typeid(SubPages::Inheritance::Main), [this] { showInheritance(); }},
            {typeid(SubPages::Memoca::Main), [this] { showMemoca(); }},
            {typeid(SubPages::Sale::Main), [this] { showSale(); }}};
}

// Swaps the current page for another. Its history entry is dropped before the next page is shown:
// after top, strengthen and a swap to remodel, the way back leads to top and not to strengthen. An
// empty history is left alone, as it has nothing to pop.
void SubPageRoot::replaceBy(void (SubPageRoot::*show)()) {
    if (!subpageHistory_.empty()) subpageHistory_.pop_back();
    (this->*show)();
}

// What comes first uncovers the screen.
static void uncover() { Common::UniversalFader::TransitionFade::openUnivFade(); }

void SubPageRoot::showTop() {
    using SubPages::Top::Main;
    Main::showPage(*this, {.onSetup =
                               [this](Main& page) {
                                   // The order has to be that of the buttons array in
                                   // Top::Main::setup, because ways and buttons are matched by
                                   // index.
                                   page.setup({[this] { showStrengthenTop(); }, [this] { showRemodelTop(); },
                                               [this] { showInheritance(); }, [this] { showMemoca(); },
                                               [this] { showSale(); }});
                               },
                           .onLoaded = uncover});
}

void SubPageRoot::showStrengthenTop() { showWork(false); }
void SubPageRoot::showRemodelTop() { showWork(true); }

void SubPageRoot::showWork(bool isRemodel) {
    using namespace SubPages::StrengthenRemodel;
    // Stored for the way back, which has no mode of its own to pass on.
    isRemodel_ = isRemodel;
    // Each mode is handed the way to the other one. It runs through replaceBy, so switching to and
    // fro does not pile up history.
    const auto other = isRemodel ? &SubPageRoot::showStrengthenTop : &SubPageRoot::showRemodelTop;
    Main::showPage(*this, {.loadPrm = isRemodel ? Mode::Remodel : Mode::Strengthen,
                           .onSetup =
                               [this, other](Main& page) {
                                   page.setup(texManager_, blur_.get(), [this, other] { replaceBy(other); });
                               },
                           .onLoaded = uncover});
}

void SubPageRoot::showInheritance() {
    using SubPages::Inheritance::Main;
    Main::showPage(*this, {.onSetup =
                               [this](Main& page) {
                                   // The other page here is remodel; the result window after a
                                   // finished inheritance gets it as its way on.
                                   page.setup(texManager_, blur_.get(),
                                              [this] { replaceBy(&SubPageRoot::showRemodelTop); });
                               },
                           .onLoaded = uncover});
}

void SubPageRoot::showMemoca() {
    using SubPages::Memoca::Main;
    Main::showPage(*this,
                   {.onSetup = [this](Main& page) { page.setup(texManager_, blur_.get()); }, .onLoaded = uncover});
}

void SubPageRoot::showSale() {
    using SubPages::Sale::Main;
    Main::showPage(*this,
                   {.onSetup = [this](Main& page) { page.setup(texManager_, blur_.get()); }, .onLoaded = uncover});
}

}

namespace Pages::Frame::Laboratory::SubPages::Top {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("strengthenBtn_", strengthenBtn_);
    f("remodelBtn_", remodelBtn_);
    f("inheritanceBtn_", inheritanceBtn_);
    f("memocaBtn_", memocaBtn_);
    f("saleBtn_", saleBtn_);
    f("exCapaBtn_", exCapaBtn_);
    f("gearValue_", gearValue_);
    f("gearMax_", gearMax_);
    f("line_", line_);
}

void Main::setup(const Ways& ways) {
    const engine::Ref<::UI::UIFlipButton> buttons[] = {strengthenBtn_, remodelBtn_, inheritanceBtn_, memocaBtn_,
                                                       saleBtn_};
    // The loop is bounded by ways, so a way added there needs a button at the same index in the
    // array above.
    for (size_t i = 0; i < ways.size(); i++) buttons[i]->onClick.add(ways[i]);
    const auto& lessons = UserStatus::Instance()->tutorialData;
    const auto isOpen = [&](const char* flag) { return lessons.isFinishedFlag(base::hashName(flag)); };
    // Inheritance and memoca can be tapped once their tutorial flags are finished; the other three
    // buttons are left as they are.
    inheritanceBtn_->setInteractable(isOpen("labo_inheri_unlock"));
    memocaBtn_->setInteractable(isOpen("labo_mmc_unlock"));
    // The mask may not exist. Where it does, it is told a key for each of the two buttons that can
    // be disabled.
    if (auto* mask = Common::TutorialMask::Root::Instance()) {
        mask->setDisblBtnHitokoe(inheritanceBtn_, "htk_disbtn_labo_inheri");
        mask->setDisblBtnHitokoe(memocaBtn_, "htk_disbtn_labo_mmc");
    }
    exCapaBtn_->onClick.add([this] { extend(); });
    constexpr int Lines = 3;
    // Picks one of three lines by the frame count: frame 100 gives 100 % 3 + 1 = 2, thus
    // P_LAB_MSG_LINE_2. The + 1 is there because the messages are numbered from 1.
    line_->setText(Configs::getMessageStr("P_LAB_MSG_LINE_" + std::to_string(engine::Time::frame() % Lines + 1)));
    refreshGearValue();
}

void Main::refreshGearValue() {
    const auto status = UserStatus::Instance();
    // Weapons and equipment share one capacity, so their counts are added.
    gearValue_->setText(std::to_string(status->equipmentList.Count() + status->weaponList.Count()));
    // Cut to 999 for display: a maximum of 1200 is shown as 999, while extend compares the uncut
    // number.
    gearMax_->setText(std::to_string(std::min<int64_t>(status->MaxTotalArmamentAmount(), 999)));
}

void Main::extend() {
    const auto status = UserStatus::Instance();
    // At the limit a toast says so, and the window for extending is not opened.
    if (status->MaxTotalArmamentAmount() >= status->MaxTotalArmamentLimit())
        return Common::Toast::tell("P_ARMATOP_MSG_CAPACITY_ALREADY_LIMIT");
    ArmamentTop::SubPages::ArmamentList::OverCapacity::Body::create(engine::whileAlive(*this, [this](int steps) {
        // Zero steps leave the numbers as they are; any other count means the maximum has to be
        // read again.
        if (steps) refreshGearValue();
    }));
}

}
