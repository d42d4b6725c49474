#include "screens/party/PartyPage.h"
#include "app/Game.h"
#include "screens/party/PartyEdit.h"
#include "screens/party/PartyEditManager.h"
#include "screens/tutorial/TutorialMask.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/marks/MiniAlertMark.h"
#include "ui/pages/FramePageController.h"

namespace Pages::Frame::PartyTop {

COMPONENT(BootupPage)
COMPONENT(SubPageRoot)

void BootupPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }
void BootupPage::setup() { subPageRoot_->setup(*this, Game::TexManager()); }

void SubPageRoot::setup(PageBase& parentPage, TexManager* texManager) {
    setupCore(parentPage, texManager);
    showTop();
}

void SubPageRoot::showTop() {
    SubPages::Top::Main::showPage(*this, {.onSetup = [this](SubPages::Top::Main& page) { page.setup(texManager_); }});
}

std::function<void()> SubPageRoot::BackFirstPageProcess() {
    return [] { FramePageController::transHomePage(false); };
}

SubPageRoot::BackProcesses SubPageRoot::BackSubPageProcesses() {
    return {{typeid(SubPages::Top::Main), [this] { showTop(); }}};
}

namespace SubPages::Top {

COMPONENT(Main)

void Main::fields(engine::Fields& f) {
    f("partyEditModulePrefab_", partyEditModulePrefab_);
    f("toCharaLstBtn_", toCharaLstBtn_);
    f("toLabBtn_", toLabBtn_);
    f("charaLstAM_", charaLstAM_);
}

void Main::setup(TexManager* texManager) {
    const auto manager = PartyEditManager::Instance();
    manager->open();
    engine::instantiate(partyEditModulePrefab_.get(), rectTransform())
        ->setup(texManager, {PartyEdit::Mode::Normal, manager->showingNormalPartyIdx, true, false});
    toCharaLstBtn_->onClick.add([] { FramePageController::transCharaListPage(false, ArmamentTop::BackPage::Party); });
    setupLabButton();
    charaLstAM_->setup(Common::MiniAlertMark::Body::Mode::NewMark);
    const auto status = UserStatus::Instance();
    charaLstAM_->Body->amount = int(std::ranges::count_if(
        status->characterList, [&](const auto& chara) { return status->newMarkData.isNew(chara.first); }));
    guide();
}

// Opened by a lesson, or by more gear than there is room for.
void Main::setupLabButton() {
    const auto status = UserStatus::Instance();
    toLabBtn_->onClick.add([] { FramePageController::transLabPage(); });
    toLabBtn_->setInteractable(status->tutorialData.isFinishedFlag("labo_top_unlock") ||
                               status->weaponList.Count() + status->equipmentList.Count() >
                                   status->MaxTotalArmamentAmount());
    if (auto* mask = Common::TutorialMask::Root::Instance()) mask->setDisblBtnHitokoe(toLabBtn_, "htk_disbtn_labo_top");
}

bool Main::update(float dt) {
    if (!SubPageBaseT::update(dt)) return false;
    charaLstAM_->update(dt);
    return true;
}

void Main::destroyed() { PartyEditManager::Instance()->close(); }

}

}
