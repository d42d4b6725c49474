/*
 * Fills and wires the window in which the player ticks one or two toggles and agrees. With the
 * toggles on, agreeing closes it and calls back with true; the back key closes it and calls back
 * with false. A missing tick brings up a warning and leaves the window open. The page buttons open
 * a TermsWebViewWindow over the same parent.
 */
#include "boot/TermsWindow.h"
#include "base/Format.h"
#include "boot/ResourcesSimpleDialog.h"
#include "boot/ResourcesSound.h"
#include "boot/TermsWebViewWindow.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Text.h"
#include "tables/PregameDefinesTableAccessor.h"

namespace Title {

COMPONENT(TermsWindow)

static constexpr int revisedAt_g[] = {2019, 5, 30};

void TermsWindow::fields(engine::Fields& f) {
    f("termsDate_", termsDate_);
    f("toggle_", toggle_);
    f("webViewBtn_", webViewBtn_);
    f("zavToggle_", zavToggle_);
    f("zavWebViewBtn_", zavWebViewBtn_);
    f("agreeBtn_", agreeBtn_);
}

void TermsWindow::create(engine::RectTransform* parent, Callback callback) {
    // The callback is called without a check, here and in agree, so it must not be empty.
    auto back = ResourcesSimpleWindow::closing([callback] { callback(false); });
    ResourcesSimpleWindow::create(parent, "jp/title/TermsWindow", {}, back, false, false,
                                  [=](BodyBase* body) { static_cast<TermsWindow*>(body)->setup(parent, callback); });
}

void TermsWindow::setup(engine::RectTransform* parent, Callback callback) {
    parent_ = parent;
    callback_ = std::move(callback);
    auto click = [](bool isOn) { ResourcesSound::playSe(isOn ? "on" : "off"); };
    toggle_->onChanged.add(click);
    if (zavToggle_) zavToggle_->onChanged.add(click);
    termsDate_->setText(base::format(ResourcesSimpleDialog::getMessageStr("TERMS_REVISED_TERMS_DATE"), revisedAt_g[0],
                                     revisedAt_g[1], revisedAt_g[2]));
    termsWarning_ = ResourcesSimpleDialog::getMessageStr("TERMS_DISAGREE_WARNING");
    termsWarningTitle_ = ResourcesSimpleDialog::getMessageStr("TERMS_DISAGREE_WARNING_TITLE");
    webViewBtn_->onClick.add([this] { openPage("terms_url"); });
    if (zavWebViewBtn_) zavWebViewBtn_->onClick.add([this] { openPage("zav_datalink_url"); });
    agreeBtn_->onClick.add([this] { agree(); });
    // Return goes through the same button, so the toggles are checked for it too.
    confirmBy(agreeBtn_);
}

void TermsWindow::openPage(const char* pathKey) {
    ResourcesSound::playSe("positive");
    // The last argument is the callback after closing; this window is still there then, so nothing
    // has to run.
    TermsWebViewWindow::create(parent_, PregameDefinesTableAccessor().getString(pathKey).value_or(""), nullptr);
}

void TermsWindow::agree() {
    // A toggle that the template lacks doesn't count: toggle_ on with no zavToggle_ agrees,
    // toggle_ on with zavToggle_ off warns.
    if (toggle_->isOn() && (!zavToggle_ || zavToggle_->isOn())) {
        close(nullptr, false);
        callback_(true);
        return;
    }
    auto ok = [](ResourcesSimpleDialog*) { return true; };
    ResourcesSimpleDialog::createOk(parent_, termsWarningTitle_, termsWarning_, false, ok, ok);
}

}
