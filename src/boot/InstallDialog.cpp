#include "boot/InstallDialog.h"
#include "boot/ResourcesSound.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(InstallDialog)

using Title::ResourcesSimpleWindow;
using Title::ResourcesSound;

void InstallDialog::fields(engine::Fields& f) {
    f("yesBtn_", yesBtn_);
    f("noBtn_", noBtn_);
    f("title_", title_);
    f("titleText_", titleText_);
}

std::function<void()> InstallDialog::create(engine::RectTransform* parent, Callback callback,
                                            const std::string& title) {
    auto onLoaded = [=](BodyBase* body) {
        auto* dialog = dynamic_cast<InstallDialog*>(body);
        dialog->setup(callback);
        if (title.empty()) return;
        dialog->title_->setEnabled(false);
        dialog->titleText_->setText(title);
    };
    engine::Ref<ResourcesSimpleWindow> window =
        ResourcesSimpleWindow::create(parent, "jp/install/InstallDialog", {}, nullptr, false, false, onLoaded);
    return [window] {
        if (window) window->close(false, nullptr, true);
    };
}

void InstallDialog::setup(const Callback& callback) {
    auto wire = [=, this](UI::UIButtonEx& button, const char* sound, bool answer) {
        button.onClick.add([=, this] {
            ResourcesSound::playSe(sound);
            close(nullptr, false);
            if (callback) callback(answer);
        });
    };
    wire(*yesBtn_, "positive", true);
    wire(*noBtn_, "negative", false);
    confirmBy(yesBtn_);
}
