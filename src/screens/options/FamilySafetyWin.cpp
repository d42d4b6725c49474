/*
 * Runs the small window in which a password is typed to set the purchase lock, to take it away, or
 * just to hand it to the caller. create opens the window and setup prepares it for one mode. The
 * submit button reads the entries, closes the window and then goes on by mode. For setting and
 * removing, the input is checked here first and then sent to the server, and onSet is called only
 * after an answer with status 0. In the input mode the text goes straight to onInput.
 */
#include "screens/options/FamilySafetyWin.h"
#include "app/Configs.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "tables/DefinesTableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/windows/SimpleDialog.h"
#include "ui/windows/Toast.h"

namespace Common::FamilySafetyWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
namespace Answers = WebApi::Decoder::Api::User;

void Body::ModeChange::fields(engine::Fields& f) {
    f("mode", mode);
    f("obj", obj);
}

void Body::fields(engine::Fields& f) {
    f("passEntry_", passEntry_);
    f("confEntry_", confEntry_);
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("heightL_", heightL_);
    f("heightS_", heightS_);
    f("modeChangeObj_", modeChangeObj_);
}

void Body::create(Mode mode, OnInput onInput, OnSet onSet, engine::RectTransform* parent) {
    // The fallback root serves the window alone. setup gets the parent as the caller gave it, null
    // included, and the error dialogs are given that one.
    SimpleWindow::create<Body>(parent ? parent : Pages::FramePageController::WindowRoot(), "FamilySafetyLockWindow",
                               {.size = engine::Vector2(680, 900),
                                .backButtonCallback = SimpleWindow::closing(),
                                .showCloseButton = false,
                                .showBodyFrame = false},
                               [=](Body* body) { body->setup(mode, onInput, onSet, parent); });
}

// --- what is sent. The window is gone by then: nothing here belongs to it.

static int passwordLength() { return Singleton<DefinesTableAccessor>::Instance()->familySafetyLockMaxLimit; }

static void tellError(const char* key, const engine::Ref<engine::RectTransform>& parent) {
    SimpleDialog::tell({Configs::getMessageStr(key), "", parent.get()});
}

static bool hasRightLength(const std::string& password) {
    // Counts UTF-16 units and not bytes, and wants the exact number, neither fewer nor more. With
    // a length of 4, "12é4" passes although it takes 5 bytes in UTF-8.
    return int(base::toUtf16(password).size()) == passwordLength();
}

static void setPassword(const std::string& password, const std::string& again, const Body::OnSet& onSet,
                        const engine::Ref<engine::RectTransform>& parent) {
    // The comparison comes first, so two entries that differ and are also too short are told as a
    // mismatch. Either error ends here and nothing is sent.
    if (password != again) return tellError("SYSTEM_MSG_FAMILYSAFE_ERROR_CONFIRM", parent);
    if (!hasRightLength(password)) return tellError("SYSTEM_MSG_FAMILYSAFE_ERROR_CHAR", parent);
    WebApi::Caller::api_user_set_parental_password(
        {{"password", password}}, connecting([onSet](const Answers::SetParentalPassword& answer) {
            if (answer.Result().Status() != 0) return Diagnostics::Error::warn("the parental password was refused");
            Toast::tell("TOAST_MSG_FAMILYSAFETY_SET");
            if (onSet) onSet(true);
        }));
}

static void remPassword(const std::string& password, const Body::OnSet& onSet,
                        const engine::Ref<engine::RectTransform>& parent) {
    if (!hasRightLength(password)) return tellError("SYSTEM_MSG_FAMILYSAFE_ERROR_CHAR", parent);
    WebApi::Caller::api_user_reset_parental_password(
        {{"password", password}}, connecting([onSet, parent](const Answers::ResetParentalPassword& answer) {
            if (answer.Result().Status() != 0) return tellError("SYSTEM_MSG_FAMILYSAFE_ERROR_DISCORD", parent);
            Toast::tell("TOAST_MSG_FAMILYSAFETY_REM");
            if (onSet) onSet(false);
        }));
}

void Body::setup(Mode mode, const OnInput& onInput, const OnSet& onSet, engine::RectTransform* parent) {
    for (const auto& entry : {passEntry_, confEntry_}) {
        entry->setText("");
        entry->CharacterLimit(passwordLength());
    }
    // The loop sets every entry in turn, so an object listed under two modes would keep the state
    // of its last entry.
    for (const ModeChange& each : modeChangeObj_) each.obj->setActive(each.mode == mode);
    rectTransform()->setHeight(mode == Mode::Activate ? heightL_ : heightS_);
    closeBtn_->onClick.add([this] { close(); });
    confirmBy(submitBtn_);
    submitBtn_->onClick.add([=, this, root = engine::Ref<engine::RectTransform>(parent)] {
        // Both texts are copied before close(), because the entries belong to the window.
        const std::string password = passEntry_->Text(), again = confEntry_->Text();
        close();
        if (mode == Mode::Activate) setPassword(password, again, onSet, root);
        if (mode == Mode::Deactivate) remPassword(password, onSet, root);
        // Here the password is passed on without a length check, even when it is empty.
        if (mode == Mode::Input && onInput) onInput(password);
    });
}

}
