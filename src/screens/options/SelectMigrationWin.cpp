/*
 * Links the player's progress to a platform account, or opens MigrationWin for the way with a
 * number. The platform's path is a chain of steps: a confirmation, signing in, looking for a saved
 * game, perhaps a question about overwriting it, saving, and at last a flag set through the web
 * API. Each step starts the next from a callback, and the callbacks are bound to the window's
 * life, so an answer that comes after it has gone does nothing. The loading mark in `loadHandle_`
 * spans several steps and is taken down before a dialog appears.
 */
#include "screens/options/SelectMigrationWin.h"
#include "app/Configs.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/User.h"
#include "net/webapi/records/User.h"
#include "platform/SocialServiceUtility.h"
#include "screens/options/MigrationWin.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"

namespace Common::SelectMigrationWin {

COMPONENT(Body)

using engine::Ref;
using Network::CloudSaveData;
using Sub::UI::SimpleWindow::SimpleDialog;

static bool closes(SimpleDialog*) { return true; }

void Body::fields(engine::Fields& f) {
    f("infoBlockRect_", infoBlockRect_);
    f("infoLabel_", infoLabel_);
    f("platformHelpLabel_", platformHelpLabel_);
    f("codeHelpLabel_", codeHelpLabel_);
    f("platformAccountBtn_", platformAccountBtn_);
    f("codeBtn_", codeBtn_);
}

FullscreenWindow::RootFrame* Body::show(std::function<void(Body*)> onClose) {
    return showCore(
        "SelectMigrationFullWindow", Configs::getMessageStr("SYSTEM_MSG_SELECT_MIG_TITLE"), {},
        [](Body* body, const engine::Unit&) { body->setup(); }, std::move(onClose), true);
}

void Body::setup() {
    // Height the layout gives the label, against which the new text is measured. With room for 100
    // and a text that needs 140, the block grows by 40; a text that fits leaves it alone.
    const float room = infoLabel_->rectTransform()->size().y;
    infoLabel_->setText(Configs::getMessageStr("SYSTEM_MSG_SELECT_MIG_GOOGLE_INFO"));
    platformHelpLabel_->setText(Configs::getMessageStr("SYSTEM_MSG_SELECT_MIG_GOOGLE_HELP"));
    platformAccountBtn_->setLabel(Configs::getMessageStr("SYSTEM_MSG_SELECT_MIG_GOOGLE_BTN"));
    codeHelpLabel_->setText(Configs::getMessageStr("SYSTEM_MSG_SELECT_MIG_CODE_GOOGLE_HELP"));
    successTitle_ = Configs::getMessageStr("SYSTEM_MSG_DIALOG_CHECK");
    errorTitle_ = Configs::getMessageStr("SYSTEM_MSG_DIALOG_WARNING");
    if (const float more = infoLabel_->preferredHeight() - room; more > 0)
        infoBlockRect_->setHeight(infoBlockRect_->size().y + more);
    platformAccountBtn_->onClick.add([this] { onPlatformAccount(); });
    codeBtn_->onClick.add([this] {
        const auto closed = whileAlive(*this, [this] {
            if (Parent()) Parent()->close();
        });
        MigrationWin::Body::create(closed, dialogRoot());
    });
}

// With `closesWindow` the whole window goes once the dialog is done, which is how the chain ends;
// without it the player stays here and can try again.
void Body::tell(const std::string& title, const char* key, bool closesWindow) {
    SimpleDialog::tell({Configs::getMessageStr(key), title, dialogRoot()}, whileAlive(*this, [this, closesWindow] {
                           if (closesWindow) Parent()->close();
                       }));
}

engine::RectTransform* Body::dialogRoot() const { return Parent()->transform()->parent()->object()->rect(); }

// The handle is what keeps hold of the mark, so calling this with false a second time changes
// nothing.
void Body::connecting(bool on) { loadHandle_ = on ? showLoading(LoadingEffect::Type::Connecting) : nullptr; }

// --- the platform's saved game

void Body::onPlatformAccount() {
    // One request at a time: while the service is busy the tap gets an error, and the window stays
    // open.
    if (Configs::SocialServiceUtility()->IsRunning())
        return tell(errorTitle_, "SYSTEM_MSG_ACCOUNT_CONNECT_ERROR", false);
    SimpleDialog::createOk(
        dialogRoot(), successTitle_, Configs::getMessageStr("SYSTEM_MSG_ACCOUNT_LOGIN_CONFIRM_GOOGLE"),
        [self = Ref<Body>(this)](SimpleDialog*) {
            if (self) self->dataCheckProcess();
            return true;
        },
        closes);
}

void Body::dataCheckProcess() {
    connecting(true);
    // Somebody already signed in skips the login and goes straight to the saved game.
    if (Configs::SocialServiceUtility()->IsCloudSaveAvailable()) return onSignedIn(true);
    // The platform may answer twice, or not at all when it can't begin.
    const auto answered = [self = Ref<Body>(this), isFirst = std::make_shared<bool>(true)](bool isSignedIn) {
        // Copies of the callback share `isFirst`. The first call gets true and leaves false
        // behind, so a later answer stops here and can't start a second load or save.
        if (std::exchange(*isFirst, false) && self) self->onSignedIn(isSignedIn);
    };
    // A login that couldn't begin is reported as a refused one, since otherwise the loading mark
    // would stay for good. If the platform has answered already, this call is the second and is
    // ignored.
    if (!Configs::SocialServiceUtility()->loginSaveLoad(answered)) answered(false);
}

void Body::onSignedIn(bool isSignedIn) {
    // The loading mark stays up during the load; onChecked decides when it goes.
    if (isSignedIn) return CloudSaveData::tryLoad(whileAlive(*this, [this](LoadResult result) { onChecked(result); }));
    connecting(false);
    tell(errorTitle_, "SYSTEM_MSG_ACCOUNT_LOGIN_ERROR_GOOGLE", true);
}

void Body::onChecked(LoadResult result) {
    // Nothing is there to be lost, so it saves without asking, still under the same loading mark.
    if (result == LoadResult::NoData) return saveProcess();
    connecting(false);
    if (result == LoadResult::Success) askOverwrite("SYSTEM_MSG_ACCOUNT_ALREADY_GOOGLE");
    // Data that can't be read may still be somebody's, so this asks as well, only with another
    // text.
    if (result == LoadResult::InvalidData || result == LoadResult::OtherError)
        askOverwrite("SYSTEM_MSG_ACCOUNT_OVERWRITE_GOOGLE");
}

// What lies there belongs to somebody: it is never replaced without her yes.
void Body::askOverwrite(const char* key) {
    using Button = SimpleDialog::ButtonInfo;
    const Ref<Body> self(this);
    const Button no{Configs::getMessageStr("SYSTEM_MSG_DIALOG_NO"),
                    [self](SimpleDialog*) {
                        if (self) self->Parent()->close();
                        return true;
                    },
                    Button::ShapeType::Negative, true, "button_negative"};
    const Button yes{Configs::getMessageStr("SYSTEM_MSG_DIALOG_YES"),
                     [self](SimpleDialog*) {
                         // onChecked took the loading mark down for the question, so it has to
                         // come back before the save.
                         if (self) self->connecting(true), self->saveProcess();
                         return true;
                     },
                     Button::ShapeType::Custom1, true, "button_confirm"};
    SimpleDialog::create(dialogRoot(), successTitle_, Configs::getMessageStr(key), SimpleDialog::Buttons{no, yes},
                         closes);
}

void Body::saveProcess() {
    CloudSaveData::save(whileAlive(*this, [this](SaveResult result) { onSaved(result); }));
}

void Body::onSaved(SaveResult result) {
    connecting(false);
    if (result != SaveResult::Success) return tell(errorTitle_, "SYSTEM_MSG_ACCOUNT_ERROR_GOOGLE", true);
    // The player hears of success only after this request has answered, not right after the save.
    WebApi::Caller::api_user_set_platform_connect_flag().bindTo(*this).subscribe([this](const auto&) {
        connecting(false);
        tell(successTitle_, "SYSTEM_MSG_ACCOUNT_COMPLETE_GOOGLE", true);
    });
}

}
