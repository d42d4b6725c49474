/*
 * Asks for a year and month of birth, has them confirmed and sends them to the server. `setup`
 * fills the fields and wires the buttons; from there `decide` runs `validate`, and a valid input
 * passes through `confirm`, `send` and `tell`, which reports the outcome and closes the window.
 * `validate` writes `year_` and `month_`, and the later steps read them unchecked, so none of
 * these may run before it has returned true.
 */
#include "screens/options/BirthdayInputWin.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/time/ServerClock.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"
#include "user/UserStatus.h"

namespace Common::BirthdayInputWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;

void Body::fields(engine::Fields& f) {
    f("titleText_", titleText_, 0);
    f("decideBtn_", decideBtn_);
    f("closeBtn_", closeBtn_);
    f("yearInput_", yearInput_);
    f("monthInput_", monthInput_);
}

void Body::create(CloseAction closeAction, engine::RectTransform* parent) {
    // The back button is given the window and not the body, so this does by itself what
    // `leave(false)` does: it closes first and then reports false.
    const auto onBack = [closeAction](SimpleWindow* window) {
        window->close(false, [closeAction](SimpleWindow*) {
            if (closeAction) closeAction(false);
        });
    };
    SimpleWindow::create<Body>(parent ? parent : Pages::FramePageController::WindowRoot(), "BirthdayInputWindow",
                               {.size = engine::Vector2(678, 694.4f),
                                .backButtonCallback = onBack,
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [closeAction](Body* body) { body->setup(closeAction); });
}

void Body::setup(CloseAction closeAction) {
    closeAction_ = std::move(closeAction);
    decideBtn_->onClick.add([this] { decide(); });
    closeBtn_->onClick.add([this] { leave(false); });
    confirmBy(decideBtn_);
    // A known birthday is filled in without its day: 1 April 1995 appears as "1995" and "4".
    // Without one both fields start empty.
    const auto birthday = UserStatus::Instance()->userData.getBirthday();
    yearInput_->setText(birthday ? std::to_string(birthday->year()) : "");
    monthInput_->setText(birthday ? std::to_string(birthday->month()) : "");
    for (auto* input : {yearInput_.get(), monthInput_.get()})
        input->setkeyboardType(UI::InputBox::KeyboardType::NumberPad);
}

void Body::leave(bool isStored) {
    // The action is copied into the callback, which therefore needs nothing of the body once the
    // window has closed.
    close([action = closeAction_, isStored] {
        if (action) action(isStored);
    });
}

// One level above `Parent()`, so that a dialog lies beside it and not inside it.
engine::RectTransform* Body::dialogRoot() const { return Parent()->transform()->parent()->object()->rect(); }

// --- what she has typed

void Body::decide() {
    if (validate()) return confirm();
    SimpleDialog::tell({Configs::getMessageStr("SYSTEM_MSG_BIRTHDAY_WIN_VALUE_ERROR"), "", dialogRoot()});
}

// Both members are written before their ranges are checked, so after a false they may hold refused
// values. Empty or non-numeric text fails earlier and leaves them as they were.
bool Body::validate() {
    const auto year = base::tryParse<int>(yearInput_->Text()), month = base::tryParse<int>(monthInput_->Text());
    if (!year || !month) return false;
    year_ = *year;
    month_ = *month;
    if (year_ < 1900 || month_ < 1 || month_ > 12) return false;
    // Months count only within the current year. If the server's clock says June 2024, 2024/6
    // passes and 2024/7 fails, while 2023/12 passes because its year is over.
    const base::DateTime now = Timer::ServerClock::CurrentLocal();
    return year_ < now.year() || (year_ == now.year() && month_ <= now.month());
}

void Body::confirm() {
    const std::string date =
        base::format(Configs::getMessageStr("SYSTEM_MSG_BIRTHDAY_WIN_CONFIRM_FORMAT"), year_, month_);
    SimpleDialog::onYes(*this,
                        {.text = base::format(Configs::getMessageStr("SYSTEM_MSG_BIRTHDAY_WIN_CONFIRM"), date),
                         .title = Configs::getMessageStr("SYSTEM_MSG_DIALOG_CHECK"),
                         .parent = dialogRoot(),
                         .isFinal = true},
                        [this] { send(); });
}

void Body::send() {
    // The day is fixed, so 1995 and 4 go out as 1 April 1995, the same date that `tell` puts into
    // the local data.
    apiDisp_ = WebApi::Caller::api_user_set_birthday({{"year", year_}, {"month", month_}, {"day", DAY}})
                   .bindTo(*this)
                   .subscribe(connecting([this](const WebApi::Decoder::Api::User::SetBirthday& answer) {
                       tell(answer.Result().Status());
                   }));
}

void Body::tell(int64_t status) {
    enum { Stored = 0, Already = 1, BadFormat = -1 };
    // One that the server has refused must not open chats and the shop.
    if (status == Stored || status == Already) UserStatus::Instance()->userData.setBirthday(year_, month_, DAY);
    // A status outside the three known ones, such as 5, gets the general error text, and the local
    // data stay as they were.
    const char* outcome = status == Stored      ? "SYSTEM_MSG_BIRTHDAY_WIN_SUCCESS"
                          : status == Already   ? "SYSTEM_MSG_BIRTHDAY_WIN_ALREADY"
                          : status == BadFormat ? "SYSTEM_MSG_BIRTHDAY_WIN_FORMAT_ERROR"
                                                : "SYSTEM_MSG_COMMON_ERROR";
    // The window closes after the message whatever the status, but only `Stored` reports true;
    // `Already` reports false although the local data were set. The dialog lies outside this
    // window and may outlast the body, hence the guard.
    SimpleDialog::tell({Configs::getMessageStr(outcome), "", dialogRoot()},
                       engine::whileAlive(*this, [this, status] { leave(status == Stored); }));
}

}
