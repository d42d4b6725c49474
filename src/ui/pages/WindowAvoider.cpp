/*
 * From the third late update in a row with a differing window count, the object sits ten million
 * units away; the first equal count brings it back.
 */
#include "ui/pages/WindowAvoider.h"
#include "core/Diagnostics.h"
#include "engine/Transform.h"
#include "ui/windows/FullscreenWindow.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::UI {

COMPONENT(WindowAvoider)

WindowAvoider::CWHandle::~CWHandle() {
    if (!isDisposed_) Diagnostics::Error::warn("not disposed!");
}
void WindowAvoider::CWHandle::Dispose() {
    // The exchange lets one handle lower the shared count once at most.
    if (!std::exchange(isDisposed_, true)) --customWinCnt_;
}

int WindowAvoider::WinCnt() {
    return Sub::UI::SimpleWindow::SimpleWindow::WindowCount() + int(FullscreenWindow::RootFrame::AllRoots().size()) +
           customWinCnt_;
}

void WindowAvoider::eachLateUpdate() {
    winExistFCnt_ = WinCnt() == firstWinCnt_ ? 0 : winExistFCnt_ + 1;
    const float away = winExistFCnt_ > 2 ? 10'000'000.f : 0;
    transform()->setLocalPosition({away, away, away});
}

}
