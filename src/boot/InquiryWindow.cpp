/*
 * Collects typed facts in two windows and turns them into a mail to the support. Both are opened
 * through one template helper, which creates the window and then calls its setup() with the parent
 * and the callback. Their decide buttons close the window, run the callback and only then format
 * the mail from the input boxes. InquiryWindow first insists on name_ and lv_, while
 * InquiryRestoreWindow sends whatever was typed.
 */
#include "boot/InquiryWindow.h"
#include "app/AppInfo.h"
#include "base/Format.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "engine/machine/Device.h"
#include "engine/widgets/Button.h"
#include "platform/LinkOpener.h"
#include "tables/PregameDefinesTableAccessor.h"
#include "ui/controls/InputBox.h"
#include "ui/text/UITextEx.h"

namespace Title {

using Action = std::function<void()>;

COMPONENT(InquiryWindow)
COMPONENT(InquiryRestoreWindow)

template <class Window>
static void open(engine::RectTransform* parent, const char* bodyTemplate, Action closeCallback) {
    // The body is cast without a check, so `bodyTemplate` must name a template that carries a
    // `Window` component.
    ResourcesSimpleWindow::create(
        parent, bodyTemplate, {}, ResourcesSimpleWindow::closing(closeCallback), false, false,
        [=](ResourcesSimpleWindow::BodyBase* body) { static_cast<Window*>(body)->setup(parent, closeCallback); });
}

static void mail(const char* subjectId, const std::string& body) {
    // The subject comes as a text id, the body as finished text, because callers have already
    // formatted their values into it.
    LinkOpener::writeMail(PregameDefinesTableAccessor().getString("inquiry_url").value_or(""),
                          ResourcesSimpleDialog::getMessageStr(subjectId), body);
}

// --- a question

void InquiryWindow::fields(engine::Fields& f) {
    f("name_", name_);
    f("lv_", lv_);
    f("year_", year_);
    f("month_", month_);
    f("gameStart_", gameStart_);
    f("login_", login_);
    f("useMobile_", useMobile_);
    f("decideBtn_", decideBtn_);
    f("closeBtn_", closeBtn_);
}

void InquiryWindow::create(engine::RectTransform* parent, Action closeCallback) {
    open<InquiryWindow>(parent, "jp/title/InquiryWindow", std::move(closeCallback));
}

void InquiryWindow::setup(engine::RectTransform* parent, Action closeCallback) {
    parent_ = parent;
    closeCallback_ = std::move(closeCallback);
    errorTitle_ = ResourcesSimpleDialog::getMessageStr("PREGAME_DIALOG_TITLE_WARNING");
    decideBtn_->onClick.add([this] { decide(); });
    closeWith(*closeBtn_, closeCallback_);
}

// The other five boxes may stay empty and go into the mail as they are.
bool InquiryWindow::isCorrectInput() const { return !name_->Text().empty() && !lv_->Text().empty(); }

// Tests the same boxes in the same order as isCorrectInput(). Keep the two in step, or a new
// requirement would bring up a dialog that gives no reason.
std::string InquiryWindow::getErrorMessage() const {
    if (name_->Text().empty()) return ResourcesSimpleDialog::getMessageStr("TITLE_INQUIRY_REQUIRE_NAME_ERROR");
    if (lv_->Text().empty()) return ResourcesSimpleDialog::getMessageStr("TITLE_INQUIRY_REQUIRE_LV_ERROR");
    return "";
}

void InquiryWindow::decide() {
    ResourcesSound::playSe("positive");
    if (!isCorrectInput()) {
        auto ok = [](ResourcesSimpleDialog*) { return true; };
        ResourcesSimpleDialog::createOk(parent_, errorTitle_, getErrorMessage(), false, ok, ok);
        return;
    }
    // activateMailer() still reads the input boxes after this, so closing must leave them alive
    // until decide() returns.
    close(nullptr, true);
    if (closeCallback_) closeCallback_();
    activateMailer();
}

void InquiryWindow::activateMailer() const {
    // The order of the values must match the placeholders in the text: seven boxes, then version
    // and device model.
    mail("TITLE_INQUIRY_MAIL_SUBJECT",
         base::format(ResourcesSimpleDialog::getMessageStr("TITLE_INQUIRY_MAIL_BODY"), name_->Text(), lv_->Text(),
                      year_->Text(), month_->Text(), gameStart_->Text(), login_->Text(), useMobile_->Text(),
                      AppInfo::VersionNumber(), engine::device().model));
}

// --- a lost account

void InquiryRestoreWindow::fields(engine::Fields& f) {
    f("lastLogin_", lastLogin_);
    f("name_", name_);
    f("progress_", progress_);
    f("free_", free_);
    f("decideBtn_", decideBtn_);
    f("closeBtn_", closeBtn_);
    f("freeInputText_", freeInputText_);
    f("freeInputBtn_", freeInputBtn_);
}

void InquiryRestoreWindow::create(engine::RectTransform* parent, Action closeCallback) {
    open<InquiryRestoreWindow>(parent, "jp/title/InquiryRestoreWindow", std::move(closeCallback));
}

void InquiryRestoreWindow::setup(engine::RectTransform* parent, Action closeCallback) {
    parent_ = parent;
    closeCallback_ = std::move(closeCallback);
    // Taken before typed text can resize anything, because fitFreeInput() uses it as the fixed
    // width and the least height.
    defFreeSize_ = free_->rectTransform()->size();
    free_->onChanged = [this](const std::string& text) { fitFreeInput(text); };
    decideBtn_->onClick.add([this] {
        ResourcesSound::playSe("positive");
        close(nullptr, true);
        if (closeCallback_) closeCallback_();
        activateMailer();
    });
    closeWith(*closeBtn_, closeCallback_);
}

void InquiryRestoreWindow::fitFreeInput(const std::string& text) {
    std::string measured = text;
    const float height = freeInputText_->calcPreferredSize(measured).y;
    // Up to the default height nothing grows; above it a tenth is added as room. With a default of
    // 100, text of height 80 gives 100 and text of height 120 gives 132.
    freeInputBtn_->setSize({defFreeSize_.x, height <= defFreeSize_.y ? defFreeSize_.y : height * 1.1f});
}

void InquiryRestoreWindow::activateMailer() const {
    // Here the placeholders take four boxes, then the same two device facts.
    mail("TITLE_INQUIRY_RESTORE_MAIL_SUBJECT",
         base::format(ResourcesSimpleDialog::getMessageStr("TITLE_INQUIRY_RESTORE_MAIL_BODY"), lastLogin_->Text(),
                      name_->Text(), progress_->Text(), free_->Text(), AppInfo::VersionNumber(),
                      engine::device().model));
}

}
