/*
 * Runs the title's account menu, whose buttons lead to the account window, to a takeover from the
 * platform's saved game, or to an inquiry. The takeover is a chain of callbacks:
 * platformAccountProcess() logs out, signs in and loads the save, takeResult() sorts the outcome,
 * and takeOver() logs in to the game and reports success. One loading mark is handed along the
 * chain, and failures end it before they warn. When a button opens another window, closeCallback_
 * is not run but handed on to that window.
 */
#include "boot/AccountMenuWindow.h"
#include "app/AccountHolder.h"
#include "app/Configs.h"
#include "app/LoginHostSelector.h"
#include "boot/InquiryWindow.h"
#include "boot/MirelAccountWindow.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "core/Singleton.h"
#include "engine/widgets/Button.h"
#include "net/webapi/SessionKeeperBase.h"
#include "platform/SocialServiceUtility.h"
#include "screens/home/SocialServiceUpdater.h"
#include "ui/covers/LoadingMark.h"
#include "ui/input/RectTransTransformer.h"
#include "ui/text/UITextEx.h"

namespace Title {

using Common::Network::CloudSaveData;

COMPONENT(AccountMenuWindow)

static constexpr float menuHeight_g = 876;

void AccountMenuWindow::fields(engine::Fields& f) {
    f("rectRoot_", rectRoot_);
    f("mirelAccountBtn_", mirelAccountBtn_);
    f("platformAccountBtn_", platformAccountBtn_);
    f("inquiryBtn_", inquiryBtn_);
    f("closeBtn_", closeBtn_);
    f("platformBtnLbl_", platformBtnLbl_);
}

engine::Stream<bool> loginAsNewAccount() {
    // The old session is dropped and marked invalid before login() is called, so the new login
    // does not start while it still counts.
    Singleton<Config::AccountHolder>::Instance()->delete_();
    Configs::SessionKeeper()->IsValid(false);
    return Singleton<Boot::LoginHostSelector>::Instance()->login();
}

void AccountMenuWindow::create(engine::RectTransform* parent, Action closeAction, Action migrateAction,
                               ShowTerms showTerms) {
    auto back = ResourcesSimpleWindow::closing(closeAction);
    // The static_cast checks nothing: the template named here must carry an AccountMenuWindow as
    // its body.
    ResourcesSimpleWindow::create(parent, "jp/title/AccountMenuWindow", {}, back, false, false, [=](BodyBase* body) {
        static_cast<AccountMenuWindow*>(body)->setup(parent, closeAction, migrateAction, showTerms);
    });
}

void AccountMenuWindow::setup(engine::RectTransform* parent, Action closeAction, Action migrateAction,
                              ShowTerms showTerms) {
    parent_ = parent;
    closeCallback_ = std::move(closeAction);
    migrateCallback_ = std::move(migrateAction);
    UI::RectTransTransformer::setRectHeight(*rectRoot_, menuHeight_g);
    loginfailed_ = ResourcesSimpleDialog::getMessageStr("TITLE_PLATFORM_ACCOUNT_LOGIN_FAILED_ANDROID");
    success_ = ResourcesSimpleDialog::getMessageStr("TITLE_PLATFORM_ACCOUNT_MIGRATE_SUCCESS");
    failedInvalid_ = ResourcesSimpleDialog::getMessageStr("TITLE_PLATFORM_ACCOUNT_MIGRATE_FAILED_INVALID_DATA");
    failedNoData_ = ResourcesSimpleDialog::getMessageStr("TITLE_PLATFORM_ACCOUNT_MIGRATE_FAILED_NO_DATA");
    failedOther_ = ResourcesSimpleDialog::getMessageStr("TITLE_PLATFORM_ACCOUNT_MIGRATE_FAILED_OTHER");
    connectError_ = ResourcesSimpleDialog::getMessageStr("TITLE_PLATFORM_ACCOUNT_CONNECT_ERROR");
    dialogTitleWarn_ = ResourcesSimpleDialog::getMessageStr("PREGAME_DIALOG_TITLE_WARNING");
    dialogTitleCheck_ = ResourcesSimpleDialog::getMessageStr("PREGAME_DIALOG_TITLE_CHECK");
    platformBtnLbl_->setText(ResourcesSimpleDialog::getMessageStr("TITLE_MIGRATE_GOOGLE_BUTTON"));

    mirelAccountBtn_->onClick.add([this, showTerms] {
        // Members are read after close(), so the window has to stay alive until the handler
        // returns.
        close(nullptr, false);
        ResourcesSound::playSe("positive");
        MirelAccountWindow::create(parent_, closeCallback_, migrateCallback_, showTerms);
    });
    platformAccountBtn_->object()->setActive(true);
    // Unlike the other two ways out, this one leaves the menu open, so a failed takeover can warn
    // over it and be tried again.
    platformAccountBtn_->onClick.add([this] {
        ResourcesSound::playSe("positive");
        platformAccountProcess();
    });
    inquiryBtn_->onClick.add([this] {
        close(nullptr, false);
        ResourcesSound::playSe("positive");
        InquiryWindow::create(parent_, closeCallback_);
    });
    closeWith(*closeBtn_, closeCallback_);
}

// --- the account in the platform's saved game

void AccountMenuWindow::warn(const std::string& text) {
    auto ok = [](ResourcesSimpleDialog*) { return true; };
    ResourcesSimpleDialog::createOk(parent_, dialogTitleWarn_, text, false, ok, ok);
}

void AccountMenuWindow::platformAccountProcess() {
    auto* service = Configs::SocialServiceUtility();
    // Refused before the loading mark is shown, so there is no mark to end.
    if (service->IsRunning()) return warn(connectError_);

    auto connecting = Common::showLoading(Common::LoadingEffect::Type::Connecting);
    // The sign-in and load callbacks are not bound to this window and may come after it is gone,
    // hence the test of `self` in both.
    engine::Ref<AccountMenuWindow> self = this;
    auto signedIn = [=](bool isSucceeded) {
        if (!self) return;
        if (isSucceeded)
            return CloudSaveData::load([=](CloudSaveData::LoadResult result) {
                if (self) self->takeResult(result, connecting);
            });
        connecting->end();
        self->warn(self->loginfailed_);
    };
    // Sign-in waits for the logout to complete; values from the stream are ignored, and an error
    // ends the attempt.
    Common::SocialServiceUpdater::logout().bindTo(object()).subscribe(
        {},
        [=](std::exception_ptr) {
            connecting->end();
            self->warn(self->connectError_);
        },
        [=] { service->loginSaveLoad(signedIn); });
}

void AccountMenuWindow::takeResult(CloudSaveData::LoadResult result, LoadingMarkPtr connecting) {
    using enum CloudSaveData::LoadResult;
    // Success keeps the mark running, and takeOver() ends it.
    if (result == Success) return takeOver(connecting);
    connecting->end();
    // At most one of these matches. A result not listed would end the mark without a message.
    if (result == InvalidData) warn(failedInvalid_);
    if (result == NoData) warn(failedNoData_);
    if (result == OtherError) warn(failedOther_);
}

void AccountMenuWindow::takeOver(LoadingMarkPtr connecting) {
    loginAsNewAccount().bindTo(this).subscribe([=, this](bool) {
        // migrateCallback_ runs as soon as the login gives a value, the close callback only when
        // the dialog is answered.
        close(nullptr, true);
        if (migrateCallback_) migrateCallback_();
        // Copies the callback instead of capturing `this`, because the window is already closed
        // when the player answers.
        auto ok = [closeAction = closeCallback_](ResourcesSimpleDialog*) {
            if (closeAction) closeAction();
            return true;
        };
        ResourcesSimpleDialog::createOk(parent_, dialogTitleCheck_, success_, false, ok, ok);
        connecting->end();
    });
}

}
