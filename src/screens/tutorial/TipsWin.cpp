#include "screens/tutorial/TipsWin.h"

namespace Common {

using FullscreenWindow::RootFrame;

// Until the windows are drawn, they are over at once.
static RootFrame* over(const TipsWin::Body::OnClose& onClose) {
    if (onClose) onClose(nullptr);
    return nullptr;
}
static engine::Subscription over(const std::function<void()>& onComplete) {
    if (onComplete) onComplete();
    return {};
}

RootFrame* TutorialTipsWin::Body::show(TipsWin::Body::TexMngr*, base::Hash, TipsWin::Body::OnClose onClose) {
    return over(onClose);
}
RootFrame* SquareTipsWin::Body::show(TipsWin::Body::TexMngr*, base::Hash, TipsWin::Body::OnClose onClose) {
    return over(onClose);
}
RootFrame* DateTipsWin::Body::tryOpen(TipsWin::Body::TexMngr*, TipsWin::Body::OnClose onClose) { return over(onClose); }
engine::Subscription TutorialTipsWin::Handler::tryOpen(base::Hash, std::function<void()> onComplete) {
    return over(onComplete);
}
engine::Subscription SquareTipsWin::Handler::tryOpen(base::Hash, std::function<void()> onComplete) {
    return over(onComplete);
}

}
