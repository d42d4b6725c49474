// The system's own dialogs and notifications by hand.
#include "app/AppInfo.h"
#include "base/Format.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "core/time/ServerClock.h"
#include "engine/widgets/Gui.h"

namespace Sandbox::NativeDialogTest {

using engine::Gui;

class NativeDialogTest : public ComponentEx {
public:
    void immediateGui() override {
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        Gui::beginArea({32, 32, 512, 512});
        Gui::label(base::format("msg: {0} localNotification:{1} SPen:{2}", msg_, localNotification_,
                                AppInfo::IsPenDeviceActive()));
        showDialogs();
        showNotifications();
        Gui::endArea();
    }

private:
    static bool button(const char* text) { return Gui::button(text, {Gui::minHeight(48)}); }

    // Whether or not the dialog is still open then.
    static void closeLater(void (*close)()) {
        engine::timer(3).subscribe([close](int64_t) { close(); });
    }

    void showDialogs() {
        const auto alart = [] { AppInfo::alart("タイトル", "本文", "ボタン", nullptr); };
        const auto datePicker = [self = engine::Ref<NativeDialogTest>(this)] {
            AppInfo::datePicker("タイトル", "決定", "キャンセル", [self](bool, const std::string& date) {
                if (self) self->msg_ = date;
            });
        };
        if (button("alart")) alart();
        if (button("alart auto close")) {
            alart();
            closeLater(AppInfo::closeAlart);
        }
        if (button("datePicker")) datePicker();
        if (button("datePicker auto close")) {
            datePicker();
            closeLater(AppInfo::closeDatePicker);
        }
    }

    void showNotifications() {
        if (button("ローカル通知認証"))
            AppInfo::authorizeNotification(
                engine::whileAlive(*this, [this](bool isGranted) { localNotification_ = isGranted; }));
        if (button("ローカル通知")) {
            const int64_t due = Timer::ServerClock::CurrentUTS() * 1000 + 5000;
            AppInfo::notify("本文:" + std::to_string(due), due, 0, "ticker");
        }
        if (button("ローカル通知キャンセル")) AppInfo::cancelNotifications();
        if (button("ローカル通知全キャンセル")) AppInfo::cancelAllNotifications();
    }

    std::string msg_;
    bool localNotification_ = false;
};

}

COMPONENT(Sandbox::NativeDialogTest::NativeDialogTest)
