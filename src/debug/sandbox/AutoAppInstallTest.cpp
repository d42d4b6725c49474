// Fetches the program's own package and installs it.
#include "app/AppInfo.h"
#include "base/Deployment.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

using engine::Gui, engine::Rect;

class AutoAppInstallTest : public ComponentEx {
public:
    void created() override { msg_ = base::Deployment::get().assets + "/download/sandbox/development.apk"; }

    void immediateGui() override {
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        if (isRunning_) return showProgress();
        msg_ = Gui::textField(Rect{140, 4, 512, 400}, msg_);
        Gui::beginArea({4, 4, 128, 400});
        if (Gui::button("インストール", {Gui::minHeight(48)})) install();
        Gui::endArea();
    }

private:
    void install() {
        isRunning_ = true;
        const engine::Ref<AutoAppInstallTest> self = this; // the answer can come after the scene has gone
        const auto progress = [self](int64_t bytes) {
            if (self) self->progress_ = bytes;
        };
        const auto end = [self](bool) {
            if (self) self->isRunning_ = false;
        };
        if (!AppInfo::installApp(msg_, progress, end)) isRunning_ = false; // another dialog is open
    }

    void showProgress() const {
        Gui::beginArea({4, 4, 512, 400});
        Gui::label("[ダウンロード後自動的にインストール画面へ移行します]");
        Gui::label("ダウンロード中: " + std::to_string(progress_) + " byte");
        Gui::endArea();
    }

    std::string msg_;
    int64_t progress_ = -1; // bytes
    bool isRunning_ = false;
};

}

COMPONENT(Sandbox::AutoAppInstallTest)
