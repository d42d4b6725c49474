#include "screens/tutorial/TutorialMask.h"

namespace Common::TutorialMask {

COMPONENT(Root)

using Step = Root::Step;

// Until the overlay is drawn, each step is over at once.
static Step done() { return Step::value({}); }

void Root::fields(engine::Fields&) {}

Step Root::showArrow(const Target&, const Desc&, bool, Mode) { return done(); }
Step Root::showArrow(::UI::UIFlipButton*, const Desc&, bool, Mode) { return done(); }
Step Root::showArrow(Common::UI::TabButton::Elem*, const Desc&, bool, Mode) { return done(); }
Step Root::showArrow(Sub::UI::FastScrollHolder::ElemBaseInnerTrick*, const Desc&, bool, Mode) { return done(); }
Step Root::showArrow(const std::string&) { return Step::never(); }
Step Root::showHitokoe(base::Hash) { return done(); }
Step Root::showHitokoe(const std::string&, const Texts&) { return done(); }
Step Root::showHitokoe_OLD(const std::string&, const Texts&) { return done(); }
Step Root::playHitokoeScript(const std::string&, const std::string&) { return done(); }
Step Root::showHitokoeWithArrow(const std::string&, const Texts&, const Target&, bool) { return done(); }
Step Root::showHitokoeWithArrow_OLD(const std::string&, const Texts&, const Target&, bool) { return done(); }
Step Root::advanceMainTutoStep() { return done(); }
Step Root::advanceFroTutoStep() { return done(); }
void Root::setDisblBtnHitokoe(::UI::UIButtonEx*, base::Hash) {}
void Root::setDisblBtnHitokoe(::UI::UIButtonEx*, const std::string&, const Texts&) {}
void Root::forceHideAll() {}
Root::Next Root::blockWait(const Step&, Next proc) {
    return proc ? proc : [](engine::Unit) { return done(); };
}
Step Root::whenThere(std::function<bool()>) { return done(); }

}
