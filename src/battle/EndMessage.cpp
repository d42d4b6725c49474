#include "battle/EndMessage.h"
#include "app/Configs.h"
#include "ui/covers/Foreground.h"
#include "ui/covers/UniversalFader.h"
#include "ui/windows/SimpleDialog.h"

namespace EndMessage {

// It belongs to the foreground: what it tells of may be gone when it opens, and is when it closes.
static engine::Routine open(std::string message, std::function<void()> onClosed) {
    co_await engine::nextFrame();
    Sub::UI::SimpleWindow::SimpleDialog::createOk(
        Foreground::Instance()->FrontWindowRoot(), Configs::getMessageStr("SYSTEM_MSG_COMM_ERROR"), message,
        [onClosed](auto*) {
            if (onClosed) onClosed();
            return true;
        },
        nullptr);
}

void show(const std::string& messageId, std::function<void()> onClosed) {
    auto* foreground = Foreground::Instance();
    foreground->UniversalFader()->play(1, 0, nullptr, false, true);
    foreground->start(open(Configs::getMessageStr(messageId), std::move(onClosed)));
}

}
