#include "screens/home/menu/DressMenu.h"
#include "screens/home/menu/Root.h"
#include "screens/tutorial/Arrow.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/pages/BackKeyChecker.h"
#include "user/Lessons.h"

namespace Pages::Frame::HomeTop::Menu {

COMPONENT(DressMenu)

void DressMenu::fields(engine::Fields& f) {
    MenuBase::fields(f);
    f("beckBtn_", beckBtn_);
    f("presentBtn_", presentBtn_);
    f("dressBtn_", dressBtn_);
    f("scenarioBtn_", scenarioBtn_);
    f("changeBtn_", changeBtn_);
    f("sbLstnr_", sbLstnr_);
}

void DressMenu::setup(Root* parent, Handlers handlers) {
    setupCore(parent, nullptr, true);
    onTappedEnd_ = handlers.end;
    beckBtn_->onClick.add(std::move(handlers.end));
    presentBtn_->onClick.add(std::move(handlers.present));
    dressBtn_->onClick.add(std::move(handlers.costume));
    scenarioBtn_->onClick.add(std::move(handlers.scenario));
    changeBtn_->onClick.add(std::move(handlers.chara));
    refreshBtnTuto();
}

void DressMenu::update(float dt) {
    MenuBase::update(dt);
    if (!sbLstnr_) return;
    sbLstnr_->setForceDisabled(!Visible());
    if (Lessons::isLearning())
        followLesson();
    else if (sbLstnr_->IsEscapeKeyTapped(false) && onTappedEnd_)
        onTappedEnd_();
}

// Where a lesson points at the way back, the key takes it, too. The lesson waits for the button.
void DressMenu::followLesson() {
    if (!beckBtn_->isInteractable() || !sbLstnr_->IsEscapeKeyTapped(true)) return;
    if (engine::Object::findAll<Common::TutorialMask::Arrow>().empty()) return;
    Common::BackKeyChecker::tellBackKeyProcIsDone();
    beckBtn_->forcePress();
}

void DressMenu::refreshBtnTuto() {
    beckBtn_->setInteractable(Lessons::isFreeOrAt({"main_armaChg"}));
    presentBtn_->setInteractable(Lessons::isFreeOrAt({"main_1stPresent"}));
    dressBtn_->setInteractable(Lessons::isFreeOrAt({"main_dressChg"}));
    scenarioBtn_->setInteractable(Lessons::isFreeOrAt({"main_1stCommu"}));
    changeBtn_->setInteractable(!Lessons::isLearning());
}

}
