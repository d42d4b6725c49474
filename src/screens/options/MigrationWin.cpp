/*
 * Shows the player's migration number with its two times, or lets the player issue one with a
 * password. On opening, everything bound to a mode is hidden while the server is asked for an
 * existing number. Status 0 fills in the texts and switches to Show, another status switches to
 * Issue. Issuing goes through the same ask, so its success ends in Show too, while a refusal opens
 * an error dialog and leaves the window in Issue.
 */
#include "screens/options/MigrationWin.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/time/TimerStatics.h"
#include "engine/RectTransform.h"
#include "net/webapi/caller/Account.h"
#include "net/webapi/records/Account.h"
#include "ui/controls/InputBox.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/covers/LoadingMark.h"
#include "ui/pages/FramePageController.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/SimpleDialog.h"

namespace Common::MigrationWin {

COMPONENT(Body)

using Sub::UI::SimpleWindow::SimpleDialog, Sub::UI::SimpleWindow::SimpleWindow;
namespace Answers = WebApi::Decoder::Api::Account;

// Turns a status into a dialog. Success opens nothing and doesn't call onClose either. A status
// outside the table, InternalError included, gets the internal error text: -3 finds the key for a
// shorter password, while -7 matches no entry and keeps the default.
void CreateMigrationStatus::openErrorWin(int64_t status, std::function<void()> onClose, engine::RectTransform* parent) {
    static constexpr std::pair<State, const char*> reasons[] = {
        {State::InvalidStr, "SYSTEM_MSG_MIGRATION_ERROR_INVALID_STR"},
        {State::FailedPassWordCheck, "SYSTEM_MSG_MIGRATION_ERROR_FAILED_PW"},
        {State::PassWordIsShorter, "SYSTEM_MSG_MIGRATION_ERROR_SHORTER_PW"},
        {State::PassWordIsLonger, "SYSTEM_MSG_MIGRATION_ERROR_LONGER_PW"},
        {State::PassWordIsEasy, "SYSTEM_MSG_MIGRATION_ERROR_EASY_PW"},
        {State::IssueWaitInterval, "SYSTEM_MSG_MIGRATION_ERROR_WAIT_INTERVAL"}};
    if (State(status) == State::Success) return;
    std::string reason = "SYSTEM_MSG_MIGRATION_ERROR_INTERNAL";
    for (const auto& [state, key] : reasons)
        if (state == State(status)) reason = key;
    SimpleDialog::tell({.text = Configs::getMessageStr(reason),
                        .title = Configs::getMessageStr("SYSTEM_MSG_MIGRATION_ERROR_TITLE"),
                        .parent = parent,
                        .mayGoBack = false},
                       std::move(onClose));
}

void Body::ModeChange::fields(engine::Fields& f) {
    f("mode", mode);
    f("obj", obj);
}

void Body::fields(engine::Fields& f) {
    f("migrationCode_", migrationCode_);
    f("expire_", expire_);
    f("available_", available_);
    f("passEntry_", passEntry_);
    f("confEntry_", confEntry_);
    f("closeBtn_", closeBtn_);
    f("submitBtn_", submitBtn_);
    f("modeChangeObj_", modeChangeObj_);
}

void Body::create(std::function<void()> onClose, engine::RectTransform* parent) {
    // The back button calls onClose itself and then closes, whereas the close button hands onClose
    // to close().
    const auto onBack = [onClose](SimpleWindow* window) {
        if (onClose) onClose();
        window->close();
    };
    // Replaced before the capture below, so that the window and its error dialogs share one root.
    if (!parent) parent = Pages::FramePageController::WindowRoot();
    SimpleWindow::create<Body>(
        parent, "MigrationWindow",
        {.size = engine::Vector2(680, 700),
         .backButtonCallback = onBack,
         .showCloseButton = false,
         .showBodyFrame = false},
        [onClose, root = engine::Ref<engine::RectTransform>(parent)](Body* body) { body->setup(onClose, root.get()); });
}

void Body::setup(std::function<void()> onClose, engine::RectTransform* parent) {
    dialogRoot_ = parent;
    for (const auto& shown : {migrationCode_, expire_, available_}) shown->setText("");
    for (const auto& entry : {passEntry_, confEntry_}) {
        entry->setText("");
        entry->setkeyboardType(UI::InputBox::KeyboardType::Default);
    }
    closeBtn_->onClick.add([this, onClose = std::move(onClose)] { close(onClose); });
    submitBtn_->onClick.add([this] { onIssue(); });
    confirmBy(submitBtn_);
    setupByMode(Mode::Hidden);
    // The status of a refusal isn't looked at here: any value but 0 leads to Issue, without a
    // dialog.
    ask<Answers::GetMigrationNumber>(WebApi::Caller::api_account_get_migration_number(),
                                     [this](const auto&) { setupByMode(Mode::Issue); });
}

void Body::setupByMode(Mode mode) {
    // Each object follows its last entry in the list, so one object can't serve two modes. Hidden
    // changes no label, only what is seen.
    for (const ModeChange& each : modeChangeObj_) each.obj->setActive(each.mode == mode);
    if (mode == Mode::Show) closeBtn_->setLabel(Configs::getMessageStr("SYSTEM_MSG_DIALOG_CLOSE"));
    if (mode == Mode::Issue) closeBtn_->setLabel(Configs::getMessageStr("SYSTEM_MSG_DIALOG_CANCEL"));
}

// The two entries go to the server as typed, and its status tells what is wrong with them. After a
// refusal they keep their text, so the player can correct it and submit again.
void Body::onIssue() {
    ask<Answers::CreateMigrationNumber>(
        WebApi::Caller::api_account_create_migration_number(
            {{"password", passEntry_->Text()}, {"confirm_password", confEntry_->Text()}}),
        [this](const auto& answer) {
            CreateMigrationStatus::openErrorWin(answer.Result().Status(), nullptr, dialogRoot_.get());
        });
}

// Shared by both calls, whose answers differ in type but offer the same accessors. Callers name
// Answer explicitly, since it couldn't be deduced from a lambda passed as a std::function. The
// texts are filled before Show makes them visible. The subscription is kept in apiDisp_, where a
// new call takes the place of the former.
template <class Answer>
void Body::ask(const engine::Stream<Answer>& call, std::function<void(const Answer&)> onRefused) {
    apiDisp_ = call.bindTo(*this).subscribe(connecting([=, this](const Answer& answer) {
        if (answer.Result().Status() != 0) return onRefused(answer);
        updateShowParam(answer.Result());
        setupByMode(Mode::Show);
    }));
}

template <class Result>
void Body::updateShowParam(const Result& result) {
    // The message gets year, month, day, hour and minute in this order, as plain numbers in local
    // time. Five past nine on 1 March 2030 arrives as 2030, 3, 1, 9, 5, so any padding is up to
    // the message.
    const auto timeLine = [](const char* key, int64_t seconds) {
        const base::DateTime at = Timer::Statics::uts2LocalTime(seconds);
        return base::format(Configs::getMessageStr(key), at.year(), at.month(), at.day(), at.hour(), at.minute());
    };
    migrationCode_->setText(std::to_string(result.MigrationNumber()));
    expire_->setText(timeLine("SYSTEM_MSG_MIGRATION_EXPIRE", result.ExpireAt()));
    available_->setText(timeLine("SYSTEM_MSG_MIGRATION_AVAILABLE", result.AvailableAt()));
}

}
