#include "screens/home/profile/CaptainBirthday.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "base/Text.h"
#include "engine/RectTransform.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;

namespace Pages::Frame::HomeTop::CfgMenu::BirthdayInputWin::CaptainBirthdayConfirmWindow {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("yesBtn_", yesBtn_);
    f("noBtn_", noBtn_);
    f("toggle_", toggle_);
    f("toggleCheckMark_", toggleCheckMark_);
}

void Body::create(engine::RectTransform* parent, std::function<void()> onSubmit) {
    SimpleWindow::create<Body>(parent, "CaptainBirthdayConfirmWindow",
                               {.size = engine::Vector2(678, 554),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [onSubmit](Body* body) { body->setup(onSubmit); });
}

void Body::setup(const std::function<void()>& onSubmit) {
    toggle_->onClick.add([this] {
        yesBtn_->setInteractable(!yesBtn_->isInteractable());
        toggleCheckMark_->setActive(yesBtn_->isInteractable());
    });
    yesBtn_->onClick.add([this, onSubmit] {
        close(nullptr, false);
        onSubmit();
    });
    noBtn_->onClick.add([this] { close(nullptr, false); });
    confirmBy(yesBtn_);
}

}

namespace Pages::Frame::HomeTop::CfgMenu::BirthdayInputWin::CaptainBirthdayInputWindow {

COMPONENT(Body)

void Body::fields(engine::Fields& f) {
    f("decideBtn_", decideBtn_);
    f("closeBtn_", closeBtn_);
    f("monthInput_", monthInput_);
    f("dayInput_", dayInput_);
}

void Body::createBase(int defMonth, int defDay, OnClose onClose, engine::RectTransform* parent) {
    const auto onBack = [onClose](SimpleWindow* window) {
        window->close(false, [onClose](SimpleWindow*) { onClose(false, 0, 0); });
    };
    SimpleWindow::create<Body>(parent ? parent : FramePageController::WindowRoot(), "CaptainBirthdayInputWindow",
                               {.size = engine::Vector2(678, 694.4f),
                                .backButtonCallback = onBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(defMonth, defDay, onClose); });
}

void Body::setup(int defMonth, int defDay, OnClose onClose) {
    closeAction_ = std::move(onClose);
    decideBtn_->onClick.add([this] {
        if (!correctValue(monthInput_->Text(), dayInput_->Text(), month_, day_)) return openErrorInputWindow();
        close([action = closeAction_, month = month_, day = day_] { action(true, month, day); });
    });
    closeBtn_->onClick.add([this] { close([action = closeAction_] { action(false, 0, 0); }); });
    confirmBy(decideBtn_);
    monthInput_->setText(std::to_string(defMonth));
    dayInput_->setText(std::to_string(defDay));
    for (auto* input : {monthInput_.get(), dayInput_.get()})
        input->setkeyboardType(Common::UI::InputBox::KeyboardType::NumberPad);
}

// There is no year: the 29th of February is always a day.
bool Body::correctValue(const std::string& month, const std::string& day, int& monthOut, int& dayOut) {
    static constexpr int most[] = {31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    const auto m = base::tryParse<int>(month), d = base::tryParse<int>(day);
    if (!m || !d || *m < 1 || *m > 12 || *d < 1 || *d > most[*m - 1]) return false;
    monthOut = *m;
    dayOut = *d;
    return true;
}

void Body::openErrorInputWindow() const {
    SimpleDialog::tell({Configs::getMessageStr("P_CFG_MSG_MENU_BIRTH_INPUT_WIN_ERROR_FORMAT"), "",
                        Parent()->transform()->parent()->object()->rect()});
}

}
