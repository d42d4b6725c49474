#pragma once
#include "boot/AccountMenuWindow.h"
#include "ui/input/FingerInput.h"

namespace Common::UI {
class InputBox;
}

namespace Title {

// Takes an account over with the number and the password that its old device has shown.
class MirelAccountWindow : public ResourcesSimpleWindow::BodyBase {
public:
    using Action = AccountMenuWindow::Action;
    using ShowTerms = AccountMenuWindow::ShowTerms; // never called: who takes an account over has agreed

    static void create(engine::RectTransform* parent, Action closeCallback, Action migrateCallback,
                       ShowTerms showTermsWin);
    using BodyBase::setup;
    void setup(engine::RectTransform* parent, Action closeCallback, Action migrateCallback, ShowTerms showTermsWin);

    // Goes on after the window has closed; it ends with its parent.
    static void migreateProcess(engine::RectTransform* parent, Action closeCallback, Action migrateCallback,
                                ShowTerms showTermsWin, int64_t migrateNum, const std::string& password,
                                std::function<void()> resetInput);

    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::UI::InputBox> migrateNumber_, password_;
    engine::Ref<engine::Button> decideBtn_, closeBtn_;
};

}
